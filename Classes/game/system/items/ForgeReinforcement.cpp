// Gear that a hero wears gains stars from materials, or all at once for crystals.
#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "game/system/items/ForgeLayer.h"
#include "game/system/items/ItemGuide.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kReinforce = 2007003;
constexpr int kFinish = 2007004; // for crystals
// The tags run on by slot, so 3007004 is slot 2.
constexpr int kFirstSlot = 3007002;
constexpr int kNoSlot = -1;
constexpr int kStarLine = 28; // of the smith; one more for each star

Player& me()
{
    return *AbsLayer::player();
}

// Null stands both for item data that isn't there and for an id it doesn't know.
const ST_ItemInfo* itemInfo(int id)
{
    return me().GetItemInfoMgr() ? me().GetItemInfoMgr()->GetItemInfo(id) : nullptr;
}

// choose() picks a slot, selectionChanged() shows what the selected materials would bring, and
// reinforce() or askToFinish() sends the request, whose reply comes back through hear() to
// celebrate(). slot_ follows what is on the screen, while heroId_, sentSlot_ and starBefore_ are
// fixed by remember() on sending, so a reply is booked to the gear it was meant for.
class ForgeReinforcement : public ForgeMode {
public:
    using ForgeMode::ForgeMode;

    void begin() override
    {
        // An empty gauge has a maximum of 0, so the next moveGauge() sets the bar without a run.
        gauge_ = {};
        shownGain_ = 0;
        const int hero = forge.hero() ? forge.hero()->id : 0;
        // With the same hero the slot stays, so after a success the same gear is still on the
        // anvil. A different hero, or none, clears it.
        if (std::exchange(slotOwner_, hero) != hero)
            slot_ = kNoSlot;
    }
    std::vector<ST_Item>& selected() const override { return me().selections.reinforcementMaterials; }

    // Whetstones first, and of each group the weakest.
    std::vector<ST_Item> materials() const override
    {
        std::vector<ST_Item> list;
        for (int i = 0; i < me().items().GetItemListCount(); ++i) {
            const ST_Item& stack = me().items().GetItemList()[i];
            const ST_ItemInfo* item = itemInfo(stack.itemId);
            // An item whose gauge value is 0 would add nothing and isn't offered.
            if (item && (item->ucType <= kLastGear || item->ucType == kWhetstone) && item->ssReinforcementGage != 0)
                list.push_back(stack);
        }
        std::reverse(list.begin(), list.end()); // equal ones stand in the reverse of the bag's order
        // Pairs compare their first part first, and false comes before true: a whetstone worth 50
        // stands before gear worth 10. The item data needs no null test, as the loop above let in
        // just items that have it.
        const auto order = [](const ST_Item& stack) {
            return std::pair(
                itemInfo(stack.itemId)->ucType != kWhetstone, me().Get_Item_ReinforcementExp(stack.itemId, 1));
        };
        std::stable_sort(
            list.begin(), list.end(), [&](const ST_Item& a, const ST_Item& b) { return order(a) < order(b); });
        return list;
    }

    void show() override
    {
        Node* box = ui::find(panel(), {10000});
        ui::show(box, {}, forge.hero());
        if (const ST_Character* hero = forge.hero()) {
            ui::showHero(box, *hero);
            ui::setText(box, {9000}, ui::heroName(hero->id));
        }
        showSlots();
        showItem();
        selectionChanged();
        const bool hasItem = item() != 0;
        ui::show(panel(), {40000, 9000}, !hasItem);
        ui::setText(panel(), {40000, 9000},
            ui::words(
                forge.hero() ? "ui.forge.item.upgrade.info.select.item" : "ui.forge.item.upgrade.info.select.hero"));
        // The table is hidden when no gear is chosen or its gauge is full, since nothing could be
        // added then.
        forge.showMaterials(hasItem && !isFull());
    }

    void selectionChanged() override
    {
        showGauge();
        const EquipReinforcement next = preview();
        // Price and button appear together, and just when there is both gear and at least one
        // material.
        const bool isReady = item() != 0 && !selected().empty();
        for (const int tag : {8003, 9006, kReinforce})
            ui::show(panel(), {tag}, isReady);
        ui::setNumber(panel(), {9006}, next.money);
        int missing = 0, crystals = 0;
        // item() must be tested first, because finishPrice() uses the hero without a null check.
        const bool canFinish = item() != 0 && finishPrice(missing, crystals);
        for (const int tag : {8004, 9007, kFinish})
            ui::show(panel(), {tag}, canFinish);
        ui::setNumber(panel(), {9007}, crystals);
    }
    // The preview counts what is already selected, so the material that fills the gauge is the
    // last that gets in; it may overshoot.
    bool mayAdd() override { return !isFull(); }

    bool press(Node& button) override
    {
        const int tag = button.tag();
        if (tag >= kFirstSlot && tag < kFirstSlot + kEquipSlots)
            choose(tag - kFirstSlot);
        else if (tag == kReinforce)
            reinforce();
        else if (tag == kFinish)
            askToFinish();
        else
            return false;
        return true;
    }

