#pragma once

#include "data/TableReader.h"

namespace table {

// Reads a reward from its type, value and parameter attributes, as they stand; all must be there. The value has
// the width of its attribute. Without a name the parameter is 0.
template <class Value = std::int32_t>
[[nodiscard]] bool requireRawPoint(
    const Record& record, const char* typeName, const char* valueName, const char* paramName, ST_Point& point)
{
    std::uint8_t type = 0;
    Value value = 0;
    std::int32_t param = 0;
    if (!record.read(typeName, type) || !record.read(valueName, value) || (paramName && !record.read(paramName, param)))
        return false;
    point = {type, value, param};
    return true;
}

// The same, but a reward that makes no sense becomes an empty one.
template <class Value = std::int32_t>
[[nodiscard]] bool requirePoint(
    const Record& record, const char* typeName, const char* valueName, const char* paramName, ST_Point& point)
{
    if (!requireRawPoint<Value>(record, typeName, valueName, paramName, point))
        return false;
    point = makePoint(point.type, point.value, point.param);
    return true;
}

// A family of rewards, numbered from 0.
template <class Array>
[[nodiscard]] bool requirePoints(
    const Record& record, const char* typeStem, const char* valueStem, const char* paramStem, Array& points)
{
    int number = 0;
    for (ST_Point& point : points) {
        if (!requirePoint(record, Record::numbered(typeStem, number).c_str(),
                Record::numbered(valueStem, number).c_str(), Record::numbered(paramStem, number).c_str(), point))
            return false;
        ++number;
    }
    return true;
}

}
