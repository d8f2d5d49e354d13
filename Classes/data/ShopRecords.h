#pragma once

#include <cstdint>

enum E_SHOP_TYPE : std::uint8_t {
    SHOP_NORMAL,
    SHOP_SECRETE_1,
    SHOP_SECRETE_2,
    SHOP_PVP,
    SHOP_GUILD,
    SHOP_TOWER,
    SHOP_PVP3,
    SHOP_TYPE_COUNT,
};

#pragma pack(push, 1)

// One good of a shop as the player sees it.
struct ST_ShopItem {
    std::int32_t itemId = 0;
    std::int16_t count = 0;
    std::uint8_t priceType = 0;
    std::int32_t unitPrice = 0;
    std::uint8_t isSold = 0;
};
static_assert(sizeof(ST_ShopItem) == 12);

#pragma pack(pop)
