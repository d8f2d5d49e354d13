/*
 * Gives tests a player inside the loaded sample tables and a clock they move by hand through
 * `now`. The tables are loaded before the player is filled, as the experience for level 50 is read
 * from them. The destructor takes back the clock and the tables, which are reached through statics
 * and would outlive the test.
 */
#pragma once

#include "Monday.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/TableFixture.h"
#include "lib/CLocalTimer.h"
#include "player/CEventMgr.h"
#include "player/Player.h"

// A player of level 50 in the sample world, on a Monday at noon, with a team of five and all VIP privileges.
class SampleWorldPlayer : public TableFixture {
protected:
    SampleWorldPlayer()
    {
        CLocalTimer::setDeviceClock([this] { return now; });
        useWorld();
        EXPECT_TRUE(CInfoMgr::GetInstance()->Req_Load(1)) << CInfoMgr::GetInstance()->failure();
        player.SetDataVersion(1);
        player.setEventMgr(&events);
        player.profile.uniqueNumber = 77;
        player.purse.level = 50;
        player.purse.exp = player.GetPlayerInfoMgr()->GetPlayerLevelInfo(50)->slAccrueExp;
        player.purse.stamina.stored = 1000;
        player.purse.crystals = 10000;
        player.purse.chargedCrystals = 180000;
        for (const int id : team)
            EXPECT_TRUE(player.grant(POINT_HERO, 1, id));
    }
    ~SampleWorldPlayer() override
    {
        // The clock's lambda holds `this`, so it must not outlast the fixture.
        CLocalTimer::setDeviceClock(nullptr);
        CInfoMgr::GetInstance()->ClearAll();
    }

    void activate(int event, int param, int param2 = 0)
    {
        // The window is fixed here: moving `now` by more than a minute leaves it.
        events.AddEvent(event, now - 60, now + 60, 0, param, param2);
    }

    int held(int item) const { return player.GetItemCount(item); }

    std::time_t now = monday(12);
    const HeroIds team{4, 5, 9, 6, 27};
    CEventMgr events;
    Player player;
};
