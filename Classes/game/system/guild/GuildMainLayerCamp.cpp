// The mercenary camp: heroes that members lend to each other, and what the own ones earn.
#include "GameContext.h"
#include "data/Contents.h"
#include "data/GuildInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"

namespace {

// Lends the player's heroes to the guild, lists what all members have on loan and brings own
// heroes back with their pay. The popup asks the server for the list and fills its tables once
// mercenaries_ is complete, which may also have to wait for the forest teams. Lending and taking
// back send a request; the reply handlers then change mercenaries_ themselves and redraw the camp
// without asking again. A hero on a forest team has to leave it first, and heroLeavingForest_
// carries his id from that request to its reply.
constexpr const char* kCamp = "GuildMainCampPopup.xml";
constexpr const char* kHeroes = "GuildMyCharacterListPopup.xml";
constexpr int kOwnPage = 10000;
constexpr int kAllPage = 20000;
constexpr int kOwnTable = 580000;
constexpr int kAllTable = 590000;
constexpr int kHeroTable = 600000;
// Shortest stay in whole minutes; takeBack refuses before that and tells how long is left.
constexpr int kStayMinutes = 30;

void say(engine::Node* camp, int firstLine, int lastLine)
{
    guild::speak(CNpcChatMgr::GUILD_CAMP, firstLine, lastLine, ui::find(camp, {9000}));
}

// The share of the income that comes from being hired. With a battle power of 7500 and 3 hires it
// is (7500 + 2500) * 2 * 3 = 60000; without hires it is 0.
int hirePart(int battlePower, int hireCount)
{
    return (battlePower + 2500) * 2 * hireCount;
}

}

void GuildMainLayer::showGuildCampPopup()
{
    const auto own = guild::own();
    if (!own)
        return;
    pushPopup(kCamp);
    stopGreeting();
    say(popupRoot(), CNpcChatData::ENTER1, CNpcChatData::ENTER3);
    guild::showKeeper(ui::find(popupRoot(), {8000}), "npc_guild_camp");
    ui::setText(popupRoot(), {60000, 9000},
        guild::houseLevelName(guild::houseLevel(*own, CGuildInfoMgr::REINFORCEMENT_MERCENARY_INCOME)));
    // The tabs use neighbouring tags, so tag kPopupOk + 1 is the list of all members' heroes. The
    // tab number is captured by value because the press comes after the loop has ended.
    for (int tab = 0; tab < 2; ++tab)
        onButton(ui::kPopupOk + tab, [this, tab](Node*) {
            tab_ = tab;
            updateGuildCampPopup();
        });
    // The button carries the id of its row's hero, put there by fillOwnMercenary.
    onButton(22007004, [this](Node* sender) { takeBack(static_cast<int>(sender->userWord())); });
    onButton(22007005, [this](Node*) { showGuildMyCharacterListPopup(); });
    onButton(22007006, [this](Node*) {
        pushPopup("GuildMercenaryRulePopup.xml");
        ui::setText(popupRoot(), {9000}, ui::words("ui.guild.mercenary.register.rule"));
    });
    onButton(
        22007007, [this](Node*) { showGuildReinforcementInfoPopup(CGuildInfoMgr::REINFORCEMENT_MERCENARY_INCOME); });
    onButton(22007011, [this](Node*) { say(popupRoot(), CNpcChatData::NPC_TOUCH1, CNpcChatData::NPC_TOUCH3); });

    // tab_ is shared with other popups of this layer and may still hold their last tab, so it is
    // set before the first draw.
    tab_ = 0;
    // Asking comes first: it puts the list into its waiting state, so the update below sets up
    // tabs and pages and leaves the tables for the reply.
    askForMercenaries();
    updateGuildCampPopup();
}

void GuildMainLayer::askForMercenaries()
{
    Node* camp = rootOf(kCamp);
    if (!camp)
        return;
    ui::showSpinner(camp, {kOwnPage, 8001}, true);
    mercenaries_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_CHARACTER_LIST();
}

