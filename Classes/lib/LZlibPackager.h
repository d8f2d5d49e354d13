#pragma once

#include <ctime>

namespace LQuindle {

// Reads zip archives, with a password where one is given. The table archive is read entry by entry into memory.
class LZlibPackager {
public:
    virtual ~LZlibPackager() = default;

    // The whole entry, to be released with delete[]; null on any failure and for an empty entry.
    char* UnzipToMemory(const char* zipPath, const char* entryName, int* size, const char* password);

    // The same for the current entry of an open archive.
    char* UnzipCurrentToMemory(void* archive, int* size, const char* password);

    // 0 when the archive's current entry was written to disk.
    int Run_UnzipCurrentFile(void* archive, const char* password, char* buffer, unsigned bufferSize);

    // All entries, into the current directory of the process; 0 or the first error.
    int Unzip(const char* zipPath, const char* password);

    // The same into a folder, which stays the current directory afterwards.
    int Unzip_Folder(const char* zipPath, const char* folder, const char* password);

    // 1 written, 0 failed, -1 when the archive or the entry cannot be opened.
    int Unzip_OneFile(const char* zipPath, const char* entryName, const char* password);

    // Archives are only read.
    int Zip_Folder(const char*, const char*, const char*) { return 0; }
    int Zip_OneFile(const char*, const char*, const char*) { return 0; }
};

// Unpacked files keep the time at which they were written.
inline void change_file_date(const char*, unsigned long, const std::tm&) { }

}
