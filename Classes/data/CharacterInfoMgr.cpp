/*
 * Loads the hero, level, evolution, upgrade-reward, sub-star and avatar tables and answers lookups
 * on them. The main load joins each hero with its equipment rows, notes who wears which item, and
 * adds up the stats and battle power of the equipment grade by grade. It takes the item values
 * from m_items, so the items must be loaded before the heroes. Heroes and levels are found through
 * maps of pointers to the stored records, so those records must not move while more are added.
 */
#include "data/CharacterInfoMgr.h"

#include "data/ItemInfoMgr.h"
#include "data/Lookup.h"

#include <cstring>
#include <span>

namespace {

// Heroes with higher ids are monsters and guests; they may have fewer equipment grades.
constexpr std::int32_t kLastPlayableHero = 99;

void readHero(const table::Record& r, ST_CharacterInfo& hero)
{
    r.read(FIELD(hero, slCharacterUniqueNumber));
    r.read(FIELD(hero, cstrEngName));
    r.read(FIELD(hero, cstrEngScriptName));
    r.read(FIELD(hero, slSoulUniqueNumber));
    r.read(FIELD(hero, ucSoulItemDropType));
    r.read(FIELD(hero, ucStartStarRank));
    r.read(FIELD(hero, ucType));
    r.read(FIELD(hero, ucPosition));
    r.read(FIELD(hero, gender));
    r.read(FIELD(hero, slPower));
    r.read(FIELD(hero, slAgility));
    r.read(FIELD(hero, slIntelligence));
    r.read(FIELD(hero, slLifeForce));
    r.read(FIELD(hero, slPhysicalAttack));
    r.read(FIELD(hero, slMagicAttack));
    r.read(FIELD(hero, ucPhysicalDefenseProbability));
    r.read(FIELD(hero, ucMagicDefenseProbability));
    r.read(FIELD(hero, ucPhysicalFatalAttackProbability));
    r.readFamily(FIELD(hero, rlPlusP));
    r.readFamily(FIELD(hero, rlPlusA));
    r.readFamily(FIELD(hero, rlPlusI));
    r.read(FIELD(hero, skill1));
    r.read(FIELD(hero, skill2));

    // Without a count, four skills are read. A given count is cut to kSkillSlots and written back,
    // so neither the reads below nor later users of the field run past the arrays.
    std::size_t skills = 4;
    if (r.read("ucExtraSkillCount", hero.ucExtraSkillCount))
        skills = hero.ucExtraSkillCount = std::min<std::uint8_t>(hero.ucExtraSkillCount, kSkillSlots);
    r.readFamily("exSkill", std::span(hero.exSkill, skills));
    // Cut to the same length as the skills, so that entry n is the rank needed for skill n.
    r.readFamily("ucExtraSkillMinReinforcementRank", std::span(hero.ucExtraSkillMinReinforcementRank, skills));
    r.read(FIELD(hero, ucpremium));
    r.read(FIELD(hero, ucGachaPriority));
    r.read(FIELD(hero, fReadyScale));
}

}

std::int32_t ST_CharacterInfo::GetEquipItemAccumulateStat(std::uint8_t reinforcementRank, std::uint8_t statType) const
{
    if (statType >= STAT_COUNT || reinforcementRank < 1 || reinforcementRank >= kHeroGrades)
        return 0;
    // Rank counts from 1 and the totals from 0. Rank 1 reads grade 0, and rank 3 reads grade 2,
    // which already holds the sum of grades 0 to 2.
    return equipStats[reinforcementRank - 1][statType];
}

