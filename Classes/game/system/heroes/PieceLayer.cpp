/*
 * Joins a shelf of two item kinds to the selling and composing popups. A press is offered to the
 * shelf first, and the two buttons then act on whatever the shelf has selected. Replies go through
 * the trade object, and a finished data load closes the popup and redraws the counts.
 */
#include "game/system/heroes/PieceLayer.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kSell = 4007002;
constexpr int kCompose = 4007003;

constexpr unsigned kTabs[] = {ItemShelf::kinds({ITEM_PIECE, ITEM_HIGH_PIECE}), ItemShelf::kinds({ITEM_PIECE}),
    ItemShelf::kinds({ITEM_HIGH_PIECE})};

void describePiece(engine::Node& panel, const ST_ItemInfo& item)
{
    const int count = AbsLayer::player()->GetItemCount(item.slItemUniqueNumber);
    ui::setText(&panel, {9001}, text::format("%d / %d", count, item.ucNeedCount));
    ui::setNumber(&panel, {9002}, item.slSellMoney);
}

}

PieceLayer::PieceLayer()
    : pieces_(*this, kTabs, describePiece)
    , trade_(*this, [this] { reloadData(); })
{
}

void PieceLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "PieceUITest.xml");
    pieces_.open();
}

void PieceLayer::reloadData()
{
    updateTopMenuData(nullptr);
    pieces_.refresh();
}

bool PieceLayer::menuCallback(Node* sender)
{
    if (pieces_.press(*sender))
        return true;
    if (sender->tag() == kSell)
        return trade_.offerSale("PieceSellPopup.xml", pieces_.selected()), true;
    if (sender->tag() == kCompose)
        return trade_.offerComposition(pieces_.selected()), true;
    return false;
}

// --- Replies

void PieceLayer::updateDataOnTop(const Packet* packet)
{
    // Without a packet there is no reply to read, so the screen is only redrawn.
    if (!packet)
        return reloadData();
    trade_.hear(*packet);
    if (packet->id == reply::DataLoaded) {
        clearPopup(); // it shows counts of before
        reloadData();
    }
}

bool PieceLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    if (awaitedReply != reply::ItemComposed)
        return false;
    // Asks for the whole game data again; the counts catch up when DataLoaded reaches
    // updateDataOnTop.
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
