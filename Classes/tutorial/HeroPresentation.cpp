/*
 * Presents a summoned hero: first the hero's active skill, then a summons stage with illustration,
 * skills and rank marks, and at the end a popup with the name. helper_triggerCharSummonEffect
 * builds the stage and starts named timers for the sounds and the popup; the caller has to add the
 * returned stage to the scene. Closing the popup posts kClosed, and its observers fade the stage
 * out. The frame rate is raised for the show and has to be set back on each way out.
 * presentNewHero wraps all this for an ordinary layer.
 */
#include "tutorial/HeroPresentation.h"

#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/InfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/event/NotificationCenter.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;
using engine::RefPtr;
using engine::Size;
using engine::Sprite;

constexpr const char* kActiveFile = "e/eff_active.xml";
constexpr const char* kSummonsFile = "e/effect_char_summons.xml";
constexpr const char* kSummonsMotion = "effect_char_summons_star5";
constexpr const char* kGlowFile = "e/effect_char_upgrade.xml";
constexpr const char* kClosed = "nc_on_close_char_summon_eff";
constexpr const char* kClosingPopup = "PopupGachaContinue.xml";
constexpr const char* kTutorialStage = "alen_fx_bg";
constexpr const char* kEmptyPicture = "zeropoint.png";
constexpr const char* kSkillSound = "s/active_skill.mp3";
constexpr const char* kSummonSound = "s/ZYR_SOUND_EFFECT_CHARACTER_SUMMON.mp3";

// Pictures of the summons effect that the presentation fills.
enum Part { Illustration = 1, Behind = 2, InFront = 3, TopGradeLeft = 200, TopGradeRight = 201 };
// Index 2, for example, covers the tags 24 to 27.
constexpr int kRankMarks[] = {10, 20, 24, 28, 32, 36, 40}; // the first of four for each rank
constexpr int kMarksOfRank = 4;
constexpr int kExtraMarks[] = {100, 101, 102};

void playSound(const std::string& file)
{
    sounds().playEffect(file, 1);
}

// May be null; helper_triggerCharSummonEffect tests it once before showMarks uses it without a
// check.
const CharacterInfoMgr* heroTable()
{
    return CInfoMgr::GetInstance()->GetCharacterInfoMgr(AbsLayer::hub().GetDataVersion());
}

std::string existing(std::string file, const std::string& fallback)
{
    // Only the wanted file is looked up; the fallback is returned untested.
    return engine::files().exists(file) ? file : fallback;
}

void setPicture(Node* node, const std::string& file)
{
    // The cast also turns a missing node into null, so callers may pass the result of a tag search
    // directly.
    if (auto* sprite = dynamic_cast<Sprite*>(node))
        sprite->load(file);
}

RefPtr<Node> startActiveSkill(int heroId, float& length)
{
    constexpr float delay = 0.05f;
    const std::string motion = text::format("active_char%03d", heroId);
    auto effect = effects().startEffect(kActiveFile, motion, length, false, false, delay);
    // A failed start is taken as a file not loaded yet: it is loaded and started once more. The
    // second try may fail too, and addActiveSkill then adds nothing.
    if (!effect) {
        effects().LoadXML(kActiveFile, 1);
        effect = effects().startEffect(kActiveFile, motion, length, false, false, delay);
    }
    return effect;
}

void addActiveSkill(Node& stage, Node* effect, float length, Size screen, float visibleHeight)
{
    if (!effect)
        return;
    stage.add(effect, 1);
    const auto dark = Sprite::create("blackpoint.png");
    dark->setScale(screen.width, visibleHeight);
    // Starts invisible for the fade-in. With a skill of 2 seconds the backdrop darkens for 0.3,
    // holds for 2.8 and removes itself after 3.1.
    dark->setOpacity(0);
    dark->run(engine::sequence({engine::fadeIn(0.3f), engine::wait(length + 0.8f), engine::removeSelf()}));
    stage.add(dark, -1);
}

