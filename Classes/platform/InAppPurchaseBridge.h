// Purchases and prices of the platform's store. One request of each kind is open at a time; a new one takes its place.
#pragma once

#include "engine/base/Object.h"

#include <functional>
#include <map>

class InAppPurchaseBridge {
public:
    // The target stays alive until the answer.
    using Target = engine::RefPtr<engine::Object>;
    using Callback = std::function<void(bool success, const char*, const char*, const char*)>;

    static InAppPurchaseBridge& sharedIAP();

    void buyCrystal(const char* productCode, const char* playerText, const Target& target, Callback callback);
    bool isBuying() const { return open_.count(Kind::Purchase) != 0; }
    void checkErrorbuyCrystal(const char* text, const Target& target, Callback callback);
    void consumebuyCrystal(const char* text, const Target& target, Callback callback);

    // The callback gets the code and the shown price of each product, and three nulls after the last.
    void setDisplayPrice(int kind, const Target& target, Callback callback);

    void completeBuyCrystal(const char* a, const char* b, const char* c);
    void failBuyCrystal(int code);
    void checkedErrorBuyCrystal(const char* a, const char* b, const char* c);
    void consumeBuyCrystal();
    void completeDisplayPrice(const char* a, const char* b, const char* c);

private:
    enum class Kind { Purchase, Check, Consume, Prices };
    struct Request {
        Target target;
        Callback callback;
    };

    void answer(Kind kind, bool success, const char* a, const char* b, const char* c, bool last = true);

    std::map<Kind, Request> open_;
};
