#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/storage/Cipher.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/storage/WholeFile.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <optional>

namespace engine {
namespace {

using Secrets = std::map<std::string, std::string>;

// Each text is preceded by its length in decimal and a colon.
std::string pack(const Secrets& secrets)
{
    std::string out;
    for (const auto& [key, value] : secrets)
        for (const std::string& text : {key, value})
            out += std::to_string(text.size()) + ":" + text;
    return out;
}

std::string takeText(std::string_view& in)
{
    const std::size_t colon = in.find(':');
    if (colon == in.npos)
        return in = {}, std::string();
    const std::size_t length = std::strtoull(std::string(in.substr(0, colon)).c_str(), nullptr, 10);
    in.remove_prefix(colon + 1);
    std::string text(in.substr(0, length));
    in.remove_prefix(text.size());
    return text;
}

Secrets unpack(std::string_view in)
{
    Secrets secrets;
    while (!in.empty()) {
        std::string key = takeText(in);
        secrets[std::move(key)] = takeText(in);
    }
    return secrets;
}

} // namespace

struct Credentials::State {
    std::recursive_mutex mutex;
    bool loaded = false;
    Secrets secrets;

    static std::string file() { return files().writableFolder() + "credentials"; }
    static std::string keyFile() { return file() + ".key"; }

    static std::optional<CipherKey> readKey()
    {
        const auto bytes = files().read(keyFile());
        CipherKey key;
        if (!bytes || bytes->size() != key.size())
            return std::nullopt;
        std::copy(bytes->begin(), bytes->end(), key.begin());
        return key;
    }

    static std::optional<CipherKey> readOrMakeKey()
    {
        if (auto key = readKey())
            return key;
        const auto key = randomKey();
        const bool kept = key
            && writeWholeFile(keyFile(), {reinterpret_cast<const char*>(key->data()), key->size()}, Access::OwnerOnly);
        return kept ? key : std::nullopt;
    }

    void load()
    {
        if (loaded)
            return;
        loaded = true;
        const std::string bytes = files().readText(file());
        if (bytes.empty())
            return;
        const auto key = readKey();
        const auto text = key ? unseal(bytes, *key) : std::nullopt;
        if (text)
            secrets = unpack(*text);
        else
            log(LogLevel::Error, "credentials", "the stored credentials cannot be deciphered");
    }

    bool save() const
    {
        const auto key = readOrMakeKey();
        const std::string bytes = key ? seal(pack(secrets), *key) : std::string();
        if (!bytes.empty() && writeWholeFile(file(), bytes, Access::OwnerOnly))
            return true;
        log(LogLevel::Error, "credentials", "cannot be stored");
        return false;
    }
};

namespace {

Credentials::State& credentialsState()
{
    static auto* state = new Credentials::State;
    return *state;
}

} // namespace

Credentials::Credentials()
    : state_(&credentialsState())
{
}

Credentials& credentials()
{
    static auto* service = new Credentials;
    return *service;
}

void resetCredentials()
{
    Credentials::State& state = credentialsState();
    std::lock_guard lock(state.mutex);
    state.loaded = false;
    state.secrets.clear();
}

std::string Credentials::get(const std::string& key, const std::string& fallback)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    if (const auto found = state_->secrets.find(key); found != state_->secrets.end())
        return found->second;
    if (!settings().has(key))
        return fallback;
    const std::string value = settings().getText(key);
    state_->secrets[key] = value;
    if (state_->save())
        settings().remove(key);
    return value;
}

void Credentials::set(const std::string& key, const std::string& value)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    const auto found = state_->secrets.find(key);
    if (found != state_->secrets.end() && found->second == value)
        return;
    state_->secrets[key] = value;
    if (state_->save())
        settings().remove(key);
}

void Credentials::remove(const std::string& key)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    if (state_->secrets.erase(key))
        state_->save();
    settings().remove(key);
}

} // namespace engine
