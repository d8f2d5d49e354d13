/*
 * Builds the node skeleton shared by the screens, switches their input on and off, and handles the
 * server replies that concern whichever screen is up. `init` creates the tagged containers and
 * then lets the derived screen fill them through `initMenu`; `notifyEnter` runs when the layer
 * comes on top and registers it anew. Packets go through `updateAbsData`, which opens popups,
 * collects records in the context or refreshes the side menu. Tables in the base's own popups are
 * answered by looking up the top popup, so their contents follow the popup stack.
 */
#include "AbsLayer.h"

#include "AbsScene.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "net/ScreenServices.h"
#include "net/Session.h"
#include "platform/InAppPurchaseBridge.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

using engine::Size;

bool AbsLayer::s_bEnableDeviceBackBtn = true;
// Being static, these references outlive a single layer and keep their figures loaded across scene
// changes until they are reset.
engine::RefPtr<engine::Armature> AbsLayer::s_pBGMapEnterArm;
std::map<std::string, engine::RefPtr<engine::Armature>> AbsLayer::s_mapArmatureChar;

namespace {

constexpr const char* kRunScene = "schedule_runScene";
constexpr const char* kBackground = "viewScreen.jpg";
constexpr std::size_t kMaxParam = 259;
constexpr float kDesignHeight = 720;

engine::Point centre(Size size)
{
    return {size.width / 2, size.height / 2};
}

}

// --- Life

AbsLayer::AbsLayer()
{
    // The callbacks go through the engine-side methods, which forward to the virtual
    // `onChildTouch...` handlers, so a screen's overrides are reached.
    engine::TouchListener listener;
    listener.began = [this](const engine::Touch& touch) { return touchBegan(touch); };
    listener.moved = [this](const engine::Touch& touch) { touchMoved(touch); };
    listener.ended = [this](const engine::Touch& touch) { touchEnded(touch); };
    listener.enabled = false; // until its scene is on top
    listener_ = engine::dispatcher().listen(1, this, std::move(listener));
}

// `registerAsCurrent` has handed this pointer to the tutorial and the chat; both must drop it here
// or they would keep a dangling one.
AbsLayer::~AbsLayer()
{
    tutorial().forgetLayer(this);
    if (ChatOverlay* chat = chatOverlay())
        chat->forgetLayer(this);
}

Player* AbsLayer::player()
{
    return hub().GetPlayer();
}

GameContext& AbsLayer::hub()
{
    return *GameContext::getCtx();
}

// --- Skeleton

bool AbsLayer::init(const char* param)
{
    if (!Layer::init())
        return false;
    registerAsCurrent();
    // The adapters need their owner before `initMenu` can build a table or edit box: without one
    // they report no cells and ignore edits.
    tableView_.setOwner(this);
    editBox_.setOwner(this);
    setKeysEnabled(true);
    initData(param);

    AbsScene* scene = layouts().getScene();
    const int sceneTag = scene ? scene->getSceneTag() : 0;
    // The start-up scenes get neither bars nor a side menu, and neither does a layer created while
    // no scene is known.
    const bool hasBars = scene && sceneTag != SCENE_INIT && sceneTag != SCENE_START;
    addBackground();
    Sprite* view = addContainer(VIEW, 1);
    if (hasBars)
        addBars(sceneTag);
    Sprite* menu = addContainer(MENU, 2);
    Sprite* sideMenu = hasBars && layouts().checkVisibleSideMenu() ? addContainer(RIGHT_TOP_MENU, 2) : nullptr;
    if (sideMenu)
        layouts().createLayer(sideMenu, "UI_RifhtTop_Menu.xml");
    // The other children use z from 0 to 2, so 110 keeps the tutorial above them.
    addContainer(TUTORIAL_VIEW, 110);

    initMenu(view, menu, nullptr);
    // Only after `initMenu` is it known whether the screen has a menu. One that left the container
    // empty gets its side menu hidden as well.
    if (sideMenu && menu->childCount() == 0)
        sideMenu->setVisible(false);
    return true;
}

