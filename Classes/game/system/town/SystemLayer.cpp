/*
 * Builds the town with its menus, asks the server for news on entry, and turns presses and replies
 * into scenes and popups. initMenu draws what is known already; notifyEnter starts the animations
 * and sends the requests, and the answers come back through updateDataOnTop and updateTopMenuData.
 * Some presses therefore only send a request, and its reply opens the guild or the event list.
 * isFirstEntry_ and isWelcomePending_ bridge the wait after an entry: the mail status decides
 * between the mail box and a greeting.
 */
#include "game/system/town/SystemLayer.h"

#include "GameContext.h"
#include "data/Contents.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/TutorialAndChat.h"
#include "net/AccountRecords.h"
#include "net/ReplyIds.h"
#include "net/ST_ChatMsgData.h"
#include "net/ScreenServices.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "ui/CustomParallaxNode.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr int kTown = 26000001;
// Name of the delayed opening, by which comeBack can cancel it.
constexpr const char* kMailBox = "_enterMailBoxScene";
// Tag of the child whose presence alone tells hasPurchaseInProgress that a purchase runs.
constexpr int kPurchaseDimmer = 100000000;

bool isInTutorial()
{
    return tutorial().IsPlayingTutorial();
}

// Groups of the tutorial in which the first heroes are summoned.
bool isSummoningInTutorial()
{
    const int group = tutorial().getCurGroupType();
    return group >= 15 && group <= 18;
}

}

void SystemLayer::install()
{
    // The answers capture no layer, so they don't depend on a town that is gone; the cast makes a
    // call for another kind of layer do nothing.
    ScreenServices& answers = screenServices();
    answers.beginnerRewardTaken = [](int) { return checkCanBeginnerReceived_Reward(); };
    answers.restartSystemMessage = [](AbsLayer& layer) {
        if (auto* town = dynamic_cast<SystemLayer*>(&layer))
            town->triggerSystemMsgAction();
    };
}

// Nodes and the snapshot let go first, then the caches are emptied: removeUnused leaves a texture
// that something still holds, so releasing later would keep it in memory.
SystemLayer::~SystemLayer()
{
    s_mapArmatureChar.clear();
    s_pBGMapEnterArm = nullptr;
    clearOnOffArm();
    snapshot_ = nullptr;
    removeAll();
    engine::armatures().clear();
    engine::textures().removeUnused();
    engine::director().purgeCaches();
}

// --- Places

Node* SystemLayer::town() const
{
    return ui::find(getView(), {kTown});
}

Node* SystemLayer::buildings() const
{
    return ui::find(getView(), {kTown, 20000});
}

Node* SystemLayer::hubMenu() const
{
    return ui::find(getMenu(), {10000, 10000});
}

Node* SystemLayer::toastBox() const
{
    return ui::find(getView(), {20000});
}

void SystemLayer::letDrag(bool allowed)
{
    // A missing town and one without parallax both give null here, and nothing happens.
    if (auto* parallax = dynamic_cast<CustomParallaxNode*>(town()))
        parallax->setEnableDrag(allowed);
}

// --- Building

void SystemLayer::initData(const char*)
{
    if (NaverBridge::sharedNaver().getNaverCafeEnable())
        NaverBridge::sharedNaver().naverSyncGameUserId(nullptr, {});
}

void SystemLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int newAccountOpening = 1;
    ui::hide(getBG(), {});
    buildTown(view);
    layouts().createLayer(menu, "MainUIMenuTest.xml");
    ui::showOnly(menu, {10000}, 10000, {10000, 20000});
    rememberPlaces();

    // The side menu stays open here, so what would fold it with a press beside it must not cover the town.
    if (Node* beside = ui::find(getRightTopMenu(), {23007001})) {
        // Opacity hides it but wouldn't stop it from taking presses, so it is also disabled; the
        // cascade makes its children vanish with it.
        beside->setCascadeOpacity(true);
        beside->setOpacity(0);
        ui::enable(beside, {}, false);
    }
    updateDataOnTop(nullptr);
    updateTopMenuData(nullptr);
    _initBGArmature();
    _preloadPVEArmature();
    _preloadEtcResource();

    // True ends the building here, before the cover, the pulse and the alarm marks.
    if (checkAppOrPatchKickOut())
        return;
    if (tutorial().getCurGroupType() == newAccountOpening) {
        tutorial().helper_preloadCharSummonEffect();
        coverWithBlack();
    }
    const bool isSocialOff = ui::isFeatureOff("social");
    // One of the two nodes shows; quickMenuCallback asks the same switch whether to open the
    // social scene or the popup for questions.
    ui::show(hubMenu(), {20000, 10000}, !isSocialOff);
    ui::show(hubMenu(), {20000, 20000}, isSocialOff);
    startPulse();
    _updateLeftMenuUI();
    _updateContentsOpenUI();
    _applyAlrams();
}

void SystemLayer::coverWithBlack()
{
    const engine::Size visible = engine::director().visibleSize();
    const auto cover = Sprite::create("blackpoint.png");
    // The scale is the visible size itself, so a picture of one unit covers the screen; after the
    // fade of 0.8 seconds it removes itself.
    cover->setScale(visible.width, visible.height);
    cover->setPosition(visible.width / 2, visible.height / 2);
    cover->run(engine::sequence({engine::fadeOut(0.8f), engine::removeSelf()}));
    add(cover, 10);
}

// --- Entering

void SystemLayer::notifyEnter(bool returning)
{
    // Cleared first, so that a greeting left over from an earlier entry can't play now. A player
    // who returns gets none, and a known account gets it only with the mail status.
    isWelcomePending_ = false;
    AbsLayer::notifyEnter(returning);
    triggerSystemMsgAction();
    // comeBack has to run before requestNews: it ends the first entry, so the mail status asked
    // for below no longer opens the mail box by itself.
    if (returning)
        comeBack();
    else if (!hub().getIsNewAccount())
        isWelcomePending_ = true;
    else if (const AbsScene* scene = layouts().getScene())
        sounds().setVolumBGM(scene->getCurBGMVolume()); // newcomers come from silence
    if (!isInTutorial())
        layouts().showChat();
    // Undoes the lock that enterAdventure leaves behind.
    letDrag(true);
    refreshLocks();
    _updateContentsOpenUI();
    startPulse();
    requestNews();
}

void SystemLayer::comeBack()
{
    constexpr int firstBattle = 4;
    if (const Player* owner = player()) {
        std::vector<int> clearedMaps;
        for (int i = 0; i < owner->mapProgress().getMapClearInfoSize(); ++i)
            clearedMaps.push_back(owner->mapProgress().getMapClearInfo(i).mapId);
        tutorial().triggerAtCondition(clearedMaps, owner->purse.level);
    }
    if (tutorial().getCurGroupType() == firstBattle || isSummoningInTutorial())
        if (Node* warmedUp = ui::find(getView(), {8009}))
            warmedUp->removeAll();
    tutorial().setIdCurClearedMap(-1);
    // Together with the cancel below, this limits the mail box opening by itself to the time
    // before the first return to the town.
    isFirstEntry_ = false;
    cancel(kMailBox); // it waits while the town is covered
    _managePVEArmature();
}

void SystemLayer::requestNews()
{
    const Player* owner = player();
    if (isGuildAskedOnEntry_)
        hub().ZYRPlayer_PACKET_REQ_GUILD_DATA();
    // Each kind is asked for singly, and the replies pass through onMainStatus. Kind 4 is the
    // mails, which also decide about the greeting.
    for (const std::uint8_t kind : {1, 9, 10, 11, 2, 5, 3, 4, 7, 8, 12})
        hub().ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(kind);
    _updateEventNotiDisplay();

    // Banners wait until the end of the offer is known: reply 482 asks for them.
    if (!isInTutorial() && owner && owner->purchases.setOfferState != 0 && owner->purchases.setOfferEnd == 0)
        return hub().ZYRPlayer_PACKET_REQ_SUBSTANTIAL_ENDTIME();
    once("cb_reqBanner", 0.2f, [this](float) { cb_reqBanner(); });
    checkSubstantialSet();
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
    spreadRightTopMenu(true, 0.01f);
}

