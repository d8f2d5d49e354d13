/*
 * Shares textures by name and decodes pictures in the background. Lookups try the game's own keys
 * first, then the full path of a file. An asynchronous request waits in pending while the
 * Decoder's threads read and decode; deliverLoaded() then makes the textures and calls back on the
 * thread that calls it. The workers share with that thread only the lists guarded by the Decoder's
 * mutex; the maps and queues of State have no lock and belong to the caller's thread.
 */
#include "engine/base/Clock.h"
#include "engine/render/FileStamp.h"
#include "engine/render/Pixels.h"
#include "engine/render/RenderState.h"
#include "engine/storage/Files.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <thread>

namespace engine {

namespace {

constexpr double kSecondsPerFrame = 0.006; // what pictures from the background may take of each frame

struct Entry {
    RefPtr<Texture> texture;
    // As the file was when read; findFresh() compares it to notice a file changed since.
    FileStamp stamp;
};

struct Request {
    std::string name;
    std::string path;
    TextureCache::Loaded callback;
    WeakPtr<Trackable> target;
    // Tells a request made without a target from one whose target has since died; the weak pointer
    // alone could not.
    bool hasTarget = false;
    RefPtr<Texture> texture; // found or decoded; held until the answer, whatever is cleared away meanwhile

    bool isWanted() const { return !hasTarget || target.callable(); }
};

// Reads and decodes pictures on threads of its own: those asked for in advance one after the other, those that a screen
// needs at once side by side.
class Decoder {
public:
    struct Result {
        std::string path;
        FileStamp stamp;
        // Empty when the file could not be read or decoded.
        std::optional<Pixels> pixels;
    };

    ~Decoder()
    {
        {
            std::lock_guard lock(mutex_);
            stopping_ = true;
        }
        // A worker busy with a picture still finishes it, and needs the mutex for that, so the
        // threads are joined after the lock is released. Pictures still waiting are not begun.
        changed_.notify_all();
        for (std::thread& thread : threads_)
            thread.join();
    }

    void add(std::string path)
    {
        {
            std::lock_guard lock(mutex_);
            if (!isKnown(path))
                waiting_.push_back(std::move(path));
        }
        start(1);
    }
    void addUrgent(std::vector<std::string> paths)
    {
        {
            std::lock_guard lock(mutex_);
            std::erase_if(paths, [this](const auto& path) { return isKnown(path); });
            // Urgent paths go ahead of all that waits, in their given order. One that is already
            // waiting, in work or finished is left as it is.
            waiting_.insert(waiting_.begin(), paths.begin(), paths.end());
            urgent_.insert(paths.begin(), paths.end());
        }
        // One core is left for the caller: 8 reported cores are clamped to 5 and give 4 threads,
        // while 2, or 0 for unknown, give 1.
        start(std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1);
    }

    // What has been decoded, or is being decoded now. Nothing: whoever asks does it himself.
    std::optional<Result> take(const std::string& path)
    {
        std::unique_lock lock(mutex_);
        // A path nobody has begun is withdrawn, and the caller decodes it sooner himself. Only one
        // already in work is waited for.
        std::erase(waiting_, path);
        urgent_.erase(path);
        changed_.wait(lock, [&] { return std::ranges::find(working_, path) == working_.end(); });
        const auto found = std::ranges::find(finished_, path, &Result::path);
        if (found == finished_.end())
            return {};
        Result result = std::move(*found);
        finished_.erase(found);
        return result;
    }
    bool isDecoding(const std::string& path)
    {
        std::lock_guard lock(mutex_);
        // Finished pictures don't count, since taking one does not wait.
        return std::ranges::find(waiting_, path) != waiting_.end()
            || std::ranges::find(working_, path) != working_.end();
    }

    // What was urgent stays until somebody takes it, or it is forgotten.
    template <class IsWanted>
    std::vector<Result> takeFinished(IsWanted isWanted)
    {
        std::lock_guard lock(mutex_);
        // Those to keep go to the front: urgent ones that no request awaits, left for a later
        // load(). The rest are moved out, even if their request was cancelled meanwhile; answer()
        // drops those. The test runs under the mutex, so it must not call back into the Decoder.
        const auto first = std::partition(finished_.begin(), finished_.end(),
            [&](const Result& result) { return urgent_.contains(result.path) && !isWanted(result.path); });
        std::vector<Result> taken(std::make_move_iterator(first), std::make_move_iterator(finished_.end()));
        finished_.erase(first, finished_.end());
        return taken;
    }

