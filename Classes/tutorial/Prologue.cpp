#include "engine/event/NotificationCenter.h"
#include "manager/LayoutManager.h"
#include "tutorial/TutorialProcMgr.h"

void CTutorialProcMgr::startTutorial()
{
    state_ = RUNNING;
    stopAll();
    stepIndex_ = 0;
    groupType_ = Group::PROLOG;
    LayoutManager::getLayoutManager()->hideChat();
    _preloadBase();
    _preloadPrologueTextures();
    _process();
}

void CTutorialProcMgr::_preloadPrologueTextures() { }

void CTutorialProcMgr::showPrologueAnimation(const Step&) { }

void CTutorialProcMgr::startPrologueBattle()
{
    transitToBattle();
}

void CTutorialProcMgr::transitToBattle() { }

void CTutorialProcMgr::continueAfterPrologueBattle()
{
    returnsFromPrologueBattle_ = false;
    _processContinue();
}

void CTutorialProcMgr::finishPrologue()
{
    showSkipButtons(false, false);
    engine::notifications().post("nc_tut_end_of_prolog");
}
