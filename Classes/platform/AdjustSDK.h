// Reports milestones to the attribution service under the tokens that it gave them.
#pragma once

#include "platform/BridgeHub.h"
#include "platform/JavaEvent.h"

// Passes attribution tokens to the Java side through tellJava(), and keeps no state of its own.
// The named milestone methods all end in TrackEvent(), so the token is the only thing that tells
// one milestone from another. Purchases take a separate event because they also carry a price.
class AdjustSDK {
public:
    // The result of tellJava() is dropped, so a caller can't tell whether the report got through.
    static void TrackEvent(const char* token) { tellJava(JavaEvent::Attribution, token); }
    static void TrackEvent_Purchase(float price, const char* token)
    {
        // The price travels as an int in the region's unit: 4.99 becomes 499 in most regions,
        // while 4900 stays 4900 in "ko".
        tellJava(JavaEvent::AttributedPurchase, token, priceForJava(price));
    }

    static void TrackEvent_SignUp(const char* token) { TrackEvent(token); }
    static void TrackEvent_Login(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp6(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp15(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp30(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp40(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp50(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp60(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp70(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp80(const char* token) { TrackEvent(token); }
    static void TrackEvent_LevelUp90(const char* token) { TrackEvent(token); }
    static void TrackEvent_TutorialCompleted(const char* token) { TrackEvent(token); }
    static void TrackEvent_ValuePack(const char* token) { TrackEvent(token); }
    static void TrackEvent_VIP40(const char* token) { TrackEvent(token); }
    static void TrackEvent_VIP80(const char* token) { TrackEvent(token); }
    static void TrackEvent_VIP120(const char* token) { TrackEvent(token); }
    static void TrackEvent_VIP400(const char* token) { TrackEvent(token); }
    static void TrackEvent_VIP4000(const char* token) { TrackEvent(token); }
    static void TrackEvent_PurchaseCheck(const char* token) { TrackEvent(token); }
    static void TrackEvent_DailyPurchase(const char* token) { TrackEvent(token); }
};
