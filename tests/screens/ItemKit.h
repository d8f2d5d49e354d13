// Screens that list what the player owns, with a player who owns what the test gives.
#pragma once

#include "ui/ScreenKit.h"

class ItemKit : public ScreenKit {
protected:
    ItemKit()
    {
        enterWorld();
        signIn(77, 88);
        me().purse.level = 60;
        me().purse.gameMoney = 1000000;
    }
    Player& me() { return *hub->GetPlayer(); }
    void own(int item, int count) { me().grant(POINT_ITEM, count, item); }
    Node* slot(int index)
    {
        auto* table = ui::find<engine::TableView>(layer().getView(), {10000, 10000, 500000});
        engine::TableCell* row = table->cell(index / 4);
        return row ? ui::find(ui::rowContent(row), {(index % 4 + 1) * 10000}) : nullptr;
    }
    std::string counts() // as listed
    {
        std::string text;
        for (int i = 0; slot(i); ++i)
            if (slot(i)->visible())
                text += ui::textAt(slot(i), {9000}) + " ";
        return text;
    }
};
