/*
 * Gives the guild's screens read access to the guild's data and fills their recurring pieces:
 * notices, member rows, emblems, hero boxes and keepers. The functions hold no state of their own;
 * they look up the player and his tables anew on each call. A hero choice starts with
 * heroesByRank, whose ids go into a HeroGrid; rows() then sizes the table and fillRow looks each
 * id up again as the row is drawn. Houses are addressed by type and level, with the type checked
 * before it is used as an index.
 */
#include "game/system/guild/GuildParts.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "data/CharacterStat.h"
#include "data/GuildInfoMgr.h"
#include "engine/base/Random.h"
#include "manager/EffectManager.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"

#include <cstring>

namespace guild {

// Callers get a copy, so changing it does not change the manager's data, and it grows old once new
// data arrives; fetch it again rather than keep it.
std::optional<ST_GuildData> own()
{
    const Player* player = AbsLayer::player();
    ST_GuildData data;
    if (!player || !player->GetGuildMgr() || !player->GetGuildMgr()->GetGuildData(player->guild.uniqueNumber, data))
        return std::nullopt;
    return data;
}

bool isAtWar()
{
    const Player* player = AbsLayer::player();
    return player && player->GetGuildMgr()
        && player->GetGuildMgr()->GetGuildWarCommon(AbsLayer::hub().GetGuildWarKey());
}

std::string notice(const ST_GuildData& guild)
{
    // A notice counts as empty when its first character is the terminator.
    return guild.notice[0] ? guild.notice : ui::words("ui.guild.notice.default");
}

std::string positionName(int position)
{
    return ui::localized(text::format("ui.guild.position.%d", position));
}

bool isUsableText(const std::string& text, bool allowEmpty)
{
    return !CFxWordFilter::instanceBadWordChat().check(text)
        && StringManager::getUsableString(text.c_str(), allowEmpty);
}

// --- Houses

const ST_GuildReinforcementInfo* houseInfo(int type, int level)
{
    // The type is checked before the cast to eight bits, as 256 would otherwise wrap round to
    // house 0.
    const Player* player = AbsLayer::player();
    const CGuildInfoMgr* table = player ? player->GetGuildInfoMgr() : nullptr;
    return table && type >= 0 && type < kGuildReinforcementTypes
        ? table->GetGuildReinforcementInfo(static_cast<std::uint8_t>(type), static_cast<std::int16_t>(level))
        : nullptr;
}

// A type outside the table counts as level 0 instead of reading past the array.
int houseLevel(const ST_GuildData& guild, int type)
{
    return type >= 0 && type < kGuildReinforcementTypes ? int{guild.reinforcementLevels[type]} : 0;
}

std::string houseLevelName(int level)
{
    return level > 0 ? ui::words("ui.guild.level", level) : ui::words("ui.guild.reinforcement.base");
}

// --- Rows

void showNotice(Node* root, ui::Path path, const std::string& text, float fontSize)
{
    ui::setRichText(root, path, {{text, kNoticeColor}}, fontSize);
}

void showMember(Node* row, const ST_PlayerBasic& player, int position)
{
    ui::showPlayer(row, player);
    // Plain members get an empty text rather than none, so a reused row does not keep the title of
    // the member it showed before.
    ui::setText(row, {9002}, position > GUILD_MEMBER ? positionName(position) : "");
}

void showEmblem(Node* box, const void* parts)
{
    int ids[kEmblemParts];
    // Reading ints through a misaligned pointer is undefined, hence the copy by bytes. The source
    // must hold at least kEmblemParts ints.
    std::memcpy(ids, parts, sizeof ids);
    AbsLayer::makeEmblemBoxInfo(box, ids);
}

// --- Heroes

int battlePower(const ST_Character& hero)
{
    const Player* player = AbsLayer::player();
    return player ? GetCharacterBattlePower(hero, player->GetCharacterInfoMgr(), player->GetItemInfoMgr(),
               player->GetSkillInfoMgr(), player->GetWeaponInfoMgr())
                  : 0;
}

void showHero(Node* box, const ST_Character& hero)
{
    LayoutManager::makeCharacterBoxUI(
        box, hero.id, hero.reinforcementRank, hero.star, hero.level, 8000, 8001, 8002, 9000);
}

// Needs a player, as it does not check for one. Heroes of equal rank keep the order in which the
// player owns them, because the sort is stable.
std::vector<int> heroesByRank()
{
    std::vector<int> ids;
    const CharacterMgr& owned = AbsLayer::player()->characters();
    for (int i = 0; i < owned.GetCharacterCount(); ++i)
        ids.push_back(int{owned.GetCharacterList()[i].id});
    const auto rank = [](int id) {
        const ST_Character& hero = *AbsLayer::player()->GetCharacter(id);
        // Level weighs most: level 30 with 5 stars and reinforcement 2 gives 3052, ahead of level
        // 29 with 6 stars and the same reinforcement at 2962.
        return hero.star * 10 + hero.level * 100 + hero.reinforcementRank;
    };
    std::stable_sort(ids.begin(), ids.end(), [&](int a, int b) { return rank(a) > rank(b); });
    return ids;
}

std::size_t HeroGrid::rows() const
{
    const auto width = static_cast<std::size_t>(perRow);
    // Rounds up: 11 heroes at 5 to a row need (11 + 4) / 5 = 3 rows, and no heroes need none.
    // perRow must be above 0.
    return (heroes.size() + width - 1) / width;
}

void HeroGrid::fillRow(Node& row, int index) const
{
    for (int place = 0; place < perRow; ++place) {
        // Row 2, place 1 with 5 to a row is hero number 11. Places past the end get a null hero
        // and their box is hidden.
        const auto number = static_cast<std::size_t>(index * perRow + place);
        // The player's heroes may have been loaded anew meanwhile.
        const ST_Character* hero = number < heroes.size() ? AbsLayer::player()->GetCharacter(heroes[number]) : nullptr;
        Node* box = ui::find(&row, {(place + 1) * 10000});
        ui::show(box, {}, hero);
        if (!hero)
            continue;
        showHero(box, *hero);
        // isMarked may be left unset, and calling an empty std::function would throw, so it is
        // tested first.
        ui::show(box, {mark}, isMarked && isMarked(hero->id));
        if (Node* button = ui::find(box, {firstButton + place}))
            button->setUserWord(hero->id);
    }
}

// --- Keepers

void speak(int speaker, int firstLine, int lastLine, Node* label)
{
    const int line = firstLine + engine::random31() % (lastLine - firstLine + 1);
    CNpcChatMgr::getInstance()->UI_setNpcString(speaker, line, label);
}

void showKeeper(Node* place, const char* motion)
{
    effects().LoadXML(kKeepers);
    // Without a place no loop is started, so no effect is left running with no parent.
    const auto keeper = place ? effects().startLoop(kKeepers, motion) : nullptr;
    if (keeper)
        place->add(keeper);
}

}
