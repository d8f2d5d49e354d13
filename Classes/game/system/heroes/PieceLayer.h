// The pieces that gear is crafted from: what the player owns, sold in part or put together.
#pragma once

#include "AbsScene.h"
#include "game/system/items/ItemTrade.h"

#include <vector>

class PieceLayer : public AbsLayer {
public:
    PieceLayer();
    void initData(const char* param) override;
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;

private:
    void reloadData();
    void showPieces(bool fromTop);
    void fillRow(Node& row, int index);
    void showSelectedItem();

    std::vector<int> pieces_; // item ids of the open tab
    int tab_ = 0;
    int selected_ = 0; // an item id; 0: none
    ItemTrade trade_;
};

using PieceScene = ScreenScene<PieceLayer, SCENE_PIECE>;
