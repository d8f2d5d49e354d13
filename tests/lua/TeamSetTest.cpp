/*
 * Checks that CTeamSetMgr keeps a saved team for each kind of battle, that kinds 9 and 10 share
 * one, and that some kinds keep none.
 */
#include "game/system/adventure/CTeamSetMgr.h"
#include "net/HubFixture.h"

using SavedTeams = HubTest;

TEST_F(SavedTeams, AreKeptForEachKindOfBattle)
{
    constexpr int gather = 9;
    constexpr int gatherChange = 10;
    constexpr int guildWar = 22;
    // The low half has its highest bit set, so it would turn negative as a signed 32-bit number;
    // the owner must be recognised all the same.
    constexpr std::int64_t owner = (std::int64_t{5} << 32) + 0x80000001;
    CTeamSetMgr::save(gather, {3, 1, 0, 0, 7}, 7, owner);
    const SavedTeam team = CTeamSetMgr::load(gatherChange);
    EXPECT_EQ(team.heroes, (HeroIds{3, 1, 0, 0, 7})) << "both edit the same team";
    EXPECT_EQ(team.mercenary, 7);
    EXPECT_TRUE(team.isOwner(owner)) << "only the low half is stored";
    EXPECT_FALSE(team.isOwner(owner + 1));
    EXPECT_EQ(CTeamSetMgr::load(11).heroes, HeroIds{});
    // Saving for these kinds is ignored, and loading gives an empty team.
    for (const int kind : {guildWar, 23, -1}) {
        CTeamSetMgr::save(kind, {1, 2, 3, 4, 5});
        EXPECT_EQ(CTeamSetMgr::load(kind).heroes, HeroIds{}) << kind;
    }
}
