/*
 * Shows the rankings of three leagues, two further player lists and three guild lists in one
 * table. choice_ says what is looked at: buttons change it through toggle, choose or step, which
 * request a new list with ask where one is needed and redraw with refresh. Answers come as a
 * packet that empties the list, packets that add rows and one that redraws. There are three
 * vectors of rows, and ask, rowCount and fillRow must agree on which of them choice_ means.
 * Pressing a league player's row fetches that team, kept in viewed_ for the popup and a practice
 * battle.
 */
#include "game/system/arena/RankingLayer.h"

#include "GameContext.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/PVP3GradeInfoMgr.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/Opponents.h"

namespace {

enum Part {
    ClosedBar = 10000,
    LeagueBar = 20000, // without the special league
    ListBar = 30000,
    GuildBar = 40000,
    EmptyNotice = 50000,
    FullLeagueBar = 60000,
    Period = 110000,
    Periods = 120000,
    Table = 500000,
};

constexpr int kGroups = 6; // that have a ranking
constexpr int kWeeks = 4;
constexpr int kWorstGrade = 21;
constexpr int kEvening = 21; // when a day's ranking is counted
constexpr int kRowButton = 6007002;
constexpr const char* kDeckPopup = "PopupPVPEnemyInfo.xml";

// --- What the server sends

#pragma pack(push, 1)

struct SpecialRecord {
    std::int32_t unread0 = 0;
    ST_PlayerBasic player;
    std::int32_t battlePoint = 0; // times 100
    char guildName[32] = {};

    void endTexts()
    {
        player.endTexts();
        terminate(guildName);
    }
};
// 4 + 47 for the player + 4 + 32 = 87. The records are read straight from the packet, so a padding
// byte or a moved field would shift all that follows.
static_assert(sizeof(SpecialRecord) == 87);

#pragma pack(pop)

// Where the fields of a guild's row stand; -1: it has none.
struct GuildFields {
    // Offsets count from the packet's second byte, since addGuildRow skips the first. A name takes
    // 32 bytes, emblem is the first of three 4-byte numbers and wins the first of two, with the
    // losses behind it: in kByLevel the name runs from 14 to 46, where exp starts.
    int seconds, rank, guild, members, name, exp, level, emblem, wins, master;
};
constexpr GuildFields kByLevel{-1, 0, 4, 12, 14, 46, 54, 56, -1, 68};
constexpr GuildFields kByRaid{1, 5, 9, 17, 19, -1, 51, 53, -1, 65};
constexpr GuildFields kByWar{-1, 0, 4, 12, 14, -1, 54, 56, 68, 76};

constexpr std::size_t kNameWidth = 32;

// The own row moves to the front and those before it shift down by one: A, B, own, C becomes own,
// A, B, C. Rows must carry their rank, as the index no longer tells it. Without an own row nothing
// moves.
template <class Rows, class IsOwn>
void putOwnFirst(Rows& rows, IsOwn isOwn)
{
    const auto own = std::find_if(rows.begin(), rows.end(), isOwn);
    if (own != rows.end())
        std::rotate(rows.begin(), own, own + 1);
}

bool hasRaid(int spot)
{
    const auto* raids = AbsLayer::player()->GetGuildRaidInfoMgr();
    const auto* info = raids ? raids->GetGuildRaidSpotInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
    return info && info->enterPlayerMinLevel > 0;
}

// Round and round: before the first one comes the last one.
int nextRaid(int spot, int back)
{
    // Newer goes up by one and starts again at 1 after the last spot: with raids at 1 to 5, 5
    // leads to 1.
    if (back < 0)
        return hasRaid(spot + 1) ? spot + 1 : 1;
    if (spot > 1)
        return spot - 1;
    // Going back from 1 climbs until a spot has no raid, so spots must be numbered without gaps:
    // with 1 to 5, 1 leads to 5.
    while (hasRaid(spot + 1))
        ++spot;
    return spot;
}

}

// --- Coming and going

