// The guild's home: its members, camp, church, houses, raid map, log and settings. Each popup stands in a file of its
// own: GuildMainLayerMembers.cpp, ...Camp, ...Church, ...Houses, ...Raid, ...Log, ...Settings, ...Emblem.
#pragma once

#include "AbsScene.h"
#include "game/system/guild/AwaitedList.h"
#include "lib/PacketReader.h"
#include "player/GuildRecords.h"

#include <ctime>
#include <functional>

#include <string>

struct ST_GuildEmblemInfo;
struct ST_GuildRaidSpotInfo;

struct ST_GuildLog {
    static constexpr std::size_t kTextSize = 2048;

    std::uint8_t type = 0;
    std::int32_t time = 0;
    std::string json; // fixed field of kTextSize on the wire
};

// "13:05  Somebody joined." Names stand in brackets where the text table has them. Without its data an entry is only
// its time; empty when it tells of something that the tables don't know.
std::string getGuildLogString(std::uint8_t type, std::time_t time, const std::string& json);

class GuildMainLayer : public AbsLayer {
public:
    GuildMainLayer();
    void initData(const char* param) override; // "go_raid": straight to the raid map
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void editBoxEditingDidEnd(engine::EditBox* box) override;

protected:
    ~GuildMainLayer() override;

private:
    struct Member {
        ST_GuildMember data;
        bool isOnline = false;
    };
    struct Lent { // a hero whom a member lends to the guild
        ST_GuildMercenaryDataWithPlayerData data;
        int battlePower = 0;
    };
    using Button = std::function<void(Node* sender)>;

    // GuildMainLayer.cpp
    Node* panel() const;
    void reloadData();
    void updateGuildMainDataUI();
    void stopGreeting();
    void openChat();
    bool closeUnlessMember(); // true: closed
    void onButton(int tag, Button press); // of the top popup; members only
    void confirm(const char* name, const std::string& text, std::function<void()> yes);
    Node* rootOf(const char* popup) const; // null while it is closed
    bool refuseInWar(); // true: the player is told why
    void askForLists();
    bool takeList(const PacketReader& in, std::uint16_t id); // true: a part of a list
    void takeReply(const PacketReader& in, std::uint16_t id);

    // Members
    void showGuildMemberListPopup();
    void updateGuildMemberListPopup();
    void askForMembers();
    const Member* findMember(std::int64_t number) const;
    void fillMember(Node& row, const Member& member) const;
    void showGuildMemberListDetailPopup(std::int64_t number);
    void promote(const ST_GuildMember& member);
    void expel(const ST_GuildMember& member);
    void leave();
    void takeMembers(const PacketReader& in);
    void onPositionChanged(std::int64_t number, int position);
    void onExpelled(std::int64_t number);
    void onLeft(int result);

    // Camp
    void showGuildCampPopup();
    void askForMercenaries(); // for the open camp
    void updateGuildCampPopup();
    void fillOwnMercenary(Node& row, const Lent* lent) const;
    std::vector<Lent> ownMercenaries() const;
    int incomeOf(const Lent& lent) const;
    void takeBack(int heroId);
    void showGuildMercenaryReturnPopup(const Lent& lent);
    void showGuildMyCharacterListPopup();
    void updateGuildMyCharacterListPopup();
    void chooseForCamp(int heroId);
    void showGuildMercenaryRegisterPopup(int heroId);
    void req_MysteriousUseCharacterReturn(int heroId);
    void takeMercenaries(const PacketReader& in);
    void onMercenariesEnd();
    void onForestKnown();
    void onLent(int heroId);
    void onTakenBack(int heroId, int gameMoney);
    void onForestDeckChanged(const PacketReader& in);

    // Church
    void showGuildChurchPopup();
    void updateGuildChurchPopup();
    void showGuildBlessPopup(std::int64_t number);
    void bless(int type, std::int64_t number);
    int blessStamina(int type) const;
    int blessingsPerDay() const;
    void showGuildBlessRulePopup();
    void updateGuildBlessRulePopup();
    void onBlessed(int type);
    void onBlessingsRewarded(int gameMoney);

    // Houses
    void showGuildReinforcementPopup();
    void updateGuildReinforcementPopup();
    void fillHouse(Node& row, int type) const;
    void showGuildReinforcementInfoPopup(int type);
    void showGuildReinforcementDetailPopup(int type);
    void build(int type);
    void onBuilt();
    void showGuildReinforcementComingSoonPopup(int type);

    // Raid map
    void showGuildMainRaidPopup();
    void updateGuildMainRaidPopup();
    void fillRaidSpot(Node* spots, int index, const ST_GuildRaidSpotInfo& spot) const;
    void pressRaidSpot(int index);
    void actionCallbackEventIcon(int action);

    // Log
    void showGuildRecordPopup();
    void updateGuildRecordPopup();

    // Settings and notice
    void showGuildSettingPopup();
    void updateGuildSettingPopup();
    void askForApplicants(); // for the open settings
    void takeApplicants(const PacketReader& in);
    void updateGuildJoinRequestList();
    void accept(std::int64_t applicant);
    void onApplicantAnswered(int result);
    void saveSettings();
    void onSettingsSaved(int option, int level);
    void showGuildChangeNoticePopup();
    void saveNotice();

    // Emblem
    void showGuildMainSelectEmblemPopup();
    void updateGuildSelectEmblemPopup();
    void updateGuildSelectEmblemPopup_LeftBox();
    void fillEmblem(Node& cell, const ST_GuildEmblemInfo& emblem) const;
    struct EmblemPrice {
        std::int64_t gameMoney = 0;
        std::int64_t crystals = 0;
    };
    EmblemPrice emblemPrice() const;
    void applyEmblem();
    void onEmblemChanged(const EmblemIds& parts);

    int tab_ = 0; // of the popup that has some
    AwaitedList<Member> members_;
    AwaitedList<Lent> mercenaries_;
    AwaitedList<ST_GuildLog> log_;
    AwaitedList<std::int32_t> emblems_; // that the guild owns
    AwaitedList<ST_PlayerBasic> applicants_;
    EmblemIds chosenEmblem_{};
    int joinLevel_ = 0; // as edited
    int joinOption_ = 0;
    std::string notice_; // in the box, as last accepted
    int heroLeavingForest_ = 0;
    std::string raidEvent_;
    int greeting_ = -1; // sound
    bool wasChatHidden_ = false;
};

using GuildMainScene = ScreenScene<GuildMainLayer, SCENE_GUILD_MAIN>;
