// The lobby of the guild war: enemies to declare war on, the running war, the castles' defenders, and finished wars.
// Its popups stand in files of their own: GuildWarMenuLayerEnemies.cpp, ...Castles, ...Heroes.
#pragma once

#include "AbsScene.h"
#include "game/system/guild/GuildWarParts.h"
#include "lib/PacketReader.h"

#include <array>
#include <functional>

class GuildWarMenuLayer : public AbsLayer {
public:
    enum Phase : std::uint8_t { NoWar, Preparation, Battle };

#pragma pack(push, 1)
    struct ST_GuildWarStatusData_Custom {
        ST_GuildWar_GuildData_Basic guilds[2]; // the first one defends
        std::int32_t terms[4] = {};
        std::uint8_t terms2[2] = {};
        std::uint8_t unread218[2] = {};
        std::int32_t start = 0;
        std::int32_t end = 0;

        Phase GetGuildWarStatus(std::time_t now) const;
        ST_GuildWarKey key() const { return {guilds[0].uniqueNumber, guilds[1].uniqueNumber}; }
    };
#pragma pack(pop)
    static_assert(sizeof(ST_GuildWarStatusData_Custom) == 228);

    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;

private:
    enum View { Enemies, War, Defence, History };
    enum class HeroChoice { Setting, Entry }; // to keep for later, or to enter the war with

    // GuildWarMenuLayer.cpp
    Node* panel(int tag) const;
    void toast(const std::string& text);
    void toastInPopup(const std::string& text);
    void reloadData();
    void updateUI(View view, bool reload);
    void updateEnemies(bool reload);
    void updateWar();
    void updateDefence(bool reload);
    void updateHistory(bool reload);
    void schedule_guildwar_timer();
    void pressEnemies();
    void pressDefence();
    void showRules();
    bool takeWarReply(const PacketReader& in, std::uint16_t id);
    bool takeDeckReply(const PacketReader& in, std::uint16_t id);
    bool takeHistoryReply(const PacketReader& in, std::uint16_t id);
    void takeStatus(const PacketReader& in);
    void onDeclared(int result);
    void enterWar();
    void openBattlefield();

    // Enemies, stamina and buffs
    void fillEnemy(Node& row, const ST_GuildWar_GuildData_Basic& enemy) const;
    void showGuildWarEnemyDetailPopup(int index);
    void declareWar(const ST_GuildWar_GuildData_Basic& enemy);
    void pressStamina();
    void askForStamina();
    void buyStamina();
    void showGuildWarBuyBuffPopup();
    void updateGuildWarBuyBuffPopup();
    void pressBuff(int type);
    void onBuffBought(int type);

    // Castles
    const ST_GuildWar_DefensePlayer_Deck* ownDeck() const; // null: none
    void fillCastle(Node* castle, int index) const;
    void showGuildWarDefenseDeckInfoPopup(int castle);
    void updateGuildWarDefenseDeckInfoPopup();
    void pressRegister();
    void pressRemove();
    void onDeckRegistered(const PacketReader& in);
    void onDeckRemoved(const PacketReader& in);
    void removeDeckOf(std::int64_t player);
    void setDeck(const ST_GuildWar_DefensePlayer_Deck& deck);
    void afterDecksChanged();

    // Heroes for a castle and for the war
    void showHeroes(const char* name, void (GuildWarMenuLayer::*choose)(int hero), std::function<void()> cancel);
    void updateHeroes(const char* name);
    void showGuildWarSelectDeckPopup();
    void chooseDefender(int hero);
    void registerDeck();
    void setting_MyDefenseDeckCharacterUniqueNumber();
    void save_MyDefenseDeckCharacterUniqueNumber() const;
    void showGuildWarUseCharacterSettingPopup(HeroChoice choice);
    void chooseForWar(int hero);
    void useHeroes(HeroChoice choice);
    void setting_MyDeckGuildWarUseCharacterUniqueNumber();
    bool is_Saved_CurGuildWarUseDeck() const;
    void save_CurGuildWarUseDeckSaved() const;
    bool isDefending() const; // the player's guild is the one that war was declared on
    bool isOwnDefender(int hero) const;

    View view_ = Defence;
    bool isAtWar_ = false;
    ST_GuildWarStatusData_Custom status_;
    std::array<bool, 5> boughtBuffs_{}; // by type, 1 to 4
    std::vector<ST_GuildWar_GuildData_Basic> enemies_;
    std::vector<ST_GuildWar_History_Basic> history_;
    ST_GuildWar_History_Basic openedHistory_;
    war::Scores scores_; // of that war
    std::array<ST_GuildWar_DefensePlayer_Deck, kWarCastles> decks_;
    bool areDecksKnown_ = false;
    int castle_ = 0; // of the open popup
    war::HeroList defenders_; // being chosen for a castle
    war::HeroList warHeroes_; // and for the war
};

using GuildWarMenuScene = ScreenScene<GuildWarMenuLayer, SCENE_GUILD_WAR_MENU>;
