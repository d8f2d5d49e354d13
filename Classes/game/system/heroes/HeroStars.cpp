// Soul stones: a hero's next star, the steps on the way to it, and heroes who come for them.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroResults.h"
#include "game/system/items/ItemSources.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "tutorial/HeroPresentation.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;

constexpr int kEvolve = 5007004;
constexpr int kSources = 5007007;
// The steps' buttons have consecutive tags: step 1 is 7007002, step 3 is 7007004.
constexpr int kFirstStep = 7007002;
constexpr int kPreview = 90000;

// The reply doesn't say what kind of growth was asked for. send therefore notes it in steps_,
// isSummon_ and before_, and hear reads them to choose what to celebrate.
class HeroStars : public HeroGrowth {
public:
    using HeroGrowth::HeroGrowth;

    bool press(Node& button) override
    {
        const int tag = button.tag();
        // Both actions are handed to settle as callbacks, so they may run later than the press.
        // That is why evolve checks popup and hero again.
        if (tag == kEvolve)
            screen.settle([this] { evolve(); });
        else if (tag == kSources)
            screen.settle([this] { showSources(); });
        // The step buttons are claimed too, though nothing happens here: their preview follows the
        // press and release events set up in showIn.
        return tag == kEvolve || tag == kSources || (tag >= kFirstStep && tag < kFirstStep + kSubStars);
    }

    bool meet(int) override
    {
        const Stones stones = stonesOf(screen.heroId());
        // A summon needs the stones of the whole star, next.total, while evolve is content with
        // next.needed for the coming steps. With too few, the places to find them are shown
        // instead.
        if (stones.owned < stones.next.total) {
            showSources();
            return true;
        }
        screen.pushMessage("PopupOkCancel.xml", "GoCharacterSummon_PopupOkCancel.xml",
            ui::words("ui.PopupText.CharacterSummon", stones.next.money), {ui::kPopupClose, ui::kPopupOk});
        // The money is captured by value, since stones is gone by the time OK is pressed.
        screen.onPopup(ui::kPopupOk, [this, money = stones.next.money] {
            if (screen.canPayOrOffer({POINT_GAME_MONEY, money, 0}))
                send();
        });
        return true;
    }

    void showIn(Node&) override
    {
        // Each button carries its step, counted from 1, which preview gets back as its second
        // argument.
        Node* row = screen.subStarRow();
        for (int step = 1; step <= kSubStars; ++step)
            if (auto* button = ui::find<CustomActionButton>(row, {kFirstStep + step - 1}))
                button->setActionData(
                    step, &screen, [this](int event, int of, CustomActionButton*) { preview(event, of); });
        showOwnedStones();
    }

    void comeBack() override { showOwnedStones(); }

    void hear(const Packet& packet) override
    {
        // Refusals are ignored here; a first value of 1 means success.
        if (packet.id != reply::HeroEvolved || packet.payloadReader().i32(0) != 1)
            return;
        screen.heroesChanged();
        screen.updateCharacterInfoPopup();
        // With the info popup on top the hero was already there and has grown by sub-stars or by a
        // star. Otherwise only a summon has something to present, whose hero id stands at offset
        // 4.
        if (screen.isTopPopup(CharacterListLayer::kInfoPopup)) {
            if (steps_ > 0)
                showNewSubStars(screen, before_, steps_);
            else
                showNewStar(screen, before_);
        } else if (isSummon_) {
            presentNewHero(screen, packet.payloadReader().i32(4));
        }
        screen._refreshRightTopNoty();
    }

private:
    struct Stones {
        int item = 0;
        int owned = 0;
        EvolutionParam next;
    };
    // The player fills item, owned and next through references. A next.total below 1 is treated by
    // the callers as no further star.
    static Stones stonesOf(int hero)
    {
        Stones out;
        AbsLayer::player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(hero, out.item, out.owned, out.next);
        return out;
    }

    void evolve()
    {
        const Stones stones = stonesOf(screen.heroId());
        if (!screen.infoPopup() || !screen.hero() || stones.next.total < 1)
            return;
        if (stones.owned < stones.next.needed)
            return screen.say(ui::words("ui.Error.2"));
        // A step that costs no gold is sent without asking.
        if (stones.next.money < 1)
            return send();
        screen.pushMessage("PopupOkCancel.xml", "GoCharacterEvolution_PopupOkCancel.xml",
            ui::words("ui.PopupText.CharacterEvoution", stones.next.money), {ui::kPopupClose, ui::kPopupOk});
        screen.onPopup(ui::kPopupOk, [this, money = stones.next.money] {
            if (screen.canPayOrOffer({POINT_GAME_MONEY, money, 0}))
                send();
        });
    }

