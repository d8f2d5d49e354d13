#pragma once

#include <string_view>

namespace LQuindle {

// The cipher of all packets: both servers and the client hold the same key.
class LSecurity {
public:
    static constexpr unsigned kMaxKeyLength = 252;

    static std::string_view key();

    // Enciphers and deciphers alike. A null key means the shared one.
    static void LSecuirty_EncryptDecrypt(unsigned char* data, unsigned count, const char* key, unsigned keyLength);
};

}
