/*
 * Keeps a list of timed events behind one mutex and answers whether an event of a type runs at a
 * given moment, and with which parameters. Changes and event queries take the lock themselves, and
 * the queries share findActive, which expects it to be held. An event is looked up by id to change
 * or delete it, but by type and time to use it.
 */
#include "player/CEventMgr.h"

#include "lib/CLocalTimer.h"

using LQuindle::LLocker;

constexpr int kTopEventType = 45;

void CEventMgr::AddEvent(int type, std::time_t start, std::time_t end, int value, int param, int param2)
{
    ST_EventStatus event;
    if (type >= 0 && type <= kTopEventType && start > 0 && end > 0) {
        event.type = static_cast<std::uint8_t>(type);
        event.startTime = static_cast<std::int32_t>(start);
        event.endTime = static_cast<std::int32_t>(end);
        event.value = value;
        event.param = static_cast<std::uint8_t>(param);
        event.param2 = param2;
    }
    AddEvent(event);
}

void CEventMgr::AddEvent(const ST_EventStatus& event)
{
    LLocker locker(mutex_);
    events_.push_back(event);
}

static auto findById(std::vector<ST_EventStatus>& events, std::int64_t id)
{
    return std::find_if(events.begin(), events.end(), [&](const ST_EventStatus& event) { return event.id == id; });
}

// Adds an event with an unknown id or overwrites the known one, and answers true only when the
// list changed. An event that ended before now is refused, even if its id is listed; one that ends
// exactly at now is still taken.
bool CEventMgr::ModifyEvent(const ST_EventStatus& event, std::time_t now)
{
    LLocker locker(mutex_);
    if (now < 1 || event.endTime < now)
        return false;
    const auto known = findById(events_, event.id);
    if (known == events_.end()) {
        events_.push_back(event);
        return true;
    }
    const bool isChanged = *known != event;
    *known = event;
    return isChanged;
}

bool CEventMgr::DeleteEvent(std::int64_t id)
{
    LLocker locker(mutex_);
    const auto known = findById(events_, id);
    if (known == events_.end())
        return false;
    events_.erase(known);
    return true;
}

void CEventMgr::EventClear()
{
    LLocker locker(mutex_);
    events_.clear();
}

void CEventMgr::GetEventStatusList(std::vector<ST_EventStatus>& out) const
{
    LLocker locker(mutex_);
    out = events_;
}

// When several events of a type overlap, the first in the list wins. The pointer leads into the
// vector, so it must not be used after the lock is released: a push_back may move the records.
const ST_EventStatus* CEventMgr::findActive(int type, std::time_t time) const
{
    const auto found = std::find_if(events_.begin(), events_.end(),
        [&](const ST_EventStatus& event) { return event.type == type && event.isActive(time); });
    return found == events_.end() ? nullptr : &*found;
}

bool CEventMgr::IsEventStatus(int type) const
{
    return IsExistEventStatus(type, CLocalTimer::deviceTime());
}

bool CEventMgr::IsExistEventStatus(int type, std::time_t time) const
{
    LLocker locker(mutex_);
    return findActive(type, time) != nullptr;
}

int CEventMgr::GetEventSatusParam(int type) const
{
    LLocker locker(mutex_);
    const ST_EventStatus* event = findActive(type, CLocalTimer::deviceTime());
    return event ? event->param : 0;
}

int CEventMgr::GetEventSatusParam2(int type) const
{
    LLocker locker(mutex_);
    const ST_EventStatus* event = findActive(type, CLocalTimer::deviceTime());
    return event ? event->param2 : 0;
}
