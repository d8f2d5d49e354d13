/*
 * Gives every trackable its id and link, and deletes objects some time after their count reached
 * zero. queue() marks the link as dropped and puts the object on a locked list; destroyDropped()
 * later walks that list and deletes what nobody took up again. forget() cuts a target off from
 * those who would call it.
 */
#include "engine/base/Object.h"

#include "engine/event/Events.h"
#include "engine/event/NotificationCenter.h"
#include "engine/scene/Scheduler.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace engine {

namespace {

std::atomic<std::uint32_t> lastId = 0;

// Workers may drop pictures that they decoded, so the list has a lock. The counts themselves have none.
struct DropList {
    std::mutex mutex;
    std::vector<Object*> objects;
    bool draining = false;

    void push(Object* object)
    {
        std::lock_guard lock(mutex);
        objects.push_back(object);
    }

    Object* at(std::size_t index)
    {
        std::lock_guard lock(mutex);
        if (index < objects.size())
            return objects[index];
        objects.clear();
        return nullptr;
    }
};

DropList& dropList()
{
    static auto& list = *new DropList;
    return list;
}

} // namespace

Trackable::Trackable()
    : id_(++lastId)
    , link_(std::make_shared<Link>(Link{this}))
{
}

Trackable::~Trackable()
{
    forget();
}

void Trackable::forget()
{
    link_->target = nullptr;
    // Makes a second call harmless, and spares targets that never enlisted the three searches.
    if (!std::exchange(link_->enlisted, false))
        return;
    scheduler().forget(this);
    dispatcher().forget(this);
    notifications().forget(this);
}

Object::~Object() = default;

void Object::queue()
{
    link()->dropped = true;
    if (!std::exchange(queued_, true))
        dropList().push(this);
}

void Object::destroyDropped()
{
    DropList& list = dropList();
    if (std::exchange(list.draining, true))
        return;
    // at() reads the size anew each time, so objects pushed by a destructor are reached in the
    // same walk.
    for (std::size_t i = 0; Object* object = list.at(i); ++i) {
        if (object->references_ > 0) {
            // Lets the next drop to zero queue it again.
            object->queued_ = false; // taken up again
            continue;
        }
        // Done while the object is still whole; once delete runs, derived parts are already gone
        // when ~Trackable gets here.
        object->forget();
        delete object;
    }
    list.draining = false;
}

} // namespace engine
