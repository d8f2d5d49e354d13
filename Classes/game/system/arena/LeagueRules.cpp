// The rules of the team battle and the event battle, with what each place is worth.
#include "AbsLayer.h"
#include "data/PVPInfoMgr.h"
#include "game/system/arena/PVPMainLayer.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/Opponents.h"

namespace {

using ui::Node;
using ui::words;

// Places 1 to 10 get a line each in the reward lists; the last also stands in for a player without
// a rank.
constexpr int kListedRanks = 10;
constexpr int kRuleLines = 17;

// Server hours on the clock of this device.
struct Hours {
    // Set before the constructor's body runs, which adds only what depends on the shift of day.
    int five = CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(5, nullptr);
    int evening = 0;
    std::string sunday; // the server's Sunday at 21:00 may be another day here

    Hours()
    {
        int shift = 0;
        evening = CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(21, &shift);
        // The shift tells whether the server's 21:00 falls on the day before or after here: where
        // it is already 6:00 the next morning, the text says Monday.
        sunday = words(shift < 0 ? "ui.week.saturday" : shift > 0 ? "ui.week.monday" : "ui.week.sunday");
    }
};

// Builds the texts from keys that end in 1 to 17. The numbered cases fill in days and hours, and
// their arguments must keep the order in which the localized text uses them; the other lines take
// none.
std::vector<std::string> ruleLines(const std::string& prefix, const Hours& at)
{
    std::vector<std::string> lines;
    for (int line = 1; line <= kRuleLines; ++line) {
        const std::string key = prefix + std::to_string(line);
        switch (line) {
        case 1:
            lines.push_back(words(key, at.sunday, at.evening, at.sunday, at.evening));
            break;
        case 3:
            lines.push_back(words(key, at.sunday, at.evening, at.evening));
            break;
        case 4:
            lines.push_back(words(key, at.evening));
            break;
        case 5:
            lines.push_back(words(key, at.sunday, at.evening));
            break;
        case 13:
            lines.push_back(words(key, at.five));
            break;
        default:
            lines.push_back(ui::localized(key));
        }
    }
    return lines;
}

// Both leagues share one record type, so callers needn't know which table answered. Null means
// that no table is there.
const ST_PVP1Reward_Info* rewardOf(E_PVP_TYPE league, int rank)
{
    const auto* table = AbsLayer::player()->GetPVPInfoMgr();
    if (!table)
        return nullptr;
    return league == PVP2 ? table->GetPVP2Reward_Info(rank) : table->GetPVP1Reward_Info(rank);
}

void buildRewardIconUI(Node* node, const ST_PVP1Reward_Info* info, int rank, bool seasonal)
{
    if (!node || !info)
        return;
    // The layout is added only to an empty node, so filling it again doesn't stack a second one.
    if (node->childCount() == 0)
        layouts().createLayer(node, "PopupPVPExplanationItem.xml");
    Node* row = ui::find(node, {10000});
    const int count = seasonal ? 1 : static_cast<int>(std::size(info->rewards));
    // Runs over all places even for the single season reward, so that the remaining boxes are
    // given an empty reward too.
    for (int place = 1; place <= static_cast<int>(std::size(info->rewards)); ++place) {
        Node* box = ui::find(row, {place * 10000});
        const ST_Point reward = place > count ? ST_Point{} : seasonal ? info->seasonReward : info->rewards[place - 1];
        ui::showReward(box, reward, {.back = 8001, .count = 0});
        ui::show(row, {8999 + place}, reward.type != POINT_NONE);
        // Place 1 uses box 10000 and text 9000. Without a rank the amount is replaced by the word
        // for nothing.
        ui::setText(row, {8999 + place}, "x " + (rank > 0 ? std::to_string(reward.value) : words("ui.setting.nothing")));
    }
}

void fillOwnPlace(Node* box, E_PVP_TYPE league, const Hours& at)
{
    // The comparison serves as index: 0 for the team battle, 1 for PVP2.
    const PvpLeague& standing = AbsLayer::player()->pvp.leagues[league == PVP2];
    const std::string unit = words("ui.rank");
    const std::string none = words("ui.setting.nothing");
    const int rank = standing.currentRank;
    // A player without a rank is shown the rewards of place 10 as an example, and so is one whose
    // rank has no record.
    const auto* band = rewardOf(league, rank > 0 ? rank : kListedRanks);
    if (!band)
        band = rewardOf(league, kListedRanks);
    const std::string paid = words("ui.pvp.exp.cur.rank.1", at.evening);
    const std::string title = words("ui.pvp.exp.cur.rank");
    const auto place = [&](const char* key, int value) {
        return words(key) + " : " + (value < 1 ? none : text::format("%d%s", value, unit));
    };
    ui::setText(box, {9000}, place("ui.pvp.exp.cur.arena.rank", rank));
    // Rank 15 in a band from 11 to 20 prints both ends of the band, since everyone within it is
    // paid alike.
    ui::setText(box, {9001},
        rank < 1 || !band ? text::format("%s( %s ) %s", title, none, paid)
                          : text::format("%s(%d%s ~ %d%s) %s", title, int{band->minRank}, unit, int{band->maxRank}, unit, paid));
    ui::setText(box, {9002}, place("ui.pvp.exp.best.arena.rank", standing.bestRank));
    buildRewardIconUI(ui::find(box, {10000}), band, rank, false);
}

void fillRewards(Node* box, E_PVP_TYPE league, const char* title, const std::string& when, bool seasonal)
{
    ui::setText(box, {9010}, words(title));
    ui::setText(box, {9011}, when);
    for (int rank = 1; rank <= kListedRanks; ++rank) {
        // The ranks take texts 9000 to 9009, right below the title at 9010 and the time at 9011.
        ui::setText(box, {8999 + rank}, text::format("%d%s :", rank, words("ui.rank")));
        buildRewardIconUI(ui::find(box, {rank * 10000}), rewardOf(league, rank), rank, seasonal);
    }
}

}

