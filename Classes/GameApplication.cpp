/*
 * Prepares the application at launch and ties its life to that of GameContext. launched settles
 * language, region, fonts and search path before it opens the logo scene, which needs them, and
 * then hangs the network update on a node outside all scenes. Language and region come from the
 * saved settings first, then from GameUserData, and for the language also from the phone. Values
 * saved under older keys are moved to keys with the language or region in front.
 */
#include "GameApplication.h"

#include "Enterance.h"
#include "GameContext.h"
#include "GameUserData.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "lib/Edition.h"
#include "net/Screens.h"
#include "net/StoredText.h"
#include "platform/WriteableFileSystem.h"

#include <cstdlib>

namespace {

constexpr double kFramesPerSecond = 30;

std::string setting(const char* key)
{
    return engine::settings().getText(key);
}

// --- Keys of earlier versions, which knew only one language and one region

void movePatchVersion(const std::string& locale)
{
    const std::string key = locale + ".LastPatchVersion";
    const std::string earlier = engine::settings().getText("LastPatchVersion", "0");
    const auto number = [](const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); };
    // Moves a number only if it is above 0 and the language has none yet. With "ko", an earlier 12
    // goes to "ko.LastPatchVersion" and the old key becomes "0", so the next start returns here.
    // Text that isn't a number counts as 0.
    if (number(earlier) <= 0 || number(engine::settings().getText(key, "0")) != 0)
        return;
    engine::settings().setText(key, earlier);
    engine::settings().setText("LastPatchVersion", "0");
}

void moveGuestAccount(const std::string& region)
{
    const std::string key = region + ".strAccountID";
    engine::Credentials& kept = engine::credentials();
    const std::string earlier = kept.get("strAccountID", kNoData);
    // An account already kept for the region is not overwritten. Clearing the old ID is what stops
    // the move from running again at the next start.
    if (hasData(earlier) && !hasData(kept.get(key, kNoData)))
        kept.set({{key, earlier}, {region + ".strAccountEncodedPW", kept.get("strAccountEncodedPW", kNoData)},
            {"strAccountID", kNoData}});
}

// --- Language and region

std::string localeOfDevice()
{
    using engine::Language;
    constexpr struct {
        Language language;
        const char* locale;
    } rows[] = {
        {Language::Chinese, "cn"},
        {Language::French, "fr"},
        {Language::German, "de"},
        {Language::Spanish, "es"},
        {Language::Russian, "ru"},
        {Language::Korean, "ko"},
        {Language::Japanese, "jp"},
    };
    const std::string device = engine::deviceLocale();
    // Tested before the table, which knows only the language and would answer "cn" for these two
    // as well.
    if (device.starts_with("zh-TW") || device.starts_with("zh-HK"))
        return "tw";
    for (const auto& row : rows)
        if (row.language == engine::deviceLanguage())
            return row.locale;
    return "en";
}

// The only language of a build is chosen for good; among several the phone's own is taken until the player chooses.
void chooseLocale(const GameUserData& data)
{
    if (const auto only = data.value("LOCALE"))
        return engine::settings().setText("Locale", *only);
    const std::vector<std::string> offered = data.list("LOCALE_ARRAY");
    // A list with one entry is treated like LOCALE: it is saved, and later starts take it from the
    // settings.
    if (offered.size() == 1)
        return engine::settings().setText("Locale", offered.front());
    if (!data.has("LOCALE_ARRAY") || !data.has("LOCALENAME_ARRAY"))
        return;
    const std::string wanted = localeOfDevice();
    const bool isOffered = std::find(offered.begin(), offered.end(), wanted) != offered.end();
    // Set for this run but not saved, so the phone is asked again at the next start. A French
    // phone with only "ko" and "en" on offer gets "en".
    GameContext::getCtx()->setLocaleString(isOffered ? wanted : "en");
}

