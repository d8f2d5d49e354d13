/*
 * Feeds server replies to the hub and checks what they change in the player's data, what the
 * screens are told and which requests follow. A test prepares the player and the NS_GAME_CTX
 * globals that a request would have left behind, then hands a payload built with PacketWriter to
 * arrives() or toldAfter(), which return the screens' notes. Login leads to the account data,
 * which comes as one player record and then lists. MapReplies adds the state of a battle, where
 * entering has to come before the result. Refused or malformed replies are checked by comparing
 * the player's belongings before and after.
 */
#include "net/ReplyWorld.h"

#include "data/BattleChapterInfoMgr.h"
#include "data/CharacterInfoMgr.h"
#include "data/GachaInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "engine/storage/Settings.h"
#include "net/AccountRecords.h"
#include "player/PlayerData.h"

using namespace NS_GAME_CTX;

namespace {

constexpr int kSpoon = 1251;
constexpr int kKey = 1252;
constexpr int kBigMap = 2; // small ones are played once

class CoreReplies : public ReplyWorld {
protected:
    CoreReplies()
    {
        // The session outlives a test, so it is emptied before the connection is made.
        session() = {};
        connectToGame(); // some replies are answered
        player().purse.stamina.stored = 100;
    }
    // These globals outlive the test too: a leftover sell list or ticket count would change how
    // the next test's reply is understood.
    ~CoreReplies() override
    {
        vectItemsToSell.clear();
        slTryingMapUnique = buyTicketMapClear = cntTicketMapClear = 0;
        isWin = false;
    }