// --- Replies

void SystemLayer::updateDataOnTop(const Packet* packet)
{
    // Null asks for a full redraw, as initMenu does; replies that are not listed below change
    // nothing here.
    if (!packet) {
        setBGOnOffArmature();
        return _refreshUI();
    }
    switch (packet->id) {
    case reply::SecretShopOpened:
        return _refreshUI();
    case reply::DayBegan:
        return _refreshRightTopNoty();
    case reply::BeginnerRewarded:
    case reply::SpecialBonusRewarded:
        return onSevenDaysReward(*packet);
    case reply::LevelUpMissionRewarded:
        return onLevelUpReward(*packet);
    case reply::CrystalGift:
        return onCrystalGift();
    case reply::NickNameChanged:
    case reply::ProfileImageChanged:
    case reply::ProfileFrameChanged:
    case reply::IntroductionChanged:
    case reply::GuildLeft:
        return onProfileReply(*packet);
    case reply::GuildLoaded:
        return onGuildData();
    case reply::WarStatus:
        return onGuildWarStatus(*packet);
    case reply::ChatMessage:
        // The message is only a signal; the state of the war itself is asked for.
        if (packet->payloadReader().u8(0) == CHAT_WAR_DECLARED)
            hub().ZYRPlayer_PACKET_REQ_GUILDWAR_STATUS_BASIC();
        return;
    case reply::MainStatus:
        return onMainStatus(*packet);
    case reply::EventsEnd:
        return onEventList();
    case reply::SetOfferEnd:
        // The end time is set before the offer is checked, and the banner request that requestNews
        // held back goes out last.
        SetPackageEndTimeByCondition(1, 1);
        checkSubstantialSet();
        return cb_reqBanner();
    case reply::BannersEnd:
        return onBannerList();
    default:
        return;
    }
}

void SystemLayer::updateTopMenuData(const Packet* packet)
{
    AbsLayer::updateTopMenuData(packet);
    if (packet && packet->id == reply::PurchaseReported) {
        _refreshUI();
        _updateLevelUpMissionPopup();
    } else if (packet && packet->id == reply::ProductList) {
        _updateLeftMenuUI();
    }
}

void SystemLayer::onMainStatus(const Packet& packet)
{
    constexpr int mails = 4;
    const auto status = packet.payloadReader().at<LayoutManager::MainStatus>(0);
    layouts().set_RES_MAINSTATUS_CHANGE_CHECK(status);
    _refreshUI();
    if (status.kind != mails)
        return;
    // Mails on the first entry open the mail box and skip the greeting. isWelcomePending_ stays
    // set then, and notifyEnter clears it on the way back.
    if (isFirstEntry_ && !isInTutorial() && status.value > 0)
        return once(kMailBox, 0.4f, [this](float) { _enterMailBoxScene(); });
    // The exchange lets the greeting play once per entry, though mail statuses may come again.
    if (std::exchange(isWelcomePending_, false))
        keeperVoice().playSystemMessage("welcome");
}

// For these two replies the whole game data is loaded afresh; false leaves any other to the
// caller.
bool SystemLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::GuildLoaded && awaitedReply != reply::AccountClosed)
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

// --- Presses

bool SystemLayer::hasPurchaseInProgress() const
{
    return childByTag(kPurchaseDimmer) != nullptr;
}