    template <class IsWanted>
    void forgetUrgent(IsWanted isWanted)
    {
        std::lock_guard lock(mutex_);
        const auto isForgotten = [&](const std::string& path) { return urgent_.contains(path) && !isWanted(path); };
        std::erase_if(waiting_, isForgotten);
        std::erase_if(finished_, [&](const Result& result) { return isForgotten(result.path); });
        // A picture in work can't be stopped, but it loses its mark here. Once finished,
        // takeFinished() hands it out like any other, and it is dropped if nobody waits for it.
        urgent_.clear();
    }
    void forgetWaiting()
    {
        std::lock_guard lock(mutex_);
        waiting_.clear();
    }

private:
    // The caller must hold the mutex.
    bool isKnown(const std::string& path) const
    {
        return std::ranges::find(waiting_, path) != waiting_.end()
            || std::ranges::find(working_, path) != working_.end()
            || std::ranges::find(finished_, path, &Result::path) != finished_.end();
    }

    void start(std::size_t threads)
    {
        // Threads are added up to the number asked for and stay until the end. The list itself has
        // no lock, so only the thread that owns the Decoder may come here.
        while (threads_.size() < threads)
            threads_.emplace_back([this] { work(); });
        changed_.notify_all();
    }

    void work()
    {
        std::unique_lock lock(mutex_);
        for (;;) {
            changed_.wait(lock, [this] { return stopping_ || !waiting_.empty(); });
            // Asked before the queue is looked at, so that stopping doesn't wait for the pictures
            // still in it.
            if (stopping_)
                return;
            Result result{waiting_.front(), {}, {}};
            waiting_.pop_front();
            // Moved from waiting to working under one lock, and later to finished likewise, so
            // take() and isKnown() can't find a path between two lists.
            working_.push_back(result.path);
            lock.unlock();
            // The stamp is taken before the bytes. If the file changes in between, the stamp is
            // already outdated and the picture is read again later; the other way round, old
            // pixels would pass for new.
            result.stamp = fileStamp(result.path);
            if (const auto bytes = files().read(result.path))
                result.pixels = decodePicture(*bytes);
            lock.lock();
            std::erase(working_, result.path);
            finished_.push_back(std::move(result));
            // Wakes a take() that waits for this very path.
            changed_.notify_all();
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<std::string> waiting_;
    std::set<std::string> urgent_;
    std::vector<std::string> working_;
    std::vector<Result> finished_;
    bool stopping_ = false;
    std::vector<std::thread> threads_;
};

} // namespace

struct TextureCache::State {
    std::map<std::string, RefPtr<Texture>> put; // by the game's own keys
    std::map<std::string, Entry> loaded; // by full path
    std::multimap<std::string, Request> pending; // by full path, being decoded
    std::deque<Decoder::Result> decoded; // not yet handed on
    std::deque<Request> arrived; // answered in the next frame
    std::deque<Request> answering; // answered in this one
    std::unique_ptr<Decoder> decoder;

    Texture* keep(const std::string& path, RefPtr<Image> image, FileStamp stamp)
    {
        auto texture = Texture::create(std::move(image), Texture::defaultFormat(), path);
        if (!texture)
            return nullptr;
        // Replaces an outdated texture of the same path; whoever holds the old one keeps it alive.
        // A failed picture never gets here, so the earlier entry stays.
        loaded[path] = {texture, stamp};
        return texture;
    }

    auto isPending() const
    {
        return [this](const std::string& path) { return pending.contains(path); };
    }

    Decoder& work()
    {
        if (!decoder)
            decoder = std::make_unique<Decoder>();
        return *decoder;
    }

    Texture* find(const std::string& name) const
    {
        if (const auto it = put.find(name); it != put.end())
            return it->second;
        const auto it = loaded.find(files().fullPath(name));
        return it == loaded.end() ? nullptr : it->second.texture.get();
    }

