/*
 * Stores files, settings and credentials in a temporary folder, starts the three services afresh
 * and checks what they read back. Starting afresh drops what they hold in memory, so that only the
 * disk counts, as after a new start of the program. The tests also write to the folder behind the
 * services' backs, to leave there what a patch, a kill or a damaged disk would. Beneath the
 * folder, "package" plays the files shipped with the program and "own" the place it may write to.
 */
#include "engine/app/Application.h"
#include "engine/app/Services.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace {

class StorageTest : public testing::Test {
protected:
    void SetUp() override
    {
        // The process number keeps test programs that run at the same time out of each other's
        // folders.
        root_ = testing::TempDir() + "storage-" + std::to_string(::getpid()) + "/";
        std::filesystem::remove_all(root_);
        std::filesystem::create_directories(root_ + "package");
        restart();
    }
    void TearDown() override
    {
        // The services are let go before the folder they work in is deleted.
        resetCredentials(), resetSettings(), resetFiles();
        std::filesystem::remove_all(root_);
    }

    // What a new run of the program would see.
    void restart()
    {
        resetCredentials(), resetSettings(), resetFiles();
        files().setPackageRoot(root_ + "package");
        files().setWritableFolder(root_ + "own");
        files().makeFolder("");
        // The order decides who hides whom: patched resources first, then the packaged ones, then
        // the rest of the writable folder.
        files().setSearchPaths({root_ + "own/res", "res", root_ + "own"});
    }

    // Writes past the files service, which therefore learns nothing of the change. Missing folders
    // on the way are made.
    void put(const std::string& path, const std::string& text)
    {
        std::filesystem::create_directories(std::filesystem::path(root_ + path).parent_path());
        std::ofstream(root_ + path, std::ios::binary) << text;
    }

    std::string root_;
};

TEST_F(StorageTest, PatchedFilesHidePackagedOnes)
{
    put("package/res/a.txt", "packaged");
    EXPECT_EQ(files().readText("a.txt"), "packaged");
    EXPECT_EQ(files().readText("res/a.txt"), "packaged"); // before the first copy is made

    // Lands in the writable folder and hides the packaged file at once; write and remove need no
    // purge of the lookup.
    files().write("res/a.txt", "patched");
    EXPECT_EQ(files().readText("a.txt"), "patched");
    EXPECT_EQ(files().readText("res/a.txt"), "patched");
    // Takes away the patched copy alone, and the packaged one shows again.
    files().remove("res/a.txt");
    EXPECT_EQ(files().readText("a.txt"), "packaged");

    put("own/res/a.txt", "unpacked"); // by the game's own code
    // The file came from outside the service, which may still remember where it found the name
    // before.
    files().purgeLookup();
    EXPECT_EQ(files().readText("a.txt"), "unpacked");
}

TEST_F(StorageTest, AMissingFileIsNotAnEmptyOneAndIsLookedForAgain)
{
    EXPECT_FALSE(files().read("late.bin"));
    // That the file was missing a moment ago must not be remembered, so no purge is needed before
    // the next read.
    put("own/late.bin", "");
    ASSERT_TRUE(files().read("late.bin"));
    EXPECT_TRUE(files().read("late.bin")->empty());
    EXPECT_FALSE(files().read("res")); // a folder
    EXPECT_TRUE(files().folderExists(root_ + "own"));
    EXPECT_FALSE(files().removeFolder(""));
}

TEST_F(StorageTest, SettingsSurviveAKill)
{
    // Everything that a text in XML may lose: markup characters, both quotes, blanks at the ends,
    // line breaks, a tab and letters beyond ASCII.
    const std::string odd = " <a&\"b'>\r\n\t한 ";
    // The child is killed without a chance to close or flush anything, so whatever the parent
    // finds was written by the setters themselves.
    const pid_t child = ::fork();
    if (child == 0) {
        settings().setText("%s.key with \"signs\" & 한", odd);
        settings().setInt("count", -7);
        settings().setBool("on", true);
        // The largest signed number of 64 bits. As a text it must come back digit for digit.
        settings().setText("big", "9223372036854775807");
        ::raise(SIGKILL);
    }
    int status = 0;
    ::waitpid(child, &status, 0);
    restart();
    EXPECT_EQ(settings().getText("%s.key with \"signs\" & 한"), odd);
    EXPECT_EQ(settings().getInt("count"), -7);
    EXPECT_EQ(settings().getText("count"), "-7");
    EXPECT_TRUE(settings().getBool("on"));
    EXPECT_EQ(settings().getInt("on"), 1);
    EXPECT_EQ(settings().getText("big"), "9223372036854775807");
    EXPECT_EQ(settings().getInt("absent", 5), 5);
}

TEST_F(StorageTest, AnUnchangedSettingWritesNothing)
{
    settings().setInt("a", 1);
    // With the file gone, a write would show by bringing it back.
    std::filesystem::remove(root_ + "own/settings.xml");
    settings().setInt("a", 1);
    EXPECT_FALSE(std::filesystem::exists(root_ + "own/settings.xml"));
}

