#pragma once

#include <cstddef>
#include <cstdio>
#include <string>

// Writes a file beside its target and puts it in place only when it is complete: whatever ends the writing
// early (a full disk, a lost connection, a killed process) leaves the old file as it was.
class NewFile {
public:
    explicit NewFile(std::string target);
    ~NewFile() { discard(); }
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    bool isOpen() const { return file_ != nullptr; }
    bool write(const void* data, std::size_t size);

    // False when any write failed or the file could not be put in place.
    bool commit();
    void discard();

private:
    std::string target_;
    std::string temporary_;
    std::FILE* file_;
    bool whole_ = true;
};
