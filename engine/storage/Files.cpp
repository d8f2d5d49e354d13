/*
 * Turns names into paths and does the reading, writing and deleting for them. A relative name is
 * tried in each search folder and then under the package root, and a hit is remembered; reading
 * goes through that lookup. Writing and deleting put relative paths under the writable folder
 * instead, then forget the remembered hits and raise the change count. Everything lives in one
 * shared State whose mutex isn't recursive, so a method must not hold it while it calls another
 * one that locks.
 */
#include "engine/storage/Files.h"

#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/storage/WholeFile.h"

#include <SDL.h>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <unordered_map>

namespace engine {
namespace fs = std::filesystem;

struct Files::State {
    mutable std::mutex mutex;
    std::string packageRoot = "./";
    std::string writableFolder;
    std::vector<std::string> searchPaths;
    // A remembered path is returned without another look at the disk, so whatever moves files or
    // folders has to clear this.
    std::unordered_map<std::string, std::string> found; // never holds a miss

    void purge()
    {
        std::lock_guard lock(mutex);
        found.clear();
        ++changes;
    }
    // Atomic, since changes() reads it without the mutex.
    std::atomic<std::uint64_t> changes = 1;
};

namespace {

Files::State& filesState()
{
    // Never deleted, so it can still be used while other statics are destroyed at exit.
    static auto* state = new Files::State;
    return *state;
}

// "res" becomes "res/" and "res/" stays. An empty path stays empty, because a bare "/" would mean
// the root of the disk.
std::string asFolder(std::string path)
{
    if (!path.empty() && path.back() != '/')
        path += '/';
    return path;
}

bool isAbsolute(const std::string& path)
{
    return !path.empty() && path[0] == '/';
}

bool isFile(const std::string& path)
{
    // With an error code, a missing or unreachable path gives false instead of an exception.
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool isFolder(const std::string& path)
{
    std::error_code error;
    return fs::is_directory(path, error);
}

template <class Bytes>
std::optional<Bytes> readWhole(const std::string& path)
{
    // Opened at its end, so that tellg() gives the size.
    std::ifstream in(path, std::ios::binary | std::ios::ate);
    if (path.empty() || !in)
        return std::nullopt;
    const auto size = static_cast<std::streamoff>(in.tellg());
    if (size < 0)
        return std::nullopt;
    Bytes bytes(static_cast<std::size_t>(size), {});
    in.seekg(0);
    // An empty file skips the read and comes back as an empty value, unlike a missing one, which
    // gives nothing.
    if (size > 0 && !in.read(reinterpret_cast<char*>(bytes.data()), size))
        return std::nullopt;
    return bytes;
}

std::string platformFolder()
{
    // SDL hands over the string, so it is copied and then freed with SDL_free. Null means that
    // there is no such folder, and the current one serves.
    char* path = SDL_GetPrefPath(nullptr, "game");
    std::string folder = path ? path : "./";
    SDL_free(path);
    return folder;
}

} // namespace

Files::Files()
    : state_(&filesState())
{
}

Files& files()
{
    static auto* service = new Files;
    return *service;
}

void resetFiles()
{
    // Cleared by hand under one lock, as purge() would lock the same mutex again. The count goes
    // up rather than back to 1, so that someone who kept an older count sees a difference.
    Files::State& state = filesState();
    std::lock_guard lock(state.mutex);
    state.packageRoot = "./";
    state.writableFolder.clear();
    state.searchPaths.clear();
    state.found.clear();
    ++state.changes;
}

void Files::setPackageRoot(const std::string& folder)
{
    std::lock_guard lock(state_->mutex);
    state_->packageRoot = folder.empty() ? "./" : asFolder(folder);
    state_->found.clear();
}

const std::string& Files::packageRoot() const
{
    return state_->packageRoot;
}

void Files::setWritableFolder(const std::string& folder)
{
    std::lock_guard lock(state_->mutex);
    // An empty folder makes writableFolder() ask the platform again.
    state_->writableFolder = asFolder(folder);
    state_->found.clear();
    ++state_->changes;
}

std::string Files::writableFolder() const
{
    std::lock_guard lock(state_->mutex);
    if (state_->writableFolder.empty())
        state_->writableFolder = platformFolder();
    return state_->writableFolder;
}

// Relative folders are joined to the package root of this moment: with the root "data/", "res" is
// kept as "data/res/". A root set later doesn't move them, so set the root first.
void Files::setSearchPaths(const std::vector<std::string>& folders)
{
    std::lock_guard lock(state_->mutex);
    state_->searchPaths.clear();
    for (const std::string& folder : folders)
        state_->searchPaths.push_back(asFolder(isAbsolute(folder) ? folder : state_->packageRoot + folder));
    state_->found.clear();
}

std::vector<std::string> Files::searchPaths() const
{
    std::lock_guard lock(state_->mutex);
    return state_->searchPaths;
}

std::string Files::fullPath(const std::string& name) const
{
    if (name.empty())
        return {};
    // Absolute names skip both the search and the memory, and are checked on the disk at each
    // call.
    if (isAbsolute(name))
        return isFile(name) ? name : std::string();
    std::lock_guard lock(state_->mutex);
    if (const auto known = state_->found.find(name); known != state_->found.end())
        return known->second;
    // With the folders "a/" and "b/", "x.png" is tried as "a/x.png", then "b/x.png", then under
    // the package root.
    for (const std::string& folder : state_->searchPaths)
        if (isFile(folder + name))
            return state_->found[name] = folder + name;
    if (isFile(state_->packageRoot + name))
        return state_->found[name] = state_->packageRoot + name;
    return {};
}

bool Files::folderExists(const std::string& path) const
{
    if (path.empty() || isAbsolute(path))
        return isFolder(path);
    // Works on a copy of the list. The getters used here lock for themselves, so the mutex can't
    // be held around them.
    for (const std::string& folder : searchPaths())
        if (isFolder(folder + path))
            return true;
    return isFolder(writableFolder() + path) || isFolder(packageRoot() + path);
}

std::optional<std::vector<std::uint8_t>> Files::read(const std::string& name) const
{
    // A missing name arrives as an empty path, which readWhole() answers with nothing.
    return readWhole<std::vector<std::uint8_t>>(fullPath(name));
}

std::string Files::readText(const std::string& name) const
{
    return readWhole<std::string>(fullPath(name)).value_or(std::string());
}

bool Files::write(const std::string& path, std::span<const std::uint8_t> bytes)
{
    return write(path, std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}

bool Files::write(const std::string& path, const std::string& text)
{
    const std::string place = isAbsolute(path) ? path : writableFolder() + path;
    std::error_code error;
    // The error is ignored here: if the folder couldn't be made, the write below fails and is
    // logged.
    fs::create_directories(fs::path(place).parent_path(), error);
    const bool good = writeWholeFile(place, text);
    if (!good)
        log(LogLevel::Error, "files", "cannot write " + place);
    // The new file may hide one that was found further down the search order, so old hits can't be
    // kept.
    state_->purge();
    return good;
}

bool Files::remove(const std::string& path)
{
    std::error_code error;
    const std::string place = isAbsolute(path) ? path : writableFolder() + path;
    // fs::remove would also delete an empty folder, hence the check. False as well when nothing
    // was there.
    const bool gone = !isFolder(place) && fs::remove(place, error);
    state_->purge();
    return gone;
}

bool Files::makeFolder(const std::string& path)
{
    const std::string place = isAbsolute(path) ? path : writableFolder() + path;
    std::error_code error;
    fs::create_directories(place, error);
    // Judged by the outcome, as create_directories() returns false for a folder that already
    // exists.
    return isFolder(place);
}

bool Files::removeFolder(const std::string& path)
{
    // An empty path would stand for the writable folder itself and delete everything in it.
    if (path.empty())
        return false;
    const std::string place = isAbsolute(path) ? path : writableFolder() + path;
    std::error_code error;
    // On failure remove_all() returns the largest number, which is also above 0, so the error has
    // to be checked too. Part of the folder may be gone by then, so the purge follows in either
    // case.
    const bool gone = isFolder(place) && fs::remove_all(place, error) > 0 && !error;
    state_->purge();
    return gone;
}

std::uint64_t Files::changes() const
{
    return state_->changes;
}

void Files::purgeLookup()
{
    state_->purge();
}

} // namespace engine
