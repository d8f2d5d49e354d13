/*
 * Takes the game from the first screen to the title in steps that the front server's replies
 * drive: version check, first zip files, patches, loading the data, banners. Each reply finds its
 * handler in a table by its id, and the handler asks the next question, waits for the player or
 * begins a batch of downloads. Lists arrive as a begin, rows and an end, and patches and banner
 * pictures gather in the same listed_, one after the other. A lasting silence makes the game
 * connect again, so handlers must bear being run anew from the first question.
 */
#include "game/system/start/InitLayer.h"

#include "GameContext.h"
#include "data/InfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/app/Application.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "lib/PacketReader.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "platform/JavaEvent.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kPatchView = 20000;
constexpr int kPercentText = 9000;
constexpr int kStatusText = 9001;
constexpr int kTipText = 9002;
constexpr int kGirlText = 9003;
constexpr const char* kBannerPopup = "BannerUITest.xml";

void quitGame()
{
    engine::Application::instance()->quit();
}

// Each locale keeps a patch version of its own, under a key such as "ko.LastPatchVersion".
std::string versionKey()
{
    return AbsLayer::hub().getLocaleString() + ".LastPatchVersion";
}

}

// Lives outside the layer so that the count carries on when the screen is built again; the first
// layer gets 1.
static unsigned passes = 0;

InitLayer::InitLayer()
    : pass_(++passes)
{
    hub().setFrontServerIP(""); // an earlier redirection ends here
}

AbsLayer::Node* InitLayer::patchView() const
{
    return ui::find(getView(), {kPatchView});
}

void InitLayer::showStatus(const std::string& key)
{
    ui::setText(patchView(), {kStatusText}, ui::words(key));
}

void InitLayer::track(int step)
{
    hub().FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(static_cast<std::uint8_t>(step));
}

// --- From the logos to the front server

void InitLayer::schedule_delayNextLogo()
{
    // Without a patch view there are no texts or bar to prepare, but the copying below is still
    // scheduled.
    if (patchView()) {
        _update_TipUI();
        _update_GirlUI();
        makePatchBar();
        once("showPatchView", 0.01f, [this](float) { ui::show(patchView(), {}); });
    }
    once("schedule_delayShowPatchView", 0.3f, [this](float) { schedule_delayShowPatchView(); });
}

void InitLayer::schedule_delayShowPatchView()
{
    _initCopyResourceData();
}

void InitLayer::_InitPatchVersion()
{
    // A missing setting reads as 0. With a base version of 100, 0 becomes 100, a stored 90 becomes
    // 99, and a stored 120 stays unless files have to be copied, which makes it 99 too.
    patchVersion_ = std::strtoll(engine::settings().getText(versionKey(), "0").c_str(), nullptr, 10);
    if (patchVersion_ == 0)
        _savePatchVersion(kBaseVersion);
    else if (copyNeeded_ || patchVersion_ < kBaseVersion)
        _savePatchVersion(kBaseVersion - 1); // the copied files have taken the place of patched ones
    // Comes last, because _savePatchVersion may just have changed the field.
    hub().SetDataVersion(patchVersion_);
}

void InitLayer::_savePatchVersion(std::int64_t version)
{
    // Field and setting change together, so that the next start goes on from the version in use
    // now.
    patchVersion_ = version;
    engine::settings().setText(versionKey(), std::to_string(version));
}

// --- Replies of the front server

struct InitLayer::ReplyRow {
    std::uint16_t id;
    void (InitLayer::*apply)(const Packet&);
};

const InitLayer::ReplyRow InitLayer::kReplies[] = {
    {5, &InitLayer::versionChecked},
    {8, &InitLayer::patchesBegin},
    {9, &InitLayer::patchesListed},
    {10, &InitLayer::patchesEnd},
    {48, &InitLayer::bannersBegin},
    {49, &InitLayer::bannerListed},
    {50, &InitLayer::bannersEnd},
};

void InitLayer::updateDataOnTop(const Packet* packet)
{
    constexpr int redirection = 6;
    if (!packet)
        return;
    // Stands before the returns below, so that a packet which is then dropped still counts as a
    // sign of life.
    awaitFrontServer();
    // Handled before the check for work under way, so a redirection is obeyed even during a
    // download.
    if (packet->id == redirection)
        return redirected(*packet);
    // A connection that was lost and found again asks and answers anew; what is under way goes on without it.
    if (batch_.isRunning() || isReady_)
        return;
    // An id without a row is ignored.
    for (const ReplyRow& row : kReplies)
        if (row.id == packet->id)
            return (this->*row.apply)(*packet);
}

