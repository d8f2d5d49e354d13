#include "tutorial/TutorialProcMgr.h"

engine::RefPtr<engine::Node> CTutorialProcMgr::helper_triggerCharSummonEffect(AbsLayer*, int, float, bool, int, bool)
{
    return nullptr;
}

bool CTutorialProcMgr::closeSummonEffect()
{
    return _onCloseSummonEffect();
}

bool CTutorialProcMgr::menuCallback(Node*)
{
    return false;
}

bool CTutorialProcMgr::_onCloseSummonEffect()
{
    return false;
}

void CTutorialProcMgr::callback_onCloseSummonEff() { }
