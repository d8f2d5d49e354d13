#pragma once

#include <array>
#include <cstdint>
#include <unzip.h>
#include <zlib.h>

namespace LQuindle {

// Reads the current entry of an archive from its beginning to its end. The system's zip library is built without
// passwords, so the entry is deciphered, inflated and checked here.
class ZipEntryReader {
public:
    ZipEntryReader(unzFile archive, const char* password);
    ~ZipEntryReader();
    ZipEntryReader(const ZipEntryReader&) = delete;
    ZipEntryReader& operator=(const ZipEntryReader&) = delete;

    // 0, or why the entry cannot be read.
    int error() const { return error_; }

    // The bytes read, 0 at the end of a sound entry, negative for a broken one or a wrong password.
    int read(char* target, unsigned size);

private:
    void fill();
    void copyOut();
    void decipher(Bytef* bytes, unsigned count);
    void mix(std::uint8_t plain);

    unzFile archive_;
    unz_file_info info_{};
    std::array<std::uint32_t, 3> keys_{0x12345678, 0x23456789, 0x34567890};
    std::array<Bytef, 16384> input_;
    z_stream stream_{};
    std::uint64_t length_ = 0;
    uLong sum_ = 0;
    int error_ = UNZ_OK;
    bool open_ = false;
    bool ended_ = false;
};

}
