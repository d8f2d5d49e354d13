/*
 * Derives both edition flags from one region code: "ko" clears both, "jp" sets both.
 */
#include "lib/Edition.h"

bool IS_GLOBAL_VERSION = false;
bool IS_JAPAN_VERSION = false;

void setEdition(std::string_view region)
{
    IS_GLOBAL_VERSION = region != "ko";
    IS_JAPAN_VERSION = region == "jp";
}
