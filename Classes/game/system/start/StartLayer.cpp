/*
 * Runs the title screen: it plays the opening, asks once for the picture quality, offers the
 * logins and servers, and takes the player into the game. Buttons go through menuCallback or, in
 * popups, menuCallbackPopup; replies go through updateDataOnTop, which picks the handler by the
 * server now connected. Entering starts in connectToGame, passes gameEntered and ends in
 * enterWorld, which chooses the next scene. connecting_ and the kSilence timer mark a login under
 * way, and stopConnecting must clear both whenever it fails.
 */
#include "game/system/start/StartLayer.h"

#include "GameContext.h"
#include "GameUserData.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "game/system/start/MigrationPopups.h"
#include "lib/CLocalTimer.h"
#include "lib/Edition.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "net/Session.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kLoadingDimmer = 22000001;
constexpr int kOpeningTag = 8000;
// The name of the timer that limits a login. As long as it is set, packets count as signs of life
// from the game server.
constexpr const char* kSilence = "gameIsSilent";
constexpr const char* kQualityPopup = "StartSettingPopup.xml";
constexpr const char* kGameFailurePopup = "gameserver_ConnectFail.xml";
constexpr const char* kMaintenancePopup = "login_maintenance_popup.xml";

struct Motion {
    const char* file;
    const char* name;
    // Korean uses the plain name, other languages the one with the ending: "main_title" becomes
    // "main_title_global".
    std::string localName() const
    {
        return AbsLayer::hub().getLocaleString() == "ko" ? name : name + std::string("_global");
    }
};
constexpr Motion kOpening{"e/effect_title.xml", "main_title"};
constexpr Motion kLooping{"e/effect_title_loop.xml", "title_loop"};

// With a player's key the hub would take the next connection for one that goes on, and ask for nothing.
void forgetHalfLogin()
{
    if (Player* owner = AbsLayer::player())
        owner->profile.gameKey = 0;
}

// The server calls only the first login a newcomer's, but that one may have broken off before the story.
bool hasSeenNothing(const Player& player)
{
    return player.gacha.tutorialStep == 0 && player.gacha.tutorialValue == 0
        && player.characters().GetCharacterCount() == 1;
}

void track(std::uint8_t step)
{
    AbsLayer::hub().FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(step);
}

}

// --- Life

// What every later screen needs as well is loaded here, where nobody waits for it yet.
StartLayer::StartLayer()
{
    for (const char* file : {"e/effect_team_rankup.xml", "e/effect_battle_result.xml", "e/effect_npc_mission.xml",
             "e/npc_tutorial.xml", "e/effect_main_ui.xml"})
        effects().LoadXML(file);
    screenServices().loadSummonEffects();
    screenServices().loadHeroEffects();
    for (const Motion& motion : {kOpening, kLooping}) {
        effects().LoadXML(motion.file);
        effects().preloadEffect(motion.file, motion.localName());
    }
}

StartLayer::~StartLayer()
{
    // Only the title's own two files go. Those from the constructor's first list stay loaded for
    // the later screens.
    for (const Motion& motion : {kOpening, kLooping})
        effects().RemoveXML(motion.file);
}

void StartLayer::initData(const char*)
{
    NaverBridge::sharedNaver().naverCafeStart(nullptr, {});
    layouts().setNotificationLayer();
}

void StartLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    layouts().createLayer(view,
        IS_JAPAN_VERSION        ? "StartUITest_jp.xml"
            : IS_GLOBAL_VERSION ? "StartUITest_Google_eu.xml"
                                : "StartUITest_Google.xml");

    // Filled by startEffectStop and used as the delay of the loop. If it stays 0 the loop is due
    // at once, so the screen doesn't depend on the opening to go on.
    float length = 0;
    Node* stage = ui::find(view, {20000});
    if (const auto opening = effects().startEffectStop(kOpening.file, kOpening.localName(), length); opening && stage) {
        opening->setPosition(stage->width() / 2, stage->height() / 2);
        stage->add(opening, 1, kOpeningTag);
        once("schedule_playEffect", 1, [this](float dt) { schedule_playEffect(dt); });
    }
    once("schedule_showTitleLooping", length, [this](float dt) { schedule_showTitleLooping(dt); });

    showVersion();
    layouts().setIsBannerShowed(false);
    track(48);
}