void showIllustration(Node& stage, int heroId)
{
    Node* picture = stage.childByTag(Illustration);
    setPicture(picture,
        existing(text::format("Kelda/image/character/illust_char%03d.png", heroId),
            "Kelda/image/character/illust_char001.png"));
    if (picture) {
        picture->setOpacity(0);
        // Stays a faint shadow, 10 of 255, for 1.6 seconds and becomes fully visible in the next
        // 0.3.
        picture->run(engine::sequence({engine::fadeTo(1.6f, 10), engine::fadeTo(0.3f, 255)}));
    }
    Node* behind = stage.childByTag(Behind);
    Node* inFront = stage.childByTag(InFront);
    // Without the rear node neither glow is loaded, the front one included.
    if (!behind)
        return;
    effects().LoadXML(kGlowFile);
    behind->add(effects().startLoop(kGlowFile, "effect_loop_back"));
    if (inFront)
        inFront->add(effects().startLoop(kGlowFile, "effect_loop_front"));
}

// The four skills slide in from the sides.
void addSkills(Node& stage, int heroId, Size screen)
{
    // Each slide takes half a second, so the first two skills stand after 2.5 seconds and the
    // other two after 3.
    constexpr float waits[] = {2, 2, 2.5f, 2.5f};
    const auto panel = ui::container(screen);
    stage.add(panel, 1, "skill_view");
    layouts().createLayer(panel, "HeroSummonSkills.xml");
    const std::string locale = AbsLayer::hub().getLocaleString();
    for (int skill = 1; skill <= 4; ++skill) {
        Node* slot = ui::find(panel, {10000, skill * 10000});
        // The frame's x is the target of the slide; a slot without one is left where it is.
        const Node* frame = ui::find(slot, {8001});
        if (!frame)
            continue;
        // A missing skill picture is replaced by that of hero 001 for the same skill and locale.
        setPicture(ui::find(slot, {8000}),
            existing(text::format("Kelda/%s/image/skill/%03d_Skill%d.png", locale, heroId, skill),
                text::format("Kelda/%s/image/skill/001_Skill%d.png", locale, skill)));
        slot->run(engine::sequence(
            {engine::wait(waits[skill - 1]), engine::easeExpIn(engine::moveTo(0.5f, {frame->x(), slot->y()}))}));
    }
}

void showMarks(Node& stage, const ST_CharacterInfo& hero, bool keepsExtraMarks)
{
    constexpr int starsBeforeTop = 5;
    // Ranks from the hero's starting one upwards are blanked: a start of 5 empties indexes 5 and
    // 6, the tags 36 to 43, and leaves the lower ones.
    for (std::size_t rank = hero.ucStartStarRank; rank < std::size(kRankMarks); ++rank)
        for (int mark = 0; mark < kMarksOfRank; ++mark)
            setPicture(stage.childByTag(kRankMarks[rank] + mark), kEmptyPicture);
    if (heroTable()->GetCharacterEvolutionInfoCount() > starsBeforeTop)
        for (const int part : {TopGradeLeft, TopGradeRight})
            setPicture(stage.childByTag(part), "Kelda/image/effect/char_grade_main_7.png");
    if (!keepsExtraMarks)
        for (const int mark : kExtraMarks)
            setPicture(stage.childByTag(mark), kEmptyPicture);
}

void setFrameRate(int perSecond)
{
    if (auto* application = engine::Application::instance())
        application->setFrameInterval(1.0 / perSecond);
}

}

// --- The stage

