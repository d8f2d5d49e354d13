/*
 * Builds the ready-made actions behind small factory functions. A property says how a value of the
 * node is read and written, and To and By animate any of them; other classes wait, blink, call
 * functions or combine and bend further actions. Running ones get their time through advance() and
 * change the node in step(). Clones keep the tag, reversed copies don't, and what can't be
 * reversed yields null, which passes up through the containers.
 */
#include "engine/action/Actions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

float mix(float from, float to, float t)
{
    return from + (to - from) * t;
}
Point mix(Point from, Point to, float t)
{
    return {mix(from.x, to.x, t), mix(from.y, to.y, t)};
}
std::uint8_t mix(std::uint8_t from, std::uint8_t to, float t)
{
    // Rounds to the nearest step and clamps, since a curve may overshoot: from 0 to 255 at
    // progress 1.2 gives 306, which would wrap around without the clamp.
    const float value = mix(static_cast<float>(from), static_cast<float>(to), t);
    return static_cast<std::uint8_t>(std::clamp(value + 0.5f, 0.f, 255.f));
}
Color3 mix(Color3 from, Color3 to, float t)
{
    return {mix(from.r, to.r, t), mix(from.g, to.g, t), mix(from.b, to.b, t)};
}

// What actions can change: how it is read and written.
struct Position {
    static Point read(const Node& n) { return n.position(); }
    static void write(Node& n, Point value) { n.setPosition(value); }
};
struct Scale {
    static Point read(const Node& n) { return {n.scaleX(), n.scaleY()}; }
    static void write(Node& n, Point value) { n.setScale(value.x, value.y); }
};
struct Rotation {
    static float read(const Node& n) { return n.rotation(); }
    static void write(Node& n, float value) { n.setRotation(value); }
};
struct Skew {
    static Point read(const Node& n) { return {n.skewX(), n.skewY()}; }
    static void write(Node& n, Point value) { n.setSkew(value.x, value.y); }
};
struct Opacity {
    static std::uint8_t read(const Node& n) { return n.opacity(); }
    static void write(Node& n, std::uint8_t value) { n.setOpacity(value); }
};
struct Tint {
    static Color3 read(const Node& n) { return n.color(); }
    static void write(Node& n, Color3 value) { n.setColor(value); }
};

// The type that read() returns, such as Point for Position and float for Rotation; it also picks
// the matching mix().
template <class Property>
using ValueOf = decltype(Property::read(std::declval<const Node&>()));

// Goes from whatever the node has at the start to a fixed value. That beginning is unknown until
// then, so there is no reversed().
template <class Property>
class To final : public IntervalAction {
public:
    using Value = ValueOf<Property>;
    To(float seconds, Value to)
        : IntervalAction(seconds)
        , to_(to)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<To>(duration_, to_)); }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        from_ = Property::read(*target);
    }
    // The end is written as given, free of the rounding that mixing could leave.
    void step(float progress) override { Property::write(*target_, progress == 1 ? to_ : mix(from_, to_, progress)); }

private:
    Value from_ = {};
    Value to_;
};

// Adds its share to whatever others did meanwhile.
template <class Property>
class By final : public IntervalAction {
public:
    using Value = ValueOf<Property>;
    By(float seconds, Value delta)
        : IntervalAction(seconds)
        , delta_(delta)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<By>(duration_, delta_)); }
    RefPtr<Action> reversed() const override { return make<By>(duration_, delta_ * -1); }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        from_ = last_ = Property::read(*target);
    }
    void step(float progress) override
    {
        // With x at 100 and a delta of 50, half-way writes 125. If another action then adds 10,
        // the node is read as 135, from_ becomes 110, and progress 0.6 writes 140. So several of
        // these can run on one node and add up.
        from_ = from_ + (Property::read(*target_) - last_);
        last_ = from_ + delta_ * progress;
        Property::write(*target_, last_);
    }

