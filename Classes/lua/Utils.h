// Between the game and the script of a battle: before the battle it holds what the script may ask for, afterwards how
// the battle ended. Screens reach its record after the battle too; startLuaBattle (BattleStart.h) fills it.
#pragma once

#include "engine/base/Object.h"
#include "net/BattleEnterData.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

struct lua_State;

// The record as scripts hold it.
struct BattleRecord : engine::Object {
    BattleEnterData data;
};

class Utils : public engine::Object {
public:
    static Utils* share(); // made when absent
    static Utils* current(); // null when absent
    static void purge();

    BattleEnterData& battle() { return record_->data; }
    BattleRecord* record() const { return record_.get(); }

    // For the next battle only: reading the entry table puts them back.
    bool isPrologue = false;
    bool isReplay = false; // of the prologue
    bool displaysLoading = false;
    bool hasBackgroundEffects = true;
    bool halvesBackground = true; // its resolution
    bool forestHasGold = true;

    std::int32_t towerLevel = 0; // 1 to 3
    std::int32_t shiftKey = 0; // from the reply that let the battle begin
    std::string keyText;

    // --- What the script asks for

    bool getBattleEnterData(const char* name); // as a global table; null: "g_cd"
    // These add to the table on top of the stack.
    bool getBattleEnterCharacterData(lua_State* state) const; // false: no heroes
    void getPVPBattleEnterCharacterData(lua_State* state) const;
    void getBattleEnterDropItemData(lua_State* state) const;
    void getBattleEnterGuildDropItemData(lua_State* state) const;

    // --- What the script tells

    void sendMapClearInfo(bool isWin, int value); // the end of the battle: stars, or what is left of the heroes
    void setMapClearInfo(int first, std::int64_t second);
    int lostValue() const { return lostValue_; } // of the last lost battle
    static void sendTrankingID(int step); // once for each player
    static void sendErrorLog(const char* text, bool keepsRunning);
    static void sendEventToJava();
    static void nextChatMode();
    static void showChatMode();

    // --- Clocks and files

    static double get_milliseconds(); // of the day's time
    static double get_microseconds(); // within the second
    static std::optional<std::string> getFileContents(const char* name); // none: the player was told

private:
    void readHeroes();

    engine::RefPtr<BattleRecord> record_ = engine::make<BattleRecord>();
    bool isWin_ = false;
    int value_ = 0;
    int clearInfo_ = 0;
    std::int64_t clearInfo2_ = 0;
    std::uint8_t lostValue_ = 0;
};

// Keys and values of a global table as text; other values than numbers and texts are empty. Empty when there is none.
void getTable(lua_State* state, const std::string& name, std::map<std::string, std::string>& out);
