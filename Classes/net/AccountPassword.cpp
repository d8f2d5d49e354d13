/*
 * Turns a password of up to nine bytes into sixteen characters of text under an account id, and
 * back again. An empty id, or text that isn't valid, gives an empty string.
 */
#include "net/AccountPassword.h"

#include "net/LSecurity.h"

#include <algorithm>
#include <openssl/evp.h>

namespace LQuindle {
namespace {

constexpr std::size_t kField = kMaxPassword + 1; // ends with a zero that stays as it is
// Base64 makes four characters of each three bytes begun: the 10 bytes of kField need four groups,
// so 16 characters.
constexpr std::size_t kEncoded = 16;

// Works both ways.
bool cipher(unsigned char* field, const std::string& id)
{
    const auto length = static_cast<unsigned char>(id.size());
    if (length == 0)
        return false;
    LSecurity::LSecuirty_EncryptDecrypt(field, kMaxPassword, nullptr, 0);
    LSecurity::LSecuirty_EncryptDecrypt(field, kMaxPassword, id.data(), length);
    return true;
}

}

std::string encodePassword(const std::string& id, const std::string& password)
{
    unsigned char field[kField] = {};
    std::copy_n(password.begin(), std::min(password.size(), kMaxPassword), field);
    if (!cipher(field, id))
        return {};
    // One more than the text, because EVP_EncodeBlock ends it with a zero.
    unsigned char text[kEncoded + 1];
    const int size = EVP_EncodeBlock(text, field, kField);
    return {text, text + size};
}

std::string decodePassword(const std::string& id, const std::string& encoded)
{
    // Sixteen characters decode to 12 bytes, padding included, so kField bytes would be too few.
    unsigned char field[kEncoded] = {};
    if (encoded.size() != kEncoded
        || EVP_DecodeBlock(field, reinterpret_cast<const unsigned char*>(encoded.data()), kEncoded) < 0
        || !cipher(field, id))
        return {};
    return {field, std::find(field, field + kMaxPassword, 0)};
}

}
