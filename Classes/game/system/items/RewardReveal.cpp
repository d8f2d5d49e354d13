/*
 * Plays the effects that reveal received things, all in one effect or one after another, and halts
 * them while a hero is presented. begin() comes first: it takes the things and lays a shield over
 * the screen. Then start() hangs an effect into the view under a fixed name and fill() puts the
 * reward boxes into its sockets. When a socket lands, land() finds its thing and may call
 * present(). finish() ends the playing and calls what was handed over as done, while leave() takes
 * everything away and calls nothing.
 */
#include "game/system/items/RewardReveal.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/event/NotificationCenter.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

using engine::Node;
using engine::RefPtr;

namespace {

// The parts are looked up by these names instead of being held as pointers, so a part that is gone
// is simply not found.
constexpr const char* kDraw = "effect_node0";
constexpr const char* kResult = "effect_node1";
constexpr const char* kHeroStage = "effect_char_star";
constexpr const char* kHeroSeen = "nc_on_close_char_summon_eff";
constexpr const char* kStep = "gacha_multi";
constexpr const char* kStepDark = "gacha_multi_blackbg";
constexpr const char* kStepCount = "gacha_multi_count";
constexpr const char* kSkipPicture = "gacha_multi_skip";

constexpr engine::Point kMiddle{640, 396};
constexpr float kFirstSpark = 2.2f;
constexpr float kSparkGap = 0.14f;
constexpr float kBoxSize = 100;
constexpr int kEffectZ = 10;
constexpr int kOverView = 2; // in the layer, below popups

std::string fileOf(const std::string& motion)
{
    return "e/" + motion + ".xml";
}

RefPtr<engine::Sprite> darkness()
{
    const auto dark = engine::Sprite::create("blackpoint.png");
    const engine::Size screen = GameContext::getVisibleSize();
    dark->setScale(screen.width, screen.height);
    dark->setPosition(640, 360);
    // Starts unseen; whoever adds it runs the fades.
    dark->setOpacity(0);
    return dark;
}

// Walks down the whole tree, so that the boxes and sparks inside the sockets stop with the effect.
// Null is let through because the parts are looked up by name and may be gone.
void pauseTree(Node* node, bool isPaused)
{
    if (!node)
        return;
    if (isPaused)
        node->pause();
    else
        node->resume();
    for (const auto& child : node->children())
        pauseTree(child, isPaused);
}

void addSpark(Node& box, const std::string& motion, float delay)
{
    float length = 0;
    effects().LoadXML(fileOf(motion));
    if (const auto spark = effects().startEffect(fileOf(motion), motion, length, false, false, delay)) {
        spark->setPosition(kBoxSize / 2, kBoxSize / 2);
        spark->setScale(1.1f);
        box.add(spark, 10);
    }
}

}

Revealed revealedHero(const ST_Point& received)
{
    // A hero carries its own number. For a soul stone the hero is read from the item's picture
    // number, and a value of 0 or less becomes kNoRoomForStones. Other things get hero 0, which
    // land() takes as nothing to present.
    if (received.type == POINT_HERO)
        return {received, received.param};
    const ST_ItemInfo* item = AbsLayer::player()->GetItemInfoMgr()->GetItemInfo(received.param);
    const bool isSoulStone = received.type == POINT_ITEM && item && item->ucType == ITEM_SOUL_STONE;
    return {received, isSoulStone ? item->slItemImageUniqueNumber : 0,
        received.value > 0 ? int{received.value} : kNoRoomForStones};
}

void showNamedReward(Node* box, const ST_Point& thing, bool countBehindName)
{
    // The number is left out here because it is written below. Five of a thing show as "name x5"
    // with no number, or as "name" with "5" in its own place; a hero never gets a number.
    ui::showReward(box, thing, {.count = 0});
    std::string name = ui::pointName(thing);
    if (countBehindName && thing.type != POINT_HERO)
        name += text::format(" x%d", int{thing.value});
    ui::setText(box, {9000}, countBehindName || thing.type == POINT_HERO ? "" : std::to_string(thing.value));
    ui::setText(box, {9001}, name);
}

