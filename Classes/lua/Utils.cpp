/*
 * Keeps the one shared Utils and carries the outcome of a battle from the script into the request
 * that reports it. sendMapClearInfo reads global Lua tables through getTable, readHeroes writes
 * their values into the battle record, and only then is the battle ended and the request sent with
 * that record. The rest passes script calls on to GameContext and LayoutManager, reads the clock
 * and loads file texts. Pointers from share and current do not own the object, so purge may leave
 * them dangling.
 */
#include "lua/Utils.h"

#include "GameContext.h"
#include "data/TableReader.h"
#include "engine/app/Application.h"
#include "engine/script/Binding.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "lib/TextFormat.h"
#include "lua/BattleStart.h"
#include "manager/LayoutManager.h"
#include "net/RequestBuilder.h"

#include <chrono>
#include <cstdlib>

namespace {

engine::RefPtr<Utils>& shared()
{
    static engine::RefPtr<Utils> utils;
    return utils;
}

using Table = std::map<std::string, std::string>;

// Lua writes large numbers with an exponent.
std::int64_t wholeNumber(const std::string& text)
{
    // Plain digits skip the detour through double, which would lose precision above 2^53.
    // "1.5e+15" takes the other path and gives 1500000000000000; "12.7" gives 12.
    if (text.find_first_of(".eE") == std::string::npos)
        return std::strtoll(text.c_str(), nullptr, 10);
    const double number = std::strtod(text.c_str(), nullptr);
    // Converting a double outside the 64-bit range is undefined, so the limits sit just below
    // 2^63, about 9.22e18. Anything beyond them becomes 0.
    return number > -9.2e18 && number < 9.2e18 ? static_cast<std::int64_t>(number) : 0;
}

std::int16_t shortNumber(const std::string& text)
{
    return static_cast<std::int16_t>(wholeNumber(text));
}

using Hero = BattleEnterCharacterData;

// Each row names the global table for the own team, the one for the enemies, and the setter for
// one value. The lambdas capture nothing, so they fit a function pointer. Only the last row keeps
// fractions; the others go through wholeNumber.
constexpr struct {
    const char* own;
    const char* enemies;
    void (*store)(Hero& hero, const std::string& value);
} kResults[] = {
    {"g_brcl", "g_brel", [](Hero& hero, const std::string& value) { hero.set_CurLifeForce(wholeNumber(value)); }},
    {"g_brce", "g_bree",
        [](Hero& hero, const std::string& value) { hero.set_rlSkillEnegy(static_cast<float>(wholeNumber(value))); }},
    {"g_brct", "g_bret", [](Hero& hero, const std::string& value) { hero.set_ssSkillRemainCount(shortNumber(value)); }},
    {"g_brcd", "g_bred",
        [](Hero& hero, const std::string& value) { hero.set_rlSumDamage(std::strtof(value.c_str(), nullptr)); }},
};

std::int64_t microsecondsOfClock()
{
    using namespace std::chrono;
    return duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
}

constexpr std::int64_t kSecond = 1000000;

}

Utils* Utils::share()
{
    if (!shared())
        shared() = engine::make<Utils>();
    return shared();
}

Utils* Utils::current()
{
    return shared();
}

void Utils::purge()
{
    shared() = nullptr;
}

// --- The end

void getTable(lua_State* state, const std::string& name, Table& out)
{
    out.clear();
    lua_getglobal(state, name.c_str());
    // lua_next needs the previous key on top, so each round pops only the value, also after
    // continue. The global itself, even a nil, is popped at the end to keep the stack balanced.
    if (lua_istable(state, -1))
        for (lua_pushnil(state); lua_next(state, -2) != 0; lua_pop(state, 1)) {
            std::string key;
            std::string value;
            // The key must stay unchanged for lua_next, so read may not convert a number in place
            // as lua_tolstring does.
            if (!engine::lua::read(state, lua_gettop(state) - 1, key))
                continue;
            engine::lua::read(state, lua_gettop(state), value);
            out[key] = value;
        }
    lua_pop(state, 1);
}

void Utils::readHeroes()
{
    lua_State* state = engine::ScriptEngine::current()->state();
    // Lua counts from 1, so slot 0 takes the entry "1". A slot without an entry keeps the value it
    // had.
    const auto store = [&](const char* global, BattleEnterData::Team& team, auto set) {
        Table table;
        getTable(state, global, table);
        for (std::size_t slot = 0; slot < team.size(); ++slot)
            if (const auto entry = table.find(std::to_string(slot + 1)); entry != table.end())
                set(team[slot], entry->second);
    };
    for (const auto& result : kResults) {
        store(result.own, battle().own, result.store);
        store(result.enemies, battle().enemies, result.store);
    }
}

