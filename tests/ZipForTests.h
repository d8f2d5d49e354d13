#pragma once

#include <string>
#include <utility>
#include <vector>
#include <zip.h>
#include <zlib.h>

// Makes an archive out of names and contents; a name that ends in "/" is a folder.
inline void makeZip(const std::string& path, const std::vector<std::pair<std::string, std::string>>& entries)
{
    const zipFile archive = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, content] : entries) {
        const zip_fileinfo info{};
        zipOpenNewFileInZip(
            archive, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, Z_DEFAULT_COMPRESSION);
        zipWriteInFileInZip(archive, content.data(), static_cast<unsigned>(content.size()));
        zipCloseFileInZip(archive);
    }
    zipClose(archive, nullptr);
}