void RankingLayer::initData(const char* param)
{
    const std::string league = param ? param : "";
    // The special league's list is asked for at once, with 1 because group_ starts at 1.
    if (league == "3") {
        choice_.league = PVP3;
        choice_.kind = Special;
        return hub().ZYRPlayer_PACKET_REQ_PVP3_RANK_PLAYERLIST(1);
    }
    if (league == "2")
        choice_.league = PVP2;
    // The list is not requested yet: the reply brings the season's start, which seasonDay needs,
    // and then calls ask. A param other than "2" or "3" leaves the default, PVP1.
    hub().ZYRPlayer_PACKET_REQ_PVP_STATUS_GET(choice_.league);
}

void RankingLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "RankingUI.xml");
    refresh();
    ShowMultiBannerPopup(BANNER_RANKING, 0, 0);
}

void RankingLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // The popup can still be on top when the player comes back from the team screen, so the
    // waiting time is worked out anew.
    if (isTopPopup(kDeckPopup))
        showPracticeButton();
}

// --- Choosing

void RankingLayer::toggle(Tab tab)
{
    // Closing keeps kind, league and offset, and the table keeps its rows. lastTab_ still names
    // the tab, so the next press can bring the same choice back.
    if (choice_.tab == tab) {
        choice_.tab = Closed;
        return refresh();
    }
    Choice next = choice_;
    next.tab = tab;
    // Reopening the tab closed last restores its choice, and choose then sees no change and sends
    // no request. Another tab starts with its first list, in PVP1 at offset 0, through the
    // defaults of Choice.
    const bool isReopened = choice_.tab == Closed && lastTab_ == tab;
    if (!isReopened)
        next = {tab, tab == Leagues ? Season : tab == Lists ? Strength : GuildLevel};
    choose(next);
}

void RankingLayer::choose(const Choice& next)
{
    // Compared before choice_ is overwritten. The offset is left out because step, which changes
    // it, asks by itself.
    const bool isSame = next.kind == choice_.kind && next.league == choice_.league;
    choice_ = next;
    lastTab_ = next.tab;
    if (!isSame)
        ask();
    refresh();
}

void RankingLayer::ask()
{
    // Guild choices carry PVP1 as their league, so the kind is tested first; otherwise they would
    // go out as a request for league players.
    if (choice_.isOfGuilds())
        hub().ZYRPlayer_PACKET_REQ_RANKING(static_cast<std::uint8_t>(choice_.kind), choice_.offset);
    else if (choice_.league == PVP3)
        hub().ZYRPlayer_PACKET_REQ_PVP3_RANK_PLAYERLIST(static_cast<std::uint8_t>(group_));
    else
        hub().ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYERLIST(choice_.league, choice_.kind, choice_.offset);
}

void RankingLayer::step(int back)
{
    // For the special league, back means a lower group: from 3 a step of 1 leads to 2, and the
    // clamp stops at 1 and 6. Raids go round instead. Days and weeks stop at 0 here; how far back
    // they reach is limited by showPeriod, which disables the button.
    if (choice_.league == PVP3)
        group_ = std::clamp(group_ - back, 1, kGroups);
    else if (choice_.kind == GuildRaid)
        choice_.offset = nextRaid(choice_.offset, back);
    else
        choice_.offset = std::max(choice_.offset + back, 0);
    ask();
    refresh();
}

int RankingLayer::firstDay() const
{
    // Before 21 o'clock on the server today is not counted yet, so the newest day is yesterday,
    // offset 1.
    return serverWallClock(Player::getCurrentTimeT()).tm_hour < kEvening ? 1 : 0;
}

int RankingLayer::seasonDay() const
{
    constexpr int days = 7;
    constexpr int counting = 1800; // seconds after the season's start
    const std::time_t now = Player::getCurrentTimeT();
    // A start not yet reached gives day 7. Otherwise the day turns half an hour before each full
    // day: with days of 86400 seconds, 84600 seconds after the start give (84600 + 1800) / 86400 +
    // 1 = 2, and one second less gives 1.
    return status_.start >= now ? days : static_cast<int>((now - status_.start + counting) / kDaySeconds) + 1;
}