void GuildMainLayer::updateGuildCampPopup()
{
    Node* camp = rootOf(kCamp);
    if (!camp)
        return;
    // Tabs and pages follow a press even while the list is still on its way; just the tables have
    // to wait.
    ui::chooseTab(camp, {}, ui::kPopupOk, 2, tab_);
    ui::showOnly(camp, {}, tab_ == 0 ? kOwnPage : kAllPage, {kOwnPage, kAllPage});
    if (!mercenaries_.isComplete())
        return;
    ui::showSpinner(camp, {kOwnPage, 8001}, false);
    if (tab_ == 0) {
        const auto own = ownMercenaries();
        const auto places = static_cast<std::size_t>(player()->Get_Guild_Mercenary_Register_Available_Count());
        // Takes the number of heroes out and the number of places. With 2 heroes out and 4 places
        // the table has 4 rows, and the last two invite the player to lend somebody.
        ui::setText(camp, {kOwnPage, 9000}, ui::words("ui.guild.mercenary.register.count", own.size(), places));
        // Who was a VIP may have more heroes out than places now.
        ui::refillTable(camp, {kOwnPage, kOwnTable}, std::max(places, own.size()),
            [this, own](Node& row, int index) { fillOwnMercenary(row, entryAt(own, index)); });
        return;
    }
    // Sorts a copy, strongest first, so mercenaries_ keeps the order of arrival. The sort is
    // stable: heroes of equal power don't change places between redraws.
    auto all = mercenaries_.records;
    std::stable_sort(
        all.begin(), all.end(), [](const Lent& a, const Lent& b) { return a.battlePower > b.battlePower; });
    // The row filler holds its own copy of the list, because it may be called after this method
    // has returned and after the records have changed.
    ui::refillTable(camp, {kAllPage, kAllTable}, all.size(), [all](Node& row, int index) {
        const Lent& lent = all[static_cast<std::size_t>(index)];
        guild::showHero(ui::find(&row, {10000}), lent.data.mercenary.character);
        ui::setText(&row, {9000}, lent.data.ownerNickName);
        ui::setText(&row, {9001}, std::to_string(lent.battlePower));
    });
}

// A null entry means a free place: the row then shows the invitation in 30000 instead of income,
// time and return button in 20000. Both halves are set in either case, so a row can change from
// one state to the other.
void GuildMainLayer::fillOwnMercenary(Node& row, const Lent* lent) const
{
    Node* hero = ui::find(&row, {10000});
    ui::show(hero, {8004}, lent);
    ui::show(hero, {8005}, !lent);
    ui::show(&row, {20000}, lent);
    ui::show(&row, {30000}, !lent);
    for (const int part : {8000, 8001, 8002, 9000})
        ui::show(hero, {part}, lent);
    if (!lent)
        return ui::setText(&row, {30000, 9000}, ui::words("ui.guild.mercenary.register.please"));
    const ST_GuildMercenaryData& data = lent->data.mercenary;
    guild::showHero(hero, data.character);
    // Worked out for the moment of drawing, so the number stands still until the row is filled
    // again.
    ui::setNumber(&row, {20000, 9000}, incomeOf(*lent));
    ui::setText(&row, {20000, 9001}, GetTimeString(Player::getCurrentTimeT() - data.registerTime, 2, false, 0));
    if (Node* button = ui::find(&row, {20000, 22007004}))
        button->setUserWord(data.character.id);
}

// The records hold the heroes of all members, so the owner's number decides. The result is made of
// copies and stays valid when a reply changes the records.
std::vector<GuildMainLayer::Lent> GuildMainLayer::ownMercenaries() const
{
    std::vector<Lent> own;
    for (const Lent& lent : mercenaries_.records)
        if (lent.data.ownerUniqueNumber == player()->profile.uniqueNumber)
            own.push_back(lent);
    return own;
}