RewardReveal::RewardReveal(AbsLayer& screen, std::function<void()> heroSeen)
    : screen_(screen)
    , heroSeen_(std::move(heroSeen))
{
    // The callback holds this object, so it has to live as long as the screen goes on listening.
    engine::notifications().observe(
        &screen, EffectManager::NC_CUSTOM, [this](engine::Object* picture) { land(picture); });
}

// Knows only the running draw. The looping result has another name, so landings in it and presses
// on the skip buttons find nothing here.
Node* RewardReveal::effect() const
{
    return screen_.getView() ? screen_.getView()->childNamed(kDraw) : nullptr;
}

// The notifications reach other screens that listen too, so only the one whose scene is shown may
// answer.
bool RewardReveal::isOnTop() const
{
    const AbsScene* scene = layouts().getScene();
    return scene && screen_.scene() == static_cast<const engine::Scene*>(scene);
}

// --- Around the effects

void RewardReveal::begin(std::vector<Revealed> things)
{
    // What is left of an earlier reveal goes first, or its effects would stay under the same
    // names.
    leave();
    things_ = std::move(things);
    presented_ = 0;
    isPlaying_ = true;
    shield_ = engine::make<engine::Layer>();
    engine::TouchListener everything;
    // Claims and swallows touches. It lies one step below the effects, stays after finish(), and
    // goes only with leave().
    everything.began = [](const engine::Touch&) { return true; };
    everything.swallow = true;
    engine::dispatcher().listen(shield_, std::move(everything));
    screen_.getView()->add(shield_, kEffectZ - 1);
    ui::hide(screen_.getMenu(), {});
    ui::hide(screen_.getRightTopMenu(), {});
    layouts().hideChat();
}

void RewardReveal::leave()
{
    // The shield tells whether there is anything to take away, so a second call does nothing.
    if (!shield_)
        return;
    endPresentation();
    removeSkipParts();
    dropEffect(kDraw);
    dropEffect(kResult);
    std::exchange(shield_, nullptr)->detach();
    things_.clear();
    done_ = nullptr;
    isPlaying_ = false;
    ui::show(screen_.getMenu(), {});
    ui::show(screen_.getRightTopMenu(), {});
    layouts().showChat();
}

void RewardReveal::dropEffect(const char* name)
{
    const RefPtr<Node> old = screen_.getView()->childNamed(name);
    if (!old)
        return;
    // fill() registers sockets with the effect manager by their id. These entries have to go
    // before the node does, as the ids are read from its children.
    for (const auto& picture : old->children())
        effects().RemoveActionParam(picture->id());
    old->detach();
}

// Writes the length of the motion into `length`. Null means that it could not be started, and the
// callers that wait for an end then go to finish() at once.
Node* RewardReveal::start(const std::string& motion, const char* name, bool loops, float& length)
{
    effects().LoadXML(fileOf(motion));
    const auto started = effects().startEffect(fileOf(motion), motion, length, false, false, 0, loops, true);
    if (!started)
        return nullptr;
    started->setPosition(kMiddle);
    screen_.getView()->add(started, kEffectZ, name);
    return started;
}

void RewardReveal::fill(Node& effect, int socket, std::size_t index, float sparkDelay)
{
    Node* place = effect.childByTag(socket);
    if (!place || index >= things_.size())
        return;
    place->setContentSize({kBoxSize, kBoxSize});
    // land() reads the position back from here. The tag would not do: one by one, each thing sits
    // in socket 1.
    place->setUserWord(static_cast<std::int64_t>(index));
    layouts().createLayer(place, "RewadItemBox.xml");
    showNamedReward(ui::find(place, {10000}), things_[index].thing, false);
    // Without a delay the box stands there complete, name included. With one, the name is hidden
    // and the socket is registered to report itself, so that land() can bring the name back.
    if (sparkDelay <= 0)
        return;
    ui::hide(place, {10000, 9001});
    addSpark(*place, "gacha_spark0", sparkDelay);
    addSpark(*place, "gacha_spark1", sparkDelay);
    effects().AddActionParam({.kind = _ST_CALLBACK_PARAM::TellCustom}, place->id());
}

