/*
 * Gives the write time and size of a file in the writable folder, and remembers each answer until
 * the count of file changes moves on.
 */
#include "engine/render/FileStamp.h"

#include "engine/storage/Files.h"

#include <filesystem>
#include <mutex>
#include <unordered_map>
#include <utility>

namespace engine {

namespace {

FileStamp readStamp(const std::string& path)
{
    std::error_code error;
    const auto time = std::filesystem::last_write_time(path, error);
    const auto size = std::filesystem::file_size(path, error);
    return error ? FileStamp{} : FileStamp{static_cast<std::int64_t>(time.time_since_epoch().count()), size};
}

}

// Asked on every use of a picture, from two threads: the file system answers once after each change.
FileStamp fileStamp(const std::string& path)
{
    static std::mutex mutex;
    static std::unordered_map<std::string, FileStamp> known;
    static std::uint64_t knownSince = 0;
    const std::uint64_t changes = files().changes();
    {
        std::lock_guard lock(mutex);
        if (std::exchange(knownSince, changes) != changes)
            known.clear();
        if (const auto found = known.find(path); found != known.end())
            return found->second;
    }
    // The disk is read outside the lock, so a slow read doesn't hold up the other thread.
    const std::string writable = files().writableFolder();
    const bool mayChange = !writable.empty() && path.starts_with(writable);
    const FileStamp stamp = mayChange ? readStamp(path) : FileStamp{};
    std::lock_guard lock(mutex);
    // The other thread may have cleared the map for a newer count meanwhile; a stamp from before
    // that must not enter it.
    if (knownSince == changes)
        known[path] = stamp;
    return stamp;
}

} // namespace engine
