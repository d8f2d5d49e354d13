// Heroes, items, shops and summons. A base of GameContext.
#pragma once

#include "data/Records.h"
#include "data/ShopRecords.h"
#include "net/GameContextValues.h"

#include <array>

enum E_GACHA_TYPE : std::uint8_t;

class RequestsHero {
public:
    // Items
    void ZYRPlayer_PACKET_REQ_ITEM_SELL(int item, std::int16_t count);
    void ZYRPlayer_PACKET_REQ_ITEMS_SELL(const std::vector<SellItem>& items, std::int8_t shop); // the first 10
    void ZYRPlayer_PACKET_REQ_ITEM_USE_FOR_CHARACTEREXP(int hero, int item, int count);
    void ZYRPlayer_PACKET_REQ_ITEM_COMPOSITE(int item);
    void ZYRPlayer_PACKET_REQ_ITEM_QUICK_COMPOSITE(int item);
    void ZYRplayer_ZYRPlayer_PACKET_REQ_ITEM_RANDOMBOX_USE(int item, std::uint8_t count);

    // Equipment. Reinforcement takes the three calls in a row and one reply; the materials are those that the player
    // has selected.
    void ZYRPlayer_PACKET_REQ_CHARACTER_EQUIP_ITEM(int hero, std::uint8_t slot);
    void ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_BEGIN(int hero, std::uint8_t slot);
    void ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_ADD();
    void ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_END();
    void ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_VIP(int hero, std::uint8_t slot);

    // Growth
    void ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(int hero);
    void ZYRPlayer_PACKET_REQ_CHARACTER_QUICK_REINFORCEMENT(int hero);
    void ZYRPlayer_PACKET_REQ_CHARACTER_EVOLUTION(int hero);
    void ZYRPlayer_PACKET_REQ_CHARACTER_SKILLLEVEL_INCREASE(
        int hero, const std::array<std::uint8_t, kSkillSlots>& steps);

    // Soul stones and weapons. What is divided or used up is what the player has selected.
    void ZYRPlayer_PACKET_REQ_ITEM_CHANGE_CHANGEABLESOULSTONE_TO_SOULSTONE(int soulStone, std::int16_t count);
    void ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(std::uint8_t divideType);
    void ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(int hero);
    void ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_UPGRADE(int hero, std::uint8_t optionLevel);
    void ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_DELETE(int hero, std::uint8_t optionLevel);

    // Charges
    void ZYRPlayer_PACKET_REQ_SKILLPOINT_CHARGE();
    void ZYRPlayer_PACKET_REQ_GAMEMONEY_CHARGE(std::uint8_t kind);
    void ZYRPlayer_PACKET_REQ_STAMINA_CHARGE();

    // Shops and store products
    void ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(E_SHOP_TYPE shop);
    void ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST_REFRESH(E_SHOP_TYPE shop);
    void ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM(E_SHOP_TYPE shop, int slot, int item);
    void ZYRPlayer_PACKET_REQ_SHOP_VIP_SECRETSHOP_OPEN(std::uint8_t shop);
    void ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST();
    // What the two proofs are depends on the store: a receipt and its signature, a token, an order.
    void ZYRPlayer_PACKET_REQ_CASHITEM_PURCHASE(std::uint8_t store, const char* productId, const char* proof1,
        const char* proof2 = nullptr, const char* unused = nullptr);

    // Summons
    void ZYRPlayer_PACKET_REQ_GACHA_RUN(E_GACHA_TYPE type, bool isTenDraws);
    void ZYRPlayer_PACKET_REQ_GACHA_VIPGACHADATA_GET();
    void ZYRPlayer_PACKET_REQ_TUTORIAL_GACHA_RUN(E_GACHA_TYPE type, int step, int value);
};
