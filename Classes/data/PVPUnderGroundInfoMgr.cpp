/*
 * Loads the enemy teams of the tower into a map keyed by floor index and looks them up there. A
 * row is checked in full before it is stored; missing or out-of-range numbers reject it, while an
 * unknown drop only blanks its entry.
 */
#include "data/PVPUnderGroundInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

namespace {

// Counts up before building each name, so the five ids come from character_01_id to
// character_05_id. The grade is the one value here that may be 0.
bool readHeroes(const table::Record& r, ST_PVPUnderGroundInfo& info)
{
    int number = 0;
    for (std::int32_t& id : info.character_id)
        if (!r.require(("character_0" + std::to_string(++number) + "_id").c_str(), id) || id < 1)
            return false;
    return r.require("character_level", info.character_level) && info.character_level >= 1
        && r.require("character_star", info.character_star) && info.character_star != 0
        && r.require("character_grade", info.character_grade) && r.require("character_skill", info.character_skill)
        && info.character_skill != 0;
}

}

bool CPVPUnderGroundInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_PVPUnderGroundInfo info;
        std::uint8_t type = 0;
        std::int32_t id = 0;
        std::int32_t amount = 0;
        if (!r.require("index", info.index) || info.index < 1 || !readHeroes(r, info)
            || !r.require("dropitem_type", type) || !r.require("dropitem_id", id)
            || !r.require("dropitem_amount", amount) || amount < 1 || !r.require("player_exp", info.player_exp)
            || info.player_exp < 0 || !r.require("character_exp", info.character_exp) || info.character_exp < 0)
            return false;
        info.dropitem = table::makePoint(type, amount, id);
        const bool dropIsKnown = type >= 1 && type <= POINT_TYPE_MAX && id >= 0;
        // A floor with an unknown drop keeps its key but gets a default entry, with index and hero
        // ids 0. Lookups then return a non-null pointer to it, and it still counts as a floor. A
        // repeated index replaces the earlier entry.
        m_floors[info.index] = dropIsKnown ? info : ST_PVPUnderGroundInfo{};
        return true;
    });
}

const ST_PVPUnderGroundInfo* CPVPUnderGroundInfoMgr::GetPVPUnderGroundInfo(std::int16_t index) const
{
    return entryOf(m_floors, index);
}