    void hear(const Packet& packet) override
    {
        constexpr int done = 1;
        const int result = packet.payloadReader().i32(0);
        if (packet.id == reply::PurchaseReported && slot_ != kNoSlot)
            selectionChanged();
        if (packet.id == reply::EquipmentReinforced && result == done) {
            EquipReinforcement spent;
            // Brings the player's data up to date for the remembered hero and slot. It has to come
            // before celebrate(), which clears the selected materials and compares the new star
            // with the old.
            me().Character_EquipItem_Reinforcement(heroId_, sentSlot_, spent);
            celebrate();
        } else if (packet.id == reply::EquipmentReinforced && (result == 0 || result == 2)) {
            // Results 0 and 2 leave just one way on, the button that goes to the initial scene;
            // onPopupBack() gets no handler.
            forge.pushMessage("PopupOkCancel.xml", "CharacterEquipitemReinforcementFail_PopupOk.xml",
                ui::words("ui.E_CHARACTER_EQUIPITEM_REINFORCEMENT_RESULT_FAIL"), {ui::kPopupSecond});
            forge.onPopup(ui::kPopupSecond, [] { layouts().GoInitScene(false); });
            forge.onPopupBack(nullptr);
        } else if (packet.id == reply::EquipmentReinforcedForCrystals && result == done) {
            // Both numbers are filled in by the call below, and the crystals then go to the
            // analytics without their sign.
            int missing = 0, crystals = 0;
            me().Character_EquipItem_Reinforcement_VIP(heroId_, sentSlot_, missing, crystals);
            GameAnalyticsBridge::shareds_psharedGameAnalytics()
                .traceMoneyAcquisition_E_POINT_TYPE_EQUIPITEM_REINFORCEMENT(std::abs(crystals), 1);
            celebrate();
        }
    }

private:
    static constexpr int kLastGear = 4, kWhetstone = 8; // item types

    // 0 means that no hero or slot is chosen or that nothing is worn there. It is worked out anew
    // on each call and is the guard for star(), finishPrice() and remember(), which take the hero
    // for granted.
    int item() const { return forge.hero() && slot_ != kNoSlot ? wornItem(slot_) : 0; }
    int wornItem(int slot) const
    {
        int items[kEquipSlots] = {};
        int states[kEquipSlots] = {};
        me().Get_character_equiped(forge.hero()->id, items, states);
        return states[slot] == EQUIP_WORN ? items[slot] : 0;
    }
    int star(int slot) const { return me().characters().Get_ucEquipItemStarRank(forge.hero()->id, slot); }
    EquipReinforcement preview() const
    {
        EquipReinforcement next;
        if (item() != 0)
            me().Get_Character_EquipItem_Reinforcement_Info(forge.hero()->id, slot_, next);
        return next;
    }
    bool isFull() const
    {
        const EquipReinforcement next = preview();
        // The first test matters for an empty preview: 0 of 0 would otherwise count as full.
        return next.gauge > 0 && next.gauge >= next.gaugeMax;
    }
    bool finishPrice(int& missing, int& crystals) const
    {
        me().Get_Character_EquipItem_Reinforcement_Info_VIP(forge.hero()->id, slot_, missing, crystals);
        // A price of 0 means that there is nothing to finish, so button and question don't appear.
        return crystals > 0;
    }

    void choose(int slot)
    {
        const ST_ItemInfo* worn = forge.hero() ? itemInfo(wornItem(slot)) : nullptr;
        // Gear of rank 0 can't be strengthened. A second press on the chosen slot is ignored too,
        // so it doesn't cost the player the selection.
        if (!worn || worn->ucRank == 0 || slot == slot_)
            return;
        // Set before restart(), whose begin() keeps it because the hero is the same.
        slot_ = slot;
        forge.restart();
    }

    void showSlots()
    {
        constexpr engine::Color3 dim{100, 100, 100};
        for (int slot = 0; slot < kEquipSlots; ++slot) {
            Node* box = ui::find(panel(), {20000, (slot + 1) * 10000});
            const int id = forge.hero() ? wornItem(slot) : 0;
            const ST_ItemInfo* worn = id != 0 ? itemInfo(id) : nullptr;
            for (const int part : {8000, 8001, 8002, 8003})
                ui::show(box, {part}, worn);
            if (!worn)
                continue;
            ui::showItem(box, id, {.mark = 0});
            // Until a slot is chosen all gear with a rank is bright, afterwards just the chosen
            // piece.
            const bool isBright = worn->ucRank != 0 && (slot_ == kNoSlot || slot_ == slot);
            ui::setColor(box, {8000}, isBright ? ui::kWhite : dim);
            // The background shows how many stars are possible, and the earned ones lie over it.
            showStars(box, 8002, "bg", worn->ucMaxReinforcementRank);
            showStars(box, 8003, "", star(slot));
        }
    }
    // `kind` is merely tested for being empty: "bg" with 5 gives icon_item_star_bg5, "" with 3
    // gives icon_item_star3. At 0 the picture is hidden instead of changed.
    static void showStars(Node* box, int tag, const char* kind, int count)
    {
        ui::show(box, {tag}, count > 0);
        if (count > 0)
            ui::setMaskPicture(
                box, {tag}, text::format("Kelda/image/mask/icon_item_star%s%d", *kind ? "_bg" : "", count));
    }

