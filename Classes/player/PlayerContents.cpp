/*
 * Tells whether a part of the game is open to the player, and what a level or a map has just
 * opened. The store is gated by a cleared map and the rest by player level; both methods answer
 * with an ST_CONTENTS_INFO that names the gate and its value.
 */
#include "data/BattleChapterInfoMgr.h"
#include "data/Contents.h"
#include "data/PlayerInfoMgr.h"
#include "player/Player.h"

enum E_GATE { GATE_LEVEL = 1, GATE_MAP = 2 };

static ST_CONTENTS_INFO gateByLevel(int contentsType, int chapter, int level)
{
    return {static_cast<std::uint8_t>(contentsType), GATE_LEVEL, chapter, static_cast<std::int16_t>(level)};
}

int Player::storeMap() const
{
    // Once storeMap_ holds a value the lookup isn't asked again. Without a lookup the map is 0,
    // which leaves the store open.
    if (!storeMap_ && storeMapLookup_)
        storeMap_ = storeMapLookup_();
    return storeMap_.value_or(0);
}

bool Player::Check_ContentsOpen_ByContentsType(int contentsType, int id, ST_CONTENTS_INFO* out) const
{
    ST_CONTENTS_INFO info;
    bool isOpen = false;
    if (contentsType == CONTENTS_STORE) {
        const int map = storeMap();
        const ST_MapClear* last = mapProgress_.findLastMapClearInfo(0);
        info = {CONTENTS_STORE, GATE_MAP, map, 0};
        isOpen = map <= 0 || (last && last->mapId >= map);
    } else if (infos_) {
        info = contentsType == CONTENTS_CHAPTER
            ? gateByLevel(CONTENTS_CHAPTER, id, GetBattleChapterInfoMgr()->getOpenLevel_ByChapterID(id))
            : gateByLevel(contentsType, 0,
                GetPlayerInfoMgr()->Get_OpenLevel_ByContentsType(static_cast<std::uint8_t>(contentsType)));
        isOpen = purse.level >= info.level;
    }
    // Filled in for closed contents too, so the caller can show what is still required.
    if (out)
        *out = info;
    return isOpen;
}

bool Player::Get_ContentsOpenInfo_ByOpenType(int gateKind, int mapId, ST_CONTENTS_INFO& out) const
{
    out = {};
    if (gateKind == GATE_MAP) {
        if (mapId <= 0 || mapId != storeMap())
            return false;
        out = {CONTENTS_STORE, GATE_MAP, mapId, 0};
        return true;
    }
    if (gateKind != GATE_LEVEL || !infos_)
        return false;
    const auto level = static_cast<std::int16_t>(purse.level);
    // Zero from a lookup means that nothing opens at this level. A content type goes before a
    // chapter, and just one of them is reported.
    if (const int type = GetPlayerInfoMgr()->Get_OpenContentsType_ByPlayerLevel(level)) {
        out = gateByLevel(type, 0, level);
        return true;
    }
    if (const int chapter = GetBattleChapterInfoMgr()->getOpenChapterID_ByLevel(level)) {
        out = gateByLevel(CONTENTS_CHAPTER, chapter, level);
        return true;
    }
    return false;
}
