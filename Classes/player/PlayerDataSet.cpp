/*
 * Puts a player straight into a wanted state: level and balances, one hero, one item stack, or all
 * maps cleared. Nothing is paid or earned on the way. Each method checks its arguments against the
 * data tables and returns false on a bad one before it changes the player.
 */
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/WeaponInfoMgr.h"
#include "player/Player.h"

bool Player::DataSet_Player(int playerLevel, int stamina, int gameMoney, int crystals)
{
    const PlayerInfoMgr* levels = GetPlayerInfoMgr();
    const auto* info = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(playerLevel)) : nullptr;
    if (playerLevel <= 0 || stamina < 0 || gameMoney < 0 || crystals < 0 || !info)
        return false;
    // Experience is set to the total at which the level begins, and the level is then derived from
    // it, so the two agree.
    purse.exp = info->slAccrueExp;
    purse.level = GetLevelByExp(purse.exp);
    purse.gameMoney = gameMoney;
    purse.crystals = crystals;
    purse.stamina.stored = stamina;
    // Below the maximum it would read as 0 while the clock stands.
    purse.stamina.startIfStopped(getCurrentTimeT());
    UpdateStamina();
    return true;
}

bool Player::DataSet_Character(int id, int level, int star, int rank,
    const std::array<std::int16_t, kSkillSlots>& skills, bool equip, int weaponLevel, bool& isEquipChanged)
{
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const ST_CharacterInfo* info = id > 0 && heroes ? heroes->GetCharacterInfo(id) : nullptr;
    const auto* levelInfo =
        info && level > 0 ? heroes->GetCharacterLevelInfo(static_cast<std::int16_t>(level)) : nullptr;
    // Ranks run from 0 to kHeroGrades - 1, and stars from the hero's own starting star to
    // kHeroStars inclusive.
    if (!levelInfo || rank < 0 || rank >= kHeroGrades || star < info->ucStartStarRank || star > kHeroStars
        || weaponLevel < 0 || weaponLevel > GetWeaponInfoMgr()->GetMaxWeaponLevel())
        return false;

    isEquipChanged = equip;
    ST_Character* hero = GetCharacter(id);
    if (hero) {
        // Another rank takes off all equipment, which is reported as a change even when no new
        // equipment was asked for.
        if (hero->reinforcementRank != rank) {
            isEquipChanged = true;
            std::fill(std::begin(hero->equips), std::end(hero->equips), ST_EquipItem{});
        }
        std::fill(std::begin(hero->weaponOptions), std::end(hero->weaponOptions), ST_WeaponOption{});
    } else {
        ST_Character created;
        if (!CreateNewCharacter(id, heroes, created) || !Add_Character(created))
            return false;
        // The hero is fetched again because created is a local; the values below must go into the
        // one the player owns.
        hero = GetCharacter(id);
    }

    hero->reinforcementRank = static_cast<std::uint8_t>(rank);
    hero->star = static_cast<std::uint8_t>(star);
    hero->level = static_cast<std::int16_t>(level);
    hero->exp = levelInfo->slAccrueExp;
    hero->weaponLevel = static_cast<std::uint8_t>(weaponLevel);
    // Runs after rank and star are set, since they decide which slots are open. An open slot has
    // at least level 1 and a closed one 0, whatever was passed in.
    for (int slot = 0; slot < kSkillSlots; ++slot) {
        const bool isOpen =
            GetSkillInfoMgr()->CanUseSkill(hero->reinforcementRank, hero->star, static_cast<std::uint8_t>(slot));
        hero->skillLevels[slot] = isOpen ? std::max<std::int16_t>(skills[slot], 1) : std::int16_t{0};
    }
    for (int slot = 0; equip && slot < kEquipSlots; ++slot) {
        int item = 0;
        ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(id, slot, item);
        const ST_ItemInfo* itemInfo = GetItemInfoMgr()->GetItemInfo(item);
        // An unknown item, or one whose minimum level is above the hero's, leaves the slot as it
        // is.
        if (itemInfo && itemInfo->slEquipMinLevel <= level)
            hero->equips[slot] = {item, 0};
    }
    return true;
}

bool Player::DataSet_Item(int id, int count)
{
    if (id <= 0 || count <= 0 || !GetItemInfoMgr() || !GetItemInfoMgr()->GetItemInfo(id) || !items_.hasStackFor(id))
        return false;
    // Limited before the narrowing to 16 bits; a plain cast would turn 70000 into 4464.
    items_.SetItem({id, static_cast<std::int16_t>(std::min(count, ItemMgr::kMaxCount))}, id);
    return true;
}

bool Player::DataSet_MapClearAll(std::vector<int>& mapIds)
{
    if (!GetMapInfoMgr())
        return false;
    std::vector<std::int32_t> all;
    GetMapInfoMgr()->InsertMapUniqueNumberList(all);
    // Maps already cleared keep their records. mapIds gains just the newly added ones, behind
    // whatever it already holds.
    for (const int id : all)
        if (!mapProgress_.findMapClearInfo(id)) {
            mapProgress_.pushMapClearInfo({id, 1, 0, 0});
            mapIds.push_back(id);
        }
    return true;
}
