/*
 * Delivers touches, released keys and named events to whoever registered for them. A touch is
 * offered at its beginning to the active listeners in order; those that accept it hold a claim,
 * and its moves and its end go to claimants only. Callbacks may add, remove or disable listeners
 * at any time, so deliveries walk a copy and check each entry again just before calling it. Owners
 * are known through their links, which tell whether they may still be called, and
 * Trackable::forget() takes their listeners out.
 */
#include "engine/event/Events.h"

#include "engine/app/Services.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace engine {

// The dispatcher's own notes on a listener. They outlive its place in the list as long as someone
// holds the listener, so a delivery under way can still see that it was removed.
struct TouchListener::Registration {
    std::shared_ptr<Trackable::Link> owner; // null: stays until removed
    Node* node = nullptr; // null: at a fixed priority
    int priority = 0;
    bool removed = false;
    std::vector<int> claims; // ids of the touches that it follows

    // A node's listener rests while the node sleeps; one at a fixed priority with an owner goes on
    // hearing until the owner is dropped.
    bool isActive() const { return !removed && (!owner || (node ? owner->isAwake() : owner->isCallable())); }
};

// A named-event callback. Whoever keeps the reference can hand it back to remove(), which uses the
// name to find the list.
struct EventListener {
    std::function<void(void*)> callback;
    std::shared_ptr<Trackable::Link> owner;
    std::string name;
    int priority = 0;
    bool removed = false;
};

namespace {

// The notification node stands above the running scene, and that above whatever else was entered by hand.
int rootRank(const Node* node)
{
    // Climbs to the root, so the rank belongs to the whole tree and not to the node.
    while (node->parent())
        node = node->parent();
    return node == director().notificationNode() ? 2 : node == director().runningScene() ? 1 : 0;
}

bool isNearer(const Node& a, const Node& b)
{
    const int rankA = rootRank(&a);
    const int rankB = rootRank(&b);
    // The rank of the tree decides first; drawing order counts only between equal ranks.
    return rankA != rankB ? rankA > rankB : a.isDrawnAfter(b);
}

bool isHeardBefore(const TouchListenerRef& a, const TouchListenerRef& b)
{
    const auto& first = *a->registration;
    const auto& second = *b->registration;
    // Lower numbers hear first. Node listeners have priority 0, so -1 comes before all of them and
    // 1 after.
    if (first.priority != second.priority)
        return first.priority < second.priority;
    // At an equal priority, listeners with a node go ahead of those without; two without one are
    // equal and keep their order of registration.
    if (!first.node || !second.node)
        return first.node && !second.node;
    return isNearer(*first.node, *second.node);
}

// What input schedules begins with the next frame, as if the frame had already started.
class InputScope {
public:
    // Keeps the former setting, so that a scope opened inside another does not end the outer one
    // early.
    InputScope()
        : before_(scheduler().holdNew())
    {
    }
    ~InputScope() { scheduler().holdNew(before_); }

private:
    bool before_;
};

} // namespace

struct EventDispatcher::State {
    std::vector<TouchListenerRef> touchListeners; // in order of registration
    std::unordered_map<std::string, std::vector<EventListenerRef>> byName;
    std::vector<WeakPtr<Layer>> keyLayers;
    // Touches that have begun and not yet ended, by id. One that began while blocked is not here,
    // so its moves and its end are ignored.
    std::unordered_map<int, Touch> touches;
    bool blocked = false;

    // Node listeners that sleep are left out: their nodes need not stand in any tree.
    std::vector<TouchListenerRef> inOrder() const
    {
        std::vector<TouchListenerRef> result;
        std::copy_if(touchListeners.begin(), touchListeners.end(), std::back_inserter(result),
            [](const TouchListenerRef& listener) { return listener->registration->isActive(); });
        // Stable, so that listeners of equal standing stay in order of registration.
        std::stable_sort(result.begin(), result.end(), isHeardBefore);
        return result;
    }

    // Disabled or sleeping listeners lose their claims without a word.
    void endLostClaims()
    {
        for (const TouchListenerRef& listener : touchListeners)
            if (!listener->enabled || !listener->registration->isActive())
                listener->registration->claims.clear();
    }

    using Handler = std::function<void(const Touch&)> TouchListener::*;

