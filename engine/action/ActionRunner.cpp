/*
 * Keeps one set of actions for each node that runs some and steps them once per update.
 * Node::run() only appends; starting and stepping happen in update(). Since actions may run or
 * stop others at any moment, a stopped one leaves an empty slot behind, and slots and sets are
 * removed at the end of an update, when no loop is walking over them. The node points to its set,
 * so that pointer must be cleared before the set goes.
 */
#include "engine/action/Action.h"
#include "engine/app/Services.h"
#include "engine/scene/Scheduler.h"

#include <algorithm>

namespace engine {

struct ActionSet {
    struct Running {
        RefPtr<Action> action; // null: stopped, to be cleared away
        // The counter is at 1 or more during an update, so 0 doesn't match the first one.
        unsigned born = 0; // the update in which it was added, 0 outside of one
        bool started = false;
    };

    Node* node = nullptr; // null: destroyed
    std::vector<Running> running;
};

struct ActionRunner::State {
    // Held by pointer, so that the sets stay where they are while the list grows; nodes keep their
    // addresses.
    std::vector<std::unique_ptr<ActionSet>> sets;
    unsigned update = 0; // counts
    bool updating = false;
    bool untidy = false;

    // Out of the list first: stop() may run anything.
    void stop(ActionSet::Running& running)
    {
        untidy = true;
        // The local reference keeps the action alive until its stop() has returned. One that
        // hasn't started isn't told.
        const RefPtr<Action> action = std::exchange(running.action, nullptr);
        if (action && running.started)
            action->stop();
    }

    template <class Condition>
    void stopWhere(ActionSet* set, Condition condition)
    {
        const std::size_t count = set ? set->running.size() : 0; // stop() may start others
        for (std::size_t i = 0; i < count; ++i)
            if (set->running[i].action && condition(*set->running[i].action))
                stop(set->running[i]);
    }

    void stepAll(ActionSet& set, float dt)
    {
        const std::size_t count = set.running.size();
        for (std::size_t i = 0; i < count && set.node->isRunning(); ++i) {
            ActionSet::Running& running = set.running[i];
            Action* action = running.action;
            if (!action || running.born == update)
                continue;
            // Set before start(), so that an action stopped from within its own start() still gets
            // its stop().
            if (running.started) {
                action->advance(dt);
            } else {
                running.started = true;
                action->start(set.node);
                // The slot is looked up again because the call may have grown the vector or
                // emptied the slot. An instant action fires in this advance(0) and is over in the
                // same update.
                if (set.running[i].action == action)
                    action->advance(0);
            }
            if (set.running[i].action == action && action->done())
                stop(set.running[i]);
        }
    }
};

void ActionRunner::update(float dt)
{
    State& s = *state_;
    ++s.update;
    s.updating = true;
    // Sets added during the loop wait for the next update. A node that isn't running keeps its
    // actions and goes on with them later.
    const std::size_t count = s.sets.size();
    for (std::size_t i = 0; i < count; ++i) {
        ActionSet& set = *s.sets[i];
        if (set.node && set.node->isRunning() && set.node->referenceCount() > 0)
            s.stepAll(set, dt);
    }
    s.updating = false;
    if (!std::exchange(s.untidy, false))
        return;
    std::erase_if(s.sets, [](const std::unique_ptr<ActionSet>& set) {
        std::erase_if(set->running, [](const ActionSet::Running& running) { return !running.action; });
        if (set->node && set->running.empty())
            set->node->actions_ = nullptr;
        return !set->node || set->running.empty();
    });
}

void ActionRunner::reset()
{
    // The nodes let go first, since the new state frees the sets. The actions get no stop().
    for (const auto& set : state_->sets)
        if (set->node)
            set->node->actions_ = nullptr;
    *state_ = State{};
}

ActionRunner::ActionRunner()
    : state_(new State)
{
}

ActionRunner& actionRunner()
{
    // Never deleted, so nodes destroyed as late as the program's exit can still reach it.
    static auto& it = *new ActionRunner;
    return it;
}

void resetActions()
{
    actionRunner().reset();
}

// --- The node's side

Action* Node::run(Action* action)
{
    if (!action)
        return nullptr;
    auto& runner = *actionRunner().state_;
    if (!actions_) {
        runner.sets.push_back(std::make_unique<ActionSet>());
        actions_ = runner.sets.back().get();
        actions_->node = this;
    }
    // Marking the update makes a new action wait for the next one wherever it was added. Without
    // it, an action run on a node whose set comes later in the list would start in this frame, and
    // one on an earlier node in the next.
    actions_->running.push_back({action, runner.updating ? runner.update : 0});
    return action;
}

void Node::stopTagged(int tag)
{
    // A tag of -1 matches all actions that were given none.
    actionRunner().state_->stopWhere(actions_, [&](const Action& other) { return other.tag() == tag; });
}

void Node::stopAll()
{
    actionRunner().state_->stopWhere(actions_, [](const Action&) { return true; });
}

Action* Node::actionTagged(int tag) const
{
    if (actions_)
        for (const ActionSet::Running& running : actions_->running)
            if (running.action && running.action->tag() == tag)
                return running.action;
    return nullptr;
}

std::size_t Node::runningActions() const
{
    return !actions_ ? 0
                     : static_cast<std::size_t>(std::count_if(actions_->running.begin(), actions_->running.end(),
                         [](const ActionSet::Running& running) { return bool(running.action); }));
}

void Node::cleanup()
{
    stopAll();
    scheduler().cancelAll(this);
    for (const RefPtr<Node>& child : children())
        child->cleanup();
}

// Without a word to the actions: their node is going.
void Node::forgetActions()
{
    if (!actions_)
        return;
    // A set without a node is skipped by update() and thrown away when it tidies up.
    actions_->node = nullptr;
    actions_->running.clear();
    actionRunner().state_->untidy = true;
}

} // namespace engine
