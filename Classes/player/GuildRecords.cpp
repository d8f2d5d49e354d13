/*
 * Changes a guild's points within their limit and works out what a lent hero has earned, guarding
 * both against integer overflow.
 */
#include "player/GuildRecords.h"

#include <limits>

bool ST_GuildData::ChangeGuildPoint(int delta, int& applied)
{
    applied = 0;
    const std::int64_t changed = std::int64_t{guildPoint} + delta;
    // From 199900, a gain of 300 ends at 200000 with applied 100. At exactly the limit a gain
    // still succeeds, with applied 0.
    if (changed < 0 || (changed > kGuildPointLimit && guildPoint > kGuildPointLimit))
        return false;
    const int old = guildPoint;
    guildPoint = static_cast<std::int32_t>(std::min<std::int64_t>(changed, kGuildPointLimit));
    applied = guildPoint - old;
    return true;
}

static int truncate(float amount)
{
    constexpr float limit = 2147483520.0f; // the last float that an int can hold
    return static_cast<int>(std::clamp(amount, -limit, limit));
}

int ST_GuildMercenaryData::GetIncome(int battlePower, std::int64_t now, int bonusPercent) const
{
    const auto power = static_cast<float>(battlePower);
    const float rate = 23.987f + power * 0.0003f;
    const float base = rate * static_cast<float>(now - registerTime) / 60;
    const float uses = 2 * (power + 2500) * static_cast<float>(useCount);
    // With power 10000, one hour, 2 uses and a 10 percent bonus: 1619 for time plus 50000 for
    // uses, then 5161 on top, 56780 in all.
    const int income = truncate(base + uses);
    const int bonus = truncate(static_cast<float>(income) * static_cast<float>(bonusPercent) * 0.01f);
    return static_cast<int>(std::min<std::int64_t>(std::int64_t{income} + bonus, std::numeric_limits<int>::max()));
}
