/*
 * Keeps loaded armatures by name and brings in files either at once or spread over frames. load
 * reads a file, loads its pictures and only then makes the armatures known. loadAsync merely
 * queues a job, which deliverLoaded works on a step at a time, so that has to be called regularly.
 * Jobs are finished strictly in order, and both ways end in State::keep, after the textures are
 * set. The armatures are shared pointers, so dropping one from the store leaves it alive for those
 * who still hold it.
 */
#include "engine/armature/Armature.h"

#include "engine/app/Services.h"
#include "engine/armature/ArmatureData.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/storage/Files.h"

#include <deque>

namespace engine {
namespace {

// The time is checked between steps, so one long step, such as reading a file, can take more.
constexpr double kSecondsPerFrame = 0.004; // what loading may take of each frame

using Armatures = std::vector<std::shared_ptr<ArmatureData>>;

// A file on its way in: its pictures are loaded a few a frame.
struct Loading {
    std::string file;
    std::function<void(float)> done;
    WeakPtr<Trackable> target;
    // Tells a job that never had a target from one whose target is gone; only the latter loses its
    // callback.
    bool targeted = false;
    bool read = false;
    Armatures armatures;
    // Points into the armatures above. Moving the job keeps the pointers valid, but the bone and
    // display lists must not change size until it is empty.
    std::vector<DisplayData*> waiting;
};

std::vector<DisplayData*> pictures(const Armatures& armatures)
{
    std::vector<DisplayData*> found;
    for (const auto& armature : armatures)
        for (BoneData& bone : armature->bones)
            for (DisplayData& display : bone.displays)
                if (!display.image.empty())
                    found.push_back(&display);
    return found;
}

void prepare(const std::vector<DisplayData*>& displays)
{
    std::vector<std::string> images;
    for (const DisplayData* display : displays)
        images.push_back(display->image);
    textures().prepare(images);
}

} // namespace

struct ArmatureStore::State {
    std::map<std::string, std::shared_ptr<const ArmatureData>> armatures;
    std::deque<Loading> loading;

    bool holds(const std::string& fullPath) const
    {
        return std::any_of(
            armatures.begin(), armatures.end(), [&](const auto& entry) { return entry.second->file == fullPath; });
    }

    // A name already known is replaced by the newcomer.
    void keep(const Armatures& loaded)
    {
        for (const auto& armature : loaded)
            armatures[armature->name] = armature;
    }

    // One step of the work; false when there is nothing to do in this frame.
    bool advance(Loading& job) const
    {
        // The first step reads the file and announces its pictures. A file that is missing or
        // already held leaves nothing waiting, so the job is complete at once and its callback
        // still runs.
        if (!job.read) {
            job.read = true;
            const std::string path = files().fullPath(job.file);
            if (!path.empty() && !holds(path))
                job.armatures = readArmatures(path);
            job.waiting = pictures(job.armatures);
            prepare(job.waiting);
        } else if (!job.waiting.empty()) {
            DisplayData& next = *job.waiting.back();
            // Ends the work for this frame rather than waiting for the picture; the job stays at
            // the front and tries the same one again.
            if (textures().isBeingPrepared(next.image))
                return false;
            next.texture = textures().load(next.image);
            job.waiting.pop_back();
        }
        return true;
    }
};

namespace {

ArmatureStore::State& storeState()
{
    static auto* state = new ArmatureStore::State;
    return *state;
}

} // namespace

ArmatureStore::ArmatureStore()
    : state_(&storeState())
{
}

ArmatureStore& armatures()
{
    static auto* service = new ArmatureStore;
    return *service;
}

// Unlike clear(), this also drops the queued jobs, whose callbacks are then never called.
void resetArmatures()
{
    storeState().armatures.clear();
    storeState().loading.clear();
}

// True as well when the file is already held; false when it is missing or gave no armatures.
bool ArmatureStore::load(const std::string& file)
{
    const std::string path = files().fullPath(file);
    if (path.empty()) {
        log(LogLevel::Warning, "armature", "missing file " + file);
        return false;
    }
    if (state_->holds(path))
        return true;
    const Armatures loaded = readArmatures(path);
    const std::vector<DisplayData*> displays = pictures(loaded);
    prepare(displays);
    for (DisplayData* display : displays)
        display->texture = textures().load(display->image);
    state_->keep(loaded);
    return !loaded.empty();
}

void ArmatureStore::loadAsync(const std::string& file, std::function<void(float)> done, Trackable* target)
{
    Loading job;
    job.file = file;
    job.done = std::move(done);
    job.target = target;
    job.targeted = target != nullptr;
    state_->loading.push_back(std::move(job));
}

void ArmatureStore::deliverLoaded()
{
    const double end = steadySeconds() + kSecondsPerFrame;
    std::vector<Loading> complete; // told below, so that what a callback asks for comes in a later frame
    do {
        if (state_->loading.empty() || !state_->advance(state_->loading.front()))
            break;
        // Keeping the armatures before the next job starts lets a second request for the same file
        // find them held.
        if (state_->loading.front().waiting.empty()) {
            state_->keep(state_->loading.front().armatures);
            complete.push_back(std::move(state_->loading.front()));
            state_->loading.pop_front();
        }
    } while (steadySeconds() < end);
    for (const Loading& job : complete)
        if (job.done && (!job.targeted || job.target.callable()))
            job.done(1);
}

bool ArmatureStore::has(const std::string& name) const
{
    return state_->armatures.count(name) > 0;
}

// Goes by the file that an armature came from, not by its name. A queued job for the file is not
// touched and will still add its armatures.
void ArmatureStore::release(const std::string& file)
{
    const std::string path = files().fullPath(file);
    std::erase_if(state_->armatures, [&](const auto& entry) { return entry.second->file == path; });
}

void ArmatureStore::clear()
{
    state_->armatures.clear();
}

std::shared_ptr<const ArmatureData> ArmatureStore::find(const std::string& name) const
{
    const auto found = state_->armatures.find(name);
    return found == state_->armatures.end() ? nullptr : found->second;
}

std::vector<std::string> ArmatureStore::motions(const std::string& name) const
{
    std::vector<std::string> names;
    if (const auto data = find(name))
        for (const MotionData& motion : data->motions)
            names.push_back(motion.name);
    return names;
}

int ArmatureStore::frameCount(const std::string& name, const std::string& motion) const
{
    // Holds the armature while the motion inside it is looked at. An unknown name or motion gives
    // 0.
    const auto data = find(name);
    const MotionData* found = data ? data->motion(motion) : nullptr;
    return found ? found->frames : 0;
}

} // namespace engine
