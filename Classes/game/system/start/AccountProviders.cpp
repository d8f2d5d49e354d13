/*
 * Ties each sign-in service to its bridge, its stored settings and its way of signing out, all in
 * one table. Callers look a row up by account type and use its function pointers without knowing
 * which bridge stands behind them. A type without a row gives null, which the icon name turns into
 * the guest picture. Names and emails are read from the settings at each call and not kept here.
 */
#include "game/system/start/AccountProviders.h"

#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "net/StoredText.h"

namespace {

template <auto signOut, auto afterwards, class Bridge>
void leave(Bridge& bridge)
{
    // Captured by value, because the reply may come after this function has returned.
    GameContext* hub = GameContext::getCtx();
    (bridge.*signOut)(
        hub, [hub](bool success, int code, const char* message) { (hub->*afterwards)(success, code, message); });
}

// The lambdas capture nothing, which is what lets them convert to the plain function pointers of
// the struct. The values of a row must keep the order of its fields.
const AccountProvider kAccounts[] = {
    {ACCOUNT_FACEBOOK, "Facebook", "strFaceBookAccountName", "strFaceBookEmail",
        []() -> SocialBridge& { return FaceBookBridge::sharedFB(); },
        [](const auto& target, auto callback) { FaceBookBridge::sharedFB().fblogin(target, std::move(callback)); },
        [] { leave<&FaceBookBridge::fblogout, &GameContext::FBLogout>(FaceBookBridge::sharedFB()); }},
    {ACCOUNT_TWITTER, "Twitter", "strTwitterAccountName", "strTwitterEmail",
        []() -> SocialBridge& { return TwitterBridge::sharedTwitter(); },
        [](const auto& target, auto callback) {
            TwitterBridge::sharedTwitter().twitterlogin(target, std::move(callback));
        },
        [] { leave<&TwitterBridge::twitterlogout, &GameContext::TwitterLogout>(TwitterBridge::sharedTwitter()); }},
    {ACCOUNT_GOOGLE, "Google", "strGoogleAccountName", "strGoogleEmail",
        []() -> SocialBridge& { return GoogleBridge::sharedGoogle(); },
        [](const auto& target, auto callback) {
            GoogleBridge::sharedGoogle().googlelogin(target, std::move(callback));
        },
        [] { leave<&GoogleBridge::googlelogout, &GameContext::GoogleLogout>(GoogleBridge::sharedGoogle()); }},
    {ACCOUNT_NAVER, "Naver", "strNaverAccountName", nullptr,
        []() -> SocialBridge& { return NaverBridge::sharedNaver(); },
        [](const auto& target, auto callback) { NaverBridge::sharedNaver().naverlogin(target, std::move(callback)); },
        [] { leave<&NaverBridge::naverlogout, &GameContext::NaverLogout>(NaverBridge::sharedNaver()); }},
};

}

std::string AccountProvider::storedName() const
{
    const std::string name = engine::settings().getText(nameKey);
    return hasData(name) ? name : "";
}

// A name that the font can't show is stored as a blank.
std::string AccountProvider::label() const
{
    const std::string name = storedName();
    if (!name.empty() && name != " ")
        return name;
    // Reached when the name is missing or blank. A service without an email key, such as Naver,
    // then gives a single blank.
    return emailKey ? engine::settings().getText(emailKey, " ") : " ";
}

const AccountProvider* findProvider(int accountType)
{
    const auto found = std::find_if(std::begin(kAccounts), std::end(kAccounts),
        [accountType](const AccountProvider& account) { return account.type == accountType; });
    // Points into the constant table, so the caller may keep it but must not free it.
    return found == std::end(kAccounts) ? nullptr : found;
}

std::string accountIcon(int accountType)
{
    const AccountProvider* account = findProvider(accountType);
    std::string word = account ? account->word : "guest";
    // Picture names are in lower case while the words in the table begin with a capital:
    // "Facebook" gives "txticon_facebook_login_46x49".
    word[0] = static_cast<char>(std::tolower(word[0]));
    return "Kelda/ko/image/mask/txticon_" + word + "_login_46x49";
}
