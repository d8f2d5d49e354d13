#pragma once

#include "lib/TextFormat.h"

#include <string>

// The texts of nested table records hold at most 259 bytes; a null text changes nothing.
inline void setRecordText(std::string& field, const char* value)
{
    if (value)
        field = text::cut(value, 259);
}
