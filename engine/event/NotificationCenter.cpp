/*
 * Keeps a list of observers under each name and, when a notice is posted, calls those that can
 * still be called, in list order. Lists and running posts share the observer records, so an
 * observer that a callback unobserves or replaces is skipped even by a post already under way.
 */
#include "engine/event/NotificationCenter.h"

#include "engine/app/Services.h"

#include <unordered_map>
#include <vector>

namespace engine {

namespace {

struct Observer {
    std::shared_ptr<Trackable::Link> link;
    NotificationCenter::Callback callback;
    // Set as the record leaves its list, because a running post holds its own pointer to it.
    bool removed = false;
};

} // namespace

struct NotificationCenter::State {
    std::unordered_map<std::string, std::vector<std::shared_ptr<Observer>>> byName;

    template <class List>
    static void removeFrom(List& observers, const Trackable::Link* link)
    {
        std::erase_if(observers, [&](const auto& observer) {
            const bool matches = observer->link.get() == link;
            observer->removed |= matches;
            return matches;
        });
    }
};

void NotificationCenter::observe(Trackable* target, const std::string& name, Callback callback)
{
    target->link()->enlisted = true;
    auto observer = std::make_shared<Observer>(Observer{target->link(), std::move(callback)});
    auto& observers = state_->byName[name];
    // The newcomer takes over the old one's place in the order. A running post skips the old
    // record and does not know the new one, which first hears the next post.
    for (auto& old : observers) {
        if (old->link == observer->link) {
            old->removed = true;
            old = std::move(observer);
            return;
        }
    }
    observers.push_back(std::move(observer));
}

void NotificationCenter::unobserve(Trackable* target, const std::string& name)
{
    const auto found = state_->byName.find(name);
    if (found != state_->byName.end())
        State::removeFrom(found->second, target->link().get());
}

void NotificationCenter::unobserveAll(Trackable* target)
{
    for (auto& [name, observers] : state_->byName)
        State::removeFrom(observers, target->link().get());
}

void NotificationCenter::forget(Trackable* target)
{
    unobserveAll(target);
}

int NotificationCenter::post(const std::string& name, Object* object)
{
    const auto found = state_->byName.find(name);
    if (found == state_->byName.end())
        return 0;
    const RefPtr<Object> kept = object;
    // Callbacks may observe or unobserve under this same name, which would invalidate iterators
    // into the live list.
    const auto snapshot = found->second;
    int called = 0;
    for (const auto& observer : snapshot) {
        if (observer->removed || !observer->link->isCallable())
            continue;
        ++called;
        observer->callback(object);
    }
    return called;
}

void NotificationCenter::reset()
{
    state_->byName.clear();
}

NotificationCenter::NotificationCenter()
    : state_(new State)
{
}

NotificationCenter& notifications()
{
    // Never destroyed, so it can still be used while other statics are torn down at exit.
    static auto& it = *new NotificationCenter;
    return it;
}

void resetNotifications()
{
    notifications().reset();
}

} // namespace engine
