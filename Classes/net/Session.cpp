#include "net/Session.h"

#include "GameContext.h"
#include "GameUserData.h"
#include "engine/action/Action.h"
#include "engine/action/Actions.h"
#include "net/Awaited.h"
#include "net/LSelectClient.h"
#include "net/RequestBuilder.h"
#include "net/Screens.h"

#include <cstring>

namespace {

constexpr int kWatchdogTag = 746568;
constexpr float kLoadingMarkSeconds = 1;
constexpr float kPatienceSeconds = 12;
constexpr int kRetries = 3;

enum WaitMessage { OfferRetry = 0, ForceLogout = 1, CloseMessage = 2 };

std::uint16_t awaitedReply(std::uint16_t request, int retryCount)
{
    const AwaitedRequest* row = findAwaited(request);
    return row && (request != request::DataLoad || retryCount > 0) ? row->reply : 0;
}

bool areSame(const LQuindle::ST_Packet& one, const LQuindle::ST_Packet& other)
{
    return one.id == other.id && one.length == other.length
        && std::memcmp(one.payload, other.payload, one.payloadReader().size()) == 0;
}

}

Session& session()
{
    static Session record;
    return record;
}

// --- Connecting

void GameContext::Network_ConnectTry(const char* host, std::uint16_t port)
{
    const bool isFront = !host && port == 0;
    if (!isFront && (!host || !*host || port == 0))
        return;
    if (isFront) {
        on_received_wait_packet();
        if (!findFrontServer())
            return;
    }

    if (!client_)
        client_ = std::make_unique<LQuindle::LSelectClient<GameContext>>(this);
    if (session().isConnected)
        client_->CloseConnection();
    heldQuestions_.clear();
    isDataStale_ = wasLoaded_ = isLoading_ = false;
    session() = {false, isFront, isFront ? getFrontServerIP() : host, isFront ? getFrontServerPort() : port};
    client_->SetConnectInfo(session().host, session().port, true, true);
    if (client_->TryConnect())
        return;
    // An earlier attempt that still runs would be taken for this one.
    client_->CloseConnection();
    Network_Connect_Fail();
}

bool GameContext::findFrontServer()
{
    if (!getFrontServerIP().empty())
        return true;
    const auto address = GameUserData().frontServer(getRegionString());
    if (!address)
        return false;
    setOriginFrontServerIP(address->host);
    setFrontServerIP(address->host);
    setOriginFrontServerPort(address->port);
    setFrontServerPort(address->port);
    return true;
}

void GameContext::Network_Connect_Retry()
{
    if (client_ && !client_->HasSocket() && !client_->TryConnect())
        Network_Connect_Fail();
}

void GameContext::Network_Connect_Complete()
{
    session().isConnected = true;
    if (session().isFront)
        return FrontPlayer_PACKET_REQ_VERSIONCHECK();
    if (PlayerIdentity::current().isKnown()) { // the session goes on
        isLoading_ = false;
        isDataStale_ = isDataStale_ || wasLoaded_; // nobody knows what the last connection still owed
        return;
    }
    const PlayerIdentity account = PlayerIdentity{GetAccountUniqueNumber(), GetAccountKey()}.obscured();
    Network_SendPacket({request::Login, PacketWriter().i64(account.unique).i64(account.gameKey).i64(dataVersion_)});
}

void GameContext::Network_Connect_Fail()
{
    const bool wasGameServer = !session().isFront;
    const std::uint16_t reply = getNetDelayedCmd();
    session() = {};
    isLoading_ = false;
    isDataStale_ = true; // what nobody waits for can be lost too
    if (client_) // what nobody waits for still goes out with the next connection
        client_->DropQueued([](std::uint16_t request) { return findAwaited(request) && !isBattleReport(request); });
    if (reply != 0) { // it won't come, and the popup's buttons must not be blocked
        postpone(unanswered_);
        on_received_wait_packet();
        screens().discardData(reply);
    }
    if (!getIsInLuaBattle()) // after it, the player is asked all the same
        screens().showNetworkErrorPopup(wasGameServer);
    guidance().onNetworkConnectFail();
}

void GameContext::Network_GiveUp()
{
    if (client_)
        client_->CloseConnection();
    Network_Connect_Fail();
}

bool GameContext::IsGameServerConnected() const
{
    return session().isConnected && !session().isFront;
}

// --- Sending and waiting

bool GameContext::canSend(std::uint16_t id) const
{
    return awaitedReply(id, getCntNetWaitRetry()) == 0 || !childByTag(kWatchdogTag);
}