// Tells at a glance which servers a tester plays on: L for live, T for test.
void StartLayer::showVersion()
{
    // Host and port must both match, and a region without a known live server matches nothing. The
    // first letter stands for the front server as configured, the second for the one in use now:
    // "LTV.100" means configured live, but at present on a test server.
    constexpr std::uint16_t livePort = 7002;
    const std::string live = GameUserData().liveServer(hub().getRegionString());
    const auto isLive = [&](const std::string& host, std::uint16_t port) {
        return !live.empty() && host == live && port == livePort;
    };
    const std::string configured = isLive(hub().getOriginFrontServerIP(), hub().getOriginFrontServerPort()) ? "L" : "";
    const std::string current = isLive(hub().getFrontServerIP(), hub().getFrontServerPort()) ? "L" : "T";
    ui::setText(getView(), {80000, ui::kText}, text::format("%sV.%lld", configured + current, kBuildVersion));
}

// --- The title's animation

void StartLayer::schedule_playEffect(float)
{
    sounds().playEffect("s/login_title.mp3");
}

void StartLayer::schedule_showTitleLooping(float)
{
    engine::dispatcher().dispatch("SceneDestruct"); // the figures of the screen before are no longer needed
    Node* stage = ui::find(getView(), {20000});
    // The opening stays for another half second above the loop, which is added below it with order
    // 0 against 1, so no gap shows between the two.
    if (Node* opening = ui::find(stage, {kOpeningTag}))
        opening->run(engine::sequence({engine::wait(0.5f), engine::removeSelf()}));
    if (const auto loop = effects().startLoop(kLooping.file, kLooping.localName()); loop && stage) {
        loop->setPosition(stage->width() / 2, stage->height() / 2);
        stage->add(loop, 0, kLooping.name);
    }
    // Put off to a later call, after the loop has been added.
    once("schedule_showStart", 0, [this](float dt) { schedule_showStart(dt); });
}

// --- Picture quality

namespace {

constexpr const char* kHighQuality = "BGResolutionHighSetting";
constexpr int kChosenQuality = 2; // "mode_agreement": 0 not asked yet, 1 low, 2 high

void useQuality(bool isHigh)
{
    // Applies to textures loaded from now on. RGBA4444 takes two bytes for a pixel and RGBA8888
    // four, so low quality halves the memory at the cost of colours.
    engine::Texture::setDefaultFormat(isHigh ? engine::PixelFormat::RGBA8888 : engine::PixelFormat::RGBA4444);
}

// Writes all that belongs to the choice in one go, so the settings can't contradict each other.
// Any call also sets "mode_agreement" to something other than 0, which marks the question as
// asked.
void storeQuality(bool isHigh)
{
    auto& settings = engine::settings();
    useQuality(isHigh);
    for (const char* key : {kHighQuality, "BGEffectSetting", "BattleCutInOnOffSetting"})
        settings.setBool(key, isHigh);
    settings.setInt("FrameRate", isHigh ? 2 : 0);
    settings.setInt("mode_agreement", isHigh ? kChosenQuality : 1);
}

bool canShowHighQuality()
{
    constexpr int tightMemory = 249;
    // Both must hold: a width of 1280 with 250 passes, with 249 it doesn't.
    return engine::director().visibleSize().width >= 1280
        && PushNotificationBridge::sharedPNS().getFirstMemAvail() > tightMemory;
}

}

