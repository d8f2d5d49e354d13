// Tells whether a file in the writable folder was replaced since it was read. Packaged files never change.
#pragma once

#include "engine/storage/Files.h"

#include <cstdint>
#include <filesystem>

namespace engine {

struct FileStamp {
    std::int64_t time = 0;
    std::uintmax_t size = 0;
    auto operator<=>(const FileStamp&) const = default;
};

inline FileStamp fileStamp(const std::string& path)
{
    const std::string writable = files().writableFolder();
    if (writable.empty() || !path.starts_with(writable))
        return {};
    std::error_code error;
    const auto time = std::filesystem::last_write_time(path, error);
    const auto size = std::filesystem::file_size(path, error);
    return error ? FileStamp{} : FileStamp{static_cast<std::int64_t>(time.time_since_epoch().count()), size};
}

} // namespace engine