RefPtr<Node> CTutorialProcMgr::helper_triggerCharSummonEffect(
    AbsLayer* layer, int heroId, float extraDelay, bool showsInfo, int stoneCount, bool keepsMarks)
{
    // Nothing has been changed yet when this refuses, so an earlier presentation's fields stay as
    // they were.
    const ST_CharacterInfo* hero = heroTable() ? heroTable()->GetCharacterInfo(heroId) : nullptr;
    if (!layer || !hero)
        return nullptr;
    // Kept for showHeroInfo and the closing methods, which run later from timers and callbacks.
    layer_ = layer;
    presentedHero_ = heroId;
    presentedStones_ = stoneCount;
    presentsInfo_ = showsInfo;

    float skillLength = 0;
    float summonLength = 0;
    const auto skill = startActiveSkill(heroId, skillLength);
    sounds().preloadEffect(kSkillSound);
    effects().LoadXML(kSummonsFile);
    // The stage starts a quarter of a second before the skill ends, so the two overlap: a skill of
    // 2 seconds gives a delay of 1.75.
    const auto stage =
        effects().startEffectStop(kSummonsFile, kSummonsMotion, summonLength, false, false, skillLength - 0.25f);
    if (!stage)
        return nullptr;

    Size screen = GameContext::getDesignResolutionSize();
    const Size visible = GameContext::getVisibleSize();
    if (sceneTag_ == SCENE_SYSTEM) { // the town has no bar of its own at the lower edge
        const auto bar = Sprite::create("topbottomscreenbar.png");
        bar->setFlipY(true);
        // Placed by the design height, so this has to come before screen is switched to the
        // visible size.
        bar->setPosition(0, -screen.height / 2 - 60);
        stage->add(bar, 10);
        screen = visible;
    }
    stage->setPosition(screen.width / 2, screen.height / 2);
    addActiveSkill(*stage, skill, skillLength, screen, visible.height);
    showIllustration(*stage, heroId);
    addSkills(*stage, heroId, screen);
    showMarks(*stage, *hero, keepsMarks);

    // The timers go through this to learn whether the stage still exists and is on screen.
    presentation_ = stage;
    once("heroSkill", 0.05f, [](float) { playSound(kSkillSound); });
    once("heroSummon", extraDelay + skillLength, [](float) { playSound(kSummonSound); });
    // With an extra delay of 0.1, a skill of 2 and a summons of 3 seconds, the sound comes at 2.1
    // and the popup at 5.0. The names of the timers are repeated in breakOffPresentation.
    once("heroInfo", std::max(extraDelay + skillLength + summonLength - 0.1f, 0.f), [this](float) { showHeroInfo(); });
    setFrameRate(60);
    return stage;
}

void CTutorialProcMgr::showHeroInfo()
{
    const Node* stage = presentation_.callable();
    // When a popup follows, _onCloseSummonEffect resets the rate instead.
    if (!stage || !stage->isEntered() || !layer_ || !stage->isInside(layer_) || !presentsInfo_)
        setFrameRate(LayoutManager::UI_FPS); // no popup will do it
    if (!stage || !stage->isEntered())
        return;
    // The voice is played even when no info is wanted; only the popup depends on it.
    playSound(text::format("s/avatar/v%02d_gacha.mp3", presentedHero_));
    if (!presentsInfo_ || !layer_ || !stage->isInside(layer_))
        return;

    layer_->pushPopup(kClosingPopup);
    // The back action ends the presentation in the same way as a press on the menu.
    layer_->onPopupBack([this] { closeSummonEffect(); });
    Node* root = layer_->popupRoot();
    // presentedStones_ is 0 for a new hero; otherwise it counts the stones a duplicate turned into
    // or holds kNoRoomForStones.
    const bool isDuplicate = presentedStones_ != 0;
    const bool canBoast = !isDuplicate && sceneTag_ == SCENE_GACHA && !IsPlayingTutorial();
    for (const int part : {22007020, 8001})
        ui::show(root, {part}, canBoast);
    for (const int part : {8000, 9000})
        ui::show(root, {part}, isDuplicate);
    if (presentedStones_ == kNoRoomForStones)
        ui::setText(root, {9000},
            ui::words(
                "ui.point.over", ui::itemName(heroTable()->GetCharacterInfo(presentedHero_)->slSoulUniqueNumber)));
    else if (isDuplicate)
        ui::setText(root, {9000}, ui::words("ui.char.to.stone", presentedStones_));

    const auto showName = [&](int tag, const char* kind) {
        LayoutManager::setTextureMaskImage(ui::find(root, {10000, 10000, tag}),
            text::format("Kelda/ko/image/mask/name_character_%s_%d", kind, presentedHero_), {0.5f, 0.5f});
    };
    showName(8002, "eng");
    // The English name is set in every locale; the second, local one would only repeat it in
    // English.
    if (hub().getLocaleString() != "en")
        showName(8003, "local");
}

// --- Seen enough

bool CTutorialProcMgr::isPresentingHero()
{
    const Node* stage = presentation_.callable();
    // True only until the closing popup is up: from then on the hero waits to be dismissed.
    return stage && stage->isEntered() && presentsInfo_ && layer_ && stage->isInside(layer_)
        && !layer_->getPopupByName(kClosingPopup);
}

