// What changes a node over time. Actions are used once; templates are cloned.
#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Action : public Object {
public:
    float duration() const { return duration_; }
    int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    Node* target() const { return target_; }

    virtual RefPtr<Action> clone() const = 0;            // deep, of the same type
    virtual RefPtr<Action> reversed() const { return nullptr; }
    virtual void start(Node* target) { target_ = target; }
    virtual void step(float progress) = 0;               // 0..1 of the duration
    virtual void stop() { target_ = nullptr; }           // normal end, early stop or clean-up
    virtual bool done() const = 0;

    // Moves on by dt; returns the time left over after the end. The first one after start() passes no time
    // when the node runs the action itself, so that a long frame skips no beginning.
    virtual float advance(float dt) = 0;

protected:
    RefPtr<Action> tagged(RefPtr<Action> copy) const // for clone()
    {
        copy->setTag(tag_);
        return copy;
    }
    float duration_ = 0;
    Node* target_ = nullptr;

private:
    int tag_ = -1;
};

class IntervalAction : public Action {
public:
    explicit IntervalAction(float duration) { duration_ = duration > 0 ? duration : 0; }
    void start(Node* target) override;
    bool done() const override;
    float advance(float dt) override;
    float elapsed() const { return elapsed_; }

protected:
    // step() of actions made of others: an ease takes them only forwards, so that every part runs once.
    void follow(float progress);
    float elapsed_ = 0;
};

class InstantAction : public Action {
public:
    void start(Node* target) override;
    bool done() const override { return fired_; }
    float advance(float dt) override;

protected:
    bool fired_ = false;
};

// Two parts, one after the other; surplus time goes to the second in the same step.
class SequenceAction : public IntervalAction {
public:
    SequenceAction(Action* first, Action* second);
    RefPtr<Action> clone() const override;
    RefPtr<Action> reversed() const override;
    void start(Node* target) override;
    void step(float progress) override;
    void stop() override;
    bool done() const override;
    float advance(float dt) override;
    Action* first() const { return parts_[0]; }
    Action* second() const { return parts_[1]; }

protected:
    RefPtr<Action> parts_[2];
    int current_ = 0; // 2: both are over
};

class ForeverAction : public Action {
public:
    explicit ForeverAction(Action* inner);
    RefPtr<Action> clone() const override;
    RefPtr<Action> reversed() const override;
    void start(Node* target) override;
    void step(float progress) override;
    void stop() override;
    bool done() const override { return false; }
    float advance(float dt) override;
    Action* inner() const { return inner_; }

protected:
    RefPtr<Action> inner_;
};

// Steps all running actions; step 3 of a frame.
class ActionRunner {
public:
    void update(float dt);
    void reset();
    struct State;

private:
    friend class Node;
    friend ActionRunner& actionRunner();
    ActionRunner();
    State* state_;
};

ActionRunner& actionRunner();

} // namespace engine
