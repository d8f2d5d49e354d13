// The first screen before a local server with a few small downloads of a test's own.
#pragma once

#include "ui/ScreenKit.h"

#include "ZipForTests.h"
#include "engine/storage/Settings.h"
#include "game/system/start/InitLayer.h"
#include "platform/PushNotificationBridge.h"
#include "sample/server/LocalServer.h"
#include "tutorial/TutorialProcMgr.h"

// A test prepares files and settings, calls boot(), and then uses the playUntil methods, which
// step the local server, the hub and the app in turn.
class BootKit : public ScreenKit {
protected:
    BootKit()
    {
        enterWorld();
        folder.write("package/filelist.txt", "./res/copied.txt\r\n");
        folder.write("package/res/copied.txt", "new");
        folder.write("package/zipfilelist.txt", "sounds.zip\r\n");
        folder.write("package/zipfilelist_locale.txt", "pictures.zip\r\n");
        // What was downloaded or copied comes before the package and the samples, so a
        // writable/res/data.zip hides the one in the sample folder.
        engine::files().setSearchPaths(
            {folder / "writable/res/", folder / "writable/", folder / "package/", sampleFolder() + "/res/"});
        serve("full_patch/17090600/sounds.zip", "res/s/new.mp3", "sound");
        serve("full_patch/17090600/en/pictures.zip", "res/Kelda/en/new.png", "picture");
        serve("patch/17090601.zip", "res/news.txt", "first");
        serve("patch/17090602.zip", "res/news.txt", "second");
        // The link needs its parent folder, which the calls of serve() above have made.
        std::filesystem::create_directory_symlink(downloadFolder() + "/banner", folder / "served/banner");
        // Must exist before configure(), which asks it for its port.
        local = std::make_unique<server::LocalServer>(server::Ports{}, folder / "served", server::Beginning::Newcomer);
        // The region "xx" has no Server_xx element, so nothing gives it a name.
        configure("<LOCALE_ARRAY value='en:ko'/><LOCALENAME_ARRAY value='a:b'/><REGIONE_ARRAY value='us:xx:ko'/>");
        PushNotificationBridge::sharedPNS().setAdvertisingID("tester");
        registerScenes({{SCENE_INIT, InitScene::create}, {SCENE_START, ScreenScene<AbsLayer, SCENE_START>::create}});
    }
    ~BootKit() override
    {
        // These shared objects outlive the test, so the next one would find this one's state in
        // them.
        PushNotificationBridge::sharedPNS() = {};
        CTutorialProcMgr::removeInstance();
    }

    void serve(const std::string& archive, const std::string& name, const std::string& content)
    {
        // The empty file brings its folders into being; makeZip then writes over it.
        folder.write("served/" + archive, "");
        makeZip(folder / ("served/" + archive), {{name, content}});
    }
    void configure(const std::string& elements)
    {
        const std::string address = " ip='127.0.0.1' port='" + std::to_string(local->front.port()) + "'/>";
        folder.write("writable/UserGameData.xml",
            "<ROOT><Server_us name='World'" + address + "<Server_ko name='Home'" + address + elements + "</ROOT>");
        // The configuration may have been looked up before, and a remembered result would hide the
        // new file.
        engine::files().purgeLookup();
    }

    // A player who has been here before, with everything up to that patch.
    void settleIn(const std::string& patchVersion = "17090600")
    {
        auto& settings = engine::settings();
        settings.setText("Locale", "en");
        settings.setText("Region", "us");
        hub->setRegionString("us");
        settings.setText("LastApkResourseCopyVersion", "17090600");
        // Kept per language. "17090600" leaves both served patches to load, "17090601" the second,
        // "17090602" none.
        settings.setText("en.LastPatchVersion", patchVersion);
        settings.setBool("IsNeedFirstZipFileDownload", false);
        settings.setBool("en.IsNeedFirstZipFileDownload_ObbCancel", false);
    }

    InitLayer& boot()
    {
        layouts().openScene(SCENE_INIT, false, true);
        settle();
        return layer<InitLayer>();
    }
    template <class Condition>
    bool playUntil(Condition condition)
    {
        // The condition is asked after the frame, so it sees what this round brought.
        return eventually([&] {
            constexpr float frameTime = 1.0f / LayoutManager::UI_FPS;
            local->step();
            hub->Update(frameTime);
            app->frame(frameTime);
            return condition();
        });
    }
    bool playUntilPopup(const std::string& name)
    {
        const bool came = playUntil([&] { return popupName() == name; });
        if (came)
            step(0.3); // until it takes touches
        return came;
    }
    bool playUntilTitle()
    {
        return playUntil([this] {
            // The condition also acts: it closes a banner that stands before the title.
            if (popupName() == "BannerUITest.xml")
                pressBack();
            return layouts().topSceneTag() == SCENE_START;
        });
    }
    // "-" stands for a key that was never stored, which an empty text could not show.
    std::string setting(const std::string& key) { return engine::settings().getText(key, "-"); }

    // Goes before the inherited folder it serves from.
    std::unique_ptr<server::LocalServer> local;
};
