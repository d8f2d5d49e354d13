#pragma once

#include <cstddef>

// A value of a table record with its two accessors: TABLE_PROPERTY(int, getId, setId, m_id, 0).
#define TABLE_PROPERTY(Type, getter, setter, field, initial)                                                           \
public:                                                                                                                \
    virtual Type getter() const                                                                                        \
    {                                                                                                                  \
        return field;                                                                                                  \
    }                                                                                                                  \
    virtual void setter(Type value)                                                                                    \
    {                                                                                                                  \
        field = value;                                                                                                 \
    }                                                                                                                  \
                                                                                                                       \
private:                                                                                                               \
    Type field = initial;                                                                                              \
                                                                                                                       \
public:

// Base of the records that are read from nested tables: copied and moved as values.
class TableRecord {
public:
    virtual ~TableRecord() = default;

protected:
    TableRecord() = default;
    TableRecord(const TableRecord&) = default;
    TableRecord(TableRecord&&) = default;
    TableRecord& operator=(const TableRecord&) = default;
    TableRecord& operator=(TableRecord&&) = default;
};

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