TEST_F(StorageTest, CredentialsMoveOutOfTheSettingsAndAreUnreadableOutside)
{
    settings().setText("ko.password", "open-sesame");
    // Asking for it moves the value: the credentials keep it from now on, and the settings no
    // longer have it.
    EXPECT_EQ(credentials().get("ko.password"), "open-sesame");
    EXPECT_FALSE(settings().has("ko.password"));

    restart();
    EXPECT_EQ(credentials().get("ko.password"), "open-sesame");
    for (const char* name :
        {"own/credentials", "own/credentials.key", "own/credentials.copy", "own/credentials.copy.key"}) {
        // Four files have to stand there, the data and its key and a copy of both, open to their
        // owner only. The mask strips the file type from the mode.
        struct stat info { };
        ASSERT_EQ(::stat((root_ + name).c_str(), &info), 0) << name;
        EXPECT_EQ(info.st_mode & 0777, 0600u) << name;
    }
    EXPECT_EQ(files().readText("credentials").find("sesame"), std::string::npos);

    credentials().remove("ko.password");
    // The removal has to reach the disk as well, in the copy too, or the value would be back after
    // the restart.
    restart();
    EXPECT_EQ(credentials().get("ko.password", "none"), "none");
}

TEST_F(StorageTest, AMoveOutOfTheSettingsMayBeCutOff)
{
    credentials().set("id", "new");
    // The same name now stands in both places. The credentials win, and the leftover is cleared
    // from the settings.
    settings().setText("id", "old"); // left behind by a kill
    restart();
    EXPECT_EQ(credentials().get("id"), "new");
    EXPECT_FALSE(settings().has("id"));
}

TEST_F(StorageTest, CredentialsWaitForRoomOnTheDisk)
{
    credentials().get("id");
    // Makes a folder with something in it where the credentials file belongs, so that no file can
    // be put there.
    put("own/credentials/in the way", "");
    credentials().set("id", "new");
    std::filesystem::remove_all(root_ + "own/credentials");
    // The value is still known although its place was taken when it was set. After the restart it
    // has to come from the disk.
    EXPECT_EQ(credentials().get("id"), "new");
    restart();
    EXPECT_EQ(credentials().get("id"), "new");
}

TEST_F(StorageTest, WhatCannotBeReadIsPutAside)
{
    const struct {
        const char* name;
        std::string (*damage)(std::string bytes);
    } cases[] = {
        {"empty", [](std::string) { return std::string(); }},
        {"half", [](std::string bytes) { return bytes.substr(0, bytes.size() / 2); }},
        {"garbage", [](std::string bytes) { return std::string(bytes.size(), '\x7f'); }},
    };
    // Nine rounds in one folder, so each round also starts from what the repairs of the one before
    // have left.
    for (const std::string file : {"settings.xml", "credentials", "credentials.key"})
        for (const auto& c : cases) {
            SCOPED_TRACE(file + " " + c.name);
            const bool isSecret = file != "settings.xml";
            settings().setText("long", std::string(500, 'x'));
            // Differs from round to round, so a value left over from an earlier one can't pass for
            // this one.
            credentials().set("id", file + c.name);
            const std::string damaged = c.damage(files().readText(file));
            put("own/" + file, damaged);
            // With its key damaged it is the credentials file that can't be read, so that is the
            // one to look for afterwards.
            const std::string lost = files().readText(isSecret ? "credentials" : file);
            restart();
            EXPECT_EQ(credentials().get("id"), file + c.name);
            // Settings have no copy and lose the value with the file; damage to the credentials
            // must leave them untouched.
            EXPECT_EQ(settings().has("long"), isSecret) << "what was cut off isn't taken for whole";
            settings().setText("long", "new");
            restart();
            EXPECT_EQ(settings().getText("long"), "new");
            bool isKept = false;
            // Looks at contents and not at names: under whatever name, the unreadable bytes must
            // still be in the folder.
            for (const auto& other : std::filesystem::directory_iterator(root_ + "own"))
                isKept = isKept || files().readText(other.path()) == lost;
            EXPECT_TRUE(isKept);
        }
}

TEST_F(StorageTest, CredentialsOutliveOneDamageAfterTheOther)
{
    credentials().set("id", "mine");
    // One file is damaged at a time, with a restart in between. That restart has to make good the
    // damage, or the next one would hit the last readable pair.
    for (const char* file : {"own/credentials.copy", "own/credentials", "own/credentials.copy.key", "own/credentials"}) {
        put(file, "damaged");
        restart();
        EXPECT_EQ(credentials().get("id"), "mine") << file;
    }
    const std::string old = files().readText("credentials.copy");
    credentials().set("id", "new");
    // Puts the older copy beside the newer file. The newer one must win, and the copy must be
    // brought up to date too, because the file is damaged next and the copy alone has to yield
    // "new".
    put("own/credentials.copy", old); // killed between the two
    restart();
    EXPECT_EQ(credentials().get("id"), "new");
    put("own/credentials", "damaged");
    restart();
    EXPECT_EQ(credentials().get("id"), "new");
}

TEST_F(StorageTest, CredentialsWithoutAWholeCopyReadAsAbsent)
{
    credentials().set("a", "secret");
    for (const std::string file : {"credentials", "credentials.copy"}) {
        std::string bytes = files().readText(file);
        // A single bit in the last byte of both files leaves neither of them whole. The value then
        // reads as absent, not as something garbled, and a new one can be stored.
        bytes.back() ^= 1;
        put("own/" + file, bytes);
    }
    restart();
    EXPECT_EQ(credentials().get("a", "none"), "none");
    credentials().set("a", "new");
    restart();
    EXPECT_EQ(credentials().get("a"), "new");
}

} // namespace