// One that hangs up or falls silent tells nobody. All questions are asked again.
void InitLayer::awaitFrontServer()
{
    constexpr float longestSilence = 15;
    every("frontIsSilent", longestSilence, [this](float) {
        // Silence is expected while files are loading, once the banners are listed, and while a
        // popup waits for the player.
        if (!batch_.isRunning() && !isReady_ && !getPopup())
            hub().Network_ConnectTry();
    });
}

void InitLayer::versionChecked(const Packet& packet)
{
    enum { ClientTooOld = 2, PatchesAvailable = 3 };
    const PacketReader in = packet.payloadReader();
    // Read before the first return, as the addresses of the patches are built on it later.
    baseUrl_ = in.text(17, in.size());
    if (in.u8(0) == ClientTooOld)
        return askToUpdate();

    track(1);
    // Kept in a field before any branch leaves, so that the answer is still known after the zip
    // files have been loaded.
    patchesPending_ = in.u8(0) == PatchesAvailable;
    // An unset flag counts as true, so a new installation asks the player first. Only when this
    // full set is done is the flag of the single locale looked at.
    if (engine::settings().getBool("IsNeedFirstZipFileDownload", true))
        return askToDownload();
    if (engine::settings().getBool(hub().getLocaleString() + ".IsNeedFirstZipFileDownload_ObbCancel", true)) {
        // Cleared so that only the parts of this locale are loaded, this time without asking.
        zipList_.clear();
        _setZipFileDownloadList_Locale();
        return startZipFiles();
    }
    if (patchesPending_)
        hub().FrontPlayer_PACKET_REQ_PATCHVERSIONLIST();
    else
        _completePatch();
}

void InitLayer::redirected(const Packet& packet)
{
    constexpr int highestPort = 9999;
    const PacketReader in = packet.payloadReader();
    const int port = in.i32(269);
    hub().setFrontServerIP(in.text(9, 260));
    // A port outside 1 to 9999 leaves the old one in force, though the new address is taken. The
    // range also makes the narrowing to 16 bits lossless.
    if (port >= 1 && port <= highestPort)
        hub().setFrontServerPort(static_cast<std::uint16_t>(port));
    hub().Network_ConnectTry();
}

void InitLayer::askToUpdate()
{
    // When the popup can't be opened, no handlers are set for its buttons.
    if (!pushMessage("PopupOkCancel_NotClose.xml", "app_update_Popup.xml", ui::words("ui.app.update")))
        return;
    onPopup(
        ui::kPopupSecond, [] { hub().sendJavaEvent(static_cast<int>(JavaEvent::OpenStoreForUpdate), "", 0, 0, ""); });
    // In this popup and the one for the download, OK quits the game and the second button goes on.
    onPopup(ui::kPopupOk, quitGame);
}

void InitLayer::askToDownload()
{
    track(2);
    if (!pushMessage(
            "PopupOkCancel_NotClose.xml", "fileDownload_NotiPopup.xml", ui::words("ui.firstZipFileDownload.Noti")))
        return;
    onPopup(ui::kPopupSecond, [this] {
        _setZipFileDownloadList();
        startZipFiles();
    });
    onPopup(ui::kPopupOk, [this] {
        track(3);
        quitGame();
    });
}

void InitLayer::patchesBegin(const Packet&)
{
    // A list that was broken off halfway is dropped here, so that asking again does not double its
    // entries.
    listed_.clear();
}

void InitLayer::patchesListed(const Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    for (const std::int64_t version : in.records<std::int64_t>(0, 1, 255))
        listed_.push_back(patch(baseUrl_, version));
}

void InitLayer::patchesEnd(const Packet&)
{
    // The last one is loaded first: patches build on each other.
    std::stable_sort(listed_.begin(), listed_.end(),
        [](const ST_PATCH_INFO& a, const ST_PATCH_INFO& b) { return a.version > b.version; });
    // The batch walks from its last element to its first, hence the falling order: 103, 102, 101
    // are loaded as 101, 102, 103.
    batch_.begin(DOWNLOAD_PATCH, std::move(listed_));
    if (batch_.isRunning())
        _downloadPatchFile();
    else
        _completePatch();
}

