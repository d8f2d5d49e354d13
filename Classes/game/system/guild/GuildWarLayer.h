// The battlefield of the guild war: seven castles that the members of two guilds take from each other. The guild model
// has all of the war and is kept current by the replies; the screen draws itself from there.
// Its popups stand in GuildWarLayerPopups.cpp, the war's end in GuildWarLayerResult.cpp.
#pragma once

#include "AbsScene.h"
#include "game/system/guild/GuildWarMenuLayer.h"

#include <array>

class CGuildWarCommon;

class GuildWarLayer : public AbsLayer {
public:
    GuildWarLayer();
    void initData(const char* status) override; // a GuildWarMenuLayer::ST_GuildWarStatusData_Custom
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;

protected:
    ~GuildWarLayer() override;

private:
    enum Figure { Centre, WestGate, SouthGate, EastGate, NorthGate, Sky, Lightning, SystemLine, OccupationLine, Count };
    struct Scores {
        int defence = 0;
        int attack = 0;
    };
    struct Face {
        bool isAttacking = false; // the second guild of the war
        bool isFought = false;
    };

    // GuildWarLayer.cpp: the war as the model has it; null: nothing there
    const CGuildWarCommon* war() const;
    const ST_GuildWar_Player* GetGuildWar_Player(std::int64_t number) const;
    const ST_GuildWar_Player* GetGuildWar_Player_Me() const;
    const ST_GuildWar_OccupationData* GetGuildWar_OccupationData(int castle) const; // a held one
    const ST_GuildWar_OccupationData* GetGuildWar_OccupationData_Me() const;
    bool isAttacker(std::int64_t guild) const;
    bool isOwnCastleFought() const;

    // Field
    Node* field(ui::Path path) const;
    void toast(const std::string& text);
    void addFigures();
    engine::RefPtr<engine::Armature> addFigure(Node* stage, const std::string& name, const std::string& motion);
    void updateUI();
    void findHeldCastle();
    void updateCastle(int castle);
    void updateDeckPanel();
    void tick();
    void askForWar();
    void update_CastleOccupationInfo(int castle, const ST_GuildWar_OccupationData& held, std::time_t now);
    void playFigure(Figure figure, const std::string& motion);
    void playCastleAnimation(Figure castle, int level);
    void playSkyAnimation(int level);
    void playLineSystemAnimation(int line);
    void playLineOccupationAnimation(int line, int castle);
    void makeGuildWarFaceUI(Node* node, const ST_PlayerBasic& player, const Face& face) const;
    void updateGuildWarCastleBattleInfo();
    void actionCallbackCastle(int event, int castle);
    void setting_MyGuildWarDeckCharacterUniqueNumber();
    void save_MyGuildWarDeckCharacterUniqueNumber() const;
    void onCastleDeckChanged(int result);
    void onRevived(const PacketReader& in);
    void onAttackBegun(const PacketReader& in);
    void onAttackEnded(const PacketReader& in);
    void startBattle(std::int64_t defender, const std::array<ST_CharacterWithBattleStatus, kDeckSize>& enemies);

    // Popups
    void makeCharacterBattleInfoBox(Node* node, const ST_CharacterWithBattleStatus& hero) const;
    void showWarHero(Node* box, const ST_CharacterWithBattleStatus& hero) const;
    void fillHeroRow(Node& row, int index, const war::HeroList& chosen, bool marksDefenders) const;
    void showGuildWarCastleInfoPopup(int castle);
    void updateGuildWarCastleInfoPopup();
    void fillHolder(Node* held, const ST_GuildWar_OccupationData& castle);
    void pressChangeDeck();
    void pressAttack();
    void pressTake();
    void refuseSecondCastle();
    void showGuildWarSelectPlayDeckPopup();
    void updateGuildWarSelectPlayDeckPopup();
    void chooseForDeck(int hero);
    void confirmDeck();
    void selectDeckPopup_OKButton();
    void showGuildWarRebirthSelectDeckPopup();
    void updateGuildWarRebirthSelectDeckPopup();
    void chooseForRebirth(int hero);
    int Get_GuildWar_Characters_RebirthInfo() const; // crystals; -1: not for sale
    void askForRebirth();

    // Result
    void showGuildWarResultPopup();
    void showGuildWarResultDetailPopup();

    GuildWarMenuLayer::ST_GuildWarStatusData_Custom status_;
    std::array<engine::RefPtr<engine::Armature>, Count> figures_;
    int selectedCastle_ = 0;
    int heldCastle_ = kWarCastles; // as the last refresh found it
    int changedCastle_ = kWarCastles; // whose defenders the server was asked to change
    war::HeroList playDeck_;
    war::HeroList revived_; // chosen to be woken
    Scores scores_; // without what held castles have brought so far
    std::array<std::time_t, kWarCastles> plateTimes_{}; // when points were last shown rising
    std::time_t timeLeft_ = -1; // as last shown
    ST_GuildWar_History_Basic result_;
    war::Scores members_; // of the finished war
};

using GuildWarScene = ScreenScene<GuildWarLayer, SCENE_GUILD_WAR>;