    // Calls one handler, chosen by member pointer, on every listener that claims the touch; `last`
    // also ends the claim.
    void tellClaimants(const Touch& touch, Handler handler, bool last)
    {
        const InputScope scope;
        endLostClaims();
        for (const TouchListenerRef& listener : inOrder()) {
            auto& registration = *listener->registration;
            // Checked again here because a callback earlier in this loop may have removed,
            // disabled or put to sleep a later listener.
            if (!registration.isActive() || !listener->enabled
                || !std::count(registration.claims.begin(), registration.claims.end(), touch.id))
                continue;
            // Given up before the call, so that a touch begun with the same id inside the callback
            // keeps its new claim.
            if (last)
                std::erase(registration.claims, touch.id);
            // The list from inOrder() holds the listener, so it may remove itself while its own
            // function runs.
            if (const auto& call = (*listener).*handler)
                call(touch);
        }
    }
};

Point Touch::in(const Node* node) const
{
    if (!node)
        return location;
    // Far outside any usual bounds, so hit tests fail. inverse() would give the identity here and
    // leave the screen position, which might hit.
    constexpr float kNowhere = -1e9f;
    const Affine world = node->worldTransform();
    const bool isFlat = world.a * world.d == world.b * world.c; // scaled to nothing: no finger is on it
    return isFlat ? Point{kNowhere, kNowhere} : world.inverse().apply(location);
}

// --- Touches

TouchListenerRef EventDispatcher::listen(Node* node, TouchListener listener)
{
    // Registers at priority 0 with the node as owner; setting the node afterwards is what makes
    // drawing order and sleep count.
    auto ref = listen(0, node, std::move(listener));
    ref->registration->node = node;
    return ref;
}

TouchListenerRef EventDispatcher::listen(int priority, Trackable* owner, TouchListener listener)
{
    auto ref = std::make_shared<TouchListener>(std::move(listener));
    // A new one each time: a listener copied from a registered one would otherwise share its
    // claims and its removal.
    ref->registration = std::make_shared<TouchListener::Registration>();
    ref->registration->priority = priority;
    if (owner) {
        ref->registration->owner = owner->link();
        // Without this mark Trackable::forget() would skip the dispatcher and leave the listener
        // in the list.
        owner->link()->enlisted = true;
    }
    state_->touchListeners.push_back(ref);
    return ref;
}

void EventDispatcher::remove(const TouchListenerRef& listener)
{
    if (!listener || !listener->registration)
        return;
    // Marked as well as erased, since a delivery under way walks its own copy of the list.
    listener->registration->removed = true;
    std::erase(state_->touchListeners, listener);
}

void EventDispatcher::removeAll(Trackable* owner)
{
    std::erase_if(state_->touchListeners, [&](const TouchListenerRef& listener) {
        // Listeners without an owner hold a null link, which matches nobody, so they stay.
        const bool matches = listener->registration->owner == owner->link();
        listener->registration->removed |= matches;
        return matches;
    });
    for (auto& [name, listeners] : state_->byName) {
        std::erase_if(listeners, [&](const EventListenerRef& listener) {
            const bool matches = listener->owner == owner->link();
            listener->removed |= matches;
            return matches;
        });
    }
}

void EventDispatcher::forget(Trackable* target)
{
    // Key layers need no removal: their weak pointers read null from now on, and enlistKeys()
    // sweeps them out.
    removeAll(target);
}

void EventDispatcher::setTouchesBlocked(bool blocked)
{
    // Holds back only new touches; those already begun still move and end, so claimants are not
    // left waiting.
    state_->blocked = blocked;
}

void EventDispatcher::touchBegan(int id, Point location)
{
    if (state_->blocked)
        return;
    const InputScope scope;
    // All the positions start out equal, so the first move reports the starting point as its
    // previous one.
    const Touch touch = {id, location, location, location};
    state_->touches[id] = touch;
    for (const TouchListenerRef& listener : state_->touchListeners)
        std::erase(listener->registration->claims, id); // of a touch whose end was lost
    for (const TouchListenerRef& listener : state_->inOrder()) {
        auto& registration = *listener->registration;
        if (!registration.isActive() || !listener->enabled || !listener->began || !listener->began(touch))
            continue;
        // began() may have removed or disabled its own listener; such a one gets no claim.
        if (registration.isActive() && listener->enabled)
            registration.claims.push_back(id);
        // Only a listener that accepted the touch can swallow it. Those before it keep their
        // claims, so several may follow one touch.
        if (listener->swallow)
            return;
    }
}

void EventDispatcher::touchMoved(int id, Point location)
{
    const auto found = state_->touches.find(id);
    if (found == state_->touches.end())
        return;
    // Stores the new place and hands the old one to `previous`: a move from x = 10 to 14 leaves
    // previous 10 and location 14.
    found->second.previous = std::exchange(found->second.location, location);
    // Passes a copy, since a callback may end the touch and erase the entry that `found` points
    // to.
    state_->tellClaimants(Touch(found->second), &TouchListener::moved, false);
}

