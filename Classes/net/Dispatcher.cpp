/*
 * Routes a received packet by its id to a row's handler and to the screens, with one table for the
 * front server and one for the game server. Network_Process_Packet first ends the wait for an
 * awaited reply, then updates the loading flags and runs the row. Last it reads what the handling
 * left in the Reply, wasShown and isDisputed.
 */
#include "net/Dispatcher.h"

#include "GameContext.h"
#include "engine/base/Log.h"
#include "net/ReplyIds.h"
#include "net/Screens.h"

namespace {

// Rows by packet id.
template <class Row>
class DispatchTable {
public:
    explicit DispatchTable(const std::vector<std::span<const Row>>& parts)
    {
        for (const auto& part : parts)
            for (const Row& row : part)
                insert(row);
    }

    const Row* find(std::uint16_t id) const { return id < rows_.size() ? rows_[id] : nullptr; }

private:
    void insert(const Row& row)
    {
        // Id 300 in an empty table makes 301 slots, with null where no row stands.
        if (row.id >= rows_.size())
            rows_.resize(row.id + 1u);
        if (ENGINE_ASSERT(!rows_[row.id]))
            rows_[row.id] = &row;
    }

    // Points into the families' own tables, which must outlive this one.
    std::vector<const Row*> rows_;
};

template <class Row, class... Arguments>
void handle(const Row& row, const Reply& reply, Arguments&... arguments)
{
    if (row.apply)
        row.apply(reply, arguments...);
    // ByHandler sends nothing here, or the screens would get the packet twice.
    if (row.forward == Forward::Always || (row.forward == Forward::OnSuccess && reply.succeeded()))
        reply.toScreens();
}

}

std::vector<std::span<const ReplyRow>> gameReplies()
{
    return {signInReplies(), mapReplies(), growthReplies(), shopReplies(), accountReplies(), leagueReplies(),
        towerReplies(), forestReplies(), eventReplies(), restaurantReplies(), guildReplies(), guildRaidReplies(),
        guildWarReplies(), commonReplies()};
}

void Reply::toScreens() const
{
    wasShown = true;
    screens().updataData(packet);
}

void GameContext::Network_Process_Packet(const LQuindle::ST_Packet& packet)
{
    static const DispatchTable<FrontReplyRow> front({frontReplies()});
    static const DispatchTable<ReplyRow> game(gameReplies());

    const Reply reply(*this, packet);
    if (!IsGameServerConnected()) {
        if (const FrontReplyRow* row = front.find(packet.id))
            handle(*row, reply);
        return;
    }
    const bool wasAwaited = packet.id != 0 && packet.id == getNetDelayedCmd();
    if (wasAwaited)
        on_received_wait_packet();
    if (packet.id == reply::DataLoad) {
        constexpr float patience = 12;
        isDataStale_ = false;
        isLoading_ = wasLoaded_; // the first time the title waits for the rest
        // Marks the data stale if the load is still unfinished when this fires; DataLoaded clears
        // isLoading_ before that.
        once("halfLoaded", patience, [this](float) { isDataStale_ = isDataStale_ || isLoading_; });
    } else if (packet.id == reply::DataLoaded) {
        wasLoaded_ = true;
        isLoading_ = false;
    }
    const ReplyRow* row = game.find(packet.id);
    if (row && player_)
        handle(*row, reply, *player_);
    // A refusal that a row with Forward::Always has already shown needs no discard.
    if (wasAwaited && !reply.succeeded() && !reply.wasShown)
        screens().discardData(packet.id); // the screen that sent the request still waits for an end
    if (reply.isDisputed)
        isDataStale_ = true;
}