bool CharacterInfoMgr::load(const char* characterFile, const char* equipFile)
{
    pugi::xml_document equipment;
    if (!getDataFileDocument(equipment, equipFile))
        return false;
    // The equipment rows are grouped by hero in one pass, so each hero below finds its own with a
    // single lookup. Rows without a hero number are dropped.
    std::unordered_map<std::int32_t, std::vector<table::Record>> gradesByHero;
    table::forEachChild(equipment.child("root"), nullptr, [&gradesByHero](const table::Record& r) {
        std::int32_t heroId = 0;
        if (r.read("slCharacterUniqueNumber", heroId))
            gradesByHero[heroId].push_back(r);
    });

    return table::forEachRecord(characterFile, "root", [&](const table::Record& record) {
        ST_CharacterInfo& hero = m_heroes.emplace_back();
        readHero(record, hero);
        // A hero without equipment rows gets an empty list here and a count of 0.
        const int rankCount = readEquipment(hero, gradesByHero[hero.slCharacterUniqueNumber]);
        if (hero.slCharacterUniqueNumber <= kLastPlayableHero) {
            // Heroes up to kLastPlayableHero must all have the same number of grade rows. The
            // first count other than 0 sets the mark: if it is 12, a later hero with 11 returns
            // false. Higher ids skip the check.
            if (MAX_RANK_COUNT != 0 && MAX_RANK_COUNT != rankCount)
                return false;
            MAX_RANK_COUNT = rankCount;
        }
        // Needs the item ids that readEquipment() has just filled in.
        accumulateEquipment(hero);
        m_heroById[hero.slCharacterUniqueNumber] = &hero;
        return true;
    });
}

// Returns the number of rows accepted. A row without a grade, or with one of kHeroGrades or more,
// is skipped and not counted, which keeps the index into equipItems in range.
int CharacterInfoMgr::readEquipment(ST_CharacterInfo& hero, const std::vector<table::Record>& grades)
{
    int rankCount = 0;
    for (const table::Record& r : grades) {
        std::uint8_t grade = 0;
        if (!r.read("ucReinforcementRank", grade) || grade >= kHeroGrades)
            continue;
        ++rankCount;
        r.readFamily("slItemUniqueNumber", hero.equipItems[grade]);
        // Heroes without a soul id still get their equipment but are not listed as wearers of it.
        if (hero.slSoulUniqueNumber > 0)
            for (const std::int32_t item : hero.equipItems[grade])
                addWearer(item, hero, grade);
    }
    return rankCount;
}

void CharacterInfoMgr::addWearer(std::int32_t itemId, const ST_CharacterInfo& hero, int grade)
{
    if (itemId < 1 || hero.slCharacterUniqueNumber < 1)
        return;
    // Packs hero and grade into one number: hero 12 at grade 3 becomes 12003. Dividing by 1000
    // gives the hero back and the remainder the grade, which works because grades stay below 1000.
    const std::int32_t wearer = hero.slCharacterUniqueNumber * 1000 + grade;
    std::vector<std::int32_t>& wearers = m_wearers[itemId];
    // A hero can carry the same item in several slots of one grade; it is listed once for that
    // grade.
    if (std::find(wearers.begin(), wearers.end(), wearer) == wearers.end())
        wearers.push_back(wearer);
}

// Each grade starts from the total of the one before and adds its own items. If grade 0 gives 10
// power and grade 1 gives 5, the entries are 10 and 15. Grade 0 adds to what the record already
// holds, so run this once for a freshly read hero.
void CharacterInfoMgr::accumulateEquipment(ST_CharacterInfo& hero) const
{
    for (int grade = 0; grade < kHeroGrades; ++grade) {
        if (grade > 0) {
            std::copy_n(hero.equipStats[grade - 1], static_cast<int>(STAT_COUNT), hero.equipStats[grade]);
            hero.equipBattlePower[grade] = hero.equipBattlePower[grade - 1];
        }
        for (const std::int32_t id : hero.equipItems[grade]) {
            const ST_ItemInfo* item = m_items->GetItemInfo(id);
            // Empty slots and unknown ids add nothing.
            if (!item)
                continue;
            for (int stat = 0; stat < STAT_COUNT; ++stat)
                hero.equipStats[grade][stat] += item->stats[stat];
            hero.equipBattlePower[grade] += item->rlItemBattlePower;
        }
    }
}

bool CharacterInfoMgr::load_character_level(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        ST_CharacterLevelInfo& level = m_levels.emplace_back();
        r.read(FIELD(level, ssLevel));
        r.read(FIELD(level, slAccrueExp));
        r.read(FIELD(level, slNeedExp));
        // Keeps a pointer into m_levels, as the hero map does for m_heroes.
        m_levelByNumber[level.ssLevel] = &level;
    });
}

bool CharacterInfoMgr::load_character_reinforcement_rank_battle_power(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t grade = 0;
        float power = 0;
        // Both values are required; the last row for a grade wins.
        if (!r.require("ucGrade", grade) || !r.require("rlGradeTeamPower", power))
            return false;
        m_gradeTeamPower[grade] = power;
        return true;
    });
}

