/*
 * Builds the front server's requests and sends them through the one GameContext. The sign-in type
 * in the settings decides whether a login carries a guest account or a social one, whose data
 * comes from the platform bridges. The account number and key live here at file scope; the sign-in
 * reply stores them, and later requests read them. The sign-out callbacks share one path that
 * picks the next account and returns to the boot scene.
 */
#include "net/FrontRequests.h"

#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "lib/Edition.h"
#include "manager/SoundManager.h"
#include "net/AccountRecords.h"
#include "net/Screens.h"
#include "net/StoredText.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"

namespace {

enum RequestId : std::uint16_t {
    VersionCheck = 4,
    PatchVersionList = 7,
    AgreementSet = 13,
    AccountMigration = 15,
    PushDeviceRegister = 17,
    GameServerList = 19,
    GameServerCanEnter = 28,
    AccountLogin = 37,
    BannerList = 47,
    PlayerTrackingData = 73,
};

enum SignInKind : std::uint8_t { WithoutAccount = 0, AsGuest = 1, WithSocialAccount = 3 };

// Both stay zero until a sign-in succeeds, and a sign-out does not reset them.
std::int64_t accountUniqueNumber = 0;
std::int64_t accountKey = 0;

void send(RequestId id, const PacketWriter& payload)
{
    GameContext::getCtx()->Network_SendPacket({id, payload});
}

// What this build and its tables are; zeros until tables are known.
PacketWriter& writeVersions(PacketWriter& out)
{
    // A data version of 0 or below gives two zeros; 120 gives the build version and 120.
    const std::int64_t data = GameContext::getCtx()->GetDataVersion();
    return out.i64(data > 0 ? kBuildVersion : 0).i64(std::max<std::int64_t>(data, 0));
}

std::string guestPassword()
{
    return engine::credentials().get(GameContext::getCtx()->getRegionString() + ".strAccountEncodedPW", kNoData);
}

// False for a type that is no social account.
bool fillSocialAccount(int type, ST_Account_SNS_Req_Login_Data& out)
{
    // Facebook and Naver users are identified by number, the others by text. An id that is not
    // numeric becomes 0 here.
    const auto numbered = [&](const SocialBridge& bridge) {
        const std::int64_t user = std::strtoll(bridge.getUserID().c_str(), nullptr, 10);
        out.Set(static_cast<E_ACCOUNT_TYPE>(type), user, "", bridge.getAccessToken().c_str());
    };
    const auto named = [&](const SocialBridge& bridge, const std::string& secret = {}) {
        out.Set(static_cast<E_ACCOUNT_TYPE>(type), 0, bridge.getUserID().c_str(), bridge.getAccessToken().c_str(),
            secret.c_str());
    };
    switch (type) {
    case ACCOUNT_FACEBOOK:
        numbered(FaceBookBridge::sharedFB());
        return true;
    case ACCOUNT_TWITTER:
        named(TwitterBridge::sharedTwitter(), TwitterBridge::sharedTwitter().getAccessTokenSecret());
        return true;
    case ACCOUNT_GOOGLE:
        named(GoogleBridge::sharedGoogle());
        return true;
    case ACCOUNT_NAVER:
        numbered(NaverBridge::sharedNaver());
        return true;
    // Leaves out untouched, so callers can try a type here and treat false as the answer that it
    // is not social.
    default:
        return false;
    }
}

void fillGuestAccount(const char* id, const char* password, ST_Account_Guest_Req_Login_Data& out)
{
    constexpr std::size_t shortestId = 4;
    // The id and password fall back to the stored ones separately, each when its own argument is
    // null.
    const std::string usedId = id ? id : FrontRequests::storedGuestId();
    const std::string usedPassword = password ? password : guestPassword();
    // With no password or an id under four characters, the request asks for a new guest account. A
    // stored id of "abc" is therefore not used. The credentials issued in return are kept by the
    // sign-in reply's handler.
    if (usedPassword == kNoData || usedId.size() < shortestId)
        out.Set(ACCOUNT_NEW_GUEST, nullptr, nullptr);
    else
        out.Set(ACCOUNT_GUEST, usedId.c_str(), usedPassword.c_str());
}

// Where the linked accounts keep their names, and who comes next when one signs out.
struct SocialAccount {
    E_ACCOUNT_TYPE type;
    const char* nameKey;
    // In order of preference; the first one with a stored name is taken.
    std::array<E_ACCOUNT_TYPE, 3> successors;
};

constexpr SocialAccount kSocialAccounts[] = {
    {ACCOUNT_FACEBOOK, "strFaceBookAccountName", {ACCOUNT_GOOGLE, ACCOUNT_NAVER, ACCOUNT_TWITTER}},
    {ACCOUNT_GOOGLE, "strGoogleAccountName", {ACCOUNT_FACEBOOK, ACCOUNT_NAVER, ACCOUNT_TWITTER}},
    {ACCOUNT_NAVER, "strNaverAccountName", {ACCOUNT_GOOGLE, ACCOUNT_FACEBOOK, ACCOUNT_TWITTER}},
    {ACCOUNT_TWITTER, "strTwitterAccountName", {ACCOUNT_GOOGLE, ACCOUNT_FACEBOOK, ACCOUNT_NAVER}},
};

const SocialAccount& socialAccount(E_ACCOUNT_TYPE type)
{
    // The type must have a row in the table, since the result is dereferenced unchecked. The
    // sign-out callbacks and the successor lists use only types that do.
    return *std::find_if(std::begin(kSocialAccounts), std::end(kSocialAccounts),
        [type](const SocialAccount& account) { return account.type == type; });
}

E_ACCOUNT_TYPE accountAfter(const SocialAccount& signedOut)
{
    // When Google signs out with no Facebook name stored but a Naver one, Naver is next. The guest
    // account comes after the social ones, and only if its id is stored.
    for (const E_ACCOUNT_TYPE type : signedOut.successors)
        if (hasData(engine::settings().getText(socialAccount(type).nameKey, kNoData)))
            return type;
    return !FrontRequests::storedGuestId().empty() ? ACCOUNT_GUEST : ACCOUNT_SIGNED_OUT;
}

void signedOut(E_ACCOUNT_TYPE type, bool success)
{
    constexpr int bootScene = 2;
    constexpr int titleScene = 3;
    // A failed sign-out changes neither the settings nor the scene.
    if (!success)
        return;
    const SocialAccount& account = socialAccount(type);
    // Without its name this account is no longer chosen when another one signs out later.
    engine::settings().setText(account.nameKey, kNoData);
    engine::settings().setInt("strAccountType", accountAfter(account));
    sounds().stopBGM();
    const int scene = screens().topSceneTag();
    // From any scene but boot and title, the game goes back to the main scene before the boot
    // scene is opened.
    if (scene != 0 && scene != bootScene && scene != titleScene)
        screens().GoMainScene();
    screens().openScene(bootScene, false, true);
}

}

