// Soul stones that nobody needs are melted into the stones that weapons grow by: in the small fire, or for crystals in
// the great one.
#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "engine/armature/Armature.h"
#include "game/system/items/ForgeLayer.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// The two fire buttons carry neighbouring tags. press() subtracts this one, so 2007008 becomes
// fire 0 and 2007009 becomes fire 1.
constexpr int kFirstFire = 2007008;
constexpr int kSoulStone = 9; // an item's type

struct Fire {
    const char* popup;
    const char* question;
};
// The place in this table is the fire's number, the same one that priceOf() takes and the request
// sends, so the order here can't change alone.
constexpr Fire kFires[] = {{"soulstone_divide_normal_popup.xml", "ui.forge.divide.normal.ask"},
    {"soulstone_divide_premium_popup.xml", "ui.forge.divide.premium.ask"}};

// Dereferences the player unchecked, so a player must exist before the mode is used; the layer's
// initMenu() and updateDataOnTop() test for one before they call in.
Player& me()
{
    return *AbsLayer::player();
}

class ForgeDivide : public ForgeMode {
public:
    using ForgeMode::ForgeMode;

    // The list belongs to the player and is returned by reference: the layer's plus and minus
    // change the very list that priceOf() measures.
    std::vector<ST_Item>& selected() const override { return me().selections.soulStones; }
    std::vector<ST_Item> materials() const override
    {
        std::vector<ST_Item> list;
        for (int i = 0; i < me().items().GetItemListCount(); ++i) {
            const ST_Item& stack = me().items().GetItemList()[i];
            // An id without item data is passed over, so what gets into the table has a known
            // type.
            const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(stack.itemId);
            if (item && item->ucType == kSoulStone)
                list.push_back(stack);
        }
        return list;
    }

    void show() override
    {
        ui::setText(panel(), {20000, 9000}, ui::words("ui.forge.divide.description"));
        forge.showMaterials(true);
        selectionChanged();
    }

    void selectionChanged() override
    {
        for (const int fire : {0, 1}) {
            const SoulStoneDivision price = priceOf(fire);
            // Both fires are priced on each change. Their cost boxes have the tags 50000 for fire
            // 0 and 60000 for fire 1.
            Node* costs = ui::find(panel(), {(fire + 5) * 10000});
            write(costs, 9000, price.money, me().purse.gameMoney);
            write(costs, 9001, price.crystals, me().purse.crystals);
        }
    }

    // Asked before each plus. The money test takes the small fire's price for what is selected so
    // far; the price of the fire really chosen is tested in mayDivide().
    bool mayAdd() override
    {
        const int count = forge.selectedCount();
        if (!ForgeLayer::canPay(priceOf(0).money, me().purse.gameMoney)) {
            forge.makeGoChargeGamemoneyPopup();
            return false;
        }
        // Any rank's stone may come out, so each is tested as if all went into that one: with 4
        // selected, there must be room for 5 of every kind. A rank whose stone is 0 limits
        // nothing.
        for (int rank = 0; rank < kItemRanks; ++rank) {
            const int stone = stoneOf(rank);
            int receivable = 0;
            if (stone == 0 || me().CanReceivePoint(POINT_ITEM, count + 1, stone, receivable, false))
                continue;
            forge.toast(ui::words("ui.forge.divide.maximum.err", ui::itemName(stone)));
            return false;
        }
        return true;
    }

    bool press(Node& button) override
    {
        const int fire = button.tag() - kFirstFire;
        // Any other tag is not handled here, and menuCallback() passes this false on to its
        // caller.
        if (fire != 0 && fire != 1)
            return false;
        if (mayDivide(fire)) {
            forge.pushMessage("PopupOkCancel.xml", kFires[fire].popup,
                ui::words(kFires[fire].question, forge.selectedCount()), {ui::kPopupClose, ui::kPopupOk});
            // The request is given just the fire's number and the stones are read from the
            // selection, so that must stay as it was when the question was put.
            forge.onPopup(ui::kPopupOk, [this, fire] {
                if (!selected().empty()) // a data load has put them back
                    AbsLayer::hub().ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(static_cast<std::uint8_t>(fire));
            });
        }
        // True even if mayDivide() refused: the button was ours, and the player has been told why.
        return true;
    }

