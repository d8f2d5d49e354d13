// The channel to the app's Java side. Both directions carry an event number with a few texts and numbers; a desktop
// program plays the Java side with a function of its own.
#pragma once

enum class JavaEvent {
    BuyCrystal = 0,
    CheckPurchases = 1,
    AskPrices = 2,
    ConsumePurchase = 3,
    OpenStoreForUpdate = 4,
    Quit = 5,
    FacebookSignIn = 8,
    FacebookSignOut = 9,
    FacebookQuery = 10,
    FacebookShare = 11,
    FacebookInvite = 12,
    FacebookAppLink = 13,
    AddNotification = 16,
    RemoveNotification = 17,
    PushToken = 18,
    SetUserId = 19,
    LevelUp = 20,
    FriendCount = 21,
    CrystalsBought = 22,
    Purchase = 23,
    MoneyGained = 24,
    MoneySpent = 25,
    Trace = 26,
    ShowCampaign = 27,
    HideCampaign = 28,
    Log = 29, // five levels with two texts, then five with one
    NaverSignIn = 39,
    NaverSignOut = 40,
    NaverSyncUser = 42,
    NaverCafeStart = 43,
    NaverCafeStop = 44,
    NaverCafeHome = 45,
    NaverCafeScreenShot = 46,
    GoogleSignIn = 47,
    GoogleSignOut = 48,
    OpenStoreForReview = 49,
    OfficialCommunity = 50,
    AdvertisingId = 51,
    Permissions = 52,
    TwitterSignIn = 53,
    TwitterSignOut = 54,
    AttributedPurchase = 55,
    Attribution = 56,
};

// Every bridge sends through here; it goes by way of the hub. Null texts arrive as empty ones.
int tellJava(JavaEvent event, const char* text1 = "", int number1 = 0, int number2 = 0, const char* text2 = "");

// The end that the hub is bound to: drops what the Java side does not handle and calls it for the rest.
int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2);

using JavaSide = void (*)(const char* text1, const char* text2, int event, int number1, int number2);
void setJavaSide(JavaSide side);

// What the Java side reports; texts may be null. Nothing is heard before there is a view.
void receiveJavaEvent(int event, const char* text1, const char* text2, const char* text3, int value);
