// The pieces that gear is crafted from: what the player owns, sold in part or put together.
#pragma once

#include "AbsScene.h"
#include "game/system/items/ItemShelf.h"
#include "game/system/items/ItemTrade.h"

class PieceLayer : public AbsLayer {
public:
    PieceLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;

private:
    void reloadData();

    ItemShelf pieces_;
    ItemTrade trade_;
};

using PieceScene = ScreenScene<PieceLayer, SCENE_PIECE>;
