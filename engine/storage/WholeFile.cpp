/*
 * Writes all bytes to a draft in the target's folder and renames it over the target, which
 * replaces the old file in one step. If any step fails, the draft is deleted and the target stays
 * as it was.
 */
#include "engine/storage/WholeFile.h"

#include <atomic>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace engine {
namespace {

bool writeAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        // The system may take fewer bytes than offered, so the rest is offered again.
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written <= 0)
            return false;
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

} // namespace

bool writeWholeFile(const std::string& path, std::string_view bytes, Access access)
{
    // Threads may write the same file; each has a draft of its own.
    static std::atomic<unsigned> drafts{0};
    const std::string draft = path + "." + std::to_string(::getpid()) + "-" + std::to_string(++drafts) + ".new";
    const bool ownerOnly = access == Access::OwnerOnly;
    const int file = ::open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, ownerOnly ? 0600 : 0644);
    if (file < 0)
        return false;
    bool good = writeAll(file, bytes) && (!ownerOnly || ::fsync(file) == 0);
    // Closed even after a failed write; close() itself can report a late write error.
    good = ::close(file) == 0 && good;
    if (good && std::rename(draft.c_str(), path.c_str()) == 0)
        return true;
    ::unlink(draft.c_str());
    return false;
}

bool putAside(const std::string& path)
{
    std::string name;
    // Takes the first free number: ".damaged-1", then ".damaged-2", so earlier ones aren't
    // overwritten.
    for (int number = 1; name.empty() || ::access(name.c_str(), F_OK) == 0; ++number)
        name = path + ".damaged-" + std::to_string(number);
    return std::rename(path.c_str(), name.c_str()) == 0;
}

} // namespace engine
