/*
 * Plays guild wars from the lobby to the result against a server whose world the tests can reach
 * directly, and checks both what the screens show and what that world holds. GuildWarTest opens
 * the lobby, declares the war and moves its start and end, so that neither preparation nor a whole
 * war has to be sat through. The tests then press buttons by number, let time run with play and
 * read popups, texts and models; openLobby has to come before goToWar. Two plain tests at the end
 * check a war's phase and its reward by numbers alone.
 */
#include "game/system/guild/GuildWarMenuLayer.h"
#include "lib/CLocalTimer.h"
#include "sample/server/Guilds.h"
#include "sample/server/Wars.h"
#include "screens/GuildKit.h"


// A veteran with a guild of his own, and the whole war on the local server.
class GuildWarTest : public GuildKit {
protected:
    // The guild is founded first, since the tests declare wars in its name and find its number
    // through mine(). A failed ASSERT leaves only this helper and not the test that called it, so
    // of several failures the first one counts.
    void openLobby()
    {
        foundGuild();
        layouts().openScene(SCENE_GUILD_WAR_MENU, true, false);
        ASSERT_TRUE(comesTo(SCENE_GUILD_WAR_MENU));
        play(1);
    }
    // The button is looked for inside the cell of the one row, so the same number in another row
    // can't be hit by mistake. The touch goes to the middle of the button in world coordinates.
    void pressInPage(ui::Path table, int row, int button)
    {
        auto* view = ui::find<engine::TableView>(layer().getView(), table);
        ASSERT_TRUE(view && view->cell(row)) << "no row " << row;
        Node* found = findButton(view->cell(row), button);
        ASSERT_TRUE(found);
        touch(found->toWorld({found->width() / 2, found->height() / 2}));
    }
    // Castles count from 0, so castle 6 is button 3007008.
    void touchCastle(int castle)
    {
        Node* button = findButton(layer().getView(), 3007002 + castle);
        ASSERT_TRUE(button);
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    // Heroes are the buttons from 22007002 upward: a team of five presses 22007002 to 22007006,
    // then 22007011 confirms. A tenth hero would land on the confirming button itself.
    void chooseTeam(int heroes)
    {
        for (int hero = 0; hero < heroes; ++hero)
            press(22007002 + hero);
        look("field_team");
        press(22007011);
    }
    // Against the first guild, which is the strongest, and past the time of preparation.
    void goToWar()
    {
        ASSERT_TRUE(server::declareWar(local->world, mine().guild.uniqueNumber, 1));
        // Both times are set before the status is asked for, so the answer already tells of a war
        // in battle. A war counts as Battle from its very start, as the phase test below shows
        // with 1000.
        war().start = server::now();
        war().end = war().start + 1000;
        hub->ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
        play(2);
        press(5007004);
        play(1);
        ASSERT_EQ(popupName(), "GuildWarUseCharacterSettingPopup.xml");
        // This choice takes seven heroes and is confirmed by 22007010, not 22007011, so chooseTeam
        // doesn't fit here.
        for (int hero = 0; hero < 7; ++hero)
            press(22007002 + hero);
        look("war_heroes");
        press(22007010);
        ASSERT_TRUE(comesTo(SCENE_GUILD_WAR));
    }
    // Asks the server's model, not what the player's screen believes. The pointers are followed
    // unchecked, so a war must have been declared before.
    std::int64_t holder(int castle)
    {
        return local->world.guilds.GetGuildWarCommon(war().guilds)
            ->GetGuildWar_OccupationData(castle)
            ->occupier.uniqueNumber;
    }
    // Changes the heroes inside the server's world, so it has to run before the attack on the
    // castle begins.
    void weakenHolder(int castle)
    {
        CGuildWarCommon* model = local->world.guilds.GetGuildWarCommon(war().guilds);
        for (ST_CharacterWithBattleStatus& hero : model->GetGuildWar_Player(holder(castle))->characters) {
            hero.character.level = hero.character.star = 1;
            hero.status.life = 1;
        }
    }
    // The first war in the map, which is enough as each test declares just one. Without any war
    // there is nothing to refer to. It is a reference, so setting start or end moves the war
    // itself.
    server::War& war() { return local->world.wars.begin()->second; }
};

TEST_F(GuildWarTest, TheLobbyLeadsIntoAWar)
{
    openLobby();
    look("castles");
    press(3007002);
    look("castle_free");
    press(22007004);
    // Five have room in a castle. The sixth press only brings the message, and the five chosen
    // before stay and can still be confirmed.
    for (int hero = 0; hero < 6; ++hero)
        press(22007002 + hero);
    EXPECT_EQ(textAt({100000, 9000}), ui::words("ui.guild.war.castle.register.full"));
    look("choice");
    press(22007011);
    play(1);
    EXPECT_EQ(local->world.find(mine().profile.uniqueNumber)->castle, 0);
    look("defended");
    press(3007003);
    press(22007004);
    EXPECT_EQ(textAt({100000, 9000}),
        ui::words("ui.guild.war.castle.already.register", ui::localized("ui.guild.war.castle.0")));
    press(22007001);
    play(0.5);
    press(3007002);
    look("castle");
    press(22007001);
    play(0.5);
    press(2007011);
    look("rules");
    press(22007001);
    play(0.5);

    press(2007002);
    press(2007008);
    play(1);
    look("enemies");
    auto* guilds = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 10000, 500000});
    EXPECT_LT(guilds->source()->cellCount(guilds), 2 * server::kOldGuilds) << "two presses, one list";
    pressInPage({10000, 10000, 10000, 500000}, 0, 4007002);
    look("enemy");
    press(22007002);
    play(1);
    ASSERT_EQ(local->world.wars.size(), 1u);
    // Kept as a reference: the same guild is read again after the change of day below, when its
    // stamina has gone from 0 back to 1.
    const ST_GuildData& guild = local->world.guilds.FindGuild(mine().guild.uniqueNumber)->data();
    EXPECT_EQ(int{guild.warStamina}, 0);
    look("eve");
    press(5007002);
    look("helps");
    // Taken before the two presses, which together must cost 100 once. Both purses are held
    // against this one number, so they also have to agree with each other.
    const int crystals = mine().purse.crystals;
    press(22007002);
    press(22007002);
    play(1);
    EXPECT_TRUE(local->world.guilds.Has_GuildWar_BuffType(mine().profile.uniqueNumber, war().guilds, 1));
    EXPECT_EQ(mine().purse.crystals, crystals - 100);
    EXPECT_EQ(theirs().purse.crystals, crystals - 100);

    server::Save& save = *local->world.find(mine().profile.uniqueNumber);
    // Sets the saved day back by 86400 seconds, one day, so that catchUp finds a new day without
    // any waiting.
    save.day -= 86400;
    local->world.catchUp(save);
    EXPECT_EQ(int{guild.warStamina}, 1) << "tomorrow there is another war";
}

