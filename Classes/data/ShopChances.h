#pragma once

#include "data/TableReader.h"

// Brings the chances of shop entries, which are behind accessors, to a sum of 1000.
template <class Entry>
void rescaleShopChances(std::vector<Entry>& entries)
{
    struct Chance {
        std::int16_t value;
    };
    std::vector<Chance> chances;
    for (const Entry& entry : entries)
        chances.push_back({entry.getProbability()});
    table::rescaleTo1000(chances, &Chance::value);
    for (std::size_t i = 0; i < entries.size(); ++i)
        entries[i].setProbability(chances[i].value);
}
