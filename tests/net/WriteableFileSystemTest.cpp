/*
 * Checks how packaged files and patch archives come to lie in the writable folder and how reads
 * choose between them. Each test works in a temporary folder with the package below packaged/ and
 * the writable copy below own/. initializeData() copies what the file list names once per build,
 * uncompress() lays patches over that copy, and setSearchPath() puts it ahead of the package.
 */
#include "platform/WriteableFileSystem.h"

#include "TemporaryFolder.h"
#include "ZipForTests.h"
#include "engine/app/Application.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

namespace {

class WritableStore : public testing::Test {
protected:
    void SetUp() override
    {
        engine::setHost(&host);
        engine::files().setWritableFolder(folder / "own");
        engine::settings().open(folder / "settings.xml");
        WriteableFileSystem::m_bForceCopy = false;
        std::filesystem::create_directory(folder / "own");
        packaged = folder / "packaged/";
        own = folder / "own/";
    }
    void TearDown() override
    {
        // The host is a member of this fixture, so the engine must let go of it before it is
        // destroyed.
        engine::setHost(nullptr);
        engine::resetServices();
    }

    engine::RecordingHost host;
    const TemporaryFolder folder;
    std::string packaged, own;
};

TEST_F(WritableStore, CopiesPackagedFilesOncePerBuild)
{
    // The list has Windows line ends and names a file that isn't in the package, which is passed
    // over without a message.
    folder.write("packaged/filelist.txt", "./res/a/1.png\r\n./res/2.xml\r\n./res/none\r\n");
    folder.write("packaged/res/a/1.png", "new");
    folder.write("packaged/res/2.xml", "two");
    folder.write("own/res/a/1.png", "old");

    EXPECT_TRUE(WriteableFileSystem::initializeData(packaged, own));
    EXPECT_EQ(folder.read("own/res/a/1.png"), "new");
    EXPECT_EQ(folder.read("own/res/2.xml"), "two");
    EXPECT_EQ(WriteableFileSystem::getProgress(), 1);
    EXPECT_TRUE(host.messages.empty());

    // This marks the copy as done; afterwards initializeData() returns false and leaves the
    // patched file.
    WriteableFileSystem::finalizeStep();
    folder.write("own/res/2.xml", "patched");
    EXPECT_FALSE(WriteableFileSystem::initializeData(packaged, own));
    EXPECT_EQ(folder.read("own/res/2.xml"), "patched");
    EXPECT_EQ(WriteableFileSystem::getProgress(), 1);
}

TEST_F(WritableStore, LeavesWhatIsThereAndTellsOfEmptyFiles)
{
    folder.write("packaged/x", "new");
    folder.write("packaged/empty", "");
    folder.write("own/x", "patched");
    EXPECT_FALSE(WriteableFileSystem::copyfile(packaged.c_str(), own.c_str(), "./x"));
    EXPECT_EQ(folder.read("own/x"), "patched");
    EXPECT_FALSE(WriteableFileSystem::copyfile(packaged.c_str(), own.c_str(), "./empty"));
    // One message for two refusals: a file that is already there is left without a word, an empty
    // one is reported.
    EXPECT_EQ(host.messages.size(), 1u);
}

TEST_F(WritableStore, UnpacksPatchesOnlyBelowItsRoot)
{
    makeZip(folder / "good.zip", {{"src/deep/a.lua", "script"}, {"res/", ""}});
    EXPECT_EQ(WriteableFileSystem::uncompress(folder / "good.zip", own), 0);
    EXPECT_EQ(folder.read("own/src/deep/a.lua"), "script");
    EXPECT_TRUE(folder.has("own/res"));

    EXPECT_EQ(WriteableFileSystem::uncompress(folder / "none.zip", own), 1);
    const struct {
        const char* name;
        int code;
    } cases[] = {
        {"../a", 7}, {"x/../../a", 7}, {"/tmp/a", 7}, {"..\\a", 7}, {"../b/", 4}, {"res", 7}, {"src/deep/a.lua/b", 5}};
    for (const auto& c : cases) {
        makeZip(folder / "bad.zip", {{c.name, "x"}});
        EXPECT_EQ(WriteableFileSystem::uncompress(folder / "bad.zip", own), c.code) << c.name;
    }
    EXPECT_FALSE(folder.has("a") || folder.has("b"));
}

TEST_F(WritableStore, ACutArchiveIsAFailureAndKeepsTheOldFile)
{
    makeZip(folder / "cut.zip", {{"a.txt", "the new text"}});
    std::string bytes = folder.read("cut.zip");
    // The changed byte lies behind the five-letter name in the packed data, so unpacking fails
    // with 8 and the old file must stay.
    bytes[bytes.find("a.txt") + 8] ^= 0x55;
    folder.write("cut.zip", bytes);
    folder.write("own/a.txt", "old");
    EXPECT_EQ(WriteableFileSystem::uncompress(folder / "cut.zip", own), 8);
    EXPECT_EQ(folder.read("own/a.txt"), "old");
}

TEST_F(WritableStore, PatchedFilesWinOverPackagedOnes)
{
    engine::files().setPackageRoot(packaged);
    folder.write("packaged/res/x", "packaged");
    folder.write("own/src/x", "patched");
    WriteableFileSystem::setSearchPath();
    EXPECT_EQ(engine::files().readText("x"), "patched");
    WriteableFileSystem::delFile("x");
    EXPECT_EQ(engine::files().readText("x"), "packaged");
}

}