    void hear(const Packet& packet) override
    {
        const PacketReader in = packet.payloadReader();
        // The layer hands replies to all modes, so the id has to be tested first. Of the results,
        // just 1 goes on.
        if (packet.id != reply::SoulStonesDivided || in.i32(0) != 1)
            return;
        // The payload holds the result in bytes 0 to 3, the fire in byte 4 and the stones from
        // byte 6, one ST_Item for each rank. The fire is held to 0 or 1 because showResult() turns
        // it into a page's tag.
        const int fire = std::min<int>(in.u8(4), 1);
        std::array<ST_Item, kItemRanks> stones{};
        for (std::size_t rank = 0; rank < stones.size(); ++rank)
            stones[rank] = in.at<ST_Item>(6 + rank * sizeof(ST_Item));
        const int shown = stoneOf(0);
        const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(shown);
        // Fire and stones are captured by value, since the callback usually runs after hear() has
        // returned. restart() then clears the selection and reads the bag anew.
        forge.playEffect(
            item ? text::format("Kelda/image/face/item_%d.jpg", item->slItemImageUniqueNumber) : "zeropoint.png",
            "zeropoint.png", [this, fire, stones] {
                showResult(fire, stones);
                forge.restart();
            });
    }

private:
    static int stoneOf(int rank)
    {
        return me().GetItemInfoMgr()->GetWeaponUpgradeItemUniqueNumber(static_cast<std::uint8_t>(rank));
    }

    // Of all that is selected; what comes out of it is the server's to tell.
    SoulStoneDivision priceOf(int fire) const
    {
        SoulStoneDivision price;
        me().priceOfDivision(fire, selected(), price);
        return price;
    }

    // canPay() accepts amounts of 0 or less, so a price of 0 stays white even with an empty purse.
    static void write(Node* costs, int label, std::int64_t amount, std::int64_t owned)
    {
        ui::setNumber(costs, {label}, amount);
        ui::setColor(costs, {label}, ForgeLayer::canPay(amount, owned) ? ui::kWhite : engine::Color3{255, 0, 0});
    }

    bool mayDivide(int fire)
    {
        // The first obstacle alone is reported: who lacks both money and crystals hears about the
        // money first.
        const SoulStoneDivision price = priceOf(fire);
        if (selected().empty())
            forge.toast(ui::words("ui.forge.divide.err"));
        else if (!ForgeLayer::canPay(price.money, me().purse.gameMoney))
            forge.makeGoChargeGamemoneyPopup();
        else if (!ForgeLayer::canPay(price.crystals, me().purse.crystals))
            forge.makeGoChargeCrystalPopup();
        else
            return true;
        return false;
    }

    void showResult(int fire, const std::array<ST_Item, kItemRanks>& stones)
    {
        forge.pushPopup("ForgeSoulStoneDivideResultPopup.xml");
        Node* root = forge.popupRoot();
        ui::setText(root, {10000, 9000}, ui::words("ui.forge.divide.normal.reward"));
        ui::setText(root, {20000, 9000}, ui::words("ui.forge.divide.premium.reward"));
        // Fire 0 has the page 10000 and fire 1 the page 20000; the other one is hidden.
        const int page = (fire + 1) * 10000;
        ui::showOnly(root, {}, page, {10000, 20000});
        ui::show(root, {page, 100000});
        engine::armatures().load("Kelda/image/animation/powerstone_eff.csb");
        const auto glow = engine::Armature::create("powerstone_eff");
        // The glow is mere decoration: without its holder or armature the result is still shown.
        if (Node* holder = ui::find(root, {page, 100000, 8000}); holder && glow) {
            glow->setName("animation");
            glow->play("Animation2");
            holder->add(glow);
        }
        sounds().playEffect("s/ZYR_SOUND_EFFECT_SOULSTONE_DIVIDE.mp3");
        // Just the count comes from the reply. Picture and name come from stoneOf(), so the
        // reply's stones must stand in the order of the ranks.
        for (int rank = 0; rank < kItemRanks; ++rank) {
            Node* box = ui::find(root, {page, (rank + 1) * 10000});
            ui::showItem(box, stoneOf(rank));
            ui::setText(box, {9000}, ui::itemName(stoneOf(rank)));
            ui::setText(box, {9001}, text::format("x%d", int{stones[static_cast<std::size_t>(rank)].count}));
        }
    }
};

}

std::unique_ptr<ForgeMode> makeForgeDivide(ForgeLayer& forge)
{
    return std::make_unique<ForgeDivide>(forge);
}
