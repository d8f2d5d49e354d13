/*
 * Builds the guards of an underground floor from the game tables, anew at each call. One floor
 * record names the heroes and gives the grade, star, level and skill share that they have in
 * common; guard turns each id into a full hero with equipment and skills.
 */
#include "player/UndergroundTeam.h"

#include "data/CharacterInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "player/Player.h"

static ST_Character guard(const Player& player, int id, const ST_PVPUnderGroundInfo& floor)
{
    ST_Character hero;
    hero.id = id;
    hero.reinforcementRank = floor.character_grade;
    hero.star = floor.character_star;
    hero.level = floor.character_level;
    // The grade indexes the equipment table, so one outside it, like an unknown hero, leaves the
    // slots at their defaults.
    if (const ST_CharacterInfo* info = player.GetCharacterInfoMgr()->GetCharacterInfo(id);
        info && floor.character_grade < kHeroGrades)
        for (int slot = 0; slot < kEquipSlots; ++slot)
            hero.equips[slot].itemId = info->equipItems[floor.character_grade][slot];
    for (int slot = 0; slot < kSkillSlots; ++slot) {
        const ST_SkillLevelInfo* rule = player.GetSkillInfoMgr()->GetSkillLevelInfo(static_cast<std::uint8_t>(slot));
        // Slots that open at a higher grade keep their default level. Otherwise level 50, limit 10
        // and a share of 80 give (50 + 10) * 80 / 100 = 48.
        if (rule && rule->ucSkillOpenReinforcementRank <= floor.character_grade)
            hero.skillLevels[slot] = static_cast<std::int16_t>(
                (floor.character_level + rule->ssSkillLevelLimit) * floor.character_skill / 100);
    }
    return hero;
}

std::optional<std::array<ST_Character, kDeckSize>> undergroundTeam(const Player& player, int floor)
{
    const CPVPUnderGroundInfoMgr* table = player.GetPVPUnderGroundInfoMgr();
    const ST_PVPUnderGroundInfo* info
        = table ? table->GetPVPUnderGroundInfo(static_cast<std::int16_t>(floor)) : nullptr;
    if (!info)
        return {};
    std::array<ST_Character, kDeckSize> team{};
    for (std::size_t place = 0; place < team.size(); ++place)
        if (info->character_id[place] > 0)
            team[place] = guard(player, info->character_id[place], *info);
    return team;
}