    // Notes the state before the request goes out, because by the time of the reply the player
    // holds the grown hero and the old values are gone. A star up is noted as 0 steps.
    void send()
    {
        const EvolutionParam next = stonesOf(screen.heroId()).next;
        steps_ = next.starUp > 0 ? 0 : next.subStarSteps;
        isSummon_ = !screen.hero();
        before_ = heroStats(screen.heroId());
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_EVOLUTION(screen.heroId());
    }

    // --- What a step would give, while it is held

    void preview(int event, int step)
    {
        Node* box = ui::find(screen.infoPopup(), {kPreview});
        if (event == CustomActionButton::Released)
            return ui::hide(box, {});
        const ST_Character* hero = screen.hero();
        // The step counts and stone needs belong to the star that the hero has now.
        const auto* star =
            hero ? AbsLayer::player()->GetCharacterInfoMgr()->GetCharacterEvolutionInfo(hero->star) : nullptr;
        if (event != CustomActionButton::Pressed || !box || !star)
            return;
        ui::show(box, {});
        // The last step of a star completes the next one, so its picture is shown in place of the
        // step number; isNextStar then adds 1 to the star in the file name.
        const bool isNextStar = step == star->subStarSteps;
        ui::show(box, {8001}, isNextStar);
        ui::show(box, {8000}, !isNextStar);
        ui::show(box, {9000}, !isNextStar);
        ui::setPicture(box, {isNextStar ? 8001 : 8000},
            text::format("Kelda/image/mask/icon_character_star%d.png", hero->star + isNextStar));
        ui::setText(box, {9000}, text::format("%d%s", step, ui::words("ui.collection.title.step")));

        // Sums what is missing from the current sub-star up to this step. At sub-star 1, step 3
        // adds entries 1 and 2, for example 10 + 20 = 30; a step already reached gives 0. The cap
        // keeps the index inside the array.
        int stones = 0;
        for (int i = hero->subStar; i < std::min(step, kSubStars); ++i)
            stones += star->ssSubNeedSoulCount[i];
        ui::setText(box, {9001}, text::format("(%s : %d)", ui::words("ui.need.soulstone"), stones));
        showGainsOf(*box, step);
    }

    // Values a copy of the hero with the sub-star set to this step and lists what is greater than
    // now, so the real hero isn't touched.
    void showGainsOf(Node& box, int step) const
    {
        ST_Character grown = *screen.hero();
        grown.subStar = static_cast<std::uint8_t>(step);
        const HeroStats now = heroStats(*screen.hero());
        const HeroStats then = heroStats(grown);
        std::string names;
        std::string values;
        // Names and values go to two labels side by side. Both get the same separator each time,
        // which keeps a gain on the line of its name.
        const auto tell = [&](int index, const std::string& gain) {
            const char* gap = names.empty() ? "" : " \n";
            names += gap + statName(index);
            values += gap + gain;
        };
        // Growth comes first; its names follow those of the stats, hence STAT_COUNT + i.
        for (int i = 0; i < 3; ++i)
            if (then.growth[i] > now.growth[i])
                tell(STAT_COUNT + i, text::format("+%0.1f", then.growth[i] - now.growth[i]));
        for (int i = 0; i < STAT_COUNT; ++i)
            if (then.stats[i] > now.stats[i])
                tell(i, withoutZeros(text::format("+%0.2f", then.stats[i] - now.stats[i])));
        ui::setText(&box, {9002}, names);
        ui::setText(&box, {9003}, values);
    }

    // --- Where soul stones come from

    void showSources()
    {
        const Stones stones = stonesOf(screen.heroId());
        const ST_CharacterInfo* info = AbsLayer::player()->GetCharacterInfoMgr()->GetCharacterInfo(screen.heroId());
        if (!info)
            return;
        // The count is left out when there is no further star to collect for.
        openSoulStoneSources(screen, *info, stones.item,
            stones.next.total > 0 ? text::format("(%d/%d)", stones.owned, stones.next.total) : "");
    }

    void showOwnedStones()
    {
        const Stones stones = stonesOf(screen.heroId());
        // Writes only while the sources popup is on top, since popupRoot would otherwise belong to
        // some other popup.
        if (screen.isTopPopup(kSoulStonePopup) && stones.next.total > 0)
            ui::setText(screen.popupRoot(), {10000, 9001}, text::format("(%d/%d)", stones.owned, stones.next.total));
    }

    HeroStats before_; // as it was when the request was sent
    bool isSummon_ = false;
    int steps_ = 0; // that it gives; 0: a star
};

}

// Hands out the file's local class as a HeroGrowth.
std::unique_ptr<HeroGrowth> makeHeroStars(CharacterListLayer& screen)
{
    return std::make_unique<HeroStars>(screen);
}