// --- All together

void RewardReveal::playTogether(const std::string& motion, std::function<void()> done)
{
    done_ = std::move(done);
    float length = 0;
    Node* draw = start(motion, kDraw, false, length);
    // An effect that does not start still leads to `done`, so the screen is not left waiting.
    if (!draw)
        return finish();
    sounds().playEffect("s/gacha_pop_bgm.mp3");
    // The last thing sparks first: with three things the delays are 2.48, 2.34 and 2.2 seconds.
    for (std::size_t i = 0; i < things_.size(); ++i)
        fill(*draw, static_cast<int>(i) + 1, i, kFirstSpark + kSparkGap * static_cast<float>(things_.size() - 1 - i));
    const float rest = things_.size() == 1 ? 2.8f : 0.5f;
    // The countdown runs on the effect itself, so it halts with it during a presentation and ends
    // with it when the effect is dropped.
    draw->run(engine::sequence({engine::wait(std::max(length - rest, 0.f)), engine::call([this] { finish(); })}));
}

void RewardReveal::showAll(const std::string& motion)
{
    float length = 0;
    // Loops under its own name, so finish() leaves it alone and leave() removes it.
    if (Node* result = start(motion, kResult, true, length))
        for (std::size_t i = 0; i < things_.size(); ++i)
            fill(*result, static_cast<int>(i) + 1, i, 0);
}

void RewardReveal::finish()
{
    endPresentation();
    removeSkipParts();
    dropEffect(kDraw);
    isPlaying_ = false;
    // Taken out before the call, so `done` may start another reveal with its own, and a second
    // finish() calls nothing.
    if (const auto done = std::exchange(done_, nullptr))
        done();
}

// --- One by one

void RewardReveal::playOneByOne(std::function<void()> done)
{
    done_ = std::move(done);
    addSkipParts();
    showStep(0);
}

void RewardReveal::addSkipParts()
{
    const auto dark = darkness();
    screen_.add(dark, kOverView, kStepDark);
    if (const auto count = engine::BitmapLabel::create("res/f/BM_White_Bold_28.fnt", "")) {
        count->setAnchor(1, 0);
        count->setPosition(1260, 20);
        screen_.add(count, kOverView, kStepCount);
    }
    Node* button = ui::find(screen_.getView(), {Skip});
    const auto picture = engine::Sprite::create("Kelda/ko/image/lua/t_skip.png");
    if (button && picture) {
        LayoutManager::setTextureImage(picture, "Kelda/ko/image/lua/t_skip.png");
        // Button and picture have different parents, so the place goes through world coordinates.
        // The picture stays hidden until the first press.
        picture->setPosition(screen_.fromWorld(button->parent()->toWorld(button->position())));
        picture->setVisible(false);
        screen_.add(picture, kOverView, kSkipPicture);
    }
    for (const int tag : {WantsSkip, Skip})
        if (Node* skip = ui::find(screen_.getView(), {tag}))
            skip->setZ(kEffectZ + 2); // above the effects and what keeps presses from the screen
    ui::show(screen_.getView(), {WantsSkip});
    ui::hide(screen_.getView(), {Skip});
}

void RewardReveal::removeSkipParts()
{
    // Also called when nothing was played one by one, so missing parts are passed over.
    for (const char* name : {kStepDark, kStepCount, kSkipPicture})
        if (const RefPtr<Node> part = screen_.childNamed(name))
            part->detach();
    ui::hide(screen_.getView(), {WantsSkip});
    ui::hide(screen_.getView(), {Skip});
}

