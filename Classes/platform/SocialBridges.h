// Sign-in with the player's accounts elsewhere. Each bridge has one request open at a time; a new one takes its
// place. What the account told stays readable until the next sign-in.
#pragma once

#include "engine/base/Object.h"

#include <functional>
#include <string>

// Base of the account bridges: it holds the one open request and what the account told. A derived
// bridge calls open with the callback that fits the expected answer, and signedIn or
// returnResultCode later takes the request out and runs it. Nothing here locks, so requests and
// answers must not run on two threads at once.
class SocialBridge {
public:
    // The target stays alive until the answer.
    using Target = engine::RefPtr<engine::Object>;
    using SignInCallback = std::function<void(bool success, const char* token)>;
    using QueryCallback = std::function<void(bool success, const char* text)>;
    using ResultCallback = std::function<void(bool success, int code, const char* message)>;

    // Answers requests that carry a result callback; others are left untouched.
    void returnResultCode(int code, const char* message);

    const std::string& getAccessToken() const { return token_; }
    const std::string& getUserID() const { return userId_; }
    const std::string& getUserName() const { return userName_; }

protected:
    // At most one of the three callbacks is set, and which one decides what kind of answer closes
    // the request.
    struct Request {
        Target target;
        SignInCallback signIn;
        QueryCallback query;
        ResultCallback result;
    };

    // An empty callback leaves no request open and does not hold the target.
    void open(const Target& target, SignInCallback callback);
    void open(const Target& target, ResultCallback callback);
    // Called by the derived setupAccessToken methods after they have stored the account's data.
    void signedIn(bool success, const char* token);

    // Some services need to know who the user is, not only that there is one.
    bool isUserKnown() const { return userId_.size() > 1 && userName_.size() > 1; }

    // May be empty after a failed sign-in, as null texts are stored as empty ones.
    std::string token_;
    std::string userId_;
    std::string userName_;
    // All members empty means that nothing is awaited.
    Request request_;
};

class FaceBookBridge : public SocialBridge {
public:
    static FaceBookBridge& sharedFB();

    void fblogin(const Target& target, SignInCallback callback);
    void fblogout(const Target& target, ResultCallback callback);
    // The only request here that is answered through returnJSON.
    void fbGraphGet(const Target& target, QueryCallback callback, const char* path, const char* params);
    void fbShare_Boast(const Target& target, const char* text, ResultCallback callback);
    void fbApp_Invite(const Target& target, ResultCallback callback);

    // Answers fblogin.
    void setupAccessToken(const char* token, const char* userId, const char* userName);
    void returnJSON(const char* text);
    void setAppLink(const std::string& link) { appLink_ = link; }
    const std::string& getAppLink() const { return appLink_; }

private:
    std::string appLink_;
};

class GoogleBridge : public SocialBridge {
public:
    static GoogleBridge& sharedGoogle();

    void googlelogin(const Target& target, SignInCallback callback);
    void googlelogout(const Target& target, ResultCallback callback);

    void setupAccessToken(const char* token, const char* userId, const char* userName);
};

// Adds the cafe calls to sign-in; all but the screenshot take the place of the open request.
class NaverBridge : public SocialBridge {
public:
    static NaverBridge& sharedNaver();

    void naverlogin(const Target& target, SignInCallback callback);
    void naverlogout(const Target& target, ResultCallback callback);
    void naverSyncGameUserId(const Target& target, ResultCallback callback);
    void naverCafeStart(const Target& target, ResultCallback callback);
    void naverCafeStop(const Target& target, ResultCallback callback);
    void naverCafeHome(const Target& target, ResultCallback callback);
    void naverCafeScreenShot();

    // The profile is XML text and may be null; the sign-in then fails.
    void setupAccessToken(const char* token, const char* profileXml);

    // The value tells whether the cafe is off.
    void setNaverCafeEnable(int value) { cafeEnabled_ = value == 0; }
    bool getNaverCafeEnable() const { return cafeEnabled_; }

private:
    // Off until setNaverCafeEnable is called with 0.
    bool cafeEnabled_ = false;
};

// Keeps its token and secret in the credential store too, so a later twitterlogin can send them
// along.
class TwitterBridge : public SocialBridge {
public:
    static TwitterBridge& sharedTwitter();

    void twitterlogin(const Target& target, SignInCallback callback);
    void twitterlogout(const Target& target, ResultCallback callback);

    // Answers twitterlogin; setupUserInfo only stores data.
    void setupAccessToken(const char* token, const char* secret);
    void setupUserInfo(const char* userId, const char* userName, const char* email);
    const std::string& getAccessTokenSecret() const { return secret_; }
    const std::string& getUserEmail() const { return email_; }

private:
    // Belongs to token_: both are set, loaded and cleared together.
    std::string secret_;
    std::string email_;
};
