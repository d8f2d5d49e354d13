// A hero's next grade: six pieces of gear become part of the hero. What is missing can be crafted, bought and studied
// in one go, or is listed.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroResults.h"
#include "game/system/items/ItemGuide.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;

constexpr int kReinforce = 5007003;
constexpr int kAccept = 22007904;

// Asks for the next grade in one of two ways: at once when the plan lists no parts, or after the
// player accepts the costs. If gear is missing, it lists that instead and tries again once
// everything listed is there. The costs and the missing items share one list and one popup.
class HeroGrade : public HeroGrowth {
public:
    using HeroGrowth::HeroGrowth;

    bool press(Node& button) override
    {
        if (button.tag() != kReinforce)
            return false;
        screen.settle([this] { reinforce(); });
        return true;
    }

    void showIn(Node&) override
    {
        if (!isMissingListOpen() || screen.guide().isReplaying())
            return;
        // Taken before the erasing, to tell a list that has just been completed from one that was
        // already empty. Only the first may start the upgrade again.
        const std::size_t listed = needs_.size();
        std::erase_if(needs_, [this](const ST_Point& need) {
            const bool isThere = player().HasPoint(need.type, need.value, need.param);
            // The way to an item is of no use once the item is there, so it is hidden before the
            // row goes.
            if (isThere && need.param == screen.guide().followed())
                screen.guide().hideWay();
            return isThere;
        });
        if (!needs_.empty())
            return screen.guide().showList(needs_);
        if (listed == 0)
            return;
        // The list closes first, as the new attempt may open a popup of its own. It checks all
        // conditions afresh, since having the items doesn't settle level or gold.
        screen.popPopup(false);
        reinforce();
    }

    void hear(const Packet& packet) override
    {
        const bool isQuick = packet.id == reply::HeroReinforcedQuickly;
        if ((packet.id != reply::HeroReinforced && !isQuick) || packet.payloadReader().i32(0) != 1)
            return;
        // The costs may still be open after a quick upgrade; they go before the stage of the new
        // grade is pushed.
        if (isQuick && screen.isTopPopup(ItemGuide::kPopup))
            screen.popPopup(false);
        tutorial().resumeProc();
        showNewGrade(screen, before_, gear_, [this] { offerReward(); });
        screen.updateCharacterInfoPopup();
        screen._refreshRightTopNoty();
    }

private:
    static const Player& player() { return *AbsLayer::player(); }

    void reinforce()
    {
        enum { Possible = 1, TopGrade, StarLimit, PartMissing, ItemsMissing, PlayerLevelTooLow, GoldMissing };
        if (!screen.infoPopup() || !screen.hero())
            return;
        QuickReinforcement plan;
        // The results are numbered from 1 in the order of the enum. One outside it falls through
        // without any message.
        switch (player().Get_Character_Quick_Reinforcement_Info(screen.heroId(), plan)) {
        case Possible:
            return prepare(plan);
        case TopGrade:
            return screen.say(ui::words("ui.reinforcement.condition.err.maxgrade"));
        case StarLimit:
            return screen.say(ui::words("ui.reinforcement.condition.err.starrank"));
        case PartMissing:
            return showMissing();
        case ItemsMissing:
            return screen.say(ui::words("ui.reinforcement.condition.err.characterlevel"));
        case PlayerLevelTooLow:
            return screen.say(ui::words("ui.reinforcement.condition.err.teamlevel"));
        case GoldMissing:
            return screen.makeGoChargeGamemoneyPopup();
        }
    }

    void prepare(const QuickReinforcement& plan)
    {
        // Stats, gear and its experience are noted before anything is sent, because the worn gear
        // is gone when the reply arrives. The flag is the same as in showNewGrade, so the two sets
        // of stats can be compared.
        before_ = heroStats(screen.heroId(), true);
        gear_.clear();
        gearExp_ = 0;
        for (int slot = 0; slot < kEquipSlots; ++slot) {
            gear_.push_back(screen.gearItem(slot));
            // An empty place has item 0 and adds nothing. Worn pieces with 30, 0 and 20 experience
            // give 50.
            if (const ST_EquipItem& worn = screen.hero()->equips[slot]; worn.itemId > 0)
                gearExp_ += worn.exp;
        }
        tutorial().pauseProc(true);
        if (plan.parts.empty())
            return AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(screen.heroId());
        offer(plan);
    }

