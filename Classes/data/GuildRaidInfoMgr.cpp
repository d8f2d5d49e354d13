/*
 * Reads the tables of the guild raid into plain lists and works out what a cleared spot pays.
 * Three loaders append records in file order, so a position in the file is also the index that the
 * getters take. GetClearReward joins the tables: it finds the spot, measures the time left until
 * the deadline, and adds the early bonus from GetEarlyClearBonusReward to the basic reward. Spots
 * and bonuses must therefore be loaded before rewards are asked for.
 */
#include "data/GuildRaidInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

using table::Record;

namespace {

// Keeps only amounts from a lowest one on.
void readAtLeast(const Record& r, const char* name, std::int32_t lowest, std::int32_t& field)
{
    // The value goes through a local so that a missing or too low number leaves the field as it
    // was. With a lowest of 1, a value of -5 leaves the default 0 in a fresh record.
    std::int32_t value = 0;
    if (r.read(name, value) && value >= lowest)
        field = value;
}

}

bool CGuildRaidInfoMgr::loadGuildRaidMapInfo(const char* file)
{
    return table::forEachRecord(file, "root", "map", [&](const Record& r) {
        ST_GuildRaidSpotInfo info;
        r.read("fileName", info.fileName);
        r.read("recommendHeroes", info.recommendHeroes);
        // The names count from 1 while the array counts from 0: mostDamage1Reward goes to index 0,
        // mostDamage5Reward to index 4.
        for (std::size_t i = 0; i < info.mostDamageReward.size(); ++i)
            r.read(("mostDamage" + std::to_string(i + 1) + "Reward").c_str(), info.mostDamageReward[i]);
        r.read("spotID", info.spotID);
        readAtLeast(r, "enterPlayerMinLevel", 1, info.enterPlayerMinLevel);
        readAtLeast(r, "openGuildPoint", 0, info.openGuildPoint);
        readAtLeast(r, "initGuildpoint", 0, info.initGuildpoint);
        readAtLeast(r, "clearBasicReward", 1, info.clearBasicReward);
        readAtLeast(r, "after7DaysReward", 1, info.after7DaysReward);
        readAtLeast(r, "lastAttackReward", 1, info.lastAttackReward);
        r.read("rewardPVEExp", info.rewardPVEExp);
        m_spots.push_back(info);
    });
}

bool CGuildRaidInfoMgr::loadEarlyClearBonusInfo(const char* file)
{
    return table::forEachRecord(file, "root", "earlyBonus", [&](const Record& r) {
        ST_GuildRaidEarlyBonusInfo info;
        r.read("ucEarlyMinClearTime", info.ucEarlyMinClearTime);
        // The file gives hours and the lookup compares seconds: 24 becomes 86400. The largest
        // byte, 255, gives 918000 and fits easily.
        info.earlyMinClearSeconds = info.ucEarlyMinClearTime * 3600;
        readAtLeast(r, "siEarlyBouns", 1, info.siEarlyBouns);
        m_earlyBonuses.push_back(info);
    });
}

bool CGuildRaidInfoMgr::loadGuildRaidBuffInfo(const char* buffFile, const char* priceFile)
{
    // Both names are checked before anything is cleared, so a bad argument leaves the loaded lists
    // untouched.
    if (!buffFile || !*buffFile || !priceFile || !*priceFile)
        return false;
    m_buffs.clear();
    const bool buffs = table::forEachRecord(buffFile, "root", "guild_buff", [&](const Record& r) {
        ST_GuildRaidBuffInfo info;
        r.read("ucBuffType", info.ucBuffType);
        r.read("cstrEngName", info.cstrEngName);
        r.read("cstrEngScriptName", info.cstrEngScriptName);
        m_buffs.push_back(info);
    });
    pugi::xml_document prices;
    // From here the result is that of the buff file alone. If the price document cannot be had,
    // m_buffPrices keeps its earlier content.
    if (!buffs || !getDataFileDocument(prices, priceFile))
        return buffs;
    m_buffPrices.clear();
    return table::forEachChild(prices.child("root"), "guildraid_buff_price", [&](const Record& r) {
        ST_GuildRaidBuffPriceInfo info;
        r.read("siBuffDuration", info.siBuffDuration);
        r.read("ssNeedCrystal", info.ssNeedCrystal);
        // A row without a positive duration and price is stored as zeros instead of being dropped,
        // so the rows after it keep their index. A row of 7200 seconds for 0 crystals becomes 0
        // and 0.
        const bool sold = info.siBuffDuration > 0 && info.ssNeedCrystal > 0;
        m_buffPrices.push_back(sold ? info : ST_GuildRaidBuffPriceInfo{});
    });
}

