// The team screen: the player chooses up to five heroes, among them perhaps a guild member's, and the battle begins; or
// the server keeps them to defend or to gather. What the kinds of battles differ in stands in data/BattleKinds.h; the
// screen that opened this one answers about the opponent (TeamEntry.h).
// Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "net/BattleEnterData.h"
#include "player/GuildRecords.h"

#include <array>
#include <ctime>
#include <optional>
#include <set>
#include <string>
#include <vector>

class MapEnterCharacterLayer : public AbsLayer {
public:
    static void install(); // for who doesn't know this screen

    MapEnterCharacterLayer();
    void initData(const char* entry) override; // a TeamEntry
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void discardData(std::uint16_t awaitedReply) override;
    void notifyEnter(bool returning) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;
    virtual bool getIsStart_BattleEnterProcess() const { return isEntering_; }
    virtual void setIsStart_BattleEnterProcess(bool entering) { isEntering_ = entering; }

    void showErrorExitLuaPopup(); // the battle's script has failed

protected:
    ~MapEnterCharacterLayer() override;

private:
    enum Tab { AllHeroes, FrontHeroes, MiddleHeroes, BackHeroes, OtherHeroes, Mercenaries, TabCount };
    // A hero of another player for one battle, or for a whole climb or robbery.
    struct Borrowed {
        std::int64_t owner = 0;
        std::string ownerName;
        ST_Character hero;
    };
    using StoredMercenary = ST_MercenaryCharacterWithPlayerDataAndBattleStatus;
    struct Slot {
        engine::RefPtr<engine::Armature> figure;
        std::string awaited; // a figure that is being loaded
    };

    const BattleKindRow& rules() const { return battleKind(entry_.kind); }
    bool storesDeck() const { return rules().start == TeamStart::StoreDeck; }
    bool isGathering() const { return entry_.kind == BATTLE_GATHER || entry_.kind == BATTLE_GATHER_CHANGE; }
    TeamCaller* caller() const; // null: the opener doesn't answer

    // --- MapEnterCharacterLayer.cpp: the list, the picks, coming and going

    void listHeroes();
    bool mayJoin(const ST_Character& hero) const; // by class and level
    void restoreTeam();
    void tellTutorial();
    void saveTeam() const;
    void showNotice();
    void showRaidCountdown();
    void openTab(int tab);
    void showList();
    void fillRow(Node& row, int index);
    void markBox(Node& box, const ST_Character& hero, std::int64_t owner); // an owner of 0: the player
    void markWounds(Node& box, const ST_Character& hero, std::int64_t owner);
    static void _displaySkillPointLight(Node* box, int star, int points);
    void pressHero(int hero);
    bool canPick(int hero); // or tells why not
    void joinTeam(int hero);
    void leaveTeam(int hero);
    void teamChanged();
    void toast(const std::string& key);
    void leaveAfterBattle();

    HeroIds teamIds() const; // in the order that requests and decks have
    bool isInTeam(int hero) const;
    const ST_Character* heroOf(int id) const; // of the team; null when it is gone
    bool defendsElsewhere(int hero) const; // in the other league's deck
    // None: the hero comes fresh, as all do but in the tower and the forest.
    std::optional<ST_CharacterBattleStatus> statusOf(int hero, std::int64_t owner) const;
    bool isDead(int hero, std::int64_t owner) const;

    // --- MapEnterCharacterLayerFigures.cpp: the team as it stands there

    void showTeamSoon(float delay);
    void showSelectedCharacter();
    std::vector<int> displayOrder() const;
    void showFigure(std::size_t slot, int hero);
    void placeFigure(std::size_t slot);
    void _finishLoad(const std::string& name);
    bool isLoadingFigures() const { return !loading_.empty(); }
    Node* slotNode(std::size_t slot) const;
    void detachFigures();
    void showDoor();

    // --- MapEnterCharacterLayerMercenary.cpp: heroes of the guild's other members

    const StoredMercenary* storedMercenary() const; // hired before in this climb or robbery; null: none
    void askForMercenaries();
    void onMercenaries(const Packet& packet);
    bool isOnOffer(const ST_GuildMercenaryDataWithPlayerData& offer) const;
    void restoreMercenary();
    void fillMercenary(Node& row, int index);
    void pressMercenary(int index);
    int feeOf(std::int64_t owner, int hero) const;
    void confirmMercenary(); // and start
    StoredMercenary hiredNow() const;

    // --- MapEnterCharacterLayerDeck.cpp: teams that defend or gather

    void clearFinishedGatherings();
    int otherGatherSlot(int hero) const; // -1: doesn't gather elsewhere
    void offerToMove(int hero);
    void pressSave();
    void storeDeck();
    void onLeagueDeckStored();
    void onGatheringBegun(const PacketReader& reply);
    void leaveGatherers(int slot); // they are at work
    void onGatherersChanged(const PacketReader& reply);

    // --- MapEnterCharacterLayerBattle.cpp: from the start button into the battle and back

    void pressStart();
    void _goBattle();
    bool sendStart(); // false: nothing was sent
    std::uint8_t mercenaryPlace() const;
    bool attackPlayer();
    bool rob();
    bool keepsKey() const { return rules().league != 0 || entry_.kind == BATTLE_GUILD_RAID; } // of the reply
    void startAgain(); // the start was refused: the player may try once more
    void onMapEntered(const PacketReader& reply);
    void onTowerEntered(const PacketReader& reply);
    void onRobberyBegun(const PacketReader& reply);
    void onAttackBegun(const PacketReader& reply);
    void onRaidEntered(const PacketReader& reply);
    void showGatheringIsOver(const char* name, const char* key);
    void leaveForest();
    void _startBattleEnterAction();
    void CB_runHeros();
    void showLoadingPicture();
    void callbackHide();
    void _transitToGamePlay();
    bool fillBattle();

    TeamEntry entry_;
    engine::WeakPtr<AbsLayer> opener_;

    std::vector<int> heroes_; // that may join, strongest first
    std::vector<int> listed_; // on the open tab
    std::vector<int> team_; // as they were picked
    std::optional<Borrowed> mercenary_; // in the team
    int tab_ = AllHeroes;
    std::time_t raidDeadline_ = 0;

    std::array<Slot, kDeckSize> slots_;
    std::set<std::string> loading_;
    bool startsWhenLoaded_ = false;

    std::vector<ST_GuildMercenaryDataWithPlayerData> offers_;
    bool awaitsOffers_ = false;
    bool awaitsLent_ = false;
    std::set<int> lent_; // own heroes that the guild may hire

    std::array<ST_Character, kDeckSize> gatherers_{}; // of the deck change that was sent
    int movedFrom_ = -1; // the slot that a hero is to leave
    bool awaitsMove_ = false;

    bool isEntering_ = false; // no way back: the server is asked for a map, or the door opens
    bool isAsked_ = false; // a start was sent and not answered
    bool isAccepted_ = false; // the map or the raid is open
    bool isRunning_ = false; // the heroes are on their way, presses are ignored
    bool isInBattle_ = false;
    std::vector<ST_EnemyDropItem> drops_;
    std::vector<ST_EnemyDropItem> guildDrops_;
    int shiftKey_ = 0;
    std::string keyText_;
    int shownEpisodes_ = 0; // up to this map
    BattleEnterData battle_;
};

using MapEnterCharacterScene = ScreenScene<MapEnterCharacterLayer, SCENE_MAP_ENTER_CHARACTER>;
