/*
 * Sets up the black stage, then starts the tutorial on it for a new account, or leaves for the
 * system scene if the player skips. The end of the story comes as a notification and opens the
 * same scene. Progress is kept in the settings across starts, so that an interrupted first visit
 * is noticed at the next one.
 */
#include "game/system/start/PrologLayer.h"

#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kBlackStage = "blk_for_prolog";

// How far the first visit came: a second visit means that the device could not show the story in full beauty.
constexpr const char* kProgress = "ProcessCode";
enum Progress { Never, Begun, Simplified, Played = 10 };

// The first visit turns Never into Begun. If the next one still finds Begun, the story was not
// finished: the costly settings go off and Simplified is stored, so this happens once.
// "mode_agreement" 1 is what StartLayer reads as low quality already chosen, so it won't ask.
void rememberVisit()
{
    auto& settings = engine::settings();
    const int progress = settings.getInt(kProgress);
    if (progress == Never)
        return settings.setInt(kProgress, Begun);
    if (progress != Begun)
        return;
    for (const char* luxury : {"BGResolutionHighSetting", "BGEffectSetting", "BattleCutInOnOffSetting"})
        settings.setBool(luxury, false);
    settings.setInt("FrameRate", 0);
    settings.setInt("mode_agreement", 1);
    settings.setInt(kProgress, Simplified);
}

}

PrologLayer::PrologLayer()
{
    engine::notifications().observe(this, "nc_tut_end_of_prolog", [this](engine::Object*) { cb_endOfProlog(); });
}

void PrologLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    layouts().hideChat();
    const auto black = Sprite::create("blackpoint.png");
    const engine::Size visible = GameContext::getVisibleSize();
    black->setScale(visible.width, visible.height);
    black->setPosition(view->width() / 2, view->height() / 2);
    view->add(black, 0, kBlackStage);

    rememberVisit();
    // Other accounts get the stage and the visit count, but no tutorial from here.
    if (!hub().getIsNewAccount())
        return;
    if (ui::isFeatureOff("prologue_skip"))
        return _checkStartTutoral();
    pushMessage("PopupOkCancel_NotClose.xml", "popup.prologue.skip", ui::words("ui.prologue.skip"));
    onPopup(ui::kPopupOk, [this] { _checkStartTutoral(); }); // it says "Cancel" here
    onPopup(ui::kPopupSecond, [this] { skip(); });
    onPopupBack(nullptr); // behind it there is nothing to go on from
}

void PrologLayer::notifyEnter(bool returning)
{
    AbsLayer::notifyEnter(returning);
    if (!returning || !player())
        return;
    hub().ZYRPlayer_PACKET_DATA_TRACKING(8);
    engine::settings().setInt(kProgress, Played);
    tutorial().triggerAtCondition({}, player()->purse.level);
}

void PrologLayer::_checkStartTutoral()
{
    hub().ZYRPlayer_PACKET_DATA_TRACKING(2);
    if (Node* black = getView()->childNamed(kBlackStage))
        black->run(engine::sequence({engine::fadeOut(0.2f), engine::removeSelf()}));
    _startTutorial();
}

void PrologLayer::_startTutorial()
{
    CTutorialProcMgr& guide = *CTutorialProcMgr::getInstance();
    // The steps before startTutorial clear what an earlier run may have left: the step index, then
    // the nodes in the tutorial view.
    guide.setIdxCurStep(-1);
    getTutorialView()->removeAll();
    guide.setCurAbsLayerInfo(this, layouts().getScene());
    guide.loadTutorialUI();
    guide.startTutorial();
}

void PrologLayer::skip()
{
    constexpr int firstHero = CTutorialGroup::GET_ALEN;
    hub().ZYRPlayer_PACKET_REQ_TUTORIAL_INDEX_SET(firstHero, 0, false);
    if (player()) {
        // Mirrors what the server was just told, so that both agree without waiting for a reply.
        // StartLayer's hasSeenNothing judges by these same two fields.
        player()->gacha.tutorialStep = firstHero;
        player()->gacha.tutorialValue = 0;
        tutorial().resume(this, firstHero, 0, player()->characters().GetCharacterCount());
    }
    layouts().openScene(SCENE_SYSTEM, false, true);
}

void PrologLayer::cb_endOfProlog()
{
    // The notification may come while the layer is in no scene; then it must not change the
    // screen.
    if (parent())
        layouts().openScene(SCENE_SYSTEM, false, false, "slow");
}