// The level of the income house goes in as a bonus. Without a guild, or without table data for
// that level, the bonus is 0 and the hero still earns his basic income.
int GuildMainLayer::incomeOf(const Lent& lent) const
{
    constexpr int hall = CGuildInfoMgr::REINFORCEMENT_MERCENARY_INCOME;
    const auto own = guild::own();
    const ST_GuildReinforcementInfo* info = own ? guild::houseInfo(hall, guild::houseLevel(*own, hall)) : nullptr;
    return lent.data.mercenary.GetIncome(
        lent.battlePower, Player::getCurrentTimeT(), info ? int{info->ucGrowValue[0]} : 0);
}

// --- Back home

void GuildMainLayer::takeBack(int heroId)
{
    for (const Lent& lent : ownMercenaries()) {
        if (lent.data.mercenary.character.id != heroId)
            continue;
        // The division drops the seconds: after 29 minutes and 59 seconds this is 29, and the hero
        // still has to stay.
        const std::time_t minutes = (Player::getCurrentTimeT() - lent.data.mercenary.registerTime) / 60;
        if (minutes >= kStayMinutes)
            return showGuildMercenaryReturnPopup(lent);
        // After 12 minutes the text says 30 - 12 = 18. The lower bound of 1 keeps the number at 29
        // or below, even if the clock is behind the time of registration.
        return ui::toast(popupRoot(), {50000},
            ui::words("ui.guild.mercenary.return.err", kStayMinutes - std::max<std::time_t>(minutes, 1)));
    }
}

// Expects a hero who has stayed long enough; takeBack has checked that. The income is taken as the
// whole sum and split for display: of 70000 with a hire share of 60000, the stay itself shows
// 10000.
void GuildMainLayer::showGuildMercenaryReturnPopup(const Lent& lent)
{
    const ST_GuildMercenaryData& data = lent.data.mercenary;
    const int income = incomeOf(lent);
    const int hired = hirePart(lent.battlePower, data.useCount);
    // Asked before the popup opens: if the player can't take the sum, the message appears in the
    // camp and nothing is sent.
    if (!check_PointOver(POINT_GAME_MONEY, income, 0, ui::find(rootOf(kCamp), {50000})))
        return;
    pushPopup("GuildMercenaryReturnPopup.xml");
    Node* root = popupRoot();
    ui::setNumber(root, {9000}, income - hired);
    ui::setText(root, {9001}, GetTimeString(Player::getCurrentTimeT() - data.registerTime, 2, false, 0));
    ui::setNumber(root, {9002}, hired);
    ui::setText(root, {9003}, ui::words("ui.guild.mercenary.register.employmentcount", data.useCount));
    ui::setText(root, {9004}, ui::words("ui.guild.mercenary.register.return"));
    // Keeps the id and not the entry: takeBack passes a reference into a temporary list that is
    // gone by the time the button is pressed.
    onPopup(ui::kPopupOk,
        [heroId = int{data.character.id}] { hub().ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REWARD_RECEIVE(heroId); });
}

void GuildMainLayer::onTakenBack(int heroId, int gameMoney)
{
    // Owner and hero id have to match together, or another member's entry with the same hero id
    // would go too. This happens before the look at the popup, so the list is right even if the
    // camp has been closed meanwhile.
    std::erase_if(mercenaries_.records, [&](const Lent& lent) {
        return lent.data.mercenary.character.id == heroId
            && lent.data.ownerUniqueNumber == player()->profile.uniqueNumber;
    });
    if (!rootOf(kCamp))
        return;
    say(rootOf(kCamp), CNpcChatData::GUILD_MERCENARY_RETURN1, CNpcChatData::GUILD_MERCENARY_RETURN2);
    updateGuildCampPopup();
    ST_Point pay;
    // When nothing was earned, pay stays a default ST_Point and the reward popup gets no game
    // money entry.
    if (gameMoney != 0)
        pay = {POINT_GAME_MONEY, gameMoney, 0};
    showRewardPopup(ui::words("ui.guild.reward.mercenary").c_str(), pay, {});
}

// --- Lending a hero