TEST_F(GuildWarTest, AWarIsFoughtAndWon)
{
    openLobby();
    goToWar();
    look("field");

    // A free castle needs no battle; who holds one can't attack another.
    touchCastle(6);
    press(22007012);
    chooseTeam(5);
    play(1);
    EXPECT_EQ(holder(6), mine().profile.uniqueNumber);
    look("field_taken");
    press(22007001);
    play(0.5);
    touchCastle(0);
    look("field_castle");
    press(22007007);
    EXPECT_EQ(textAt({100000, 9000}),
        ui::words("ui.guild.war.play.already.occupation", ui::localized("ui.guild.war.castle.6")));
    press(22007001);
    play(0.5);

    // The war was to last 1000 from its start. Moving its end just into the past closes it now,
    // and the seconds played after that let the result reach the screen.
    war().end = server::now() - 1;
    play(6);
    EXPECT_EQ(popupName(), "GuildWarHistoryDetailPopup.xml");
    look("war_result");
    press(22007001);
    look("war_won");
    press(22007002);
    ASSERT_TRUE(comesTo(SCENE_GUILD_WAR_MENU));
    press(2007005);
    play(1);
    look("history");
    const ST_GuildData& guild = local->world.guilds.FindGuild(mine().guild.uniqueNumber)->data();
    EXPECT_EQ(int{guild.warWins}, 1);
    EXPECT_EQ(int{guild.guildPoint}, 5000 + 1000);
}

// Whose defenders are nearly down, falls; his castle is ours, and so are the points.
TEST_F(GuildWarTest, ACastleIsWonByBattle)
{
    openLobby();
    goToWar();
    weakenHolder(0);
    touchCastle(0);
    press(22007007);
    look("weak_team");
    chooseTeam(5);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    // Plays second by second and stops at the result, or after 300 if the battle never gets there.
    // The ASSERT below tells the two cases apart.
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT);
    EXPECT_TRUE(playUntil([this] { return holder(0) == mine().profile.uniqueNumber; }));
    play(8);
    look("battle_won");
    layouts().CloseScene(false, 1);
    ASSERT_TRUE(comesTo(SCENE_GUILD_WAR));
    play(1);
    look("castle_won");
    press(22007001);
    play(0.5);
    look("field_won");
    EXPECT_TRUE(isShown({10000, 100000, 8002})) << "his team stands on the castle now";
}

