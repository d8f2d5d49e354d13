/*
 * Plays the start-up logos as a chain of timed steps, each starting the next. init notifies the
 * Java side and polls for the permissions; once they are there, Start_UI builds the backdrop and
 * plays the title, cb_goPublisherLogo swaps in the publisher's logo, and schedule_delayRunScene
 * opens the next scene. The later steps find their nodes by name under "viewScreen", so Start_UI
 * has to come before them. While the permissions are missing, the chain waits without a time
 * limit.
 */
#include "Enterance.h"

#include "GameContext.h"
#include "engine/action/Action.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/event/Events.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "manager/SoundManager.h"
#include "net/Screens.h"
#include "platform/JavaEvent.h"
#include "platform/PushNotificationBridge.h"

namespace {

constexpr const char* kFolder = "Kelda/image/logo/";
constexpr const char* kFirstSound = "s/logo_publisher_1.mp3";
constexpr const char* kSecondSound = "s/logo_publisher_2.mp3";
constexpr float kSecondSoundDelay = 0.5f;
constexpr float kPause = 3; // after the publisher's logo
constexpr float kMotionFrames = 60; // a second
constexpr int kBootScene = 2;

engine::Point centre()
{
    const engine::Size size = GameContext::getVisibleSize();
    return {size.width / 2, size.height / 2};
}

}

engine::RefPtr<engine::Scene> Enterance::createScene()
{
    auto scene = engine::Scene::create();
    // Without a layer the caller still gets a scene, but an empty one in which no logo runs.
    if (const auto layer = engine::makeInit<Enterance>())
        scene->add(layer);
    return scene;
}

bool Enterance::init()
{
    if (!Layer::init())
        return false;
    tellJava(JavaEvent::Permissions);
    every("schedule_checkPermissions", 0, [this](float) { schedule_checkPermissions(); });
    return true;
}

Enterance::~Enterance()
{
    engine::dispatcher().dispatch("SceneDestruct");
}

void Enterance::schedule_checkPermissions()
{
    if (!PushNotificationBridge::sharedPNS().getGooglePermissions())
        return;
    // The name must match the one given in init. Otherwise polling would go on and Start_UI would
    // build the screen again on every frame.
    cancel("schedule_checkPermissions");
    Start_UI();
}

void Enterance::Start_UI()
{
    const engine::Size size = GameContext::getVisibleSize();
    const auto view = engine::Sprite::create("zeropoint.png");
    // With repeat on, a rect larger than the picture tiles it over the whole visible area.
    if (view->texture())
        view->texture()->setRepeat(true);
    view->setRect({0, 0, size.width, size.height});
    view->setAnchor(0, 0);
    add(view, 0, "viewScreen");

    SoundManager& sound = *SoundManager::getSoundManager();
    // Loaded ahead, so that the sounds start on time when cb_goPublisherLogo plays the first and,
    // half a second later, the second.
    sound.preloadEffect(kFirstSound);
    sound.preloadEffect(kSecondSound);
    view->add(engine::ColorLayer::create({255, 255, 255, 255}, size), 0, "COLOR");
    sound.applySettings();

    engine::armatures().clear();
    const float length = showFigure("title_logo_w.csb", "title_logo_w", "play", 1, "ARMATURES");
    run(engine::sequence({engine::wait(length), engine::call([this] { cb_goPublisherLogo(); })}));
}

// Tells how long the motion takes.
float Enterance::showFigure(
    const std::string& file, const std::string& figure, const std::string& motion, int z, const std::string& name)
{
    engine::armatures().load(kFolder + file);
    const auto armature = engine::Armature::create(figure);
    // A missing figure counts as a motion of length 0, so the chain moves on at once instead of
    // stopping here.
    if (!armature)
        return 0;
    armature->play(motion);
    armature->setPosition(centre());
    screen()->add(armature, z, name);
    // A motion of 150 frames gives 150 / 60 = 2.5 seconds.
    return static_cast<float>(armature->frameCount(motion)) / kMotionFrames;
}

void Enterance::cb_goPublisherLogo()
{
    if (engine::Node* titleLogo = screen()->childNamed("ARMATURES"))
        titleLogo->detach();
    // The title was detached first because a figure on screen keeps its pictures in use. Frames go
    // before textures, as a frame can hold its texture.
    engine::spriteFrames().removeUnused();
    engine::textures().removeUnused();
    screen()->childNamed("COLOR")->setColor({0, 0, 0});

    const float length = showFigure("publisher_logo.csb", "publisher_logo", "loop", 3, "PUBLISHER");
    // A motion of 2.5 seconds makes this fire after 5.5. If the figure is missing, the pause of 3
    // seconds remains.
    every("schedule_delayRunScene", length + kPause, [this](float) { schedule_delayRunScene(); });

    const engine::Size size = GameContext::getVisibleSize();
    // The corner mark is placed back from the far edges: a visible size of 1280 by 720 gives 1154,
    // 566. Both marks appear when the logo's motion ends and so stand for the length of the pause.
    addRatingMark("grac.png", {size.width - 126, size.height - 154}, length);
    addRatingMark("gracnotice.png", centre(), length);

    sounds().playEffect(kFirstSound);
    run(engine::sequence({engine::wait(kSecondSoundDelay), engine::call([this] { CB_playLogoEffSound(); })}));
}

void Enterance::addRatingMark(const char* picture, engine::Point position, float delay)
{
    // The locale is part of the path, as in "Kelda/ko/image/grac.png", so it must be settled
    // before this scene runs.
    const auto mark = engine::Sprite::create("Kelda/" + GameContext::getCtx()->getLocaleString() + "/image/" + picture);
    mark->setPosition(position);
    mark->setVisible(false);
    screen()->add(mark, 4);
    mark->run(engine::sequence({engine::wait(delay), engine::show()}));
}

void Enterance::CB_playLogoEffSound()
{
    sounds().playEffect(kSecondSound);
}

void Enterance::schedule_delayRunScene()
{
    // The timer repeats, so without this the next scene would be opened again after the same
    // interval.
    cancel("schedule_delayRunScene");
    PushNotificationBridge::sharedPNS().registerGCMToken();
    PushNotificationBridge::sharedPNS().registerAdvertisingID();
    screens().openScene(kBootScene, false, true);
}
