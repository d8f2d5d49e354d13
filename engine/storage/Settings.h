// Small values that outlive the program. A write is visible at once and survives a kill.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace engine {

class Settings {
public:
    bool getBool(const std::string& key, bool fallback = false) const;
    std::int32_t getInt(const std::string& key, std::int32_t fallback = 0) const;
    std::string getText(const std::string& key, const std::string& fallback = {}) const;
    bool has(const std::string& key) const;
    void setBool(const std::string& key, bool value);
    void setInt(const std::string& key, std::int32_t value);
    void setText(const std::string& key, const std::string& value);
    void remove(const std::string& key);
    void open(const std::string& file); // default: "settings.xml" in the writable folder

    struct State;

private:
    friend Settings& settings();
    Settings();
    State* state_;
};

Settings& settings();

// Secrets: enciphered in an owner-only file. What still lies in the settings moves over when first asked for.
class Credentials {
public:
    std::string get(const std::string& key, const std::string& fallback = {});
    void set(const std::string& key, const std::string& value) { set({{key, value}}); }
    void set(const std::map<std::string, std::string>& values); // what belongs together is written at once
    void remove(const std::string& key);

    struct State;

private:
    friend Credentials& credentials();
    Credentials();
    State* state_;
};

Credentials& credentials();

} // namespace engine
