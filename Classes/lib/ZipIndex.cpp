/*
 * Loads a whole archive into content_ and lets the zip library read it through callbacks, with
 * position_ as the file pointer. The constructor walks the entries once and notes each place in
 * positions_; UnzipToMemory jumps there and leaves the unpacking to LZlibPackager. Although that
 * method is const, it moves the shared position_ and the archive's current entry, so calls on one
 * index must not overlap.
 */
#include "lib/ZipIndex.h"

#include "lib/LZlibPackager.h"

#include <algorithm>
#include <cstring>
#include <fstream>

namespace LQuindle {

// The zip library reads through these as from a file; `self` is the index.
zlib_filefunc_def ZipIndex::memory()
{
    zlib_filefunc_def functions{};
    functions.opaque = this;
    // The library takes a null stream for a failed open, so the index itself serves as the stream.
    functions.zopen_file = [](voidpf self, const char*, int) { return self; };
    functions.zread_file = [](voidpf self, voidpf, void* target, uLong size) -> uLong {
        auto& index = *static_cast<ZipIndex*>(self);
        const std::size_t count = std::min<std::size_t>(size, index.content_.size() - index.position_);
        std::memcpy(target, index.content_.data() + index.position_, count);
        index.position_ += count;
        return count;
    };
    functions.zwrite_file = [](voidpf, voidpf, const void*, uLong) -> uLong { return 0; };
    functions.ztell_file = [](voidpf self, voidpf) {
        return static_cast<long>(static_cast<ZipIndex*>(self)->position_);
    };
    functions.zseek_file = [](voidpf self, voidpf, uLong offset, int origin) -> long {
        auto& index = *static_cast<ZipIndex*>(self);
        const std::size_t size = index.content_.size();
        const std::size_t from = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? index.position_ : size;
        // Written as a subtraction because from + offset could wrap. A negative offset arrives as
        // a huge number and is refused too.
        if (offset > size - from)
            return -1;
        index.position_ = from + offset;
        return 0;
    };
    functions.zclose_file = [](voidpf, voidpf) { return 0; };
    functions.zerror_file = [](voidpf, voidpf) { return 0; };
    return functions;
}

ZipIndex::ZipIndex(const char* zipPath)
{
    std::ifstream file(zipPath ? zipPath : "", std::ios::binary | std::ios::ate);
    if (file) {
        // The file was opened at its end, so tellg gives its size; a failure gives -1 and counts
        // as 0.
        content_.resize(static_cast<std::size_t>(std::max<std::streamoff>(file.tellg(), 0)));
        file.seekg(0).read(content_.data(), static_cast<std::streamsize>(content_.size()));
        zlib_filefunc_def functions = memory();
        archive_ = unzOpen2(zipPath, &functions);
    }
    for (int next = archive_ ? unzGoToFirstFile(archive_) : UNZ_PARAMERROR; next == UNZ_OK;
         next = unzGoToNextFile(archive_)) {
        char name[257] = {};
        unz_file_info info{};
        unz_file_pos position{};
        // Of several entries with the same name, try_emplace keeps the first.
        if (unzGetCurrentFileInfo(archive_, &info, name, sizeof(name) - 1, nullptr, 0, nullptr, 0) == UNZ_OK
            && unzGetFilePos(archive_, &position) == UNZ_OK)
            positions_.try_emplace(name, position);
    }
}

ZipIndex::~ZipIndex()
{
    if (archive_)
        unzClose(archive_);
}

char* ZipIndex::UnzipToMemory(const char* entryName, int* size, const char* password) const
{
    const auto found = positions_.find(entryName ? entryName : "");
    // An archive that failed to open has no positions, so a null archive_ gets no further than
    // this.
    if (found == positions_.end())
        return nullptr;
    unz_file_pos position = found->second;
    return unzGoToFilePos(archive_, &position) == UNZ_OK
        ? LZlibPackager().UnzipCurrentToMemory(archive_, size, password)
        : nullptr;
}

}
