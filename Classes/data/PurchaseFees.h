#pragma once

#include "data/Lookup.h"
#include "data/TableReader.h"

#include <algorithm>
#include <map>

// Crystals for the n-th purchase of the day; a purchase beyond the table costs as much as the last one.
template <class Count>
class PurchaseFees {
public:
    bool load(const char* file, const char* documentElement)
    {
        return table::forEachRecord(file, documentElement, [this](const table::Record& r) {
            Count count = 0;
            std::int16_t crystals = 0;
            if (!r.require("count", count) || !r.require("crystal", crystals))
                return false;
            m_byCount.emplace(count, crystals);
            m_maxCount = std::max(m_maxCount, count);
            return true;
        });
    }

    // Null when the table has no such row.
    const std::int16_t* at(int n) const { return entryOf(m_byCount, static_cast<Count>(std::min<int>(n, m_maxCount))); }

    int size() const { return static_cast<int>(m_byCount.size()); }
    Count maxCount() const { return m_maxCount; }

private:
    std::map<Count, std::int16_t> m_byCount;
    Count m_maxCount = 0;
};