TEST_F(GuildWarTest, FallenHeroesAreWokenInALostWar)
{
    openLobby();
    goToWar();
    touchCastle(0);
    press(22007007);
    // Four heroes are one short of a full team, so a question comes up first and the battle starts
    // only after it is confirmed.
    chooseTeam(4);
    EXPECT_EQ(popupName(), "GuildWar_PVP_Enter_Check_Popup.xml");
    press(22007002);
    ASSERT_TRUE(playUntil([this] { return hub->getIsInLuaBattle(); }));
    for (int second = 0; second < 300 && layouts().topSceneTag() != SCENE_RESULT; ++second)
        play(1);
    ASSERT_EQ(layouts().topSceneTag(), SCENE_RESULT) << "the strongest guild has the better heroes";
    play(8);
    look("battle_result");
    layouts().CloseScene(false, 1);
    ASSERT_TRUE(comesTo(SCENE_GUILD_WAR));
    play(1);
    press(22007001);
    play(0.5);
    look("field_after");

    press(2007003);
    press(22007002);
    press(22007003);
    look("revive");
    press(22007011);
    // Read only now, right before the press that pays, so the 40 are the price of the waking and
    // of nothing else.
    const int crystals = mine().purse.crystals;
    press(22007002);
    play(1);
    EXPECT_EQ(mine().purse.crystals, crystals - 40);
    EXPECT_EQ(theirs().purse.crystals, crystals - 40);
    press(22007001);
    play(0.5);

    war().end = server::now() - 1;
    play(8);
    look("war_lost_result");
    press(22007001);
    look("war_lost");
    EXPECT_EQ(local->world.guilds.FindGuild(mine().guild.uniqueNumber)->data().warLosses + 0, 1);
}

// Whoever was cut off finds the field as it has become, not as he left it.
TEST_F(GuildWarTest, WhatTheConnectionLostIsCaughtUpWith)
{
    openLobby();
    goToWar();
    // The holder as the player's own copy of the war has it. Compared with holder(), which asks
    // the server, it shows whether news has arrived.
    const auto shownHolder = [this](int castle) {
        return std::int64_t{mine()
                                .GetGuildMgr()
                                ->GetGuildWarCommon(war().guilds)
                                ->GetGuildWar_OccupationData(castle)
                                ->occupier.uniqueNumber};
    };
    local->game.hangUp();
    play(1);
    // Player 1 takes the free castle on the server while the line is down. The player's copy still
    // has it free, so he can send a team there and must learn from the answer that he came too
    // late.
    local->world.guilds.GetGuildWarCommon(war().guilds)->GuildWar_Attack_Start(6, 1, 0, server::now(), {});
    touchCastle(6);
    press(22007012);
    chooseTeam(5);
    EXPECT_TRUE(playUntil([&] { return shownHolder(6) == 1; })) << "he was faster";
    EXPECT_EQ(popupName(), "GuildWarCastleInfoPopup.xml");
    press(22007001);
    play(0.5);

    // Here the request does its work and only the answer is missing. After the wait has run out,
    // the castle has to turn up as his.
    local->game.faults.add({server::Fault::Silence, "317"});
    touchCastle(5);
    press(22007012);
    press(22007011); // the same team
    play(18);
    look("no_answer");
    press(22007003);
    EXPECT_TRUE(playUntil([&] { return shownHolder(5) == mine().profile.uniqueNumber; }));
    EXPECT_EQ(popupName(), "GuildWarCastleInfoPopup.xml");

    play(1); // the rest of what the lost answer may have changed is loaded

    // The end of the war is told to nobody here.
    local->game.hangUp();
    play(0.1);
    war().end = server::now() - 1;
    // The player's side knows the end as 1000 after the start. A device clock 1100 ahead is past
    // it, so his side has to notice the end by itself.
    CLocalTimer::setDeviceClock([] { return std::time(nullptr) + 1100; });
    EXPECT_TRUE(playUntil([this] { return popupName() == "GuildWarHistoryDetailPopup.xml"; }));
    // The clock is set for the whole program and would reach into later tests. The check above is
    // an EXPECT, which goes on after a failure, so this line is reached either way.
    CLocalTimer::setDeviceClock({});
    look("end_caught_up");
}

