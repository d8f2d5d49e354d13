#pragma once

#include <cstddef>

// The entry at an index, or null outside the list.
template <typename List, typename Index>
auto* entryAt(List& list, Index index)
{
    return index >= 0 && static_cast<std::size_t>(index) < list.size() ? &list[static_cast<std::size_t>(index)]
                                                                       : nullptr;
}

// The entry stored under a key, or null.
template <typename Map, typename Key>
auto* entryOf(Map& map, const Key& key)
{
    const auto found = map.find(key);
    return found != map.end() ? &found->second : nullptr;
}
