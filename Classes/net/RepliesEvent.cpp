/*
 * Keeps the hub's event manager and the player's collection of heroes in step with the server.
 * Both are loaded in the same way: a first packet clears the old state, the following ones add
 * entries, and an end packet goes to the screens. Between loads, single packets add, change or
 * delete events. The order matters, since a clearing packet that came late would wipe the entries
 * just added.
 */
#include "GameContext.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "net/Dispatcher.h"
#include "net/ReplyIds.h"
#include "player/CEventMgr.h"
#include "player/Player.h"

namespace {

void clearEvents(const Reply& reply, Player&)
{
    reply.hub.GetEventMgr()->EventClear();
}
void addEvents(const Reply& reply, Player&)
{
    for (const ST_EventStatus& event : reply.list<ST_EventStatus>())
        reply.hub.GetEventMgr()->AddEvent(event);
}
void addLastingEvents(const Reply& reply, Player&)
{
    // An event that starts and ends at the same moment is left out here, though addEvents() would
    // take it.
    for (const ST_EventStatus& event : reply.list<ST_EventStatus>())
        if (event.startTime != event.endTime)
            reply.hub.GetEventMgr()->AddEvent(event);
}

void eventsChanged(const Reply& reply, Player&)
{
    enum : std::uint8_t { MODIFY = 1, DELETE = 2 };
    // One packet can mix changes and deletions; an entry with another action is passed over.
    for (const ST_EventStatus& event : reply.list<ST_EventStatus>()) {
        if (event.action == MODIFY)
            reply.hub.GetEventMgr()->ModifyEvent(event, Player::getCurrentTimeT());
        else if (event.action == DELETE)
            reply.hub.GetEventMgr()->DeleteEvent(event.id);
    }
}

void eventAdded(const Reply& reply, Player&)
{
    // A packet too short for a whole event adds nothing.
    if (reply.holds(0, sizeof(ST_EventStatus)))
        reply.hub.GetEventMgr()->AddEvent(reply.at<ST_EventStatus>(0));
}
void eventDeleted(const Reply& reply, Player&)
{
    reply.hub.GetEventMgr()->DeleteEvent(reply.i64(0));
}

void clearCollection(const Reply&, Player& player)
{
    player.InitHistoricalArchiveMgr();
    player.HistoricalArchive_SetInitLevel();
}

// The server tells the last level that was completed; the player works on the next, if there is one.
void addCollection(const Reply& reply, Player& player)
{
    const CHistoricalArchiveInfoMgr* tables = player.GetHistoricalArchiveInfoMgr();
    for (ST_HistoricalArchiveStatus status : reply.list<ST_HistoricalArchiveStatus>()) {
        const auto next = static_cast<std::uint8_t>(status.level + 1);
        const bool hasNext = tables && tables->GetHistoricalArchiveInfo(status.type, next);
        // If level 3 was completed and the tables know level 4, the entry is stored with 4 and as
        // not complete. If they don't, it keeps 3 and counts as complete, which is also the
        // outcome when there are no tables.
        if (hasNext)
            status.level = next;
        player.historicalArchive().SetHistoricalArchiveComplete(status.type, status.level, !hasNext);
        player.historicalArchive().AddHistoricalArchiveStatus(status);
    }
}

// The running events and those of a new day share the clearing handler, but not the one that adds.
constexpr ReplyRow kReplies[] = {
    {reply::EventsBegin, clearEvents, Forward::Never}, // those that run
    {reply::EventsPart, addEvents, Forward::Never},
    {reply::EventsEnd, nullptr, Forward::Always},
    {388, clearEvents, Forward::Never}, // those of a new day
    {389, addLastingEvents, Forward::Never},
    {392, eventsChanged, Forward::Never},
    {394, eventAdded, Forward::Never},
    {395, eventDeleted, Forward::Never},

    {383, clearCollection, Forward::Never}, // heroes collected
    {384, addCollection, Forward::Never},
    {reply::CollectionEnd, nullptr, Forward::Always},
};

}

std::span<const ReplyRow> eventReplies()
{
    return kReplies;
}
