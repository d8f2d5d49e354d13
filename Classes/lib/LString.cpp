/*
 * Measures and copies C strings within given bounds and checks the shape of UTF-8 sequences,
 * taking null as empty text.
 */
#include "lib/LString.h"

#include <algorithm>
#include <cstring>

namespace LQuindle {

unsigned LString::LStrLenA(const char* text)
{
    return text ? static_cast<unsigned>(std::strlen(text)) : 0;
}

char* LString::LStrCopyA(char* target, unsigned size, const char* source)
{
    if (!target || size == 0)
        return target;
    const std::size_t length = source ? strnlen(source, size - 1) : 0;
    std::copy_n(source, length, target);
    target[length] = '\0';
    return target;
}

char* LString::LStrCopyNA(char* target, unsigned size, const char* source, unsigned count)
{
    if (!target || size == 0)
        return target;
    const std::size_t room = source && *source ? std::min(size - 1, count) : 0;
    const std::size_t length = room > 0 ? strnlen(source, room) : 0;
    std::copy_n(source, length, target);
    // With size 8, count 5 and "ab", room is 5 and bytes 2 to 5 become zero. An empty source
    // clears only the first byte.
    std::fill(target + length, target + room + 1, '\0');
    return target;
}

int LStrIsValidUTF8A(const char* text)
{
    if (!text)
        return 1;
    for (const char* at = text; *at;) {
        const unsigned char lead = static_cast<unsigned char>(*at++);
        if (lead > 0xF7)
            return 0;
        // The lead byte tells how many continuation bytes follow. The terminator is not one, so a
        // character cut short returns 0 before anything past the end is read.
        for (int rest = lead <= 0xBF ? 0 : lead <= 0xDF ? 1 : lead <= 0xEF ? 2 : 3; rest > 0; --rest)
            if ((*at++ & 0xC0) != 0x80)
                return 0;
    }
    return 1;
}

}
