/*
 * Runs daily quests, missions, the level pass, gifts, the hero collection and invitation rewards
 * against small tables written as XML. The helpers build the rows, and enter hands them to the
 * world before the player is used. Tests then move the clock or change the player's state, claim a
 * reward and compare the purse or bag. A claim must pay completely and only once, or else change
 * nothing and stay available.
 */
#include "GrowthWorld.h"
#include "data/MapInfoMgr.h"

class Quests : public GrowthWorld {
protected:
    // Builds one quest row with level limit 1. Leaving out the second reward writes it with the
    // default point.
    static std::string quest(int type, int count, ST_Point reward, ST_Point reward1 = {})
    {
        return "<q cstrDailyQuestTitle='t' cstrDailyQuestDescription='d' ssLimitLevel='1' ucDailyQuestType='"
            + std::to_string(type) + "' ucDailyQuestClearCount='" + std::to_string(count) + "'"
            + point("DailyQuest", "ss", 0, reward) + point("DailyQuest", "ss", 1, reward1) + "/>";
    }

    // Rows of the same type form a chain in the order they are written, and completing one moves
    // on to the next. What condition and param mean depends on the type.
    static std::string mission(int type, int condition, int param, ST_Point reward, ST_Point reward1 = {})
    {
        return "<m cstrMissionTitle='t' cstrMissionDescription='d' ucMissionType='" + std::to_string(type)
            + "' slMissionClearCondition='" + std::to_string(condition) + "' ucMissionClearParam='"
            + std::to_string(param) + "'" + point("Mission", "si", 0, reward) + point("Mission", "si", 1, reward1)
            + "/>";
    }

    // The reported rewards are dropped, so tests judge a claim by its result and by the purse or
    // bag.
    bool receive(int type)
    {
        int vipLevel = 0;
        ST_Point reward0;
        ST_Point reward1;
        return player.DailyQuest_RewardReceive(type, vipLevel, reward0, reward1);
    }

    bool complete(int type)
    {
        ST_Point reward0;
        ST_Point reward1;
        return player.Mission_RewardReceive(type, reward0, reward1);
    }

    static constexpr ST_Point kStamina{POINT_STAMINA, 5, 0};
    static constexpr ST_Point kCrystals{POINT_CRYSTAL, 5, 0};

private:
    // Joins prefix, table name and index into attribute names. For crystals as the first quest
    // reward it writes ucDailyQuestReward_PointType0 with 3, ssDailyQuestReward_PointValue0 with 5
    // and slDailyQuestReward_PointParam0 with 0. Missions differ in the prefix of the value, si
    // instead of ss.
    static std::string point(const std::string& table, const std::string& valueType, int index, ST_Point p)
    {
        const std::string end = std::to_string(index) + "='";
        return " uc" + table + "Reward_PointType" + end + std::to_string(p.type) + "' " + valueType + table
            + "Reward_PointValue" + end + std::to_string(p.value) + "' sl" + table + "Reward_PointParam" + end
            + std::to_string(p.param) + "'";
    }
};

TEST_F(Quests, MealsAreServedAMinuteEarly)
{
    enter({{"dailyquest.xml",
        "<Root>" + quest(14, 1, kStamina) + quest(15, 1, kStamina) + quest(16, 1, kStamina) + quest(20, 1, kStamina)
            + "</Root>"}});
    // The cases sit on both sides of the limits. Quest 14 opens at 11:59 and is closed again at
    // 14:00 sharp, so the closing minute is excluded. Hour 24 is midnight, when quest 16 has
    // ended.
    const struct {
        int type, hour, minute;
        bool open;
    } cases[] = {{14, 11, 58, false}, {14, 11, 59, true}, {14, 13, 59, true}, {14, 14, 0, false}, {15, 17, 59, true},
        {15, 20, 0, false}, {16, 20, 58, false}, {16, 20, 59, true}, {16, 23, 59, true}, {16, 24, 0, false},
        {20, 7, 59, true}, {20, 9, 59, true}, {20, 10, 0, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.type << " at " << c.hour << ':' << c.minute);
        now = monday(c.hour, c.minute);
        // Forgets the claims of earlier cases, so that only the time decides.
        player.dailyQuests().Init();
        EXPECT_EQ(receive(c.type), c.open);
        EXPECT_FALSE(receive(c.type)) << "once a day";
    }
}