void settleLocale(const GameUserData& data)
{
    if (const std::string locale = setting("Locale"); !locale.empty())
        movePatchVersion(locale);
    else
        chooseLocale(data);
    // Read again because chooseLocale may just have saved it. It is still empty when the phone's
    // language was taken, and then the locale is already set.
    if (const std::string locale = setting("Locale"); !locale.empty())
        GameContext::getCtx()->setLocaleString(locale);
}

void settleRegion(const GameUserData& data)
{
    if (const std::string region = setting("Region"); !region.empty())
        moveGuestAccount(region);
    else if (const auto only = data.value("REGION"))
        engine::settings().setText("Region", *only);
    if (const std::string region = setting("Region"); !region.empty())
        GameContext::getCtx()->setRegionString(region);
    // Comes after setRegionString, since it reads the region back from the context. With no region
    // saved or given, it gets the one the context already had.
    setEdition(GameContext::getCtx()->getRegionString());
}

// What an earlier installation left behind doesn't fit this one.
void clearWritableFoldersOnce()
{
    constexpr const char* isDue = "isOnceDeleteResoures_ObbCancel";
    // The default of true makes the first start count as due. The flag is cleared only after the
    // folders are gone, so a start cut short in between does the work again.
    if (!engine::settings().getBool(isDue, true))
        return;
    for (const char* folder : {"src/", "res/", "patch/"})
        WriteableFileSystem::removeDirectory(engine::files().writableFolder() + folder);
    engine::settings().setBool(isDue, false);
    engine::settings().setBool("IsNeedFirstZipFileDownload", true);
}

void pauseBattle()
{
    if (GameContext::getCtx()->getIsInLuaBattle())
        battles().callScript("gameScene_ShowPausePopup");
}

}

GameApplication::~GameApplication()
{
    // The listener has to go first. It calls getCtx, which makes a new hub when there is none, so
    // a scene dying after removeCtx would bring the hub back.
    engine::dispatcher().remove(sceneDestructListener_);
    GameContext::removeCtx();
}

void GameApplication::bindXXOSFuncPtr(int (*function)(int, const char*, int, int, const char*))
{
    GameContext::getCtx()->bindXXOSFuncPtr(function);
}

bool GameApplication::launched()
{
    if (!hasView())
        createView("Kelda", GameContext::getVisibleSize());
    setFrameInterval(1 / kFramesPerSecond);
    // Must precede the logo scene, whose pictures are found through the search path and the
    // locale.
    setResourcePath();
    engine::director().replace(Enterance::createScene());

    // The node belongs to no scene, so entered is called by hand to get its timer running, and the
    // network goes on across scene changes. The test keeps a second launch call from adding
    // another update.
    if (!engine::director().notificationNode()) {
        const auto node = engine::Node::create();
        engine::director().setNotificationNode(node);
        node->entered();
        node->every("schedule_networkUpdate", 0, GameContext::schedule_networkUpdate);
    }
    sceneDestructListener_ = engine::dispatcher().on("SceneDestruct", 1, GameContext::listenPurgeCachedData);
    return true;
}

void GameApplication::setResourcePath()
{
    GameContext& hub = *GameContext::getCtx();
    const GameUserData data;
    // The locale comes first, since the effect folder below depends on it: "ko" gives
    // "Kelda/ko/image/effect/". Old folders are removed before the search path is set up over what
    // remains.
    settleLocale(data);
    settleRegion(data);
    hub.setLocale_DefaultFontName();
    screens().initEffects("Kelda/image/effect/", "Kelda/" + hub.getLocaleString() + "/image/effect/", "s/");
    clearWritableFoldersOnce();
    WriteableFileSystem::setSearchPath();
}

void GameApplication::toBackground()
{
    stopLoop();
    pauseBattle();
}

void GameApplication::toForeground()
{
    startLoop();
    // The pause popup is asked for on the way back too, once the loop runs again. Outside a battle
    // nothing happens.
    pauseBattle();
}