private:
    Value delta_;
    Value from_ = {};
    Value last_ = {};
};

class Wait final : public IntervalAction {
public:
    using IntervalAction::IntervalAction;
    RefPtr<Action> clone() const override { return tagged(make<Wait>(duration_)); }
    RefPtr<Action> reversed() const override { return make<Wait>(duration_); }
    void step(float) override { }
};

class Blink final : public IntervalAction {
public:
    Blink(float seconds, unsigned times)
        : IntervalAction(seconds)
        , times_(times)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Blink>(duration_, times_)); }
    RefPtr<Action> reversed() const override { return make<Blink>(duration_, times_); }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        before_ = target->visible();
    }
    void step(float progress) override
    {
        // Each blink is hidden in its first half and visible in its second: 3 blinks at progress
        // 0.5 give phase 1.5, the moment at which the node reappears. The end brings back the
        // visibility found at the start.
        const float phase = progress * static_cast<float>(times_);
        target_->setVisible(progress == 1 ? before_ : phase - std::floor(phase) >= 0.5f);
    }
    void stop() override
    {
        // Stopped early, the node could be left hidden. Without a target there is nothing to
        // restore.
        if (target_)
            target_->setVisible(before_);
        IntervalAction::stop();
    }

private:
    unsigned times_;
    bool before_ = true;
};

class Call final : public InstantAction {
public:
    explicit Call(std::function<void(Node*)> function)
        : function_(std::move(function))
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Call>(function_)); }
    RefPtr<Action> reversed() const override { return make<Call>(function_); }
    void step(float) override
    {
        // An empty function is allowed and does nothing, but still takes its place in a sequence.
        if (function_)
            function_(target_);
    }

private:
    std::function<void(Node*)> function_;
};

class ShowOrHide final : public InstantAction {
public:
    explicit ShowOrHide(bool visible)
        : visible_(visible)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<ShowOrHide>(visible_)); }
    RefPtr<Action> reversed() const override { return make<ShowOrHide>(!visible_); }
    void step(float) override { target_->setVisible(visible_); }

private:
    bool visible_;
};

class Together final : public IntervalAction {
public:
    // The base is initialised first, so longest() still sees the full list before it is moved
    // away.
    explicit Together(ActionList parts)
        : IntervalAction(longest(parts))
        , parts_(std::move(parts))
    {
    }
    RefPtr<Action> clone() const override
    {
        ActionList copies;
        for (const auto& part : parts_)
            copies.push_back(part->clone());
        return tagged(make<Together>(std::move(copies)));
    }
    RefPtr<Action> reversed() const override
    {
        ActionList copies;
        for (const auto& part : parts_)
            if (copies.push_back(part->reversed()); !copies.back())
                return nullptr;
        return make<Together>(std::move(copies));
    }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        // One flag for each part; a set flag means it has ended and been stopped.
        over_.assign(parts_.size(), false);
        for (const auto& part : parts_)
            part->start(target);
    }
    void step(float progress) override { follow(progress); }
    float advance(float dt) override
    {
        elapsed_ += dt;
        float left = dt;
        for (std::size_t i = 0; i < parts_.size(); ++i) {
            if (over_[i])
                continue;
            // The smallest rest counts, as the whole ends with its last part: parts of 0.2 and 0.5
            // with a dt of 0.6 leave 0.4 and 0.1, so 0.1 is returned.
            left = std::min(left, parts_[i]->advance(dt));
            if (!target_)
                return 0;
            if (!parts_[i]->done())
                continue;
            // Flagged before stop(), for the reason that a stop of the whole from in there would
            // otherwise reach this part again.
            over_[i] = true;
            parts_[i]->stop();
            if (!target_)
                return 0;
        }
        return done() ? left : 0;
    }
    void stop() override
    {
        // Without a start there are no flags, and so no parts to stop.
        for (std::size_t i = 0; i < parts_.size(); ++i)
            if (i < over_.size() && !over_[i])
                parts_[i]->stop();
        IntervalAction::stop();
    }
    // True at once for an empty list, whose advance() then returns all the time it was given.
    bool done() const override { return std::find(over_.begin(), over_.end(), false) == over_.end(); }