// --- Versions, banners, servers

void FrontRequests::FrontPlayer_PACKET_REQ_VERSIONCHECK()
{
    PacketWriter out;
    send(VersionCheck, writeVersions(out.u8(1)).u8(1));
}

void FrontRequests::FrontPlayer_PACKET_REQ_PATCHVERSIONLIST()
{
    FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(41);
    PacketWriter out;
    send(PatchVersionList, writeVersions(out.u8(1)));
}

void FrontRequests::FrontPlayer_PACKET_REQ_BANNER_LIST()
{
    FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(44);
    send(BannerList, PacketWriter().u8(1));
}

void FrontRequests::FrontPlayer_PACKET_REQ_GAMESERVER_LIST()
{
    send(GameServerList, PacketWriter().u16(1));
}

void FrontRequests::FrontPlayer_PACKET_REQ_GAMESERVER_CANENTER(std::uint16_t server)
{
    // Server 0 sends nothing, so the caller gets no reply to wait for.
    if (server != 0)
        send(GameServerCanEnter, PacketWriter().u8(7).u16(server).zeros(3));
}

// --- Accounts

void FrontRequests::SetAccountInfo(std::int64_t unique, std::int64_t key)
{
    accountUniqueNumber = unique;
    accountKey = key;
}

std::int64_t FrontRequests::GetAccountUniqueNumber()
{
    return accountUniqueNumber;
}

std::int64_t FrontRequests::GetAccountKey()
{
    return accountKey;
}

std::string FrontRequests::storedGuestId()
{
    const std::string id = engine::credentials().get(GameContext::getCtx()->getRegionString() + ".strAccountID");
    // Turns a missing id into an empty string, so callers need only test for empty.
    return hasData(id) ? id : "";
}

void FrontRequests::FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(const char* id, const char* password)
{
    FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(58);

    ST_LFrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN request{};
    PushNotificationBridge& device = PushNotificationBridge::sharedPNS();
    // Those of an earlier attempt must not be taken for what was good for this one.
    engine::credentials().set(
        {{"strTempAccountID", id ? id : kNoData}, {"strTempAccountEncodedPW", password ? password : kNoData}});
    // A type that is neither guest nor social skips both branches, and signInKind keeps its
    // initial value.
    const int type = engine::settings().getInt("strAccountType");
    if (type == ACCOUNT_GUEST) {
        fillGuestAccount(id, password, request.account.guest);
        request.signInKind = AsGuest;
    } else if (fillSocialAccount(type, request.account.sns)) {
        // Has to happen before the contact is read below, or the mail address of the Twitter user
        // would miss this request.
        if (type == ACCOUNT_TWITTER)
            device.setContactInformation(TwitterBridge::sharedTwitter().getUserEmail());
        request.signInKind = WithSocialAccount;
    }

    const char* contact = device.getContactInformation().c_str();
    // The request has two contact fields, and only the one for the region is filled.
    if (GameContext::getCtx()->getRegionString() == "ko")
        copyText(request.contactKo, contact);
    else
        copyText(request.contactOther, contact);
    copyText(request.advertisingId, device.getAdvertisingID().c_str());
    copyText(request.appLink, FaceBookBridge::sharedFB().getAppLink().c_str());
    copyText(request.referrer, device.getReferrer().c_str());
    send(AccountLogin, PacketWriter().put(request));
}

