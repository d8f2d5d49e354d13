/*
 * Fills tables of skills, skill slots and prices from XML documents and answers lookups by skill
 * id, slot, rank and level. load runs three readers in turn, while load_skillpoint_chargeInfo
 * reads the recharge prices on its own, so both must run before the lookups have data. The lookups
 * change nothing. GetSkillValue builds on GetSkillInfo, and GetSkillLevelUpTotalPrice on
 * GetSkillLevelUpPrice.
 */
#include "data/SkillInfoMgr.h"

#include "data/Lookup.h"

#include <limits>

bool SkillInfoMgr::load(const char* skillFile, const char* slotFile, const char* priceFile)
{
    // A table that fails ends the chain: the later ones aren't read, while records already stored
    // stay.
    return loadSkills(skillFile) && loadSlots(slotFile) && loadPrices(priceFile);
}

bool SkillInfoMgr::loadSkills(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        ST_SkillInfo& skill = m_skills.emplace_back();
        r.read(FIELD(skill, slSkillUniqueNumber));
        r.read(FIELD(skill, cstrEngName));
        r.read(FIELD(skill, cstrEngScriptName));
        r.read(FIELD(skill, cstrEngScript2Name));
        r.read(FIELD(skill, ucSkillGrade));
        r.read(FIELD(skill, siSkillBattlePower));
        r.read(FIELD(skill, ucSkillRange));
        r.read(FIELD(skill, ucLevelCondition));
        for (int i = 0; i < kSkillEffects; ++i) {
            ST_SkillEffect& effect = skill.effects[i];
            const auto name = [i](const char* stem) { return table::Record::numbered(stem, i + 1); };
            std::string type;
            r.read(name("strValueType").c_str(), type);
            effect.strValueType = skillValueType(type);
            r.read(name("rlDefaultValue").c_str(), effect.rlDefaultValue);
            r.read(name("rlPlusValue").c_str(), effect.rlPlusValue);
            r.read(name("ucScriptValue").c_str(), effect.ucScriptValue);
            r.read(name("ucPassiveSkill").c_str(), effect.ucPassiveSkill);
        }
        // Of two records with one id the later wins here, though the list keeps both. A record
        // without an id lands under 0, which GetSkillInfo refuses to look up.
        m_skillById[skill.slSkillUniqueNumber] = &skill;
    });
}

bool SkillInfoMgr::loadSlots(const char* file)
{
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::uint8_t index = 0;
        // The index goes straight into the array below, so a record without a valid one is
        // skipped; the load goes on with the next.
        if (!r.read("ucSkillIndex", index) || index >= kSkillSlots)
            return;
        ST_SkillLevelInfo& slot = m_slots[index];
        slot.ucSkillIndex = index;
        // A rank enters the reverse map only when the file gives it. If two slots open at the same
        // rank, the later record wins.
        if (r.read(FIELD(slot, ucSkillOpenReinforcementRank)))
            m_slotByRank[slot.ucSkillOpenReinforcementRank] = index;
        if (r.read(FIELD(slot, ucSkillOpenEvolutionRank)))
            m_slotByStar[slot.ucSkillOpenEvolutionRank] = index;
        r.read(FIELD(slot, ssSkillLevelLimit));
        r.readFamily(FIELD(slot, ssSkillLevelLimitPlus_Star));
        for (std::int16_t& limit : slot.ssSkillLevelLimitPlus_Star)
            limit = std::max<std::int16_t>(limit, 0);
    });
}

bool SkillInfoMgr::loadPrices(const char* file)
{
    // Cleared before reading, so a reload that fails leaves no prices and the lookups give 0.
    m_levelUpPrices.clear();
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::int16_t level = 0;
        std::array<std::int32_t, kSkillSlots> prices{};
        r.read("ssSkillLevel", level);
        r.readFamily("siLevelUpPrice", prices);
        m_levelUpPrices[level] = prices;
    });
}

