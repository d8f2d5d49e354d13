#pragma once

#include <cstdint>
#include <map>

// How often the player used each exchange offer: today, and against the offer's limit.
class CExchangeMgr {
public:
    struct ExchangeStatus {
        std::int64_t id = 0;
        int count = 0;
    };

    int GetExchangeCount(std::int64_t id) const;
    void SetExchangeCount(std::int64_t id, int count);
    ExchangeStatus* GetExchangeStatus(std::int64_t id); // creates an empty record
    const ExchangeStatus* GetExchangeStatus(std::int64_t id) const;

    int GetExchangeLimitCount(std::int64_t id) const;
    void SetExchangeLimitCount(std::int64_t id, int count);
    ExchangeStatus* GetExchangeLimitStatus(std::int64_t id); // creates an empty record
    const ExchangeStatus* GetExchangeLimitStatus(std::int64_t id) const;

    void ExchangeCountClear() { counts_.clear(); }
    void ExchangeLimitCountClear() { limitCounts_.clear(); }

private:
    std::map<std::int64_t, ExchangeStatus> counts_;
    std::map<std::int64_t, ExchangeStatus> limitCounts_;
};
