// What the script of a battle learns about it, as a Lua table.
#include "GameContext.h"
#include "engine/script/Binding.h"
#include "lua/Utils.h"

namespace {

// Only the kinds whose table differs from the rest; ucBattleType may hold other numbers.
enum Kind : std::uint8_t { Tower = 8, Forest = 11, GuildRaid = 16, GuildWar = 22 };

// Sets a field of the table on top of the stack. The pushed value lies above the table, hence the
// -2, and lua_setfield takes it off again, so the stack ends as high as it began.
template <class Value>
void set(lua_State* state, const char* name, const Value& value)
{
    engine::lua::push(state, value);
    lua_setfield(state, -2, name);
}

// Some of the numbers count for the next battle only.
template <class Value>
void setOnce(lua_State* state, const char* name, Value& value, Value after)
{
    set(state, name, static_cast<int>(std::exchange(value, after)));
}

// Pairs each key of a hero's table with the float member behind it, so that setHero needs one
// loop. The keys are what the script sees, so a changed spelling here needs the same change there.
constexpr struct {
    const char* name;
    float BattleEnterCharacterData::*value;
} kStats[] = {
    {"m_power", &BattleEnterCharacterData::rlPower},
    {"m_agility", &BattleEnterCharacterData::rlAgility},
    {"m_intelligence", &BattleEnterCharacterData::rlIntelligence},
    {"m_life", &BattleEnterCharacterData::rlLifeForce},
    {"m_skillEnergy", &BattleEnterCharacterData::rlSkillEnegy},
    {"m_phygicAttack", &BattleEnterCharacterData::rlPhysicalAttack},
    {"m_magicAttack", &BattleEnterCharacterData::rlMagicAttack},
    {"m_phygicDefence", &BattleEnterCharacterData::rlPhysicalDefenseProbability},
    {"m_magicDefence", &BattleEnterCharacterData::rlMagicDefenseProbability},
    {"m_phygicCritical", &BattleEnterCharacterData::rlPhysicalFatalAttackProbability},
    {"m_magicCritical", &BattleEnterCharacterData::rlMagicFatalAttackProbability},
    {"m_bs", &BattleEnterCharacterData::rlBloodsucking},
    {"m_apdp", &BattleEnterCharacterData::rlAvoidancePhysicalDefenseProbability},
    {"m_amdp", &BattleEnterCharacterData::rlAvoidanceMagicDefenseProbability},
    {"m_ssp", &BattleEnterCharacterData::rlSideStepProbability},
    {"m_lab", &BattleEnterCharacterData::rlLifeForceAfterBattle},
    {"m_eab", &BattleEnterCharacterData::rlEnergyAfterBattle},
    {"m_mep", &BattleEnterCharacterData::rlMinusEnergyProbability},
    {"m_mvp", &BattleEnterCharacterData::rlRemedialValueProbability},
    {"m_pdp", &BattleEnterCharacterData::rlDamagePlusPercent},
    {"m_medp", &BattleEnterCharacterData::rlEnemyDamageMinusPercent},
    {"m_pdpc", &BattleEnterCharacterData::rlDamagePlusPercent_CounterType},
    {"m_medpc", &BattleEnterCharacterData::rlEnemyDamageMinusPercent_CounterType},
};

// The first one stands for the plain attack, which every hero has.
std::vector<int> skillLevels(const BattleEnterCharacterData& hero)
{
    std::vector<int> levels = {1};
    for (const int level : hero.skillLevels) {
        // The first slot without a level ends the list, whatever follows it: levels 3, 2, 0, 5
        // give {1, 3, 2}.
        if (level <= 0)
            break;
        levels.push_back(level);
    }
    return levels;
}

void setLifeLeft(lua_State* state, const BattleEnterCharacterData& hero)
{
    // A negative life means a full one. The field is then left out and reads as nil in the script,
    // while 0 is passed on as a real value.
    if (hero.CurLifeForce >= 0)
        set(state, "m_curLife", hero.CurLifeForce);
}

// Expects the hero's table on top of the stack, where pushTeam has put it with its m_id already
// set.
void setHero(lua_State* state, const BattleEnterCharacterData& hero, int kind)
{
    set(state, "m_grade", hero.ucReinforcementRank);
    set(state, "m_star", hero.ucStarRank);
    set(state, "m_level", hero.ssAvatarLevel);
    // stat.value is a pointer to a member, so hero.*stat.value reads that member from this hero.
    for (const auto& stat : kStats)
        set(state, stat.name, hero.*stat.value);
    if (kind == Tower || kind == Forest || kind == GuildWar) // wounds last
        setLifeLeft(state, hero);
    set(state, "m_triggerRemainCount", hero.ssSkillRemainCount);
    set(state, "m_sl", skillLevels(hero));
}

// An array of one table for each hero from the front; false and nothing pushed for an empty side.
template <class Fill>
bool pushTeam(lua_State* state, const BattleEnterData::Team& team, Fill fill)
{
    // A negative id marks an empty slot. The count is then taken as the length of the front part,
    // so a team must have no gaps: ids 7, -1, 9 count as 2, and slots 0 and 1 would be sent.
    const auto count =
        std::count_if(team.begin(), team.end(), [](const auto& hero) { return hero.slCharacterUniqueNumber >= 0; });
    if (count == 0)
        return false;
    lua_createtable(state, static_cast<int>(count), 0);
    for (int i = 0; i < count; ++i) {
        const BattleEnterCharacterData& hero = team[static_cast<std::size_t>(i)];
        // The 32 only reserves room; the table can grow beyond it.
        lua_createtable(state, 0, 32);
        set(state, "m_id", hero.slCharacterUniqueNumber);
        // fill works on the hero's table and must leave the stack as it found it, because
        // lua_rawseti expects that table on top and the array right below.
        fill(hero);
        lua_rawseti(state, -2, i + 1);
    }
    // The array stays on the stack, and the caller has to store it.
    return true;
}

void setDrops(lua_State* state, const char* name, const std::vector<_ENEMY_DROP_ITEM>& drops)
{
    // No drops still give an empty table, whereas pushTeam pushes nothing for an empty side.
    lua_createtable(state, static_cast<int>(drops.size()), 0);
    for (std::size_t i = 0; i < drops.size(); ++i) {
        const _ENEMY_DROP_ITEM& enemy = drops[i];
        // Bounded by the array, so that a larger itemCount can't lead past its end. m_count tells
        // the number of items listed, not the number claimed.
        const int count = std::min<int>(enemy.itemCount, static_cast<int>(enemy.items.size()));
        lua_createtable(state, 0, 3);
        set(state, "m_id", enemy.enemyId);
        set(state, "m_count", count);
        // The stack now holds the list of drops, the enemy and the enemy's items, and in the inner
        // loop one item on top. Each lua_rawseti or lua_setfield below takes off the topmost
        // table, so the order of these calls can't change.
        lua_createtable(state, count, 0);
        for (int item = 0; item < count; ++item) {
            lua_createtable(state, 0, 2);
            set(state, "m_id", enemy.items[static_cast<std::size_t>(item)].itemId);
            set(state, "m_count", enemy.items[static_cast<std::size_t>(item)].count);
            lua_rawseti(state, -2, item + 1);
        }
        lua_setfield(state, -2, "m_item");
        lua_rawseti(state, -2, static_cast<int>(i) + 1);
    }
    lua_setfield(state, -2, name);
}

void setBuffs(lua_State* state, const BattleEnterData::BuffFlags& buffs, const char* side)
{
    // Types count from 1: the first flag becomes "bOnBuffType1" for the own side and
    // "bOnBuffType1_Enemy" for the other.
    for (std::size_t i = 0; i < buffs.size(); ++i)
        set(state, ("bOnBuffType" + std::to_string(i + 1) + side).c_str(), buffs[i]);
}

}

