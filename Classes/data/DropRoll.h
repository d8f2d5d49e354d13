#pragma once

#include "data/MapInfo.h"

#include <cstdlib>
#include <optional>

// Rolls each group; the candidates of a group that drops come together, each times factorOf(item id). An item
// without a factor ends the roll with 0. The result counts all candidates, also those that no longer fit.
template <class FactorOf>
std::uint8_t rollDrops(const DropGroups& groups, std::int32_t sourceId, ST_EnemyDropItem& out, FactorOf factorOf)
{
    out = {};
    out.sourceId = sourceId;
    int total = 0;
    for (const CDropItem& group : groups) {
        if (lrand48() % 1000 + 1 > group.getRate())
            continue;
        for (const CItemCandidate& candidate : group.getItemCandidates()) {
            const std::optional<std::int16_t> factor = factorOf(candidate.getItemId());
            if (!factor)
                return 0;
            ++total;
            if (out.count < kDropItems)
                out.items[out.count++] = {
                    candidate.getItemId(), static_cast<std::int16_t>(candidate.getCount() * *factor)};
        }
        if (total >= kDropItems)
            break;
    }
    return static_cast<std::uint8_t>(std::min(total, 255));
}
