/*
 * Pairs each store request with the answer that comes back later. A request is filed in open_
 * under its kind and then sent to Java; the complete, fail and checked methods bring the answer to
 * answer(), which runs the stored callback. Price requests get many answers, and the others one.
 */
#include "platform/InAppPurchaseBridge.h"

#include "lib/TextFormat.h"
#include "platform/BridgeHub.h"
#include "platform/JavaEvent.h"

#include <json/json.h>

InAppPurchaseBridge& InAppPurchaseBridge::sharedIAP()
{
    // Allocated and never deleted, so the bridge can still be reached while other statics are
    // destroyed at exit.
    static auto* bridge = new InAppPurchaseBridge;
    return *bridge;
}

void InAppPurchaseBridge::buyCrystal(
    const char* productCode, const char* playerText, const Target& target, Callback callback)
{
    // Filed before Java is told, so that even an immediate answer finds its request.
    open_[Kind::Purchase] = {target, std::move(callback)};
    tellJava(JavaEvent::BuyCrystal, productCode, 0, 0, playerText);
}

void InAppPurchaseBridge::checkErrorbuyCrystal(const char* text, const Target& target, Callback callback)
{
    open_[Kind::Check] = {target, std::move(callback)};
    tellJava(JavaEvent::CheckPurchases, text);
}

void InAppPurchaseBridge::consumebuyCrystal(const char* text, const Target& target, Callback callback)
{
    open_[Kind::Consume] = {target, std::move(callback)};
    tellJava(JavaEvent::ConsumePurchase, text);
}

void InAppPurchaseBridge::setDisplayPrice(int, const Target& target, Callback callback)
{
    open_[Kind::Prices] = {target, std::move(callback)};
    const std::vector<BridgeHub::Product> products = bridgeHub().products();
    const std::string region = bridgeHub().region();
    // In "ko" the listed prices are formatted here and Java is not asked, so the callbacks run
    // before this method returns.
    if (region == "ko") {
        const std::string unit = bridgeHub().localized("ui.BillingText.Price.Unit." + region);
        for (const BridgeHub::Product& product : products)
            completeDisplayPrice(product.code.c_str(), text::format(unit, product.price).c_str(), nullptr);
        // Three nulls close the request, which would otherwise stay open.
        completeDisplayPrice(nullptr, nullptr, nullptr);
        return;
    }
    Json::Value codes(Json::arrayValue);
    // Builds an array such as [{"itemcode":"a"},{"itemcode":"b"}].
    for (const BridgeHub::Product& product : products)
        codes.append(Json::Value(Json::objectValue))["itemcode"] = product.code;
    tellJava(JavaEvent::AskPrices, Json::writeString(Json::StreamWriterBuilder(), codes).c_str());
}

void InAppPurchaseBridge::completeBuyCrystal(const char* a, const char* b, const char* c)
{
    answer(Kind::Purchase, a != nullptr, a, b, c);
}

void InAppPurchaseBridge::failBuyCrystal(int code)
{
    // A nonzero code hands the callback a text key as its first argument; zero hands it null.
    answer(Kind::Purchase, false, code != 0 ? "ui.BillingText.Fail.None" : nullptr, nullptr, nullptr);
}

void InAppPurchaseBridge::checkedErrorBuyCrystal(const char* a, const char* b, const char* c)
{
    answer(Kind::Check, a != nullptr, a, b, c);
}

void InAppPurchaseBridge::consumeBuyCrystal()
{
    answer(Kind::Consume, true, nullptr, nullptr, nullptr);
}

void InAppPurchaseBridge::completeDisplayPrice(const char* a, const char* b, const char* c)
{
    // A price leaves the request open for the next one; only three nulls end it.
    answer(Kind::Prices, a != nullptr, a, b, c, !a && !b && !c);
}

void InAppPurchaseBridge::answer(Kind kind, bool success, const char* a, const char* b, const char* c, bool last)
{
    // An answer that no request waits for is dropped.
    const auto found = open_.find(kind);
    if (found == open_.end())
        return;
    // The callback may start the next request.
    const Request request = found->second;
    // Erased before the callback runs, so a request started inside it is not removed and
    // isBuying() is already false. The copy keeps the target alive meanwhile.
    if (last)
        open_.erase(found);
    if (request.callback)
        request.callback(success, a, b, c);
}
