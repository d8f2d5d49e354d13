// The bag: everything that the player owns, in tabs by kind, and what can be done with it: sold, used up, put together,
// opened. Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "data/Records.h"
#include "game/system/heroes/HeroTrainingPopup.h"
#include "game/system/items/ItemShelf.h"
#include "game/system/items/ItemTrade.h"
#include "game/system/items/RewardReveal.h"
#include "game/system/items/SoulStoneChange.h"

#include <vector>

class EquipmentLayer : public AbsLayer {
public:
    // --- EquipmentLayer.cpp: the list, the chosen item and what is done with it

    EquipmentLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;
    void editBoxReturn(engine::EditBox* box) override;

private:
    void reloadData();
    static void describe(Node& panel, const ST_ItemInfo& item);

    // --- EquipmentLayerDetail.cpp: what an item is good for and where it is found

    void showDetailInfoPopup();

    // --- EquipmentLayerBoxes.cpp: random boxes

    void showUseRandomBoxPopup();
    void chooseBoxes(int count);
    int mostBoxes() const;
    void onBoxesOpened(const PacketReader& reply);
    void showBoxRewards();

    // --- EquipmentLayerStones.cpp: universal soul stones

    static int topHeroLevel(); // at the player's own
    void showUseSoulStonePopup();
    void fillStoneHero(Node& row, int index, int column);
    void showStoneHeroes(bool fromTop);

    ItemShelf items_;
    ItemTrade trade_;

    ST_Item boxes_; // being opened
    std::vector<ST_Point> boxRewards_; // alike ones together
    RewardReveal reveal_;

    HeroTrainingPopup training_;
    std::vector<int> heroes_; // in the popup for soul stones
    SoulStoneChange stones_;
};

using EquipmentScene = ScreenScene<EquipmentLayer, SCENE_EQUIPMENT>;
