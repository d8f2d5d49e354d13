/*
 * Keeps lists of hero ids in the settings and draws what the guild war screens have in common, up
 * to the popup on a finished war. The lists are stored as text under a key made for each player
 * and are tidied when read back. For a finished war, Scores::add sorts the members by side,
 * outcomeOf and rewardOf work out result and points from the record, and
 * showGuildWarHistoryDetailPopup puts both sides next to each other. The functions keep no state
 * of their own between calls.
 */
#include "game/system/guild/GuildWarParts.h"

#include "GameContext.h"
#include "engine/armature/Armature.h"
#include "engine/storage/Settings.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/Player.h"

namespace war {

// --- Lists of heroes

std::string settingName(const char* name)
{
    // Region, account and player number are all part of the key, so players who share a device
    // don't get each other's lists.
    const std::string region = AbsLayer::hub().getRegionString();
    const std::string account = AbsLayer::hub().storedGuestId();
    return text::format(
        "guildwar.%s.%s.%s.%lld", name, region, account, std::int64_t{AbsLayer::player()->profile.uniqueNumber});
}

// Keeps the stored order but skips ids that aren't positive, repeated ids and whatever goes beyond
// atMost. Stored ids 12, 0, 12, 7 come back as 12, 7.
HeroList loadHeroes(const char* name, std::size_t atMost)
{
    std::vector<int> stored;
    StringManager::getIntegerArray(engine::settings().getText(settingName(name)).c_str(), stored);
    HeroList heroes;
    for (const int id : stored)
        if (id > 0 && !isIn(heroes, id) && heroes.size() < atMost)
            heroes.push_back(id);
    return heroes;
}

void saveHeroes(const char* name, const HeroList& heroes)
{
    std::string joined;
    for (const int id : heroes)
        joined += (joined.empty() ? "" : ":") + std::to_string(id);
    engine::settings().setText(settingName(name), joined);
}

bool isIn(const HeroList& heroes, int hero)
{
    return std::find(heroes.begin(), heroes.end(), hero) != heroes.end();
}

// --- Showing

void showLine(Node* root, ui::Path path, const std::string& key, const std::string& value, const LineStyle& style)
{
    // The key is looked up in the texts while the value is shown as given, so a value that needs
    // translating must be translated by the caller.
    ui::setRichText(root, path, {{ui::localized(key) + " : ", style.color}, {value, style.valueColor}}, style.fontSize);
}

void showCastleName(Node* root, ui::Path path, int castle)
{
    ui::setPicture(root, path, text::format("Kelda/ko/image/mask/txt_guildwar_castle%d.png", castle));
}

std::string castleName(int castle)
{
    return ui::localized(text::format("ui.guild.war.castle.%d", castle));
}

void showFace(Node* root, const ST_PlayerBasic& player)
{
    ui::setPicture(root, {8000}, text::format("Kelda/image/face/a%d.png", int{player.profileImage}));
    ui::setMaskPicture(root, {8001}, text::format("Kelda/image/mask/frame_profile_%d", player.frameIndex));
}

// The figure is found again by its own name among the children of place, so repeated calls use one
// figure instead of stacking new ones.
void playIn(Node* place, const std::string& figure, const std::string& motion)
{
    if (!place)
        return;
    engine::RefPtr<engine::Armature> armature(dynamic_cast<engine::Armature*>(place->childNamed(figure)));
    if (!armature) {
        armature = ui::makeFigure(figure);
        if (!armature)
            return;
        place->add(armature, 0, figure);
    }
    // A motion that is already set isn't started again, so a refresh of the screen doesn't throw
    // it back to its first frame.
    if (armature->currentMotion() != motion)
        armature->play(motion);
}

// --- A finished war

Outcome outcomeOf(const ST_GuildWar_History_Basic& result)
{
    const bool isDefender = result.defender == AbsLayer::player()->guild.uniqueNumber;
    // Lost means defending with the attacker ahead, or attacking without the attacker ahead; both
    // cases make the two flags equal. A guild that isn't the defender is taken for the attacker.
    return {isDefender, isDefender == (result.isAttackerAhead != 0)};
}

// Appends to what is there, so a result may arrive in several batches; the same batch added twice
// would list its members twice.
void Scores::add(const ST_GuildWar_History_Basic& result, const std::vector<ST_GuildWar_History_Detail>& more)
{
    for (const ST_GuildWar_History_Detail& member : more)
        (member.guild == result.defender ? defenders : attackers).push_back(member);
}

Reward rewardOf(const ST_GuildWar_History_Basic& result, const ST_GuildWar_History_Detail& member)
{
    const bool isAttacker = member.guild == result.attacker;
    const bool isWon = isAttacker == (result.isAttackerAhead != 0);
    const int percent = isAttacker ? result.attackerBonus : result.defenderBonus;
    // In whole numbers: a tenth, and three tenths of that for the beaten.
    const std::int64_t points = std::int64_t{member.score} * (isWon ? 10 : 3) / 100;
    // Both divisions round down, and the bonus is taken from the rounded points. A score of 12345
    // gives 1234 to a winner and 370 to a loser; with 15 percent the winner's bonus is 185.
    return {static_cast<int>(points), static_cast<int>(points * percent / 100)};
}

namespace {

constexpr engine::Color3 kPoints{255, 206, 104};
constexpr engine::Color3 kWon{212, 7, 37};
constexpr engine::Color3 kLost{76, 144, 207};

std::string withCommas(int number)
{
    return StringManager::createWithCommaFormat(std::to_string(number));
}

void fillMember(
    Node& row, const ST_GuildWar_History_Basic& result, const ST_GuildWar_History_Detail& member, std::int64_t sum)
{
    // The share is of the member's own side: 25 out of 200 reads 12.50%. A side without any score
    // shows 0 instead of dividing by zero.
    const double share = sum > 0 ? 100.0 * member.score / static_cast<double>(sum) : 0;
    const Reward reward = rewardOf(result, member);
    ui::setText(&row, {9000}, member.nickName);
    ui::setText(&row, {9001}, text::format("%d(%0.2f%%)", int{member.score}, share));
    ui::setText(&row, {9002},
        reward.bonus >= 1 ? text::format("%d(+%d)", reward.points, reward.bonus) : std::to_string(reward.points));
}

void fillSide(Node* panel, const ST_GuildWar_History_Basic& result, bool isDefender)
{
    const Outcome own = outcomeOf(result);
    const bool isOwn = own.isDefender == isDefender;
    // The panel of the player's guild lost if that guild lost, the other panel if it didn't.
    // Comparing the two flags covers both.
    const bool isLost = isOwn == own.isLost;
    if (isOwn) {
        const auto guild = guild::own();
        if (guild)
            guild::showEmblem(ui::find(panel, {10000}), guild->emblems);
        ui::setText(panel, {9000}, guild ? guild->name : "");
    } else {
        guild::showEmblem(ui::find(panel, {10000}), result.opponentEmblems);
        ui::setText(panel, {9000}, result.opponentName);
    }
    ui::setPicture(panel, {8003},
        isLost ? "Kelda/ko/image/mask/txt_guildwar_lose.png" : "Kelda/ko/image/mask/txt_guildwar_win.png");

    const int change = isLost ? result.lostPoints : result.wonPoints;
    const int before = isDefender ? result.defenderPoints : result.attackerPoints;
    // The total stays between 0 and the limit, but the change beside it is shown in full: 10
    // points with a change of -25 read 0 (-25).
    const int after = std::clamp(before + change, 0, kGuildPointLimit);
    ui::setRichText(panel, {9001},
        {{withCommas(after), kPoints},
            {text::format(" (%s%s)", change < 0 ? "-" : "+", withCommas(std::abs(change))), isLost ? kLost : kWon}},
        24);
    const int bonus = isDefender ? result.defenderBonus : result.attackerBonus;
    ui::setText(panel, {9002}, bonus != 0 ? ui::words("ui.guild.war.point.reward.reinforcement", bonus) : "");
}

void fillMembers(
    Node* panel, int table, const ST_GuildWar_History_Basic& result, std::vector<ST_GuildWar_History_Detail> members)
{
    std::int64_t sum = 0;
    for (const ST_GuildWar_History_Detail& member : members)
        sum += member.score;
    // Count before the list is moved into the filler, because a moved-from vector can't be relied
    // on for its size. The filler owns its copies and needs nothing from this call afterwards.
    const std::size_t count = members.size();
    ui::fillTable(panel, {table}, count, [result, members = std::move(members), sum](Node& row, int index) {
        fillMember(row, result, members[static_cast<std::size_t>(index)], sum);
    });
}

}

void showGuildWarHistoryDetailPopup(AbsLayer& layer, const ST_GuildWar_History_Basic& result, const Scores& scores)
{
    layer.pushPopup("GuildWarHistoryDetailPopup.xml");
    // popupRoot is asked after the push, so that it belongs to the new popup. The defender's panel
    // is 10000 and the attacker's 20000, whichever of them is the player's guild.
    Node* content = ui::find(layer.popupRoot(), {10000});
    fillSide(ui::find(content, {10000}), result, true);
    fillSide(ui::find(content, {20000}), result, false);
    fillMembers(ui::find(content, {10000}), 580000, result, scores.defenders);
    fillMembers(ui::find(content, {20000}), 590000, result, scores.attackers);
}

}