// Builds the table on the engine's stack and stores it as a global. The helpers write into
// whatever lies on top, so each has to leave this table there. Reading uses things up: the values
// given once and the prologue flag are reset, so a second call for the same battle yields a
// different table.
bool Utils::getBattleEnterData(const char* name)
{
    const engine::ScriptEngine* scripts = engine::ScriptEngine::current();
    if (!scripts)
        return false;
    lua_State* state = scripts->state();
    const BattleEnterData& data = battle();
    lua_createtable(state, 0, 48);

    set(state, "battleType", data.ucBattleType);
    set(state, "count", data.ucCharacterCount);
    set(state, "map", data.slMapUniqueNumber);
    set(state, "starCount", data.ucStarCount);
    set(state, "isShowEpisode", data.ucShowEpisode);
    set(state, "isFirstTutorialMap", data.ucFirstTutorialMap);
    set(state, "mapFile", data.MapFileName);
    set(state, "enemyNickName", data.EnemyNickName);
    set(state, "enemyProfileImageUniqueNumber", data.EnemyProfileImageUniqueNumber);
    set(state, "enemyProfileFrameIndex", data.EnemyProfileFrameIndex);
    set(state, "myNickName", data.MyNickName);
    set(state, "myProfileImageUniqueNumber", data.MyProfileImageUniqueNumber);
    set(state, "myProfileFrameIndex", data.MyProfileFrameIndex);
    set(state, "siMercenaryCharacterUnique", data.siMercenaryCharacterUniqueNumber);
    // These arrive as the numbers 0 and 1. In Lua 0 counts as true, so a script has to compare
    // them.
    setOnce(state, "bDisplayLoading", displaysLoading, false);
    setOnce(state, "bEnableBGEffect", hasBackgroundEffects, true);
    setOnce(state, "bEnableBGRes50", halvesBackground, false);
    setOnce(state, "bForestGold", forestHasGold, true);
    setBuffs(state, data.ownBuffs, "");
    setBuffs(state, data.enemyBuffs, "_Enemy");
    set(state, "strDefaultFontName", GameContext::getCtx()->getCurLocale_DefaultFontName());

    // Taken and cleared in one step, or the next battle's table would lack its fighters too. The
    // general fields above are filled in for a prologue as well, from whatever the record holds.
    if (std::exchange(isPrologue, false)) {
        set(state, "isPrologue", 1);
        setOnce(state, "bReplay", isReplay, false);
    } else {
        getBattleEnterCharacterData(state);
        getBattleEnterDropItemData(state);
        if (data.ucBattleType == GuildRaid)
            getBattleEnterGuildDropItemData(state);
        getPVPBattleEnterCharacterData(state);
    }
    // Also takes the table off the stack, which is then as it was at the start.
    lua_setglobal(state, name ? name : "g_cd");
    return true;
}

