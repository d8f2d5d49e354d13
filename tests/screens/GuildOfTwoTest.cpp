// The player's screens while another member of his guild plays too.
#include "sample/server/Wars.h"
#include "screens/GuildKit.h"
#include "server/ServerTest.h"

// Two members share one local server: the app under test plays the first through its screens, and
// a PlainClient plays Ann by sending packets. Every test calls join() first, which lets Ann found
// the guild and the player join it. What Ann asks for is then expected to show on the player's
// screens.
class GuildOfTwoScreens : public GuildKit {
protected:
    void join()
    {
        arrive();
        server::Save& save = local->world.create(99, "Ann");
        save.gameKey = 7;
        ann = save.player.profile.uniqueNumber;
        client = std::make_unique<PlainClient>(local->game.port(), *local);
        // hers() reads `ann`, so this packet can't be put together before her number is known.
        const PacketWriter founding =
            hers().i16(60).u8(GUILD_JOIN_OPEN).text("Night Owls", 32).put(EmblemIds{20001, 21003, 22004});
        ASSERT_EQ(client->ask(220, founding, 221).in().i32(0), 1);
        // Ann's save is asked for the guild's number, so her founding must have been answered by
        // now.
        hub->ZYRPlayer_PACKET_REQ_GUILD_JOIN(save.player.guild.uniqueNumber);
        ASSERT_TRUE(playUntil([this] { return mine().isGuildMember(); }));
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
        play(1);
        layouts().openScene(SCENE_GUILD_MAIN, false, false);
        ASSERT_TRUE(comesTo(SCENE_GUILD_MAIN));
    }
    // The head of each of Ann's requests: her number, then the key 7 that join() put into her
    // save.
    PacketWriter hers() const { return PacketWriter().i64(ann).i64(7); }
    std::int64_t self() { return mine().profile.uniqueNumber; }

    std::unique_ptr<PlainClient> client;
    std::int64_t ann = 0;
};

TEST_F(GuildOfTwoScreens, TellWhatTheMasterDecides)
{
    join();
    EXPECT_FALSE(isShown({10000, 10000, 2007013}));
    press(2007010);
    play(0.5);
    look("members_here");
    press(22007001);
    play(0.5);

    client->ask(250, hers().i64(self()).u8(GUILD_MASTER), 251);
    EXPECT_TRUE(playUntil([this] { return isShown({10000, 10000, 2007013}); })) << "the new master has his settings";
    look("master_now");
    hub->ZYRPlayer_PACKET_REQ_GUILD_POSITION_CHANGE(ann, GUILD_MASTER);
    ASSERT_TRUE(playUntil([this] { return mine().guild.position == GUILD_MEMBER; }));

    // Ann wakes the boss and enters the fight before the player opens the spot, so his own try
    // must be turned down with her name.
    client->ask(422, hers().u8(1), 423);
    client->ask(428, hers().u8(1), 429);
    layouts().openScene(SCENE_GUILD_RAID, true, false, "0");
    ASSERT_TRUE(comesTo(SCENE_GUILD_RAID));
    play(0.5);
    look("ann_fights");
    press(2007003);
    EXPECT_EQ(textAt({10000, 100000, 9000}), ui::words("ui.guild.raid.enter.member.err", "Ann"));
    layouts().CloseScene(false, 1);
    ASSERT_TRUE(comesTo(SCENE_GUILD_MAIN));

    client->ask(244, hers().i64(self()), 245);
    ASSERT_TRUE(playUntil([this] { return !mine().isGuildMember(); }));
    look("sent_away");
    press(2007010);
    play(0.5);
    EXPECT_NE(layouts().topSceneTag(), SCENE_GUILD_MAIN);
}

TEST_F(GuildOfTwoScreens, LeaveTheChoiceOfHeroesAlone)
{
    join();
    layouts().openScene(SCENE_GUILD_WAR_MENU, true, false);
    ASSERT_TRUE(comesTo(SCENE_GUILD_WAR_MENU));
    // Declared straight in the server's world while the war menu is open, so the screen has to
    // learn of it by itself.
    ASSERT_TRUE(server::declareWar(local->world, mine().guild.uniqueNumber, 1));
    play(1);
    press(5007003);
    for (int hero = 0; hero < 6; ++hero)
        press(22007002 + hero);
    // Ann's choice arrives while the player's six heroes are picked but not yet saved. It must not
    // disturb them: the press that follows still saves.
    client->ask(294, hers().u8(2).put(HeroIds{9, 2, 1, 4, 5}), 295);
    play(1);
    look("choice_stays");
    press(22007011);
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(textAt({100000, 9000}), ui::words("ui.guild.war.ok.msg.useCharacter.save"));
}
