/*
 * Translates tag names into numbers through a table of name families. A name either equals a
 * single entry or consists of a stem and a member number, from which the tag is computed.
 */
#include "lib/NodeTags.h"

#include <charconv>

namespace {

// Names of one family end in a number from 1 to count; a count of 0 is a single name.
struct TagFamily {
    std::string_view stem;
    int count;
    // The tag of member 1; each further member lies one step higher.
    std::int32_t first;
    std::int32_t step;
};

// Some stems begin other names, as "TAG_BUTTON" does "TAG_BUTTON_CLOSE". The order still does not
// matter, because a remainder that is not a plain number is refused.
constexpr TagFamily kFamilies[] = {
    {"TAG_EDITBOX_", 3, 6000, 1},
    {"TAG_NOTIFICATION_EDITBOX_", 3, 6003, 1},
    {"TAG_BUTTON_BACK_SCENE", 0, 7000, 0},
    {"TAG_BUTTON_CLOSE", 0, 7001, 0},
    {"TAG_BUTTON", 20, 7002, 1},
    {"TAG_NOTIFICATION_BUTTON", 9, 7900, 1},
    {"TAG_NOTIFICATION_EVENTLOCK", 0, 7909, 0},
    {"TAG_SPRITE_", 40, 8000, 1},
    {"TAG_TEXT_", 20, 9000, 1},
    {"TAG_DLG_", 30, 10000, 10000},
    {"TAG_DLG_POPUP", 0, 310000, 0},
    {"TAG_TABLEVIEW", 5, 500000, 10000},
    {"TAG_POPUP_TABLEVIEW", 10, 550000, 10000},
    {"TAG_NOTIFICATION_TABLEVIEW", 5, 650000, 10000},
    {"TAG_MENU_TOP", 0, 1000000, 0},
    {"TAG_MENU_", 20, 2000000, 1000000},
    {"TAG_MENU_POPUP", 0, 22000000, 0},
    {"TAG_MENU_RIGHTTOP", 0, 23000000, 0},
    {"TAG_MENU_SIDETOP", 0, 24000000, 0},
    {"TAG_MENU_EVENTLOCK", 0, 25000000, 0},
    {"TAG_NOTIFICATION_MENU", 0, 26000000, 0},
    {"TAG_PARALLAXNODE", 0, 26000001, 0},
};

// 1 to count, written without anything around it; else 0.
int memberNumber(std::string_view digits, int count)
{
    int number = 0;
    const char* end = digits.data() + digits.size();
    const auto [rest, error] = std::from_chars(digits.data(), end, number);
    // front needs at least one character, which the caller's length check ensures. Refusing a
    // leading 0 rules out both "0" and "01".
    const bool plain = error == std::errc{} && rest == end && digits.front() != '0' && digits.front() != '-';
    return plain && number <= count ? number : 0;
}

}

std::int32_t String2TAG(std::string_view name)
{
    for (const TagFamily& family : kFamilies) {
        if (name == family.stem && family.count == 0)
            return family.first;
        if (family.count == 0 || name.size() <= family.stem.size() || !name.starts_with(family.stem))
            continue;
        // "TAG_TABLEVIEW3" gives 500000 + 2 * 10000 = 520000. "TAG_BUTTON21" exceeds its count of
        // 20, matches no other family and ends as 0.
        if (const int number = memberNumber(name.substr(family.stem.size()), family.count))
            return family.first + (number - 1) * family.step;
    }
    return 0;
}