TEST_F(Quests, ADayOfDeedsEndsAtFive)
{
    enter({{"dailyquest.xml", "<Root>" + quest(1, 3, kCrystals) + quest(17, 1, kCrystals) + "</Root>"}});
    CDailyQuestMgr& quests = player.dailyQuests();
    // This is 4:59 on Tuesday, the last minute of the quest day that began on Monday.
    now = monday(24 + 4, 59);
    EXPECT_FALSE(receive(1));
    EXPECT_TRUE(quests.IncreaseDailyQuestClearCount(1, 2, now));
    EXPECT_FALSE(receive(1));
    // Two and five would make seven, but the count stops at the three the quest asks for. Once
    // full, it refuses any further increase.
    EXPECT_TRUE(quests.IncreaseDailyQuestClearCount(1, 5, now));
    EXPECT_EQ(quests.GetDailyQuestClearCount(1), 3);
    EXPECT_FALSE(quests.IncreaseDailyQuestClearCount(1, 1, now));
    EXPECT_FALSE(quests.IncreaseDailyQuestClearCount(2, 1, now)) << "no such quest";
    EXPECT_TRUE(receive(1));
    EXPECT_FALSE(receive(1));
    EXPECT_EQ(player.purse.crystals, 1005);

    EXPECT_FALSE(receive(17));
    // Quest 17 needs no counted deeds, only a running daily crystal purchase.
    player.purchases.dailyCrystal.end = now + 3600;
    EXPECT_TRUE(receive(17));
    // A minute later it is five o'clock. Quest 17 can be claimed again, and quest 1 accepts counts
    // again but has to be earned anew.
    now += 60;
    EXPECT_TRUE(receive(17)) << "a new day";
    EXPECT_TRUE(quests.CanIncreaseDailyQuestClearCount(1, now));
    EXPECT_FALSE(receive(1));
}

TEST_F(Quests, EachVipLevelPaysOnceADay)
{
    // The table gives the items with a value of 0, so the amounts in the bag come from the VIP
    // level and not from this row.
    enter({{"dailyquest.xml", "<Root>" + quest(18, 1, {POINT_ITEM, 0, kOre}, {POINT_ITEM, 0, kStrap}) + "</Root>"}});
    EXPECT_FALSE(receive(18)) << "not a VIP";
    player.purse.chargedCrystals = 100;
    EXPECT_TRUE(receive(18));
    EXPECT_FALSE(receive(18));
    EXPECT_EQ(bag(), (std::map<int, int>{{kOre, 5}}));
    // A higher level pays again on the same day: ten more ore and two straps on top of the first
    // five ore.
    player.purse.chargedCrystals = 300;
    EXPECT_TRUE(receive(18));
    EXPECT_EQ(bag(), (std::map<int, int>{{kOre, 15}, {kStrap, 2}}));
    now += 86400;
    EXPECT_TRUE(receive(18));
}

TEST_F(Quests, ExperienceIsCutAtTheTopAndThenBecomesMedals)
{
    enter({{"dailyquest.xml", "<Root>" + quest(14, 1, {POINT_PLAYER_EXP, 60, 0}) + "</Root>"}});
    const struct {
        int exp, newExp, medals;
    } cases[] = {{100, 160, 0}, {870, 900, 0}, {900, 900, 60}};
    // The top is 900. From 870 a gain of 60 is cut to 30 and the rest is lost without medals. Only
    // a player already at 900 gets the whole 60 as medals.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.exp);
        player.purse.exp = c.exp;
        player.purse.towerMedals = 0;
        player.dailyQuests().Init();
        EXPECT_TRUE(receive(14));
        EXPECT_EQ(player.purse.exp, c.newExp);
        EXPECT_EQ(player.purse.towerMedals, c.medals);
    }
}

