#include "net/Session.h"

#include "GameContext.h"
#include "GameUserData.h"
#include "engine/action/Action.h"
#include "engine/action/Actions.h"
#include "net/LSelectClient.h"
#include "net/RequestBuilder.h"
#include "net/Screens.h"

namespace {

enum : std::uint16_t { Heartbeat = 1, Login = 2, DataLoad = 8, DataLoadReply = 9 };

constexpr int kWatchdogTag = 746568;
constexpr float kLoadingMarkSeconds = 1;
constexpr float kPatienceSeconds = 12;
constexpr int kRetries = 3;

enum WaitMessage { OfferRetry = 0, ForceLogout = 1, CloseMessage = 2 };

// Requests behind which the player waits, and the reply that ends the wait: a list's is the one that ends the list.
constexpr struct {
    std::uint16_t request, reply;
} kAwaited[] = {{37, 40}, {41, 42}, {49, 50}, {53, 54}, {55, 56}, {57, 58}, {59, 60}, {61, 64}, {65, 66}, {67, 68},
    {69, 70}, {71, 72}, {73, 74}, {75, 76}, {77, 78}, {81, 82}, {83, 84}, {85, 86}, {87, 88}, {91, 92}, {93, 94},
    {105, 106}, {113, 114}, {115, 116}, {117, 118}, {123, 124}, {153, 154}, {157, 158}, {161, 162}, {169, 170},
    {183, 184}, {185, 186}, {187, 188}, {191, 192}, {193, 194}, {195, 196}, {198, 199}, {214, 215}, {276, 277},
    {294, 295}, {297, 298}, {300, 301}, {303, 304}, {305, 306}, {308, 309}, {311, 312}, {314, 315}, {317, 318},
    {320, 321}, {324, 327}, {332, 335}, {366, 369}, {379, 380}, {381, 382}, {386, 387}, {411, 412}, {413, 414},
    {415, 416}, {417, 418}, {420, 421}, {422, 423}, {424, 446}, {428, 429}, {433, 434}, {435, 438}, {455, 456},
    {459, 460}, {461, 462}, {546, 547}, {548, 549}, {550, 551}, {552, 553}, {554, 555}, {559, 562}, {563, 566},
    {567, 568}, {569, 570}, {571, 572}, {573, 576}, {577, 578}, {579, 580}, {581, 582}, {583, 584}, {585, 586},
    {596, 597}};

std::uint16_t awaitedReply(std::uint16_t request, int retryCount)
{
    if (request == DataLoad)
        return retryCount > 0 ? DataLoadReply : 0;
    const auto row = std::find_if(
        std::begin(kAwaited), std::end(kAwaited), [request](const auto& entry) { return entry.request == request; });
    return row == std::end(kAwaited) ? 0 : row->reply;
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
    if (PlayerIdentity::current().isKnown())
        return; // the session goes on
    const PlayerIdentity account = PlayerIdentity{GetAccountUniqueNumber(), GetAccountKey()}.obscured();
    Network_SendPacket({Login, PacketWriter().i64(account.unique).i64(account.gameKey).i64(dataVersion_)});
}

void GameContext::Network_Connect_Fail()
{
    const bool wasGameServer = !session().isFront;
    session() = {};
    if (client_) // the player will ask again; what nobody waits for still goes out with the next connection
        client_->DropQueued([](std::uint16_t request) { return awaitedReply(request, 0) != 0; });
    // No reply will come, and the popup's buttons must not be blocked.
    if (childByTag(kWatchdogTag))
        on_received_wait_packet();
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
    if (!session().isConnected)
        return;
    const std::uint16_t reply = session().isFront ? 0 : awaitedReply(packet.id, getCntNetWaitRetry());
    if (reply != 0) {
        if (!canSend(packet.id))
            return;
        setNetDelayedCmd(reply);
        if (getCntNetWaitRetry() == 0)
            startWatchdog(true);
    }
    client_->SendPacket(packet);
}

void GameContext::Network_Send_Heartbeat()
{
    Network_SendPacket({Heartbeat, PacketWriter().u8(100)});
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
