/*
 * Turns battle points into a grade, a ranking group and league points. Loading reads the grade
 * table from the best grade down, builds the groups' ranges from the same rows, then reads the two
 * divisors of the point formula. The grade lookups take the first match and so depend on the order
 * that loading enforces.
 */
#include "data/PVP3GradeInfoMgr.h"

#include "data/TableReader.h"

#include <limits>

bool PVP3GradeInfoMgr::load(const char* gradeFile, const char* constantFile)
{
    return gradeFile && constantFile && loadGrades(gradeFile) && loadConstants(constantFile);
}

bool PVP3GradeInfoMgr::loadGrades(const char* file)
{
    m_grades.clear();
    std::int32_t previous = 0;
    return table::forEachRecord(file, "root", "grade", [&](const table::Record& r) {
        ST_PVP3GradeData data;
        std::uint8_t group = 0;
        if (!r.require("grade", data.grade) || !r.require("bp_min", data.bp_min)
            || !r.require("ssReward", data.ssReward) || !r.require("group", group))
            return false;
        // Grades must run 1, 2, 3 without a gap, and each threshold must lie strictly below the
        // one before.
        const bool inOrder = data.grade == static_cast<std::int32_t>(m_grades.size()) + 1
            && (m_grades.empty() || data.bp_min < previous);
        if (!inOrder)
            return false;
        // Must run before previous moves on, since it needs the threshold of the row above.
        UpdatePVP3RankingGroupInfo(group, previous, data.bp_min);
        m_grades.push_back(data);
        previous = data.bp_min;
        return true;
    });
}

bool PVP3GradeInfoMgr::loadConstants(const char* file)
{
    pugi::xml_document document;
    if (!getDataFileDocument(document, file))
        return false;
    const table::Record constants(document.child("root").first_child());
    return std::string_view(constants.name()) == "constparam" && constants.require("pvp3point_constparam", m_constParam)
        && constants.require("pvp3point_lose_constparam", m_loseConstParam);
}

void PVP3GradeInfoMgr::UpdatePVP3RankingGroupInfo(
    std::uint8_t group, std::int32_t previousThreshold, std::int32_t threshold)
{
    if (group == 0)
        return;
    const auto known =
        std::find_if(m_groups.begin(), m_groups.end(), [&](const RankingGroup& g) { return g.group == group; });
    if (known != m_groups.end()) {
        // Thresholds fall from row to row, so a further row of a known group only stretches it
        // downwards: 50 and then 40 leave the minimum at 40 and the maximum as it was.
        known->minimum = std::min(known->minimum, threshold);
        return;
    }
    const bool top = previousThreshold < 1;
    m_groups.push_back({group, threshold, top ? std::numeric_limits<std::int32_t>::max() : previousThreshold - 1});
}

std::int32_t PVP3GradeInfoMgr::getGradeByPoint(std::int32_t point) const
{
    // The first threshold reached is also the highest: with 50, 30 and 10, a value of 35 gives
    // grade 2.
    for (const ST_PVP3GradeData& data : m_grades)
        if (data.bp_min <= point)
            return data.grade;
    return -1;
}

std::uint8_t PVP3GradeInfoMgr::getPVP3RankingGroupByBattlePoint(std::int32_t value) const
{
    for (const RankingGroup& group : m_groups)
        if (group.minimum <= value && value < group.maximum)
            return group.group;
    return 0;
}

void PVP3GradeInfoMgr::GetBattlePointByPVP3RankingGroup(
    std::uint8_t group, std::int32_t& minimum, std::int32_t& maximum) const
{
    for (const RankingGroup& known : m_groups)
        if (known.group == group) {
            // An unknown group leaves both outputs as the caller set them.
            minimum = known.minimum;
            maximum = known.maximum;
            return;
        }
}

std::int16_t PVP3GradeInfoMgr::GetPVP3Point_ConstParamByBattlePoint(std::int32_t value) const
{
    for (const ST_PVP3GradeData& data : m_grades)
        if (data.bp_min <= value)
            return data.ssReward;
    return 0;
}

std::int16_t PVP3GradeInfoMgr::GetPVP3PointByBattlePoint(std::int32_t battlePoint, bool win) const
{
    // Drops the last two digits: with constants 4 and 2, battle point 2050 gives value 20 and
    // share 5, so a loss yields 2 after truncation and a win 5 plus the grade's ssReward.
    const std::int32_t value = battlePoint / 100;
    if (value <= 0 || m_constParam == 0 || (!win && m_loseConstParam == 0))
        return 0;
    const float share = static_cast<float>(value) / m_constParam;
    const float points = win ? share + GetPVP3Point_ConstParamByBattlePoint(value) : share / m_loseConstParam;
    constexpr float kMost = std::numeric_limits<std::int16_t>::max();
    // Casting a float outside the range of the target type is undefined, so the clamp comes first.
    return static_cast<std::int16_t>(std::clamp(points, -kMost, kMost));
}
