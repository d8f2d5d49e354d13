/*
 * Keeps secret texts by key, in memory and in two enciphered files. get, set and remove lock the
 * one shared State and first call load, which reads the files once and repeats a save that failed.
 * get and set also move values over from the settings: a value is stored here first and removed
 * there afterwards.
 */
#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/storage/Cipher.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/storage/WholeFile.h"

#include <algorithm>
#include <array>
#include <map>
#include <mutex>
#include <optional>

namespace engine {
namespace {

using Secrets = std::map<std::string, std::string>;

// Each text is preceded by its length in decimal and a colon.
std::string pack(const Secrets& secrets)
{
    // A key "a" with the value "xyz" becomes 1:a3:xyz. Thanks to the lengths, the texts may hold
    // colons themselves.
    std::string out;
    for (const auto& [key, value] : secrets)
        for (const std::string& text : {key, value})
            out += std::to_string(text.size()) + ":" + text;
    return out;
}

std::string takeText(std::string_view& in)
{
    // Takes one text off the front: 1:a3:xyz gives "a" and leaves 3:xyz. Without a colon the rest
    // is dropped, so that the loop in unpack ends.
    const std::size_t colon = in.find(':');
    if (colon == in.npos)
        return in = {}, std::string();
    const std::size_t length = std::strtoull(std::string(in.substr(0, colon)).c_str(), nullptr, 10);
    in.remove_prefix(colon + 1);
    std::string text(in.substr(0, length));
    // Uses the size of the text and not the stated length, which may reach beyond the end.
    in.remove_prefix(text.size());
    return text;
}

Secrets unpack(std::string_view in)
{
    Secrets secrets;
    while (!in.empty()) {
        // Needs a statement of its own: in an assignment the right side is evaluated first, so the
        // value would be taken before the key.
        std::string key = takeText(in);
        secrets[std::move(key)] = takeText(in);
    }
    return secrets;
}

} // namespace

// An account hangs on them, so there are two files, each with a key of its own: a damaged one costs nothing.
struct Credentials::State {
    // Recursive because get calls set while it holds the lock.
    std::recursive_mutex mutex;
    bool loaded = false;
    // False from the start of a save until both files are written; load takes it as a sign to try
    // again.
    bool isStored = true;
    Secrets secrets;

    static std::array<std::string, 2> places()
    {
        const std::string file = files().writableFolder() + "credentials";
        return {file, file + ".copy"};
    }

    static std::optional<CipherKey> readKey(const std::string& file)
    {
        const auto bytes = files().read(file + ".key");
        CipherKey key;
        if (!bytes || bytes->size() != key.size())
            return std::nullopt;
        std::copy(bytes->begin(), bytes->end(), key.begin());
        return key;
    }

    static std::optional<CipherKey> readOrMakeKey(const std::string& file)
    {
        if (auto key = readKey(file))
            return key;
        putAside(file + ".key");
        const auto key = randomKey();
        // Only a key that was written is returned, since nothing sealed under a lost key could be
        // read again.
        const bool kept = key
            && writeWholeFile(
                file + ".key", {reinterpret_cast<const char*>(key->data()), key->size()}, Access::OwnerOnly);
        return kept ? key : std::nullopt;
    }

    static std::optional<std::string> read(const std::string& file)
    {
        const auto key = readKey(file);
        auto text = key ? unseal(files().readText(file), *key) : std::nullopt;
        if (!text && putAside(file))
            log(LogLevel::Error, "credentials", file + " cannot be deciphered");
        return text;
    }

    void load()
    {
        // Stands before the test of loaded, so that each later get, set or remove tries again.
        if (!isStored) // the disk may have room again
            save();
        if (loaded)
            return;
        loaded = true;
        const auto first = read(places()[0]), second = read(places()[1]);
        if (!first && !second)
            return;
        secrets = unpack(first ? *first : *second); // the first is written first
        // They differ when one cannot be read or when a save stopped between the two files; saving
        // makes them equal again.
        if (first != second)
            save();
    }

    bool save()
    {
        isStored = false;
        for (const std::string& file : places()) {
            const auto key = readOrMakeKey(file);
            const std::string bytes = key ? seal(pack(secrets), *key) : std::string();
            // A sealed text has at least 28 bytes, even without any secrets, so empty bytes mean
            // that key or sealing failed. A failure at the first file returns before the second is
            // touched.
            if (bytes.empty() || !writeWholeFile(file, bytes, Access::OwnerOnly)) {
                log(LogLevel::Error, "credentials", file + " cannot be stored");
                return false;
            }
        }
        return isStored = true;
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
    // The files stay as they are, and the next call reads them anew.
    state.loaded = false;
    state.isStored = true;
    state.secrets.clear();
}

std::string Credentials::get(const std::string& key, const std::string& fallback)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    const auto found = state_->secrets.find(key);
    if (!settings().has(key))
        return found == state_->secrets.end() ? fallback : found->second;
    // If both places have the key, the value stored here wins over the one in the settings.
    const std::string value = found == state_->secrets.end() ? settings().getText(key) : found->second;
    set(key, value); // a move that was cut off is ended, too
    return value;
}

void Credentials::set(const std::map<std::string, std::string>& values)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    const Secrets before = state_->secrets;
    bool isNew = false;
    for (const auto& [key, value] : values) {
        state_->secrets[key] = value;
        isNew = isNew || settings().has(key);
    }
    // Nothing is written if no value changed and the settings hold none of the keys. After a
    // failed save the settings keep theirs, so the only stored value is not lost.
    if ((!isNew && state_->secrets == before) || !state_->save())
        return;
    for (const auto& [key, value] : values)
        settings().remove(key);
}

void Credentials::remove(const std::string& key)
{
    std::lock_guard lock(state_->mutex);
    state_->load();
    if (state_->secrets.erase(key))
        state_->save();
    // Otherwise the next get would find the old value in the settings and move it back here.
    settings().remove(key);
}

} // namespace engine