void RewardReveal::showStep(std::size_t index)
{
    constexpr float afterglow = 6.5f; // of the effect, behind the next thing
    // The old effect must go first, since the next one takes the same name. Past the last thing
    // there is no step, and the row ends in finish().
    dropEffect(kDraw);
    float length = 0;
    Node* step = index < things_.size() ? start(kStep, kDraw, false, length) : nullptr;
    if (!step)
        return finish();
    sounds().playEffect("s/gacha_pop_bgm.mp3");
    fill(*step, 1, index, kFirstSpark);
    // An effect of 9 seconds is shown for 2.5 before the next step; one shorter than the afterglow
    // gives 0.
    const float shown = std::max(length - afterglow, 0.f);
    step->run(engine::sequence({engine::wait(shown), engine::call([this, index] { showStep(index + 1); })}));
    if (Node* dark = screen_.childNamed(kStepDark)) {
        dark->stopAll();
        dark->run(engine::sequence({engine::wait(std::max(shown - 0.2f, 0.f)), engine::fadeIn(0.2f), engine::wait(0.1f),
            engine::fadeOut(0.2f)}));
    }
    ui::setText(screen_.childNamed(kStepCount), {}, text::format("%d / %d", index + 1, things_.size()));
}

bool RewardReveal::press(int button)
{
    if (button != WantsSkip && button != Skip)
        return false;
    // The press is still taken when no draw is running, but it has no effect.
    if (!effect())
        return true;
    if (button == Skip)
        finish();
    ui::hide(screen_.getView(), {button});
    // Skipping takes two presses: the first only brings up the real button and its picture.
    if (button == WantsSkip) {
        ui::show(screen_.getView(), {Skip});
        ui::show(screen_.childNamed(kSkipPicture), {});
    }
    engine::director().purgeCaches();
    return true;
}

// --- Something lands

void RewardReveal::land(engine::Object* picture)
{
    auto* socket = dynamic_cast<engine::Sprite*>(picture);
    // Pictures of other effects are reported here too, so only direct children of the running draw
    // count.
    if (!socket || !isOnTop() || !effect() || socket->parent() != effect())
        return;
    // Socket 1 plays gacha_pop0 and socket 10 plays gacha_pop9; other tags land without a sound.
    if (socket->tag() >= 1 && socket->tag() <= 10)
        sounds().playEffect(text::format("s/gacha_pop%d.mp3", socket->tag() - 1));
    if (Node* name = ui::find(socket, {10000, 9001})) {
        name->setVisible(false);
        name->run(engine::sequence({engine::wait(things_.size() == 1 ? 1.f : 0.2f), engine::show()}));
    }
    const auto index = static_cast<std::size_t>(socket->userWord());
    if (index < things_.size() && things_[index].hero > 0)
        present(things_[index]);
}

void RewardReveal::present(const Revealed& thing)
{
    const auto stage = CTutorialProcMgr::getInstance()->helper_triggerCharSummonEffect(
        &screen_, thing.hero, 0.6f, true, thing.stones, false);
    if (!stage)
        return; // nobody knows this hero: the rest goes on
    presented_ = thing.hero;
    // The stage hangs in the view and not in the effect, so it plays on while the draw and its
    // countdown stand still.
    pause(true);
    screen_.getView()->add(stage, kEffectZ + 1, kHeroStage);
    const auto dark = darkness();
    dark->run(
        engine::sequence({engine::fadeIn(0.4f), engine::wait(0.2f), engine::fadeOut(0.6f), engine::removeSelf()}));
    screen_.getView()->add(dark, kEffectZ);
    engine::notifications().observe(&screen_, kHeroSeen, [this](engine::Object*) {
        if (!isOnTop())
            return;
        if (Node* seen = screen_.getView()->childNamed(kHeroStage)) {
            // Without its name the fading stage is no longer found, so endPresentation() does not
            // break off what is already over.
            seen->setName("");
            seen->setCascadeOpacity(true);
            seen->resume(); // it stands still since its end
            seen->run(engine::sequence({engine::fadeOut(0.15f), engine::removeSelf()}));
        }
        // The draw goes on from where it stood, with the rest of its countdown.
        pause(false);
        if (heroSeen_)
            heroSeen_();
    });
}

void RewardReveal::pause(bool isPaused)
{
    // The darkness between steps is timed against the effect, so the two must stop and go on
    // together.
    pauseTree(effect(), isPaused);
    pauseTree(screen_.childNamed(kStepDark), isPaused);
}

// The player has seen enough before the hero was through.
void RewardReveal::endPresentation()
{
    if (screen_.getView()->childNamed(kHeroStage))
        CTutorialProcMgr::getInstance()->breakOffPresentation();
}
