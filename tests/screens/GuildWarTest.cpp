#include "game/system/guild/GuildWarMenuLayer.h"
#include "sample/server/Wars.h"
#include "screens/GuildKit.h"

#include <cstdlib>

// A veteran with a guild of his own, and the whole war on the local server.
class GuildWarTest : public GuildKit {
protected:
    void foundGuild()
    {
        arrive();
        hub->ZYRPlayer_PACKET_REQ_GUILD_CREATE(10, GUILD_JOIN_OPEN, "Night Owls", {20001, 21003, 22004});
        ASSERT_TRUE(playUntil([this] { return mine().isGuildMember(); }));
        hub->ZYRPlayer_PACKET_REQ_GUILD_DATA();
        play(1);
    }
    void openLobby()
    {
        foundGuild();
        layouts().openScene(SCENE_GUILD_WAR_MENU, true, false);
        ASSERT_TRUE(comesTo(SCENE_GUILD_WAR_MENU));
        play(1);
    }
    void look(const std::string& name)
    {
        if (const char* pictures = std::getenv("PICTURES")) {
            play(0.8);
            savePicture(std::string(pictures) + "/" + name + ".png");
        }
    }
    void pressInPage(ui::Path table, int row, int button)
    {
        auto* view = ui::find<engine::TableView>(layer().getView(), table);
        ASSERT_TRUE(view && view->cell(row)) << "no row " << row;
        Node* found = findButton(view->cell(row), button);
        ASSERT_TRUE(found);
        touch(found->toWorld({found->width() / 2, found->height() / 2}));
    }
    server::War& war() { return local->world.wars.begin()->second; }
};

TEST_F(GuildWarTest, AWarFromItsDeclarationToTheField)
{
    openLobby();
    look("castles");
    press(3007002);
    look("castle_free");
    press(22007004);
    for (int hero = 0; hero < 5; ++hero)
        press(22007002 + hero);
    look("choice");
    press(22007011);
    play(1);
    look("defended");
    press(3007002);
    look("castle");
    press(22007001);
    play(0.5);
    press(2007011);
    look("rules");
    press(22007001);
    play(0.5);
    press(2007002);
    play(1);
    look("enemies");
    pressInPage({10000, 10000, 10000, 500000}, 0, 4007002);
    look("enemy");
    press(22007002);
    play(1);
    look("eve");
    ASSERT_EQ(local->world.wars.size(), 1u);
    press(5007002);
    look("helps");
}
