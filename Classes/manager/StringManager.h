// The localized texts, and small helpers for texts that the screens share.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace pugi {
class xml_document;
}

class StringManager {
public:
    static StringManager* getStringManager();

    // The locale whose folders paths are led to; the hub keeps it up to date.
    void setLocale(const std::string& locale) { locale_ = locale; }

    // Texts of the interface go by "ui." and their key and are loaded after the general ones, which empty the table.
    void initData(const std::string& file, bool uiPrefix);
    void loadLocale(); // both files of the current locale

    // Valid until the next load; empty for a missing key.
    const char* getStringValue(const std::string& key) const;
    bool IsStringValue(const std::string& key) const { return texts_.contains(key); }

    std::unique_ptr<pugi::xml_document> getXmlDocWithFile(const std::string& file) const;
    std::string convertLocaleFilePath(std::string path) const;

    // Lists are written with colons; empty parts don't count.
    static void getStringArray(const char* list, std::vector<std::string>& parts);
    static void getIntegerArray(const char* list, std::vector<int>& parts);

    // "a [b] c" into "a ", "b" and " c".
    static void devideString(const std::string& source, std::string& before, std::string& inside, std::string& after,
        char openMark, char closeMark);

    // Whether a player's text may be used as a name or message: no line ends, quotes, symbols or emoji.
    static bool getUsableString(const char* text, bool allowEmpty);
    static std::string createWithCommaFormat(const std::string& digits);

private:
    std::map<std::string, std::string> texts_;
    std::string locale_;
};
