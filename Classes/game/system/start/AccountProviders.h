// The services that players sign in with, and what the device remembers about each.
#pragma once

#include "net/AccountRecords.h"
#include "platform/SocialBridges.h"

#include <string>

struct AccountProvider {
    using SignIn = void (*)(const SocialBridge::Target& target, SocialBridge::SignInCallback callback);

    E_ACCOUNT_TYPE type;
    const char* word; // in the names of popups and texts
    const char* nameKey; // settings
    const char* emailKey; // null: none is stored
    SocialBridge& (*bridge)();
    SignIn signIn;
    void (*signOut)(); // then the game starts again

    std::string storedName() const; // empty: never signed in here
    std::string label() const; // what the player knows the account by
};

inline constexpr E_ACCOUNT_TYPE kProviders[] = {ACCOUNT_FACEBOOK, ACCOUNT_TWITTER, ACCOUNT_GOOGLE, ACCOUNT_NAVER};

const AccountProvider* findProvider(int accountType); // null for guests and for nobody
std::string accountIcon(int accountType); // base name of a masked picture
