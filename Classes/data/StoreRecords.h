#pragma once

#include "data/Records.h"
#include "lib/PacketReader.h"

#include <cstdint>

// What the server says to the report of a purchase; anything else refuses it.
enum PurchaseResult : std::int32_t {
    PURCHASE_CREDITED = 1,
    PURCHASE_KNOWN = 2, // credited when it was reported before
};

#pragma pack(push, 1)

// One store product, as the server sends it.
struct ST_CashItemInfo {
    std::uint8_t kind;
    char productId[64];
    std::uint8_t group; // icon number, first-purchase group, link to purchase banners
    std::int16_t crystals;
    std::int16_t firstPurchaseBonus;
    std::int16_t repeatBonus;
    std::int16_t extraCrystals;
    float price;
    char priceText[16];
    std::int32_t hours; // that a ticket or booster lasts
    std::int16_t vipPoints;
    std::uint8_t saleMark1;
    std::uint8_t saleMark2;

    void endTexts()
    {
        terminate(productId);
        terminate(priceText);
    }
};
static_assert(sizeof(ST_CashItemInfo) == 102);

// One store package, as the server sends it.
struct ST_CashItemPackageInfo {
    std::int64_t uniqueNumber;
    std::uint8_t packageByte; // shared with the banners
    char productId[64];
    std::uint8_t category; // 0 to 7
    float price;
    std::int16_t vipPoints;
    std::int32_t saleStart;
    std::int32_t saleEnd;
    std::uint8_t unknown[3];
    std::uint8_t limitKind;
    std::uint8_t limitPeriodKind;
    std::int16_t purchaseLimit;
    std::int16_t productCount;
    std::uint8_t endConditionKind;
    std::int32_t endConditionValue;
    std::int32_t hoursAfterCondition;
    std::uint8_t contentsCount; // at most 5
    ST_Point contents[5];
    char priceText[16];

    void endTexts()
    {
        terminate(productId);
        terminate(priceText);
    }
};
static_assert(sizeof(ST_CashItemPackageInfo) == 168);

#pragma pack(pop)
