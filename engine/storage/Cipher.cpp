/*
 * Seals and unseals texts with OpenSSL's AES-256-GCM and makes keys, at random or from a text.
 * seal writes nonce, tag and content into one string, and unseal splits it at the same offsets.
 */
#include "engine/storage/Cipher.h"

#include <limits>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace engine {
namespace {

constexpr int kNonce = 12;
constexpr int kTag = 16;
constexpr int kHead = kNonce + kTag;
// OpenSSL takes lengths as int, so head and content together must stay within that range.
constexpr std::size_t kMost = std::numeric_limits<int>::max() - kHead;

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

Context newContext()
{
    return {EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
}

const std::uint8_t* bytesOf(std::string_view text)
{
    return reinterpret_cast<const std::uint8_t*>(text.data());
}
std::uint8_t* bytesOf(std::string& text)
{
    return reinterpret_cast<std::uint8_t*>(text.data());
}

} // namespace

std::string seal(std::string_view text, const CipherKey& key)
{
    if (text.size() > kMost)
        return {};
    // The content is as long as the text, without padding: 5 bytes of text give 28 + 5 = 33.
    std::string out(kHead + text.size(), '\0');
    std::uint8_t* nonce = bytesOf(out);
    std::uint8_t* tag = nonce + kNonce;
    std::uint8_t* content = nonce + kHead;
    const Context context = newContext();
    int length = 0;
    // Each text needs a fresh nonce, as GCM must not use one twice under the same key. The tag
    // exists only after the final step, so it is fetched last.
    const bool good = RAND_bytes(nonce, kNonce) == 1
        && EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce) == 1
        && EVP_EncryptUpdate(context.get(), content, &length, bytesOf(text), static_cast<int>(text.size())) == 1
        && EVP_EncryptFinal_ex(context.get(), content + length, &length) == 1
        && EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTag, tag) == 1;
    return good ? out : std::string();
}

std::optional<std::string> unseal(std::string_view bytes, const CipherKey& key)
{
    // Exactly 28 bytes are valid and hold an empty text. The first test also keeps the subtraction
    // from wrapping around.
    if (bytes.size() < kHead || bytes.size() - kHead > kMost)
        return std::nullopt;
    const std::string_view content = bytes.substr(kHead);
    std::string tag(bytes.substr(kNonce, kTag));
    std::string out(content.size(), '\0');
    const Context context = newContext();
    int length = 0;
    const bool good = EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.data(), bytesOf(bytes)) == 1
        && EVP_DecryptUpdate(context.get(), bytesOf(out), &length, bytesOf(content), static_cast<int>(content.size()))
            == 1
        && EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTag, tag.data()) == 1
        && EVP_DecryptFinal_ex(context.get(), bytesOf(out) + length, &length) == 1;
    // out is filled before the final step has compared the tag, so it is handed over only if every
    // step succeeded.
    return good ? std::optional(std::move(out)) : std::nullopt;
}

std::optional<CipherKey> randomKey()
{
    CipherKey key;
    return RAND_bytes(key.data(), static_cast<int>(key.size())) == 1 ? std::optional(key) : std::nullopt;
}

CipherKey keyFromText(std::string_view text)
{
    CipherKey key{};
    unsigned length = 0;
    // SHA-256 gives 32 bytes, just the size of a CipherKey, and the same text gives the same key
    // each time.
    EVP_Digest(text.data(), text.size(), key.data(), &length, EVP_sha256(), nullptr);
    return key;
}

} // namespace engine