void GuildMainLayer::showGuildMyCharacterListPopup()
{
    pushPopup(kHeroes);
    // A row of the grid has five places with a button tag for each column; the hero's id comes
    // with the pressed button.
    for (int place = 0; place < 5; ++place)
        onButton(ui::kPopupOk + place, [this](Node* sender) { chooseForCamp(static_cast<int>(sender->userWord())); });
    updateGuildMyCharacterListPopup();
}

void GuildMainLayer::updateGuildMyCharacterListPopup()
{
    guild::HeroGrid grid;
    grid.heroes = guild::heroesByRank();
    // Heroes already in the camp are taken out. Those on a forest team stay in the grid but get a
    // mark, since chooseForCamp has a way for them.
    for (const Lent& lent : ownMercenaries())
        std::erase(grid.heroes, int{lent.data.mercenary.character.id});
    grid.isMarked = [](int heroId) { return player()->IsMysteriousUseCharacter(heroId); };
    ui::refillTable(
        rootOf(kHeroes), {kHeroTable}, grid.rows(), [grid](Node& row, int index) { grid.fillRow(row, index); });
}

// A free hero goes straight to the registration. One who gathers in the forest has to be released
// first, which the player confirms; with IS_GLOBAL_VERSION set, pressing him does nothing.
void GuildMainLayer::chooseForCamp(int heroId)
{
    if (!player()->IsMysteriousUseCharacter(heroId))
        return showGuildMercenaryRegisterPopup(heroId);
    if (!IS_GLOBAL_VERSION)
        confirm("Guild_Mercenary_MysteriousUseCharacter_Ok_Cancel.xml",
            ui::words("ui.guild.mercenary.register.MysteriousUseCharacter"),
            [this, heroId] { req_MysteriousUseCharacterReturn(heroId); });
}

void GuildMainLayer::showGuildMercenaryRegisterPopup(int heroId)
{
    const ST_Character* hero = player()->GetCharacter(heroId);
    if (!hero)
        return;
    pushPopup("GuildMercenaryRegisterPopup.xml");
    ui::setText(popupRoot(), {9000}, ui::words("ui.guild.mercenary.register"));
    ui::setText(popupRoot(), {9001}, ui::words("ui.guild.mercenary.register.des"));
    guild::showHero(ui::find(popupRoot(), {10000}), *hero);
    // Captures the id and looks nothing up again, since the hero pointer need not outlive changes
    // to the player's heroes. The hero list closes as well, leaving the player in the camp when
    // the reply comes.
    onPopup(ui::kPopupOk, [this, heroId] {
        closePopupNamed(kHeroes);
        hub().ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REGISTER(heroId);
    });
}

void GuildMainLayer::onLent(int heroId)
{
    const ST_Character* hero = player()->GetCharacter(heroId);
    if (!hero)
        return;
    Lent lent;
    // The entry is built from the player's own data, with the stay starting now, instead of
    // loading the whole list again. The server's own time for it arrives with the next list.
    lent.data.Set(player()->profile.uniqueNumber, player()->GetPlayerBasic().nickName,
        {*hero, static_cast<std::int32_t>(Player::getCurrentTimeT()), 0});
    lent.battlePower = guild::battlePower(*hero);
    mercenaries_.records.push_back(lent);
    if (!rootOf(kCamp))
        return;
    say(rootOf(kCamp), CNpcChatData::GUILD_MERCENARY_REGISTER1, CNpcChatData::GUILD_MERCENARY_REGISTER2);
    updateGuildCampPopup();
}

// --- A hero who gathers in the forest leaves his team first

using ForestDeck = std::array<ST_Character, kDeckSize>;

// Moves the remaining heroes to the front and leaves the other places empty: 11, 12, 13 without 12
// becomes 11, 13 and an empty place. An empty first place therefore means that nobody is left.
static ForestDeck deckWithout(const ST_MysteriousForest_GatherStatus& gather, int heroId)
{
    ForestDeck deck{};
    auto place = deck.begin();
    for (const ST_Character& hero : gather.characters)
        if (hero.id > 0 && hero.id != heroId)
            *place++ = hero;
    return deck;
}