TEST_F(Quests, AFullPurseKeepsTheRewardWaiting)
{
    enter({{"dailyquest.xml", "<Root>" + quest(14, 1, {POINT_GAME_MONEY, 9, 0}, kCrystals) + "</Root>"}});
    // Five more crystals would pass the cap of 99999999 by one. The money in the first reward must
    // then not be paid either, and the quest remains open for the second try.
    player.purse.crystals = 99999995;
    EXPECT_FALSE(receive(14));
    EXPECT_EQ(player.purse.gameMoney, 1000000);
    player.purse.crystals = 0;
    EXPECT_TRUE(receive(14));
}

TEST_F(Quests, ARewardWithoutATypeIsNone)
{
    // The second reward has a value of 9 but no type. It must be ignored rather than make the
    // claim fail.
    enter({{"dailyquest.xml", "<Root>" + quest(14, 1, kCrystals, {POINT_NONE, 9, 0}) + "</Root>"}});
    EXPECT_TRUE(receive(14));
    EXPECT_EQ(player.purse.crystals, 1005);
}

TEST_F(Quests, MapsCountByTheirKind)
{
    enter();
    const struct {
        int type;
        std::vector<int> quests;
    } cases[] = {
        {0, {1}}, {1, {1, 2}}, {2, {9}}, {3, {9}}, {4, {10}}, {6, {10}}, {8, {19}}, {9, {}}, {10, {1}}, {11, {1}}};
    std::vector<int> ids;
    player.GetMapInfoMgr()->InsertMapUniqueNumberList(ids);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        // Takes any map of the wanted type, as the quests depend on the type alone. The assertion
        // below guards the use of the iterator.
        const auto id = std::find_if(ids.begin(), ids.end(),
            [&](int map) { return player.GetMapInfoMgr()->findMapInfo(map)->getType() == c.type; });
        ASSERT_NE(id, ids.end());
        // Counts from the previous type would otherwise show up in this one's list.
        player.dailyQuests().Init();
        for (int clear = 0; clear < 20; ++clear)
            EXPECT_TRUE(player.DailyQuest_UpdateStatus_MapClear(*id, 1)) << "a full quest is no refusal";
        std::vector<int> counted;
        for (int quest = 1; quest <= 21; ++quest)
            if (player.dailyQuests().GetDailyQuestClearCount(quest) > 0)
                counted.push_back(quest);
        EXPECT_EQ(counted, c.quests);
    }
    EXPECT_FALSE(player.DailyQuest_UpdateStatus_MapClear(-5, 1));
}

TEST_F(Quests, MissionsAskForWhatTheirTypeSays)
{
    enter({{"mission.xml",
        "<root>" + mission(1, 2, 0, kCrystals) + mission(2, 1, 4, kCrystals) + mission(3, 11, 0, kCrystals)
            + mission(5, 77, 0, kCrystals) + mission(7, 1, 4, kCrystals) + mission(11, 2, 0, kCrystals, kStamina)
            + mission(11, 3, 0, kCrystals) + "</root>"}});
    // Type 17 isn't in the table and must be refused like the unfinished ones.
    for (const int type : {1, 2, 3, 5, 7, 11, 17})
        EXPECT_FALSE(complete(type)) << type;

    own(kHero, 4, 4);
    own(6);
    player.purse.level = 11;
    player.mapProgress().pushMapClearInfo({77, 3, 0, 0});
    // The first type 11 mission asks for two. One count isn't enough, the second fills it, and a
    // third is refused until the reward has been taken.
    player.missions().IncreaseMissionClearCount(11);
    EXPECT_FALSE(complete(11));
    EXPECT_TRUE(player.missions().IncreaseMissionClearCount(11));
    EXPECT_FALSE(player.missions().IncreaseMissionClearCount(11)) << "it waits to be received";
    for (const int type : {1, 2, 3, 5, 7, 11}) {
        EXPECT_TRUE(complete(type)) << type;
        // A repeated claim fails because the chain has ended or, for type 11, because the next
        // mission starts with nothing counted.
        EXPECT_FALSE(complete(type)) << type;
    }
    // Six claims of five crystals on top of the starting 1000. Type 11 has moved to its second
    // mission, index 1, with its count back at 0.
    EXPECT_EQ(player.purse.crystals, 1030);
    EXPECT_EQ(player.missions().GetCurrentMissionIndex(11), 1);
    EXPECT_EQ(player.missions().GetMissionClearCount(11), 0);
}

