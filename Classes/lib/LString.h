#pragma once

namespace LQuindle {

// Bounded copies into fixed fields.
struct LString {
    static unsigned LStrLenA(const char* text);

    // Copies what fits and always terminates.
    static char* LStrCopyA(char* target, unsigned size, const char* source);

    // Copies at most count bytes and fills the rest of them with zeros.
    static char* LStrCopyNA(char* target, unsigned size, const char* source, unsigned count);
};

// 1 when every character that begins is complete; stray continuation bytes pass.
int LStrIsValidUTF8A(const char* text);

}
