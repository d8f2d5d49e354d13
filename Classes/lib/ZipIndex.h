#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <unzip.h>

namespace LQuindle {

// An archive held in memory, for reading many of its entries: the file is read once, and each entry is found at once
// instead of by a walk through all names.
class ZipIndex {
public:
    explicit ZipIndex(const char* zipPath);
    ~ZipIndex();
    ZipIndex(const ZipIndex&) = delete;
    ZipIndex& operator=(const ZipIndex&) = delete;

    // As LZlibPackager::UnzipToMemory.
    char* UnzipToMemory(const char* entryName, int* size, const char* password) const;

private:
    zlib_filefunc_def memory();

    std::string content_;
    std::size_t position_ = 0;
    unzFile archive_ = nullptr;
    std::unordered_map<std::string, unz_file_pos> positions_;
};

}
