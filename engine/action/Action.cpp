/*
 * Moves the basic kinds of action through time. advance() adds the time passed, turns it into a
 * progress for step() and returns what is left after the end, which a container hands to its next
 * part or round. An outer action may instead drive a container by step(), and follow() translates
 * that back into time. Parts can run foreign code that stops the whole container, so target_ is
 * looked at again after calls into them.
 */
#include "engine/action/Action.h"

#include <algorithm>

namespace engine {

// --- Interval

void IntervalAction::start(Node* target)
{
    Action::start(target);
    elapsed_ = 0;
}

bool IntervalAction::done() const
{
    return elapsed_ >= duration_;
}

float IntervalAction::advance(float dt)
{
    // With a duration of 1, 0.9 elapsed and a dt of 0.3, this steps to 1 and returns 0.2. A
    // duration of 0 goes straight to the end, so nothing is divided by it.
    elapsed_ += dt;
    if (elapsed_ < duration_) {
        step(elapsed_ / duration_);
        return 0;
    }
    const float left = elapsed_ - duration_;
    elapsed_ = duration_;
    step(1);
    return left;
}

void IntervalAction::follow(float progress)
{
    constexpr float kNearlyOver = 0.9999f; // a curve that overshoots waits here for its end
    // With a duration of 2 and 0.5 elapsed, progress 0.5 gives a dt of 0.5, while 0.2 gives -0.1
    // and is ignored. At exactly 1 the full duration is passed, more than enough to end the parts
    // despite rounding.
    const float dt = progress == 1 ? duration_ : std::min(progress, kNearlyOver) * duration_ - elapsed_;
    if (dt >= 0 && !done())
        advance(dt);
}

// --- Instant

void InstantAction::start(Node* target)
{
    Action::start(target);
    fired_ = false;
}

float InstantAction::advance(float dt)
{
    // Takes no time, so all of dt is handed on; even advance(0) fires it.
    fired_ = true;
    step(1);
    return dt;
}

// --- Sequence

SequenceAction::SequenceAction(Action* first, Action* second)
    : IntervalAction(first->duration() + second->duration())
    , parts_{first, second}
{
}

RefPtr<Action> SequenceAction::clone() const
{
    return tagged(make<SequenceAction>(parts_[0]->clone(), parts_[1]->clone()));
}

RefPtr<Action> SequenceAction::reversed() const
{
    const auto first = parts_[1]->reversed();
    const auto second = parts_[0]->reversed();
    // Both parts must be reversible, or the whole isn't.
    return first && second ? RefPtr<Action>(make<SequenceAction>(first, second)) : nullptr;
}

void SequenceAction::start(Node* target)
{
    IntervalAction::start(target);
    // The second part is started when its turn comes, so it reads the node as the first one left
    // it.
    current_ = 0;
    parts_[0]->start(target);
}

void SequenceAction::step(float progress)
{
    follow(progress);
}

void SequenceAction::stop()
{
    if (current_ < 2)
        parts_[current_]->stop();
    IntervalAction::stop();
}

bool SequenceAction::done() const
{
    // Asks the parts, not the clock, whose rounding could be off by a little.
    return current_ == 2;
}

float SequenceAction::advance(float dt)
{
    elapsed_ += dt;
    while (current_ < 2) {
        Action* part = parts_[current_];
        dt = part->advance(dt);
        if (!target_ || !part->done()) // a part may have stopped us all
            return 0;
        // Counted before stop(), so that a stop of the whole from in there doesn't stop this part
        // twice.
        ++current_;
        part->stop();
        if (target_ && current_ < 2)
            parts_[current_]->start(target_);
        if (!target_)
            return 0;
    }
    return dt;
}

// --- Forever

ForeverAction::ForeverAction(Action* inner)
    : inner_(inner)
{
}

RefPtr<Action> ForeverAction::clone() const
{
    return tagged(make<ForeverAction>(inner_->clone()));
}

RefPtr<Action> ForeverAction::reversed() const
{
    const auto inner = inner_->reversed();
    return inner ? RefPtr<Action>(make<ForeverAction>(inner)) : nullptr;
}

void ForeverAction::start(Node* target)
{
    Action::start(target);
    inner_->start(target);
}

void ForeverAction::step(float progress)
{
    inner_->step(progress);
}

void ForeverAction::stop()
{
    inner_->stop();
    Action::stop();
}

float ForeverAction::advance(float dt)
{
    while (true) {
        const float left = inner_->advance(dt);
        if (!target_ || !inner_->done())
            return 0;
        inner_->stop();
        if (!target_)
            return 0;
        inner_->start(target_);
        // With rounds of 0.5 and a dt of 1.2, 0.7 and then 0.2 are left for the next rounds. A
        // round that used up nothing would loop here for good.
        if (left <= 0 || left >= dt) // a round without length comes once a frame
            return 0;
        dt = left;
    }
}

} // namespace engine
