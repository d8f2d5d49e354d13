// AES-256-GCM: a sealed text is nonce (12 bytes), tag (16 bytes), content. A changed byte makes it unreadable.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

using CipherKey = std::array<std::uint8_t, 32>;

std::string seal(std::string_view text, const CipherKey& key); // empty when the system gives no randomness
std::optional<std::string> unseal(std::string_view bytes, const CipherKey& key);
std::optional<CipherKey> randomKey();
CipherKey keyFromText(std::string_view text); // for keys that ship as text

} // namespace engine
