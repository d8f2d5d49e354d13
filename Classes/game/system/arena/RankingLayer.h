// The rankings: the three leagues, two further lists of the team battle, and the guilds. Opened with "1", "2" or "3"
// for a league.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/TeamEntry.h"
#include "game/system/arena/Leagues.h"
#include "lib/PacketReader.h"

#include <optional>
#include <vector>

class CRaidMapInfo;

class RankingLayer : public AbsLayer, public TeamCaller {
public:
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    std::optional<TeamOpponent> teamOpponent() override; // whose team was looked at, to practise

private:
    enum Tab { Closed = -1, Leagues, Lists, Guilds };
    enum Kind { Daily = 1, Weekly, Season, Strength, Level, GuildLevel, GuildRaid, Special, GuildWar };

    // What is looked at.
    struct Choice {
        Tab tab = Leagues;
        Kind kind = Season;
        E_PVP_TYPE league = PVP1;
        int offset = 0; // days or weeks back; for raids the spot

        bool isOfGuilds() const { return kind == GuildLevel || kind == GuildRaid || kind == GuildWar; }
    };

    struct Row : ST_PlayerBasic_PVP12 {
        int reward = 0;
    };
    struct SpecialRow {
        ST_PlayerBasic player;
        int battlePoint = 0; // times 100
        std::string guild;
    };
    struct GuildRow {
        int rank = 0;
        std::int64_t guild = 0;
        int members = 0;
        std::string name;
        std::int64_t exp = 0;
        int level = 0;
        int emblem[3] = {};
        int wins = 0;
        int losses = 0;
        int seconds = 0; // of the raid
        std::string master;
    };

    void toggle(Tab tab);
    void choose(const Choice& choice);
    void step(int back); // 1: older, -1: newer
    void ask();
    int firstDay() const; // the day's ranking is counted in the evening
    int seasonDay() const;

    void addRows(const PacketReader& in);
    void addSpecialRows(const PacketReader& in);
    void addGuildRow(const PacketReader& in);

    Node* part(int tag) const;
    void refresh();
    void showLeagueTab();
    void showSpecialGroup();
    void showPeriod(const std::string& league);
    void showStepping(bool older, bool newer);
    std::size_t rowCount() const;
    void showRows();
    std::string emptyText() const;
    const CRaidMapInfo* raidMap() const;
    void fillRow(Node& row, int index);
    void fillPlayer(Node& row, const ST_PlayerBasic& player, int rank, const std::string& guild);
    void fillGuild(Node& row, const GuildRow& guild);
    void showDeck(const PacketReader& in);
    void showPracticeButton();

    Choice choice_;
    Tab lastTab_ = Leagues; // before all were closed
    int group_ = 1; // of the special league; 1 is the best
    ST_PVPStatus status_;
    std::vector<Row> rows_;
    std::vector<SpecialRow> specialRows_;
    std::vector<GuildRow> guildRows_;
    std::optional<ST_PVP12_PlayerInfo> viewed_;
    bool isPracticeTimed_ = false;
};

// Has a number of its own, but nothing to show yet.
class PVPRankingLayer : public AbsLayer {
public:
    void initData(const char* param) override;
};

using PVPRankingScene = ScreenScene<PVPRankingLayer, SCENE_PVP_RANKING>;
using RankingScene = ScreenScene<RankingLayer, SCENE_RANKING>;