// --- Everything is there: load it

void InitLayer::_completePatch()
{
    // Downloads may have added or replaced files, so remembered lookups are dropped before the
    // data is read.
    engine::files().purgeLookup();
    track(42);
    if (!loadGameData()) {
        // Data that can't be loaded ends this run: the tables are renewed and the popup's button
        // leads back to the first screen. No banners are asked for.
        renewTables();
        if (pushMessage("PopupOkCancel.xml", "loadErr_gameData.xml", ui::words("ui.fileDownload.UnkownErr"),
                {ui::kPopupSecond}))
            onPopup(ui::kPopupSecond, [] { layouts().GoInitScene(false); });
        return;
    }
    track(43);
    loadGuidance();
    _initStringManager();
    loadWordFilters();
    ui::setText(patchView(), {kStatusText}, "");
    ui::setText(patchView(), {kPercentText}, "Loading");
    hub().FrontPlayer_PACKET_REQ_BANNER_LIST();
    // The watch is set here as well, since the banner list may never come.
    awaitFrontServer();
}

bool InitLayer::loadGameData()
{
    // Repeated here because patchVersion_ may have moved on since _InitPatchVersion passed it
    // along.
    hub().SetDataVersion(patchVersion_);
    return hub().init();
}

// People and places are introduced at the level that opens them.
void InitLayer::loadGuidance()
{
    using Group = CTutorialGroup;
    constexpr struct {
        Group::ETYPE group;
        std::uint8_t content;
    } rows[] = {
        {Group::POINT_PVP, 4},
        {Group::POINT_PVE_HERO, 5},
        {Group::POINT_SPECIAL_DUNGEON1, 7},
        {Group::POINT_SPECIAL_DUNGEON2, 8},
        {Group::POINT_FORGE, 9},
        {Group::POINT_TOWER, 10},
        {Group::POINT_GUILD, 11},
        {Group::POINT_FOREST, 12},
    };
    CNpcChatMgr::getInstance()->load("Kelda/data/npc_chat.xml");
    CTutorialProcMgr& script = *CTutorialProcMgr::getInstance();
    script.load("Kelda/data/tutorial_info.xml");
    const PlayerInfoMgr& levels = *CInfoMgr::GetInstance()->GetPlayerInfoMgr(patchVersion_);
    // The levels come from the player table: if content 4 opens at level 10, the PVP introduction
    // is set to 10.
    for (const auto& row : rows)
        script.setTriggerContentsUserRank(row.group, levels.Get_OpenLevel_ByContentsType(row.content));
}

void InitLayer::_initStringManager()
{
    StringManager::getStringManager()->loadLocale();
}

void InitLayer::loadWordFilters()
{
    const struct {
        CFxWordFilter& filter;
        const char* file;
        const char* another; // a line end, or a blank in a name
    } rows[] = {
        {CFxWordFilter::instanceBadWordChat(), "BadWordChat.txt", "\n"},
        {CFxWordFilter::instanceBadWordNickName(), "BadWordNickName.txt", " "},
    };
    const std::string folder = "res/Kelda/" + hub().getLocaleString() + "/data/";
    for (const auto& row : rows) {
        // The filters are shared instances and this screen can run more than once, so each is
        // initialized before it is filled.
        row.filter.initialize();
        row.filter.load(engine::files().fullPath(folder + row.file));
        row.filter.add(row.another);
    }
}

// --- Banners of the day

void InitLayer::bannersBegin(const Packet&)
{
    startBanners_.clear();
    listed_.clear();
}

void InitLayer::bannerListed(const Packet& packet)
{
    auto banner = packet.payloadReader().at<ST_Banner>(0);
    // The texts come from the packet as raw bytes. Ending them by force keeps later reads inside
    // the field, at the price of its last character.
    banner.image[sizeof banner.image - 1] = '\0';
    banner.link[sizeof banner.link - 1] = '\0';
    // The boot position decides what is shown now; pictures are collected for banners of other
    // positions too.
    if (banner.openPositions >> (BANNER_BOOT - 1) & 1)
        startBanners_.push_back(banner);
    addMissingPictures(banner, listed_);
}