bool Utils::getBattleEnterCharacterData(lua_State* state) const
{
    const BattleEnterData& data = record_->data;
    // With no own heroes nothing lies on the stack to be stored, and the two keys are left out as
    // well.
    if (!pushTeam(state, data.own, [&](const auto& hero) { setHero(state, hero, data.ucBattleType); }))
        return false;
    // Has to come before the keys: it takes the array off, so that they land in the battle's table
    // and not in the array.
    lua_setfield(state, -2, "char");
    set(state, "m_ssShiftKey", shiftKey);
    set(state, "m_ssKey", keyText);
    return true;
}

void Utils::getPVPBattleEnterCharacterData(lua_State* state) const
{
    const BattleEnterData& data = record_->data;
    // The player's number is repeated in the table of each enemy, next to its m_id.
    const bool hasEnemies = pushTeam(state, data.enemies, [&](const BattleEnterCharacterData& hero) {
        set(state, "enemyPlayerUniqueNumber", data.EnemyPlayerUniqueNumber);
        if (data.ucBattleType == GuildRaid)
            setLifeLeft(state, hero); // the boss: the rest stands in the map file
        else
            setHero(state, hero, data.ucBattleType);
    });
    if (!hasEnemies)
        return;
    // Takes the array off first, so that towerStep goes into the battle's table. Without enemies
    // there is no towerStep either.
    lua_setfield(state, -2, "enemy");
    set(state, "towerStep", towerLevel);
}

void Utils::getBattleEnterDropItemData(lua_State* state) const
{
    setDrops(state, "di", record_->data.drops);
}

void Utils::getBattleEnterGuildDropItemData(lua_State* state) const
{
    // Has the same shape as "di"; getBattleEnterData asks for it only in a guild raid.
    setDrops(state, "gdi", record_->data.guildDrops);
}