private:
    static float longest(const ActionList& parts)
    {
        float result = 0;
        for (const auto& part : parts)
            result = std::max(result, part->duration());
        return result;
    }
    ActionList parts_;
    std::vector<bool> over_;
};

class Repeat final : public IntervalAction {
public:
    Repeat(Action* inner, unsigned times)
        : IntervalAction(inner->duration() * static_cast<float>(times))
        , inner_(inner)
        , times_(times)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Repeat>(inner_->clone(), times_)); }
    RefPtr<Action> reversed() const override
    {
        const auto inner = inner_->reversed();
        return inner ? RefPtr<Action>(make<Repeat>(inner, times_)) : nullptr;
    }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        round_ = 0;
        inner_->start(target);
    }
    void step(float progress) override { follow(progress); }
    float advance(float dt) override
    {
        elapsed_ += dt;
        while (!done()) {
            // With an inner action of 0.4, three rounds and a dt of 1.0, two rounds end here and
            // the third gets 0.2. Unlike forever, rounds without length all run in the same frame,
            // since their number is limited.
            dt = inner_->advance(dt);
            if (!target_ || !inner_->done())
                return 0;
            inner_->stop();
            if (!target_)
                return 0;
            // Counted first, so the inner action isn't started again after the last round.
            if (++round_ < times_)
                inner_->start(target_);
        }
        return dt;
    }
    void stop() override
    {
        if (!done())
            inner_->stop();
        IntervalAction::stop();
    }
    bool done() const override { return round_ >= times_; }

private:
    RefPtr<Action> inner_;
    unsigned times_;
    unsigned round_ = 0;
};

float expIn(float t, float)
{
    // Half-way gives 2^-5, about 0.03. The formula would begin at about 0.001 rather than 0, hence
    // the special case. The second parameter is there to fit Curve.
    return t == 0 ? 0 : std::exp2(10 * (t - 1));
}

float elasticOut(float t, float period)
{
    // Both ends are exact, because step() treats 1 as the end and the formula only comes close to
    // it.
    if (t == 0 || t == 1)
        return t;
    const float turn = 2 * std::numbers::pi_v<float> / period;
    // Swings around 1 with shrinking width: a period of 0.3 gives about 1.35 at t = 0.15. The
    // period must not be 0, as it divides.
    return std::exp2(-10 * t) * std::sin((t - period / 4) * turn) + 1;
}

// Keeps the time itself and drives the inner action by step() alone, with the progress bent by the
// curve. An inner container turns that back into time by follow().
class Ease final : public IntervalAction {
public:
    using Curve = float (*)(float progress, float period);
    Ease(Action* inner, Curve curve, float period)
        : IntervalAction(inner->duration())
        , inner_(inner)
        , curve_(curve)
        , period_(period)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Ease>(inner_->clone(), curve_, period_)); }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        inner_->start(target);
    }
    void step(float progress) override
    {
        const float eased = curve_(progress, period_);
        // A swinging curve can hit exactly 1 on its way, which would make an inner container
        // finish all its parts too early. The largest float below 1 is passed instead.
        const bool crosses = eased == 1 && progress != 1; // only the end may look like the end
        inner_->step(crosses ? std::nextafter(1.f, 0.f) : eased);
    }
    void stop() override
    {
        // Nobody else stops the inner action, not even at its normal end.
        inner_->stop();
        IntervalAction::stop();
    }

private:
    RefPtr<Action> inner_;
    Curve curve_;
    float period_;
};

} // namespace

