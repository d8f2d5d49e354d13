/*
 * Unpacks an archive's current entry to the disk. writeCurrentEntry has the name checked before it
 * becomes part of a path, makes the folders, and lets copyEntry move the data from a
 * ZipEntryReader into a NewFile, which is committed only after a complete read. A failing step
 * ends the work with its own Step value.
 */
#include "lib/ZipEntry.h"

#include "lib/LDirectory.h"
#include "lib/NewFile.h"
#include "lib/ZipEntryReader.h"

namespace LQuindle {
namespace {

constexpr std::size_t kMaxName = 511;

EntryResult::Step copyEntry(ZipEntryReader& entry, NewFile& file, char* buffer, unsigned bufferSize)
{
    int count = 0;
    // Goes on until read returns 0, because the check of length and checksum may come only with
    // that last call.
    while ((count = entry.read(buffer, bufferSize)) > 0)
        if (!file.write(buffer, static_cast<std::size_t>(count)))
            return EntryResult::WriteFailed;
    return count < 0 ? EntryResult::ReadFailed : EntryResult::Written;
}

}

bool isSafeEntryName(std::string_view name)
{
    // The length 3 is given so that the '\0' belongs to the set.
    if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos)
        return false;
    // Compares whole parts: "a/../b" is refused, "a..b" is not.
    while (!name.empty()) {
        const std::string_view part = name.substr(0, name.find('/'));
        if (part == "..")
            return false;
        name.remove_prefix(part.size() < name.size() ? part.size() + 1 : name.size());
    }
    return true;
}

EntryResult writeCurrentEntry(
    unzFile archive, const std::string& root, const char* password, char* buffer, unsigned bufferSize)
{
    EntryResult result;
    const auto ended = [&result](EntryResult::Step step, int error = 0) {
        result.step = step;
        result.error = error;
        return result;
    };

    unz_file_info info{};
    char field[kMaxName + 1] = {};
    if (const int error = unzGetCurrentFileInfo(archive, &info, field, sizeof field, nullptr, 0, nullptr, 0))
        return ended(EntryResult::NoInformation, error);
    const std::string_view name(field, std::min<std::size_t>(info.size_filename, kMaxName));
    // field holds only the beginning of such a name, which would be another path.
    if (info.size_filename > kMaxName)
        return ended(EntryResult::NoInformation);
    result.isFolder = name.ends_with('/');
    if (!isSafeEntryName(name))
        return ended(EntryResult::UnsafeName);

    const std::string path = root + std::string(name);
    // For "a/b.txt" below "out/" this is "out/a/"; for the folder entry "a/" it is the whole path.
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    if (!folder.empty() && !LMKDIR_RECURSIVE(folder.c_str()))
        return ended(EntryResult::NoFolder);
    if (result.isFolder)
        return result;

    ZipEntryReader entry(archive, password);
    if (entry.error() != UNZ_OK)
        return ended(EntryResult::NotOpened, entry.error());
    NewFile file(path);
    if (!file.isOpen())
        return ended(EntryResult::NoTarget);
    const EntryResult::Step copied = copyEntry(entry, file, buffer, bufferSize);
    if (copied != EntryResult::Written)
        return ended(copied, entry.error());
    return file.commit() ? result : ended(EntryResult::WriteFailed);
}

}
