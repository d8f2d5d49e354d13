#pragma once

#include "lib/LMutex.h"
#include "player/PlayerRecords.h"
#include <vector>

// The timed events of the server (sales, double drops, opened maps). The hub owns the one instance;
// the player's rules ask it through Player::getEventMgr.
class CEventMgr {
public:
    void AddEvent(int type, std::time_t start, std::time_t end, int value, int param, int param2);
    void AddEvent(const ST_EventStatus& event);
    bool ModifyEvent(const ST_EventStatus& event, std::time_t now);
    bool DeleteEvent(std::int64_t id);
    void EventClear();

    int GetEventSize() const { return static_cast<int>(events_.size()); }
    void GetEventStatusList(std::vector<ST_EventStatus>& out) const;

    // These three go by the phone's own clock, not by the server's.
    bool IsEventStatus(int type) const;
    int GetEventSatusParam(int type) const;
    int GetEventSatusParam2(int type) const;
    bool IsExistEventStatus(int type, std::time_t time) const;

private:
    // Doesn't lock: the mutex isn't recursive.
    const ST_EventStatus* findActive(int type, std::time_t time) const;

    mutable LQuindle::LMutex mutex_;
    std::vector<ST_EventStatus> events_; // in order of arrival
};