void StartLayer::schedule_showStart(float)
{
    showStartLogin();
    useQuality(engine::settings().getBool(kHighQuality));
    // The popup is opened before storeQuality changes the settings. The town's pictures wait for
    // the answer, because the answer decides in which format they are decoded.
    if (engine::settings().getInt("mode_agreement") == 0) {
        showQualityPopup(canShowHighQuality());
        storeQuality(false); // until the player has answered
    } else {
        fetchTownPictures();
    }
    ui::show(getView(), {60000});
}

// Two things are shown apart: 8001 and 8005 are the marks of low and high that the player moves,
// while the other four tell which one suits the device. When the popup is opened again from the
// title, the two may differ.
void StartLayer::showQualityPopup(bool marksHigh)
{
    const bool isHighBetter = canShowHighQuality();
    pushPopup(kQualityPopup);
    Node* choice = ui::find(popupRoot(), {10000});
    ui::show(choice, {8001}, !marksHigh);
    ui::show(choice, {8005}, marksHigh);
    for (const int mark : {8002, 8003})
        ui::show(choice, {mark}, !isHighBetter);
    for (const int mark : {8006, 8007})
        ui::show(choice, {mark}, isHighBetter);
}

// The town is full of pictures; they are decoded while the player looks at the title.
void StartLayer::fetchTownPictures()
{
    const auto hold = [this](const std::string&, engine::Texture* texture) { townPictures_.emplace_back(texture); };
    for (const char* layout : {"MainUITest.xml", "MainUIMenuTest.xml"})
        for (const std::string& picture : layouts().picturesOf(layout))
            engine::textures().loadAsync(picture, hold, this);
}

// The visible mark is the only place where the open choice is kept. The two choice buttons just
// move it; any other button that gets here confirms it. A touch beside the popup doesn't, since
// menuCallbackPopup takes that one away first.
bool StartLayer::pressQuality(int button)
{
    Node* choice = ui::find(popupRoot(), {10000});
    if (button == ui::kPopupOk || button == ui::kPopupSecond) {
        ui::show(choice, {8001}, button == ui::kPopupOk);
        ui::show(choice, {8005}, button == ui::kPopupSecond);
        return true;
    }
    const Node* high = ui::find(choice, {8005});
    const bool isHigh = high && high->visible();
    storeQuality(isHigh);
    if (isHigh) // until the answer everything was kept small
        engine::textures().reload(engine::PixelFormat::RGBA8888);
    fetchTownPictures();
    track(isHigh ? 49 : 50);
    popPopup(true);
    return true;
}

// --- Buttons

bool StartLayer::menuCallback(Node* sender)
{
    const int tag = sender->tag();
    // Popups come before the check of connecting_, so their buttons still work during a login,
    // while all the buttons of the screen itself are swallowed.
    if (ui::menuPart(tag) == ui::kPopupRoot)
        return menuCallbackPopup(sender);
    if (connecting_)
        return true;

    // Each way to log in has two buttons: the first goes through pressLogin, the other signs in
    // directly.
    for (const AccountLogin& login : kAccountLogins) {
        if (tag == login.firstButton)
            return pressLogin(login), true;
        if (tag == login.nextButton)
            return signIn(login.type), true;
    }
    constexpr struct {
        int button;
        void (StartLayer::*act)();
    } rows[] = {
        {2007002, &StartLayer::touchToStart},
        {2007012, &StartLayer::loginWithId},
        {2007013, &StartLayer::showStartLogin},
        {2007014, &StartLayer::openServerPopup},
        {2007015, &StartLayer::openIdPanel},
        {2007016, &StartLayer::openCharacterPopup},
    };
    for (const auto& row : rows)
        if (tag == row.button)
            return (this->*row.act)(), true;
    if (tag == 2007019)
        return showQualityPopup(engine::settings().getInt("mode_agreement") == kChosenQuality), true;
    return false;
}

