/*
 * Carries numbered events between the game and Java. On the way out, tellJava() goes to the
 * installed hub, while sendJavaEvent() hands events on to the registered Java function if their
 * number is in the table. On the way in, receiveJavaEvent() picks the bridge by event number and
 * turns missing texts into that bridge's form of failure or end.
 */
#include "platform/JavaEvent.h"

#include "engine/app/Application.h"
#include "platform/BridgeHub.h"
#include "platform/InAppPurchaseBridge.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"

namespace {

// Null until setJavaSide() is called; until then outgoing events are dropped.
JavaSide javaSide = nullptr;

// Both ends of a range are included: 12 is passed on, 13 to 15 are not, and 16 is again. A new
// event that Java should get must fall within a range.
constexpr struct {
    int first, last;
} kHandledByJava[] = {{0, 5}, {8, 12}, {16, 38}, {47, 49}, {51, 52}, {55, 56}};

bool isHandledByJava(int event)
{
    return std::any_of(std::begin(kHandledByJava), std::end(kHandledByJava),
        [event](const auto& range) { return event >= range.first && event <= range.last; });
}

const char* orEmpty(const char* text)
{
    return text ? text : "";
}

// The Java side also uses the sign-in events to pass on the account's address.
template <class Bridge>
void signedIn(Bridge& bridge, const char* token, const char* userId, const char* userName, int value)
{
    // A value of 1 marks the address, which comes in the token's place, and leaves the sign-in
    // itself untouched.
    if (value == 1) {
        if (token)
            PushNotificationBridge::sharedPNS().setContactInformation(token);
    } else if (token && userId) {
        // The name may be null; only the token and the user id are required.
        bridge.setupAccessToken(token, userId, userName);
    } else {
        // Three nulls tell the bridge that there is no account.
        bridge.setupAccessToken(nullptr, nullptr, nullptr);
    }
}

void purchaseFinished(const char* text1, const char* text2, const char* text3, int code)
{
    // A purchase counts as complete only with all three texts; otherwise the code decides what the
    // callback is told.
    if (text1 && text2 && text3)
        InAppPurchaseBridge::sharedIAP().completeBuyCrystal(text1, text2, text3);
    else
        InAppPurchaseBridge::sharedIAP().failBuyCrystal(code);
}

void pushRegistered(const char* token, const char* referrer, int memory)
{
    PushNotificationBridge& push = PushNotificationBridge::sharedPNS();
    push.setToken(orEmpty(token));
    push.setReferrer(orEmpty(referrer));
    // Zero or less leaves the earlier memory figure as it was.
    if (memory > 0)
        push.setFirstMemAvail(memory);
}

}

int tellJava(JavaEvent event, const char* text1, int number1, int number2, const char* text2)
{
    return bridgeHub().sendJavaEvent(static_cast<int>(event), text1, number1, number2, text2);
}

void setJavaSide(JavaSide side)
{
    javaSide = side;
}

int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2)
{
    if (javaSide && isHandledByJava(event))
        javaSide(orEmpty(text1), orEmpty(text2), event, number1, number2);
    // The result is 0 even when the event was dropped, so it is no proof of delivery; the silent
    // hub's -1 is what marks a missing Java side.
    return 0;
}

void receiveJavaEvent(int event, const char* text1, const char* text2, const char* text3, int value)
{
    const engine::Application* app = engine::Application::instance();
    // Without an application and its view the event is discarded, not kept for later, and a store
    // request it would have answered stays open.
    if (!app || !app->hasView())
        return;

    InAppPurchaseBridge& store = InAppPurchaseBridge::sharedIAP();
    switch (static_cast<JavaEvent>(event)) {
    case JavaEvent::BuyCrystal:
        return purchaseFinished(text1, text2, text3, value);
    case JavaEvent::CheckPurchases:
        // One missing text turns the whole answer into nulls, which the store bridge reports as a
        // failed check.
        return text1 && text2 && text3 ? store.checkedErrorBuyCrystal(text1, text2, text3)
                                       : store.checkedErrorBuyCrystal(nullptr, nullptr, nullptr);
    case JavaEvent::AskPrices:
        // Two texts are one product's price. If either is missing, three nulls go on and end the
        // price request.
        return text1 && text2 ? store.completeDisplayPrice(text1, text2, nullptr)
                              : store.completeDisplayPrice(nullptr, nullptr, nullptr);
    case JavaEvent::ConsumePurchase:
        return store.consumeBuyCrystal();
    case JavaEvent::FacebookSignIn:
        return signedIn(FaceBookBridge::sharedFB(), text1, text2, text3, value);
    case JavaEvent::FacebookSignOut:
    case JavaEvent::FacebookShare:
    case JavaEvent::FacebookInvite:
        return FaceBookBridge::sharedFB().returnResultCode(value, " ");
    case JavaEvent::FacebookAppLink:
        return FaceBookBridge::sharedFB().setAppLink(orEmpty(text1));
    case JavaEvent::PushToken:
        return pushRegistered(text1, text3, value);
    case JavaEvent::GoogleSignIn:
        return signedIn(GoogleBridge::sharedGoogle(), text1, text2, text3, value);
    case JavaEvent::GoogleSignOut:
        return GoogleBridge::sharedGoogle().returnResultCode(value, " ");
    case JavaEvent::AdvertisingId:
        return PushNotificationBridge::sharedPNS().setAdvertisingID(orEmpty(text1));
    case JavaEvent::Permissions:
        return PushNotificationBridge::sharedPNS().setGooglePermissions(true);
    // Numbers without a case here are ignored.
    default:
        return;
    }
}