    std::optional<Decoder::Result> takeDecoded(const std::string& path)
    {
        // Results already fetched but held back by the frame's time limit are looked at first, as
        // the Decoder no longer has them.
        const auto found = std::ranges::find(decoded, path, &Decoder::Result::path);
        if (found == decoded.end())
            return decoder ? decoder->take(path) : std::nullopt;
        std::optional<Decoder::Result> result(std::move(*found));
        decoded.erase(found);
        return result;
    }

    Texture* keep(Decoder::Result& result)
    {
        auto& [path, stamp, pixels] = result;
        if (!pixels)
            return nullptr;
        // The pixels are moved out, so a result can be kept only once.
        return keep(path,
            Image::fromPixels(pixels->width, pixels->height, PixelFormat::RGBA8888, std::move(pixels->rgba)), stamp);
    }

    void answer(Decoder::Result& result)
    {
        if (!pending.contains(result.path))
            return; // cancelled
        // A texture that is already up to date is shared instead of making a second one.
        Texture* texture = findFresh(result.path);
        answer(result.path, texture ? texture : keep(result), answering);
    }
    void answer(const std::string& path, const RefPtr<Texture>& texture, std::deque<Request>& answers)
    {
        // Several requests may wait for one path; all get the same texture, or null if it failed.
        const auto [first, last] = pending.equal_range(path);
        for (auto it = first; it != last; ++it) {
            it->second.texture = texture;
            answers.push_back(std::move(it->second));
        }
        pending.erase(first, last);
    }

