// What the guild's screens share: the own guild, rows of guilds and members, the heroes to choose from, and the people
// who keep the guild's houses.
#pragma once

#include "player/GuildRecords.h"
#include "ui/NodeTools.h"

#include <optional>
#include <vector>

struct ST_GuildReinforcementInfo;

namespace guild {

using engine::Node;

std::optional<ST_GuildData> own(); // none: no guild, or its data has not come yet
bool isAtWar();
std::string notice(const ST_GuildData& guild); // or the default one
std::string positionName(int position);
bool isUsableText(const std::string& text, bool allowEmpty); // as a name, a notice or a search

// --- Houses of the guild: what a level gives and what the next one takes; null beyond the table

const ST_GuildReinforcementInfo* houseInfo(int type, int level);
int houseLevel(const ST_GuildData& guild, int type);
std::string houseLevelName(int level);

// --- Rows

inline constexpr engine::Color3 kNoticeColor{248, 255, 185};
void showNotice(Node* root, ui::Path path, const std::string& text, float fontSize);
void showMember(Node* row, const ST_PlayerBasic& player, int position); // 9002 position, from elder on
void showEmblem(Node* box, const void* parts); // the `emblems` of a packed record, which lie at any address

// The list of members: a count, 64 flags of who is here now, and the records.
inline constexpr std::size_t kMemberRecordsAt = 65;

// --- Heroes

int battlePower(const ST_Character& hero);
void showHero(Node* box, const ST_Character& hero); // 8000 face, 8001 frame, 8002 stars, 9000 level
std::vector<int> heroesByRank(); // the player's, best first
// One row of a grid: each hero in a box of its own, with `mark` shown where `isMarked` says so, and a button that
// carries the hero's id.
struct HeroGrid {
    std::vector<int> heroes;
    int perRow = 5;
    int firstButton = ui::kPopupOk;
    std::function<bool(int heroId)> isMarked = {};
    int mark = 8004;

    std::size_t rows() const;
    void fillRow(Node& row, int index) const;
};

// --- Keepers

void speak(int speaker, int firstLine, int lastLine, Node* label); // CNpcChatMgr's; one of the lines by chance
inline constexpr const char* kKeepers = "e/effect_npc_guild.xml";
void showKeeper(Node* place, const char* motion);

}