bool RankingLayer::menuCallback(Node* sender)
{
    if (popupCount() > 0)
        return false;
    const int tag = sender->tag();
    switch (tag) {
    case 3007002:
    case 4007002:
    case 5007002:
    case 7007002:
        toggle(Leagues);
        return true;
    case 3007003:
    case 4007005:
    case 5007003:
    case 7007003:
        toggle(Lists);
        return true;
    case 3007004:
    case 4007006:
    case 5007006:
    case 7007004:
        toggle(Guilds);
        return true;
    case 4007003:
    case 4007004:
        choose({Leagues, Season, tag == 4007003 ? PVP1 : PVP2});
        return true;
    case 4007007:
        // The special league opens at the player's own group; without the grade data group_ stays
        // as it was.
        if (const auto* grades = player()->GetPVP3GradeInfoMgr())
            group_ = std::clamp<int>(grades->getPVP3RankingGroupByBattlePoint(Get_MyPVP3BattlePoint()), 1, kGroups);
        choose({Leagues, Special, PVP3});
        return true;
    case 5007004:
    case 5007005:
        choose({Lists, tag == 5007004 ? Strength : Level});
        return true;
    case 7007005:
        choose({Guilds, GuildLevel});
        return true;
    case 7007006:
    case 7007007:
        choose({Guilds, tag == 7007006 ? GuildRaid : GuildWar, PVP1, 1});
        return true;
    case 10007002:
        choose({Leagues, Season, choice_.league});
        return true;
    case 10007003:
        choose({Leagues, Daily, choice_.league, firstDay()});
        return true;
    case 10007004:
        choose({Leagues, Weekly, choice_.league});
        return true;
    case 6007004:
        step(1);
        return true;
    case 6007005:
        step(-1);
        return true;
    case kRowButton:
        // Checked because a new list may have emptied rows_ while the old row was still on the
        // screen. The answer arrives as LeagueRankingOwn and opens the popup.
        if (const int index = ui::rowOf(sender); index >= 0 && index < static_cast<int>(rows_.size())) {
            const Row& row = rows_[static_cast<std::size_t>(index)];
            hub().ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYER_DECKSETTING_GET(
                choice_.league, row.player.uniqueNumber, row.rank);
        }
        return true;
    default:
        return false;
    }
}

// --- Replies

void RankingLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet || !player())
        return;
    const PacketReader in = packet->payloadReader();
    switch (packet->id) {
    case reply::LeagueStatus:
        status_ = in.at<ST_PVPStatus>(0);
        return ask();
    case reply::LeagueRankingsBegin:
        return rows_.clear();
    case reply::LeagueRankings:
        return addRows(in);
    // The own row can be in any of the packets, so it is moved once the list is complete.
    case reply::LeagueRankingsEnd:
        putOwnFirst(
            rows_, [](const Row& row) { return row.player.uniqueNumber == player()->profile.uniqueNumber; });
        return refresh();
    case reply::SpecialRankingsBegin:
        return specialRows_.clear();
    case reply::SpecialRankings:
        return addSpecialRows(in);
    // Not reordered like the other lists: these rows carry no rank, and fillRow counts it from
    // their place.
    case reply::SpecialRankingsEnd:
        return refresh();
    case reply::RankingsBegin:
        return guildRows_.clear();
    case reply::Rankings:
        return addGuildRow(in);
    case reply::RankingsEnd:
        putOwnFirst(guildRows_, [](const GuildRow& row) {
            return player()->isGuildMember() && row.guild == player()->guild.uniqueNumber;
        });
        return refresh();
    case reply::LeagueRankingOwn:
        return showDeck(in);
    default:
        return;
    }
}

void RankingLayer::addRows(const PacketReader& in)
{
    // The rewards stand in a block of their own ahead of the players, with room for 30: it starts
    // at byte 2 and the players at 2 + 4 * 30 = 122. The third player's reward is at 2 + 4 * 2 =
    // 10.
    constexpr std::size_t most = 30;
    constexpr std::size_t rewards = 2;
    std::size_t place = 0;
    for (const auto& told : in.records<ST_PlayerBasic_PVP12>(1, rewards + 4 * most, most))
        rows_.push_back({told, in.i32(rewards + 4 * place++)});
}