bool CTutorialProcMgr::closeSummonEffect()
{
    return _onCloseSummonEffect();
}

void CTutorialProcMgr::breakOffPresentation()
{
    // The timers go first, so none of them opens the popup after the stage has left. Unlike the
    // regular close, this posts no kClosed.
    for (const char* timer : {"heroSkill", "heroSummon", "heroInfo"})
        cancel(timer);
    if (const RefPtr<Node> stage = presentation_.callable())
        stage->detach();
    if (layer_ && layer_->isTopPopup(kClosingPopup))
        layer_->popPopup(true);
    setFrameRate(LayoutManager::UI_FPS);
}

bool CTutorialProcMgr::menuCallback(Node*)
{
    return presentsInfo_ && _onCloseSummonEffect();
}

bool CTutorialProcMgr::_onCloseSummonEffect()
{
    // Once the popup is gone this refuses, so a second press doesn't post kClosed again.
    if (!layer_ || !layer_->isTopPopup(kClosingPopup))
        return false;
    // Popped before the notification, so observers find the layer without it.
    layer_->popPopup(true);
    setFrameRate(LayoutManager::UI_FPS);
    engine::notifications().post(kClosed);
    return true;
}

void CTutorialProcMgr::callback_onCloseSummonEff()
{
    engine::notifications().unobserve(this, kClosed);
    if (Node* screen = layer_ ? layer_->getView() : nullptr) {
        if (groupType_ == Group::GET_ALEN)
            hub().ZYRPlayer_PACKET_DATA_TRACKING(13);
        if (Node* stage = screen->childNamed(kTutorialStage)) {
            // Lets the fade reach the stage's children as well as the stage itself.
            stage->setCascadeOpacity(true);
            stage->resume();
            stage->run(engine::sequence({engine::fadeOut(0.15f), engine::removeSelf(),
                engine::call([] { engine::director().purgeCaches(); })}));
        }
        ui::show(layer_->getMenu(), {});
        ui::show(layer_->getRightTopMenu(), {});
    }
    engine::director().purgeCaches();
}

void presentNewHero(AbsLayer& layer, int heroId, int stoneCount, std::function<void()> done)
{
    const auto stage =
        CTutorialProcMgr::getInstance()->helper_triggerCharSummonEffect(&layer, heroId, 0.1f, true, stoneCount, true);
    // With nothing to show, done runs at once so that the caller's flow goes on.
    if (!stage)
        return done ? done() : void();
    layer.getView()->add(stage, 10, "char_summon_fx");
    const auto shield = engine::make<engine::Layer>(); // what lies below hears no touches
    engine::TouchListener everything;
    // Claiming each touch and swallowing it keeps it from the nodes below.
    everything.began = [](const engine::Touch&) { return true; };
    everything.swallow = true;
    engine::dispatcher().listen(shield, std::move(everything));
    layer.getView()->add(shield, 10);

    // Only nodes visible now are remembered, so closing doesn't reveal one that was hidden before.
    // The references keep them alive until then.
    std::vector<RefPtr<Node>> hidden;
    for (Node* node :
        {layer.getPopup(), static_cast<Node*>(layer.getMenu()), static_cast<Node*>(layer.getRightTopMenu())})
        if (node && node->visible()) {
            node->setVisible(false);
            hidden.emplace_back(node);
        }
    layouts().hideChat();

    // The layer is captured by reference and must still exist when kClosed arrives; stage, shield
    // and hidden nodes are held by the callback.
    engine::notifications().observe(&layer, kClosed, [&layer, stage, shield, hidden, done](engine::Object*) {
        // Copied to a local because unobserve may destroy this callback together with its
        // captures, and done is called after that.
        const auto finish = done;
        shield->detach();
        for (const auto& node : hidden)
            node->setVisible(true);
        layouts().showChat();
        stage->setCascadeOpacity(true);
        stage->resume(); // it stands still since its end
        // The fade runs on after this callback returns, so done starts while the stage is still
        // disappearing.
        stage->run(engine::sequence({engine::fadeOut(0.15f), engine::removeSelf()}));
        engine::notifications().unobserve(&layer, kClosed);
        if (finish)
            finish();
    });
}
