#pragma once

#include "Save.h"

#include <initializer_list>

namespace server {

// Kinds of gifts, by which the client describes them.
enum GiftKind : std::uint8_t {
    GIFT_WITH_TEXT = 5, // a text of Words.h
    GIFT_OF_COLLECTION = 7, // param: type * 10 + level
    GIFT_OF_RAID_VICTORY = 10, // param: seconds * 100 + spot
    GIFT_OF_MOST_DAMAGE = 11, // param: spot
    GIFT_OF_DAMAGE_PLACE = 12, // param: place * 100 + spot
    GIFT_OF_LAST_BLOW = 13, // param: spot
    GIFT_OF_RAID_ITEM = 14,
    GIFT_OF_MERCENARIES = 15,
    GIFT_OF_WAR = 16,
    GIFT_OF_FULL_BAGS = 19,
};

void sendGift(Save& save, GiftKind kind, int kindParam, std::initializer_list<ST_Point> points, const char* text = "");
void sendMessage(Save& save, const ST_PlayerBasic& from, const std::string& text);
void sendNotice(Save& save, const char* title, const char* text);

}
