/*
 * Turns a script into the sign followed by its sealed text, and back; with an empty sign, or bytes
 * that do not begin with it, decipherScript returns the input unchanged.
 */
#include "engine/script/ScriptEngine.h"
#include "engine/storage/Cipher.h"

namespace engine {

std::string encipherScript(const std::string& text, const std::string& key, const std::string& sign)
{
    return sign + seal(text, keyFromText(key));
}

std::optional<std::string> decipherScript(const std::string& bytes, const std::string& key, const std::string& sign)
{
    if (sign.empty() || !bytes.starts_with(sign))
        return bytes;
    return unseal(std::string_view(bytes).substr(sign.size()), keyFromText(key));
}

} // namespace engine
