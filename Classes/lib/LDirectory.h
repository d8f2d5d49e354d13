#pragma once

namespace LQuindle {

// 1 when the folder was made or is already there.
int LMKDIR(const char* path);

// The same with all folders above it.
int LMKDIR_RECURSIVE(const char* path);

}
