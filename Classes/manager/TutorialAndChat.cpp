/*
 * Gives out the installed tutorial and voice, or silent ones, so callers need no null check; the
 * chat is looked up anew each time and may be null.
 */
#include "manager/TutorialAndChat.h"

#include "AbsLayer.h"
#include "engine/scene/Director.h"

namespace {

TutorialGuide* installedTutorial = nullptr;
KeeperVoice* installedVoice = nullptr;

}

TutorialGuide& tutorial()
{
    static TutorialGuide silent;
    return installedTutorial ? *installedTutorial : silent;
}

KeeperVoice& keeperVoice()
{
    static KeeperVoice silent;
    return installedVoice ? *installedVoice : silent;
}

void install(TutorialGuide* guide)
{
    installedTutorial = guide;
    // Without the cast this would call itself forever instead of the overload for Guidance.
    install(static_cast<Guidance*>(guide));
}

void install(KeeperVoice* voice)
{
    installedVoice = voice;
}

AbsLayer* chatLayer()
{
    engine::Node* above = engine::director().notificationNode();
    return above ? dynamic_cast<AbsLayer*>(above->childNamed(ChatOverlay::kName)) : nullptr;
}

ChatOverlay* chatOverlay()
{
    return dynamic_cast<ChatOverlay*>(chatLayer());
}
