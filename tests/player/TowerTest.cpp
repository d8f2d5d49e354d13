/*
 * Checks the trials tower: which floor may be attacked, how rewards are paid and what a new run
 * resets. The fixture puts one untouched enemy on each of the first three floors, and `defeat`
 * overwrites its status to clear a floor. Attack and reward rights follow from these statuses,
 * while the reward calls change the purse, the bag and the tower's counters together or not at
 * all.
 */
#include "SampleWorldPlayer.h"

namespace {

class Tower : public SampleWorldPlayer {
protected:
    Tower()
    {
        ST_TrialsTower_EnemyPlayerInfo enemy;
        enemy.characters[0].id = 5;
        // Without enemies a floor counts as cleared, as the last test shows, so they have to stand
        // here first.
        enemy.statuses[0].life = -1; // untouched
        for (int floor = 0; floor < 3; ++floor)
            player.SetTrialsTower_EnemyPlayerInfo(floor, enemy);
    }
    // The empty status has life 0, which is what counts as beaten; -1 does not.
    void defeat(int floor) { player.SetTrialsTower_EnemyCharacterStatus(floor, 5, {}); }
};

TEST_F(Tower, FloorsAreTakenInOrder)
{
    EXPECT_TRUE(player.Can_TrialsTower_Attack(1, 0, 0, 0));
    EXPECT_FALSE(player.Can_TrialsTower_Attack(1, 1, 0, 0));
    EXPECT_FALSE(player.Can_TrialsTower_RewardReceive(0));
    defeat(0);
    EXPECT_FALSE(player.Can_TrialsTower_Attack(1, 0, 0, 0));
    EXPECT_TRUE(player.Can_TrialsTower_Attack(1, 1, 0, 0));
    EXPECT_FALSE(player.Can_TrialsTower_Attack(4, 1, 0, 0));
    EXPECT_FALSE(player.Can_TrialsTower_Attack(1, 15, 0, 0));
    EXPECT_FALSE(player.Can_TrialsTower_Attack(1, 1, 8, 9)) << "a mercenary never hired";
    EXPECT_TRUE(player.Can_TrialsTower_RewardReceive(0));
}

TEST_F(Tower, ARewardIsWholeOrNotTaken)
{
    int money = 0;
    int medals = 0;
    ST_Point reward;
    // Fills the bag with different items up to its last stack, so that item 1201 finds no place.
    for (int id = 1; player.items().GetItemListCount() < ItemMgr::kMaxStacks; ++id)
        player.items().addItemData({10000 + id, 1});
    EXPECT_FALSE(player.TrialsTower_RewardReceive_Common(500, {POINT_ITEM, 2, 1201}, 3, money, reward, medals));
    // The money would have fitted, but it is held back together with the item.
    EXPECT_EQ(player.purse.gameMoney, 0);
    EXPECT_EQ(player.tower.receivedRewards, 0);

    player.items().init();
    EXPECT_TRUE(player.TrialsTower_RewardReceive_Common(500, {POINT_ITEM, 2, 1201}, 3, money, reward, medals));
    EXPECT_EQ(player.purse.gameMoney, 500);
    EXPECT_EQ(player.purse.towerMedals, 3);
    EXPECT_EQ(reward, (ST_Point{POINT_ITEM, 2, 1201}));
    EXPECT_EQ(player.tower.receivedRewards, 1);

    // One crystal more than the player's 10000, so the repeated reward is refused before any money
    // is paid.
    EXPECT_FALSE(player.TrialsTower_RewardRepeatReceive_Common(500, {}, money, reward, {POINT_CRYSTAL, 10001, 0}, 3));
    EXPECT_EQ(player.purse.gameMoney, 500);
    EXPECT_TRUE(player.TrialsTower_RewardRepeatReceive_Common(500, {}, money, reward, {POINT_CRYSTAL, 10, 0}, 3));
    EXPECT_EQ(player.purse.gameMoney, 1000);
    EXPECT_EQ(player.purse.crystals, 9990);
    // Taking a reward again for crystals does not count as a further floor's reward.
    EXPECT_EQ(player.tower.receivedRewards, 1);
}

TEST_F(Tower, ANewRunKeepsTheDaysCounts)
{
    const auto today = static_cast<std::int32_t>(monday(6));
    // 4:59 on the same Monday still belongs to the day before, 6:00 to the new one.
    const auto yesterday = static_cast<std::int32_t>(monday(4, 59));
    player.tower.dayCounters[2] = 9;
    player.tower.reinitMark = {1, now - 50};
    player.guild.usedMercenaries = {{8, 9, MERCENARY_TOWER, today}, {10, 9, MERCENARY_TOWER, yesterday}};
    player.SetTrialsTowerFixedInitCount(3, 2);
    player.SetTrialsTower_MyUsedCharacterStatus(4, {50, 0, 1});
    for (int run = 0; run < 4; ++run) {
        EXPECT_TRUE(player.Can_TrialsTower_Init());
        player.InitTrialsTowerInfo(true);
        if (run == 0) {
            ASSERT_EQ(player.guild.usedMercenaries.size(), 2U);
            // The mercenary hired today is kept as one of battle, so restarting the tower does not
            // wipe out that he was used.
            EXPECT_EQ(player.guild.usedMercenaries[0].kind, MERCENARY_BATTLE);
        }
    }
    EXPECT_FALSE(player.Can_TrialsTower_Init()) << "one and three for the VIP level";
    EXPECT_EQ(player.guild.usedMercenaries.size(), 1U);
    // The mark started at 1 and the four runs add one each.
    EXPECT_EQ(player.tower.reinitMark.count, 5);
    EXPECT_EQ(player.tower.dayCounters[2], 9);
    EXPECT_EQ(player.GetTrialsTowerFixedInitCount(3), 2);
    EXPECT_TRUE(player.tower.usedCharacters.empty());
    EXPECT_TRUE(player.IsTrialsTowerStepCleared(0)) << "no enemies yet";

    // With `false` the day's counts go too, unlike the restarts above.
    player.InitTrialsTowerInfo(false);
    EXPECT_EQ(player.tower.reinitCount, 0);
    EXPECT_EQ(player.tower.dayCounters[2], 0);
}

}