// Fills the player's own standing, the rules and two reward lists into one long page. The texts
// come first, because their height decides where the rest has to stand.
void showLeagueRules(AbsLayer& layer, E_PVP_TYPE league)
{
    const Hours at;
    const bool isEvent = league == PVP2;
    const std::string prefix = isEvent ? "ui.pvp.event." : "ui.pvp.team.";
    layer.pushPopup(isEvent ? "PopupPVPTagExplanation.xml" : "PopupPVPExplanation.xml");
    Node* root = layer.popupRoot();
    Node* page = ui::find(root, {50000, 10000});
    Node* own = ui::find(page, {10000});
    fillOwnPlace(own, league, at);

    ui::setText(own, {50000, 9000}, words(prefix + "rule.title"));
    // The height is known only after stacking, as the localized lines differ in length.
    const float height = ui::stackTexts(ui::find(own, {50000}), 9001, ruleLines(prefix + "rule.", at));
    ui::setText(own, {70000, 9000}, words("ui.pvp.event.tag.rule.title"));
    for (int line = 1; line <= 3; ++line)
        ui::setText(own, {70000, 9000 + line}, words(text::format("ui.pvp.event.tag.rule.%d", line)));
    const std::string best = prefix + "best.reward.rule.title";
    ui::setText(own, {60000, 9000}, words(best));
    ui::setText(own, {60000, 9001}, words(best + ".1"));
    ui::setText(own, {60000, 9002}, words(best + ".2"));

    fillRewards(ui::find(page, {20000}), league, "ui.pvp.exp.daily.reward.rule.title",
        words("ui.pvp.exp.daily.reward.rule.1", at.evening), false);
    fillRewards(ui::find(page, {30000}), league, "ui.pvp.exp.season.reward.rule.title",
        words("ui.pvp.exp.season.reward.rule.1", at.sunday, at.evening), true);
    // Makes room for the rules: first the sections below them inside the own part, then the two
    // reward lists, and last the scrolled content grows by the same height. Leaving one out would
    // let parts overlap or cut off the end.
    ui::lower(own, {70000, 60000}, height);
    ui::lower(page, {20000, 30000}, height);
    ui::lengthen(root, {50000}, height);
}
