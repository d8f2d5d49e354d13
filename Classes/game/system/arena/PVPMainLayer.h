// The team battle and the event battle: leagues in which the players stand one above the other and trade places.
// Opened with the league's ST_PVPStatus.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "game/system/arena/Leagues.h"
#include "lib/PacketReader.h"

#include <optional>
#include <string>
#include <vector>

struct PvpLeague;

#pragma pack(push, 1)

struct ST_PVP12_Record {
    std::int64_t unread0 = 0;
    std::uint8_t isAttack = 0; // else the player was attacked
    ST_PlayerBasic opponent; // number 0: a computer's team
    char guildName[32] = {};
    std::uint8_t unread88 = 0;
    std::int32_t attackerRankBefore = 0;
    std::int32_t attackerRankAfter = 0;
    std::int32_t defenderRankBefore = 0;
    std::int32_t defenderRankAfter = 0;
    std::int32_t time = 0;
    ST_Character attackers[kDeckSize];
    ST_Character defenders[kDeckSize];

    bool isWon() const;
    int ranksMoved() const; // of the one who attacked, or of the player who was attacked
    std::span<const ST_Character> opponentsTeam() const { return isAttack ? defenders : attackers; }
    void endTexts()
    {
        opponent.endTexts();
        terminate(guildName);
    }
};
static_assert(sizeof(ST_PVP12_Record) == 1209);

#pragma pack(pop)

class PVPMainLayer : public AbsLayer, public TeamCaller {
public:
    static void install(); // what the server tells about battles
    static void onAttackResult(int rewardCrystal, int rewardGold, bool isWin);
    static void PVPRecord_clear();
    static void PVPRecord_update(const PacketReader& packet);

    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;

    std::optional<TeamOpponent> teamOpponent() override;
    void leagueDeckStored() override;
    void leagueAttackAnswered() override { isOutdated_ = true; }

private:
    struct Opponent : ST_PVP12_PlayerInfo {
        std::int32_t attackableFrom = 0;
    };

    E_PVP_TYPE league() const { return static_cast<E_PVP_TYPE>(status_.league); }
    const PvpLeague& standing() const;
    Node* part(int tag) const; // deck, rank, opponents or notice
    bool isOffSeason() const;
    bool needsDeck() const { return !isOffSeason() && lacksDefence(league()); }
    bool isFirst() const;
    void rememberRanks();
    void askForOpponents();

    void refresh();
    void showDeck();
    void fillOpponent(Node& row, int index);
    void showOwnRow(Node& row);
    void tick();
    void showFights();
    void showSeasonClock();

    void readOpponents(const PacketReader& in);
    void attack(int index);
    void showRecords();
    void fillRecord(Node& row, const ST_PVP12_Record& record);
    void showRecordedTeam(const ST_PVP12_Record& record);
    void _showBestRecordRankPopup();

    ST_PVPStatus status_;
    std::vector<Opponent> opponents_;
    int selected_ = -1;
    int seenRank_ = 0; // what a new record is told against
    int seenBestRank_ = 0;
    bool hasReturned_ = false; // from a battle perhaps: its result was not told yet
    bool isOutdated_ = false; // the server has changed what is shown here
    bool wasOffSeason_ = false;
};

void showLeagueRules(AbsLayer& layer, E_PVP_TYPE league); // LeagueRules.cpp

using PVPMainScene = ScreenScene<PVPMainLayer, SCENE_PVP_MAIN>;
