/*
 * Keeps a map of texts by key and mirrors it in an XML file. The first access loads the file from
 * the writable folder unless open() has named another, so that folder must be set before. Numbers
 * and switches are stored as text and parsed at each read. A change that makes a difference
 * rewrites the whole file before the call returns, with the mutex held.
 */
#include "engine/storage/Settings.h"

#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/WholeFile.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <map>
#include <mutex>
#include <optional>
#include <pugixml.hpp>
#include <sstream>

namespace engine {

// <settings><value key="Locale" text="ko"/></settings>
struct Settings::State {
    // Recursive, because setText() holds it while find() locks it again.
    std::recursive_mutex mutex;
    std::string file; // empty: not opened yet
    std::map<std::string, std::string> values;

    // Needs the mutex held by the caller, like openDefault() and save().
    void open(const std::string& path)
    {
        file = path;
        values.clear();
        pugi::xml_document document;
        const auto result = document.load_file(path.c_str());
        pugi::xml_node root = document.child("settings");
        const bool isWhole = result && root;
        // The parser keeps what it read before an error. The last entry may have lost part of its
        // text, so it is dropped and the ones before it are rescued. Without a root this does
        // nothing.
        if (!isWhole)
            root.remove_child(root.last_child()); // it may be cut off
        for (const auto& value : root.children("value"))
            values[value.attribute("key").value()] = value.attribute("text").value();
        // putAside() fails when there is no file, so a first start neither logs nor writes.
        // Otherwise the rescued values are saved at once under the old name.
        if (!isWhole && putAside(path)) {
            log(LogLevel::Error, "settings", path + " is damaged: " + result.description());
            save();
        }
    }

    void openDefault()
    {
        if (file.empty())
            open(files().writableFolder() + "settings.xml");
    }

    void save() const
    {
        pugi::xml_document document;
        pugi::xml_node root = document.append_child("settings");
        for (const auto& [key, text] : values) {
            pugi::xml_node value = root.append_child("value");
            value.append_attribute("key") = key.c_str();
            value.append_attribute("text") = text.c_str();
        }
        std::ostringstream out;
        document.save(out, " ");
        // After a failed write the values still hold in memory, and the next change tries the
        // whole file again.
        if (!writeWholeFile(file, out.str()))
            log(LogLevel::Error, "settings", "cannot write " + file);
    }

    std::optional<std::string> find(const std::string& key)
    {
        std::lock_guard lock(mutex);
        openDefault();
        const auto found = values.find(key);
        // A copy, as the map may change once the lock is gone.
        return found == values.end() ? std::nullopt : std::optional(found->second);
    }
};

namespace {

Settings::State& settingsState()
{
    static auto* state = new Settings::State;
    return *state;
}

// "true" gives 1 and "12px" gives 12; text without a leading number, "false" included, gives 0.
// Too large numbers stop at the limit: "9999999999" becomes 2147483647.
std::int32_t toInt(const std::string& text)
{
    if (text == "true")
        return 1;
    constexpr long long low = std::numeric_limits<std::int32_t>::min();
    constexpr long long high = std::numeric_limits<std::int32_t>::max();
    return static_cast<std::int32_t>(std::clamp(std::strtoll(text.c_str(), nullptr, 10), low, high));
}

} // namespace

Settings::Settings()
    : state_(&settingsState())
{
}

Settings& settings()
{
    static auto* service = new Settings;
    return *service;
}

// Forgets what is in memory and leaves the file alone. The empty file name makes the next access
// load the default file.
void resetSettings()
{
    Settings::State& state = settingsState();
    std::lock_guard lock(state.mutex);
    state.file.clear();
    state.values.clear();
}

void Settings::open(const std::string& file)
{
    std::lock_guard lock(state_->mutex);
    state_->open(file);
}

bool Settings::getBool(const std::string& key, bool fallback) const
{
    const auto text = state_->find(key);
    // The fallback stands in for a missing key, not for odd text: "yes" reads as false whatever
    // the fallback.
    return text ? toInt(*text) != 0 : fallback;
}

std::int32_t Settings::getInt(const std::string& key, std::int32_t fallback) const
{
    const auto text = state_->find(key);
    return text ? toInt(*text) : fallback;
}

std::string Settings::getText(const std::string& key, const std::string& fallback) const
{
    return state_->find(key).value_or(fallback);
}

bool Settings::has(const std::string& key) const
{
    return state_->find(key).has_value();
}

void Settings::setBool(const std::string& key, bool value)
{
    setText(key, value ? "1" : "0");
}

void Settings::setInt(const std::string& key, std::int32_t value)
{
    setText(key, std::to_string(value));
}

void Settings::setText(const std::string& key, const std::string& value)
{
    std::lock_guard lock(state_->mutex);
    // find() also loads the file, which must come before the assignment, since loading clears the
    // map. A missing key differs even from an empty text, so that one is stored too.
    if (state_->find(key) == value)
        return;
    state_->values[key] = value;
    state_->save();
}

void Settings::remove(const std::string& key)
{
    std::lock_guard lock(state_->mutex);
    // Loaded first, or there would be nothing to erase and the key would come back from the file.
    state_->openDefault();
    if (state_->values.erase(key))
        state_->save();
}

} // namespace engine
