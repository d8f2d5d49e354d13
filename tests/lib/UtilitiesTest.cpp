/*
 * Checks the small helpers of LQuindle: events between threads, bounded string copies, a UTF-8
 * check, making folders, and unpacking zip archives. The file tests work in a TemporaryFolder of
 * their own and compare what is on disk with the return codes, whose meaning differs from one
 * function to the next.
 */
#include "lib/LDirectory.h"
#include "lib/LEvent.h"
#include "lib/LString.h"
#include "lib/LZlibPackager.h"

#include "TemporaryFolder.h"
#include "ZipForTests.h"

#include <memory>
#include <thread>

using namespace LQuindle;

namespace {

TEST(Event, AutoResetLetsOneThroughForEachSignal)
{
    LEvent event(false, false);
    EXPECT_EQ(event.WaitSignalEvent(0), 258);
    std::thread other([&event] { event.SetSignalEvent(); });
    // The signal may come before this wait begins or during it; the event keeps it until one
    // waiter has taken it. 258 is the answer when none comes in time.
    EXPECT_EQ(event.WaitSignalEvent(LEvent::kNoLimit), 0);
    other.join();
    EXPECT_EQ(event.WaitSignalEvent(1), 258);

    LEvent open(true, true);
    EXPECT_EQ(open.WaitSignalEvent(0) + open.WaitSignalEvent(0), 0);
    open.ResetSignalEvent();
    EXPECT_EQ(open.WaitSignalEvent(0), 258);
}

TEST(String, CopiesNeverOverrun)
{
    char field[10] = "untouched";
    EXPECT_STREQ(LString::LStrCopyA(field, 0, "Kelda"), "untouched");
    // The size includes the closing zero, so five bytes hold four letters. With size zero not even
    // that zero is written.
    EXPECT_STREQ(LString::LStrCopyA(field, 5, "hunters"), "hunt");
    EXPECT_STREQ(LString::LStrCopyNA(field, 10, "hunters", 3), "hun");
    EXPECT_STREQ(LString::LStrCopyNA(field, 3, "hunters", 9), "hu");
    EXPECT_STREQ(LString::LStrCopyA(field, 10, nullptr), "");
}

TEST(String, TellsBrokenUtf8)
{
    // A lead byte without its followers is refused, yet a lone following byte such as 0x80 passes,
    // as does null.
    const struct {
        const char* text;
        int valid;
    } cases[] = {{"plain", 1}, {"\xC3\xA9", 1}, {"\x80", 1}, {nullptr, 1}, {"\xC3z", 0}, {"\xF8", 0}, {"\xE2\x82", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(LStrIsValidUTF8A(c.text), c.valid) << (c.text ? c.text : "null");
}

TEST(Directory, MakesTheWholeChain)
{
    const TemporaryFolder folder;
    // The plain call makes one level and fails here because "a" doesn't exist yet.
    EXPECT_EQ(LMKDIR((folder / "a/b").c_str()), 0);
    EXPECT_EQ(LMKDIR_RECURSIVE((folder / "a/b/c/").c_str()), 1);
    EXPECT_EQ(LMKDIR_RECURSIVE((folder / "a/b/c/").c_str()), 1);
    EXPECT_TRUE(folder.has("a/b/c"));
    folder.write("file", "");
    EXPECT_EQ(LMKDIR_RECURSIVE((folder / "file").c_str()), 0) << "a file is no folder";
}

std::string unzipped(const std::string& zip, const char* entry, const char* password)
{
    int size = 0;
    // The caller owns the returned array and must free it with delete[].
    const std::unique_ptr<char[]> content(LZlibPackager().UnzipToMemory(zip.c_str(), entry, &size, password));
    return content ? std::string(content.get(), static_cast<std::size_t>(size)) : "null";
}

TEST(Zip, ReadsEntriesIntoMemory)
{
    const TemporaryFolder folder;
    const std::string zip = folder / "data.zip";
    std::string table;
    // About 166,000 digits make the entry far larger than the short ones beside it.
    for (int i = 0; i < 20'000; ++i)
        table += std::to_string(i * 7919);
    folder.write("Kelda/item.xml", table);
    folder.write("stored", "x9$Kq2!z");
    folder.write("empty", "");
    ASSERT_EQ(std::system(("cd " + (folder / "") + " && zip -qr -P secret data.zip .").c_str()), 0);

    EXPECT_TRUE(unzipped(zip, "Kelda/item.xml", "secret") == table);
    EXPECT_EQ(unzipped(zip, "stored", "secret"), "x9$Kq2!z");
    EXPECT_EQ(unzipped(zip, "Kelda/Item.xml", "secret"), "null");
    // An empty entry can't be told from a missing one: both give null.
    EXPECT_EQ(unzipped(zip, "empty", "secret"), "null");
    EXPECT_EQ(unzipped(folder / "none.zip", "empty", nullptr), "null");
    // Classic zip encryption checks a password with a single byte, so about four of a thousand
    // wrong ones get past it. A stored entry has no compressed stream to break on them, which
    // leaves the checksum of the content to refuse them.
    for (int i = 0; i < 1000; ++i)
        ASSERT_EQ(unzipped(zip, "stored", std::to_string(i).c_str()), "null") << "password " << i;
}

TEST(Zip, UnpacksToDiskAndNeverLeavesTheFolder)
{
    const TemporaryFolder folder;
    // The current directory belongs to the whole process, so it is put back before the results are
    // checked.
    const std::string start = std::filesystem::current_path();
    makeZip(folder / "good.zip", {{"x/y/z.txt", "deep"}, {"w/", ""}, {"top", "1"}});
    makeZip(folder / "evil.zip", {{"../outside", "bad"}});
    std::filesystem::create_directory(folder / "in");
    EXPECT_EQ(LZlibPackager().Unzip_Folder((folder / "good.zip").c_str(), (folder / "in").c_str(), nullptr), 0);
    EXPECT_NE(LZlibPackager().Unzip((folder / "evil.zip").c_str(), nullptr), 0);
    // Zero means refused, 1 unpacked and -1 that the archive has no such entry.
    EXPECT_EQ(LZlibPackager().Unzip_OneFile((folder / "evil.zip").c_str(), "../outside", nullptr), 0);
    EXPECT_EQ(LZlibPackager().Unzip_OneFile((folder / "good.zip").c_str(), "top", nullptr), 1);
    EXPECT_EQ(LZlibPackager().Unzip_OneFile((folder / "good.zip").c_str(), "none", nullptr), -1);
    std::filesystem::current_path(start);
    EXPECT_EQ(folder.read("in/x/y/z.txt"), "deep");
    EXPECT_TRUE(folder.has("in/w"));
    EXPECT_FALSE(folder.has("outside"));
}

}
