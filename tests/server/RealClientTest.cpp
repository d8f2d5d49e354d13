/*
 * Sends requests through the client's own hub to a local server and compares what both sides then
 * know of the player. allOf() writes either side's player with the same routines, so mine() and
 * theirs() can be compared whole. after() waits for a reply and makes that comparison. Where the
 * client doesn't apply a reply by itself, a test looks at the server's player, loads again or
 * applies the change by hand. The deeds of a test share one player and build on each other, so
 * their order matters.
 */
#include "RealClient.h"

#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "net/GameContextValues.h"
#include "sample/server/SaveFile.h"

namespace {

// Everything that a data load tells about a player.
std::string allOf(Player& player)
{
    server::StateWriter out;
    server::describeBasics(out, player);
    server::describeManagers(out, player);
    return out.bytes();
}

constexpr int kFirstMap = 1;
constexpr std::uint8_t kToGuild = 3;
constexpr HeroIds kTeam{9, 2, 1, 4, 5};

}

// What the client works out by itself is what the server works out: after each deed, without a new load.
class RealPlayer : public RealClient {
protected:
    // hears() runs server and client in turn until the reply has reached the screens; only then
    // are both sides up to date. The bytes are compared as hex so that a failure can be read.
    void after(const char* deed, int reply)
    {
        EXPECT_TRUE(hears(reply)) << deed;
        EXPECT_EQ(hex(allOf(mine())), hex(allOf(theirs()))) << deed;
    }
};

TEST_F(RealPlayer, ADayInTheLifeOfAVeteran)
{
    start(server::Beginning::Veteran);
    EXPECT_EQ(hex(allOf(mine())), hex(allOf(theirs())));

    // Offers the whole stock of up to three kinds of junk, counted as the client knows it.
    std::vector<GameContext::_SELL_ITEM> junk;
    for (const ST_ItemInfo& item : mine().GetItemInfoMgr()->GetItemInfoList())
        if (item.ucType == ITEM_JUNK && junk.size() < 3)
            junk.push_back(
                {item.slItemUniqueNumber, static_cast<std::int16_t>(mine().GetItemCount(item.slItemUniqueNumber))});
    hub->ZYRPlayer_PACKET_REQ_ITEMS_SELL(junk, 0);
    after("sell", 50);
    hub->ZYRPlayer_PACKET_REQ_ITEM_USE_FOR_CHARACTEREXP(11, 1203, 5);
    after("teach a hero", 52);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(9);
    after("reinforce a hero", 68);
    hub->ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(SHOP_NORMAL);
    after("look at the shop", 74);
    hub->ZYRPlayer_PACKET_REQ_STAMINA_CHARGE();
    after("buy stamina", 88);
    hub->ZYRPlayer_PACKET_REQ_GAMEMONEY_CHARGE(1);
    after("buy gold", 86);

    const int stamina = mine().GetCurrentStamina();
    hub->ZYRPlayer_PACKET_REQ_MAP_ENTER(kFirstMap, kTeam, 0, 0);
    after("enter a map", 40);
    EXPECT_LT(mine().GetCurrentStamina(), stamina);
    // Set on the server alone: a trader who stays for another hour. The victory must then not
    // announce him as newly found.
    local->world.find(mine().profile.uniqueNumber)->foundShopEnds[0] =
        static_cast<std::int32_t>(Player::getCurrentTimeT() + 3600);
    hub->ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 0, 0, 0, 0);
    after("win", 484);
    EXPECT_EQ(mine().GetMapClear_TodayCount(kFirstMap), 1);
    EXPECT_FALSE(hub->getIsNeedNotiSecret1Shop()) << "this trader was there before";
    // The same victory again without entering the map. It is answered, so there is a packet to
    // wait for, but today's count must stay at 1.
    hub->ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 0, 0, 0, 0);
    ASSERT_TRUE(hears(484));
    EXPECT_EQ(theirs().GetMapClear_TodayCount(kFirstMap), 1) << "a battle is won once";

    // The screens apply these replies; without them the client has to load.
    const int crystals = theirs().purse.crystals;
    hub->ZYRPlayer_PACKET_REQ_GACHA_RUN(GACHA_4, true);
    ASSERT_TRUE(hears(158));
    EXPECT_LT(theirs().purse.crystals, crystals);
    // For replies that leave the client behind: both sides would differ here, so it is only
    // checked that the deed changed the server's player.
    const auto take = [&](const char* what, auto ask, int reply) {
        SCOPED_TRACE(what);
        const std::string before = allOf(theirs());
        ask();
        EXPECT_TRUE(hears(reply));
        EXPECT_NE(allOf(theirs()), before);
    };
    take(
        "a quest's reward", [&] { hub->ZYRPlayer_PACKET_REQ_DAILYQUEST_REWARD_RECEIVE(QUEST_STAMINA_CHARGE); }, 114);
    take(
        "the mail", [&] { hub->ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(-1); }, 106);
    // The load brings the client up to date, so the full comparison is possible again and covers
    // the three deeds above.
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    after("summon, take and load", 31);
}

