/*
 * Shows the story's chapters as doors and opens the map at the one that is pressed. The static
 * s_eLinkType says whose progress is shown, and the chosen chapter travels to the map in a static
 * of MapLayer. While prologue_ is set, presses and the back key go to the replay and not to the
 * doors.
 */
#include "game/system/adventure/MapChapterLayer.h"

#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "game/system/adventure/MapLayer.h"
#include "manager/LayoutManager.h"
#include "net/ScreenServices.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

int MapChapterLayer::s_eLinkType = CMapLinkInfo::LINK_NORMAL;

namespace {

constexpr int kChapter = 6007002; // in the dialog of each
constexpr int kCurrentChapter = 7007002;
constexpr int kPrologue = 7007003;
constexpr int kHere = 150000;

// Chapter 2 has the tag 30000, and menuCallback turns it back with 30000 / 10000 - 1.
constexpr int chapterTag(int chapter)
{
    return (chapter + 1) * 10000;
}

}

bool isSceneBelow(int sceneTag)
{
    AbsScene* below = layouts().getSceneByIndex(static_cast<int>(layouts().sceneCount()) - 2);
    return below && below->getSceneTag() == sceneTag;
}

void MapChapterLayer::install()
{
    screenServices().showStoryChapters = [] { s_eLinkType = CMapLinkInfo::LINK_NORMAL; };
}

void MapChapterLayer::initData(const char* param)
{
    // Settled here because initMenu reads it, so initData must run first.
    asksReview_ = param && !isSceneBelow(SCENE_SYSTEM) && !player()->profile.isAppReviewed;
}

void MapChapterLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "MapChapterUI.xml");
    showChapters();
    if (asksReview_)
        askForReview();
}

void MapChapterLayer::updateDataOnTop(const Packet*)
{
    showChapters();
}

void MapChapterLayer::showChapters()
{
    constexpr int passed = 8000, locked = 8001;
    updateTopMenuData(nullptr);
    const int mapType = CMapMgr::MapLinkType2MapInfoType(s_eLinkType);
    // The larger value wins, so a refresh never moves the player back to an earlier chapter.
    current_ = std::max(current_, findFrontier(mapType).stop.chapter);
    const auto* chapters = player()->GetBattleChapterInfoMgr();
    // With current_ at 2, doors 0 and 1 are passed and can be pressed, door 2 gets the marker, and
    // later ones are locked.
    for (int i = 0; chapters && i < chapters->getCountChapter(); ++i) {
        Node* door = ui::find(getView(), {chapterTag(i)});
        ui::show(door, {passed}, i < current_);
        ui::show(door, {locked}, i > current_);
        ui::enable(door, {kChapter}, i < current_);
        Node* here = ui::find(getView(), {kHere});
        if (i != current_ || !door || !here)
            continue;
        here->setVisible(true);
        here->setPosition(door->position());
    }
}

bool MapChapterLayer::menuCallback(Node* sender)
{
    if (prologue_) {
        prologue_->press(sender->tag());
        return true;
    }
    switch (sender->tag()) {
    case kChapter:
        openMap(sender->parent()->tag() / 10000 - 1);
        return true;
    case kCurrentChapter:
        openMap(current_);
        return true;
    case kPrologue:
        prologue_ = PrologueReplay::start(*this);
        return true;
    default:
        return false;
    }
}

void MapChapterLayer::openMap(int chapter)
{
    // Set before the scene changes, so the map finds its target when it appears. If a map already
    // lies below, closing this screen uncovers it instead of stacking a second one.
    MapLayer::s_idxTargetChapter = chapter;
    if (isSceneBelow(SCENE_MAP))
        layouts().CloseScene(true, 1);
    else
        layouts().openScene(SCENE_MAP, true, false);
}

void MapChapterLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    // Coming back to this screen during a replay means that its battle is over.
    if (returning && prologue_)
        prologue_->battleEnded();
}

bool MapChapterLayer::onBackKey_released()
{
    if (!prologue_)
        return false;
    prologue_->pressBack();
    return true;
}

void MapChapterLayer::askForReview()
{
    const auto* chapters = player()->GetBattleChapterInfoMgr();
    pushMessage("PopupOkCancel_NotClose.xml", "Popup_ShowAppReview.xml",
        ui::words("ui.ask.review", chapters->getReviewRewardCrystal()));
    onPopup(ui::kPopupSecond, [] {
        hub().ZYRPlayer_PACKET_REQ_APPREVIEW();
        hub().sendJavaEvent(49, "", 0, 0, "");
    });
    // Either answer sends the request, but only the other button also sends event 49 to the Java
    // side. This one goes on to a second popup, whose button gets a handler that does nothing.
    onPopup(ui::kPopupOk, [this] {
        hub().ZYRPlayer_PACKET_REQ_APPREVIEW();
        pushMessage("PopupOkCancel.xml", "Popup_Cancel_Appreview.xml", ui::words("ui.ask.review.cancel"), {ui::kPopupSecond});
        onPopup(ui::kPopupSecond, [] {});
    });
}