bool CharacterInfoMgr::load_character_evolutioninfo(const char* file)
{
    m_evolutions.clear();
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        ST_CharacterEvolutionInfo star;
        r.readFamily(FIELD(star, ssSubNeedSoulCount));
        // Negative counts are raised to 0, and subStarSteps ends as the position of the last step
        // that costs souls: counts of 10 and 20 followed only by zeros give 2. A zero between two
        // costs still counts as a step.
        for (std::uint8_t step = 0; step < kSubStars; ++step) {
            star.ssSubNeedSoulCount[step] = std::max<std::int16_t>(star.ssSubNeedSoulCount[step], 0);
            if (star.ssSubNeedSoulCount[step] > 0)
                star.subStarSteps = step + 1;
        }
        if (!r.require(FIELD(star, ucStartRank)) || !r.require(FIELD(star, ssMaxCharacterLevel))
            || !r.require(FIELD(star, ucMaxCharacterReinforcement))
            || !r.require(FIELD(star, ucMaxCharacterWeaponLevel)) || !r.require(FIELD(star, ssNeedSoulCount))
            || !r.require(FIELD(star, slEvolutionUseGameMoney)) || !r.require(FIELD(star, slSummonsUseGameMoney))
            || !r.require(FIELD(star, ssCharacterConvertSoulstoneCount))
            || !r.require(FIELD(star, ssGachaCharacterConvertSoulstoneCount)))
            return false;
        // Keyed by the star the hero starts from; a second row for that star replaces the first.
        m_evolutions[star.ucStartRank] = star;
        return true;
    });
}

bool CharacterInfoMgr::load_character_upgrade_reward(const char* file)
{
    m_upgradeRewards.clear();
    return table::forEachRecord(file, "Root", [this](const table::Record& r) {
        ST_CharacterUpgradeRewardInfo info;
        std::uint8_t pointType = 0;
        std::int16_t value = 0;
        std::int32_t param = 0;
        if (!r.require(FIELD(info, ssEqiupItemExpSumMin)) || !r.require(FIELD(info, ssEqiupItemExpSumMax))
            || !r.require("ucUpgradeReward_PointType", pointType) || !r.require("ssUpgradeReward_PointValue", value)
            || !r.require("siUpgradeReward_PointParam", param))
            return false;
        info.reward = {pointType, value, param};
        // File order is kept because GetCharacter_UpgradeRewardInfo() takes the first range that
        // fits.
        m_upgradeRewards.push_back(info);
        return true;
    });
}

bool CharacterInfoMgr::load_character_substarrankinfo(const char* file)
{
    // Combinations without a row have to read as 0, so the whole table is wiped before loading.
    std::memset(m_subStarStats, 0, sizeof(m_subStarStats));
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t star = 0;
        std::uint8_t subStar = 0;
        // Stars count from 1 and are shifted by one for the index. Sub-stars count from 0, and
        // kSubStars itself is allowed, so a star has kSubStars + 1 entries.
        if (!r.require("ucStarRank", star) || star < 1 || star > kHeroStars || !r.require("ucSubStarRank", subStar)
            || subStar > kSubStars)
            return false;
        readStats(r, m_subStarStats[star - 1][subStar]);
        return true;
    });
}

bool CharacterInfoMgr::loadAvatarXml(const char* file)
{
    // Checked before clearing, so a call without a file name leaves the loaded avatars in place.
    if (!file || !*file)
        return false;
    m_avatars.clear();
    return table::forEachRecord(file, "Root", [this](const table::Record& r) {
        std::int32_t id = 0;
        if (!r.read("id", id))
            return;
        std::int32_t avatar = 0;
        if (r.read("ad", avatar))
            m_avatars[id] = avatar;
        std::string bones;
        // Only texts that contain this marker are kept, and they are stored whole, marker
        // included.
        if (r.read("fn", bones) && bones.find("Fn:unshowBone:") != std::string::npos)
            m_hiddenBones[id] = bones;
    });
}

const ST_CharacterInfo* CharacterInfoMgr::GetCharacterInfo(std::int32_t id) const
{
    const auto* found = entryOf(m_heroById, id);
    return found ? *found : nullptr;
}

const ST_CharacterLevelInfo* CharacterInfoMgr::GetCharacterLevelInfo(std::int16_t level) const
{
    const auto* found = entryOf(m_levelByNumber, level);
    return found ? *found : nullptr;
}

