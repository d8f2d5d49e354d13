/*
 * Reads the player level table and the battle loading screens, two separate loads. Level rows stay
 * in file order in a list, with a map from level to position beside it, and two more maps link
 * levels and the contents they open in both directions. The lookups go through these maps and give
 * null or 0 for an unknown key.
 */
#include "data/PlayerInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

bool PlayerInfoMgr::load(const char* file)
{
    m_levelByType.clear();
    m_typeByLevel.clear();
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_PlayerLevelInfo info;
        r.read("ssLevel", info.ssLevel);
        r.read("slAccrueExp", info.slAccrueExp);
        r.read("slNeedExp", info.slNeedExp);
        r.read("ssLevelUpBonusStamina", info.ssLevelUpBonusStamina);
        r.read("ssStaminaMax", info.ssStaminaMax);
        r.read("ssCharacterLevelMax", info.ssCharacterLevelMax);
        r.read("ssPVPWinExp", info.ssPVPWinExp);
        r.read("ssPVPWinPVEExp", info.ssPVPWinPVEExp);
        r.read("ssMysteriousForestWinPVEExp", info.ssMysteriousForestWinPVEExp);

        // Stores a position, not a pointer, because the list may move its elements as it grows. It
        // is taken before the push, so the first row gets 0. If a level repeats, the lookup finds
        // the later row while the list keeps both.
        m_byLevel[info.ssLevel] = m_levels.size();
        m_levels.push_back(info);
        // The top level is recognised by its need of 0, not by being the last row; if several rows
        // have 0, the last of them counts.
        if (info.slNeedExp == 0) {
            m_maxLevel = info.ssLevel;
            m_maxExp = info.slAccrueExp;
        }

        std::uint8_t contentsType = 0;
        r.read("ucOpenContentsType", contentsType);
        if (contentsType != 0) {
            // If type 3 is listed at levels 5 and 9, its opening level is 9, yet both levels still
            // report type 3.
            m_levelByType[contentsType] = info.ssLevel;
            m_typeByLevel[info.ssLevel] = contentsType;
        }
    });
}

bool PlayerInfoMgr::loadBattleLoadingInfo(const char* file)
{
    m_loadingScreens.clear();
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        ST_Battle_Loading_Info info;
        r.read("ucLoadingID", info.ucLoadingID);
        r.read("ucContentsType", info.ucContentsType);
        r.read("ucCashItemType", info.ucCashItemType);
        m_loadingScreens.push_back(info);
    });
}

const ST_PlayerLevelInfo* PlayerInfoMgr::GetPlayerLevelInfo(std::int16_t level) const
{
    const auto* index = entryOf(m_byLevel, level);
    return index ? &m_levels[*index] : nullptr;
}

std::uint8_t PlayerInfoMgr::Get_OpenContentsType_ByPlayerLevel(std::int16_t level) const
{
    const auto* type = entryOf(m_typeByLevel, level);
    return type ? *type : 0;
}

std::int16_t PlayerInfoMgr::Get_OpenLevel_ByContentsType(std::uint8_t type) const
{
    const auto* level = entryOf(m_levelByType, type);
    return level ? *level : 0;
}
