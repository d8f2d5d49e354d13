#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "game/system/guild/GuildRaidLayer.h"
#include "screens/GuildKit.h"

#include <cstdlib>

class GuildRaidTest : public GuildKit {
protected:
    void openSpot()
    {
        arrive();
        hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
        ASSERT_TRUE(playUntil([this] { return mine().isGuildMember(); }));
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
        play(1);
        layouts().openScene(SCENE_GUILD_RAID, true, false, "0");
        ASSERT_TRUE(comesTo(SCENE_GUILD_RAID));
        play(0.5);
    }
    void look(const std::string& name)
    {
        if (const char* pictures = std::getenv("PICTURES")) {
            play(0.8);
            savePicture(std::string(pictures) + "/" + name + ".png");
        }
    }
    const ST_GuildRaidStatus* raid()
    {
        return local->world.guilds.Get_Guild_Raid_Status_BySpotID(mine().guild.uniqueNumber, 1);
    }
};

TEST_F(GuildRaidTest, ABossIsWokenFoughtAndRobbed)
{
    openSpot();
    look("raid_asleep");
    press(2007003);
    EXPECT_EQ(popupName(), "Guild_Raid_Spot_Open.xml");
    look("raid_question");
    press(22007002);
    play(1);
    ASSERT_TRUE(raid());
    look("raid_open");

    press(3007003);
    look("raid_help");
    press(22007004);
    press(22007002);
    play(1);
    look("raid_helped");
    press(2007006);
    look("raid_advice");
    press(22007001);
    play(0.5);

    press(2007005);
    look("raid_queue");
    pressRow(570000, 1, 22007003);
    press(22007002);
    play(1);
    look("raid_reserved");
    press(22007001);
    play(0.5);

    press(2007003);
    ASSERT_TRUE(comesTo(SCENE_MAP_ENTER_CHARACTER));
    layouts().CloseScene(false, 1);
    ASSERT_TRUE(comesTo(SCENE_GUILD_RAID));
    press(2007004);
    play(1);
    look("raid_ranking");
}
