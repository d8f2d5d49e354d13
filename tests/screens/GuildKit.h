// The guild's screens before the local server: what a player presses is answered for real.
#pragma once

#include "player/CGuildMgr.h"
#include "screens/LiveKit.h"

class GuildKit : public LiveKit {
protected:
    class Doorway : public AbsLayer { }; // what is left when a guild's screen closes

    void arrive(server::Beginning beginning = server::Beginning::Veteran)
    {
        signIn(beginning);
        open<Doorway, SCENE_START>();
    }
    void foundGuild(int joinOption = GUILD_JOIN_OPEN)
    {
        arrive();
        hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, joinOption, "Night Owls", {20001, 21003, 22004});
        ASSERT_TRUE(playUntil([this] { return mine().isGuildMember(); }));
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA(); // with the next visit others come, or ask
        play(0.5);
    }
    bool comesTo(int scene)
    {
        const bool came =
            playUntil([scene] { return layouts().topSceneTag() == scene && !layouts().getIsAsyncLoad(); });
        settle();
        return came;
    }
    void pressRow(int table, int row, int button) { pressInRow({table}, row, button); }
};
