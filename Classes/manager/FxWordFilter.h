// Words that players may not write: one list for chat messages, one for names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class CFxWordFilter {
public:
    static CFxWordFilter& instanceBadWordChat();
    static CFxWordFilter& instanceBadWordNickName();

    void initialize(); // empty again
    void load(const std::string& file); // one word a line; each line ends with CR LF, the last one too
    int add(const std::string& word); // how many there are now; -1: an empty word is none

    bool check(std::string_view text) const; // true: a word stands somewhere in it, in whatever capitals
    std::string replace(std::string_view text) const; // with asterisks in their place

private:
    std::vector<std::string> lowerWords_;
};