    // Everything that a reply could take or give.
    std::string belongings()
    {
        PacketWriter out;
        writePlayerData(player(), out);
        const ItemMgr& items = player().items();
        const CharacterMgr& heroes = player().characters();
        // The lists are added as raw memory behind the player record, so two results can be
        // compared as plain strings and a change in any field of an item or hero shows.
        out.raw(items.GetItemList(), sizeof(ST_Item) * static_cast<std::size_t>(items.GetItemListCount()));
        out.raw(heroes.GetCharacterList(), sizeof(ST_Character) * static_cast<std::size_t>(heroes.GetCharacterCount()));
        return {out.data(), out.size()};
    }
};

// The result is at byte 0, the game key 600 at 1, the flag for an existing player at 9 and the
// player number 500 at 10. A test that changes a field with set() relies on these offsets.
PacketWriter gameLogin(bool hasPlayer)
{
    PacketWriter out;
    out.u8(1).i64(600).u8(hasPlayer).i64(500).zeros(152).i32(1500000000).u8(0).u8(1).i32(0);
    return out;
}

TEST_F(CoreReplies, AKnownPlayerSignsInAndAsksForItsData)
{
    engine::settings().setInt("strGameServerNumber", 2);
    EXPECT_EQ(toldAfter(3, gameLogin(true)), "packet 3");
    EXPECT_EQ(player().profile.uniqueNumber, 500);
    EXPECT_EQ(player().profile.gameKey, 600);
    EXPECT_TRUE(player().profile.isAppReviewed);
    EXPECT_FALSE(hub->getIsNewAccount());
    // A known player goes straight on to ask for its data with packet 8.
    EXPECT_EQ(sentIds(), "8 ");

    // A player number stored in the settings takes precedence over the 500 in the reply.
    engine::settings().setText("strGameServer2.0.PN", "77");
    toldAfter(3, gameLogin(true));
    EXPECT_EQ(player().profile.uniqueNumber, 77) << "the one that was chosen";

    // The result becomes 4 instead of 1 and the key 999. The old key 600 must survive, and no
    // request for data may follow.
    PacketWriter refused = gameLogin(true);
    refused.set<std::uint8_t>(0, 4).set<std::int64_t>(1, 999);
    // Throws away the request that the accepted login just caused.
    sent();
    EXPECT_EQ(toldAfter(3, refused), "packet 3");
    EXPECT_EQ(player().profile.gameKey, 600);
    EXPECT_EQ(sentIds(), "");
}

TEST_F(CoreReplies, ANewPlayerIsCreatedUnderTheNameOfItsAccount)
{
    const struct {
        int account;
        const char* stored;
        const char* proposed;
    } cases[] = {
        {ACCOUNT_GOOGLE, "", "GUEST"},
        {ACCOUNT_GOOGLE, "Mina", "Mina"},
        {ACCOUNT_GOOGLE, "there is no data.", "GUEST"},
        {ACCOUNT_NAVER, "Mina", "GUEST"},
        {ACCOUNT_GOOGLE, "A name that is far too long for it", "A name that is far too long for"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.proposed);
        engine::settings().setInt("strAccountType", c.account);
        engine::settings().setText("strGoogleAccountName", c.stored);
        toldAfter(3, gameLogin(false));
        const auto packets = sent();
        ASSERT_EQ(packets.size(), 1u);
        EXPECT_EQ(packets[0].id, 4);
        // The length is 4 bytes of header, 8 for the key and 32 for the name.
        EXPECT_EQ(packets[0].length, 44);
        EXPECT_EQ(packets[0].payloadReader().i64(0), 600);
        EXPECT_EQ(packets[0].payloadReader().text(8, 32), c.proposed);
        EXPECT_TRUE(hub->getIsNewAccount());
    }

    reply(5, PacketWriter().i32(1).i64(501));
    // The comma runs a frame before each look, since the reply is only handled while frames go by.
    ASSERT_TRUE(eventually([&] { return frame(), player().profile.uniqueNumber == 501; }));
    EXPECT_EQ(sentIds(), "8 ");
    EXPECT_EQ(screens.told(), "");
}

TEST_F(CoreReplies, TheWholeAccountIsLoaded)
{
    ST_Character hero;
    hero.id = 2;
    hero.level = 7;
    PacketWriter record;
    record.zeros(kPlayerDataSize);
    // Each value goes to a fixed byte offset of the record. The values differ, so a field that is
    // read from a neighbour's place shows up below. Offsets and field widths must match the reader
    // exactly.
    record.set(5, std::array{'M', 'i', 'n', 'a'})
        .set<std::int32_t>(45, 321)
        .set<std::int16_t>(81, 60)
        .set<std::int32_t>(131, 4)
        .set<std::int32_t>(182, 55)
        .set<std::int16_t>(213, 6)
        .set<std::int32_t>(217, 88)
        .set<std::int64_t>(221, 4000)
        .set<std::int32_t>(265, 99)
        .set<std::int32_t>(307, 2)
        .set<std::uint8_t>(332, 5)
        .set<std::int32_t>(348, 70)
        .set<std::int32_t>(376, 3)
        .set<std::int32_t>(393, 41)
        .set(399, std::array{'H', 'i'})
        .set<std::int32_t>(546, 2000000000)
        .set<std::uint8_t>(552, 1);
    EXPECT_EQ(arrives(9, record), "packet 9");
    // The player record alone sets off these three requests; the lists that follow cause no
    // further check of what was sent.
    EXPECT_EQ(sentIds(), "336 177 357 ") << "guild chat, forest, tracking";

    const Player& p = player();
    EXPECT_STREQ(p.profile.nickName, "Mina");
    EXPECT_STREQ(p.profile.introduce, "Hi");
    EXPECT_EQ(p.purse.crystals, 321);
    EXPECT_EQ(p.purse.level, 60);
    EXPECT_EQ(p.pvp.leagues[0].staminaChargeCount, 4);
    EXPECT_EQ(p.purse.towerMedals, 55);
    EXPECT_EQ(p.getTodayShopDataRefreshCount_PVP3(), 6);
    EXPECT_EQ(p.maps.highestEpisodeMap, 88);
    EXPECT_EQ(p.purse.summonStones, 99);
    EXPECT_EQ(p.pvp.leagues[1].attackDeck[0], 2);
    EXPECT_EQ(p.purchases.setReceivedDays, 5);
    EXPECT_EQ(p.purse.pvp3Points, 70);
    EXPECT_EQ(p.pvp.leagues[1].staminaChargeCount, 3);
    EXPECT_EQ(p.purse.guildWarPoints, 41);
    EXPECT_EQ(p.purchases.standardCrystal.end, 2000000000);
    EXPECT_TRUE(p.purchases.isNewSetBought);
    EXPECT_NE(hub->GetGuildMgr()->FindGuild(4000), nullptr) << "known by its number until its data comes";

    PacketWriter again;
    writePlayerData(p, again);
    // Writing the player back must give the same bytes, which also covers the many fields that
    // stayed zero and have no check of their own.
    EXPECT_EQ(hex({again.data(), again.size()}), hex({record.data(), record.size()}));

    std::string told;
    // Collects what the screens hear during the whole loading, so one comparison at the end shows
    // that these packets pass in silence.
    const auto load = [&](std::uint16_t id, const PacketWriter& payload) { told += arrives(id, payload); };
    for (int times = 0; times < 2; ++times) { // a second load takes the place of the first
        // An empty packet announces each list and the next one fills it. The announcement has to
        // clear the old entries, or the second round would double the counts checked below.
        load(10, {});
        load(11, listOf<ST_UsedGuildMercenary>({{70, 3, 1, 5}}));
        load(15, {});
        load(16, listOf<ST_Item>({{kSpoon, 4}, ST_Item{kKey, 5}}));
        load(18, {});
        load(19, listOf<ST_MapClear>({{kBigMap, 2, 1, 0}}));
        load(21, PacketWriter().i32(111).i32(222));
        load(22, {});
        load(23, listOf<ST_DailyQuestStatus>({{1, 3, 0, 0}}));
        load(25, {});
        load(26, listOf<ST_MissionStatus>({{2, 1, 6}}));
        load(28, {});
        load(29, listOf<ST_Character>({hero}));
        load(556, {});
        load(557, listOf<ST_ChapterClear>({{1, 0}}));
    }
    EXPECT_EQ(told, "");
    EXPECT_EQ(p.guild.usedMercenaries.size(), 1u);
    EXPECT_EQ(p.items().GetItemListCount(), 2);
    EXPECT_EQ(p.GetItemCount(kKey), 5);
    EXPECT_EQ(p.mapProgress().GetClearStarRank(kBigMap), 2);
    // The second of the two times in packet 21 belongs to this shop.
    EXPECT_EQ(hub->getSecret2ShopCloseDateTimeT(), 222);
    EXPECT_EQ(p.dailyQuests().GetDailyQuestClearCount(1), 3);
    EXPECT_EQ(p.missions().GetMissionClearCount(2), 6);
    EXPECT_EQ(p.characters().GetCharacterCount(), 1);
    EXPECT_EQ(p.characters().GetLevel(2), 7);
    EXPECT_TRUE(p.mapProgress().IsClearChpaterDifficulty(1, 0));
    // Only this last packet tells the screens that loading is over.
    EXPECT_EQ(arrives(31, {}), "packet 31");
}

TEST_F(CoreReplies, ListsEndWhereThePacketEnds)
{
    arrives(15, {});
    // The count claims 255 items, but one whole item and four stray bytes follow. Reading must
    // stop at the last complete entry.
    arrives(16, listOf<ST_Item>({{kSpoon, 4}}).set<std::uint8_t>(0, 255).i32(kKey));
    EXPECT_EQ(player().items().GetItemListCount(), 1);

    const std::string before = belongings();
    // A record that is one byte short is ignored as a whole, not taken up to where it ends.
    arrives(9, PacketWriter().zeros(kPlayerDataSize - 1));
    EXPECT_EQ(belongings(), before);
}

TEST_F(CoreReplies, ASaleTakesAllItemsOrNone)
{
    player().grant(POINT_ITEM, 5, kSpoon);
    player().grant(POINT_ITEM, 1, kKey);
    const std::string before = belongings();
    const auto sold = PacketWriter().i32(1).i32(700);

    EXPECT_EQ(arrives(50, sold), "") << "nothing was for sale";
    // The five spoons would be enough, but there is only one key. The spoons must stay as well, so
    // the whole list has to be checked before anything is taken.
    vectItemsToSell = {{kSpoon, 3}, {kKey, 2}};
    EXPECT_EQ(arrives(50, sold), "");
    EXPECT_EQ(belongings(), before);

    // The spoon is listed twice, and 3 + 2 makes exactly the five that are owned.
    vectItemsToSell = {{kSpoon, 3}, {kKey, 1}, {kSpoon, 2}};
    EXPECT_EQ(arrives(50, sold), "packet 50");
    EXPECT_EQ(player().GetItemCount(kSpoon), 0);
    EXPECT_EQ(player().GetItemCount(kKey), 0);
    // 700 is added to the 1000000 that the player starts with.
    EXPECT_EQ(player().purse.gameMoney, 1000700);
    // A completed sale empties the list, so a repeated reply finds nothing to sell.
    EXPECT_EQ(arrives(50, sold), "") << "the same items can't be sold twice";
}

TEST_F(CoreReplies, AHeroPutsOnItsGearAndRises)
{
    const auto heroAndSlot = [](int slot) {
        return PacketWriter().i32(1).i32(kHero).u8(static_cast<std::uint8_t>(slot));
    };
    const ST_Character& alen = *player().GetCharacter(kHero);
    player().GetCharacter(kHero)->level = 30;
    for (int slot = 0; slot < kEquipSlots; ++slot) {
        int item = 0;
        // The item that fits a slot depends on the hero, so it is looked up and granted before the
        // reply puts it on.
        player().ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(kHero, slot, item);
        player().grant(POINT_ITEM, 1, item);
        EXPECT_EQ(arrives(58, heroAndSlot(slot)), "packet 58");
        EXPECT_EQ(int{alen.equips[slot].itemId}, item);
    }
    // Slot 200 lies far outside the equipment; the screens hear of the reply, but nothing may be
    // written there.
    EXPECT_EQ(arrives(58, heroAndSlot(200)), "packet 58");
    // Reinforcing comes after the loop because by then each slot is filled.
    EXPECT_EQ(arrives(68, PacketWriter().i32(1).i32(kHero)), "packet 68");
    EXPECT_EQ(alen.reinforcementRank, 1);

    player().purse.skillPoint.stored = 10;
    const int skill = alen.skillLevels[0];
    // The byte behind the hero is the number of levels for its first skill, here 2; the points for
    // it were stored above.
    arrives(82, PacketWriter().i32(1).i32(kHero).u8(2).zeros(9));
    EXPECT_EQ(int{alen.skillLevels[0]}, skill + 2);

    player().GetCharacter(kHero)->weaponLevel = 1;
    arrives(551, PacketWriter().i32(1).i32(kHero).u8(1).u8(3).i16(25));
    EXPECT_EQ(int{alen.weaponOptions[0].value}, 25);
    // The new weapon option is paid with crystals, of which the player had 1000.
    EXPECT_LT(player().purse.crystals, 1000);
    arrives(553, PacketWriter().i32(1).i32(kHero).u8(1));
    EXPECT_EQ(int{alen.weaponOptions[0].value}, 0);
}

TEST_F(CoreReplies, SoulStonesBecomeWhatTheServerDrew)
{
    const int stone = player().GetCharacterInfoMgr()->GetCharacterInfo(kHero)->slSoulUniqueNumber;
    player().grant(POINT_ITEM, 3, stone);
    // The reply doesn't name the stones, so the hub takes them from the player's selection.
    player().selections.soulStones = {{stone, 3}};
    // The empty item in front is passed over and the three pieces of 1222 are granted.
    const auto divided = PacketWriter().i32(1).u8(0).u8(0).put(ST_Item{}).put(ST_Item{1222, 3}).zeros(18);
    EXPECT_EQ(arrives(547, divided), "packet 547");
    EXPECT_EQ(player().GetItemCount(stone), 0);
    EXPECT_EQ(player().GetItemCount(1222), 3);
    const std::string before = belongings();
    // The selection can no longer be paid from what is owned, so the same reply must not grant the
    // drawn items twice.
    EXPECT_EQ(arrives(547, divided), "packet 547");
    EXPECT_EQ(belongings(), before) << "the stones are gone";
}

class MapReplies : public CoreReplies {
protected:
    MapReplies()
    {
        // Stands for what the request to enter leaves behind: the map, the heroes and no borrowed
        // mercenary.
        slTryingMapUnique = kBigMap;
        slCharIdList = {kHero};
        sl64MercenaryPlayerUniqueNumber = 0;
    }

