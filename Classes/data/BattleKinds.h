// What the kinds of battles differ in. The team screen, the battle's start and its result read it here; the kind's
// number is also on the wire, in the result screen's record and in the battle scripts.
#pragma once

#include "data/Contents.h"

#include <array>
#include <cstdint>

enum BattleKind : std::uint8_t {
    BATTLE_MAP, // the story, hero and food maps
    BATTLE_PVP1,
    BATTLE_PVP1_DEFENCE,
    BATTLE_SPECIAL_LAB, // special maps of category 0 to 4
    BATTLE_SPECIAL_TREASURE,
    BATTLE_SPECIAL_SWORD,
    BATTLE_SPECIAL_MAGIC,
    BATTLE_SPECIAL_WOMAN, // heroines only
    BATTLE_TOWER,
    BATTLE_GATHER,
    BATTLE_GATHER_CHANGE,
    BATTLE_ROBBERY,
    BATTLE_EPISODE,
    BATTLE_PROVE,
    BATTLE_PRACTICE, // against a ranked player or a friend
    BATTLE_FOOD,
    BATTLE_GUILD_RAID,
    BATTLE_UNDERGROUND,
    BATTLE_PVP2,
    BATTLE_PVP2_DEFENCE,
    BATTLE_PVP3,
    BATTLE_PVP3_DEFENCE,
    BATTLE_GUILD_WAR,
    BATTLE_KIND_COUNT,
};

enum class TeamStart : std::uint8_t {
    None, // no team is chosen on the team screen
    StoreDeck, // no battle: the server keeps the team
    AtOnce, // without asking the server
    EnterMap,
    EnterRaid,
    AttackPlayer, // of a league
    ClimbTower, // at once, but for a new mercenary
    Rob,
};

struct BattleKindRow {
    const char* deckKey; // of the saved team, in the settings
    TeamStart start;
    std::uint8_t league; // 1 to 3; 0: none
    bool isInPickOrder; // else the team stands by ascending hero id
    bool hasMercenaries; // the guild's can be borrowed
    std::uint8_t scenesToClose; // afterwards; 0: stays
    std::uint16_t endReply; // answers the report of the end; 0: there is no report
    const char* notice; // text key above the list of heroes
    std::uint8_t noticeContents; // whose opening level stands in the notice; 0: none
};

inline constexpr std::array<BattleKindRow, BATTLE_KIND_COUNT> kBattleKinds{{
    {"MapEnterCharacterLayer", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.00", 0},
    {"TeamSetPVP", TeamStart::AttackPlayer, 1, false, false, 1, 462, "ui.army.set.notion.00", 0},
    {"TeamSetPVPDefence", TeamStart::StoreDeck, 1, false, false, 0, 0, "ui.army.set.notion.07", 0},
    {"TeamSetSpecial_lab", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.00", 0},
    {"TeamSetSpecial_storage", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.00", 0},
    {"TeamSetSpecial_sword", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.02", 0},
    {"TeamSetSpecial_magic", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.03", 0},
    {"TeamSetSpecial_girl", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.04", 0},
    {"TeamTower", TeamStart::ClimbTower, 0, false, true, 1, 170, "ui.army.set.notion.05", CONTENTS_TOWER},
    {"TeamForest_gather", TeamStart::StoreDeck, 0, false, false, 0, 0, "ui.army.set.notion.06", CONTENTS_FOREST},
    {"TeamForest_gather", TeamStart::StoreDeck, 0, false, false, 0, 0, "ui.army.set.notion.06", CONTENTS_FOREST},
    {"TeamForest_rob", TeamStart::Rob, 0, false, true, 1, 194, "ui.army.set.notion.06", CONTENTS_FOREST},
    {"episode", TeamStart::None, 0, false, true, 0, 0, "ui.army.set.notion.00", 0},
    {"TeamProve", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.00", 0},
    {"TeamPractice", TeamStart::AtOnce, 0, false, false, 1, 0, "ui.army.set.notion.00", 0},
    {"TeamFood", TeamStart::EnterMap, 0, false, true, 2, 484, "ui.army.set.notion.00", 0},
    {"TeamGuildRaid", TeamStart::EnterRaid, 0, false, true, 1, 434, "ui.army.set.notion.08", 0},
    {"TeamPvpUnderGround", TeamStart::AtOnce, 0, false, false, 1, 454, "ui.army.set.notion.00", 0},
    {"TagPVP", TeamStart::AttackPlayer, 2, true, false, 1, 462, "ui.army.set.notion.00", 0},
    {"TagPVPDefence", TeamStart::StoreDeck, 2, true, false, 0, 0, "ui.army.set.notion.07", 0},
    {"PVPSpecial", TeamStart::AttackPlayer, 3, false, false, 1, 504, "ui.army.set.notion.00", 0},
    {"PVPSpecialDefense", TeamStart::StoreDeck, 3, false, false, 0, 0, "ui.army.set.notion.07", 0},
    {"", TeamStart::None, 0, false, true, 1, 321, "ui.army.set.notion.00", 0},
}};

constexpr const BattleKindRow& battleKind(int kind) // one that doesn't exist starts nothing
{
    return kBattleKinds[static_cast<std::size_t>(kind >= 0 && kind < BATTLE_KIND_COUNT ? kind : BATTLE_GUILD_WAR)];
}
