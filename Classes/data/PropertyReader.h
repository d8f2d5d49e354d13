#pragma once

#include "data/TableReader.h"

namespace table {

// Hands the value of an attribute, when it is there, to a setter: readInto(r, "grade", enemy, &CEnemyInfo::setGrade).
template <class Object, class Class, class Value>
void readInto(const Record& record, const char* attribute, Object& object, void (Class::*setter)(Value))
{
    std::conditional_t<std::is_same_v<Value, const char*>, std::string, Value> value{};
    if (!record.read(attribute, value))
        return;
    if constexpr (std::is_same_v<Value, const char*>)
        (object.*setter)(value.c_str());
    else
        (object.*setter)(value);
}

// The same for a switch: only 1 turns it on.
template <class Object>
void readFlag(const Record& record, const char* attribute, Object& object, void (Object::*setter)(bool))
{
    std::int32_t value = 0;
    if (record.read(attribute, value))
        (object.*setter)(value == 1);
}

}
