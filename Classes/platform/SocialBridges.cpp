/*
 * Runs sign-in, sign-out, sharing and cafe requests against the player's outside accounts. A
 * request method first stores its callback in request_ and then tells the Java side, so an answer
 * that comes back during the call already finds it. Answers enter through setupAccessToken,
 * returnJSON or returnResultCode, which close the request and run the callback. Sign-in answers
 * store the account's data before that, so the callback can read it from the bridge.
 */
#include "platform/SocialBridges.h"

#include "engine/storage/Settings.h"
#include "lib/TextFormat.h"
#include "platform/BridgeHub.h"
#include "platform/JavaEvent.h"

#include <cstring>
#include <pugixml.hpp>

namespace {

constexpr const char* kTwitterToken = "stTwitterAccessToken";
constexpr const char* kTwitterSecret = "stTwitterAccessTokenSecret";
constexpr int kGameType = 1;

// The numbers are written into the link by facebookLink, so they must stay as they are.
enum FacebookLink { Invite = 1, Boast = 2 };

// A std::string must not be built from a null pointer, and the Java side may report null texts.
std::string orEmpty(const char* text)
{
    return text ? text : "";
}

// Each bridge type gets its own instance on first use. It is never deleted, so it stays usable
// while other statics are destroyed at exit.
template <class Bridge>
Bridge& shared()
{
    static auto* bridge = new Bridge;
    return *bridge;
}

// Appends the host's data to the page address. For an invite from player 42 on server 3 it adds
// "ucGameType=1&ucFacebookAppLinkType=1&ssHostGameServerNumber=3&sl64HostPlayerUniqueNumber=42".
// No separator is put in front, so the page text must bring its own.
std::string facebookLink(const std::string& page, FacebookLink type)
{
    return page
        + text::format(
            "ucGameType=%d&ucFacebookAppLinkType=%d&ssHostGameServerNumber=%d&sl64HostPlayerUniqueNumber=%lld",
            kGameType, type, static_cast<std::int16_t>(engine::settings().getInt("strGameServerNumber")),
            bridgeHub().player().unique);
}

}

// Where nobody waits for the answer, nothing is kept alive for it.
void SocialBridge::open(const Target& target, SignInCallback callback)
{
    // Replacing the request drops the former one without calling its callback and lets go of its
    // target.
    request_ = callback ? Request{target, std::move(callback), {}, {}} : Request{};
}

void SocialBridge::open(const Target& target, ResultCallback callback)
{
    request_ = callback ? Request{target, {}, {}, std::move(callback)} : Request{};
}

// Code 0 means success. If the open request waits for a sign-in or a query, it has no result
// callback and stays open.
void SocialBridge::returnResultCode(int code, const char* message)
{
    if (!request_.result)
        return;
    // The callback may start the next request.
    const Request request = std::exchange(request_, {});
    // The local copy holds the target until the callback has returned, even if request_ is filled
    // anew meanwhile.
    request.result(code == 0, code, message);
}

void SocialBridge::signedIn(bool success, const char* token)
{
    if (!request_.signIn)
        return;
    // Taken out before the call, as in returnResultCode; clearing it afterwards would wipe a
    // request that the callback has just opened.
    const Request request = std::exchange(request_, {});
    request.signIn(success, token);
}

FaceBookBridge& FaceBookBridge::sharedFB()
{
    return shared<FaceBookBridge>();
}

void FaceBookBridge::fblogin(const Target& target, SignInCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::FacebookSignIn);
}

void FaceBookBridge::fblogout(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::FacebookSignOut);
}

// Exactly "me" is sent with number 14, a path that contains "me/friends" with 15. The parameters
// travel as the first text and the path as the second. The answer comes back through returnJSON.
void FaceBookBridge::fbGraphGet(const Target& target, QueryCallback callback, const char* path, const char* params)
{
    constexpr int kMe = 14;
    constexpr int kFriends = 15;
    request_ = {target, {}, std::move(callback), {}};
    const std::string query = orEmpty(path);
    if (query == "me")
        tellJava(JavaEvent::FacebookQuery, params, kMe, 0, path);
    else if (query.find("me/friends") != std::string::npos)
        tellJava(JavaEvent::FacebookQuery, params, kFriends, 0, path);
}

// Sends two events for one request: first the preview picture's address with the player's text,
// marked by number 1, then the link with number 0. The first result code that comes back closes
// the request.
void FaceBookBridge::fbShare_Boast(const Target& target, const char* text, ResultCallback callback)
{
    constexpr int kPreview = 1;
    open(target, std::move(callback));
    tellJava(
        JavaEvent::FacebookShare, bridgeHub().localized("ui.facebook.boast.preview.url").c_str(), kPreview, 0, text);
    tellJava(JavaEvent::FacebookShare, facebookLink(bridgeHub().localized("ui.facebook.boast.url"), Boast).c_str());
}

void FaceBookBridge::fbApp_Invite(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    // With game type 1 the text key is "ui.facebook.invite.url.1".
    const std::string page = bridgeHub().localized("ui.facebook.invite.url." + std::to_string(kGameType));
    tellJava(JavaEvent::FacebookInvite, facebookLink(page, Invite).c_str(), 0, 0,
        bridgeHub().localized("ui.facebook.invite.preview.url").c_str());
}

// Only a null token counts as failure; the user's id and name are stored but not required, unlike
// with Google and Naver.
void FaceBookBridge::setupAccessToken(const char* token, const char* userId, const char* userName)
{
    token_ = orEmpty(token);
    userId_ = orEmpty(userId);
    userName_ = orEmpty(userName);
    signedIn(token != nullptr, token);
}

