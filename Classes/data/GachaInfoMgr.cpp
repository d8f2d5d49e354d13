/*
 * Stores summon categories, their rewards by category and grade, and the bonus heroes of
 * ten-draws, each group under its own lock. Registering keeps a chance twice: in the entry that
 * callers see and in a separate list as sent. The Update methods write running sums into the
 * entries, so they belong after the last registration and before the first draw. A draw by
 * category rolls a grade first and then a reward of that grade.
 */
#include "data/GachaInfoMgr.h"

#include "data/CharacterInfoMgr.h"
#include "data/Lookup.h"
#include "data/TableReader.h"

#include <cstdio>
#include <cstring>

using LQuindle::LLocker;

namespace {

constexpr int kScale = 10000;
constexpr std::uint8_t kPieceGrade = 6; // of the VIP summon: soul items
constexpr std::uint8_t kHeroGrade = 7; // and heroes

// Shows the running sums of the chances as they were sent; gives the sum of all.
template <class Chances, class Show>
int showRunningSums(const Chances& sent, Show show)
{
    int sum = 0;
    for (std::size_t i = 0; i < sent.size(); ++i) {
        // Sent chances of 5000, 3000 and 2000 show as 5000, 8000 and 10000. The sums come from the
        // sent values, not from the shown ones, so repeating an update gives the same result.
        sum += sent[i];
        show(i, sum);
    }
    return sum;
}

// The records are packed: chances are copied, not referred to.
constexpr auto chanceOf = [](const auto& entry) -> int { return entry.probability; };

}

void CGachaInfoMgr::ClearGachaCategory()
{
    LLocker lock(m_categoryLock);
    m_categories.clear();
    m_sentGradeChances.clear();
}

void CGachaInfoMgr::RegisterGachaCategory(const ST_GachaInfo& info)
{
    LLocker lock(m_categoryLock);
    m_categories[info.category] = info;
    // Registering a category again replaces both copies, so its shown chances are plain ones until
    // the next update.
    std::memcpy(&m_sentGradeChances[info.category], &info.gradeProbability, sizeof(info.gradeProbability));
}

// Pass false for lock only while holding m_categoryLock, as the draw by category does.
const ST_GachaInfo* CGachaInfoMgr::GetGachaInfo(std::uint8_t category, bool lock) const
{
    if (!lock)
        return entryOf(m_categories, category);
    LLocker locker(m_categoryLock);
    return entryOf(m_categories, category);
}

void CGachaInfoMgr::GetGachaCategoryList(std::map<std::uint8_t, ST_GachaInfo>& out) const
{
    LLocker lock(m_categoryLock);
    out = m_categories;
}

void CGachaInfoMgr::ClearGachaRewardInfo()
{
    LLocker lock(m_rewardLock);
    m_rewards.clear();
    m_sentRewardChances.clear();
}

void CGachaInfoMgr::RegisterGachaRewardInfo(const ST_GachaRewardInfo& reward)
{
    LLocker lock(m_rewardLock);
    const ST_GachaTypeKey key{reward.category, reward.grade};
    std::shared_ptr<RewardList>& list = m_rewards[key];
    if (!list)
        list = std::make_shared<RewardList>();
    // Both lists grow together, so position i means the same reward in each;
    // UpdateGachaRewardProbability relies on this.
    list->push_back(reward);
    m_sentRewardChances[key].push_back(std::uint16_t{reward.probability});
}

void CGachaInfoMgr::GetGachaDataList(RewardLists& out) const
{
    LLocker lock(m_rewardLock);
    out = m_rewards;
}

bool CGachaInfoMgr::UpdateGachaCategoryProbability()
{
    LLocker lock(m_categoryLock);
    for (const auto& [category, sent] : m_sentGradeChances) {
        ST_GachaInfo& shown = m_categories[category];
        const int sum = showRunningSums(sent,
            [&](std::size_t grade, int total) { shown.gradeProbability[grade] = static_cast<std::uint16_t>(total); });
        // The first category with a wrong sum ends the update. Its own sums are written by then,
        // while the categories after it keep what they showed before.
        if (sum != kScale) {
            std::printf("CGachaInfoMgr::UpdateGachaCategoryProbability, preProbability(%d) != 10000\n", sum);
            return false;
        }
    }
    return true;
}

