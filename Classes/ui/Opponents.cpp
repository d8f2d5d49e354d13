/*
 * Turns hero and player records into the boxes, texts and pictures that a fight screen shows, and
 * moves labels to fit long texts. A team is usually built as a list without empty places, put in
 * order and then drawn, as the detail popup does from start to end. Battle power, hero lookup and
 * sorting read the tables of the current player on every call, so without a player they give 0 or
 * an empty team. Times are measured against the player's clock, not stored, so a screen has to ask
 * again to stay up to date.
 */
#include "ui/Opponents.h"

#include "AbsLayer.h"
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "engine/base/Random.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"

#include <algorithm>
#include <tuple>

namespace ui {

// --- Teams

int battlePower(const ST_Character& hero)
{
    const Player* player = AbsLayer::player();
    if (!player || hero.id <= 0 || !player->GetCharacterInfoMgr())
        return 0;
    return GetCharacterBattlePower(hero, player->GetCharacterInfoMgr(), player->GetItemInfoMgr(),
        player->GetSkillInfoMgr(), player->GetWeaponInfoMgr());
}

int battlePower(std::span<const ST_Character> team)
{
    int sum = 0;
    for (const ST_Character& hero : team)
        sum += battlePower(hero);
    return sum;
}

// The result can be shorter than the ids: empty places and heroes that the player lacks leave no
// gap, so an index here is not a place in the deck. The heroes are copies and don't follow later
// changes.
std::vector<ST_Character> ownHeroes(const HeroIds& ids)
{
    std::vector<ST_Character> heroes;
    for (const int id : ids)
        if (const ST_Character* hero = AbsLayer::player() && id > 0 ? AbsLayer::player()->GetCharacter(id) : nullptr)
            heroes.push_back(*hero);
    return heroes;
}

void sortCharUniqueByPosition(std::vector<ST_Character>& team)
{
    // Rows are 0 to 2. A hero without a table entry gets 3 and is erased below with any other row
    // out of range, so without a table the whole team goes.
    constexpr int rows = 3;
    const auto* table = AbsLayer::player() ? AbsLayer::player()->GetCharacterInfoMgr() : nullptr;
    const auto rowOfHero = [table](const ST_Character& hero) {
        const ST_CharacterInfo* info = table ? table->GetCharacterInfo(hero.id) : nullptr;
        return info ? int{info->ucPosition} : rows;
    };
    std::erase_if(team, [&](const ST_Character& hero) { return rowOfHero(hero) >= rows; });
    const auto strength = [&](const ST_Character& hero) {
        // The smallest tuple comes first, so the row is negated: row 2 becomes -2 and stands
        // before row 0. Within a row, level counts before stars and stars before rank. The negated
        // id puts the higher id first among equals, which keeps the order fixed although std::sort
        // isn't stable.
        return std::tuple(-rowOfHero(hero), int{hero.level}, int{hero.star}, int{hero.reinforcementRank}, -hero.id);
    };
    std::sort(team.begin(), team.end(),
        [&](const ST_Character& a, const ST_Character& b) { return strength(a) < strength(b); });
}

void showTeam(Node* panel, std::span<const ST_Character> team, const TeamTags& tags, bool fromTheEnd)
{
    for (int place = 0; place < kDeckSize; ++place) {
        // From the end, a short team leaves its first boxes empty: of five places with three
        // heroes, places 0 and 1 ask for heroes 4 and 3 and are hidden, and places 2 to 4 show
        // heroes 2, 1 and 0.
        const auto hero = static_cast<std::size_t>(fromTheEnd ? kDeckSize - 1 - place : place);
        // With kTeamPopup, place 1 has face 8003, frame 8004, star 8005, plate 8016 and level
        // 9001.
        const int face = tags.face + place * tags.faceStep;
        const int star = tags.star + place * tags.starStep;
        const int level = tags.level + place;
        for (const int tag : {face, face + 1, star, tags.plate + place, level})
            show(panel, {tag}, hero < team.size());
        if (hero < team.size())
            LayoutManager::makeCharacterBoxUI(panel, team[hero].id, team[hero].reinforcementRank, team[hero].star,
                team[hero].level, face, face + 1, star, level);
    }
}

// --- Opponents

void showFace(Node* box, const ST_PlayerBasic& player, int faceTag, int frameTag, int levelTag)
{
    showPlayer(box, player, {.face = faceTag, .frame = frameTag, .level = levelTag, .name = -1});
}

// Drawn anew on each call, so a caller that wants a steady face must keep the answer. Without
// heroes it is 0, which also keeps the remainder from dividing by zero.
int faceOfTeam(std::span<const ST_Character> team)
{
    std::vector<int> heroes;
    for (const ST_Character& hero : team)
        if (hero.id > 0)
            heroes.push_back(int{hero.id});
    return heroes.empty() ? 0 : heroes[static_cast<std::size_t>(engine::random31()) % heroes.size()];
}

std::string guildName(const char (&name)[32], const std::string& without)
{
    // A name may fill all 32 bytes without a closing zero, so its length is bounded by the array.
    return name[0] ? std::string(name, strnlen(name, sizeof name)) : without;
}

std::string timeSince(std::time_t time)
{
    // At least one second, so a time slightly ahead of the clock doesn't turn negative.
    const long seconds = std::max<long>(Player::getCurrentTimeT() - time, 1);
    return AbsLayer::GetTimeString(seconds, 1, false, 0) + " " + localized("ui.pvp.before");
}

std::string lastSeen(bool isOnline, std::time_t lastLogin)
{
    if (isOnline || lastLogin == 0)
        return localized("ui.time.loginnow");
    const long away = std::max<long>(Player::getCurrentTimeT() - lastLogin, 1);
    return AbsLayer::GetTimeString(away, 2, false, 0) + " " + localized("ui.time.before");
}

const char* presenceLight(bool isOnline, std::time_t lastLogin)
{
    constexpr long day = 86400;
    // Only full days count: 10 days and 23 hours are 10 and still black, and red starts at 11.
    const long days = (Player::getCurrentTimeT() - lastLogin) / day;
    if (isOnline)
        return "Kelda/image/mask/icon_light_green";
    if (days < 1)
        return "Kelda/image/mask/icon_light_yellow";
    return days > 10 ? "Kelda/image/mask/icon_light_red" : "Kelda/image/mask/icon_light_black";
}

long practiceWait(std::int64_t opponent)
{
    constexpr long pause = 3600;
    const std::string key = text::format("%lld.practicePVP.%lld", AbsLayer::player()->profile.uniqueNumber, opponent);
    // The setting is read as the time of the last practice: 600 seconds after it, 3000 remain. The
    // upper bound keeps a clock that was set back from asking for more than an hour.
    return std::clamp(pause - (Player::getCurrentTimeT() - engine::settings().getInt(key)), 0L, pause);
}

void showPlayerDetailInfoPopup(const ST_PVP12_PlayerInfo& info, AbsLayer* layer, bool isMixedTeam, bool hasButton)
{
    if (!layer)
        return;
    layer->pushPopup("PopupPVPEnemyInfo.xml");
    Node* root = layer->popupRoot();
    // The default tags for level and name, 9000 and 9001, are the name and the ranking caption in
    // this layout, so both are given here.
    showPlayer(root, info.player, {.level = 9009, .name = 9000});
    setText(root, {9001}, localized("ui.pvp.enemy.info.cur.ranking") + " :");
    setText(root, {9002}, std::to_string(info.rank));
    setText(root, {9003}, localized("ui.pvp.enemy.info.cur.force") + " :");
    setText(root, {9004}, std::to_string(info.battlePower));
    const std::string guild = guildName(info.guildName, "");
    setText(root, {9006},
        guild.empty() ? localized("ui.setting.nothing")
                      : text::format("%s : [%s]", localized("ui.pvp.enemy.info.cur.guild"), guild));

    // Empty places are dropped first, so that the heroes fill the boxes without gaps even when a
    // mixed team isn't sorted.
    std::vector<ST_Character> team;
    std::copy_if(std::begin(info.characters), std::end(info.characters), std::back_inserter(team),
        [](const ST_Character& hero) { return hero.id > 0; });
    if (!isMixedTeam)
        sortCharUniqueByPosition(team);
    showTeam(find(root, {10000}), team, kTeamPopup);
    show(root, {10000, 20000}, isMixedTeam);
    show(root, {kPopupOk}, hasButton);
}

// --- Rules

float stackTexts(Node* box, int firstTag, const std::vector<std::string>& lines, float gap)
{
    float bottom = 0;
    float firstBottom = 0;
    bool isFirst = true;
    int tag = firstTag;
    for (const std::string& line : lines) {
        // A skipped line still uses up its tag, so later lines keep their own labels, but it takes
        // no height and no gap.
        Node* label = find(box, {tag++});
        if (!label || line.empty())
            continue;
        setText(label, {}, line);
        // Measured after the text is set, since the height depends on it. With the last bottom at
        // 100, a gap of 6 and a centred label 40 high, below is 20, the label goes to 74 and its
        // bottom to 54. The answer is then 46, the gap and the height.
        const float below = label->height() * label->anchor().y;
        if (std::exchange(isFirst, false))
            firstBottom = label->position().y - below;
        else
            label->setPosition(label->position().x, bottom - gap - label->height() + below);
        bottom = label->position().y - below;
    }
    return firstBottom - bottom;
}

void lengthen(Node* root, Path path, float height)
{
    auto* window = find<engine::ScrollPanel>(root, path);
    if (!window)
        return;
    const engine::Size size = window->scrollSize();
    window->setInnerSize({size.width, size.height + height});
    // Positions count from the bottom, so the content moves up with the new top edge and the added
    // room opens below it. Repeated calls add up.
    for (const auto& child : window->inner()->children())
        child->setPosition(child->position().x, child->position().y + height);
}

void lower(Node* root, std::initializer_list<int> tags, float height)
{
    for (const int tag : tags)
        if (Node* node = find(root, {tag}))
            node->setPosition(node->position().x, node->position().y - height);
}

} // namespace ui