    Texture* findFresh(const std::string& path) const
    {
        const auto it = loaded.find(path);
        return it != loaded.end() && it->second.stamp == fileStamp(path) ? it->second.texture.get() : nullptr;
    }
};

TextureCache::TextureCache()
    : state_(new State)
{
}

TextureCache& textures()
{
    static TextureCache& cache = *new TextureCache;
    return cache;
}

void resetTextures()
{
    // Callbacks go first. Replacing the state then destroys the Decoder, which waits for its
    // threads.
    textures().cancelAsync();
    *textures().state_ = TextureCache::State();
    Texture::setDefaultFormat(PixelFormat::RGBA8888);
}

Texture* TextureCache::find(const std::string& name) const
{
    return state_->find(name);
}

Texture* TextureCache::load(const std::string& name)
{
    if (const auto it = state_->put.find(name); it != state_->put.end())
        return it->second;
    const std::string path = files().fullPath(name);
    if (path.empty())
        return nullptr;
    if (Texture* texture = state_->findFresh(path))
        return texture;
    // Either the picture decoded in advance, after waiting if it is in work just now, or nothing,
    // and then it is read here.
    auto decoded = state_->takeDecoded(path);
    const auto stamp = fileStamp(path);
    Texture* texture = decoded ? state_->keep(*decoded) : state_->keep(path, Image::load(path), stamp);
    // Asynchronous requests for the same file are answered along with this one, failed or not, but
    // their callbacks wait for the next deliverLoaded().
    state_->answer(path, texture, state_->arrived);
    return texture;
}

void TextureCache::prepare(const std::vector<std::string>& names)
{
    std::vector<std::string> paths;
    for (const std::string& name : names) {
        // Names under the game's own keys need no file; the empty path drops them below.
        std::string path = state_->put.contains(name) ? std::string() : files().fullPath(name);
        if (!path.empty() && !state_->findFresh(path))
            paths.push_back(std::move(path));
    }
    // A single picture gains nothing from a thread, since load() would only wait for it.
    if (paths.size() > 1)
        state_->work().addUrgent(std::move(paths));
}

bool TextureCache::isBeingPrepared(const std::string& name) const
{
    return state_->decoder && state_->decoder->isDecoding(files().fullPath(name));
}

void TextureCache::loadAsync(const std::string& name, Loaded callback, Trackable* target)
{
    Request request{name, files().fullPath(name), std::move(callback), target, target != nullptr, nullptr};
    const auto own = state_->put.find(name);
    request.texture = own != state_->put.end() ? own->second.get() : state_->findFresh(request.path);
    // A texture at hand or a file that doesn't exist is also answered through the queue, so the
    // callback never runs inside this call.
    if (request.texture || request.path.empty()) {
        state_->arrived.push_back(std::move(request));
        return;
    }
    const std::string path = request.path;
    // Must be asked before the request is added, or it would find itself and nothing would be
    // decoded.
    const bool isBeingDecoded = state_->pending.contains(path);
    state_->pending.emplace(path, std::move(request));
    if (isBeingDecoded)
        return;
    state_->work().add(path);
}

void TextureCache::cancelAsync()
{
    state_->pending.clear();
    state_->arrived.clear();
    state_->answering.clear();
    // Prepared pictures not yet begun are dropped too; load() then reads them itself. Those in
    // work finish and find no request.
    if (state_->decoder)
        state_->decoder->forgetWaiting();
}

void TextureCache::cancelAsync(Trackable* target)
{
    const auto isTheirs = [target](const Request& r) { return r.hasTarget && r.target.get() == target; };
    // Decoding goes on, as other requests may wait for the same path.
    std::erase_if(state_->pending, [&](const auto& entry) { return isTheirs(entry.second); });
    std::erase_if(state_->arrived, isTheirs);
    std::erase_if(state_->answering, isTheirs);
}

void TextureCache::shutDown()
{
    cancelAsync();
    // Returns only when the threads have ended. A later request would start a new Decoder.
    state_->decoder.reset();
}

void TextureCache::deliverLoaded()
{
    State& state = *state_;
    // Requests made by the callbacks below wait for the next frame.
    state.answering = std::exchange(state.arrived, {});
    if (state.decoder)
        std::ranges::move(state.decoder->takeFinished(state.isPending()), std::back_inserter(state.decoded));
    // Handing a large picture to the graphics side takes milliseconds.
    const double end = steadySeconds() + kSecondsPerFrame;
    // The clock is read before each picture, so one may overrun. With 4 ms apiece, two are handed
    // over, at 0 and 4 ms; at 8 ms the rest wait for the next frame.
    for (; !state.decoded.empty() && steadySeconds() < end; state.decoded.pop_front())
        state.answer(state.decoded.front());

    while (!state.answering.empty()) {
        // Taken out of the queue before the call, since the callback may cancel requests and so
        // empty the queue.
        const Request request = std::move(state.answering.front());
        state.answering.pop_front();
        // Asked right before the call, because an earlier callback may have ended this target.
        // Without a texture, find() may still give one put under that name or an older one of a
        // file changed since.
        if (request.isWanted())
            request.callback(request.name, request.texture ? request.texture.get() : find(request.name));
    }
}

Texture* TextureCache::put(const std::string& key, Image* image)
{
    auto texture = image ? Texture::create(*image) : nullptr;
    if (!texture)
        return nullptr;
    state_->put[key] = texture;
    return texture;
}

void TextureCache::reload(PixelFormat format)
{
    // Pictures under the game's own keys keep their format, having no file to be read from again.
    for (const auto& [path, entry] : state_->loaded)
        entry.texture->changeFormat(format);
}

void TextureCache::remove(const std::string& name)
{
    // A key of the game's own hides a file of the same name, so the file's texture goes only when
    // there was no such key.
    if (state_->put.erase(name) == 0)
        state_->loaded.erase(files().fullPath(name));
}

void TextureCache::removeUnused()
{
    // A count of 1 is the cache's own reference. Textures in answers not yet delivered are held by
    // their request and stay.
    std::erase_if(state_->loaded, [](const auto& entry) { return entry.second.texture->referenceCount() == 1; });
    if (state_->decoder)
        state_->decoder->forgetUrgent(state_->isPending());
}

std::size_t TextureCache::count() const
{
    return state_->put.size() + state_->loaded.size();
}
std::size_t TextureCache::created() const
{
    return renderState().texturesMade;
}

void TextureCache::rebuild()
{
    // Handles are not touched here: each texture finds its number outdated at its next bind() and
    // uploads again.
    ++renderState().context;
}

} // namespace engine
