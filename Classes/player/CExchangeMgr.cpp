/*
 * Reads and writes two separate tallies per offer id through the same helpers. The const getters
 * leave the maps alone and count a missing record as zero, while the non-const ones create the
 * record they return.
 */
#include "player/CExchangeMgr.h"

#include "data/Lookup.h"

using Statuses = std::map<std::int64_t, CExchangeMgr::ExchangeStatus>;

static int countOf(const CExchangeMgr::ExchangeStatus* status)
{
    return status ? status->count : 0;
}

// An existing record keeps its count, since try_emplace inserts only a missing one. Ids of zero or
// below get null.
static CExchangeMgr::ExchangeStatus* makeStatus(Statuses& statuses, std::int64_t id)
{
    return id > 0 ? &statuses.try_emplace(id, CExchangeMgr::ExchangeStatus{id, 0}).first->second : nullptr;
}

// The id is tested here first because makeStatus returns null for a bad one. A negative count
// changes nothing.
static void setCount(Statuses& statuses, std::int64_t id, int count)
{
    if (id > 0 && count >= 0)
        makeStatus(statuses, id)->count = count;
}

int CExchangeMgr::GetExchangeCount(std::int64_t id) const
{
    return countOf(GetExchangeStatus(id));
}

void CExchangeMgr::SetExchangeCount(std::int64_t id, int count)
{
    setCount(counts_, id, count);
}

CExchangeMgr::ExchangeStatus* CExchangeMgr::GetExchangeStatus(std::int64_t id)
{
    return makeStatus(counts_, id);
}

const CExchangeMgr::ExchangeStatus* CExchangeMgr::GetExchangeStatus(std::int64_t id) const
{
    return entryOf(counts_, id);
}

int CExchangeMgr::GetExchangeLimitCount(std::int64_t id) const
{
    return countOf(GetExchangeLimitStatus(id));
}

void CExchangeMgr::SetExchangeLimitCount(std::int64_t id, int count)
{
    setCount(limitCounts_, id, count);
}

CExchangeMgr::ExchangeStatus* CExchangeMgr::GetExchangeLimitStatus(std::int64_t id)
{
    return makeStatus(limitCounts_, id);
}

const CExchangeMgr::ExchangeStatus* CExchangeMgr::GetExchangeLimitStatus(std::int64_t id) const
{
    return entryOf(limitCounts_, id);
}
