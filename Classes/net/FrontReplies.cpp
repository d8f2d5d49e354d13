/*
 * Pairs the ids of front server replies with a handler and a rule for passing them on to the
 * screens. Most rows only forward; the sign-in reply has the real work. It records the account,
 * keeps the credentials, registers the push device, and then either forwards itself or asks for a
 * suggested game server. That order matters, because the later requests read the account stored
 * before them.
 */
#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "net/Dispatcher.h"
#include "net/Screens.h"
#include "net/StoredText.h"
#include "platform/GameAnalyticsBridge.h"

namespace {

constexpr std::uint16_t kSuggestServer = 26;

std::string agreementKey()
{
    // One flag for each account, as in sns_send_agreement.42 for account 42.
    return "sns_send_agreement." + std::to_string(GameContext::GetAccountUniqueNumber());
}

void agreementStored(const Reply&)
{
    // Set on the reply and not on sending, so an agreement that got no reply goes out again at the
    // next sign-in.
    engine::settings().setBool(agreementKey(), true);
}

void serverSuggested(const Reply& reply)
{
    if (reply.i16(1) >= 1)
        reply.toScreens();
}

void signInRefused(const Reply& reply)
{
    // The login screen explains these two itself.
    const int result = reply.i32(0);
    if (result != 20 && result != 21)
        screens().showNetworkErrorPopup(true);
    reply.toScreens();
}

// The credentials that were good for this sign-in are kept for the next.
void keepCredentials(const Reply& reply)
{
    const std::string region = reply.hub.getRegionString();
    engine::Credentials& kept = engine::credentials();
    // When the server issues an account, its id lies at 22 to 31 and its password from 32 on.
    // Otherwise the pair noted by the login request is taken.
    const bool isIssued = reply.u8(20) == 1;
    const std::string id = isIssued ? reply.text(22, 10) : kept.get("strTempAccountID", kNoData);
    const std::string password = isIssued ? reply.text(32, reply.size()) : kept.get("strTempAccountEncodedPW", kNoData);
    // A sign-in without an id and password, such as a social one, leaves the stored guest account
    // as it is.
    if (!hasData(id) || !hasData(password))
        return;
    std::map<std::string, std::string> values = {{region + ".strAccountID", id},
        {region + ".strAccountEncodedPW", password}, {"strTempAccountID", kNoData},
        {"strTempAccountEncodedPW", kNoData}};
    // Who gets a new account had none, or lost half of what names it: the other half may help to find it again.
    for (const std::string half : {".strAccountID", ".strAccountEncodedPW"})
        if (isIssued && hasData(kept.get(region + half)))
            values[region + half + ".earlier"] = kept.get(region + half);
    kept.set(values);
}

void nameUserToAnalytics(std::int64_t account)
{
    const std::string region = engine::settings().getText("Region");
    // Account 7 is sent as "7" for eu and ko; elsewhere the region goes in front, so equal numbers
    // of different regions stay apart.
    const std::string prefix = region == "eu" || region == "ko" ? "" : region;
    GameAnalyticsBridge::shareds_psharedGameAnalytics().setUserId((prefix + std::to_string(account)).c_str(), true);
}

void sendAgreement(GameContext& hub)
{
    // The default of -1 stands for no choice made, and then nothing is sent.
    const int agreement = engine::settings().getInt("sns_send_agreement", -1);
    if (agreement != -1 && !engine::settings().getBool(agreementKey()))
        hub.FrontPlayer_PACKET_REQ_AUTH_AGREEMENT_SET(static_cast<std::uint8_t>(agreement));
}

void signedIn(const Reply& reply)
{
    if (!reply.succeeded())
        return signInRefused(reply);
    GameContext& hub = reply.hub;
    const std::int64_t account = reply.i64(4);
    hub.FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(59);
    nameUserToAnalytics(account);
    hub.setAccountPermission(reply.u8(21));
    keepCredentials(reply);
    // Must come before the push registration, which sends only zeros without an account, and
    // before sendAgreement, which uses the number and key.
    GameContext::SetAccountInfo(account, reply.i64(12));
    hub.FrontPlayer_PACKET_REQ_PUSHDEVICE_REGISTER();
    // Without a stored game server the screens do not get this reply; serverSuggested forwards the
    // answer to the request below if it offers one.
    if (hasData(engine::settings().getText("strGameServerIP", kNoData)))
        reply.toScreens();
    else
        hub.Network_SendPacket({kSuggestServer, PacketWriter().u8(100)});
    sendAgreement(hub);
}

// ByHandler rows reach the screens only if their handler calls toScreens. A row with no handler
// and Never takes the reply and does nothing more.
constexpr FrontReplyRow kReplies[] = {
    {3, nullptr, Forward::Always},
    {5, nullptr, Forward::Always}, // version check
    {6, nullptr, Forward::Always}, // another front server
    {8, nullptr, Forward::Always}, // patches: begin, part, end
    {9, nullptr, Forward::Always},
    {10, nullptr, Forward::Always},
    {12, signedIn, Forward::ByHandler},
    {14, agreementStored, Forward::Never},
    {16, nullptr, Forward::Always}, // account moved
    {18, nullptr, Forward::Never}, // push device registered
    {20, nullptr, Forward::Always}, // characters and game servers
    {21, nullptr, Forward::Always},
    {22, nullptr, Forward::Always},
    {23, nullptr, Forward::Always},
    {24, nullptr, Forward::Always},
    {25, nullptr, Forward::Always},
    {27, serverSuggested, Forward::ByHandler},
    {29, nullptr, Forward::Always}, // may enter
    {30, nullptr, Forward::Always},
    {31, nullptr, Forward::Always},
    {32, nullptr, Forward::Always},
    {48, nullptr, Forward::Always}, // banners: begin, part, end
    {49, nullptr, Forward::Always},
    {50, nullptr, Forward::Always},
};

}

std::span<const FrontReplyRow> frontReplies()
{
    return kReplies;
}