RefPtr<Action> moveTo(float seconds, Point position)
{
    return make<To<Position>>(seconds, position);
}
RefPtr<Action> moveBy(float seconds, Point delta)
{
    return make<By<Position>>(seconds, delta);
}
RefPtr<Action> scaleTo(float seconds, float scale)
{
    return scaleTo(seconds, scale, scale);
}
RefPtr<Action> scaleTo(float seconds, float x, float y)
{
    return make<To<Scale>>(seconds, Point{x, y});
}
RefPtr<Action> rotateTo(float seconds, float degrees)
{
    return make<To<Rotation>>(seconds, degrees);
}
RefPtr<Action> rotateBy(float seconds, float degrees)
{
    return make<By<Rotation>>(seconds, degrees);
}
RefPtr<Action> skewTo(float seconds, float x, float y)
{
    return make<To<Skew>>(seconds, Point{x, y});
}
RefPtr<Action> fadeTo(float seconds, std::uint8_t opacity)
{
    return make<To<Opacity>>(seconds, opacity);
}
RefPtr<Action> fadeIn(float seconds)
{
    // Starts from the present opacity, not from 0, so a node that is already opaque shows no
    // change.
    return fadeTo(seconds, 255);
}
RefPtr<Action> fadeOut(float seconds)
{
    return fadeTo(seconds, 0);
}
RefPtr<Action> tintTo(float seconds, Color3 color)
{
    return make<To<Tint>>(seconds, color);
}
RefPtr<Action> blink(float seconds, unsigned times)
{
    return make<Blink>(seconds, times);
}
RefPtr<Action> wait(float seconds)
{
    return make<Wait>(seconds);
}

RefPtr<Action> show()
{
    return make<ShowOrHide>(true);
}
RefPtr<Action> hide()
{
    return make<ShowOrHide>(false);
}
RefPtr<Action> place(Point position)
{
    // A duration of 0 goes to the end in the first advance(), so the node jumps.
    return moveTo(0, position);
}
RefPtr<Action> callWithNode(std::function<void(Node*)> function)
{
    return make<Call>(std::move(function));
}

RefPtr<Action> call(std::function<void()> function)
{
    // Wrapped in the lambda, an empty function would throw when called; passed on as null, Call
    // skips it.
    if (!function)
        return make<Call>(nullptr);
    return make<Call>([function = std::move(function)](Node*) { function(); });
}

RefPtr<Action> removeSelf(bool cleanup)
{
    // If detaching also stops the node's actions, the containers around this one find their target
    // gone and quit.
    return make<Call>([cleanup](Node* node) { node->detach(cleanup); });
}

RefPtr<Action> sequence(const ActionList& parts)
{
    RefPtr<Action> result;
    for (const auto& part : parts)
        if (part)
            result = result ? RefPtr<Action>(make<SequenceAction>(result, part)) : part;
    return result;
}

RefPtr<Action> together(const ActionList& parts)
{
    ActionList present;
    // Null parts are dropped here, as Together calls its parts unchecked. With none left the
    // result is still an action, one that is over at once.
    std::copy_if(parts.begin(), parts.end(), std::back_inserter(present), [](const auto& part) { return bool(part); });
    return make<Together>(std::move(present));
}

RefPtr<Action> repeat(RefPtr<Action> action, unsigned times)
{
    // Takes the action itself, not a clone, so it mustn't run anywhere else. Null is passed
    // through, here and in the functions below.
    return action ? RefPtr<Action>(make<Repeat>(action, times)) : nullptr;
}

RefPtr<Action> forever(RefPtr<Action> action)
{
    return action ? RefPtr<Action>(make<ForeverAction>(action)) : nullptr;
}

RefPtr<Action> easeExpIn(RefPtr<Action> action)
{
    return action ? RefPtr<Action>(make<Ease>(action, expIn, 0.f)) : nullptr;
}

RefPtr<Action> easeElasticOut(RefPtr<Action> action, float period)
{
    return action ? RefPtr<Action>(make<Ease>(action, elasticOut, period)) : nullptr;
}

} // namespace engine
