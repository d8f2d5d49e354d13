/*
 * XORs data in place with a repeating key, falling back to the shared one.
 */
#include "net/LSecurity.h"

#include <algorithm>

namespace LQuindle {
namespace {

constexpr std::string_view kKey = PACKET_KEY;
static_assert(kKey.size() == 25, "the servers' key has 25 characters");

}

std::string_view LSecurity::key()
{
    return kKey;
}

void LSecurity::LSecuirty_EncryptDecrypt(unsigned char* data, unsigned count, const char* key, unsigned keyLength)
{
    // The caller's keyLength is replaced along with a null key.
    if (!key) {
        key = kKey.data();
        keyLength = static_cast<unsigned>(kKey.size());
    }
    // An unusable key length leaves the data unchanged.
    if (!data || keyLength == 0 || keyLength > kMaxKeyLength)
        return;
    // With 25 key characters, 60 bytes take runs of 25, 25 and 10.
    while (count > 0) {
        const unsigned run = std::min(count, keyLength);
        for (unsigned i = 0; i < run; ++i)
            data[i] ^= static_cast<unsigned char>(key[i]);
        data += run;
        count -= run;
    }
}

}
