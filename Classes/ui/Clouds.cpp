/*
 * Sets tagged clouds drifting sideways between x -900 and 1400. Each one found gets a random
 * start, direction and crossing time, and keeps its height.
 */
#include "ui/Clouds.h"

#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "ui/NodeTools.h"

#include <cmath>

namespace {

// From somewhere to one side, and then from side to side for good.
void drift(engine::Node* cloud, float crossingSeconds)
{
    constexpr float left = -900;
    constexpr float right = 1400;
    if (!cloud)
        return;
    // The remainder runs from 0 to 2299, so the start lies between -900 and 1399.
    cloud->setX(static_cast<float>(engine::random31() % 2300) + left);
    const float y = cloud->y();
    const bool goesRight = engine::random31() % 2 == 1;
    const float target = goesRight ? right : left;
    const float other = goesRight ? left : right;
    // The first leg is shorter than a crossing, so its time shrinks with it to keep the speed
    // even: from x 250 to 1400 is half the way, 102.5 of 205 seconds.
    cloud->run(engine::sequence({
        engine::moveTo(std::abs(target - cloud->x()) / ((right - left) / crossingSeconds), {target, y}),
        engine::repeat(engine::sequence(
                           {engine::moveTo(crossingSeconds, {other, y}), engine::moveTo(crossingSeconds, {target, y})}),
            5000),
    }));
}

}

void ui::driftClouds(engine::Node* high, engine::Node* near)
{
    constexpr float slow[] = {205, 410, 307.5f, 287, 451}; // seconds from side to side
    constexpr float fast[] = {102.5f, 61.5f};
    for (int tag = 8000; tag < 8010; ++tag)
        drift(find(high, {tag}), slow[engine::random31() % 5]);
    for (int tag = 8000; tag < 8002; ++tag)
        drift(find(near, {tag}), fast[engine::random31() % 2]);
}
