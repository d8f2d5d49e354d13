/*
 * Turns a rank into colour, name and suffix.
 */
#include "ui/HeroGrades.h"

#include "ui/NodeTools.h"

namespace ui {

constexpr int kStepsInColor = 3;

engine::Color3 gradeColor(int rank)
{
    constexpr engine::Color3 colors[] = {{141, 180, 55}, {53, 141, 199}, {179, 57, 149}, {208, 145, 76}};
    if (rank < 1)
        return {196, 187, 182};
    // Rank 5 gives 4 / 3 = 1, the second colour; ranks from 10 on share the last.
    return colors[std::min<std::size_t>((rank - 1) / kStepsInColor, std::size(colors) - 1)];
}

std::string gradeName(int rank)
{
    return localized(text::format("reinforcement.%d", rank));
}

std::string gradeSuffix(int rank)
{
    // Rank 6 gives 5 % 3 = 2, so " +2"; ranks 1, 4 and 7 give none.
    const int step = rank > 0 ? (rank - 1) % kStepsInColor : 0;
    return step > 0 ? text::format(" +%d", step) : "";
}

} // namespace ui
