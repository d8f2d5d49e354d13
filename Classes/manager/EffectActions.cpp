/*
 * Builds the actions and sprites that effects are made of. A template pairs a picture's name and
 * look with a chain of keyframes, and effects run clones of that chain, so the clone methods here
 * keep running effects apart. Chains are nested pairs, with an endless repeat around them where
 * wanted. The shake stands alone: start remembers the node's position, step scatters the node
 * around it and stop puts it back.
 */
#include "manager/EffectActions.h"

#include "engine/base/Random.h"
#include "engine/storage/Files.h"

using namespace engine;

namespace {

constexpr Blend kGlow{0x0302, 1}; // GL_SRC_ALPHA, GL_ONE

float randomShare() // 0..1, never 1
{
    return static_cast<float>(random31() / 2147483648.0);
}

} // namespace

// --- One picture of a motion

EffectAction::EffectAction(Action* action, std::string bitmapName)
    : IntervalAction(0)
    , action_(action)
    , bitmapName_(std::move(bitmapName))
{
    setTag(kNoTag);
}

RefPtr<EffectAction> EffectAction::create(Action* action, const std::string& bitmapName, int tag, bool modulate,
    bool language, Point anchor, bool repeatForever)
{
    // A template without an action is refused, which lets startEffect use getAction() unchecked.
    if (!action)
        return nullptr;
    auto effect = make<EffectAction>(action, bitmapName);
    effect->setTag(tag);
    effect->setModulate(modulate);
    effect->setLanguage(language);
    effect->setAnchorPoint(anchor);
    effect->setRepeatForever(repeatForever);
    return effect;
}

bool EffectAction::initWithAction(Action* action, const std::string& bitmapName)
{
    action_ = action;
    bitmapName_ = bitmapName;
    return action != nullptr;
}

RefPtr<Action> EffectAction::clone() const
{
    // The inner action is cloned as well, so that a copy can run while the template stays
    // untouched.
    return make<EffectAction>(action_ ? action_->clone() : nullptr, bitmapName_);
}

RefPtr<Action> EffectAction::reversed() const
{
    const auto action = action_ ? action_->reversed() : nullptr;
    return action ? RefPtr<Action>(make<EffectAction>(action, bitmapName_)) : nullptr;
}

// --- Keyframes

RefPtr<Action> EffectActionSequence::create(const std::vector<RefPtr<Action>>& parts)
{
    RefPtr<Action> chain;
    // Folds from the left: {a, b, c} becomes ((a, b), c), a single part comes back as it is and an
    // empty list gives null. Parts must not be null, since a null one discards the chain before
    // it; readKeyframe leaves such parts out.
    for (const auto& part : parts)
        chain = chain ? RefPtr<Action>(createWithTwoActions(chain, part)) : part;
    return chain;
}

RefPtr<EffectActionSequence> EffectActionSequence::createWithTwoActions(Action* first, Action* second)
{
    return first && second ? make<EffectActionSequence>(first, second) : nullptr;
}

RefPtr<Action> EffectActionSequence::clone() const
{
    return tagged(make<EffectActionSequence>(first()->clone(), second()->clone()));
}

RefPtr<EffectActionRepeatForever> EffectActionRepeatForever::create(Action* action)
{
    return action ? make<EffectActionRepeatForever>(action) : nullptr;
}

RefPtr<Action> EffectActionRepeatForever::clone() const
{
    return tagged(make<EffectActionRepeatForever>(inner()->clone()));
}

// --- Pictures

RefPtr<FileEffectSprite> FileEffectSprite::create(const std::string& name, bool modulate)
{
    auto sprite = make<FileEffectSprite>();
    sprite->fileName_ = name;
    sprite->modulate_ = modulate;
    sprite->setBlend(modulate ? kGlow : Blend{});
    return sprite;
}

bool FileEffectSprite::initWithFile(const std::string& file)
{
    load(file);
    // Set again after loading, so that a swapped picture is still blended as modulate_ says.
    setBlend(modulate_ ? kGlow : Blend{});
    return true;
}

// --- Repeater

CEffRepeater::CEffRepeater(std::string xmlName, std::string motionName, float minGap, float maxGap)
    : xmlName_(std::move(xmlName))
    , motionName_(std::move(motionName))
    , minGap_(minGap)
    , maxGap_(maxGap)
{
}

float CEffRepeater::nextGap() const
{
    // Gaps of 2 and 5 with a share of 0.5 give 3.5 seconds.
    return minGap_ + (maxGap_ - minGap_) * randomShare();
}

// --- Shake

ShakeAction::ShakeAction(float duration, Point strength, bool horizontalOnly, int frequency)
    : IntervalAction(duration)
    , strength_(strength)
    , horizontalOnly_(horizontalOnly)
    , frequency_(frequency)
{
}

bool ShakeAction::initWithDuration(float duration, Point strength, bool horizontalOnly, int frequency)
{
    duration_ = std::max(duration, 0.0f);
    strength_ = strength;
    horizontalOnly_ = horizontalOnly;
    frequency_ = frequency;
    return true;
}

RefPtr<ShakeAction> ShakeAction::create(float duration, float strength, bool horizontalOnly, int frequency)
{
    return actionWithDuration(duration, {strength, strength}, horizontalOnly, frequency);
}

RefPtr<ShakeAction> ShakeAction::actionWithDuration(float duration, Point strength, bool horizontalOnly, int frequency)
{
    return make<ShakeAction>(duration, strength, horizontalOnly, frequency);
}

RefPtr<Action> ShakeAction::clone() const
{
    return tagged(make<ShakeAction>(duration(), strength_, horizontalOnly_, frequency_));
}

void ShakeAction::start(Node* target)
{
    IntervalAction::start(target);
    // Offsets are added to this position and not to the current one, so the moves do not pile up.
    home_ = target->position();
    nextMove_ = 0;
}

void ShakeAction::step(float progress)
{
    if (frequency_ != 0) {
        if (progress < nextMove_)
            return;
        // A frequency of 4 sets thresholds at 0, 0.25, 0.5 and 0.75, so the first step already
        // moves the node. One move raises the threshold by one notch; after a long frame the moves
        // left out follow in the next frames.
        nextMove_ += 1 / static_cast<float>(frequency_);
    }
    // The limit shrinks in a straight line: strength 10 leaves 2.5 at progress 0.75, and a share
    // of 0.25 then gives 2 * 0.25 * 2.5 - 2.5 = -1.25.
    const Point bound = strength_ * (1 - progress);
    const auto within = [](float limit) { return 2 * randomShare() * limit - limit; };
    const float x = within(bound.x);
    const float y = horizontalOnly_ ? 0 : within(bound.y);
    target()->setPosition(home_ + Point{x, y});
}

void ShakeAction::stop()
{
    // A shake stopped before progress 1 would otherwise leave the node at its last offset.
    if (Node* node = target())
        node->setPosition(home_);
    IntervalAction::stop();
}

// --- Parallax

void ParallaxNode_Extras::incrementOffset(Point offset, const Node* child)
{
    // Children are compared by address; one that is not in this node is ignored.
    const auto entry =
        std::find_if(entries().begin(), entries().end(), [child](const Entry& e) { return e.child.get() == child; });
    if (entry != entries().end())
        entry->offset += offset;
}
