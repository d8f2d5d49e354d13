// A hero's next grade: six pieces of gear become part of the hero. What is missing can be crafted, bought and studied
// in one go, or is listed.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroResults.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;

constexpr int kReinforce = 5007003;
constexpr const char* kListPopup = "CharacterItemEquipPopup.xml";
constexpr int kMissingPanel = 30000;
constexpr int kOfferPanel = 40000;
constexpr int kMissingTable = 600000;
constexpr int kOfferTable = 610000;
constexpr int kItemsInRow = 4;
constexpr int kAccept = 22007904;
constexpr int kLeave = 22007005;

class HeroGrade : public HeroGrowth {
public:
    using HeroGrowth::HeroGrowth;

    bool press(Node& button) override
    {
        if (button.tag() != kReinforce)
            return false;
        reinforce();
        return true;
    }

    void showIn(Node&) override
    {
        if (!screen.isTopPopup(kListPopup) || !isMissingListOpen())
            return;
        const auto isThere = [](const ST_Point& need) {
            return AbsLayer::player()->HasPoint(need.type, need.value, need.param);
        };
        if (std::erase_if(needs_, isThere) == 0)
            return;
        if (!needs_.empty())
            return fillTable(kMissingPanel, kMissingTable);
        screen.popPopup(false);
        reinforce();
    }

    void hear(const Packet& packet) override
    {
        const bool isQuick = packet.id == reply::HeroReinforcedQuickly;
        if ((packet.id != reply::HeroReinforced && !isQuick) || packet.payloadReader().i32(0) != 1)
            return;
        if (isQuick && screen.isTopPopup(kListPopup))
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
        switch (player().Get_Character_Quick_Reinforcement_Info(screen.heroId(), plan)) {
        case Possible:
            return begin(plan);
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

    void begin(const QuickReinforcement& plan)
    {
        before_ = heroStats(screen.heroId(), true);
        gear_.clear();
        gearExp_ = 0;
        for (int slot = 0; slot < kEquipSlots; ++slot) {
            gear_.push_back(screen.gearItem(slot));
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
        for (const bool studies : {true, false})
            for (const auto& [item, units] : plan.parts)
                if (isStudy(item) == studies)
                    needs_.push_back({POINT_ITEM, units, item});
        openList(kOfferPanel, kOfferTable);
        screen.inPopup(kAccept, [hero = screen.heroId()](Node*) {
            AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_QUICK_REINFORCEMENT(hero);
        });
    }

    void showMissing()
    {
        needs_ = missingParts();
        if (!needs_.empty())
            openList(kMissingPanel, kMissingTable);
    }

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
        for (const auto& [item, units] : missing)
            needs.push_back({POINT_ITEM, units + used[item], item});
        return needs;
    }

    void openList(int panel, int table)
    {
        screen.pushPopup(kListPopup);
        ui::show(screen.popupRoot(), {panel});
        screen.onPopup(kLeave, nullptr);
        fillTable(panel, table);
    }

    bool isMissingListOpen() const
    {
        const Node* panel = ui::find(screen.popupRoot(), {kMissingPanel});
        return panel && panel->visible();
    }

    void fillTable(int panel, int table)
    {
        const bool isMissing = table == kMissingTable;
        ui::refillTable(screen.popupRoot(), {panel, table}, (needs_.size() + kItemsInRow - 1) / kItemsInRow,
            [this, isMissing](Node& row, int index) {
                for (int column = 0; column < kItemsInRow; ++column) {
                    const std::size_t place = static_cast<std::size_t>(index * kItemsInRow + column);
                    Node* box = ui::find(&row, {(column + 1) * 10000});
                    ui::show(box, {}, place < needs_.size());
                    if (place >= needs_.size())
                        continue;
                    const ST_Point& need = needs_[place];
                    const int held = isMissing ? player().GetItemCount(need.param) : 0;
                    ui::showReward(box, need);
                    ui::setNumber(box, {9000}, need.value - held);
                }
            });
    }

    // For the polish of the gear that is gone.
    void offerReward()
    {
        ST_Point reward;
        if (gearExp_ > 0)
            player().GetCharacterInfoMgr()->GetCharacter_UpgradeRewardInfo(std::exchange(gearExp_, 0), reward);
        if (reward.value >= 1)
            screen.showRewardPopup(ui::words("ui.CharacterUpgradeReward").c_str(), reward, {});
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
