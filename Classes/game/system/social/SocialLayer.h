// Friends: the own ones, who wants to become one, looking for others, and inviting people to the game. The server keeps
// all of it: after each change the list that is shown is asked for again.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "lib/PacketReader.h"

#include <array>
#include <functional>
#include <optional>
#include <vector>

// One listed player.
struct ST_SocialUI_Player {
    enum Reward : std::uint8_t { NONE, RECEIVABLE, RECEIVED };

    ST_PlayerBasic player;
    bool isOnline = false;
    std::int32_t lastLogin = 0;
    bool isAsked = false; // to become a friend
    bool isFriend = false;
    std::uint8_t reward = NONE; // for his greeting
    std::int32_t lastGreeting = 0; // that he was sent

    bool isRested() const; // the last greeting is long ago
    bool canBeGreeted() const { return reward == NONE && isRested(); }
    bool canBeAsked() const; // whether he wants to be a friend
};

#pragma pack(push, 1)

// Another player's profile.
struct ST_PlayerSpecific {
    ST_PlayerBasic player;
    std::int32_t lastMap = 0;
    std::int32_t lastHeroMap = 0;
    std::int32_t teamBattleRecord = 0;
    std::int32_t secondRank = 0;
    std::uint8_t isOnline = 0;
    std::int32_t lastLogin = 0;
    std::uint8_t isRelated = 0;
    std::uint8_t unread69[2] = {};
    std::uint8_t guildPosition = 0; // 0: no guild
    char guildName[32] = {};
    char introduction[128] = {};
    ST_Character team[kDeckSize];

    void endTexts()
    {
        player.endTexts();
        terminate(guildName);
        terminate(introduction);
    }
};

#pragma pack(pop)

static_assert(sizeof(ST_PlayerSpecific) == 782);

class SocialLayer : public AbsLayer, public TeamCaller {
public:
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    std::optional<TeamOpponent> teamOpponent() override { return opponent_; }

private:
    enum Tab { FRIENDS, APPLICANTS, SEARCH, INVITATIONS, NO_TAB };

    Node* page(int tab) const;
    Node* bar() const;
    void toast(const std::string& text);
    void openTab(Tab tab);
    void askForList(Tab tab);
    void askAgain(); // after a change
    void _refreshUI();
    void refreshPage();
    void fillPerson(Node& row, const ST_SocialUI_Player& person);
    void fillInvitation(Node& row, const ST_AppLinkReward& reward);

    void pressRow(int button);
    void pressForAll(int button);
    bool pressInvitations(int button);
    void requestAll();
    void receiveReward();
    void receiveAllRewards();
    void askToGreet();
    void askToGreetAll();
    void confirmGreeting(const char* popup, std::function<void()> greet);

    // Replies
    void onRequested(int result);
    void onApplicantsAnswered(const std::string& deed, int result);
    void onRemoved(int result);
    void onRewarded(int result, int count);
    void onGreeted(int result);
    void afterGreeting();
    void showReward(const char* text, const ST_Point& reward);
    void onCounts(int friends);
    void onInvitationRewarded(int result, const ST_Point& reward);
    void onLetterSent(bool isSent);

    // SocialProfile.cpp
    static constexpr const char* kProfile = "SoicalUserInfoPopup.xml";
    void showProfile(ST_PlayerSpecific profile);
    static void fillProfile(Node* root, const ST_PlayerSpecific& profile);
    void updateSocialUserInfoPopup_PVPPracticeInfo();
    void askToRemove();

    Tab tab_ = FRIENDS;
    Tab previousTab_ = NO_TAB;
    int touchedRow_ = -1; // -1: a button for all
    ST_SocialUI_Player selected_; // the player in that row
    bool isForAll_ = false; // what the applicants were told last
    std::string searchText_;
    int friendCount_ = 0;
    int invitationCount_ = 0;
    bool isListOutdated_ = false;
    std::array<std::vector<ST_SocialUI_Player>, 3> people_; // by tab
    std::vector<ST_AppLinkReward> invitations_;
    ST_PlayerBasic shown_; // whose profile was opened last
    std::optional<TeamOpponent> opponent_;
};

using SocialScene = ScreenScene<SocialLayer, SCENE_SOCIAL>;