// A null or empty text reports failure, and the callback then receives that same pointer, so it
// must check success before reading it.
void FaceBookBridge::returnJSON(const char* text)
{
    if (!request_.query)
        return;
    const Request request = std::exchange(request_, {});
    request.query(text && *text, text);
}

GoogleBridge& GoogleBridge::sharedGoogle()
{
    return shared<GoogleBridge>();
}

void GoogleBridge::googlelogin(const Target& target, SignInCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::GoogleSignIn);
}

void GoogleBridge::googlelogout(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::GoogleSignOut);
}

// Id and name are kept only if all three texts came. Otherwise both are emptied, isUserKnown is
// false and the sign-in fails even with a token.
void GoogleBridge::setupAccessToken(const char* token, const char* userId, const char* userName)
{
    const bool complete = token && userId && userName;
    token_ = orEmpty(token);
    userId_ = complete ? userId : "";
    userName_ = complete ? userName : "";
    signedIn(token && isUserKnown(), token);
}

NaverBridge& NaverBridge::sharedNaver()
{
    return shared<NaverBridge>();
}

void NaverBridge::naverlogin(const Target& target, SignInCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::NaverSignIn);
}

// The app handles no sign-out of Naver and Twitter and never answers one; the player must get out all the same.
void NaverBridge::naverlogout(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::NaverSignOut);
    // Runs the callback before this method returns.
    returnResultCode(0, " ");
}

// Sends the server name, an underscore and the nickname, such as "One_Ann". Without a player
// number and level above 0 the nickname is left out, which gives "One_".
void NaverBridge::naverSyncGameUserId(const Target& target, ResultCallback callback)
{
    constexpr std::size_t kMaxNickname = 31;
    open(target, std::move(callback));
    const BridgeHub::PlayerFacts player = bridgeHub().player();
    std::string name = engine::settings().getText("strGameServerName") + "_";
    if (player.unique > 0 && player.level > 0)
        name += text::cut(player.nickname, kMaxNickname);
    tellJava(JavaEvent::NaverSyncUser, name.c_str());
}

void NaverBridge::naverCafeStart(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::NaverCafeStart);
}

void NaverBridge::naverCafeStop(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::NaverCafeStop);
}

void NaverBridge::naverCafeHome(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    tellJava(JavaEvent::NaverCafeHome);
}

// Opens no request, so one that is still waiting is left alone.
void NaverBridge::naverCafeScreenShot()
{
    tellJava(JavaEvent::NaverCafeScreenShot);
}

// Reads the user from the "response" element inside "data": "email" becomes the name and "id" the
// id. A null or unreadable profile yields no entries.
void NaverBridge::setupAccessToken(const char* token, const char* profileXml)
{
    token_ = orEmpty(token);
    // Emptied first, so that an incomplete profile cannot pass isUserKnown with the previous
    // user's data.
    userId_.clear();
    userName_.clear();
    pugi::xml_document profile;
    profile.load_string(profileXml ? profileXml : "");
    for (const pugi::xml_node entry : profile.child("data").child("response")) {
        if (std::strcmp(entry.name(), "email") == 0)
            userName_ = entry.text().get();
        else if (std::strcmp(entry.name(), "id") == 0)
            userId_ = entry.text().get();
    }
    signedIn(token && isUserKnown(), token);
}

TwitterBridge& TwitterBridge::sharedTwitter()
{
    return shared<TwitterBridge>();
}

void TwitterBridge::twitterlogin(const Target& target, SignInCallback callback)
{
    open(target, std::move(callback));
    // Token and secret are of use only as a pair, so if either is missing both are read from the
    // credential store.
    if (token_.empty() || secret_.empty()) {
        token_ = engine::credentials().get(kTwitterToken);
        secret_ = engine::credentials().get(kTwitterSecret);
    }
    // With a full pair Java receives it along with the request; otherwise it gets empty texts.
    if (token_.empty() || secret_.empty())
        tellJava(JavaEvent::TwitterSignIn);
    else
        tellJava(JavaEvent::TwitterSignIn, token_.c_str(), 0, 0, secret_.c_str());
}

void TwitterBridge::twitterlogout(const Target& target, ResultCallback callback)
{
    open(target, std::move(callback));
    token_.clear();
    secret_.clear();
    // The stored pair has to go as well, since twitterlogin would read it back once the members
    // are empty.
    engine::credentials().remove(kTwitterToken);
    engine::credentials().remove(kTwitterSecret);
    tellJava(JavaEvent::TwitterSignOut);
    returnResultCode(0, " ");
}

void TwitterBridge::setupAccessToken(const char* token, const char* secret)
{
    token_ = orEmpty(token);
    secret_ = orEmpty(secret);
    // Empty values are not written, so a sign-in that brought nothing leaves the stored pair in
    // place for the next twitterlogin.
    if (!token_.empty())
        engine::credentials().set(kTwitterToken, token_);
    if (!secret_.empty())
        engine::credentials().set(kTwitterSecret, secret_);
    signedIn(token && secret, token);
}

// Closes no request. A sign-in callback sees these values only if they were set before
// setupAccessToken ran.
void TwitterBridge::setupUserInfo(const char* userId, const char* userName, const char* email)
{
    userId_ = orEmpty(userId);
    userName_ = orEmpty(userName);
    email_ = orEmpty(email);
}