// The draws are the server's; the price and what they change are worked out on both sides.
TEST_F(RealPlayer, AMorningInTheForge)
{
    // These are constexpr because the functions in the table below are plain pointers: their
    // lambdas can't capture, but may use constants.
    constexpr std::uint8_t optionLevel = 1;
    constexpr std::uint8_t plainTicket = 0;
    constexpr int mapToSweep = 2;
    start(server::Beginning::Veteran);
    // The requests for upgrading and dividing have no argument for their materials; what a player
    // would pick on the screens is put here instead. That is one of each weapon material and 20 of
    // the soul stones of hero 9.
    auto& selected = mine().selections;
    const int soulStone = mine().GetCharacterInfoMgr()->GetCharacterInfo(9)->slSoulUniqueNumber;
    for (const ST_ItemInfo& item : mine().GetItemInfoMgr()->GetItemInfoList())
        if (item.ucType == ITEM_WEAPON_UPGRADE)
            selected.reinforcementMaterials.push_back({item.slItemUniqueNumber, 1});
    selected.soulStones = {{soulStone, 20}};

    const struct {
        const char* deed;
        int reply;
        void (*ask)(GameContext& client);
    } deeds[] = {
        {"upgrade a weapon", 549, [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(9); }},
        {"add an option", 551,
            [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_UPGRADE(9, optionLevel); }},
        {"take it off", 553,
            [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_DELETE(9, optionLevel); }},
        {"divide soul stones", 547, [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(1); }},
        {"raise a skill", 82,
            [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_CHARACTER_SKILLLEVEL_INCREASE(11, {1}); }},
        {"sweep a map", 44,
            [](GameContext& client) { client.ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 1, 1, mapToSweep, plainTicket); }},
    };
    // Runs from top to bottom on one player. The option, for example, has to be added before it
    // can be taken off.
    for (const auto& row : deeds) {
        const std::string before = allOf(theirs());
        row.ask(*hub);
        after(row.deed, row.reply);
        // Two sides that both did nothing would also agree, so the server's player must differ
        // from before.
        EXPECT_NE(allOf(theirs()), before) << row.deed;
    }
}

TEST_F(RealPlayer, AnEveningWithOthers)
{
    start(server::Beginning::Veteran);
    // The player has no rank until a deck is set; the reply brings it to the client.
    hub->ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(1, kTeam);
    after("set a league deck", 456);
    EXPECT_GT(mine().pvp.leagues[0].currentRank, 0);

    // Founding comes before the notice, the lent hero and the guild chat, and leaving comes last,
    // since these need the membership.
    hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
    after("found a guild", 221);
    EXPECT_TRUE(mine().isGuildMember());
    hub->ZYRPlayer_PACKET_REQ_GUILD_NOTICE_SET("Up late");
    after("set the notice", 247);
    hub->ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_REGISTER(9);
    after("lend a hero", 259);

    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_STATUS_GET();
    after("look at the forest", 182);
    // Three heroes go; the zeros are empty places in a deck of five. They are others than hero 9,
    // who has just been lent.
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_START({6, 7, 8, 0, 0}, 0, 1, 1);
    after("gather", 184);
    EXPECT_TRUE(mine().IsGatherStatus(0));
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ENEMY_SEARCH();
    after("search somebody to rob", 190);
    hub->ZYRPlayer_PACKET_REQ_TRIALSTOWER_LEVEL_SET(1);
    after("choose a level of the tower", 174);
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_INFO();
    after("look at the exchange", 529);
    hub->ZYRPlayer_PACKET_REQ_CHATMSG_SEND(kToGuild, "Hoot", "");
    after("talk", 341);
    hub->ZYRPlayer_PACKET_REQ_GUILD_WITHDRAWL();
    after("leave the guild", 243);
    EXPECT_FALSE(mine().isGuildMember());
}