bool SystemLayer::menuCallback(Node* sender)
{
    // The banner list takes every press while it is on top, and during a purchase the press is
    // swallowed.
    if (isTopPopup("BannerListPopup.xml"))
        return hasPurchaseInProgress() || _menucallback_bannerList(sender);
    // The millions of the tag choose the menu: 1007010 goes to the quick menu, 2007004 to the town
    // view.
    switch (sender->tag() / 1000000) {
    case 1:
        return quickMenuCallback(sender);
    case 2:
        return menuCallbackMainView(sender);
    default:
        return false;
    }
}

void SystemLayer::openNow(int sceneTag, const char* param)
{
    layouts().openScene(sceneTag, false, false, param);
}

void SystemLayer::openLater(int sceneTag, const char* param)
{
    runDelayScene(sceneTag, sceneTag == SCENE_MAP, param);
}

bool SystemLayer::menuCallbackMainView(Node* sender)
{
    struct Door {
        int button;
        std::uint8_t contents; // 0: always open
        int scene;
        bool opensNow;
        const char* param;
    };
    // Doors that need only the check and a scene; buttons with steps of their own are in the
    // switch below. Ranking has contents 0 and skips the check.
    static constexpr Door doors[] = {
        {2007002, CONTENTS_FOREST, SCENE_MYSTERIOUS_FOREST, false, nullptr},
        {2007003, CONTENTS_TOWER, SCENE_TOWER, true, nullptr},
        {2007005, CONTENTS_FORGE, SCENE_FORGE, false, nullptr},
        {2007008, CONTENTS_STORE, SCENE_STORE, true, "0"},
        {2007009, CONTENTS_SPECIAL_MAPS, SCENE_HISTORIC_SITE, true, nullptr},
        {2007013, 0, SCENE_RANKING, false, nullptr},
        {2007014, CONTENTS_PROVING_GROUND, SCENE_PROVE, false, nullptr},
        {2007015, CONTENTS_RESTAURANT, SCENE_RESTAURANT, false, nullptr},
    };
    const int button = sender->tag();
    for (const Door& door : doors) {
        if (door.button != button)
            continue;
        // A locked door counts as handled too, so the press isn't passed on.
        if (door.contents != 0 && !check_OpenContents(door.contents, 0, toastBox()))
            return true;
        door.opensNow ? openNow(door.scene, door.param) : openLater(door.scene, door.param);
        return true;
    }
    switch (button) {
    case 2007004:
        return enterArena();
    case 2007006:
        if (check_OpenContents(CONTENTS_GUILD, 0, toastBox()))
            hub().ZYRPlayer_PACKET_REQ_GUILD_DATA(); // the reply opens the guild
        return true;
    case 2007007:
        return enterSummons();
    case 2007010:
        return enterAdventure();
    case 2007011:
        return pressSecretShop(2);
    case 2007012:
        return pressSecretShop(1);
    case 2007016:
        return pressBanner(button);
    default:
        return false;
    }
}

bool SystemLayer::enterSummons()
{
    constexpr int summonsEntered = 14;
    if (isSummoningInTutorial())
        hub().ZYRPlayer_PACKET_DATA_TRACKING(summonsEntered);
    openNow(SCENE_GACHA);
    return true;
}

bool SystemLayer::enterAdventure()
{
    sounds().playEffect(SoundManager::SELECT_ADVENTURE, 1);
    layouts().setIsPlaySndEffect(false);
    // Without a cleared map the way leads to the chapters, and showStoryChapters runs before their
    // scene is opened.
    const bool hasClearedMap = player() && player()->mapProgress().findLastMapClearInfo(0);
    if (!hasClearedMap)
        screenServices().showStoryChapters();
    openLater(hasClearedMap ? SCENE_MAP : SCENE_MAP_CHAPTER);
    // Keeps the town still while the delayed scene is on its way; notifyEnter allows dragging
    // again.
    if (layouts().getAbsScene())
        letDrag(false);
    return true;
}

