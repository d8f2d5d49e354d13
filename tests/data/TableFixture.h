/*
 * Gives table tests an archive to read from and points the table reader at it. A test packs its
 * own files, replaces some of the sample world's, or uses the sample archive as it is, and only
 * then loads a table. The archive path is global to the reader, so the last of these calls decides
 * what is read, and the fixture takes the path back when the test ends.
 */
#pragma once

#include "TemporaryFolder.h"
#include "ZipForTests.h"
#include "data/TableReader.h"

#include <gtest/gtest.h>
#include <map>
#include <unzip.h>

// Tables for one test: an archive of the given files alone, or the sample world with some of them replaced.
// File names go without their folder; an empty text makes the file unreadable.
//
//     pack({{"item.xml", "<root><i slItemUniqueNumber='1'/></root>"}});
//     packWorld({{"vip_info.xml", ""}});
class TableFixture : public ::testing::Test {
protected:
    using Files = std::map<std::string, std::string>;

    // Runs before m_folder is destroyed, so the reader never keeps a path into a deleted folder.
    ~TableFixture() override { table::setArchivePath(nullptr); }

    void pack(const Files& files)
    {
        std::vector<std::pair<std::string, std::string>> entries;
        for (const auto& [name, text] : files)
            entries.emplace_back("Kelda/data/" + name, text);
        const std::string path = m_folder / "data.zip";
        // A test may pack several times under the same path; the old archive goes first, so none
        // of its entries can remain.
        std::filesystem::remove(path);
        makeZip(path, entries);
        // The path is captured by value because the function outlives this call.
        table::setArchivePath([path] { return path; });
    }

    void packWorld(const Files& changes)
    {
        // insert skips names already present, so starting from the changes lets them win over the
        // world's files.
        Files files = changes;
        files.insert(world().begin(), world().end());
        pack(files);
    }

    void useWorld()
    {
        table::setArchivePath([] { return sampleFolder() + "/data.zip"; });
    }

private:
    static const Files& world()
    {
        // Read once per run and shared by all tests, hence const.
        static const Files files = readWorld();
        return files;
    }

    // Leaves the reader pointing at the sample archive; packWorld sets the path again through pack
    // once the files are here.
    static Files readWorld()
    {
        Files files;
        const std::string path = sampleFolder() + "/data.zip";
        table::setArchivePath([path] { return path; });
        const unzFile archive = unzOpen(path.c_str());
        // An archive that can't be opened yields -1 and skips the loop, leaving the world empty.
        for (int next = archive ? unzGoToFirstFile(archive) : -1; next == UNZ_OK; next = unzGoToNextFile(archive)) {
            char name[256] = {};
            unz_file_info info{};
            // One byte less than the buffer, so a long name still ends in the zero set above.
            unzGetCurrentFileInfo(archive, &info, name, sizeof(name) - 1, nullptr, 0, nullptr, 0);
            const table::Content content = table::readEntry(name);
            // Entries without content, such as folders, are left out. The folder is cut from the
            // name because pack puts it back.
            if (content.size > 0)
                files[std::filesystem::path(name).filename()] = std::string(content.bytes.get(), content.size);
        }
        unzClose(archive);
        return files;
    }

    TemporaryFolder m_folder;
};
