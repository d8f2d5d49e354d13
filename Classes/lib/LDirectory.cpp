/*
 * Creates folders one at a time or as a chain, counting those already there as success.
 */
#include "lib/LDirectory.h"

#include <cerrno>
#include <string>
#include <sys/stat.h>

namespace LQuindle {

int LMKDIR(const char* path)
{
    if (!path || !*path)
        return 0;
    if (mkdir(path, 0777) == 0) {
        // Clearing the umask instead would reach the other threads. Some storage has no modes to set.
        (void)!chmod(path, 0777);
        return 1;
    }
    struct stat info { };
    // A plain file of that name also gives EEXIST, so stat has to confirm a folder.
    return errno == EEXIST && stat(path, &info) == 0 && S_ISDIR(info.st_mode);
}

int LMKDIR_RECURSIVE(const char* path)
{
    if (!path || !*path)
        return 0;
    std::string chain = path;
    if (chain.size() > 1 && chain.back() == '/')
        chain.pop_back();
    if (LMKDIR(chain.c_str()))
        return 1;
    // Starting at 1 skips a leading slash: "/a/b" tries "/a", then "/a/b".
    for (std::size_t at = 1; at <= chain.size(); ++at)
        if ((at == chain.size() || chain[at] == '/' || chain[at] == '\\') && !LMKDIR(chain.substr(0, at).c_str()))
            return 0;
    return 1;
}

}
