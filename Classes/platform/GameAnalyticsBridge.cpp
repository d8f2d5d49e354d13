/*
 * Turns each report into one or more Java events sent through tellJava(), reading the player's
 * level from the hub at the moment of the report. Purchases and spending are composed of several
 * events, built on the two money methods. Amounts are cut to whole ints on the way.
 */
#include "platform/GameAnalyticsBridge.h"

#include "platform/BridgeHub.h"
#include "platform/JavaEvent.h"

namespace {

int playerLevel()
{
    return bridgeHub().player().level;
}

}

GameAnalyticsBridge& GameAnalyticsBridge::shareds_psharedGameAnalytics()
{
    static GameAnalyticsBridge bridge;
    return bridge;
}

void GameAnalyticsBridge::setUserId(const char* id, bool)
{
    tellJava(JavaEvent::SetUserId, id);
}

void GameAnalyticsBridge::traceLevelUp()
{
    tellJava(JavaEvent::LevelUp, "", playerLevel());
}

void GameAnalyticsBridge::traceFriendCount(int count)
{
    tellJava(JavaEvent::FriendCount, "", count);
}

// One purchase makes three events. For 500 crystals at 4.99 outside "ko" and "jp" they carry 500
// crystals, then the product with the level and 499, then a gain of 500 under "CODE_IAP".
void GameAnalyticsBridge::tracePurchase(const char* productCode, float price, int crystals)
{
    tellJava(JavaEvent::CrystalsBought, "", crystals);
    tellJava(JavaEvent::Purchase, productCode, playerLevel(), priceForJava(price));
    traceMoneyAcquisition_E_POINT_TYPE_CRYSTAL(crystals);
}

void GameAnalyticsBridge::traceMoneyAcquisition(const char* code, const char* flag, double amount, int level)
{
    tellJava(JavaEvent::MoneyGained, code, level, wholeForJava(amount), flag);
}

void GameAnalyticsBridge::traceMoneyConsumption(const char* code, const char* flag, double amount, int level)
{
    tellJava(JavaEvent::MoneySpent, code, level, wholeForJava(amount), flag);
}

void GameAnalyticsBridge::traceEvent(const char* name, const char* text, double value, int number)
{
    tellJava(JavaEvent::Trace, name, wholeForJava(value), number, text);
}

void GameAnalyticsBridge::showCampaign(const char* name)
{
    tellJava(JavaEvent::ShowCampaign, name);
}

void GameAnalyticsBridge::hideCampaign(const char* name)
{
    tellJava(JavaEvent::HideCampaign, name);
}

void GameAnalyticsBridge::traceMoneyAcquisition_E_POINT_TYPE_CRYSTAL(double crystals)
{
    traceMoneyAcquisition("CODE_IAP", "0", crystals, playerLevel());
}

// Both sides of the exchange are reported: the crystals as spent with flag "0", then what they
// bought as gained with flag "1".
void GameAnalyticsBridge::spent(const char* code, double crystals, double amount)
{
    traceMoneyConsumption("CODE_USE_CRYSTAL", "0", crystals, playerLevel());
    traceMoneyAcquisition(code, "1", amount, playerLevel());
}

void GameAnalyticsBridge::log(int kind, int code, const char* text, const char* text2)
{
    // The kind is an offset from JavaEvent::Log, so the ten log events must stay consecutive and
    // in the order of the header's kinds.
    tellJava(static_cast<JavaEvent>(static_cast<int>(JavaEvent::Log) + kind), text, code, 0, text2);
}