const ST_GuildRaidSpotInfo* CGuildRaidInfoMgr::GetGuildRaidSpotInfo(int index) const
{
    return entryAt(m_spots, index);
}

const ST_GuildRaidSpotInfo* CGuildRaidInfoMgr::GetGuildRaidSpotInfoBySpotID(std::uint8_t spotId) const
{
    for (const ST_GuildRaidSpotInfo& spot : m_spots)
        if (spot.spotID == spotId)
            return &spot;
    return nullptr;
}

const ST_GuildRaidBuffInfo* CGuildRaidInfoMgr::GetGuildRaidBuffInfo(int index) const
{
    return entryAt(m_buffs, index);
}

const ST_GuildRaidBuffPriceInfo* CGuildRaidInfoMgr::GetGuildRaidBuffPriceInfo(int index) const
{
    return entryAt(m_buffPrices, index);
}

std::int16_t CGuildRaidInfoMgr::GetGuildRaidBuffNeedCrystal_ByDuration(std::int32_t seconds) const
{
    // The duration must match exactly, and the first matching row wins. The zeroed rows can match
    // only a duration of 0 and then give 0 as well.
    for (const ST_GuildRaidBuffPriceInfo& price : m_buffPrices)
        if (price.siBuffDuration == seconds)
            return price.ssNeedCrystal;
    return 0;
}

std::int32_t CGuildRaidInfoMgr::GetEarlyClearBonusReward(std::int32_t secondsLeft) const
{
    std::int32_t reward = 0;
    if (secondsLeft < 0)
        return reward;
    // The bonuses must stand in ascending order of time, since the loop stops at the first
    // threshold not reached and keeps the last one passed. With 10 for 86400 seconds and 20 for
    // 172800, 100000 seconds left pay 10 and 50000 pay 0.
    for (const ST_GuildRaidEarlyBonusInfo& bonus : m_earlyBonuses) {
        if (secondsLeft < bonus.earlyMinClearSeconds)
            break;
        reward = bonus.siEarlyBouns;
    }
    return reward;
}

std::int32_t CGuildRaidInfoMgr::GetClearReward(std::int32_t openTime, std::int32_t clearTime, std::uint8_t spotId) const
{
    const ST_GuildRaidSpotInfo* spot = GetGuildRaidSpotInfoBySpotID(spotId);
    if (!spot)
        return 0;
    // The deadline is three days, 259200 seconds, after the opening. The 64-bit type keeps the sum
    // from overflowing when openTime is near the 32-bit limit. Opened at 1000 and cleared at
    // 173800, a spot has 86400 seconds left.
    constexpr std::int64_t kDeadline = 3 * 86400;
    const std::int64_t secondsLeft = openTime + kDeadline - clearTime;
    if (secondsLeft < 0)
        return spot->after7DaysReward;
    // A clear exactly at the deadline still earns the basic reward but no bonus; one second later
    // after7DaysReward replaces both.
    return spot->clearBasicReward
        + (secondsLeft > 0 ? GetEarlyClearBonusReward(static_cast<std::int32_t>(secondsLeft)) : 0);
}
