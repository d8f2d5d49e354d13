/*
 * Checks what the start of the game makes of its configuration and of what earlier starts stored.
 * GameApplication::setResourcePath() does the work for language, stored keys and folders; it
 * leaves its results in the hub, the settings and the credentials, which is shared state that a
 * case has to reset before the next one. The last test runs a whole application from launch to the
 * boot screen.
 */
#include "net/HubFixture.h"

#include "GameApplication.h"
#include "engine/scene/Director.h"
#include "engine/storage/Settings.h"
#include "lib/Edition.h"
#include "net/StoredText.h"
#include "platform/PushNotificationBridge.h"

namespace {

class StartUp : public HubTest {
protected:
    // The bridge is shared by the whole process, so the permission given in the logo test would
    // otherwise reach later tests.
    ~StartUp() override { PushNotificationBridge::sharedPNS() = {}; }

    void configure(const std::string& elements)
    {
        folder.write("package/UserGameData.xml", "<ROOT>" + elements + "</ROOT>");
        engine::files().purgeLookup();
    }
    std::string localeAfter(const std::string& elements, const std::string& deviceLocale)
    {
        configure(elements);
        device.locale = deviceLocale;
        // Cleared in both places, so each case starts as a first launch. The result reads
        // chosen|stored: "ko|" means ko is in use but was not saved.
        hub->setLocaleString("");
        engine::settings().remove("Locale");
        GameApplication::setResourcePath();
        return hub->getLocaleString() + "|" + engine::settings().getText("Locale");
    }
};

TEST_F(StartUp, ChoosesTheLanguage)
{
    const std::string names = "<LOCALENAME_ARRAY value='a:b'/>";
    // ko comes first and en second, so the Italian device shows that the fallback is en and not
    // the first entry.
    const std::string several = "<LOCALE_ARRAY value='ko:en:tw'/>";
    const struct {
        const char* name;
        std::string elements, device, locale;
    } cases[] = {
        {"nothing is configured", "", "ko-KR", "|"},
        {"a fixed one", "<LOCALE value='de'/>" + several, "ko-KR", "de|de"},
        {"the only one", "<LOCALE_ARRAY value='jp'/>", "ko-KR", "jp|jp"},
        {"the device's is not stored", several + names, "ko-KR", "ko|"},
        {"traditional Chinese", several + names, "zh-HK", "tw|"},
        {"one that is not offered", several + names, "it-IT", "en|"},
        {"without names there is no choice", several, "ko-KR", "|"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(localeAfter(c.elements, c.device), c.locale) << c.name;
}

TEST_F(StartUp, MovesWhatOlderVersionsStored)
{
    engine::settings().setText("Locale", "en");
    engine::settings().setText("Region", "jp");
    engine::settings().setText("LastPatchVersion", "1700");
    engine::settings().setText("strAccountID", "guest1");
    engine::credentials().set("strAccountEncodedPW", "pw");
    // The first start leaves "0" under the old key; the second must not move that over the 1700
    // already stored for en.
    for (int start = 0; start < 2; ++start) {
        GameApplication::setResourcePath();
        EXPECT_EQ(engine::settings().getText("en.LastPatchVersion"), "1700");
        EXPECT_EQ(engine::settings().getText("LastPatchVersion"), "0");
        EXPECT_EQ(hub->storedGuestId(), "guest1");
        EXPECT_EQ(engine::credentials().get("strAccountID"), kNoData);
        EXPECT_EQ(engine::credentials().get("jp.strAccountEncodedPW"), "pw");
    }
    EXPECT_TRUE(IS_GLOBAL_VERSION && IS_JAPAN_VERSION);
    engine::settings().setText("Region", "ko");
    // A negative version is not carried over to the key of the language.
    engine::settings().setText("LastPatchVersion", "-3");
    engine::settings().remove("en.LastPatchVersion");
    GameApplication::setResourcePath();
    EXPECT_FALSE(IS_GLOBAL_VERSION || IS_JAPAN_VERSION);
    EXPECT_FALSE(engine::settings().has("en.LastPatchVersion"));
}

TEST_F(StartUp, ClearsTheWritableFoldersOnlyOnce)
{
    for (const bool isFirst : {true, false}) {
        folder.write("writable/res/a/b.txt", "old");
        GameApplication::setResourcePath();
        // The file must be gone after the first start and still there after the second.
        EXPECT_NE(folder.has("writable/res/a/b.txt"), isFirst);
    }
    EXPECT_TRUE(engine::settings().getBool("IsNeedFirstZipFileDownload"));
}

TEST_F(StartUp, FindsTheFontOfTheLanguage)
{
    configure("<LOCALE_ARRAY value='ko:jp'/><LOCALEFONT_ARRAY value='default:F.ttf'/>");
    hub->setLocale_DefaultFontName();
    for (const auto& [locale, font] :
        {std::pair{"jp", "F.ttf"}, {"ko", "NanumGothicBold.ttf"}, {"", "NanumGothicBold.ttf"}}) {
        hub->setLocaleString(locale);
        EXPECT_EQ(hub->getCurLocale_DefaultFontName(), std::string("res/f/") + font);
    }
    hub->setLocaleString("tw");
    EXPECT_EQ(hub->getLanguageType(), 6);
}

// From launch to the boot screen, with whatever logo pictures there are.
TEST_F(StartUp, ShowsTheLogosAndOpensTheBootScreen)
{
    // The fixture's context and application go first, since the game brings up its own.
    GameContext::removeCtx();
    app.reset();
    engine::files().setPackageRoot(sampleFolder());
    GameApplication game;
    ASSERT_TRUE(game.launched());
    for (int i = 0; i < 10; ++i)
        game.frame(1);
    EXPECT_EQ(screens.told(), "") << "the device has not answered yet";
    PushNotificationBridge::sharedPNS().setGooglePermissions(true);
    int seconds = 0;
    // told() is emptied by each look, so the loop has to catch "scene 2" in the frame that opens
    // it; seconds counts the frames run since the permission.
    while (screens.told() != "scene 2" && ++seconds < 60)
        game.frame(1);
    EXPECT_GE(seconds, 3);
    EXPECT_LT(seconds, 60);
    for (int i = 0; i < 20; ++i)
        game.frame(1);
    EXPECT_EQ(screens.told(), "") << "it opens once";
}

}
