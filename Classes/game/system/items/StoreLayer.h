// A shop: the normal one, the two that travel, and those that take medals. One good at a time is bought here; things
// that are only good for selling are offered at the door.
#pragma once

#include "AbsScene.h"
#include "player/PlayerRecords.h"

class StoreLayer : public AbsLayer {
public:
    void initData(const char* kind) override; // E_SHOP_TYPE in digits
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    void notifyEnter(bool returning) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void updateTopMenuData(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    void finalizeAsyncLoad() override;

protected:
    ~StoreLayer() override;

private:
    struct Trader; // what the shops differ in
    const Trader& trader() const;
    const ST_ShopData* goods() const; // null while there is no list
    const ST_ShopItem* good(int slot) const;
    bool isTravelling() const; // and hasn't been invited for good
    bool isShopOpen() const;
    bool hasLeft() const; // a trader, while the player was looking
    void cb_exitScene();

    void callback_updateUI();
    void fillGood(Node& box, int slot);
    void showPrice(Node* box, int slot, int label);
    void showDiscount(Node* box, int slot);
    void showClock();
    void schedule_tickStoreTime();
    void _triggerEffectNPC();
    void _setNpcChatText(int line);
    void showRefreshPopup();
    void refresh();

    // StoreLayerTrade.cpp: buying, and selling what is only good for that
    static int _searchCharacterUsesItem(int itemId, std::vector<int>& out);
    void _showItemBuyPopup(int slot);
    void _tryBuyItem(int slot, const ST_ShopItem& seen, const ST_Point& price);
    void onBought(bool isDone);
    void _checkSellItems();
    void sell(const std::vector<ST_Item>& junk, std::int64_t gold);
    Node* toastBox() const;

    int kind_ = -1;
    ST_ShopItem asked_; // the good whose purchase is under way
    int askedSlot_ = -1;
};

using StoreScene = ScreenScene<StoreLayer, SCENE_STORE>;