// What a handler leaves alone may be a button that means the same in all popups.
bool StartLayer::menuCallbackPopup(Node* sender)
{
    constexpr int besideThePopup = 22007000;
    constexpr struct {
        const char* popup;
        bool (StartLayer::*press)(int button);
    } rows[] = {
        {kQualityPopup, &StartLayer::pressQuality},
        {"popup_guest_confirm", &StartLayer::menuCallback_popupGuestConfirm},
        {"frontserver_Bann.xml", &StartLayer::restartWithoutAccount},
        {"frontserver_WithDrawal.xml", &StartLayer::restartWithoutAccount},
        {"MigrationSuccess_PopupOk.xml", &StartLayer::pressMigrationSuccess},
        {"ChangeServerPopup.xml", &StartLayer::pressServerPopup},
        {"SelectServerPopup.xml", &StartLayer::pressRegion},
        {"change_region_popup.xml", &StartLayer::restartInRegion},
    };
    const int tag = sender->tag();
    if (tag == besideThePopup)
        return true;
    // The handler of the popup on top has the last word: its result is returned, and the checks
    // below are not reached. Popups with many names, agreements and migrations, are recognised
    // after the fixed ones.
    for (const auto& row : rows)
        if (isTopPopup(row.popup))
            return (this->*row.press)(tag);
    for (const AccountLogin& login : kAccountLogins)
        if (isTopPopup(login.agreement))
            return pressAgreement(tag);
    if (const auto migration = topMigration())
        return pressMigration(*migration, tag);
    // Does not return, so the button keeps its common meaning through the false at the end. Only
    // the waiting time starts anew.
    if (isTopPopup(kGameFailurePopup) && !session().isFront)
        awaitGame(); // it is called again, while the player may choose another
    if (isTopPopup(kMaintenancePopup) && tag == ui::kPopupOk)
        return popPopup(true), true;
    return false;
}

// --- Replies

void StartLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet)
        return;
    using Handler = void (StartLayer::*)(const PacketReader& in);
    struct Row {
        std::uint16_t reply;
        Handler handle;
    };
    // The two servers number their replies independently, so a number has a meaning only together
    // with the connection it came from. A new reply must go into the table of the server that
    // sends it.
    static constexpr Row ofFrontServer[] = {
        {12, &StartLayer::onAccountLogin},
        {16, &StartLayer::onMigration},
        {20, &StartLayer::clearCharacters},
        {21, &StartLayer::onCharacters},
        {23, &StartLayer::clearServers},
        {24, &StartLayer::onServers},
        {25, &StartLayer::onServerListEnd},
        {27, &StartLayer::onSuggestedServer},
        {29, &StartLayer::onMayEnter},
    };
    static constexpr Row ofGameServer[] = {
        {3, &StartLayer::gameEntered},
        {31, &StartLayer::enterWorld},
    };
    // Comes before the lookup, so that replies without a handler also prove that the server is
    // alive.
    if (isScheduled(kSilence))
        awaitGame();
    const PacketReader in = packet->payloadReader();
    // Calls the first row that fits; a reply with no row is ignored here.
    const auto answer = [&](const auto& rows) {
        for (const Row& row : rows)
            if (row.reply == packet->id)
                return (this->*row.handle)(in);
    };
    if (hub().IsGameServerConnected())
        answer(ofGameServer);
    else
        answer(ofFrontServer);
}

// --- Into the game

void StartLayer::touchToStart()
{
    const AbsScene* scene = layouts().getScene();
    // The next scene is already loading, so a second touch must not connect again.
    if (scene && scene->childByTag(kLoadingDimmer))
        return;
    // An account with a permission other than 0 gets in during maintenance as well; all others
    // need state 0.
    if (hub().getAccountPermission() != 0 || selected_.state == 0)
        connectToGame();
    else
        showMaintenance();
}

void StartLayer::connectToGame()
{
    // No server has been chosen yet, or its address never came.
    if (selected_.address[0] == 0 || selected_.port == 0)
        return;
    // From here on menuCallback ignores the screen's buttons. The timer is set and the old key
    // dropped before the connection is tried, since the hub looks at the key when it connects.
    connecting_ = ui::dimmer();
    add(connecting_, 200);
    awaitGame();
    forgetHalfLogin();
    hub().Network_ConnectTry(selected_.address, selected_.port);
}