void GameContext::Network_SendPacket(const LQuindle::ST_Packet& packet)
{
    if (!session().isConnected && client_ && isBattleReport(packet.id)) // goes out before anything else
        return static_cast<void>(client_->SendPacket(packet));
    if (!session().isConnected)
        return postpone(packet);
    const std::uint16_t reply = session().isFront ? 0 : awaitedReply(packet.id, getCntNetWaitRetry());
    if (reply != 0) {
        if (!canSend(packet.id) && areSame(packet, unanswered_)) // pressed twice
            return;
        if (!canSend(packet.id))
            return isBattleReport(packet.id) ? static_cast<void>(client_->SendPacket(packet)) : postpone(packet);
        if (getNetDelayedCmd() != 0 && packet.id != unanswered_.id)
            postpone(unanswered_); // a screen tries again with something else
        unanswered_ = packet;
        setNetDelayedCmd(reply);
        if (getCntNetWaitRetry() == 0)
            startWatchdog(true);
    }
    client_->SendPacket(packet);
}

// A question is asked later. An order isn't: its moment has passed, or it has been carried out already.
void GameContext::postpone(const LQuindle::ST_Packet& packet)
{
    const AwaitedRequest* row = findAwaited(packet.id);
    if (!row)
        return;
    if (row->ifLost == IfLost::LoadAnew || packet.id == request::DataLoad)
        isDataStale_ = true;
    else if (std::ranges::none_of(heldQuestions_, [&](const auto& held) { return areSame(held, packet); }))
        heldQuestions_.push_back(packet);
}

// Each frame, except in a battle. One thing is awaited at a time. The player's data comes first, and nothing is bought
// before it is known.
void GameContext::catchUp()
{
    const bool isSignedIn = PlayerIdentity::current().isKnown();
    if (!session().isConnected && !client_->HasSocket() && isSignedIn)
        screens().keepNetworkErrorPopup();
    if (!IsGameServerConnected() || getNetDelayedCmd() != 0 || childByTag(kWatchdogTag))
        return;
    if (isLoading_ && !client_->HasSocket()) { // a load begins by clearing what the player has: half is worse than none
        isLoading_ = false;
        isDataStale_ = true;
    }
    if (isDataStale_ && isSignedIn) {
        setCntNetWaitRetry(1); // only a load that makes up for something is awaited
        ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
        return startWatchdog(true);
    }
    if (heldQuestions_.empty())
        return;
    const LQuindle::ST_Packet next = heldQuestions_.front();
    heldQuestions_.pop_front();
    Network_SendPacket(next);
}

bool GameContext::isQuestionOpen() const
{
    const AwaitedRequest* row = findAwaited(unanswered_.id);
    return row && row->reply == getNetDelayedCmd() && row->ifLost == IfLost::AskAgain;
}

void GameContext::askAgain()
{
    if (isQuestionOpen())
        Network_SendPacket(LQuindle::ST_Packet(unanswered_));
    else
        ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

void GameContext::Network_Send_Heartbeat()
{
    Network_SendPacket({request::Heartbeat, PacketWriter().u8(100)});
}

// The first one for a request blocks the buttons and, when the reply takes long, shows that the game waits.
void GameContext::startWatchdog(bool isFirst)
{
    const auto watchdog = engine::Node::create();
    add(watchdog, 0, kWatchdogTag);
    engine::ActionList steps;
    if (isFirst)
        steps = {engine::callWithNode([this](engine::Node* node) { cb_block_buttons(node); }),
            engine::wait(kLoadingMarkSeconds),
            engine::callWithNode([this](engine::Node* node) { cb_display_loading(node); })};
    steps.insert(steps.end(),
        {engine::wait(kPatienceSeconds), engine::callWithNode([this](engine::Node* node) { cb_net_msg(node); }),
            engine::removeSelf()});
    watchdog->run(engine::sequence(steps));
}

void GameContext::cb_block_buttons(engine::Node*)
{
    screens().netwait_blockButtons(true);
}

void GameContext::cb_display_loading(engine::Node*)
{
    screens().netwait_displayLoading(true);
}

void GameContext::cb_net_msg(engine::Node*)
{
    screens().netwait_blockButtons(false);
    screens().netwait_displayLoading(false);
    const bool isLast = getCntNetWaitRetry() >= kRetries;
    setCntNetWaitRetry(isLast ? 0 : getCntNetWaitRetry() + 1);
    screens().netwait_show_msg(isLast ? ForceLogout : OfferRetry);
}

void GameContext::on_received_wait_packet()
{
    screens().netwait_blockButtons(false);
    screens().netwait_displayLoading(false);
    screens().netwait_show_msg(CloseMessage);
    removeByTag(kWatchdogTag);
    setCntNetWaitRetry(0);
    setNetDelayedCmd(0);
}

void GameContext::show_send_retry()
{
    screens().netwait_blockButtons(true);
    screens().netwait_displayLoading(true);
    startWatchdog(false);
}
