/*
 * Fills the writable folder from the packaged file list and unpacks archives. The copy runs either
 * in one go through initializeData or step by step: copyStep with rising indexes until it returns
 * true, then finalizeStep. Both ways share the static paths and counters, which getProgress reads,
 * so initializePath has to run before the first copyStep. finalizeStep saves the build number that
 * initializeData compares to decide whether to copy.
 */
#include "platform/WriteableFileSystem.h"

#include "engine/app/Application.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "lib/Edition.h"
#include "lib/LDirectory.h"
#include "lib/ZipEntry.h"

#include <cstdlib>
#include <memory>
#include <string_view>
#include <sys/stat.h>
#include <vector>

std::string WriteableFileSystem::m_strResourcePath;
std::string WriteableFileSystem::m_strWritablePath;
std::string WriteableFileSystem::m_strZipFilePath;
int WriteableFileSystem::m_iCurCount = 0;
int WriteableFileSystem::m_iMaxCount = 0;
// While false, copyfile keeps files that exist already. initializeData sets it, and it then stays
// set for later copies.
bool WriteableFileSystem::m_bForceCopy = false;
std::string WriteableFileSystem::m_pFileContent;
std::string WriteableFileSystem::strDisplayVersion;

namespace {

constexpr const char* kCopiedVersion = "LastApkResourseCopyVersion";
constexpr const char* kFileList = "filelist.txt";

// Splits at line feeds and drops a carriage return before them. A final line feed adds no line,
// but blank lines in between are kept and count towards the progress.
std::vector<std::string> linesOf(std::string_view list)
{
    std::vector<std::string> lines;
    while (!list.empty()) {
        // Without another line feed, find returns npos; the minimum turns that into the rest of
        // the text.
        const std::size_t end = std::min(list.find('\n'), list.size());
        std::string_view line = list.substr(0, end);
        list.remove_prefix(std::min(end + 1, list.size()));
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        lines.emplace_back(line);
    }
    return lines;
}

// An empty list is reported to the user and still returned, so the callers go on with nothing to
// copy.
std::string readFileList(const std::string& folder)
{
    const std::string path = folder + kFileList;
    std::string list = engine::files().readText(path);
    if (list.empty())
        engine::messageBox("GameContext can not get file data", path);
    return list;
}

// The table of results of uncompress: 0 written, 3 no entry information, 4 a folder entry failed,
// 5 no folder for a file, 6 entry not opened, 7 file name refused, file not created or not fully
// written, 8 reading failed. uncompress itself adds 1 archive not opened, 2 no archive information
// and 9 no next entry.
int codeOf(const LQuindle::EntryResult& result)
{
    using LQuindle::EntryResult;
    switch (result.step) {
    case EntryResult::Written:
        return 0;
    case EntryResult::NoInformation:
        return 3;
    case EntryResult::NoFolder:
        return result.isFolder ? 4 : 5;
    case EntryResult::UnsafeName:
        return result.isFolder ? 4 : 7;
    case EntryResult::NotOpened:
        return 6;
    case EntryResult::ReadFailed:
        return 8;
    default:
        return 7; // not created, or not written to its end
    }
}

}

void WriteableFileSystem::initializePath(
    const std::string& resourcePath, const std::string& writablePath, const std::string& zipFilePath, bool)
{
    m_iCurCount = m_iMaxCount = 0;
    m_strResourcePath = resourcePath;
    m_strWritablePath = writablePath;
    m_strZipFilePath = zipFilePath;
}

// The names are appended directly, so the writable folder's path must end in a slash.
void WriteableFileSystem::setSearchPath()
{
    const std::string writable = engine::files().writableFolder();
    engine::files().setSearchPaths({writable + "res", writable + "src", "res", "src", writable});
}

// The line "./data/a.png" copies "data/a.png" from one root to the other; both roots must end in a
// slash. False covers a skipped file as well as a failed one.
bool WriteableFileSystem::copyfile(const char* packagedRoot, const char* writableRoot, const char* line)
{
    const std::string_view entry = line ? line : "";
    if (!packagedRoot || !writableRoot || entry.size() <= 2)
        return false;
    const std::string path(entry.substr(2));
    const std::string source = packagedRoot + path;
    const std::string target = writableRoot + path;
    // Makes the folders on the way; the part after the last slash is the file and is not made.
    mkdir_recur(target, 0755);
    if (!m_bForceCopy && engine::files().exists(target))
        return false;

    const auto content = engine::files().read(source);
    // A source that cannot be read is passed over without a message, while an empty one is
    // reported below.
    if (!content)
        return false;
    if (content->empty()) {
        engine::messageBox("The data of this file cannot be read", source);
        return false;
    }
    if (!engine::files().write(target, *content)) {
        engine::messageBox("The data of this file cannot be written", target);
        return false;
    }
    return true;
}

