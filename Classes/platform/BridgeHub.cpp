/*
 * Holds the one current hub, a silent one by default so that it is never null, and turns prices
 * into ints.
 */
#include "platform/BridgeHub.h"

#include <cmath>
#include <limits>

namespace {

BridgeHub silent;
BridgeHub* installed = &silent;

}

BridgeHub& bridgeHub()
{
    return *installed;
}

void install(BridgeHub* hub)
{
    installed = hub ? hub : &silent;
}

int wholeForJava(double amount)
{
    constexpr double most = std::numeric_limits<int>::max();
    return std::isnan(amount) ? 0 : static_cast<int>(std::clamp(amount, -most, most));
}

int priceForJava(float price)
{
    const std::string region = bridgeHub().region();
    const bool wholeUnits = region == "ko" || region == "jp";
    // Rounding precedes the truncating cast: 4.99f times 100 is just below 499 and would become
    // 498.
    return wholeForJava(wholeUnits ? price : std::round(price * 100.0));
}