TEST_F(Quests, AHeroMapIsRepeatedOnceTheChainHasPassedIt)
{
    std::vector<int> ids;
    player.GetMapInfoMgr()->InsertMapUniqueNumberList(ids);
    std::erase_if(
        ids, [&](int id) { return player.GetMapInfoMgr()->findMapInfo(id)->getType() != CMapInfo::TYPE_HERO; });
    // Sorting makes the choice of the two maps independent of the list's order.
    std::sort(ids.begin(), ids.end());
    ASSERT_GT(ids.size(), 1u);
    enter({{"mission.xml",
        "<root>" + mission(6, ids[0], 0, kCrystals) + mission(6, ids[1], 0, kCrystals)
            + mission(12, ids[0], 3, kCrystals) + "</root>"}});
    // Mission 12 wants three repeats of the first map, but the type 6 chain still stands on that
    // map, so this clear isn't a repeat yet.
    player.Mission_UpdateStatus_HeroMap_RetryClear(ids[0], 1);
    EXPECT_EQ(player.missions().GetMissionClearCount(12), 0);
    player.missions().Set_Mission_CompleteStatus(6);
    // The chain has passed the first map, but this clears the second, which mission 12 doesn't ask
    // for.
    player.Mission_UpdateStatus_HeroMap_RetryClear(ids[1], 1);
    EXPECT_EQ(player.missions().GetMissionClearCount(12), 0);
    // Two repeats count now, one short of three.
    player.Mission_UpdateStatus_HeroMap_RetryClear(ids[0], 2);
    EXPECT_FALSE(complete(12));
    // A finished chain has no current map left and must still count as having passed the first
    // one. The third repeat then completes the mission.
    player.missions().Set_Mission_CompleteStatus(6); // the last of its chain
    player.Mission_UpdateStatus_HeroMap_RetryClear(ids[0], 1);
    EXPECT_TRUE(complete(12));
}

TEST_F(Quests, TheLevelPassPaysInOrder)
{
    enter({{"mission_levelup.xml",
        "<root><r ssReceiveLevel='5' ucPointType='3' siPointValue='10'/>"
        "<r ssReceiveLevel='11' ucPointType='3' siPointValue='20'/></root>"}});
    ST_Point reward;
    EXPECT_FALSE(player.CanReceiveLevelUpMissionReward(reward)) << "not bought";
    player.purchases.levelUpMission = 1;
    // One call pays one step. The player's level reaches the step at 5 but not the one at 11, so
    // the next call fails until the level is raised.
    EXPECT_TRUE(player.ReceiveLevelUpMissionReward(reward));
    EXPECT_EQ(reward, (ST_Point{POINT_CRYSTAL, 10, 0}));
    EXPECT_FALSE(player.ReceiveLevelUpMissionReward(reward));
    player.purse.level = 11;
    EXPECT_TRUE(player.ReceiveLevelUpMissionReward(reward));
    EXPECT_FALSE(player.ReceiveLevelUpMissionReward(reward));
    // Ten and twenty on top of 1000, each paid once.
    EXPECT_EQ(player.purse.crystals, 1030);
}

TEST_F(Quests, GiftsAreTakenOnceAndInTime)
{
    ST_MailBoxGift gift;
    gift.id = 1;
    gift.kind = 4;
    gift.pointCount = 250;
    gift.points[0] = kCrystals;
    gift.points[2] = {POINT_ITEM, 3, kOre};
    EXPECT_TRUE(player.mailBox().AddGift(gift));
    // An id already in the box is refused.
    EXPECT_FALSE(player.mailBox().AddGift(gift));
    gift.id = 2;
    // One second past its expiry is enough to make the gift unavailable, which is reported as 2. A
    // gift already taken gives 0.
    gift.expiryTime = static_cast<std::int32_t>(now - 1);
    player.mailBox().AddGift(gift);

    std::array<ST_Point, 5> received;
    int count = 0;
    int kind = 0;
    EXPECT_EQ(player.MailBox_GiftReceive(2, received, count, kind), 2);
    EXPECT_EQ(player.MailBox_GiftReceive(1, received, count, kind), 1);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(kind, 4);
    // The empty slot between the two rewards is skipped, so the third slot of the gift arrives as
    // the second one received.
    EXPECT_EQ(received[1], (ST_Point{POINT_ITEM, 3, kOre}));
    EXPECT_EQ(player.MailBox_GiftReceive(1, received, count, kind), 0);
    EXPECT_EQ(player.purse.crystals, 1005);
}