void RankingLayer::addSpecialRows(const PacketReader& in)
{
    for (const auto& told : in.records<SpecialRecord>(0, 1, 255))
        specialRows_.push_back({told.player, told.battlePoint, ui::guildName(told.guildName, "")});
}

void RankingLayer::addGuildRow(const PacketReader& packet)
{
    const PacketReader in = packet.from(1);
    // The layout follows the kind chosen now, so a further guild kind needs its table here and its
    // branch in fillGuild.
    const GuildFields& at = choice_.kind == GuildRaid ? kByRaid : choice_.kind == GuildWar ? kByWar : kByLevel;
    const auto offset = [](int place) { return static_cast<std::size_t>(place); };
    GuildRow row;
    row.rank = in.i32(offset(at.rank));
    row.guild = in.i64(offset(at.guild));
    row.members = in.u16(offset(at.members));
    row.name = in.text(offset(at.name), kNameWidth);
    row.level = in.u16(offset(at.level));
    for (int part = 0; part < 3; ++part)
        row.emblem[part] = in.i32(offset(at.emblem + 4 * part));
    row.master = in.text(offset(at.master), kNameWidth);
    // Fields that may be -1 are tested first, since offset would turn -1 into a huge position. A
    // field that is not sent keeps its 0.
    if (at.exp >= 0)
        row.exp = in.i64(offset(at.exp));
    if (at.seconds >= 0)
        row.seconds = in.i32(offset(at.seconds));
    if (at.wins >= 0) {
        row.wins = in.i32(offset(at.wins));
        row.losses = in.i32(offset(at.wins + 4));
    }
    guildRows_.push_back(row);
}

// --- What is shown

RankingLayer::Node* RankingLayer::part(int tag) const
{
    return ui::find(getView(), {10000, 10000, tag});
}

void RankingLayer::refresh()
{
    if (!player())
        return;
    // Hidden first so that nothing of the previous tab stays. The notice for an empty list is not
    // among them, because showRows decides about it.
    for (const int tag : {ClosedBar, LeagueBar, ListBar, GuildBar, FullLeagueBar, Period, Periods})
        ui::hide(part(tag), {});
    switch (choice_.tab) {
    // The rows stay as they are under the closed bar. A closed league tab keeps its period on
    // show, so the player can still tell which list this is.
    case Closed:
        ui::show(part(ClosedBar), {});
        ui::show(part(Period), {}, lastTab_ == Leagues);
        ui::show(part(Periods), {}, lastTab_ == Leagues && choice_.league != PVP3);
        return;
    case Leagues:
        showLeagueTab();
        break;
    case Lists:
        ui::show(part(ListBar), {});
        ui::enable(part(ListBar), {5007004}, choice_.kind != Strength);
        ui::enable(part(ListBar), {5007005}, choice_.kind != Level);
        break;
    case Guilds:
        ui::show(part(GuildBar), {});
        ui::show(part(GuildBar), {7007006}, !ui::isFeatureOff("guild_raid"));
        ui::show(part(GuildBar), {7007007}, !ui::isFeatureOff("guild_war"));
        ui::enable(part(GuildBar), {7007005}, choice_.kind != GuildLevel);
        ui::enable(part(GuildBar), {7007006}, choice_.kind != GuildRaid);
        ui::enable(part(GuildBar), {7007007}, choice_.kind != GuildWar);
        if (choice_.kind != GuildRaid)
            break;
        ui::show(part(Period), {});
        ui::hide(part(Period), {20000});
        ui::show(part(Period), {9000}, raidMap());
        // Without a map the rows must not be drawn, as emptyText uses the map's name without a
        // check.
        if (!raidMap())
            return;
        ui::setText(part(Period), {9000}, ui::localized(raidMap()->getEngName()));
        showStepping(true, true);
    }
    showRows();
}

