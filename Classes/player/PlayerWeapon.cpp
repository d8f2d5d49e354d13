/*
 * Raises the weapons of heroes and adds or removes their options. Each action takes two calls: the
 * Can method checks the conditions, names the price and, for upgrades, draws the random result;
 * the second method takes the payment and writes the result it is handed. The caller therefore has
 * to carry price and outcome unchanged from the first call to the second. Options are added one
 * level at a time and removed from the highest down.
 */
#include "data/ItemInfoMgr.h"
#include "data/WeaponInfoMgr.h"
#include "player/Player.h"

static std::uint8_t byte(int value)
{
    // Out-of-range levels become 0 instead of wrapping: 257 cut to eight bits would pass for level
    // 1.
    return value > 0 && value <= kWeaponOptions ? static_cast<std::uint8_t>(value) : 0;
}

int Player::CanWeaponUpgrade(int id, std::span<const ST_Item> materials, int& money, bool& isSuccess) const
{
    enum { REFUSED, OK, MONEY_MISSING };

    money = 0;
    isSuccess = false;
    const WeaponInfoMgr* weapons = GetWeaponInfoMgr();
    const ST_Character* hero = GetCharacter(id);
    if (materials.empty() || !weapons || !hero || hero->weaponLevel >= weapons->GetMaxWeaponLevel())
        return REFUSED;
    const std::uint8_t next = byte(hero->weaponLevel + 1);
    // Set before the check, so the caller learns the price even when the money is missing.
    money = weapons->GetWeaponUpgradeNeedGameMoney(next);
    if (!canPay(POINT_GAME_MONEY, money))
        return MONEY_MISSING;

    // Checked in the same merged form in which WeaponUpgrade later pays.
    const ItemPlan plan = mergeItems(materials);
    std::int64_t power = 0;
    for (const auto& [item, count] : plan) {
        if (count < 1 || !GetItemInfoMgr()->IsSameTypeItem(ITEM_WEAPON_UPGRADE, item))
            return REFUSED;
        power += Get_Item_ReinforcementExp(item, count);
    }
    // A need of 0 has to be refused here, because it is the divisor of the draw below.
    const int needed = weapons->GetWeaponUpgradeNeedPowernite(next);
    if (needed <= 0 || !canPay(plan))
        return REFUSED;
    // The chance is power over need: with a need of 200 and a power of 50 the draw gives 0 to 199
    // and succeeds below 50, about one time in four. A power equal to the need or above can't
    // fail.
    isSuccess = lrand48() % needed < power;
    return OK;
}

bool Player::WeaponUpgrade(int id, std::span<const ST_Item> materials, int money, bool isSuccess)
{
    ST_Character* hero = GetCharacter(id);
    // The money is only checked here and the items are paid last in the condition, so a lack of
    // money doesn't cost materials.
    if (!hero || !canPay(POINT_GAME_MONEY, money) || !pay(mergeItems(materials)))
        return false;
    // Money and materials are gone whether or not the upgrade succeeded.
    pay(POINT_GAME_MONEY, money);
    if (isSuccess)
        ++hero->weaponLevel;
    return true;
}

int Player::CanWeaponOptionUpgrade(int id, int optionLevel, int& crystals, int& statType, int& value) const
{
    enum { REFUSED, OK, LEVEL_CLOSED, CRYSTALS_MISSING };

    crystals = statType = value = 0;
    const WeaponInfoMgr* weapons = GetWeaponInfoMgr();
    const ST_Character* hero = GetCharacter(id);
    if (!weapons || !hero)
        return REFUSED;
    // With options up to level 3 and a weapon of level 5, only 4 is open; with a weapon of level
    // 3, none is.
    if (optionLevel != hero->GetMaxWeaponOptionLevel() + 1 || optionLevel > hero->weaponLevel)
        return LEVEL_CLOSED;
    const ST_WeaponUpgradeInfo* info = weapons->GetWeaponUpgradeInfo(byte(optionLevel));
    if (!info)
        return REFUSED;
    crystals = info->ssOptionAddNeedCrystal;
    if (!canPay(POINT_CRYSTAL, crystals))
        return CRYSTALS_MISSING;

    std::vector<int> candidates;
    // A stat takes part only with a positive minimum and a maximum not below it, which also keeps
    // the divisor of the value draw above 0.
    for (int stat = 0; stat < STAT_COUNT; ++stat)
        if (info->optionMin[stat] > 0 && info->optionMax[stat] >= info->optionMin[stat])
            candidates.push_back(stat);
    if (candidates.empty())
        return REFUSED;
    statType = candidates[static_cast<std::size_t>(lrand48()) % candidates.size()];
    const int least = info->optionMin[statType];
    // Both ends are included: 3 to 7 gives 3 plus a draw of 0 to 4.
    value = least + static_cast<int>(lrand48() % (info->optionMax[statType] - least + 1));
    return OK;
}

bool Player::WeaponOptionUpgrade(int id, int crystals, int optionLevel, int statType, int value)
{
    ST_Character* hero = GetCharacter(id);
    // The payment stands last, so a bad hero or level costs nothing.
    if (!hero || optionLevel < 1 || optionLevel > kWeaponOptions || !pay(POINT_CRYSTAL, crystals))
        return false;
    hero->weaponOptions[optionLevel - 1] = {static_cast<std::uint8_t>(statType), static_cast<std::int16_t>(value)};
    return true;
}

int Player::CanWeaponOptionDelete(int id, int optionLevel, int& crystals) const
{
    // The codes differ from those of CanWeaponOptionUpgrade: missing crystals are 2 here and 3
    // there.
    enum { REFUSED, OK, CRYSTALS_MISSING, NOT_THE_LAST };

    crystals = 0;
    const WeaponInfoMgr* weapons = GetWeaponInfoMgr();
    const ST_Character* hero = GetCharacter(id);
    if (!weapons || !hero || optionLevel < 1 || optionLevel > kWeaponOptions)
        return REFUSED;
    if (optionLevel != hero->GetMaxWeaponOptionLevel())
        return NOT_THE_LAST;
    if (hero->weaponOptions[optionLevel - 1].value < 1 || !weapons->GetWeaponUpgradeInfo(byte(optionLevel)))
        return REFUSED;
    crystals = weapons->GetWeaponOptionAddNeedCrystal(byte(optionLevel));
    return canPay(POINT_CRYSTAL, crystals) ? OK : CRYSTALS_MISSING;
}

bool Player::WeaponOptionDelete(int id, int crystals, int optionLevel, int& oldStatType, int& oldValue)
{
    oldStatType = oldValue = 0;
    ST_Character* hero = GetCharacter(id);
    if (!hero || optionLevel < 1 || optionLevel > kWeaponOptions || !pay(POINT_CRYSTAL, crystals))
        return false;
    // The old values are copied out before the slot is emptied, as the option is a reference into
    // the hero.
    ST_WeaponOption& option = hero->weaponOptions[optionLevel - 1];
    oldStatType = option.statType;
    oldValue = option.value;
    option = {};
    return true;
}