void GuildMainLayer::req_MysteriousUseCharacterReturn(int heroId)
{
    const auto& teams = player()->forest.gatherSlots;
    for (std::size_t slot = 0; slot < teams.size(); ++slot) {
        const auto& heroes = teams[slot].characters;
        if (std::none_of(std::begin(heroes), std::end(heroes), [&](const auto& hero) { return hero.id == heroId; }))
            continue;
        const ForestDeck rest = deckWithout(teams[slot], heroId);
        // A team can't be left empty, so its last hero is refused and no request is sent.
        if (rest[0].id <= 0)
            return ui::toast(rootOf(kHeroes), {100000}, ui::words("ui.mysteryforest.popuptext.existinotherdeckonly"));
        // Has to be remembered before the request goes out: onForestDeckChanged needs it to work
        // out the same team again.
        heroLeavingForest_ = heroId;
        return hub().ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(
            rest, static_cast<std::uint8_t>(slot));
    }
}

void GuildMainLayer::onForestDeckChanged(const PacketReader& in)
{
    // Read and cleared in one step, so a later change of a forest team isn't taken for this hero
    // leaving. With 0 the loop changes nothing and the grid is just redrawn.
    const int leaving = std::exchange(heroLeavingForest_, 0);
    for (const auto& gather : player()->forest.gatherSlots) {
        if (leaving == 0 || gather.slot != in.u8(4))
            continue;
        const ForestDeck rest = deckWithout(gather, leaving);
        int power = 0;
        // Empty places add nothing: heroes of 3000 and 2000 beside an empty place make 5000, from
        // which the new yield per minute follows.
        for (const ST_Character& hero : rest)
            power += hero.id > 0 ? guild::battlePower(hero) : 0;
        // The reply names the team in byte 4, followed by a 32-bit integer at 5 and a float at 9,
        // which are passed on as received. The heroes come from the local team, not from the
        // packet.
        player()->SetMysteriousForest_GatherDeckAlter(
            gather.slot, Player::forestYieldPerMinute(gather.type, power), in.i32(5), in.f32(9), rest);
        break;
    }
    updateGuildMyCharacterListPopup();
}

// --- The list

void GuildMainLayer::takeMercenaries(const PacketReader& in)
{
    std::vector<Lent> more;
    for (auto record : in.records<ST_GuildMercenaryDataWithPlayerData>(0, 1, 255)) {
        // Battle power is worked out here and kept beside the record, so sorting and income
        // needn't do it again. Records without an owner or without any power are dropped.
        const int power = guild::battlePower(record.mercenary.character);
        if (record.ownerUniqueNumber > 0 && power > 0)
            more.push_back({record, power});
    }
    // A part that the list doesn't accept is not passed on to the guild manager either.
    if (!mercenaries_.add(more))
        return;
    for (const Lent& lent : more)
        player()->GetGuildMgr()->Register_GuildMercenaryData(
            player()->guild.uniqueNumber, lent.data.ownerUniqueNumber, lent.data.mercenary);
}

// Who gathers in the forest can't be lent: with the forest open its teams have to be known too.
void GuildMainLayer::onMercenariesEnd()
{
    // A finished list is left alone, so a repeated end doesn't ask for the forest again.
    if (mercenaries_.isComplete())
        return;
    const PlayerInfoMgr* levels = player()->GetPlayerInfoMgr();
    // Without the level table the forest counts as closed, and the camp opens without its data.
    const bool hasForest = levels && player()->purse.level >= levels->Get_OpenLevel_ByContentsType(CONTENTS_FOREST);
    // The list stays unfinished, and the spinner turning, until the reply with the teams leads to
    // onForestKnown.
    if (hasForest && !player()->forest.isOpen)
        return hub().ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
    onForestKnown();
}

// The last step of loading, reached at once or after the forest's reply. The tables are drawn here
// for the first time, provided that finish() reports success.
void GuildMainLayer::onForestKnown()
{
    if (mercenaries_.finish())
        updateGuildCampPopup();
}