bool CGachaInfoMgr::UpdateGachaRewardProbability()
{
    LLocker lock(m_rewardLock);
    for (const auto& [key, sent] : m_sentRewardChances) {
        // The list exists because registering fills both maps and clearing empties both. Callers
        // who fetched the lists earlier see the new sums too, as the lists are shared.
        RewardList& shown = *m_rewards[key];
        const int sum = showRunningSums(
            sent, [&](std::size_t i, int total) { shown[i].probability = static_cast<std::uint16_t>(total); });
        if (sum != kScale) {
            std::printf("CGachaInfoMgr::UpdateGachaProbability 2, preProbability(%d) != 10000\n", sum);
            return false;
        }
    }
    return true;
}

bool CGachaInfoMgr::UpdateGachaCrystalTenGachaProbability()
{
    LLocker lock(m_tenBonusLock);
    const int sum = showRunningSums(m_sentTenBonusChances,
        [&](std::size_t i, int total) { m_tenBonus[i].probability = static_cast<std::int16_t>(total); });
    // With no bonus heroes registered the sum is 0 and this fails, whereas the other two updates
    // succeed when they have nothing to do.
    if (sum == kScale)
        return true;
    std::printf("CGachaInfoMgr::UpdateGachaCrystalTenGachaProbability, preProbability(%d) != 10000\n", sum);
    return false;
}

// Takes no lock itself: the caller must hold m_rewardLock.
const CGachaInfoMgr::RewardList* CGachaInfoMgr::rewardList(std::uint8_t category, std::uint8_t grade) const
{
    const auto* list = entryOf(m_rewards, ST_GachaTypeKey{category, grade});
    return list ? list->get() : nullptr;
}

const ST_GachaRewardInfo* CGachaInfoMgr::GetGachaRewardInfo(std::uint8_t category, std::uint8_t grade, bool lock) const
{
    if (lock) {
        LLocker locker(m_rewardLock);
        return GetGachaRewardInfo(category, grade, false);
    }
    const RewardList* list = rewardList(category, grade);
    return list ? table::pickByRunningSum(*list, chanceOf) : nullptr;
}

const ST_GachaRewardInfo* CGachaInfoMgr::GetGachaRewardInfo(std::uint8_t category) const
{
    ST_GachaInfo info;
    {
        LLocker lock(m_categoryLock);
        const ST_GachaInfo* known = GetGachaInfo(category, false);
        if (!known)
            return nullptr;
        // A copy is taken so that the category lock is released before the reward lock is acquired
        // below.
        info = *known;
    }
    const long roll = lrand48() % kScale;
    // Grades count from 1, the array from 0. With sums 6000, 9000 and 10000, a roll of 5999 gives
    // grade 1 and a roll of 6000 grade 2. A grade with chance 0 repeats the sum before it and is
    // never chosen.
    for (std::uint8_t grade = 1; grade <= std::size(info.gradeProbability); ++grade)
        if (roll < info.gradeProbability[grade - 1])
            return GetGachaRewardInfo(category, grade, true);
    return nullptr;
}

const ST_GachaRewardInfo* CGachaInfoMgr::GetVIPGachaRewardInfo(
    std::uint8_t category, std::uint8_t grade, std::int32_t id) const
{
    if (category != GACHA_VIP || (grade != kPieceGrade && grade != kHeroGrade) || id <= 0)
        return nullptr;
    LLocker lock(m_rewardLock);
    if (const RewardList* list = rewardList(category, grade))
        for (const ST_GachaRewardInfo& reward : *list)
            if (reward.id == id)
                return &reward;
    return nullptr;
}

std::uint16_t CGachaInfoMgr::GetVIPGachaProbability_PieceItem(std::int32_t id) const
{
    const ST_GachaRewardInfo* reward = GetVIPGachaRewardInfo(GACHA_VIP, kPieceGrade, id);
    return reward ? reward->probability : std::uint16_t{0};
}