void InitLayer::bannersEnd(const Packet&)
{
    // From here on replies other than a redirection are dropped and silence no longer makes the
    // game connect again.
    isReady_ = true;
    // Missing pictures are loaded first, and the banners are not opened from here in that case.
    if (!listed_.empty()) {
        const std::string folder = engine::files().writableFolder() + "banner/" + hub().getLocaleString() + "/";
        engine::files().makeFolder(folder);
        batch_.begin(DOWNLOAD_BANNER, std::move(listed_));
        return _downloadBannerFile();
    }
    std::stable_sort(startBanners_.begin(), startBanners_.end(),
        [](const ST_Banner& a, const ST_Banner& b) { return a.listOrder < b.listOrder; });
    PopupBannerList();
}

void InitLayer::PopupBannerList()
{
    // Also true for an empty list, which goes straight on to the title.
    if (bannerIndex_ >= startBanners_.size())
        once("schedule_delayRunScene", 0.2f, [this](float) { schedule_delayRunScene(); });
    else if (ShowBannerPopup(BANNER_BOOT, &startBanners_[bannerIndex_]))
        track(46);
    else
        ShowNextBannerPopUp();
}

void InitLayer::ShowNextBannerPopUp()
{
    // The equality holds once, when the last banner has been passed. Without any banners this
    // method is not called and the step is not reported. Banners that can't be shown are skipped
    // by the two methods calling each other, which ends because the index grows each time.
    if (++bannerIndex_ == startBanners_.size())
        track(47);
    PopupBannerList();
}

void InitLayer::cb_showNextBanner()
{
    popPopup(false);
    once("cb_showNextBanner", 0.05f, [this](float) { ShowNextBannerPopUp(); });
}

bool InitLayer::pressBanner(const Node& button)
{
    Node* mark = ui::find(popupRoot(), {10000, 8002});
    // The index moves on only after the popup has closed, so it still names the banner on screen.
    const ST_Banner& banner = startBanners_[bannerIndex_];
    switch (button.tag()) {
    case 22007001:
        return true;
    case 22007002:
        // The time is stored only if the mark is visible at the moment of closing, under the
        // banner's own number: "banner.unique.12" for banner 12.
        if (mark && mark->visible())
            engine::settings().setInt(text::format("banner.unique.%lld", std::int64_t{banner.uniqueNumber}),
                static_cast<int>(CLocalTimer::getTimeT_DeviceTimeTsync2ServerTimeT()));
        cb_showNextBanner();
        return true;
    // Opening the link leaves the popup where it is.
    case 22007003:
        engine::openUrl(banner.link);
        return true;
    case 22007004:
        if (mark)
            mark->setVisible(!mark->visible());
        return true;
    default:
        return false;
    }
}

void InitLayer::schedule_delayRunScene()
{
    layouts().openScene(SCENE_START, false, true);
}

// --- Input

bool InitLayer::menuCallback(Node* sender)
{
    // The banner is a popup too, so it has to be tested first; otherwise its buttons would end up
    // in pressChoice.
    if (isTopPopup(kBannerPopup))
        return pressBanner(*sender);
    if (getPopup())
        return pressChoice(sender->tag());
    switch (sender->tag()) {
    case 2007002:
        _update_TipUI();
        return true;
    case 2007003:
    case 2007004:
        _update_GirlUI();
        return true;
    default:
        return false;
    }
}

bool InitLayer::onBackKey_released()
{
    if (!isTopPopup(kBannerPopup))
        return false;
    // The back key moves on like the closing button but stores no mark.
    cb_showNextBanner();
    return true;
}

// --- Something to read meanwhile

void InitLayer::_update_TipUI()
{
    showNextLine(tip_, "patch_tip_script.%d", kTipText);
}

void InitLayer::_update_GirlUI()
{
    showNextLine(girlLine_, "patch_npc_script.%d", kGirlText);
}

void InitLayer::showNextLine(int& number, const char* key, int textTag)
{
    const auto exists = [key](int line) {
        return StringManager::getStringManager()->IsStringValue(text::format(key, line));
    };
    // Lines count from 1 and number holds the last one shown. With three lines it runs 1, 2, 3 and
    // then 1 again; a gap in the numbering ends the round early.
    const int next = exists(number + 1) ? number + 1 : 1;
    // Without even a first line, both the text on screen and the number stay as they are.
    if (!exists(next))
        return;
    number = next;
    ui::setText(patchView(), {textTag}, ui::words(text::format(key, number)));
}
