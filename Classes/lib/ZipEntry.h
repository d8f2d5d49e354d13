#pragma once

#include <string>
#include <string_view>
#include <unzip.h>

namespace LQuindle {

// Names inside an archive come from outside: none may lead out of the folder that it is unpacked into.
bool isSafeEntryName(std::string_view name);

struct EntryResult {
    enum Step { Written, NoInformation, UnsafeName, NoFolder, NotOpened, NoTarget, ReadFailed, WriteFailed };
    Step step = Written;
    bool isFolder = false;
    int error = 0; // of the zip reader, when it gave one
};

// Unpacks the archive's current entry below root, which is empty or ends in "/". The file appears only when all
// of it was read, checked and written.
EntryResult writeCurrentEntry(
    unzFile archive, const std::string& root, const char* password, char* buffer, unsigned bufferSize);

}