void RankingLayer::showLeagueTab()
{
    const bool hasSpecial = !isLeagueComing(PVP3);
    Node* bar = part(hasSpecial ? FullLeagueBar : LeagueBar);
    ui::show(bar, {});
    ui::enable(bar, {4007003}, choice_.league != PVP1);
    ui::enable(bar, {4007004}, choice_.league != PVP2);
    ui::enable(bar, {4007007}, choice_.league != PVP3);

    const bool isSpecial = choice_.league == PVP3;
    ui::show(part(Period), {});
    ui::show(part(Period), {9000}, !isSpecial);
    ui::show(part(Period), {20000}, isSpecial);
    ui::show(part(Periods), {}, !isSpecial);
    if (isSpecial)
        return showSpecialGroup();
    showPeriod(ui::words(choice_.league == PVP2 ? "ui.pvp.event.battle" : "ui.pvp.team.battle"));
    ui::enable(part(Periods), {10007002}, choice_.kind != Season);
    ui::enable(part(Periods), {10007003}, choice_.kind != Daily);
    ui::enable(part(Periods), {10007004}, choice_.kind != Weekly);
}

void RankingLayer::showStepping(bool older, bool newer)
{
    ui::enable(part(Period), {6007004}, older);
    ui::enable(part(Period), {6007005}, newer);
}

void RankingLayer::showSpecialGroup()
{
    Node* box = ui::find(part(Period), {20000});
    showStepping(group_ > 1, group_ < kGroups);
    ui::setPicture(box, {8000}, text::format("Kelda/image/mask/pvp3_icon_bg_%d.png", group_));
    ui::setText(box, {9000}, ui::words(text::format("ui.pvp3.grade.level.%d", group_)) + ui::words("ui.grade"));
    const int grade = gradeOf(Get_MyPVP3BattlePoint());
    ui::show(box, {8001}, grade > 0);
    ui::show(box, {9001}, grade > 0);
    if (grade > 0) {
        ui::setText(box, {9001}, gradeName(grade));
        ui::setPicture(box, {8001}, gradePicture(grade));
    }
    ui::setText(box, {9002}, text::format("%.02f", player()->pvp.battlePoint / 100.0));
}

void RankingLayer::showPeriod(const std::string& league)
{
    const int offset = choice_.offset;
    std::string when = text::format("%d %s", seasonDay(), ui::words("ui.time.day.th"));
    if (choice_.kind == Weekly) {
        when = offset > 0 ? text::format("%d %s", offset, ui::words("ui.ago.week")) : ui::words("ui.now.doing");
        showStepping(offset<kWeeks, offset> 0);
    } else if (choice_.kind == Daily) {
        // On day 5 before the evening the offset starts at 1 and day 4 is shown; older ends at
        // offset 4, which is day 1. On day 1 before the evening the offset is 1 as well, and max
        // keeps the text from saying day 0.
        when = text::format("%d %s", std::max(seasonDay() - offset, 1), ui::words("ui.time.day.th"));
        showStepping(seasonDay() - offset > 1, offset > firstDay());
    } else {
        showStepping(false, false);
    }
    ui::setText(part(Period), {9000}, league + " - " + when);
}

const CRaidMapInfo* RankingLayer::raidMap() const
{
    const auto* maps = player()->GetMapInfoMgr();
    return maps && hasRaid(choice_.offset) ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(choice_.offset))
                                           : nullptr;
}

// --- Rows

std::size_t RankingLayer::rowCount() const
{
    // Must pick the same vector as fillRow, which uses this count as the bound for its index.
    if (choice_.isOfGuilds())
        return guildRows_.size();
    return choice_.league == PVP3 ? specialRows_.size() : rows_.size();
}

void RankingLayer::showRows()
{
    const std::size_t count = rowCount();
    ui::fillTable(getView(), {10000, 10000, Table}, count, [this](Node& row, int index) { fillRow(row, index); });
    ui::show(part(EmptyNotice), {}, count == 0);
    ui::setText(part(EmptyNotice), {9000}, emptyText());
}

std::string RankingLayer::emptyText() const
{
    const std::string none = ui::words("ui.pvp.rank.no.record");
    if (choice_.kind == GuildLevel || choice_.kind == GuildWar)
        return none;
    // Indexed by league - 1, so PVP1 to PVP3 must stay 1 to 3 in this order.
    constexpr const char* names[] = {"ui.pvp.team.battle", "ui.pvp.event.battle", "ui.pvp3.special.league"};
    const std::string what =
        choice_.kind == GuildRaid ? ui::localized(raidMap()->getEngName()) : ui::words(names[choice_.league - 1]);
    return text::format("[%s] %s", what, none);
}

