#include "engine/render/FileStamp.h"
#include "engine/render/Pixels.h"
#include "engine/render/RenderState.h"
#include "engine/storage/Files.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

namespace engine {

namespace {

struct Entry {
    RefPtr<Texture> texture;
    FileStamp stamp;
};

struct Request {
    std::string name;
    std::string path;
    TextureCache::Loaded callback;
    WeakPtr<Trackable> target;
    bool hasTarget = false;
    RefPtr<Texture> texture; // found or decoded; held until the answer, whatever is cleared away meanwhile

    bool isWanted() const { return !hasTarget || target.callable(); }
};

// Reads and decodes pictures on a thread of its own.
class Decoder {
public:
    struct Result {
        std::string path;
        FileStamp stamp;
        std::optional<Pixels> pixels;
    };

    ~Decoder()
    {
        {
            std::lock_guard lock(mutex_);
            stopping_ = true;
        }
        changed_.notify_all();
        if (thread_.joinable())
            thread_.join();
    }

    void add(std::string path)
    {
        {
            std::lock_guard lock(mutex_);
            waiting_.push_back(std::move(path));
        }
        if (!thread_.joinable())
            thread_ = std::thread([this] { work(); });
        changed_.notify_all();
    }

    std::vector<Result> takeFinished()
    {
        std::lock_guard lock(mutex_);
        return std::exchange(finished_, {});
    }

    void forgetWaiting()
    {
        std::lock_guard lock(mutex_);
        waiting_.clear();
    }

private:
    void work()
    {
        std::unique_lock lock(mutex_);
        for (;;) {
            changed_.wait(lock, [this] { return stopping_ || !waiting_.empty(); });
            if (stopping_)
                return;
            Result result{waiting_.front(), {}, {}};
            waiting_.pop_front();
            lock.unlock();
            result.stamp = fileStamp(result.path);
            if (const auto bytes = files().read(result.path))
                result.pixels = decodePicture(*bytes);
            lock.lock();
            finished_.push_back(std::move(result));
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<std::string> waiting_;
    std::vector<Result> finished_;
    bool stopping_ = false;
    std::thread thread_;
};

} // namespace

struct TextureCache::State {
    std::map<std::string, RefPtr<Texture>> put; // by the game's own keys
    std::map<std::string, Entry> loaded; // by full path
    std::multimap<std::string, Request> pending; // by full path, being decoded
    std::deque<Request> arrived; // answered in the next frame
    std::deque<Request> answering; // answered in this one
    std::unique_ptr<Decoder> decoder;

    Texture* keep(const std::string& path, RefPtr<Image> image, FileStamp stamp)
    {
        auto texture = Texture::create(std::move(image), Texture::defaultFormat(), path);
        if (!texture)
            return nullptr;
        loaded[path] = {texture, stamp};
        return texture;
    }

    Texture* find(const std::string& name) const
    {
        if (const auto it = put.find(name); it != put.end())
            return it->second;
        const auto it = loaded.find(files().fullPath(name));
        return it == loaded.end() ? nullptr : it->second.texture.get();
    }

    void answer(Decoder::Result& result)
    {
        const auto [first, last] = pending.equal_range(result.path);
        if (first == last)
            return; // cancelled
        auto& [path, stamp, pixels] = result;
        RefPtr<Texture> texture = findFresh(path);
        if (!texture && pixels)
            texture = keep(path,
                Image::fromPixels(pixels->width, pixels->height, PixelFormat::RGBA8888, std::move(pixels->rgba)),
                stamp);
        for (auto it = first; it != last; ++it) {
            it->second.texture = texture;
            answering.push_back(std::move(it->second));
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
    const auto stamp = fileStamp(path);
    return state_->keep(path, Image::load(path), stamp);
}

void TextureCache::loadAsync(const std::string& name, Loaded callback, Trackable* target)
{
    Request request{name, files().fullPath(name), std::move(callback), target, target != nullptr, nullptr};
    const auto own = state_->put.find(name);
    request.texture = own != state_->put.end() ? own->second.get() : state_->findFresh(request.path);
    if (request.texture || request.path.empty()) {
        state_->arrived.push_back(std::move(request));
        return;
    }
    const std::string path = request.path;
    const bool isBeingDecoded = state_->pending.contains(path);
    state_->pending.emplace(path, std::move(request));
    if (isBeingDecoded)
        return;
    if (!state_->decoder)
        state_->decoder = std::make_unique<Decoder>();
    state_->decoder->add(path);
}

void TextureCache::cancelAsync()
{
    state_->pending.clear();
    state_->arrived.clear();
    state_->answering.clear();
    if (state_->decoder)
        state_->decoder->forgetWaiting();
}

void TextureCache::cancelAsync(Trackable* target)
{
    const auto isTheirs = [target](const Request& r) { return r.hasTarget && r.target.get() == target; };
    std::erase_if(state_->pending, [&](const auto& entry) { return isTheirs(entry.second); });
    std::erase_if(state_->arrived, isTheirs);
    std::erase_if(state_->answering, isTheirs);
}

void TextureCache::deliverLoaded()
{
    State& state = *state_;
    // Requests made by the callbacks below wait for the next frame.
    state.answering = std::exchange(state.arrived, {});
    if (state.decoder)
        for (auto& result : state.decoder->takeFinished())
            state.answer(result);

    while (!state.answering.empty()) {
        const Request request = std::move(state.answering.front());
        state.answering.pop_front();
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
    for (const auto& [path, entry] : state_->loaded)
        entry.texture->changeFormat(format);
}

void TextureCache::remove(const std::string& name)
{
    if (state_->put.erase(name) == 0)
        state_->loaded.erase(files().fullPath(name));
}

void TextureCache::removeUnused()
{
    std::erase_if(state_->loaded, [](const auto& entry) { return entry.second.texture->referenceCount() == 1; });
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
    ++renderState().context;
}

} // namespace engine
