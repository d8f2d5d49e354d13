/*
 * Plays the start of the game from the language choice to the title, against the local server or
 * with single front server answers handed in by the test. The tests choose what is already stored,
 * what is served and which fault strikes, then compare popups, written files, stored versions and
 * the server's list of served archives. The stored patch version ties these together: it moves on
 * after each good archive, and a later start continues from it. Tests that boot twice keep the
 * same folder and settings, so the second start sees what the first one left.
 */
#include "screens/BootKit.h"

#include "lib/Edition.h"

namespace {

// Confirms both the language and the server popup.
constexpr int kConfirm = 22007021;

TEST_F(BootKit, TheFirstStartLeadsToTheTitle)
{
    hub->setLocaleString("ko"); // of the device
    hub->setRegionString("");
    boot();
    ASSERT_EQ(popupName(), "SelectLanguagePopup.xml");
    EXPECT_TRUE(isShown({10000, 20000, 8000})) << "the device's language is proposed";
    // The list is "en:ko", so this is the second entry, the one already proposed. Touching it
    // takes the choice away, and confirming then keeps the popup open.
    press(22007003);
    press(kConfirm);
    EXPECT_EQ(setting("Locale"), "-") << "none is chosen";
    EXPECT_EQ(popupName(), "SelectLanguagePopup.xml");
    press(22007002);
    press(kConfirm);
    settle();
    EXPECT_EQ(setting("Locale"), "en");

    ASSERT_EQ(popupName(), "SelectServerPopup.xml");
    EXPECT_FALSE(isShown({10000, 20000})) << "a region without a name";
    // Nothing is chosen yet, so this must not get past the popup; the next two presses choose "us"
    // and confirm it.
    press(kConfirm);
    press(22007002);
    press(kConfirm);
    EXPECT_EQ(setting("Region"), "us");
    EXPECT_TRUE(IS_GLOBAL_VERSION);

    ASSERT_TRUE(playUntilPopup("fileDownload_NotiPopup.xml"));
    // The packaged file is in place before the player agrees to any download.
    EXPECT_EQ(folder.read("writable/res/copied.txt"), "new");
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilPopup("BannerUITest.xml"));
    ASSERT_TRUE(playUntilTitle());

    // The order matters: the full set, with the language's own archive first, and then the patches
    // from old to new. What is served after these four is not compared.
    const std::vector<std::string> archives(local->http.served.begin(), local->http.served.begin() + 4);
    EXPECT_EQ(archives,
        (std::vector<std::string>{"full_patch/17090600/en/pictures.zip", "full_patch/17090600/sounds.zip",
            "patch/17090601.zip", "patch/17090602.zip"}));
    // Both patches carry this file, so "second" shows that the later one was unpacked last.
    EXPECT_EQ(folder.read("writable/res/news.txt"), "second");
    EXPECT_EQ(folder.read("writable/res/s/new.mp3"), "sound");
    EXPECT_FALSE(folder.has("writable/17090602.zip"));
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090602");
    // The last step may reach the server after the title is up. The result is not checked here
    // because the comparison below would fail anyway.
    playUntil([this] { return local->front.trackingSteps.back() == 47; });
    EXPECT_EQ(local->front.trackingSteps, (std::vector<int>{1, 2, 4, 5, 40, 41, 42, 43, 44, 45, 46, 47}));
}

// --- Interruptions

TEST_F(BootKit, ALostDownloadIsTriedAgain)
{
    settleIn();
    // Cuts the second patch short. The first one arrives whole, so version and file stay at its
    // state until the retry.
    local->http.faults.add(server::Fault::parse("half:patch/17090602"));
    boot();
    ASSERT_TRUE(playUntilPopup("downloadErr_patchFile.xml"));
    EXPECT_TRUE(textAt({9000}).ends_with("17090602.zip"));
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090601");
    EXPECT_EQ(folder.read("writable/res/news.txt"), "first");
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilTitle());
    EXPECT_EQ(folder.read("writable/res/news.txt"), "second");
}

TEST_F(BootKit, AfterABadArchiveTheNextStartGoesOnFromTheLastGoodOne)
{
    settleIn();
    // The download itself succeeds here; it is the unpacking that fails.
    folder.write("served/patch/17090602.zip", "no archive");
    boot();
    ASSERT_TRUE(playUntilPopup("extractFail_popup.xml"));
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090601");
    press(ui::kPopupSecond);
    EXPECT_TRUE(app->isQuitting());

    serve("patch/17090602.zip", "res/news.txt", "second");
    // Forgets the first start, so that the front of the list shows where the second one begins: at
    // 17090602, without loading 17090601 again.
    local->http.served.clear();
    boot();
    ASSERT_TRUE(playUntilTitle());
    EXPECT_EQ(local->http.served.front(), "patch/17090602.zip");
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090602");
}