void Utils::sendMapClearInfo(bool isWin, int value)
{
    constexpr std::uint8_t guildRaid = 16;
    isWin_ = isWin;
    value_ = value;
    std::string proof;
    std::int16_t time = 0; // on the proving ground
    // Without a script engine the heroes keep their values, the proof stays empty and the time 0.
    // readHeroes relies on this check, as it uses the engine untested.
    if (const engine::ScriptEngine* scripts = engine::ScriptEngine::current()) {
        readHeroes();
        Table table;
        getTable(scripts->state(), "g_ssKey", table);
        // The map is sorted by key text, so the parts join in that order: "1", "10", "2".
        for (const auto& [key, part] : table)
            proof += part;
        getTable(scripts->state(), "g_provLT", table);
        if (!table.empty())
            time = shortNumber(table.rbegin()->second);
    }
    const bool isRaid = battle().ucBattleType == guildRaid;
    // Uses the life that readHeroes has just stored, so it must come after it. A value of -350 is
    // reported as 0.
    const std::int64_t bossLife = isRaid ? std::max<std::int64_t>(battle().enemies[0].CurLifeForce, 0) : 0;
    if (!isWin)
        lostValue_ = static_cast<std::uint8_t>(value);
    // The Lua globals are read before this call, while battle() is still used after it, so this
    // object has to outlive the end of the battle.
    endLuaBattle();
    GameContext::getCtx()->ZYRPlayer_PACKET_REQ_BATTLECLEAR(
        &battle(), isWin, static_cast<std::uint8_t>(value), time, bossLife, proof);
}

void Utils::setMapClearInfo(int first, std::int64_t second)
{
    clearInfo_ = first;
    clearInfo2_ = second;
}

// --- Services

void Utils::sendTrankingID(int step)
{
    auto& settings = engine::settings();
    GameContext& hub = *GameContext::getCtx();
    const std::string region = hub.getRegionString();
    // Region "r", guest "g", unique 42 and step 3 give the key "sendTrankingID.r.g.42.3", so each
    // step has its own mark for each player.
    const std::string sent = text::format(
        "sendTrankingID.%s.%s.%lld.%d", region, hub.storedGuestId(), PlayerIdentity::current().unique, step);
    if (settings.getBool(sent, false))
        return;
    settings.setBool(sent, true);
    hub.ZYRPlayer_PACKET_DATA_TRACKING(step);
}

void Utils::sendErrorLog(const char* text, bool keepsRunning)
{
    // A null text ends the call at once, even when keepsRunning is false; the battle then goes on.
    if (!text)
        return;
    GameContext::getCtx()->REQ_ERRORLOG(text);
    if (!keepsRunning)
        leaveFailedBattle();
}

void Utils::sendEventToJava()
{
    constexpr int battleEvent = 7;
    GameContext::getCtx()->sendJavaEvent(battleEvent, "", 0, 0, "");
}

void Utils::nextChatMode()
{
    LayoutManager::getLayoutManager()->nextChatMode();
}

void Utils::showChatMode()
{
    LayoutManager::getLayoutManager()->showChat();
}

// --- Clocks and files

double Utils::get_milliseconds()
{
    // One reading serves both parts, so seconds and fraction belong together. With 123456
    // microseconds into the second, part is 123. The result counts from the clock's epoch.
    const std::int64_t now = microsecondsOfClock();
    const auto part = static_cast<std::int64_t>(static_cast<float>(now % kSecond) * 0.001f);
    return static_cast<double>(now / kSecond * 1000 + part);
}

double Utils::get_microseconds()
{
    // Runs from 0 to 999999 and starts again each second, so a difference between two readings can
    // be negative.
    return static_cast<double>(microsecondsOfClock() % kSecond);
}

std::optional<std::string> Utils::getFileContents(const char* name)
{
    if (!name)
        return std::nullopt;
    // A table entry wins over a file of the same name. Empty content counts as missing in both
    // places, and only when both fail does the message box appear.
    if (const table::Content entry = table::readEntry(name); entry.size > 0)
        return std::string(entry.bytes.get(), entry.size);
    std::string bytes = engine::files().readText(name);
    if (!bytes.empty())
        return bytes;
    engine::messageBox("can not get file data", name);
    return std::nullopt;
}