bool SkillInfoMgr::load_skillpoint_chargeInfo(const char* file)
{
    m_chargePrices.clear();
    return table::forEachRecord(file, "root", [this](const table::Record& r) {
        std::int32_t price = 0;
        // The file order is the recharge order: a record without a price leaves no gap, the next
        // one moves up.
        if (r.read("point", price))
            m_chargePrices.push_back(price);
    });
}

const ST_SkillInfo* SkillInfoMgr::GetSkillInfo(std::int32_t id) const
{
    const auto* skill = id >= 1 ? entryOf(m_skillById, id) : nullptr;
    return skill ? *skill : nullptr;
}

float SkillInfoMgr::GetSkillValue(std::int32_t id, std::uint8_t valueType, int level) const
{
    // Just the first passive effect of this type counts. A default of 5 and a plus of 1.5 give 5 +
    // 4 * 1.5 = 11 at level 4.
    if (const ST_SkillInfo* skill = GetSkillInfo(id))
        for (const ST_SkillEffect& effect : skill->effects)
            if (effect.strValueType == valueType && effect.ucPassiveSkill == 1)
                return effect.rlDefaultValue + static_cast<float>(level) * effect.rlPlusValue;
    return 0;
}

const ST_SkillLevelInfo* SkillInfoMgr::GetSkillLevelInfo(std::uint8_t slot) const
{
    return slot < kSkillSlots ? &m_slots[slot] : nullptr;
}

std::int32_t SkillInfoMgr::GetSkillLevelUpPrice(std::uint8_t slot, std::int16_t level) const
{
    const auto* prices = entryOf(m_levelUpPrices, level);
    return prices && slot < kSkillSlots ? (*prices)[slot] : 0;
}

std::int32_t SkillInfoMgr::GetSkillLevelUpTotalPrice(std::uint8_t slot, std::int16_t level, int levels) const
{
    // From level 3, two levels add the prices stored at 3 and 4; a level without a price adds 0.
    // Summed in 64 bits so that the clamp sees the true total before it is narrowed.
    std::int64_t total = 0;
    for (int i = 0; i < levels; ++i)
        total += GetSkillLevelUpPrice(slot, static_cast<std::int16_t>(level + i));
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(total, 0, std::numeric_limits<std::int32_t>::max()));
}

bool SkillInfoMgr::CanUseSkill(std::uint8_t reinforcementRank, std::uint8_t star, std::uint8_t slot) const
{
    if (slot >= kSkillSlots)
        return false;
    const std::uint8_t openRank = m_slots[slot].ucSkillOpenReinforcementRank;
    const std::uint8_t openStar = m_slots[slot].ucSkillOpenEvolutionRank;
    const bool bothSet = openRank != 0 && openStar != 0;
    // Slot 0 may have unset ranks, any other slot stays shut until both are set. A slot with rank
    // 3 and star 2 refuses rank 5 with star 1.
    return (slot == 0 || bothSet) && reinforcementRank >= openRank && star >= openStar;
}

std::uint8_t SkillInfoMgr::getOpenSkillIndexByReinforcementRank(std::uint8_t rank) const
{
    const std::uint8_t* slot = entryOf(m_slotByRank, rank);
    return slot ? *slot : 0;
}

std::uint8_t SkillInfoMgr::getOpenSkillIndexByEvolutionRank(std::uint8_t star) const
{
    const std::uint8_t* slot = entryOf(m_slotByStar, star);
    return slot ? *slot : 0;
}

std::int32_t SkillInfoMgr::getSkillPointChargePrice(int n) const
{
    // Has to come first: without prices the clamp's upper bound would be -1, below its lower one.
    // With three prices, an n of 7 gives the third.
    if (m_chargePrices.empty())
        return 0;
    return m_chargePrices[std::clamp(n, 0, static_cast<int>(m_chargePrices.size()) - 1)];
}