int CharacterInfoMgr::GetLevelByExp(std::int64_t exp) const
{
    // The caller wants only the level, so the two bounds are thrown away.
    std::int64_t accrue = 0;
    std::int64_t need = 0;
    return GetLevelInfoByExp(exp, accrue, need);
}

// The upper end of a level belongs to it, so the first window that holds the experience wins.
int CharacterInfoMgr::GetLevelInfoByExp(std::int64_t exp, std::int64_t& accrue, std::int64_t& need) const
{
    // Expects the levels to be numbered from 1 without gaps; at a gap the missing number itself is
    // returned.
    const int count = GetCharacterLevelInfoCount();
    for (int number = 1; number <= count; ++number) {
        const ST_CharacterLevelInfo* level = GetCharacterLevelInfo(static_cast<std::int16_t>(number));
        if (!level)
            return number;
        // If level 1 starts at 0 and needs 100, 100 experience is still level 1 and 101 goes on to
        // the next window. The sum is made in 64 bits so that it can't overflow.
        if (exp >= level->slAccrueExp && exp <= std::int64_t{level->slAccrueExp} + level->slNeedExp) {
            accrue = level->slAccrueExp;
            need = level->slNeedExp;
            return number;
        }
    }
    // Experience that no window holds gives the last level, and accrue and need keep what the
    // caller put in them.
    return count;
}

const ST_CharacterEvolutionInfo* CharacterInfoMgr::GetCharacterEvolutionInfo(std::uint8_t star) const
{
    return entryOf(m_evolutions, star);
}

void CharacterInfoMgr::GetCharacter_UpgradeRewardInfo(int equipItemExpSum, ST_Point& reward) const
{
    // Reset first, so a sum without a matching range leaves no old reward behind.
    reward.Init();
    if (equipItemExpSum <= 0)
        return;
    for (const ST_CharacterUpgradeRewardInfo& info : m_upgradeRewards) {
        // Both ends belong to the range, and a maximum of 0 means no upper end: a range of 50 to 0
        // fits 50 and everything above.
        if (info.ssEqiupItemExpSumMin <= equipItemExpSum
            && (info.ssEqiupItemExpSumMax == 0 || info.ssEqiupItemExpSumMax >= equipItemExpSum)) {
            reward = info.reward;
            return;
        }
    }
}

float CharacterInfoMgr::GetGradeTeamPower(std::uint8_t grade) const
{
    const float* power = entryOf(m_gradeTeamPower, grade);
    return power ? *power : 0;
}

// Uses the same shift as the loader: star 1 is row 0, while sub-star 0 is a valid column.
std::int32_t CharacterInfoMgr::GetSubStarStat(std::uint8_t star, std::uint8_t subStar, std::uint8_t statType) const
{
    if (star < 1 || star > kHeroStars || subStar > kSubStars || statType >= STAT_COUNT)
        return 0;
    return m_subStarStats[star - 1][subStar][statType];
}

std::int32_t CharacterInfoMgr::getAd_byUnique(std::int32_t id) const
{
    const std::int32_t* avatar = entryOf(m_avatars, id);
    // -1 tells a hero without an avatar entry from one whose entry is 0.
    return avatar ? *avatar : -1;
}

const std::string& CharacterInfoMgr::getUnShowBoneName_byUnique(std::int32_t id) const
{
    // Returned by reference, so the empty answer needs a string that outlives the call.
    static const std::string kNone;
    const std::string* bones = entryOf(m_hiddenBones, id);
    return bones ? *bones : kNone;
}

// Gives the packed number from addWearer(), not a plain hero id. 0 means none; a real entry is at
// least 1000, since hero ids start at 1 there.
std::int32_t CharacterInfoMgr::GetEquipItemTargetCharacter(std::int32_t itemId, int index) const
{
    const auto* wearers = entryOf(m_wearers, itemId);
    const std::int32_t* wearer = wearers ? entryAt(*wearers, index) : nullptr;
    return wearer ? *wearer : 0;
}

// The upper bound for the index above; a hero counts once for each grade in which it wears the
// item.
int CharacterInfoMgr::GetEquipItemTargetCharacterSize(std::int32_t itemId) const
{
    const auto* wearers = entryOf(m_wearers, itemId);
    return wearers ? static_cast<int>(wearers->size()) : 0;
}
