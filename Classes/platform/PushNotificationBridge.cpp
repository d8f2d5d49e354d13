/*
 * Passes requests for tokens, the community page and local notifications on to the Java side
 * through tellJava, without waiting for an answer.
 */
#include "platform/PushNotificationBridge.h"

#include "platform/JavaEvent.h"

#include <json/json.h>

PushNotificationBridge& PushNotificationBridge::sharedPNS()
{
    static auto* bridge = new PushNotificationBridge;
    return *bridge;
}

void PushNotificationBridge::registerGCMToken()
{
    tellJava(JavaEvent::PushToken);
}

void PushNotificationBridge::registerAdvertisingID()
{
    tellJava(JavaEvent::AdvertisingId);
}

void PushNotificationBridge::OpenOfficialCommunity()
{
    tellJava(JavaEvent::OfficialCommunity);
}

void PushNotificationBridge::add(
    int id, int delay, int repeat, const char* ticker, const char* title, const char* message)
{
    // A null text drops the whole notification, because the JSON below is built from all three.
    if (!ticker || !title || !message)
        return;
    // valueToQuotedString escapes each text and adds its quotes, so a quote mark inside a title
    // cannot break the JSON.
    const std::string notification = "[{\"id\":" + std::to_string(id)
        + ",\"ticker\":" + Json::valueToQuotedString(ticker) + ",\"title\":" + Json::valueToQuotedString(title)
        + ",\"message\":" + Json::valueToQuotedString(message) + "}]";
    tellJava(JavaEvent::AddNotification, notification.c_str(), delay, repeat);
}

void PushNotificationBridge::remove(int id)
{
    // Ids of 0 or less send nothing.
    if (id > 0)
        tellJava(JavaEvent::RemoveNotification, "", id);
}
