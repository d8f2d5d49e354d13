/*
 * Gives the bridges to the Java side a narrow view of the game through one BridgeHub object. Its
 * methods fetch the hub or the string manager anew on each call and keep no state, so the bridges
 * see current values.
 */
#include "GameContextBridge.h"

#include "GameContext.h"
#include "manager/StringManager.h"
#include "platform/BridgeHub.h"
#include "player/Player.h"

namespace {

class HubForBridges final : public BridgeHub {
    int sendJavaEvent(int event, const char* text1, int number1, int number2, const char* text2) override
    {
        return GameContext::getCtx()->sendJavaEvent(event, text1, number1, number2, text2);
    }

    std::string region() override { return GameContext::getCtx()->getRegionString(); }

    std::string localized(const std::string& key) override
    {
        return StringManager::getStringManager()->getStringValue(key);
    }

    PlayerFacts player() override
    {
        const Player* player = GameContext::getCtx()->GetPlayer();
        // Before the player exists, the bridges get default facts instead of a null pointer.
        return player ? PlayerFacts{player->profile.uniqueNumber, player->purse.level, player->profile.nickName}
                      : PlayerFacts();
    }

    std::vector<Product> products() override
    {
        const GameContext& hub = *GameContext::getCtx();
        std::vector<Product> list;
        // Generic because the three lists may hold different record types; each needs only a
        // productId. The products keep the order of the lists, and an id found in two lists
        // appears twice.
        const auto append = [&](const auto& records) {
            for (const auto& record : records)
                list.push_back({record.productId, hub.sentPrice(record.productId)});
        };
        append(hub.GetCashItemInfoList());
        append(hub.GetCashItemPackageInfoList());
        append(hub.GetDurationCashItemInfoList());
        return list;
    }
};

}

void installBridgeHub()
{
    // Static, so the pointer given to install stays valid after this function returns; calling it
    // again installs the same object.
    static HubForBridges hub;
    install(&hub);
}

void removeBridgeHub()
{
    install(static_cast<BridgeHub*>(nullptr));
}