// Runs at `init` and again on each `notifyEnter`, because another layer may have registered itself
// while this one was covered.
void AbsLayer::registerAsCurrent()
{
    tutorial().setCurAbsLayerInfo(this, layouts().getScene());
    if (ChatOverlay* chat = chatOverlay())
        chat->setCurAbsLayerInfo(this);
}

// The box has the design size and is centred in the visible area, so layouts can use design
// coordinates on a screen of any shape.
AbsLayer::Sprite* AbsLayer::addContainer(int tag, int z)
{
    const auto box = ui::container(engine::director().designSize());
    box->setPosition(centre(engine::director().visibleSize()));
    add(box, z, tag);
    return box;
}

void AbsLayer::addBackground()
{
    if (!engine::files().exists(kBackground))
        return;
    const auto picture = Sprite::create(kBackground);
    const Size visible = engine::director().visibleSize();
    // Both axes are scaled separately to fill the screen, at the cost of the proportions: a
    // 1280x720 picture on 1280x960 gets 1 and 1.33. The check avoids a division by zero.
    if (picture->width() > 0 && picture->height() > 0)
        picture->setScale(visible.width / picture->width(), visible.height / picture->height());
    picture->setPosition(centre(visible));
    picture->setOpacity(0);
    picture->run(engine::fadeIn(0.15f));
    add(picture, 0, BG);
}

// They cover what a tall screen shows beyond the design height.
void AbsLayer::addBars(int sceneTag)
{
    const Size visible = engine::director().visibleSize();
    const auto addBar = [&](float y, bool flipped) {
        const auto bar = Sprite::create("topbottomscreenbar.png");
        bar->setPosition(visible.width / 2, y);
        bar->setFlipY(flipped);
        add(bar, 2, BARS);
    };
    // Each bar is placed 60 beyond an edge of the centred design area. With a visible height of
    // 960 that area spans 120 to 840, so the bars go to 900 and 60; with 720 they go to 780 and
    // -60, outside the screen.
    addBar((visible.height + kDesignHeight) / 2 + 60, false);
    if (sceneTag != SCENE_SYSTEM)
        addBar((visible.height - kDesignHeight) / 2 - 60, true);
}

void AbsLayer::buildScreen(Sprite* view, Sprite* menu, const std::string& layoutFile)
{
    layouts().createLayer(view, layoutFile);
    layouts().createLayer(menu, "MainUIMenuTest.xml");
    // Comes last because the top bar it fills belongs to the menu layout created just before.
    updateTopMenuData(nullptr);
}

// --- On top

void AbsLayer::notifyEnter(bool)
{
    if (auto* application = engine::Application::instance())
        application->setFrameInterval(1.0 / LayoutManager::UI_FPS);
    registerAsCurrent();
    if (!InAppPurchaseBridge::sharedIAP().isBuying())
        showStoreBusy(false); // another screen may have got the answer
    _refreshRightTopNoty();
}

// Despite the name, true lets input through and false locks it. Touches and menu events are
// separate paths, so both flags have to change together.
void AbsLayer::lockEventListener(bool enable)
{
    listener_->enabled = enable;
    ignoresMenuEvents_ = !enable;
}

void AbsLayer::runDelayScene(int sceneTag, bool showLoading, const char* param)
{
    // The text is copied because the caller's pointer need not live until the next frame. Null
    // becomes an empty string.
    delayedParam_ = text::cut(param ? param : "", kMaxParam);
    layouts().CreateScene(sceneTag, showLoading, false);
    // An interval of 0 fires in each frame; `schedule_runScene` makes it a single shot by
    // cancelling the key first.
    every(kRunScene, 0, [this](float dt) { schedule_runScene(dt); });
}

void AbsLayer::schedule_runScene(float)
{
    cancel(kRunScene);
    layouts().RunScene(delayedParam_.c_str());
}

// --- Replies that every screen handles alike