bool CGachaInfoMgr::MakeVIPGachaData(
    std::int32_t heroId, ST_VIPGachaData& out, const CharacterInfoMgr* characters) const
{
    out = {};
    LLocker lock(m_rewardLock);
    const RewardList* heroes = rewardList(GACHA_VIP, kHeroGrade);
    const RewardList* pieces = rewardList(GACHA_VIP, kPieceGrade);
    if (!characters || !heroes || heroes->empty())
        return false;

    // Each preview features the hero after the one before.
    std::size_t next = 0;
    if (heroId > 0) {
        const auto current =
            std::find_if(heroes->begin(), heroes->end(), [&](const auto& hero) { return hero.id == heroId; });
        if (current == heroes->end())
            return false;
        // The last hero is followed by the first: with three heroes, position 2 leads to (2 + 1) %
        // 3 = 0. Without a current hero the preview starts at position 0.
        next = static_cast<std::size_t>(current - heroes->begin() + 1) % heroes->size();
    }
    const std::int32_t featured = (*heroes)[next].id;
    if (featured <= 0)
        return false;
    // Set before the checks below, so the featured hero is filled in even when they make the call
    // return false.
    out.characterId = featured;
    const ST_CharacterInfo* info = characters->GetCharacterInfo(featured);
    if (!info || info->slSoulUniqueNumber <= 0 || !pieces)
        return false;

    std::vector<std::int32_t> ids;
    // The featured hero's own soul item is left out of the rows.
    for (const ST_GachaRewardInfo& piece : *pieces)
        if (piece.id != info->slSoulUniqueNumber)
            ids.push_back(std::int32_t{piece.id});
    if (ids.empty())
        return true;
    for (int row = 0; row < 7; ++row) {
        const auto start = static_cast<std::size_t>(lrand48()) % ids.size();
        // Three neighbours from a random start, wrapping at the end. With only two ids and start 1
        // the row is the second, the first and the second again.
        const std::int32_t three[] = {ids[start], ids[(start + 1) % ids.size()], ids[(start + 2) % ids.size()]};
        if (std::all_of(std::begin(three), std::end(three), [](std::int32_t id) { return id > 0; }))
            std::memcpy(&out.items[row], three, sizeof(three));
    }
    return true;
}

void CGachaInfoMgr::ClearCrystalTenGachaBonusData()
{
    LLocker lock(m_tenBonusLock);
    m_tenBonus.clear();
    m_sentTenBonusChances.clear();
}

void CGachaInfoMgr::RegisterCrystalTenGachaBonusData(const ST_CrystalTenGachaBonusData& entry)
{
    LLocker lock(m_tenBonusLock);
    m_tenBonus.push_back(entry);
    m_sentTenBonusChances.push_back(std::int16_t{entry.probability});
}

void CGachaInfoMgr::GetCrystalTenGachaList(std::vector<ST_CrystalTenGachaBonusData>& out) const
{
    LLocker lock(m_tenBonusLock);
    // Appends to what the caller already has, unlike the other list getters, which replace it.
    out.insert(out.end(), m_tenBonus.begin(), m_tenBonus.end());
}

std::int32_t CGachaInfoMgr::GetCrystalTenGachaBonusCharacterUniqueNumber(
    std::uint8_t kind, const std::int32_t* ownedHeroes, int ownedCount) const
{
    LLocker lock(m_tenBonusLock);
    const auto drawFromAll = [&] {
        const auto* entry = table::pickByRunningSum(m_tenBonus, chanceOf);
        return entry ? std::int32_t{entry->characterId} : 0;
    };
    if (kind > 2)
        return drawFromAll();
    if (!ownedHeroes || ownedCount < 1)
        return 0;

    struct Missing {
        std::int32_t characterId;
        int total;
    };
    std::vector<Missing> missing;
    int total = 0;
    for (std::size_t i = 0; i < m_tenBonus.size(); ++i) {
        const std::int32_t id = m_tenBonus[i].characterId;
        if (std::find(ownedHeroes, ownedHeroes + ownedCount, id) != ownedHeroes + ownedCount)
            continue;
        // Leaving out owned heroes changes the sums, so they are built anew from the chances as
        // sent. For 5000, 3000 and 2000 with the second hero owned, the totals are 5000 and 7000.
        total += m_sentTenBonusChances[i];
        missing.push_back({id, total});
    }
    // Nothing is left to prefer when the player owns all bonus heroes, so any of them may come.
    if (total <= 0)
        return drawFromAll();
    const long roll = lrand48() % total;
    // The roll is below the last total, so an entry is found whenever this line is reached. With
    // totals 5000 and 7000, a roll of 5000 picks the second.
    const auto drawn = std::find_if(missing.begin(), missing.end(), [&](const Missing& m) { return m.total > roll; });
    return drawn->characterId;
}
