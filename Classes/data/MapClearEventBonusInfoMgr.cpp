/*
 * Reads the bonus points and boss id of single maps from a record file and hands them out by map
 * id.
 */
#include "data/MapClearEventBonusInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

namespace {

bool readPoint(const table::Record& r, int number, ST_MapClearEventBonusPoint& point)
{
    using table::Record;
    if (!r.require(Record::numbered("ucPointType", number).c_str(), point.type)
        || !r.require(Record::numbered("siPointValue", number).c_str(), point.value))
        return false;
    point.value = std::max(point.value, 0);
    return r.readList(Record::numbered("siPointParam", number).c_str(), point.params);
}

}

bool CMapClearEventBonusInfoMgr::Init(const char* fileName)
{
    // A reload replaces the old table, so pointers handed out earlier become invalid.
    m_bonuses.clear();
    return table::forEachRecord(fileName, "root", "item", [&](const table::Record& r) {
        std::int32_t mapId = 0;
        ST_MapClearEventBonusInfo info;
        if (!r.require("map_id", mapId))
            return false;
        r.read("siboss_id", info.siboss_id);
        // The running count doubles as the attribute number, 0 to 2, and ends at 3; a point that
        // cannot be read refuses the record.
        for (ST_MapClearEventBonusPoint& point : info.points)
            if (!readPoint(r, info.count++, point))
                return false;
        // For a repeated map id the first record stays.
        m_bonuses.emplace(mapId, info);
        return true;
    });
}

const ST_MapClearEventBonusInfo* CMapClearEventBonusInfoMgr::GetMapClearEventBonusInfo(std::int32_t mapId) const
{
    return mapId >= 1 ? entryOf(m_bonuses, mapId) : nullptr;
}