TEST_F(GuildWarTest, ADefenderLosesHisCastle)
{
    openLobby();
    press(3007002);
    press(22007004);
    for (int hero = 0; hero < 5; ++hero)
        press(22007002 + hero);
    press(22007011);
    play(1);
    const std::int64_t me = mine().profile.uniqueNumber;
    // Guild 1 comes first and is the attacker this time, which is why goToWar can't be used.
    ASSERT_TRUE(server::declareWar(local->world, 1, mine().guild.uniqueNumber));
    war().start = server::now();
    hub->ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
    play(2);
    press(5007004);
    play(1);
    press(22007010); // the castle's defenders have to come: they are chosen already
    ASSERT_TRUE(comesTo(SCENE_GUILD_WAR));
    look("field_defended");
    EXPECT_EQ(holder(0), me);

    // An attack of the strongest stranger that began a while ago.
    CGuildWarCommon* model = local->world.guilds.GetGuildWarCommon(war().guilds);
    // The start lies 20 back, so the battle is already due and one second of play is enough to
    // settle it.
    model->GuildWar_Attack_Start(0, 1, me, server::now() - 20, {});
    play(1);
    look("field_fallen");
    EXPECT_EQ(holder(0), 1);
    const ST_GuildWar_Player* own = mine().GetGuildMgr()->GetGuildWarCommon(war().guilds)->GetGuildWar_Player(me);
    EXPECT_EQ(int{own->characters[0].status.life}, 0);
}

TEST_F(GuildWarTest, AWarOutlivesTheServer)
{
    foundGuild();
    ASSERT_TRUE(server::declareWar(local->world, mine().guild.uniqueNumber, 1));
    war().start = server::now();
    play(0.5);
    // A second world, filled from nothing but the saved state of the first. war() still reads the
    // first one, which lends its guild numbers for the search.
    server::World again(server::Beginning::Veteran);
    ASSERT_TRUE(again.restore(local->world.state()));
    ASSERT_EQ(again.wars.size(), 1u);
    const CGuildWarCommon* model = again.guilds.GetGuildWarCommon(war().guilds);
    ASSERT_TRUE(model && model->GetGuildWar_Player(mine().profile.uniqueNumber));
    EXPECT_EQ(model->GetGuildWar_OccupationData(0)->occupier.uniqueNumber + 0, holder(0));
}

TEST_F(GuildWarTest, ARefusedDeckIsNotCalledDone)
{
    openLobby();
    press(3007002);
    // The leading 0 means refused. Both answers are handed in without a request, and neither may
    // replace the popup that is open.
    tell(295, PacketWriter().i32(0).u8(0).zeros(20));
    EXPECT_EQ(popupName(), "GuildWarDefenseDeckInfoPopup.xml");
    tell(298, PacketWriter().i32(0).i64(mine().profile.uniqueNumber));
    EXPECT_EQ(popupName(), "GuildWarDefenseDeckInfoPopup.xml");

    // The back key gives up a choice as the cross does.
    press(22007004);
    press(22007002);
    pressBack();
    play(0.5);
    press(22007004);
    // One hero was chosen before the back key; a count of 0 shows that he was let go.
    EXPECT_EQ(textAt({9000}), ui::words("ui.guild.war.castle.register.des") + "(0/5)");
}

TEST(GuildWarPhase, PreparationBattleAndAfter)
{
    GuildWarMenuLayer::ST_GuildWarStatusData_Custom status;
    status.start = 1000;
    status.end = 2000;
    // Preparation takes the 180 before the start: 1000 - 180 = 820 is its first moment and 819 is
    // still no war. The end itself, 2000, belongs to the battle.
    const std::pair<int, GuildWarMenuLayer::Phase> cases[] = {{819, GuildWarMenuLayer::NoWar},
        {820, GuildWarMenuLayer::Preparation}, {999, GuildWarMenuLayer::Preparation}, {1000, GuildWarMenuLayer::Battle},
        {2000, GuildWarMenuLayer::Battle}, {2001, GuildWarMenuLayer::NoWar}};
    for (const auto& [now, phase] : cases)
        EXPECT_EQ(status.GetGuildWarStatus(now), phase) << now;
}

TEST(GuildWarReward, TheBeatenGetThreeTenths)
{
    ST_GuildWar_History_Basic result;
    result.attacker = 1;
    result.defender = 2;
    result.attackerBonus = 20;
    ST_GuildWar_History_Detail member;
    member.guild = 1;
    member.score = 1234;
    // The winner's share is a tenth, 1234 to 123. The beaten get three tenths of that, 37.02 cut
    // to 37, and the bonus is 20 percent of the 37, 7.4 cut to 7.
    EXPECT_EQ(war::rewardOf(result, member).points, 37);
    EXPECT_EQ(war::rewardOf(result, member).bonus, 7);
    result.isAttackerAhead = 1;
    EXPECT_EQ(war::rewardOf(result, member).points, 123);
}
