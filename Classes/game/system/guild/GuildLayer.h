// For players without a guild: guilds to join or to ask, a search by name, and founding one's own. Who belongs to a
// guild goes on to its home.
#pragma once

#include "AbsScene.h"
#include "game/system/guild/AwaitedList.h"
#include "player/GuildRecords.h"

#include <string>

class GuildLayer : public AbsLayer {
public:
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void editBoxEditingDidEnd(engine::EditBox* box) override;

private:
    void goHome();
    void askToGoHome();
    const char* openList() const; // null: none
    Node* listRoot() const;
    void toast(const std::string& text); // on the open list

    // Guilds to choose from
    void openJoinList();
    void openSearch();
    void search();
    void askForGuilds(); // again, for the popup in front
    void choose(const AwaitedList<ST_GuildData>& among, Node* sender);
    void showGuilds(const AwaitedList<ST_GuildData>& guilds, int tableTag, int spinner);
    void openDetail(const ST_GuildData& guild, bool byRequest);
    void showMembers();
    bool canJoin(const ST_GuildData& guild);
    void onJoined(int result, bool byRequest);

    // A new guild
    void openCreation();
    void openEmblems();
    void chooseEmblem(int preset);
    void create();
    void onCreated(int result);

    AwaitedList<ST_GuildData> joinable_;
    AwaitedList<ST_GuildData> found_;
    AwaitedList<ST_GuildMember> members_; // of the guild looked at
    int preset_ = 0; // emblem of the new guild
    std::string name_; // as last typed, for a search or a new guild
};

using GuildScene = ScreenScene<GuildLayer, SCENE_GUILD>;
