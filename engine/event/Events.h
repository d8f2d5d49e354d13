// Touches, keys and named events, and who hears them in which order.
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

class Node;

struct Touch {
    int id = 0;
    Point start;
    Point previous;
    Point location;

    Point in(const Node* node) const;
    Point delta() const { return location - previous; }
};

enum KeyCode { KeyBack = 6, KeyBackspace = 7 };

// Only who claims a touch in `began` hears the rest of it.
struct TouchListener {
    std::function<bool(const Touch&)> began = {};
    std::function<void(const Touch&)> moved = {};
    std::function<void(const Touch&)> ended = {};
    std::function<void(const Touch&)> cancelled = {};
    bool swallow = false;
    bool enabled = true;
    struct Registration;
    std::shared_ptr<Registration> registration = {}; // the dispatcher's
};

// Hands touches on to the four hooks that layers and widgets have.
template <class Widget>
TouchListener touchHooksOf(Widget* widget)
{
    return {.began = [widget](const Touch& touch) { return widget->touchBegan(touch); },
        .moved = [widget](const Touch& touch) { widget->touchMoved(touch); },
        .ended = [widget](const Touch& touch) { widget->touchEnded(touch); },
        .cancelled = [widget](const Touch& touch) { widget->touchCancelled(touch); }};
}

using TouchListenerRef = std::shared_ptr<TouchListener>;
using EventListenerRef = std::shared_ptr<struct EventListener>;

// Order: negative priorities ascending, then nodes with the topmost drawn first, then positive priorities.
class EventDispatcher {
public:
    TouchListenerRef listen(Node* node, TouchListener listener);                    // in scene order
    TouchListenerRef listen(int priority, Trackable* owner, TouchListener listener); // goes with its owner
    void remove(const TouchListenerRef& listener); // late or twice is harmless
    void removeAll(Trackable* owner);

    EventListenerRef on(const std::string& name, int priority, std::function<void(void* data)> callback,
        Trackable* owner = nullptr);
    void remove(const EventListenerRef& listener);
    void dispatch(const std::string& name, void* data = nullptr);

    // The platform and headless runs feed these.
    void touchBegan(int id, Point location);
    void touchMoved(int id, Point location);
    void touchEnded(int id, Point location);
    void touchCancelled(int id);
    void keyReleased(int code);
    void setTouchesBlocked(bool blocked); // touches that begin meanwhile are discarded

    void forget(Trackable* target);
    void reset();
    void enlistKeys(class Layer* layer); // Layer::setKeysEnabled

    struct State;

private:
    friend EventDispatcher& dispatcher();
    EventDispatcher();
    State* state_;
};

EventDispatcher& dispatcher();

// Sent after a lost drawing context was rebuilt.
inline constexpr const char* kContextRebuilt = "event_graphics_rebuilt";

} // namespace engine