// Opponents see the name, so it must be the player's own choice: typed here, or that of an account elsewhere.
bool SystemLayer::enterArena()
{
    if (!player() || !check_OpenContents(CONTENTS_ARENA, 0, toastBox()))
        return true;
    const PlayerProfile& profile = player()->profile;
    const int account = engine::settings().getInt("strAccountType", ACCOUNT_SIGNED_OUT);
    // A change time of 0 means that no name was typed here. Such a player passes only with one of
    // the two account types listed; someone signed out who merely has a name is asked all the
    // same.
    const bool isNameChosen =
        profile.nickNameChangeTime != 0 || account == ACCOUNT_FACEBOOK || account == ACCOUNT_GOOGLE;
    if (profile.nickName[0] != '\0' && isNameChosen)
        openNow(SCENE_PVP_ENTER);
    else
        askNickName(true);
    return true;
}

bool SystemLayer::quickMenuCallback(Node* sender)
{
    switch (sender->tag()) {
    case 1007002:
        makeChangeProfileUIPopup();
        return true;
    case 1007007:
        openNow(SCENE_DAILY_ATTEND);
        return true;
    case 1007008:
        openNow(SCENE_MAIL_BOX);
        return true;
    case 1007009:
        _show7DaysBonusPopup();
        return true;
    case 1007010:
        hub().ZYRPlayer_PACKET_REQ_EVENTLIST(); // the reply opens the popup
        return true;
    case 1007011:
        showSubstantialSetInfoPopup();
        return true;
    case 1007012:
        showSubstantialSetPopup();
        return true;
    case 1007013:
    case 1007014:
        pressBanner(sender->tag());
        return false;
    case 1007015:
        showOpenContentsLvPopup();
        return true;
    case 1007016:
        slideContentsPanel();
        return true;
    case 1007017:
        if (ui::isFeatureOff("social"))
            makeRequestQnAPopup();
        else
            openNow(SCENE_SOCIAL);
        return true;
    case 1007018:
        return pressBanner(sender->tag());
    case 1007019:
        showFAQPopup();
        return true;
    case 1007020:
        _show7DaysSpecialBonusPopup();
        return true;
    case 1007021:
        _showLevelUpMissionPopup();
        return true;
    default:
        return false;
    }
}

void SystemLayer::slideContentsPanel()
{
    Node* panel = ui::find(hubMenu(), {50000});
    const Node* outside = ui::find(panel, {8001});
    // moveBy is relative, so a new move may start only when the panel is at rest, or it would no
    // longer stop at its two places.
    if (!panel || !outside || panel->runningActions() > 0)
        return;
    // Read before the marks swap. A visible 8001 means that the panel is outside: it then moves by
    // 120, otherwise by -120.
    const bool slidesIn = outside->visible();
    ui::show(panel, {8001}, !slidesIn);
    ui::show(panel, {8002}, slidesIn);
    panel->run(engine::moveBy(0.1f, {slidesIn ? 120.f : -120.f, 0}));
}

// --- Back key

// Closing a start-up banner shows the next one.
void SystemLayer::keyReleased(int key)
{
    const bool isBack = key == engine::KeyBack || key == engine::KeyBackspace;
    // Asked before popPopup, after which another popup may be on top.
    const bool isStartUpBanner = isTopPopup("BannerUITest_Multi.xml");
    // Only a back key on one of the two banner popups is handled here, and not while the chat
    // fills the screen; the base class gets the rest.
    if (!isBack || layouts().isChatModeFull() || (!isStartUpBanner && !isTopPopup("BannerUITest.xml")))
        return AbsLayer::keyReleased(key);
    // The key is dropped, so the banner can't close under a running purchase.
    if (hasPurchaseInProgress())
        return;
    popPopup(false);
    if (isStartUpBanner)
        ShowNextMultiBannerPopup();
}

bool SystemLayer::onBackKey_released()
{
    // The key only serves as an occasion to check the offer; false reports it as not handled here.
    checkSubstantialSet();
    return false;
}
