/*
 * Divides a raid boss's life among its phases and tells which phase and life line a given life
 * lies in. splitBossLife must run once the boss life and all phases are set, since the range
 * checks and line counts read the limits it writes. The phase queries go through phaseOf, and
 * drops are rolled with one factor for all candidates.
 */
#include "data/RaidMapInfo.h"

#include "data/DropRoll.h"

namespace {

std::uint8_t rollWithFactor(const DropGroups& groups, std::int32_t phaseId, ST_EnemyDropItem& out, std::int16_t factor)
{
    return rollDrops(groups, phaseId, out, [&](std::int32_t) { return std::optional(factor); });
}

}

std::uint8_t CPhaseInfo::getEnemyDropItemList(ST_EnemyDropItem& out, std::int16_t factor) const
{
    return rollWithFactor(m_dropItems, getId(), out, factor);
}

std::uint8_t CPhaseInfo::getEnemyDropItemList_Guild(ST_EnemyDropItem& out, std::int16_t factor) const
{
    return rollWithFactor(m_guildDropItems, getId(), out, factor);
}

std::uint8_t CPhaseInfo::CalLifeLineNum(std::int64_t life) const
{
    const std::int64_t left = life - m_minLife;
    if (left < 0 || m_lifeline <= 0)
        return 0;
    // Rounds up, so a partly used line counts: 250 life above the phase's end with lines of 100
    // gives 3.
    return static_cast<std::uint8_t>(left / m_lifeline + (left % m_lifeline != 0));
}

void CRaidMapInfo::splitBossLife()
{
    const auto count = static_cast<std::int64_t>(m_phases.size());
    if (count == 0)
        return;
    const std::int64_t share = m_raidBossLife / count;
    m_maxDamage = static_cast<std::int32_t>(share);
    // Starts from the rounded total so that the last phase ends at exactly 0. A life of 1000 in 3
    // phases gives shares of 333 and the ranges 999-666, 666-333 and 333-0, the lower end
    // excluded.
    std::int64_t upper = share * count;
    for (CPhaseInfo& phase : m_phases) {
        // At least 1, as a share below 10 would otherwise give lines of length 0 and no line
        // count.
        phase.setLifeline(std::max<std::int64_t>(share / 10, 1));
        phase.setLife(share);
        phase.setMaxLife(upper);
        upper -= share;
        phase.setMinLife(upper);
    }
}

std::int32_t CRaidMapInfo::getGuildDropItemUniqueNumber(int index) const
{
    const std::int32_t* id = entryAt(m_guildDropItems, index);
    return id ? *id : 0;
}

void CRaidMapInfo::AddGuildDropItemUniqueNumber(std::int32_t itemId)
{
    // Ids below 1 are ignored, which keeps 0 free to mean no item in the getter; repeats are
    // dropped too.
    if (itemId >= 1 && std::find(m_guildDropItems.begin(), m_guildDropItems.end(), itemId) == m_guildDropItems.end())
        m_guildDropItems.push_back(itemId);
}

std::int64_t CRaidMapInfo::CalPhaseMinLife(int phaseIndex) const
{
    std::int64_t life = 0;
    // Takes a position in the list, not a phase id. An index of -1 adds up all phases, and the
    // last one gives 0.
    for (std::size_t i = static_cast<std::size_t>(std::max(phaseIndex + 1, 0)); i < m_phases.size(); ++i)
        life += m_phases[i].getLife();
    return life;
}

// The shares round down, so an untouched boss has a little more life than the first phase reaches: it counts as
// the top of that phase.
const CPhaseInfo* CRaidMapInfo::phaseOf(std::int64_t& life) const
{
    // Changes the caller's variable on purpose, so that the line count that follows uses the
    // capped life too.
    if (!m_phases.empty())
        life = std::min(life, m_phases.front().getMaxLife());
    for (const CPhaseInfo& phase : m_phases)
        if (phase.isPhaseLifeRange(life))
            return &phase;
    return nullptr;
}

std::uint8_t CRaidMapInfo::CalPhaseNum(std::int64_t life) const
{
    const CPhaseInfo* phase = phaseOf(life);
    return phase ? phase->getId() : 0;
}

void CRaidMapInfo::CalPhase(std::int64_t life, std::uint8_t& phaseId, std::uint8_t& lineCount) const
{
    if (const CPhaseInfo* phase = phaseOf(life)) {
        phaseId = phase->getId();
        lineCount = phase->CalLifeLineNum(life);
    }
}

bool CRaidMapInfo::isPhaseOver(std::int64_t lifeBefore, std::int64_t life) const
{
    // Phases are compared by id, so ids must differ within a map. The test for 0 comes first
    // because two dead values would otherwise compare as the same phase.
    return life <= 0 || CalPhaseNum(life) != CalPhaseNum(lifeBefore);
}

bool CRaidMapInfo::isLineOver(std::int64_t lifeBefore, std::int64_t life) const
{
    return isPhaseOver(lifeBefore, life) || CalCurrentPhaseLineMaxLife(life) != CalCurrentPhaseLineMaxLife(lifeBefore);
}

std::int64_t CRaidMapInfo::CalCurrentPhaseLineMaxLife(std::int64_t life) const
{
    const CPhaseInfo* phase = phaseOf(life);
    // Counts whole lines up from the phase's end: with shares of 333 and lines of 33, life 700 is
    // 34 above 666, so 2 lines are left and the top is 732. At life 690 it is 699, which
    // isLineOver sees as a finished line.
    return phase ? phase->getMinLife() + phase->CalLifeLineNum(life) * phase->getLifeline() : 0;
}