namespace {

// What the front server calls them.
enum FrontReply : std::uint16_t { FrontApplicationVersion = 30, FrontPatchVersion = 31, FrontOperatorNotice = 32 };

// Unscoped, so that the values convert to the plain number that `showKickOutPopup` takes.
enum KickOut : std::uint8_t { ForApplication = 1, ForPatch = 2, ForMaintenance = 3 };

// The front server says the same things under numbers of its own, and nothing else that all screens care about.
std::uint16_t gameReplyOf(const LQuindle::ST_Packet& packet)
{
    // Without this translation a front server number could be mistaken for a game reply with the
    // same number. For example, 31 becomes `PatchVersion` only while the session is with the front
    // server.
    if (!session().isFront)
        return packet.id;
    switch (packet.id) {
    case FrontApplicationVersion:
        return reply::ApplicationVersion;
    case FrontPatchVersion:
        return reply::PatchVersion;
    case FrontOperatorNotice:
        return reply::OperatorNotice;
    default:
        return 0;
    }
}

// Yes or no, then the version that the server serves.
bool isNewer(const PacketReader& in, std::int64_t version)
{
    // An equal version is not newer: with the flag at 1 and 104 running, a served 105 gives true
    // and 104 gives false.
    return in.u8(0) == 1 && in.i64(1) > version;
}

void showOperatorNotice(const PacketReader& in, std::uint8_t language)
{
    // The size is checked before the language byte is read, and notices in other languages are
    // dropped. The repeat count, the urgency and the text follow from offsets 1, 2 and 3.
    if (in.size() == 0 || in.u8(0) != language)
        return;
    ST_LZYRPlayer_PACKET_NOTIFY_ADMINNOTICE notice;
    notice.languageType = in.u8(0);
    notice.repeatCount = in.u8(1);
    notice.isUrgent = in.u8(2);
    copyText(notice.text, in.text(3, sizeof notice.text).c_str());
    layouts().pushRealTimeNoti(&notice);
}

template <class Record>
std::vector<Record> listedRecords(const PacketReader& in)
{
    return in.records<Record>(0, 1, 255);
}

}

void AbsLayer::updateAbsData(const Packet* packet)
{
    if (!packet)
        return;
    const PacketReader in = packet->payloadReader();
    // Only meaningful for the replies that begin with a result code; the other cases ignore it and
    // read the same bytes in their own way.
    const bool succeeded = in.i32(0) == 1;
    switch (gameReplyOf(*packet)) {
    case reply::MaintenancePlanned:
        return layouts().displayMaintanenceNotice(in.i32(0), in.i32(4));
    case reply::MaintenanceNow:
        // A zero first byte means there is nothing to announce, so neither the notice nor the
        // kick-out appears.
        if (in.u8(0) == 0)
            return;
        layouts().displayEmergencyMaintanenceNotice(in.i32(1));
        return showKickOutPopup(ForMaintenance);
    case reply::ApplicationVersion:
        // `void()` gives both branches of the conditional the same type, so it can stand in a
        // return statement.
        return isNewer(in, kBuildVersion) ? showKickOutPopup(ForApplication) : void();
    case reply::PatchVersion:
        return isNewer(in, hub().GetDataVersion()) ? showKickOutPopup(ForPatch) : void();
    case reply::OperatorNotice:
        return showOperatorNotice(in, hub().getLanguageType());

    case reply::DayBegan:
        return _refreshRightTopNoty();
    case reply::GoldBought:
        return succeeded ? onGoldBought(*packet) : void();
    case reply::StaminaBought:
        return popPopup(true);
    case reply::PurchaseReported:
        return onPurchaseReported(*packet);
    case reply::CouponAnswered:
        return onCouponAnswered(*packet);

    case reply::QuestionAsked:
        // A question that was accepted triggers a new list request. Its answer then arrives as
        // begin, single records and end, and the end opens the list popup.
        return succeeded ? hub().ZYRPlayer_PACKET_REQ_QA_LIST() : void();
    case reply::QuestionsBegin:
        return questions_.clear();
    case reply::Question: {
        auto record = in.at<ST_LZYRPlayer_PACKET_RES_QA_LIST_ADD>(0);
        // A payload too short for a whole record is not stored. The map is keyed by number, so a
        // repeated question replaces its earlier entry and the list stays in number order.
        if (in.size() >= sizeof record)
            questions_[record.number] = record;
        return;
    }
    case reply::QuestionsEnd:
        return makeQnAListPopup();

    case reply::DataLoaded:
        return onDataLoaded();
    case reply::ProductList:
        return onProductList(*packet);
    // Packages, like durations below, are collected in a temporary list and copied over at the
    // end, so a half-received list does not replace the one in use.
    case reply::PackagesBegin:
        return hub().ClearTempCashItemPackageInfo();
    case reply::Packages:
        for (const auto& record : listedRecords<ST_CashItemPackageInfo>(in))
            hub().AddTempCashItemPackageInfo(record);
        return;
    case reply::PackagesEnd:
        return hub().CopyCashItemPackageInfo();
    case reply::DurationsBegin:
        return hub().ClearTempDurationCashItemInfo();
    case reply::Durations:
        for (const auto& record : listedRecords<ST_CashItemInfo>(in))
            hub().AddTempDurationCashItemInfo(record);
        return;
    case reply::DurationsEnd:
        return hub().CopyDurationCashItemInfo();
    default:
        return;
    }
}