void EventDispatcher::touchEnded(int id, Point location)
{
    const auto found = state_->touches.find(id);
    if (found == state_->touches.end())
        return;
    Touch touch = found->second;
    // Erased before anyone is told, so an end or cancel for the same id from inside a callback
    // finds nothing.
    state_->touches.erase(found);
    touch.previous = std::exchange(touch.location, location);
    state_->tellClaimants(touch, &TouchListener::ended, true);
}

void EventDispatcher::touchCancelled(int id)
{
    const auto found = state_->touches.find(id);
    if (found == state_->touches.end())
        return;
    // A cancel brings no position; listeners get the last one known.
    const Touch touch = found->second;
    state_->touches.erase(found);
    state_->tellClaimants(touch, &TouchListener::cancelled, true);
}

// --- Keys

void EventDispatcher::enlistKeys(Layer* layer)
{
    // Takes the layer out before it is added again, so that it hears each key once, and sweeps out
    // dead entries on the way.
    std::erase_if(state_->keyLayers, [&](const WeakPtr<Layer>& known) { return !known || known.get() == layer; });
    state_->keyLayers.emplace_back(layer);
}

void EventDispatcher::keyReleased(int code)
{
    const InputScope scope;
    std::vector<WeakPtr<Layer>> layers;
    // Used twice: to choose the layers, and again before each call, because an earlier layer may
    // have stopped or dropped a later one.
    const auto hears = [](const WeakPtr<Layer>& layer) {
        return layer.callable() && layer->isRunning() && layer->keysEnabled();
    };
    std::copy_if(state_->keyLayers.begin(), state_->keyLayers.end(), std::back_inserter(layers), hears);
    // Nearest first. get() cannot be null here, as only callable layers were copied.
    std::stable_sort(layers.begin(), layers.end(),
        [](const WeakPtr<Layer>& a, const WeakPtr<Layer>& b) { return isNearer(*a.get(), *b.get()); });
    // No layer swallows a key; all that still hear it are called.
    for (const WeakPtr<Layer>& layer : layers)
        if (hears(layer))
            layer->keyReleased(code);
}

// --- Named events

EventListenerRef EventDispatcher::on(
    const std::string& name, int priority, std::function<void(void*)> callback, Trackable* owner)
{
    auto listener = std::make_shared<EventListener>();
    listener->callback = std::move(callback);
    listener->name = name;
    listener->priority = priority;
    if (owner) {
        listener->owner = owner->link();
        owner->link()->enlisted = true;
    }
    auto& listeners = state_->byName[name];
    // Finds the place behind equal priorities: with 0, 5, 5 in the list, a new 5 goes last and a
    // new 3 goes after the 0.
    const auto place = std::upper_bound(listeners.begin(), listeners.end(), priority,
        [](int p, const EventListenerRef& other) { return p < other->priority; });
    listeners.insert(place, listener);
    return listener;
}

void EventDispatcher::remove(const EventListenerRef& listener)
{
    if (!listener)
        return;
    // Tells a dispatch under way, which walks a snapshot, to skip it.
    listener->removed = true;
    const auto found = state_->byName.find(listener->name);
    if (found != state_->byName.end())
        std::erase(found->second, listener);
}

void EventDispatcher::dispatch(const std::string& name, void* data)
{
    const auto found = state_->byName.find(name);
    if (found == state_->byName.end())
        return;
    // Copied because callbacks may change the list. A listener added meanwhile hears the next
    // event, not this one.
    const auto snapshot = found->second;
    // Sleep is not asked about, so a paused node still hears named events; only a dropped or
    // destroyed owner silences them.
    for (const EventListenerRef& listener : snapshot)
        if (!listener->removed && (!listener->owner || listener->owner->isCallable()))
            listener->callback(data);
}

// --- Service

void EventDispatcher::reset()
{
    *state_ = State{};
}

EventDispatcher::EventDispatcher()
    : state_(new State)
{
}

EventDispatcher& dispatcher()
{
    // Never destroyed, so that objects dying at exit can still call forget() on it.
    static auto& it = *new EventDispatcher;
    return it;
}

void resetDispatcher()
{
    // Empties the dispatcher in place, so references to it stay valid; listeners, touches, key
    // layers and the block all go.
    dispatcher().reset();
}

} // namespace engine