TEST_F(BootKit, UnreadableTablesAreNoWayIntoTheGame)
{
    settleIn("17090601");
    // The patch puts a data.zip before the sample's tables in the search order, and its content
    // can't be read as tables.
    serve("patch/17090602.zip", "res/data.zip", "no tables");
    boot();
    EXPECT_TRUE(playUntilPopup("loadErr_gameData.xml"));
}

TEST_F(BootKit, TablesThatAreDamagedLaterAreLoadedAgain)
{
    settleIn();
    // Found in the sample folder, since nothing has been written over it yet.
    const std::string tables = engine::files().readText("data.zip");
    std::string changed = tables;
    // Flips one bit at 1000, 2000 and so on. The size stays right, unlike in the other case, which
    // is cut to half.
    for (std::size_t at = 1000; at < changed.size(); at += 1000)
        changed[at] ^= 1;
    // Takes the place of the patch that made news.txt "second". After a reload the file therefore
    // says "first", from 17090601.
    serve("patch/17090602.zip", "res/data.zip", tables);
    for (const std::string& damaged : {tables.substr(0, tables.size() / 2), changed}) {
        SCOPED_TRACE(damaged.size());
        folder.write("writable/res/data.zip", damaged);
        // With the newest version stored, the start has no patch to load and meets the damaged
        // tables.
        engine::settings().setText("en.LastPatchVersion", "17090602");
        boot();
        ASSERT_TRUE(playUntilPopup("loadErr_gameData.xml"));
        press(ui::kPopupSecond);
        ASSERT_TRUE(playUntilTitle());
        EXPECT_EQ(folder.read("writable/res/data.zip"), tables);
        EXPECT_EQ(folder.read("writable/res/news.txt"), "first") << "with the other patches";
        // Otherwise the next round could pass with the file left over from this one.
        std::filesystem::remove(folder / "writable/res/news.txt");
    }
}

TEST_F(BootKit, ALanguageThatCannotBeLoadedIsNotForEver)
{
    settleIn("17090602");
    // settleIn() marked the full set as loaded for "en" alone, and the server has no "ko" archive
    // to give.
    engine::settings().setText("Locale", "ko");
    hub->setLocaleString("ko");
    boot();
    ASSERT_TRUE(playUntilPopup("downloadErr_zipFile.xml"));
    press(ui::kPopupClose);
    ASSERT_EQ(popupName(), "SelectLanguagePopup.xml");
    press(22007002);
    press(kConfirm);
    ASSERT_TRUE(playUntilTitle());
    EXPECT_EQ(setting("Locale"), "en");
}

TEST_F(BootKit, AFileThatCannotBeCopiedIsNotTakenAsCopied)
{
    settleIn("17090602");
    engine::settings().setText("LastApkResourseCopyVersion", "1");
    // Makes a folder of the name the copied file should get, so the copying fails.
    folder.write("writable/res/copied.txt/in the way", "");
    boot();
    ASSERT_TRUE(playUntilPopup("extractFail_popup.xml"));
    EXPECT_EQ(setting("LastApkResourseCopyVersion"), "1");

    std::filesystem::remove_all(folder / "writable/res/copied.txt");
    folder.write("writable/res/copied.txt", "of an earlier version");
    boot();
    ASSERT_TRUE(playUntilTitle());
    EXPECT_EQ(folder.read("writable/res/copied.txt"), "new");
    EXPECT_EQ(setting("LastApkResourseCopyVersion"), "17090600");
    // The stored 17090602 no longer counts after copying, so the patches are loaded again from the
    // first.
    EXPECT_EQ(local->http.served.front(), "patch/17090601.zip") << "the copied files are older than the patches";
}

TEST_F(BootKit, AFrontServerThatHangsUpOrFallsSilentIsAskedAgain)
{
    settleIn();
    for (const char* fault : {"silence:4", "hangup:7", "hangup:47"})
        local->front.faults.add(server::Fault::parse(fault));
    boot();
    ASSERT_TRUE(playUntilTitle());
    // Asking the front server again must not load a patch twice.
    EXPECT_EQ(std::count(local->http.served.begin(), local->http.served.end(), "patch/17090601.zip"), 1);
}

