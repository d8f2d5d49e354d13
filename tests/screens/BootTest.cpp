#include "screens/BootKit.h"

#include "lib/Edition.h"

namespace {

constexpr int kConfirm = 22007021;

TEST_F(BootKit, TheFirstStartLeadsToTheTitle)
{
    hub->setLocaleString("ko"); // of the device
    hub->setRegionString("");
    boot();
    ASSERT_EQ(popupName(), "SelectLanguagePopup.xml");
    EXPECT_TRUE(isShown({10000, 20000, 8000})) << "the device's language is proposed";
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
    press(kConfirm);
    press(22007002);
    press(kConfirm);
    EXPECT_EQ(setting("Region"), "us");
    EXPECT_TRUE(IS_GLOBAL_VERSION);

    ASSERT_TRUE(playUntilPopup("fileDownload_NotiPopup.xml"));
    EXPECT_EQ(folder.read("writable/res/copied.txt"), "new");
    press(ui::kPopupSecond);
    ASSERT_TRUE(playUntilPopup("BannerUITest.xml"));
    ASSERT_TRUE(playUntilTitle());

    const std::vector<std::string> archives(local->http.served.begin(), local->http.served.begin() + 4);
    EXPECT_EQ(archives,
        (std::vector<std::string>{"full_patch/17090600/en/pictures.zip", "full_patch/17090600/sounds.zip",
            "patch/17090601.zip", "patch/17090602.zip"}));
    EXPECT_EQ(folder.read("writable/res/news.txt"), "second");
    EXPECT_EQ(folder.read("writable/res/s/new.mp3"), "sound");
    EXPECT_FALSE(folder.has("writable/17090602.zip"));
    EXPECT_EQ(setting("en.LastPatchVersion"), "17090602");
    playUntil([this] { return local->front.trackingSteps.back() == 47; });
    EXPECT_EQ(local->front.trackingSteps, (std::vector<int>{1, 2, 4, 5, 40, 41, 42, 43, 44, 45, 46, 47}));
}

}
