#include "app/DesktopDevice.h"

#include "GameApplication.h"
#include "manager/LayoutManager.h"
#include "platform/JavaEvent.h"
#include "platform/PushNotificationBridge.h"
#include "ui/NodeTools.h"

#include <string>

namespace {

// The answer comes in a later frame, as that of a device would.
void answer(JavaEvent event, const char* text1 = nullptr, const char* text2 = nullptr, const char* text3 = nullptr)
{
    const auto keep = [](const char* text) { return std::string(text ? text : ""); };
    engine::Application::instance()->post(
        [event, hasTexts = text1 != nullptr, a = keep(text1), b = keep(text2), c = keep(text3)] {
            const int number = static_cast<int>(event);
            if (hasTexts)
                receiveJavaEvent(number, a.c_str(), b.c_str(), c.c_str(), 0);
            else
                receiveJavaEvent(number, nullptr, nullptr, nullptr, 0);
        });
}

void hear(const char* text1, const char*, int event, int, int)
{
    switch (const auto asked = static_cast<JavaEvent>(event)) {
    case JavaEvent::BuyCrystal:
        return answer(asked, text1, "desktop receipt", "desktop signature");
    case JavaEvent::Quit:
        return engine::Application::instance()->quit();
    case JavaEvent::AdvertisingId:
        return answer(asked, "desktop");
    case JavaEvent::PushToken: // none
    case JavaEvent::Permissions:
    case JavaEvent::CheckPurchases:
    case JavaEvent::ConsumePurchase:
    case JavaEvent::AskPrices:
        return answer(asked);
    case JavaEvent::FacebookSignIn:
    case JavaEvent::GoogleSignIn:
    case JavaEvent::NaverSignIn:
    case JavaEvent::TwitterSignIn:
        engine::Application::instance()->post([] { layouts().showToast(ui::words("ui.title.noservice")); });
        return answer(asked);
    case JavaEvent::FacebookSignOut:
    case JavaEvent::GoogleSignOut:
    case JavaEvent::FacebookShare:
    case JavaEvent::FacebookInvite:
        return answer(asked);
    default:
        return;
    }
}

}

void connectDesktopDevice()
{
    setJavaSide(hear);
    GameApplication::bindXXOSFuncPtr(sendJavaEvent);
    PushNotificationBridge::sharedPNS().setFirstMemAvail(4096); // fine pictures are no burden here
}