// What a lost reply has changed is known again after a whole data load.
bool AbsLayer::netwait_do_proper_action_for_abslayer(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::DataLoad && awaitedReply != reply::GoldBought && awaitedReply != reply::StaminaBought)
        return false;
    // A lost purchase is not sent again, which could charge the player twice; the reload shows
    // whether it went through.
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

// --- Side menu

namespace {

constexpr int kSideMenuClose = 23007001;
constexpr int kSideEntries[] = {10000, 20000, 30000, 40000, 50000};

}

void AbsLayer::spreadRightTopMenu(bool open, float step)
{
    Sprite* menu = getRightTopMenu();
    ui::show(menu, {kSideMenuClose}, open);
    ui::show(menu, {10000, 10000}, !open);
    Node* list = ui::find(menu, {10000, 20000});
    if (!list)
        return;
    // A hide still pending from an earlier closing would otherwise make the reopened list vanish.
    list->stopAll();
    if (open)
        list->setVisible(true);

    float seconds = 0;
    float y = 50;
    for (const int tag : kSideEntries) {
        // Time and position advance even when an entry is missing, so the others keep their slots.
        // Opening gives y of -60, -170, -280, -390 and -500; with a step of 0.05 the moves take
        // 0.05 to 0.25 seconds.
        seconds += step;
        y -= 110;
        Node* entry = list->childByTag(tag);
        if (!entry)
            continue;
        entry->stopAll();
        if (open)
            entry->setY(0);
        // Opening keeps the entry's x and changes only y; closing gathers the entries at one
        // point, where the next opening finds their x.
        const engine::Point end = open ? engine::Point{entry->x(), y} : engine::Point{63, 0};
        if (step > 0)
            entry->run(engine::moveTo(seconds, end));
        else
            entry->setPosition(end);
    }
    // By now `seconds` is the duration of the longest move, five steps, so the list disappears
    // only once the last entry has arrived.
    if (!open && step > 0)
        list->run(engine::sequence({engine::wait(seconds), engine::hide()}));
    else if (!open)
        list->setVisible(false);
}

void AbsLayer::_refreshRightTopNoty()
{
    Sprite* menu = getRightTopMenu();
    if (!menu || menu->childCount() == 0)
        return;
    const bool heroes = screenServices().heroesHaveNotice();
    const bool missions = screenServices().missionsHaveReward();
    const bool quests = screenServices().dailyQuestsHaveReward();
    const bool any = heroes || missions || quests;
    const auto setDot = [menu](ui::Path path, bool visible) {
        if (auto* dot = ui::find<Sprite>(menu, path))
            dot->setVisible(visible);
    };
    setDot({10000, 20000, 10000, 8000}, heroes);
    setDot({10000, 20000, 30000, 8000}, quests);
    setDot({10000, 20000, 40000, 8000}, missions);
    setDot({10000, 20000, 60000, 8000}, any);
    // This dot sits under the node that `spreadRightTopMenu` shows while the list is closed, so a
    // notice can be seen without opening it.
    setDot({10000, 10000, 8000}, any);
}

