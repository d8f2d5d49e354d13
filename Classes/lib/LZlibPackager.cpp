/*
 * Unpacks zip entries either into a new memory block or to disk, where writeCurrentEntry does the
 * writing. Both ways work on the archive's current entry, so a caller with an open archive has to
 * select one first. The functions that take a path open the archive themselves, and the Archive
 * handle closes it on every return.
 */
#include "lib/LZlibPackager.h"

#include "lib/ZipEntry.h"
#include "lib/ZipEntryReader.h"

#include <cstdio>
#include <memory>
#include <new>
#include <unistd.h>

namespace LQuindle {
namespace {

constexpr unsigned kBufferSize = 8192;
// Checked against the size the archive states before memory is allocated; it also keeps the length
// within an int.
constexpr unsigned long kMaxInMemory = 256ul * 1024 * 1024;
constexpr int kCaseSensitive = 1;

struct CloseArchive {
    void operator()(void* archive) const { unzClose(archive); }
};
using Archive = std::unique_ptr<void, CloseArchive>;

bool isEmpty(const char* text)
{
    return !text || !*text;
}

}

char* LZlibPackager::UnzipToMemory(const char* zipPath, const char* entryName, int* size, const char* password)
{
    if (isEmpty(zipPath) || isEmpty(entryName) || !size)
        return nullptr;
    const Archive archive(unzOpen(zipPath));
    if (!archive || unzLocateFile(archive.get(), entryName, kCaseSensitive) != UNZ_OK)
        return nullptr;
    return UnzipCurrentToMemory(archive.get(), size, password);
}

char* LZlibPackager::UnzipCurrentToMemory(void* archive, int* size, const char* password)
{
    unz_file_info info{};
    if (unzGetCurrentFileInfo(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK
        || info.uncompressed_size == 0 || info.uncompressed_size > kMaxInMemory)
        return nullptr;
    // Without nothrow a lack of memory would throw instead of ending in the null result.
    std::unique_ptr<char[]> content(new (std::nothrow) char[info.uncompressed_size]);
    if (!content)
        return nullptr;
    const int length = static_cast<int>(info.uncompressed_size);
    ZipEntryReader entry(archive, password);
    // A byte arriving here would mean that the entry is longer than its stated size.
    char beyond = 0;
    // Only the read after the last byte tells that the entry is sound and the password right.
    if (entry.read(content.get(), static_cast<unsigned>(length)) != length || entry.read(&beyond, 1) != 0)
        return nullptr;
    *size = length;
    // Ownership passes to the caller; size has been written only on this path.
    return content.release();
}

int LZlibPackager::Run_UnzipCurrentFile(void* archive, const char* password, char* buffer, unsigned bufferSize)
{
    if (!archive || !buffer || bufferSize == 0)
        return -1;
    const EntryResult result = writeCurrentEntry(archive, "", password, buffer, bufferSize);
    if (result.step == EntryResult::Written)
        return 0;
    // A failure without an error number still has to differ from 0, which means success.
    return result.error != 0 ? result.error : -1;
}

int LZlibPackager::Unzip(const char* zipPath, const char* password)
{
    const Archive archive(isEmpty(zipPath) ? nullptr : unzOpen(zipPath));
    unz_global_info info{};
    if (!archive || unzGetGlobalInfo(archive.get(), &info) != UNZ_OK)
        return -1;
    const auto buffer = std::make_unique<char[]>(kBufferSize);
    for (unsigned long entry = 0; entry < info.number_entry; ++entry) {
        // A freshly opened archive already stands on its first entry, so three entries need only
        // two moves.
        if (const int error = entry > 0 ? unzGoToNextFile(archive.get()) : 0) {
            std::printf("error %d with zipfile in unzGoToNextFile\n", error);
            return error;
        }
        // The first failure ends the run; entries written before it stay on disk.
        if (const int error = Run_UnzipCurrentFile(archive.get(), password, buffer.get(), kBufferSize))
            return error;
    }
    return 0;
}

int LZlibPackager::Unzip_Folder(const char* zipPath, const char* folder, const char* password)
{
    // chdir acts on the whole process and comes before the archive is opened, so a relative
    // zipPath is looked up from the new folder. An empty folder name leaves the directory as it
    // is.
    if (isEmpty(zipPath) || (!isEmpty(folder) && chdir(folder) != 0))
        return -1;
    return Unzip(zipPath, password);
}

int LZlibPackager::Unzip_OneFile(const char* zipPath, const char* entryName, const char* password)
{
    if (isEmpty(zipPath) || isEmpty(entryName))
        return -1;
    const Archive archive(unzOpen(zipPath));
    if (!archive || unzLocateFile(archive.get(), entryName, kCaseSensitive) != UNZ_OK)
        return -1;
    const auto buffer = std::make_unique<char[]>(kBufferSize);
    // The meaning turns round here: 0 from the call is success, reported as 1.
    return Run_UnzipCurrentFile(archive.get(), password, buffer.get(), kBufferSize) == 0 ? 1 : 0;
}

}
