#pragma once

#include <algorithm>
#include <cstdint>
#include <ctime>
#include <limits>

// A value that refills by one each period up to a maximum: stamina, skill points, forest and PVP stamina.
// Stored below the maximum with a stopped clock it reads as 0.

struct RegenRule {
    int period; // seconds
    int maximum;
    int storeLimit = std::numeric_limits<std::int32_t>::max(); // gains may pass the maximum, not this
    bool toleratesClockBehind = false; // adds an hour once when the start lies in the future
};

struct RegenClock {
    int stored = 0;
    std::time_t start = 0; // 0: stopped

    int current(const RegenRule& rule, std::time_t now) const
    {
        if (stored >= rule.maximum)
            return stored;
        if (start <= 0)
            return 0;
        std::time_t elapsed = now - start;
        if (elapsed < 0 && rule.toleratesClockBehind)
            elapsed += 3600;
        return refilled(rule, elapsed);
    }

    // Moves whole periods into the stored value; the part-period already elapsed carries over.
    bool update(const RegenRule& rule, std::time_t now)
    {
        if (stored >= rule.maximum) {
            start = 0;
            return true;
        }
        if (start <= 0)
            return false;
        const std::time_t periods = std::max<std::time_t>(0, now - start) / rule.period;
        if (periods > rule.maximum - stored) {
            stored = rule.maximum;
            start = 0;
            return true;
        }
        stored += static_cast<int>(periods);
        start += periods * rule.period;
        return true;
    }

    // The caller has brought the clock up to date and made sure that a spend is covered.
    void add(const RegenRule& rule, std::int64_t amount, std::time_t now)
    {
        stored = static_cast<int>(std::clamp<std::int64_t>(stored + amount, 0, rule.storeLimit));
        if (stored >= rule.maximum)
            start = 0;
        else if (amount < 0)
            startIfStopped(now);
    }

    void startIfStopped(std::time_t now)
    {
        if (start <= 0)
            start = now;
    }

private:
    int refilled(const RegenRule& rule, std::time_t elapsed) const
    {
        const std::time_t periods = std::max<std::time_t>(0, elapsed) / rule.period;
        return static_cast<int>(std::min<std::time_t>(rule.maximum, stored + periods));
    }
};