// --- Tables of the popups that every screen can open

// The base's own popups with a table: how many rows it has and what fills one.
const AbsLayer::PopupTable* AbsLayer::popupTable() const
{
    // A popup is matched by the name it has on the stack, so one pushed under another name finds
    // no table here. A new table popup of the base needs its own line.
    static constexpr PopupTable tables[] = {
        {"ChargeCrystalPopup_Normal.xml", &AbsLayer::countProducts, &AbsLayer::fillProductRow},
        {"ChargeCrystalPopup_Package.xml", &AbsLayer::countPackages, &AbsLayer::fillPackageRow},
        {"ChargeCrystalPopup_Duration.xml", &AbsLayer::countDurations, &AbsLayer::fillDurationRow},
        {"ChargeGameMoneyPopup.xml", &AbsLayer::countGoldRows, &AbsLayer::fillGoldRow},
        {"PopupGiftRecv.xml", &AbsLayer::countGifts, &AbsLayer::fillGiftRow},
        {"QnAListPopup.xml", &AbsLayer::countQuestions, &AbsLayer::fillQuestionRow},
    };
    for (const PopupTable& table : tables)
        if (isTopPopup(table.popup))
            return &table;
    return nullptr;
}

Size AbsLayer::tableCellSizeForIndex(engine::TableView* view, int index)
{
    return popupTable() ? layouts().tableCellSizeForIndex(view, index) : Size{};
}

int AbsLayer::numberOfCellsInTableView(engine::TableView*)
{
    const PopupTable* table = popupTable();
    // The outer parentheses are required, since a call binds tighter than `->*`. With no matching
    // popup the table is simply empty.
    return table ? static_cast<int>((this->*table->count)()) : 0;
}

engine::RefPtr<engine::TableCell> AbsLayer::tableCellAtIndex(engine::TableView* view, int index)
{
    auto cell = layouts().tableCellAtIndex(view, index);
    const PopupTable* table = popupTable();
    Node* row = ui::rowContent(cell);
    // The cell comes from the layout in either case; it is returned unfilled when the top popup is
    // not one of the base's or the cell has no row content.
    if (table && row)
        (this->*table->fill)(*row, index);
    return cell;
}

int AbsTableView::cellCount(engine::TableView* view)
{
    // The qualified name switches off virtual dispatch. A plain call would reach the screen's
    // override, which answers for the screen's own tables.
    return owner_ ? owner_->AbsLayer::numberOfCellsInTableView(view) : 0;
}

Size AbsTableView::cellSize(engine::TableView* view, int index)
{
    return owner_ ? owner_->AbsLayer::tableCellSizeForIndex(view, index) : Size{};
}

engine::RefPtr<engine::TableCell> AbsTableView::cellAt(engine::TableView* view, int index)
{
    return owner_ ? owner_->AbsLayer::tableCellAtIndex(view, index) : nullptr;
}

void AbsEditBox::editBegan(engine::EditBox* box)
{
    // Qualified for the same reason as in the table adapter: a screen's edit handlers must not
    // receive events from the base's boxes.
    if (owner_)
        owner_->AbsLayer::editBoxEditingDidBegin(box);
}

void AbsEditBox::editChanged(engine::EditBox* box, const std::string& text)
{
    if (owner_)
        owner_->AbsLayer::editBoxTextChanged(box, text);
}

void AbsEditBox::editEnded(engine::EditBox* box)
{
    if (owner_)
        owner_->AbsLayer::editBoxEditingDidEnd(box);
}

void AbsEditBox::editReturned(engine::EditBox* box)
{
    if (owner_)
        owner_->AbsLayer::editBoxReturn(box);
}
