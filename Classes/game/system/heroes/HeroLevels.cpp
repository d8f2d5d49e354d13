// Experience items: the way to them from the hero list.
#include "data/ItemInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroTrainingPopup.h"
#include "player/Player.h"

namespace {

constexpr int kOpen = 2007006;

// Leaves the work to one training popup that lives as long as this object, and passes replies and
// the order to forget on to it.
class HeroLevels : public HeroGrowth {
public:
    explicit HeroLevels(CharacterListLayer& owner)
        : HeroGrowth(owner)
        , popup_(owner, "ExpItemListPopup.xml", [&owner] { owner.heroesChanged(); })
    {
    }

    void begin(const std::string& purpose) override
    {
        // Opening waits for a scheduled call with no delay, so the popup isn't pushed while the
        // screen is still in begin.
        if (purpose == "result") // once the screen is there
            screen.once("training", 0, [this](float) { open(); });
    }

    bool press(Node& button) override
    {
        if (button.tag() != kOpen)
            return false;
        open();
        return true;
    }

    void hear(const Packet& packet) override { popup_.hear(packet); }
    void forget() override { popup_.forget(); }

private:
    void open()
    {
        const Player* player = AbsLayer::player();
        const ItemInfoMgr* items = player ? player->GetItemInfoMgr() : nullptr;
        if (!items)
            return;
        const auto* level =
            player->GetPlayerInfoMgr()->GetPlayerLevelInfo(static_cast<std::int16_t>(player->purse.level));
        // Starts with the first experience item, or 0 if there are none. The caption carries the
        // highest hero level that the player's level allows; without an entry for it, 0.
        popup_.open(items->GetCharacterExpUpItemCount() > 0 ? items->GetCharacterExpUpItemUniqueNumber(0) : 0,
            text::format(
                "%s : %d", ui::words("ui.evolution.condition.level"), level ? int{level->ssCharacterLevelMax} : 0));
    }

    HeroTrainingPopup popup_;
};

}

std::unique_ptr<HeroGrowth> makeHeroLevels(CharacterListLayer& screen)
{
    return std::make_unique<HeroLevels>(screen);
}
