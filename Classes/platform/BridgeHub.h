// What the bridges to the app's Java side ask of the hub, which installs itself when it starts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class BridgeHub {
public:
    virtual ~BridgeHub() = default;

    // -1: there is no Java side yet.
    virtual int sendJavaEvent(
        int /*event*/, const char* /*text1*/, int /*number1*/, int /*number2*/, const char* /*text2*/)
    {
        return -1;
    }
    virtual std::string region() { return {}; }
    virtual std::string localized(const std::string& /*key*/) { return {}; }

    struct PlayerFacts {
        std::int64_t unique = 0;
        int level = 0;
        std::string nickname;
    };
    virtual PlayerFacts player() { return {}; }

    struct Product {
        std::string code;
        std::string price; // as shown
    };
    // The store's products, the packages, the timed products.
    virtual std::vector<Product> products() { return {}; }
};

BridgeHub& bridgeHub();
void install(BridgeHub* hub); // null: the silent one again

// A price or an amount as the Java side counts it: whole units in "ko" and "jp", hundredths elsewhere.
int priceForJava(float price);
int wholeForJava(double amount);