    // Packet 38 hands over the key that the battle's result must carry, and 39 the drops by enemy.
    // Both enemies hold 2 spoons and 1 key, so a victory is worth 4 spoons and 2 keys.
    void enter()
    {
        EXPECT_EQ(arrives(38, PacketWriter().i32(1).i32(0).i64(4711).zeros(24).u8(3)), "packet 38");
        ST_EnemyDropItem drop{7, 2, {}};
        drop.items[0] = {kSpoon, 2};
        drop.items[1] = {kKey, 1};
        EXPECT_EQ(arrives(39, listOf<ST_EnemyDropItem>({drop, drop})), "packet 39");
    }

    // An accepted result, with the closing time of a secret shop as its third number.
    PacketWriter cleared = PacketWriter().i32(1).i32(0).i32(2100000000).zeros(30);
};

TEST_F(MapReplies, AVictoryBringsTheDropsAndOpensASecretShop)
{
    enter();
    EXPECT_EQ(sl64BattleClearKey, 4711);
    isWin = true;
    // The stars are kept from when the result was sent; the reply doesn't repeat them.
    nCntSendMapClearStar = 2;
    EXPECT_EQ(arrives(484, PacketWriter().i32(5)), "packet 484");
    EXPECT_TRUE(isWin) << "a refused result can be sent again";

    // The first shop keeps this 5, while the second takes the 2100000000 from the reply and asks
    // for a notice.
    hub->setSecret1ShopCloseDateTimeT(5);
    EXPECT_EQ(arrives(484, cleared), "packet 484");
    EXPECT_EQ(player().mapProgress().GetClearStarRank(kBigMap), 2);
    EXPECT_EQ(player().GetItemCount(kSpoon), 4);
    EXPECT_EQ(player().GetItemCount(kKey), 2);
    EXPECT_GT(player().purse.exp, 0);
    EXPECT_EQ(hub->getSecret1ShopCloseDateTimeT(), 5);
    EXPECT_EQ(hub->getSecret2ShopCloseDateTimeT(), 2100000000);
    EXPECT_TRUE(hub->getIsNeedNotiSecret2Shop());
    EXPECT_FALSE(isWin);
    // With the outcome used up, -1 means that no stars are waiting and a second reply can't count
    // the victory again.
    EXPECT_EQ(nCntSendMapClearStar, -1);
}

TEST_F(MapReplies, ADefeatBringsNothing)
{
    enter();
    isWin = false;
    // The reply is the same as for a victory; only isWin makes the difference.
    EXPECT_EQ(arrives(484, cleared), "packet 484");
    EXPECT_EQ(player().mapProgress().GetClearStarRank(kBigMap), 0);
    EXPECT_EQ(player().GetItemCount(kSpoon), 0);
}

TEST_F(MapReplies, ASweepUsesPasses)
{
    constexpr int mapPass = 1231;
    // The map already has its three stars before it is swept.
    player().mapProgress().pushMapClearInfo({kBigMap, 3, 0, 0});
    player().grant(POINT_ITEM, 3, mapPass);
    // This count turns the next result into a sweep: one of the three passes is used and
    // experience is gained although isWin was not set.
    cntTicketMapClear = 1;
    arrives(484, cleared);
    EXPECT_EQ(player().GetItemCount(mapPass), 2);
    EXPECT_GT(player().purse.exp, 0);
    EXPECT_EQ(cntTicketMapClear, 0);
    // The spoils of a sweep come in a packet of their own instead of the list of enemies' drops.
    EXPECT_EQ(arrives(43, PacketWriter().u8(0).u8(1).put(ST_Item{kKey, 2})), "packet 43");
    EXPECT_EQ(player().GetItemCount(kKey), 2);
}

TEST_F(MapReplies, TheServerSetsTheDailyLimits)
{
    EXPECT_EQ(arrives(382, PacketWriter().u8(9).u8(8).u8(7).u8(6).u8(5)), "packet 382");
    // The five bytes are limits by category, so the first one, 9, belongs to category 0.
    EXPECT_EQ(player().GetBattleChapterInfoMgr()->getSpecialMapInfoByCategory(0)->getMaxClearCount(), 9);
}

TEST_F(CoreReplies, ShopsAndCharges)
{
    ST_ShopData shop{SHOP_PVP, 2000000000, 1, {}};
    shop.goods[0].itemId = kSpoon;
    // The fields in front of the goods take 6 bytes. Only one of the goods follows, so the handler
    // has to accept a shop shorter than the full struct.
    const std::size_t shortened = 6 + sizeof(ST_ShopItem);
    EXPECT_EQ(arrives(74, PacketWriter().u8(1).raw(&shop, shortened)), "packet 74");
    EXPECT_EQ(int{player().GetShopData(SHOP_PVP)->goods[0].itemId}, kSpoon);

    // Refreshing this shop is paid with its medals, so they have to be there first.
    player().purse.pvpMedals = 1000;
    shop.goods[0].itemId = kKey;
    EXPECT_EQ(arrives(76, PacketWriter().i32(1).u8(0).raw(&shop, sizeof shop)), "packet 76");
    EXPECT_EQ(int{player().GetShopData(SHOP_PVP)->goods[0].itemId}, kKey);
    EXPECT_EQ(player().shops.refreshCounts[SHOP_PVP], 1);

    EXPECT_EQ(arrives(86, PacketWriter().i32(1).u8(1).i32(5000)), "packet 86");
    EXPECT_EQ(player().purse.gameMoney, 1005000);
    EXPECT_LT(player().purse.crystals, 1000);

    // Starting from nothing, the 30 crystals can only come from the reply.
    player().purse.crystals = 0;
    EXPECT_EQ(arrives(480, PacketWriter().i32(1).u8(1).put(ST_Point{POINT_CRYSTAL, 30, 0})), "packet 480");
    EXPECT_EQ(player().purse.crystals, 30);
    EXPECT_EQ(player().purchases.setReceivedDays, 1);
}

TEST_F(CoreReplies, PurchaseListsKeepWhatCounts)
{
    PacketWriter groups;
    // One byte for the count, two columns of 11 bytes and 40 bytes for the rest.
    groups.zeros(1 + 11 + 11 + 40);
    groups.set<std::uint8_t>(0, 12);
    for (std::size_t i = 0; i < 12; ++i)
        groups.set<std::uint8_t>(12 + i, 5);
    groups.set<std::uint8_t>(14, 0);
    EXPECT_EQ(arrives(489, groups), "");
    EXPECT_EQ(player().purchases.firstPurchases.size(), 10u) << "one of the eleven is empty";

    PacketWriter counters;
    counters.zeros(361);
    // Of the five rows two remain. Period kind 4, package 0 and a count of -1 are each dropped,
    // but a count of 0 is kept, as package 34 shows.
    const struct {
        std::uint8_t periodKind, package;
        std::int16_t count;
    } rows[] = {{1, 31, 2}, {4, 32, 2}, {1, 0, 2}, {1, 33, -1}, {3, 34, 0}};
    counters.set<std::uint8_t>(0, std::size(rows));
    // The packet stores columns, not rows: 90 kinds from byte 1, 90 packages from 91 and 90 counts
    // of two bytes from 181, which makes 361.
    for (std::size_t i = 0; i < std::size(rows); ++i)
        counters.set(1 + i, rows[i].periodKind).set(91 + i, rows[i].package).set(181 + 2 * i, rows[i].count);
    EXPECT_EQ(arrives(595, counters), "");
    ASSERT_EQ(player().purchases.packageCounters.size(), 2u);
    EXPECT_EQ(player().GetPurchasedCashItemPackageCount(31), 2);
    EXPECT_EQ(player().purchases.packageCounters[1].packageId, 34);
}

TEST_F(CoreReplies, RewardsMailAndProfile)
{
    // Each service adds a word, so the text shows both which ones were called and their order. The
    // mail list in particular has to be cleared, filled and then ended.
    std::string asked;
    screenServices().receiveDailyBonus = [&] { asked += "attendance "; };
    screenServices().processRunGacha = [&](const PacketReader& in) {
        asked += "summon" + std::to_string(in.u8(4)) + " ";
    };
    screenServices().clearMail = [&] { asked += "clear "; };
    screenServices().updateGiftList = [&](const PacketReader& in) {
        asked += "gift" + std::to_string(in.i64(0)) + " ";
    };
    screenServices().finalizeMail = [&] { asked += "end "; };
    EXPECT_EQ(arrives(90, PacketWriter().i32(1)), "packet 90");
    EXPECT_EQ(arrives(158, PacketWriter().i32(1).u8(6)), "packet 158");
    EXPECT_EQ(arrives(97, {}), "");
    EXPECT_EQ(arrives(99, PacketWriter().i64(44)), "");
    EXPECT_EQ(arrives(101, {}), "");
    EXPECT_EQ(asked, "attendance summon6 clear gift44 end ");

    const ST_Point money{POINT_GAME_MONEY, 10, 0};
    const ST_Point theft{POINT_GAME_MONEY, -500, 0};
    EXPECT_EQ(arrives(356, PacketWriter().i32(1).u8(2).put(money).put(theft)), "packet 356");
    EXPECT_EQ(arrives(601, PacketWriter().i32(1).put(money)), "packet 601");
    // Packets 356 and 601 each add 10. The entry of -500 is skipped, because a reward may not take
    // money away.
    EXPECT_EQ(player().purse.gameMoney, 1000020);

    arrives(95, PacketWriter().i32(3).u8(2).i32(1000).i32(900));
    // A record numbered -1 is no event and must not overwrite the one just stored.
    arrives(95, PacketWriter().i32(-1).zeros(9));
    EXPECT_EQ(player().attendance.special.uniqueNumber, 3);
    EXPECT_EQ(player().attendance.special.startTime, 900);

    EXPECT_EQ(arrives(148, PacketWriter().i32(1).text("Mina", 32)), "packet 148");
    EXPECT_STREQ(player().profile.nickName, "Mina");
    EXPECT_EQ(arrives(154, PacketWriter().i32(1).raw(std::string(300, 'x').data(), 300)), "packet 154");
    // 300 letters are cut to 127, which leaves room for the closing zero that strlen depends on.
    EXPECT_EQ(std::strlen(player().profile.introduce), 127u);

    arrives(603, listOf<ST_GachaInfo>({{.category = 3}}));
    EXPECT_NE(hub->GetGachaInfoMgr()->GetGachaInfo(3, true), nullptr);
    // An empty packet clears the summon list before a new one is sent, so category 3 can't be
    // found any more.
    arrives(602, {});
    EXPECT_EQ(hub->GetGachaInfoMgr()->GetGachaInfo(3, true), nullptr);
}

// All of them would change something for a result of 1.
TEST_F(CoreReplies, ARefusalChangesNothing)
{
    // isShown says whether the screens still hear of a refused reply. Even where they do, the
    // belongings must stay as they were.
    constexpr struct {
        std::uint16_t id;
        bool isShown;
    } rows[] = {
        {5, false},
        {38, true},
        {46, false},
        {50, false},
        {52, false},
        {54, false},
        {58, true},
        {60, false},
        {68, true},
        {70, true},
        {72, true},
        {76, false},
        {80, false},
        {82, true},
        {84, true},
        {86, true},
        {88, true},
        {90, false},
        {106, false},
        {118, false},
        {148, true},
        {150, false},
        {152, false},
        {154, true},
        {158, true},
        {356, true},
        {361, false},
        {416, false},
        {418, false},
        {480, true},
        {482, true},
        {484, true},
        {547, true},
        {549, false},
        {551, true},
        {553, true},
        {555, false},
        {597, false},
        {601, false},
    };
    // Items, a sale and a won battle are prepared, so that a handler which overlooks the refusal
    // has something to change.
    player().grant(POINT_ITEM, 5, kSpoon);
    vectItemsToSell = {{kSpoon, 1}};
    isWin = true;
    const std::string before = belongings();
    for (const auto& row : rows) {
        SCOPED_TRACE(row.id);
        // Behind the result of 0 come a real hero, a 1 and a real item, followed by zeros. The
        // refusal therefore can't pass merely because the payload is too short or names nothing
        // that exists.
        EXPECT_EQ(arrives(row.id, PacketWriter().i32(0).i32(kHero).u8(1).i32(kSpoon).zeros(60)),
            row.isShown ? "packet " + std::to_string(row.id) : "");
        EXPECT_EQ(belongings(), before);
    }
}

TEST_F(CoreReplies, TheServerEndsTheDay)
{
    player().purchases.staminaChargeCount = 4;
    // One counter for each kind of period, so the replies below show which of them they reset.
    player().purchases.packageCounters = {{1, 1, 7}, {2, 2, 7}, {3, 3, 7}};
    const auto counts = [&] {
        std::string text;
        for (const PackageCounter& counter : player().purchases.packageCounters)
            text += std::to_string(counter.count) + " ";
        return text;
    };
    // Packet 33 ends period 1 and also the day's stamina charges; 34 ends period 2 and 32 ends
    // period 3. The counters are set to 0 but stay in the list.
    EXPECT_EQ(arrives(33, PacketWriter().i64(0).i32(50)), "packet 33");
    EXPECT_EQ(player().purchases.staminaChargeCount, 0);
    EXPECT_EQ(counts(), "0 7 7 ");
    EXPECT_EQ(arrives(34, {}), "");
    EXPECT_EQ(counts(), "0 0 7 ");
    EXPECT_EQ(arrives(32, {}), "");
    EXPECT_EQ(counts(), "0 0 0 ");
}

}