TEST_F(Quests, TheCollectionCountsHeroesAtTheirStar)
{
    // Builds a collection row with six hero slots. Only the first two are filled, with heroes 5
    // and 6 at the given stars; the other slots get 0 for both hero and star.
    const auto level = [](int number, int star5, int star6) {
        std::string row = "<r type='3' quest_level='" + std::to_string(number) + "'";
        for (int slot = 1; slot <= 6; ++slot) {
            const int star = slot == 1 ? star5 : slot == 2 ? star6 : 0;
            row += " char0" + std::to_string(slot) + "_id='"
                + (star == 0        ? "0"
                        : slot == 1 ? "5"
                                    : "6")
                + "' need0" + std::to_string(slot) + "_star='" + std::to_string(star) + "'";
        }
        for (const char* reward : {"1", "2", "3"})
            row += " reward0" + std::string(reward) + "_type='3' reward0" + reward + "_amount='7' reward0" + reward
                + "_id='0'";
        return row + "/>";
    };
    enter({{"historyRecord.xml", "<root>" + level(1, 3, 2) + level(2, 4, 4) + "</root>"}});
    player.HistoricalArchive_SetInitLevel();
    CHistoricalArchiveMgr& archive = player.historicalArchive();
    int current = 0;
    EXPECT_TRUE(archive.GetCompleteHistoricalArchiveLevel(3, current));
    EXPECT_EQ(current, 1);
    own(kHero, 3);
    // One of the two required heroes has reached its star, which makes 50 percent. The empty slots
    // don't count.
    EXPECT_EQ(archive.GetPercentHistoricalArchive(3), 50);
    EXPECT_FALSE(archive.IsHistoricalArchiveComplete());
    own(6, 2);
    EXPECT_EQ(archive.GetPercentHistoricalArchive(3), 100);
    EXPECT_TRUE(archive.IsHistoricalArchiveComplete());
    // Level 1 is marked as received, so nothing is left waiting even though its heroes are
    // complete.
    archive.SetHistoricalArchiveComplete(3, 1, true);
    EXPECT_FALSE(archive.IsHistoricalArchiveComplete());

    archive.SetHistoricalArchiveComplete(3, 2, false);
    EXPECT_TRUE(archive.Set_HistoricalArchive_CompleteStatus(3));
    EXPECT_FALSE(archive.Set_HistoricalArchive_CompleteStatus(3)) << "the last level";
    // The second level asks for four stars from both heroes. They have three and two, so neither
    // counts.
    EXPECT_EQ(archive.GetPercentHistoricalArchive(3), 0);
    EXPECT_EQ(archive.GetTotalPercentHistoricalArchive(), 50);
    EXPECT_TRUE(archive.IsCompleteHistoricalArchiveLevel(3, 3));
    EXPECT_FALSE(archive.IsCompleteHistoricalArchiveLevel(3, 2));

    std::array<ST_Point, 3> rewards;
    EXPECT_TRUE(player.HistoricalArchive_RewardReceive(3, 2, rewards));
    EXPECT_EQ(rewards[2], (ST_Point{POINT_CRYSTAL, 7, 0}));
    // The table has no third level to pay.
    EXPECT_FALSE(player.HistoricalArchive_RewardReceive(3, 3, rewards));
}

TEST_F(Quests, InvitationsPayUpToTheDaysLimit)
{
    player.attendance.connectRequestRewards = 3;
    player.purse.gameMoney = 0;
    // Three of the day's five rewards are already used, so nine invitations pay for two, at 2000
    // each. The next one finds the limit reached.
    EXPECT_TRUE(player.ReceiveTodayConnectRequestReward(9));
    EXPECT_EQ(player.purse.gameMoney, 2 * 2000) << "five a day";
    EXPECT_FALSE(player.ReceiveTodayConnectRequestReward(1));
}
