#pragma once

#include <cstdint>
#include <vector>

struct ST_PVP3GradeData {
    std::int32_t grade = 0; // 1 is the top grade
    std::int32_t bp_min = 0; // in battle points / 100
    std::int16_t ssReward = 0;
};

// Grades and ranking groups of the third PVP league, and the constants of its point formula.
class PVP3GradeInfoMgr {
public:
    struct RankingGroup {
        std::uint8_t group = 0;
        std::int32_t minimum = 0;
        std::int32_t maximum = 0; // exclusive
    };

    bool load(const char* gradeFile, const char* constantFile);

    // -1 below the last threshold.
    std::int32_t getGradeByPoint(std::int32_t point) const;
    const std::vector<ST_PVP3GradeData>& GetGradeList() const { return m_grades; }
    std::uint8_t getPVP3RankingGroupByBattlePoint(std::int32_t value) const;
    void GetBattlePointByPVP3RankingGroup(std::uint8_t group, std::int32_t& minimum, std::int32_t& maximum) const;
    std::int16_t GetPVP3Point_ConstParamByBattlePoint(std::int32_t value) const;
    // Points won or lost at a battle point (the value the server sends, 100 times the grades' scale).
    std::int16_t GetPVP3PointByBattlePoint(std::int32_t battlePoint, bool win) const;
    float GetPVP3Point_ConstParam() const { return m_constParam; }
    std::uint8_t GetPVP3PointLose_ConstParam() const { return m_loseConstParam; }

    void UpdatePVP3RankingGroupInfo(std::uint8_t group, std::int32_t previousThreshold, std::int32_t threshold);

private:
    bool loadGrades(const char* file);
    bool loadConstants(const char* file);

    std::vector<ST_PVP3GradeData> m_grades;
    std::vector<RankingGroup> m_groups;
    float m_constParam = 0;
    std::uint8_t m_loseConstParam = 0;
};
