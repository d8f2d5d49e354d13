#include "app/DesktopDevice.h"

#include "GameApplication.h"
#include "manager/LayoutManager.h"
#include "platform/JavaEvent.h"
#include "platform/PushNotificationBridge.h"
#include "ui/NodeTools.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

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

// What was bought stays with the store until it is consumed.
struct Purchase {
    std::string productId, player, receipt;
};
std::vector<Purchase> openPurchases;

void answerWith(JavaEvent event, const std::vector<Purchase>::iterator& found)
{
    if (found == openPurchases.end())
        return answer(event);
    answer(event, found->productId.c_str(), found->receipt.c_str(), "desktop signature");
}

void sell(const std::string& productId, const std::string& player)
{
    if (std::ranges::find(openPurchases, productId, &Purchase::productId) == openPurchases.end()) {
        const auto time = std::chrono::system_clock::now().time_since_epoch().count();
        openPurchases.push_back({productId, player, "desktop receipt " + std::to_string(time)});
    }
    answerWith(JavaEvent::BuyCrystal, std::ranges::find(openPurchases, productId, &Purchase::productId));
}

void consume(const std::string& productId)
{
    std::erase_if(
        openPurchases, [&](const Purchase& each) { return each.productId == productId || productId == "current"; });
    answer(JavaEvent::ConsumePurchase);
}

void hear(const char* text1, const char* text2, int event, int, int)
{
    switch (const auto asked = static_cast<JavaEvent>(event)) {
    case JavaEvent::BuyCrystal:
        return sell(text1, text2);
    case JavaEvent::CheckPurchases:
        return answerWith(asked, std::ranges::find(openPurchases, std::string(text1), &Purchase::player));
    case JavaEvent::ConsumePurchase:
        return consume(text1);
    case JavaEvent::Quit:
        return engine::Application::instance()->quit();
    case JavaEvent::AdvertisingId:
        return answer(asked, "desktop");
    case JavaEvent::PushToken: // none
    case JavaEvent::Permissions:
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
    openPurchases.clear();
    setJavaSide(hear);
    GameApplication::bindXXOSFuncPtr(sendJavaEvent);
    PushNotificationBridge::sharedPNS().setFirstMemAvail(4096); // fine pictures are no burden here
}