void FrontRequests::FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_MIGRATION(std::uint8_t from, std::uint8_t to)
{
    constexpr std::size_t shortestText = 3;
    U_Account_Req_Login_Data older{};
    U_Account_Req_Login_Data newer{};
    // The target must be a social account; a guest can be moved from, but not to. When either side
    // cannot be filled, nothing is sent and the caller is not told.
    if (!fillSocialAccount(to, newer.sns))
        return;
    if (from == ACCOUNT_GUEST) {
        const std::string id = storedGuestId();
        const std::string password = guestPassword();
        // Both texts need at least three characters: an id of ten with a password of two stops
        // here.
        if (password == kNoData || std::min(id.size(), password.size()) < shortestText)
            return;
        older.guest.Set(ACCOUNT_GUEST, id.c_str(), password.c_str());
    } else if (!fillSocialAccount(from, older.sns)) {
        return;
    }
    // The kind describes the older account only, as the newer one is social by the check above.
    send(AccountMigration,
        PacketWriter().u8(1).u8(from == ACCOUNT_GUEST ? AsGuest : WithSocialAccount).put(older).put(newer));
}

void FrontRequests::FrontPlayer_PACKET_REQ_AUTH_AGREEMENT_SET(std::uint8_t agreement)
{
    // Needs SetAccountInfo first, otherwise the agreement goes out for account 0.
    send(AgreementSet, PacketWriter().u8(agreement).i64(accountUniqueNumber).i64(accountKey));
}

// This and the three callbacks below ignore the code and the message; only success counts.
void FrontRequests::FBLogout(bool success, int, const char*)
{
    signedOut(ACCOUNT_FACEBOOK, success);
}

void FrontRequests::GoogleLogout(bool success, int, const char*)
{
    signedOut(ACCOUNT_GOOGLE, success);
}

void FrontRequests::NaverLogout(bool success, int, const char*)
{
    signedOut(ACCOUNT_NAVER, success);
}

void FrontRequests::TwitterLogout(bool success, int, const char*)
{
    signedOut(ACCOUNT_TWITTER, success);
}

// --- The device

void FrontRequests::FrontPlayer_PACKET_REQ_PUSHDEVICE_REGISTER()
{
    constexpr std::size_t tokenWidth = 255;
    // The 19 are the fields before the token: 8 + 1 + 1 + 1 + 8 bytes. The zeros sent without an
    // account thus fill the same length as a full registration, 274 bytes.
    constexpr std::size_t payload = 19 + tokenWidth;
    const std::string& token = PushNotificationBridge::sharedPNS().getToken();
    // A token of up to five characters counts as none.
    if (token.size() <= 5)
        return;
    if (accountUniqueNumber <= 0)
        return send(PushDeviceRegister, PacketWriter().zeros(payload));
    // The default is the largest signed 64-bit number, so with nothing stored each option bit
    // below the sign is on.
    const std::string options = engine::settings().getText("pushOnOffOption", "9223372036854775807");
    send(PushDeviceRegister,
        PacketWriter()
            .i64(accountUniqueNumber)
            .u8(1)
            .u8(1)
            .u8(GameContext::getCtx()->getLanguageType())
            .i64(std::strtoll(options.c_str(), nullptr, 10))
            .text(token, tokenWidth));
}

// Steps go out once for each installation, in rising order.
void FrontRequests::FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(std::uint8_t step)
{
    constexpr const char* lastSent = "frontTrankingLastSendID";
    const std::string& advertisingId = PushNotificationBridge::sharedPNS().getAdvertisingID();
    // After step 58, step 41 is not sent any more. Without an advertising id the step is not
    // recorded either, so it can still go out later.
    if (engine::settings().getInt(lastSent) >= step || advertisingId.empty())
        return;
    // Recorded before sending, so a step whose packet gets lost is not repeated.
    engine::settings().setInt(lastSent, step);
    send(PlayerTrackingData, PacketWriter().u8(step).text(advertisingId, 256));
}
