/*
 * Loads the localized texts from XML into one table and looks them up by key, and cuts, checks and
 * formats short texts. setLocale has to come before loadLocale and convertLocaleFilePath, which
 * build their paths from the locale.
 */
#include "manager/StringManager.h"

#include "engine/app/Application.h"
#include "engine/storage/Files.h"

#include <cstdlib>
#include <pugixml.hpp>

StringManager* StringManager::getStringManager()
{
    static StringManager manager;
    return &manager;
}

// Never null: for an unreadable or empty file a message is shown and the document has no nodes, so
// initData adds nothing.
std::unique_ptr<pugi::xml_document> StringManager::getXmlDocWithFile(const std::string& file) const
{
    auto document = std::make_unique<pugi::xml_document>();
    const std::string content = engine::files().readText(file);
    if (content.empty()) {
        const std::string path = engine::files().fullPath(file);
        engine::messageBox("GameContext can not get file data", path.empty() ? file : path);
    }
    // load_buffer copies the text, so the document outlives content.
    document->load_buffer(content.data(), content.size());
    return document;
}

void StringManager::initData(const std::string& file, bool uiPrefix)
{
    if (!uiPrefix)
        texts_.clear();
    const std::string prefix = uiPrefix ? "ui." : "";
    const auto document = getXmlDocWithFile(file);
    // With the prefix, n="title" is stored as "ui.title". A key that comes twice keeps its last
    // text.
    for (const pugi::xml_node text : document->child("Root").children())
        texts_[prefix + text.attribute("n").value()] = text.attribute("v").value();
}

void StringManager::loadLocale()
{
    initData("Kelda/" + locale_ + "/data/String.xml", false);
    initData("Kelda/" + locale_ + "/data/uiString.xml", true);
}

const char* StringManager::getStringValue(const std::string& key) const
{
    const auto found = texts_.find(key);
    return found == texts_.end() ? "" : found->second.c_str();
}

// Only the first "/ko/" is replaced: with locale "en", "a/ko/b.png" becomes "a/en/b.png". Other
// paths come back unchanged.
std::string StringManager::convertLocaleFilePath(std::string path) const
{
    const std::string_view written = "/ko/";
    const std::size_t at = path.find(written);
    return at == path.npos ? path : path.replace(at, written.size(), "/" + locale_ + "/");
}

// "a::b:" gives "a" and "b"; null gives an empty list.
void StringManager::getStringArray(const char* list, std::vector<std::string>& parts)
{
    parts.clear();
    std::string_view rest = list ? list : "";
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find(':'), rest.size());
        if (end > 0)
            parts.emplace_back(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}

// "3:x:7" gives 3, 0, 7, as atoi turns a text without a number into 0. Empty parts are skipped, so
// later numbers move up.
void StringManager::getIntegerArray(const char* list, std::vector<int>& parts)
{
    std::vector<std::string> texts;
    getStringArray(list, texts);
    parts.clear();
    for (const std::string& text : texts)
        parts.push_back(std::atoi(text.c_str()));
}

// Without an open mark the whole text goes to before. Without a close mark inside runs to the end:
// "a [b" gives "a ", "b" and "".
void StringManager::devideString(const std::string& source, std::string& before, std::string& inside,
    std::string& after, char openMark, char closeMark)
{
    const std::string whole = source; // the results may be the source itself
    const std::size_t open = whole.find(openMark);
    before = whole.substr(0, open);
    inside.clear();
    after.clear();
    if (open == whole.npos)
        return;
    const std::size_t close = whole.find(closeMark, open + 1);
    inside = whole.substr(open + 1, close == whole.npos ? close : close - open - 1);
    if (close != whole.npos)
        after = whole.substr(close + 1);
}

bool StringManager::getUsableString(const char* text, bool allowEmpty)
{
    if (!text)
        return false;
    const std::string_view characters = text;
    if (characters.empty())
        return allowEmpty;
    for (std::size_t at = 0; at < characters.size();) {
        const auto lead = static_cast<unsigned char>(characters[at]);
        // 0xE2 begins punctuation, arrows and symbols, 0xF0 emoji.
        if (lead == '\n' || lead == '"' || lead == 0xE2 || lead == 0xF0)
            return false;
        // Steps over a whole UTF-8 character by its first byte: below 0x80 one byte, below 0xE0
        // two, below 0xF0 three, else four. A character cut off at the end just ends the loop.
        at += lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    }
    return true;
}

std::string StringManager::createWithCommaFormat(const std::string& digits)
{
    std::string result;
    for (std::size_t left = digits.size(); left > 0; --left) {
        // A comma goes before each full group of three still left, but not at the very start:
        // "1234567" gives "1,234,567" and "123" stays as it is.
        if (left % 3 == 0 && left < digits.size())
            result += ',';
        result += digits[digits.size() - left];
    }
    return result;
}