TEST_F(BootKit, AMissingFontIsLoadedFirst)
{
    settleIn("17090602");
    configure("<LOCALE_ARRAY value='en'/><LOCALEFONT_ARRAY value='own.ttf'/><FONT_URL value='" + local->http.address()
        + "fonts/'/>");
    // Has to follow configure(), which names the font.
    hub->setLocale_DefaultFontName();
    // A file of the right name is there, but its content is no font, so it has to be loaded all
    // the same.
    folder.write("writable/res/f/own.ttf", "no font");
    boot();
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(playUntilPopup("downloadErr_FontFile.xml")) << "it is not served yet, attempt " << i;
        press(ui::kPopupSecond);
        settle();
    }
    ASSERT_TRUE(playUntilPopup("downloadErr_FontFile.xml"));
    std::filesystem::create_directories(folder / "served/fonts/res/f");
    std::filesystem::copy(sampleFolder() + "/res/f/NanumGothicBold.ttf", folder / "served/fonts/res/f/own.ttf");
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilTitle());
    EXPECT_TRUE(folder.has("writable/res/f/own.ttf"));
}

// --- What the front server says

PacketWriter versionCheck(int result)
{
    // One byte of result, 16 zero bytes, then the address as a text of 30.
    return PacketWriter().u8(static_cast<std::uint8_t>(result)).zeros(16).text("http://127.0.0.1:1/", 30);
}

TEST_F(BootKit, AnOldClientIsSentToTheStore)
{
    settleIn();
    // Static because the callback is a plain function pointer and can capture nothing.
    static int event = 0;
    hub->bindXXOSFuncPtr([](int number, const char*, int, int, const char*) { return event = number; });
    boot();
    tell(5, versionCheck(2));
    ASSERT_EQ(popupName(), "app_update_Popup.xml");
    step(0.3);
    press(ui::kPopupSecond);
    EXPECT_EQ(event, 4);
}

TEST_F(BootKit, ARedirectionKeepsThePortUnlessANewOneIsNamed)
{
    settleIn();
    boot();
    hub->setFrontServerPort(7001);
    const struct {
        // 0 and 10000 leave the 7001 set above, while 9999 is taken. That case must stay last, as
        // it changes the port the others rely on.
        int port, used;
    } cases[] = {{0, 7001}, {10000, 7001}, {9999, 9999}};
    for (const auto& c : cases) {
        tell(6, PacketWriter().zeros(9).text("127.0.0.1", 260).i32(c.port));
        EXPECT_EQ(hub->getFrontServerPort(), c.used) << c.port;
        EXPECT_EQ(hub->getFrontServerIP(), "127.0.0.1");
    }
}

TEST_F(BootKit, BannersOfTheDayComeInTheirOrder)
{
    settleIn("17090602");
    // Makes the folders for the copy below, which then overwrites the empty file.
    folder.write("writable/banner/en/a_usbig.jpg", "");
    std::filesystem::copy(downloadFolder() + "/banner/harvest/en/big.jpg", folder / "writable/banner/en/a_usbig.jpg",
        std::filesystem::copy_options::overwrite_existing);
    InitLayer& shown = boot();
    tell(48);
    const struct {
        // By order the third would lead, but its end lies long past. So number 2 with order 2
        // comes first, then number 1 with order 5.
        int number, order, end;
    } banners[] = {{1, 5, INT32_MAX}, {2, 2, INT32_MAX}, {3, 1, 1}};
    for (const auto& b : banners) {
        ST_Banner banner;
        banner.uniqueNumber = b.number;
        // One bit per position, counted from 1.
        banner.openPositions = 1 << (BANNER_BOOT - 1);
        banner.listOrder = static_cast<std::uint8_t>(b.order);
        banner.endTime = b.end;
        copyText(banner.image, "http://127.0.0.1:1/a/");
        tell(49, PacketWriter().put(banner));
    }
    // The banners are shown once this closes the list that 48 began.
    tell(50);
    ASSERT_EQ(popupName(), "BannerUITest.xml");
    EXPECT_EQ(shown.popupRoot()->userWord(), 2) << "the first one is over";
    pressBack();
    step(0.2);
    EXPECT_EQ(shown.popupRoot()->userWord(), 1);
    press(22007002);
    step(0.5);
    EXPECT_EQ(layouts().topSceneTag(), SCENE_START);
    EXPECT_NE(setting("banner.unique.1"), "-") << "not again today";
}

TEST(Downloads, ListsAndTheirFiles)
{
    using Entries = std::vector<std::string>;
    // A last line without its line break is dropped as incomplete, unless it is the sole one, as
    // in the next case.
    EXPECT_EQ(listEntries("a\r\nb\r\nc"), (Entries{"a", "b"}));
    EXPECT_EQ(listEntries("a"), Entries{"a"});
    EXPECT_EQ(listEntries(""), Entries{});
    EXPECT_TRUE(fullSetPart("http://x/", "en/a.zip").path.ends_with("/a.zip"));
    EXPECT_EQ(fullSetPart("http://x/", "en/a.zip").url, "http://x/full_patch/17090600/en/a.zip");
}

}
