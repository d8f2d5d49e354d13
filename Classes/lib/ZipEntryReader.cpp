/*
 * Reads one entry as a chain: raw bytes from the zip library, deciphering where the entry is
 * enciphered, then inflating or plain copying. read calls fill when the input has run dry and
 * copyOut to serve the caller's buffer, and sums up length and CRC of the plain bytes. Keys,
 * stream and sums only move forward, so an entry is read once and in order. An error stays in
 * error_, and later reads return it again.
 */
#include "lib/ZipEntryReader.h"

#include <algorithm>

namespace LQuindle {
namespace {

constexpr uLong kEnciphered = 1;
constexpr int kHeaderSize = 12;
constexpr int kStored = 0;

}

ZipEntryReader::ZipEntryReader(unzFile archive, const char* password)
    : archive_(archive)
{
    int method = 0;
    int level = 0;
    error_ = unzGetCurrentFileInfo(archive, &info_, nullptr, 0, nullptr, 0, nullptr, 0);
    // The final 1 asks for the raw bytes, so the library doesn't inflate them.
    if (error_ == UNZ_OK)
        error_ = unzOpenCurrentFile2(archive, &method, &level, 1);
    open_ = error_ == UNZ_OK;
    if (!open_)
        return;
    // Negative window bits stand for deflate data without a zlib header, as zip entries hold it.
    if (method != kStored && (method != Z_DEFLATED || inflateInit2(&stream_, -MAX_WBITS) != Z_OK)) {
        error_ = UNZ_BADZIPFILE;
        return;
    }
    if (!(info_.flag & kEnciphered))
        return;

    for (const char* c = password ? password : ""; *c; ++c)
        mix(static_cast<std::uint8_t>(*c));
    // These bytes carry no content, but deciphering them moves the keys to where the first data
    // byte needs them.
    Bytef header[kHeaderSize];
    if (unzReadCurrentFile(archive_, header, kHeaderSize) == kHeaderSize)
        decipher(header, kHeaderSize);
    else
        error_ = UNZ_BADZIPFILE;
}

ZipEntryReader::~ZipEntryReader()
{
    // Only inflateInit2 sets state, so it also tells a deflated entry from a stored one.
    if (stream_.state)
        inflateEnd(&stream_);
    if (open_)
        unzCloseCurrentFile(archive_);
}

int ZipEntryReader::read(char* target, unsigned size)
{
    stream_.next_out = reinterpret_cast<Bytef*>(target);
    // The limit of 1 GiB lets the count fit the int that is returned.
    stream_.avail_out = std::min(size, 0x40000000u);
    const unsigned room = stream_.avail_out;
    while (error_ == UNZ_OK && !ended_ && stream_.avail_out > 0) {
        if (stream_.avail_in == 0)
            fill();
        copyOut();
    }
    const unsigned count = room - stream_.avail_out;
    length_ += count;
    sum_ = crc32(sum_, reinterpret_cast<const Bytef*>(target), count);
    if (error_ == UNZ_OK && ended_ && (length_ != info_.uncompressed_size || sum_ != info_.crc))
        error_ = UNZ_CRCERROR;
    return error_ == UNZ_OK ? static_cast<int>(count) : error_;
}

void ZipEntryReader::fill()
{
    const int count = unzReadCurrentFile(archive_, input_.data(), static_cast<unsigned>(input_.size()));
    stream_.next_in = input_.data();
    stream_.avail_in = static_cast<unsigned>(std::max(count, 0));
    if (info_.flag & kEnciphered)
        decipher(input_.data(), stream_.avail_in);
    // A stored entry ends with its bytes. A deflated one says so itself, perhaps after its last byte was taken.
    ended_ = count <= 0 && !stream_.state;
}

void ZipEntryReader::copyOut()
{
    if (stream_.state) {
        // When a deflated entry breaks off, inflate gets no input and reports Z_BUF_ERROR, which
        // ends the loop in read as an error.
        const int result = inflate(&stream_, Z_NO_FLUSH);
        ended_ = result == Z_STREAM_END;
        if (!ended_ && result != Z_OK)
            error_ = UNZ_BADZIPFILE;
        return;
    }
    const unsigned count = std::min(stream_.avail_in, stream_.avail_out);
    std::copy_n(stream_.next_in, count, stream_.next_out);
    stream_.next_in += count;
    stream_.next_out += count;
    stream_.avail_in -= count;
    stream_.avail_out -= count;
}

void ZipEntryReader::decipher(Bytef* bytes, unsigned count)
{
    for (Bytef* byte = bytes; byte != bytes + count; ++byte) {
        const std::uint32_t seed = (keys_[2] & 0xFFFF) | 2;
        *byte ^= static_cast<Bytef>((seed * (seed ^ 1)) >> 8);
        // The keys advance with the plain byte, so this has to follow the XOR.
        mix(*byte);
    }
}

void ZipEntryReader::mix(std::uint8_t plain)
{
    static const z_crc_t* const table = get_crc_table();
    const auto step = [](std::uint32_t sum, std::uint32_t byte) { return table[(sum ^ byte) & 0xFF] ^ (sum >> 8); };
    keys_[0] = step(keys_[0], plain);
    keys_[1] = (keys_[1] + (keys_[0] & 0xFF)) * 134775813u + 1;
    keys_[2] = step(keys_[2], keys_[1] >> 24);
}

}