    // --- What it takes

    void offer(const QuickReinforcement& plan)
    {
        needs_.clear();
        if (plan.money > 0)
            needs_.push_back({POINT_GAME_MONEY, static_cast<std::int32_t>(plan.money), 0});
        const auto isStudy = [](int item) { return player().GetItemInfoMgr()->IsSameTypeItem(ITEM_HERO_EXP, item); };
        // Two passes put the study items ahead of the gear: with gear 5 and study item 9 in the
        // plan, the list shows 9, then 5. Money, if needed, stands before both.
        for (const bool studies : {true, false})
            for (const auto& [item, units] : plan.parts)
                if (isStudy(item) == studies)
                    needs_.push_back({POINT_ITEM, units, item});
        screen.guide().open(ItemGuide::COSTS);
        screen.guide().showList(needs_);
        // The hero's id is copied when the costs open, so the request names the hero for whom they
        // were worked out.
        screen.inPopup(kAccept, [hero = screen.heroId()](Node*) {
            AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_QUICK_REINFORCEMENT(hero);
        });
    }

    void showMissing()
    {
        needs_ = missingParts();
        if (needs_.empty())
            return;
        screen.guide().open(ItemGuide::MISSING);
        screen.guide().showList(needs_);
    }

    // Goes through the empty places and keeps count of owned items already set aside, so that one
    // item can't fill two places. If two places want the same item without parts and one is owned,
    // the first sets it aside and the second finds no other: used 1, missing 1.
    std::vector<ST_Point> missingParts() const
    {
        const ItemMgr& items = player().items();
        ItemPlan used;
        ItemPlan missing;
        for (int slot = 0; slot < kEquipSlots; ++slot) {
            if (screen.hero()->equips[slot].itemId > 0)
                continue;
            const int item = screen.gearItem(slot);
            const ST_ItemInfo* info = player().GetItemInfoMgr()->GetItemInfo(item);
            // One unknown item empties the whole result, and then no list opens.
            if (!info)
                return {};
            if (items.HasItem(item, used[item] + 1))
                ++used[item];
            else if (info->ucPartCount > 0)
                items.GetQuickComposite_NotEnoughItem(item, 1, used, missing);
            else
                ++missing[item];
        }
        std::vector<ST_Point> needs;
        // The need is the total and not just the gap, as showIn compares it with all the player
        // has. With used 1 and missing 1 the row asks for 2.
        for (const auto& [item, units] : missing)
            needs.push_back({POINT_ITEM, units + used[item], item});
        return needs;
    }

    bool isMissingListOpen() const
    {
        // Being on top isn't enough: the same popup also shows the costs, and those must not
        // shrink or start the upgrade.
        const Node* list =
            screen.isTopPopup(ItemGuide::kPopup) ? ui::find(screen.popupRoot(), {ItemGuide::MISSING}) : nullptr;
        return list && list->visible();
    }

    // For the polish of the gear that is gone.
    void offerReward()
    {
        ST_Point reward;
        // The experience is set to 0 as it is read, so the same gear can't be rewarded twice.
        if (gearExp_ > 0)
            player().GetCharacterInfoMgr()->GetCharacter_UpgradeRewardInfo(std::exchange(gearExp_, 0), reward);
        if (reward.value < 1)
            return;
        screen.showRewardPopup(ui::words("ui.CharacterUpgradeReward").c_str(), reward, {});
        screen.onPopup(ui::kPopupOk, nullptr);
    }

    HeroStats before_; // as it was when the request was sent
    std::vector<int> gear_; // of the old grade
    int gearExp_ = 0; // in it
    std::vector<ST_Point> needs_; // listed
};

}

std::unique_ptr<HeroGrowth> makeHeroGrade(CharacterListLayer& screen)
{
    return std::make_unique<HeroGrade>(screen);
}