// Prepares a player on the server who can't complete either deal, then expects his bytes to be the
// same after each attempt. The client isn't told of these changes, so it still sends its requests
// and only theirs() is examined.
TEST_F(RealPlayer, NothingIsTakenOrGivenWhereADealFails)
{
    constexpr int passes = 1231, dust = 1211, resin = 1214;
    constexpr int offer = 1; // resin for twenty portions of dust
    start(server::Beginning::Veteran);
    theirs().purse.crystals = 0;
    // Resin is filled to its cap, so the exchange has no room for what it would give, while the 20
    // portions of dust make sure that the price isn't the obstacle.
    theirs().grantUpToCap(POINT_ITEM, 9999, resin);
    theirs().grantUpToCap(POINT_ITEM, 20, dust);
    // Paid away one at a time until none is left. With no crystals either, missing passes can't be
    // bought.
    while (theirs().HasPoint(POINT_ITEM, 1, passes))
        theirs().pay(POINT_ITEM, 1, passes);

    // There may be no reply to wait for, so server and client simply get a hundred turns each.
    const auto serve = [this] { // refusals are not told to every screen
        for (int i = 0; i < 100; ++i)
            local->step(1), frame();
    };
    const std::string before = allOf(theirs());
    hub->ZYRPlayer_PACKET_REQ_MAP_CLEAR(true, 3, 10, 10, 2, 1);
    serve();
    EXPECT_EQ(allOf(theirs()), before) << "a sweep whose passes can't be bought";

    mine().selections.exchangeMaterials = {{POINT_ITEM, 20, dust}};
    // One exchange takes three requests: begin, add the chosen materials, end. A refusal must
    // leave the dust untouched, whichever of them it meets.
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(offer);
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD();
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END();
    serve();
    EXPECT_EQ(allOf(theirs()), before) << "an exchange for what can't be carried";
}

// From soul stones to a hero, and a star for another; gear for the next grade.
TEST_F(RealPlayer, AnAfternoonOfGrowth)
{
    start(server::Beginning::Veteran);
    // Finds the first hero with enough soul stones for the next step, among those the player has
    // or those he lacks. A need of 10 with 12 in hand qualifies, a need of 0 doesn't. Returns 0 if
    // there is none.
    const auto ready = [this](bool isOwned) {
        for (const ST_CharacterInfo& hero : mine().GetCharacterInfoMgr()->GetCharacterInfoList()) {
            int soulStone = 0;
            int owned = 0;
            EvolutionParam next;
            const int id = hero.slCharacterUniqueNumber;
            if (hero.slSoulUniqueNumber > 0 && mine().HasCharacter(id) == isOwned
                && mine().ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(id, soulStone, owned, next) && next.needed > 0
                && next.needed <= owned)
                return id;
        }
        return 0;
    };
    // Kept in a variable, because the same hero is looked up again after the summoning; by then
    // ready(false) would pass him over.
    const int stranger = ready(false);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EVOLUTION(stranger);
    after("summon from soul stones", 72);
    EXPECT_TRUE(mine().HasCharacter(stranger));
    // Asked anew after the summoning, so that it reckons with the stones that are left.
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EVOLUTION(ready(true));
    after("on the way to a star", 72);

    hub->ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(9);
    after("the next grade", 68);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EQUIP_ITEM(9, 0);
    after("put on its first gear", 58);

    // The screens apply these two.
    int gear = 0;
    // Asks the client which gear belongs in place 1 of hero 9; the call fills in gear, the piece
    // to be composed.
    ASSERT_TRUE(mine().ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(9, 1, gear));
    hub->ZYRPlayer_PACKET_REQ_ITEM_QUICK_COMPOSITE(gear);
    EXPECT_TRUE(hears(56));
    // Does what a screen would do on this reply. Without it the client would still hold the
    // materials and the comparison at the end would fail.
    EXPECT_TRUE(mine().update_Item_Composite_Quick(gear));
    const int soulStone = mine().GetCharacterInfoMgr()->GetCharacterInfo(9)->slSoulUniqueNumber;
    hub->ZYRPlayer_PACKET_REQ_ITEM_CHANGE_CHANGEABLESOULSTONE_TO_SOULSTONE(soulStone, 11);
    EXPECT_TRUE(hears(597));
    EXPECT_TRUE(mine().ChangeSoulStone(soulStone, 11));
    // One comparison for both changes, made only now because each had to be applied by hand first.
    EXPECT_EQ(hex(allOf(mine())), hex(allOf(theirs())));
}