    void showItem()
    {
        ui::show(panel(), {9001}, item() != 0);
        ui::show(panel(), {30000}, item() != 0);
        if (item() == 0)
            return;
        ui::setText(panel(), {9001}, ui::itemName(item()));
        showItemStats(ui::find(panel(), {30000}), item(), star(slot_));
    }

    void showGauge()
    {
        for (const int tag : {8001, 8002, 9004, 9005, 8011})
            ui::show(panel(), {tag}, item() != 0);
        if (item() == 0)
            return;
        const EquipReinforcement next = preview();
        // What runs over the full gauge doesn't count: 120 gained with 20 over is a gain of 100.
        const int gain = next.gained - next.overflow;
        // The floating number is the difference from the gain shown last: going from 100 to 130
        // floats +30, and taking that material back floats -30.
        ForgeLayer::moveGauge(panel(), gauge_, next.gauge, next.gaugeMax, gain - shownGain_);
        shownGain_ = gain;
        ui::setText(panel(), {9004}, isFull() ? "" : text::format("%d/%d", next.gauge, next.gaugeMax));
        // A full gauge without any gain was full before anything was selected, which has its own
        // wording.
        ui::setText(panel(), {9005},
            !isFull() ? "" : ui::words(next.gained < 1 ? "ui.ItemReinforcement.Finish" : "ui.ItemReinforcement.Full"));
        // These are the stars the gear would have after the work, not those it has now.
        showStars(panel(), 8011, "", next.star);
    }

    void reinforce()
    {
        if (item() == 0 || selected().empty())
            return;
        if (!ForgeLayer::canPay(preview().money, me().purse.gameMoney))
            return forge.makeGoChargeGamemoneyPopup();
        // Must come before sending, as hear() and celebrate() work with what is stored here.
        remember();
        auto& hub = AbsLayer::hub();
        // The three belong together in this order. BEGIN names hero and slot; the materials aren't
        // passed to ADD but read from the selection.
        hub.ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_BEGIN(heroId_, static_cast<std::uint8_t>(slot_));
        hub.ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_ADD();
        hub.ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_END();
    }

    void askToFinish()
    {
        int missing = 0, crystals = 0;
        if (item() == 0 || !finishPrice(missing, crystals))
            return;
        if (!ForgeLayer::canPay(crystals, me().purse.crystals))
            return forge.makeGoChargeCrystalPopup();
        forge.pushMessage("PopupOkCancel.xml", "UpgradeItemVIP_PopupOk.xml", ui::words("ui.upgradeItem.VIP", crystals),
            {ui::kPopupClose, ui::kPopupOk});
        forge.onPopup(ui::kPopupOk, [this] {
            int lacking = 0, price = 0;
            // Tested again because gear, price or purse may have changed while the question was
            // open.
            if (item() == 0 || !finishPrice(lacking, price) || !ForgeLayer::canPay(price, me().purse.crystals))
                return;
            remember();
            AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_VIP(
                heroId_, static_cast<std::uint8_t>(slot_));
        });
    }

    // Callers have made sure with item() that there is a hero.
    void remember()
    {
        heroId_ = forge.hero()->id;
        sentSlot_ = slot_;
        starBefore_ = star(slot_);
    }

    void celebrate()
    {
        // Comes first to clear the used materials and redraw; begin() keeps the slot, so item()
        // below is normally the same gear.
        forge.restart();
        if (item() == 0)
            return;
        const int now = star(slot_);
        forge.say(now > starBefore_ ? kStarLine + now : kStarLine);
        const ST_ItemInfo* info = itemInfo(item());
        forge.playEffect(text::format("Kelda/image/face/item_%d.jpg", info->slItemImageUniqueNumber),
            text::format("Kelda/image/mask/frame_reinforcement_%d.png", info->ucRank > 0 ? 3 * info->ucRank - 2 : 0),
            {});
    }

    int slot_ = kNoSlot;
    int slotOwner_ = 0; // the hero who wears it
    ForgeLayer::Gauge gauge_;
    // What showGauge() has last shown as gained, so that the next change floats just the
    // difference.
    int shownGain_ = 0;
    int heroId_ = 0; // of the request that is under way
    int sentSlot_ = 0;
    int starBefore_ = 0;
};

}

std::unique_ptr<ForgeMode> makeForgeReinforcement(ForgeLayer& forge)
{
    return std::make_unique<ForgeReinforcement>(forge);
}