bool WriteableFileSystem::initializeData(const std::string& packagedRoot, const std::string& writableRoot)
{
    initializePath(packagedRoot, writableRoot, m_strZipFilePath, true);
    // mkdir_recur splits at "/" only, so backslashes must be gone before the first copy.
    std::replace(m_strResourcePath.begin(), m_strResourcePath.end(), '\\', '/');
    std::replace(m_strWritablePath.begin(), m_strWritablePath.end(), '\\', '/');
    const std::string copied = engine::settings().getText(kCopiedVersion, "1");
    // With 120 saved, build 120 copies nothing and build 121 copies everything. Text without a
    // number reads as 0.
    if (std::strtoll(copied.c_str(), nullptr, 10) >= kBuildVersion) {
        // One of one, so that getProgress shows a finished copy.
        m_iCurCount = m_iMaxCount = 1;
        return false;
    }

    // Files of an earlier build are in the way and have to be overwritten.
    m_bForceCopy = true;
    const std::vector<std::string> lines = linesOf(readFileList(m_strResourcePath));
    m_iMaxCount = static_cast<int>(lines.size());
    for (const std::string& line : lines) {
        ++m_iCurCount;
        copyfile(m_strResourcePath.c_str(), m_strWritablePath.c_str(), line.c_str());
    }
    return true;
}

// With three lines, indexes 0 to 2 copy and return false, and 3 returns true. A file that fails
// does not stop the sequence.
bool WriteableFileSystem::copyStep(int index)
{
    // The list is read once and kept until finalizeStep.
    if (m_pFileContent.empty())
        m_pFileContent = readFileList(m_strResourcePath);
    const std::vector<std::string> lines = linesOf(m_pFileContent);
    m_iMaxCount = static_cast<int>(lines.size());
    if (index < 0 || index >= m_iMaxCount)
        return true;
    copyfile(m_strResourcePath.c_str(), m_strWritablePath.c_str(), lines[static_cast<std::size_t>(index)].c_str());
    m_iCurCount = index + 1;
    return false;
}

// Call it only after the last step: once the number is saved, initializeData skips the copy for
// this build.
void WriteableFileSystem::finalizeStep()
{
    m_pFileContent.clear();
    engine::settings().setText(kCopiedVersion, std::to_string(kBuildVersion));
}

float WriteableFileSystem::getProgress()
{
    // Before a list is counted the maximum is 0, which must not be divided by.
    return m_iMaxCount > 0 ? static_cast<float>(m_iCurCount) / static_cast<float>(m_iMaxCount) : 0;
}

// Stops at the first entry that fails; entries written before it stay.
int WriteableFileSystem::uncompress(const std::string& archivePath, const std::string& root)
{
    // Closes the archive on every return below.
    const std::unique_ptr<void, decltype(&unzClose)> archive(unzOpen(archivePath.c_str()), unzClose);
    if (!archive)
        return 1;
    unz_global_info info{};
    if (unzGetGlobalInfo(archive.get(), &info) != UNZ_OK)
        return 2;
    char buffer[8192];
    for (unsigned long entry = 0; entry < info.number_entry; ++entry) {
        // An opened archive already stands on its first entry, so the move starts with the second.
        if (entry > 0 && unzGoToNextFile(archive.get()) != UNZ_OK)
            return 9;
        if (const int code = codeOf(LQuindle::writeCurrentEntry(archive.get(), root, nullptr, buffer, sizeof buffer)))
            return code;
    }
    engine::files().purgeLookup();
    return 0;
}

bool WriteableFileSystem::createDirectory(const std::string& path)
{
    return LQuindle::LMKDIR(path.c_str()) == 1;
}

// For "/a/b/c.txt" it makes "/a" and "/a/b". The search starts at 1 to pass over a leading slash,
// and results are ignored because a folder that exists also makes mkdir fail.
void WriteableFileSystem::mkdir_recur(const std::string& path, unsigned short mode)
{
    for (std::size_t end = path.find('/', 1); end != std::string::npos; end = path.find('/', end + 1))
        mkdir(path.substr(0, end).c_str(), mode);
}

// A folder that is not there counts as removed.
bool WriteableFileSystem::removeDirectory(const std::string& path)
{
    return !engine::files().folderExists(path) || engine::files().removeFolder(path);
}

bool WriteableFileSystem::delFile(const std::string& path)
{
    if (const std::string found = engine::files().fullPath(path); !found.empty())
        engine::files().remove(found);
    return true;
}
