// Tells whether a file in the writable folder was replaced since it was read. Packaged files never change.
#pragma once

#include <cstdint>
#include <string>

namespace engine {

struct FileStamp {
    std::int64_t time = 0;
    std::uintmax_t size = 0;
    auto operator<=>(const FileStamp&) const = default;
};

FileStamp fileStamp(const std::string& path);

} // namespace engine