void RankingLayer::fillRow(Node& row, int index)
{
    const auto place = static_cast<std::size_t>(index);
    // Hidden before the bounds check below, so a row without data shows no medal or rank from an
    // earlier use.
    for (const int tag : {8002, 9000})
        ui::hide(&row, {tag});
    ui::show(&row, {10000}, !choice_.isOfGuilds());
    ui::show(&row, {20000}, choice_.isOfGuilds());
    if (place >= rowCount())
        return; // a new list is coming
    if (choice_.isOfGuilds())
        return fillGuild(row, guildRows_[place]);

    Node* box = ui::find(&row, {10000});
    for (const int tag : {9002, 9003, 8002, 10000})
        ui::hide(box, {tag});
    if (choice_.league == PVP3) {
        const SpecialRow& player = specialRows_[place];
        fillPlayer(row, player.player, index + 1, player.guild);
        // Whole points decide the grade while the text keeps two decimals: 123456 is looked up as
        // 1234 and shown as 1234.56. A grade outside 1 to 21 is shown as 21.
        const int known = gradeOf(player.battlePoint / 100);
        const int grade = known >= 1 && known <= kWorstGrade ? known : kWorstGrade;
        ui::show(box, {10000});
        // menuCallback looks a pressed row up in rows_, which does not hold this league's players.
        ui::hide(box, {kRowButton});
        ui::setPicture(box, {10000, 8000}, gradePicture(grade));
        ui::setText(box, {10000, 9000}, gradeName(grade) + ui::words("ui.grade"));
        return ui::setText(box, {10000, 9001}, text::format("%0.02f", player.battlePoint / 100.0));
    }
    const Row& player = rows_[place];
    fillPlayer(row, player.player, player.rank, ui::guildName(player.guildName, ""));
    // Relies on the order of Kind: Daily, Weekly and Season are 1 to 3 and show a reward. The team
    // button starts at Season, so Strength and Level have it too; changing the enum's order would
    // change both.
    const bool isRewarded = choice_.kind <= Season;
    ui::show(box, {kRowButton}, choice_.kind >= Season); // older teams are not known
    ui::show(box, {8002}, isRewarded);
    ui::show(box, {9002}, choice_.kind != Level);
    ui::show(box, {9003}, choice_.kind != Level);
    ui::setText(box, {9002},
        ui::words(choice_.kind == Strength ? "ui.rank.arena.power"
                : choice_.kind == Daily    ? "ui.rank.arena.daily.stone"
                                           : "ui.rank.arena.season.stone"));
    ui::setText(box, {9003}, isRewarded ? text::format("x %d", player.reward) : std::to_string(player.battlePower));
}

namespace {

void showRank(ui::Node& row, int rank, bool isOwn)
{
    const bool hasMedal = rank >= 1 && rank <= 3;
    ui::show(&row, {8002}, hasMedal);
    ui::show(&row, {9000}, !hasMedal);
    if (hasMedal)
        ui::setMaskPicture(&row, {8002}, text::format("Kelda/image/mask/pvp_rank_%d", rank));
    ui::setText(&row, {9000}, std::to_string(rank));
    ui::show(&row, {8000}, !isOwn);
    ui::show(&row, {8001}, isOwn);
}

struct Colors {
    engine::Color3 name;
    engine::Color3 value;
};
constexpr Colors kOfPlayers{{233, 106, 36}, {248, 255, 185}};
constexpr Colors kOfGuilds{{244, 196, 26}, {254, 255, 255}};

void setFact(ui::Node* box, int tag, const Colors& colors, const char* name, const std::string& value)
{
    constexpr float size = 18;
    ui::setRichText(box, {tag}, {{ui::words(name) + " : ", colors.name}, {value, colors.value}}, size);
}

}