// A server that hangs up or falls silent tells nobody.
void StartLayer::awaitGame()
{
    constexpr float longestSilence = 15;
    // updateDataOnTop sets the timer again for each packet, so 15 seconds limit the gap between
    // two packets and not the whole login.
    once(kSilence, longestSilence, [](float) { hub().Network_GiveUp(); });
}

void StartLayer::stopConnecting()
{
    cancel(kSilence);
    // The member is emptied before the node goes, so a second call finds nothing to remove and
    // does no harm.
    if (const auto mark = std::exchange(connecting_, nullptr))
        remove(mark);
}

// Ends the login before the popup opens; otherwise the dimmer would go on blocking the title and
// the timer could fire behind the popup.
void StartLayer::showNetworkErrorPopup(bool gameServer)
{
    stopConnecting();
    forgetHalfLogin();
    AbsLayer::showNetworkErrorPopup(gameServer);
}

// More than a question: when the answer is false the player has already been shown the network
// popup, so callers just return.
bool StartLayer::canAskFrontServer()
{
    if (session().isConnected && session().isFront)
        return true;
    showNetworkErrorPopup(false);
    return false;
}

void StartLayer::showMaintenance()
{
    constexpr engine::Color3 color{248, 255, 185};
    constexpr engine::Color3 marked{255, 127, 23};
    Node* root = pushMessage("PopupMaintenance.xml", kMaintenancePopup, ui::words("ui.maintenance.noti"));
    auto* period = ui::find<engine::RichText>(root, {9001});
    // The notice itself is already up. Only the period is left out if its end is not known, and no
    // half sentence appears.
    if (!period || selected_.maintenanceEnd <= 0)
        return;
    const std::string when =
        ui::words("ui.maintenance.noti.time", CLocalTimer::converttime_t2String_M(selected_.maintenanceStart),
            CLocalTimer::converttime_t2String_M(selected_.maintenanceEnd));
    LayoutManager::makeRichTextUI(period, when, nullptr, color, marked, 20);
}

void StartLayer::gameEntered(const PacketReader& in)
{
    if (in.u8(0) != 1) {
        stopConnecting();
        // exchange gives the old value and stores true. The first refusal finds false and is
        // merely told; the next finds true and goes on to the network popup, whose text is then
        // replaced, so the popup must be opened first.
        if (!std::exchange(wasRefused_, true)) // another server may be kinder
            return tellRefusal(ui::words("ui.MessageText.IDPWError"));
        showNetworkErrorPopup(false);
        return ui::setText(popupRoot(), {ui::kText}, ui::words("ui.title.sign.in.again"));
    }
    auto& settings = engine::settings();
    // Stored only after the server has accepted the login, so a refused server doesn't replace the
    // last good one.
    settings.setInt("strGameServerNumber", selected_.number);
    settings.setText("strGameServerName", selected_.name);
    settings.setText("strGameServerIP", selected_.address);
    settings.setInt("usGameServerPort", selected_.port);
}

void StartLayer::enterWorld(const PacketReader&)
{
    constexpr int openingOfNewAccounts = 1;
    Player& owner = *player();
    owner.alarms.insert(owner.alarms.end(), {1, 2, 3, 4, 6, 1000});
    if (hasSeenNothing(owner))
        hub().setIsNewAccount(true);

    // A new account goes to the story without resuming the tutorial, as PrologLayer starts that
    // itself. For others resume must come first, because getCurGroupType is asked about the group
    // it has set; if that is the opening, the story is shown after all.
    bool opensPrologue = hub().getIsNewAccount();
    if (!opensPrologue) {
        tutorial().resume(
            this, owner.gacha.tutorialStep, owner.gacha.tutorialValue, owner.characters().GetCharacterCount());
        opensPrologue = tutorial().getCurGroupType() == openingOfNewAccounts;
    }
    layouts().openScene(opensPrologue ? SCENE_PROLOG : SCENE_SYSTEM, false, true);
}