void RankingLayer::fillPlayer(Node& row, const ST_PlayerBasic& player, int rank, const std::string& guild)
{
    showRank(row, rank, player.uniqueNumber == AbsLayer::player()->profile.uniqueNumber);
    Node* box = ui::find(&row, {10000});
    ui::showFace(box, player, 8000, 8001, -1);
    ui::setText(&row, {9001}, std::to_string(player.level));
    setFact(box, 9000, kOfPlayers, "ui.nickname", player.uniqueNumber == 0 ? "BOT" : player.nickName);
    setFact(
        box, 9001, kOfPlayers, "ui.pvp.enemy.info.cur.guild", guild.empty() ? ui::words("ui.setting.nothing") : guild);
}

void RankingLayer::fillGuild(Node& row, const GuildRow& guild)
{
    constexpr int mostMembers = 50;
    // The guild number counts only for a member, so a player without a guild marks no row as own.
    showRank(row, guild.rank, player()->isGuildMember() && guild.guild == player()->guild.uniqueNumber);
    Node* box = ui::find(&row, {20000});
    makeEmblemBoxInfo(ui::find(box, {10000}), guild.emblem);
    ui::setText(&row, {9001}, std::to_string(guild.level));
    setFact(box, 9001, kOfGuilds, "ui.guildname", guild.name);
    setFact(box, 9002, kOfGuilds, "ui.guild.position.3", guild.master);
    if (choice_.kind == GuildLevel)
        setFact(box, 9003, kOfGuilds, "ui.point.type.11", std::to_string(guild.exp));
    else if (choice_.kind == GuildRaid)
        setFact(box, 9003, kOfGuilds, "ui.guild.raid.clear.time", GetTimeString(guild.seconds, 3, false, 0));
    else
        setFact(box, 9003, kOfGuilds, "ui.guild.war.win.and.lose",
            ui::words("ui.guild.war.win.and.lose.value", guild.wins, guild.losses));
    setFact(box, 9004, kOfGuilds, "ui.guild.membercount3", text::format("%d/%d", guild.members, mostMembers));
}

// --- Another player's team

void RankingLayer::showDeck(const PacketReader& in)
{
    if (isTopPopup(kDeckPopup))
        popPopup(false); // a second press before the answer
    // Stored before the popup is built, because showPracticeButton reads both values and
    // teamOpponent later hands viewed_ to the team screen. The packet's first byte tells whether
    // practice has a waiting time.
    viewed_ = in.at<ST_PVP12_PlayerInfo>(1);
    isPracticeTimed_ = in.u8(0) == 1;
    ui::showPlayerDetailInfoPopup(*viewed_, this, choice_.league == PVP2, choice_.league == PVP1 || isPracticeTimed_);
    inPopup(ui::kPopupOk, [this](Node*) { openTeamScreen({.kind = BATTLE_PRACTICE, .caller = this}); });
    showPracticeButton();
}

void RankingLayer::showPracticeButton()
{
    // 0 leaves the button on: nobody is viewed, practice is not timed, or the wait is over. The
    // time is not counted down here; it is read when the popup opens and on entering the screen
    // again.
    const long wait = viewed_ && isPracticeTimed_ ? ui::practiceWait(viewed_->player.uniqueNumber) : 0;
    ui::enable(popupRoot(), {ui::kPopupOk}, wait == 0);
    ui::setText(
        popupRoot(), {9005}, wait > 0 ? ui::words("ui.pvp.practice.lefttime", GetTimeString(wait, 2, false, 0)) : "");
}

std::optional<TeamOpponent> RankingLayer::teamOpponent()
{
    if (!viewed_)
        return {};
    TeamOpponent opponent{
        .player = viewed_->player, .guild = ui::guildName(viewed_->guildName, ""), .rank = viewed_->rank};
    // copy does not check its target, so heroes needs room for as many entries as characters has.
    std::copy(std::begin(viewed_->characters), std::end(viewed_->characters), opponent.heroes.begin());
    return opponent;
}

void PVPRankingLayer::initData(const char*)
{
    // The same number as Season in RankingLayer, which is private there.
    constexpr int season = 3;
    hub().ZYRPlayer_PACKET_REQ_PVP12_RANK_PLAYERLIST(PVP1, season, 0);
}
