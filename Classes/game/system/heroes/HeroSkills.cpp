// The skills of a hero: what they do, and raising them for gold. Chosen levels show at once; the server is told when
// the player leaves the hero or can't go on.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/Contents.h"
#include "data/SkillInfoMgr.h"
#include "engine/widget/Widgets.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/CustomScale9GridSprit.h"
#include "ui/NodeTools.h"

#include <array>
#include <optional>

namespace {

using engine::Node;

// Tags that press tells apart. A tap on kExplain does nothing there, because the explanation
// follows the press and release events that fillSkill hooks up.
constexpr int kRaise = 4007002;
constexpr int kExplain = 4007004;
constexpr int kBuyPoints = 5007008;
constexpr int kPane = 40000;
constexpr int kSkillTable = 510000;
constexpr int kDescription = 50000;
constexpr int kToast = 60000;
// Length of one refill period; showPoints counts down within it, from 05:00 to 00:01.
constexpr int kSecondsPerPoint = 300;

constexpr engine::Color3 kDim{100, 100, 100};
constexpr engine::Color3 kUnmet{255, 128, 112};
constexpr engine::Color3 kMet{0, 222, 0};
constexpr engine::Color3 kTooDear{255, 128, 112};

// The highest level that a skill may reach: the hero's own level shifted by the slot's limit and
// by the bonus for the stars. At hero level 20, a limit of -5 and a bonus of 2 give 17; at hero
// level 1 the same rule gives -2, which becomes 1. A star outside 1 to kHeroStars has no entry in
// the bonus array, so the hero's level alone counts.
int topLevel(const ST_Character& hero, const ST_SkillLevelInfo& rule)
{
    const bool hasStars = hero.star >= 1 && hero.star <= kHeroStars;
    const int plus = hasStars ? rule.ssSkillLevelLimit + rule.ssSkillLevelLimitPlus_Star[hero.star - 1] : 0;
    return std::max(1, hero.level + plus);
}

// The hero type that a hero is strong against.
std::string counterType(int heroType)
{
    // Indexed by the hero's own type, so the entry is the opponent's type: 0 leads to Agility, 1
    // to Power and 2 to Intelligence. A type out of range gives an empty string.
    constexpr const char* names[] = {"ui.StatText.Agility", "ui.StatText.Power", "ui.StatText.Intelligence"};
    return heroType >= 0 && heroType < 3 ? ui::words(names[heroType]) : "";
}

// Fills the localized pattern with the skill's values at this level. Number and order of the
// arguments depend on which of the first two effects have a script value and on whether one works
// against a type, so every branch must agree with the placeholders in the texts that reach it.
std::string description(const Player& player, int heroId, const ST_SkillInfo& skill, int level, int levelLimit)
{
    const std::string pattern = ui::localized(skill.cstrEngScript2Name);
    const auto value = [&](int effect) -> double {
        return player.Get_skillScriptValue(skill.slSkillUniqueNumber, level, effect);
    };
    const auto isTold = [&](int effect) { return skill.effects[effect].ucScriptValue != 0; };
    const auto isAgainstType = [&](int effect) {
        const int type = skill.effects[effect].strValueType;
        return type == kSkillValueTypeOfStat[STAT_DAMAGE_PLUS_PERCENT_COUNTER_TYPE]
            || type == kSkillValueTypeOfStat[STAT_ENEMY_DAMAGE_MINUS_PERCENT_COUNTER_TYPE];
    };
    // Such a skill works up to a certain level, which is told after the values. It is topLevel
    // turned round without the stars: skill level 10 with a limit of -5 reaches level 15, capped
    // at the number of hero levels that exist.
    if (skill.ucLevelCondition == 1) {
        const double upTo =
            std::min<int>(player.GetCharacterInfoMgr()->GetCharacterLevelInfoCount(), level - levelLimit);
        return !isTold(0) ? text::format(pattern, upTo)
            : !isTold(1)  ? text::format(pattern, value(0), upTo)
                          : text::format(pattern, value(0), value(1), upTo);
    }
    // Without values the pattern is returned as it stands and doesn't pass through format.
    if (!isTold(0))
        return pattern;
    // The type's name goes directly before the value it belongs to. When the first effect is
    // against a type the second isn't asked, so the name is told once at most.
    const std::string type = counterType(player.characters().GetType(heroId));
    if (!isTold(1))
        return isAgainstType(0) ? text::format(pattern, type, value(0)) : text::format(pattern, value(0));
    if (isAgainstType(0))
        return text::format(pattern, type, value(0), value(1));
    return isAgainstType(1) ? text::format(pattern, value(0), type, value(1))
                            : text::format(pattern, value(0), value(1));
}

// Erases each ".00", since a description can hold several numbers: "5.00 and 7.50" becomes "5 and
// 7.50". The loop ends because every round shortens the text.
std::string withoutZeroDecimals(std::string text)
{
    for (std::size_t at; (at = text.find(".00")) != std::string::npos;)
        text.erase(at, 3);
    return text;
}

// Runs when the pane is shown, once a second after that and after each raise, so it reads
// everything afresh and bears a missing player.
void showPoints(Node& pane)
{
    const Player* player = AbsLayer::player();
    if (!player)
        return;
    const int points = player->GetCurrentSkillPoint();
    const int most = player->GetMaxSkillPoint();
    ui::setText(&pane, {9000}, text::format("%d/%d", points, most));
    ui::show(&pane, {kBuyPoints}, points == 0);
    // Seconds until the running period ends. With a start 700 seconds ago, 700 % 300 is 100 and
    // 200 are left, shown as (03:20). A clock that is behind the start counts as no time passed,
    // which keeps the result within 1 to 300.
    const std::time_t start = player->purse.skillPoint.start;
    const std::time_t left =
        kSecondsPerPoint - std::max<std::time_t>(0, Player::getCurrentTimeT() - start) % kSecondsPerPoint;
    // Nothing is counted down when the points are full or no start is known.
    const bool isRefilling = points < most && start > 0;
    ui::setText(&pane, {9001}, isRefilling ? text::format("(%02d:%02d)", left / 60, left % 60) : "");
}

// Chosen levels are collected in added_ and their total price in price_; the two must change and
// be cleared together. While sent_ is set a request is under way and raise refuses further levels,
// so that added_ stays what the server was told.
class HeroSkills : public HeroGrowth {
public:
    using HeroGrowth::HeroGrowth;

    void showIn(Node& info) override
    {
        Node* pane = ui::find(&info, {kPane});
        if (!pane || !screen.showsSkills())
            return;
        showPoints(*pane);
        // The timer renews only the points and the countdown; the skills are filled again when
        // something about them changes.
        pane->every("skillPoints", 1, [pane](float) { showPoints(*pane); });
        fillSkills(*pane);
    }

    bool press(Node& button) override
    {
        switch (button.tag()) {
        case kRaise:
            raise(ui::rowOf(&button));
            return true;
        case kExplain: // while it is held
            return true;
        case kBuyPoints:
            offerPoints();
            return true;
        default:
            return false;
        }
    }

    // Returns false when nothing is chosen or under way, and the caller can go on by itself.
    // Otherwise goOn is kept and runs after the reply, even after a refusal, so that the player is
    // never stuck on this hero.
    bool holdsBack(const std::function<void()>& goOn) override
    {
        if (!hasChosen() && !sent_)
            return false;
        send(goOn, true);
        return true;
    }

    // Drops the choice without telling the server. The stored continuation goes too, so a reply
    // that still comes has nothing to go on with.
    void forget() override
    {
        added_ = {};
        price_ = 0;
        sent_.reset();
    }

    void hear(const Packet& packet) override
    {
        const bool isAccepted = packet.payloadReader().i32(0) == 1;
        if (packet.id == reply::SkillsRaised)
            onRaised(isAccepted);
        if (packet.id == reply::SkillPointsBought && isAccepted) {
            // The count already includes the purchase just made, hence the - 1: offerPoints asked
            // for the price at count 2, now the count is 3, and 3 - 1 finds the same price again.
            const int price = AbsLayer::player()->GetSkillInfoMgr()->getSkillPointChargePrice(
                AbsLayer::player()->purchases.skillPointChargeCount - 1);
            GameAnalyticsBridge::shareds_psharedGameAnalytics().traceMoneyAcquisition_E_POINT_TYPE_SKILLPOINT(
                price, Player::kSkillPointsPerCharge);
            screen.updateCharacterInfoPopup();
        }
    }

private:
    struct Request {
        // Runs once the reply is in and the popup has been updated.
        std::function<void()> next;
        bool isLeaving; // goes on even when the server refuses
    };

    // The rule hangs on the slot, not on the skill in it. It can be null, and so can skillAt, so
    // both are checked before use.
    const ST_SkillLevelInfo* ruleOf(int slot) const
    {
        return AbsLayer::player()->GetSkillInfoMgr()->GetSkillLevelInfo(static_cast<std::uint8_t>(slot));
    }
    const ST_SkillInfo* skillAt(int slot) const
    {
        const Player& player = *AbsLayer::player();
        return player.GetSkillInfoMgr()->GetSkillInfo(player.Get_character_skillUniqueNumber(screen.heroId(), slot));
    }
    // The hero's own level plus the levels chosen here. Display, price and limit all go through
    // it, which is why a choice shows before the server knows of it. It needs screen.hero() to be
    // set.
    int levelOf(int slot) const { return screen.hero()->skillLevels[slot] + added_[static_cast<std::size_t>(slot)]; }
    // The price of the next step from the level as chosen so far, so it changes with each raise.
    std::int64_t priceOf(int slot) const
    {
        return AbsLayer::player()->GetSkillInfoMgr()->GetSkillLevelUpPrice(
            static_cast<std::uint8_t>(slot), static_cast<std::int16_t>(levelOf(slot)));
    }
    bool hasChosen() const { return added_ != decltype(added_){}; }
    // The player's gold stays untouched until the server has answered, so what is already chosen
    // is taken off here.
    std::int64_t goldLeft() const { return AbsLayer::player()->GetPointValue(POINT_GAME_MONEY) - price_; }

    void fillSkills(Node& pane)
    {
        // The menu's gold number is overwritten only while levels are chosen; otherwise it stays
        // as the screen set it.
        if (price_ > 0)
            ui::setNumber(screen.getMenu(), {10000, 30000, 10000, 10000, 9000}, goldLeft());
        const ST_CharacterInfo* info = AbsLayer::player()->GetCharacterInfoMgr()->GetCharacterInfo(screen.heroId());
        // Capped at kSkillSlots because added_ has no entries beyond that. An unknown hero gets an
        // empty table.
        const int skills = info ? std::min<int>(info->ucExtraSkillCount, kSkillSlots) : 0;
        ui::refillTable(&pane, {kSkillTable}, static_cast<std::size_t>(skills), [this](Node& row, int slot) {
            if (Node* box = ui::find(&row, {10000}); box && screen.hero())
                fillSkill(*box, slot);
        });
    }

    // Shows a skill as open from level 1 and as closed at level 0, switching the parts of the two
    // looks against each other. The hero must exist, which fillSkills checks for each row.
    void fillSkill(Node& box, int slot)
    {
        const ST_SkillInfo* skill = skillAt(slot);
        const ST_SkillLevelInfo* rule = ruleOf(slot);
        if (!skill || !rule)
            return;
        const int level = levelOf(slot);
        const bool isOpen = level >= 1;
        ui::setPicture(&box, {10000, 8000}, text::format("Kelda/image/face/skill_%d.jpg", skill->slSkillUniqueNumber));
        ui::setGrey(&box, {10000, 8000}, !isOpen);
        ui::setText(&box, {9000}, ui::localized(skill->cstrEngName));
        if (auto* icon = ui::find<CustomActionButton>(&box, {kExplain}))
            icon->setActionData(slot, &screen, [this](int event, int of, CustomActionButton*) { explain(event, of); });
        ui::show(&box, {8003}, !isOpen);
        for (const int part : {8000, 8001, kRaise})
            ui::show(&box, {part}, isOpen);
        if (isOpen)
            fillOpen(box, slot, level, topLevel(*screen.hero(), *rule));
        else
            fillClosed(box, *rule);
    }

    void fillOpen(Node& box, int slot, int level, int top)
    {
        // Only the colour tells that the skill can't rise. The button still takes presses, so that
        // raise can say why nothing happens.
        const bool canRise = level < top && screen.check_OpenContents(CONTENTS_SKILLS, 0, nullptr);
        ui::setColor(&box, {kRaise}, canRise ? ui::kWhite : kDim);
        ui::setText(&box, {9001}, text::format("%d/%d", level, top));
        ui::setNumber(&box, {9002}, priceOf(slot));
        // The same comparison as in raise: a price in this colour is one that raise will not
        // accept.
        ui::setColor(&box, {9002}, goldLeft() < priceOf(slot) ? kTooDear : ui::kWhite);
    }

    // Tells what opens the skill, each condition coloured by whether the hero meets it already. A
    // rank of 0 or a star of 1 is no condition and leaves its label alone.
    void fillClosed(Node& box, const ST_SkillLevelInfo& rule)
    {
        const ST_Character& hero = *screen.hero();
        if (const int rank = rule.ucSkillOpenReinforcementRank; rank > 0) {
            const std::string name = ui::localized(text::format("reinforcement.%d", rank));
            ui::setText(&box, {9003}, ui::words("ui.skillopen.reinforcement.condition", name));
            ui::setColor(&box, {9003}, hero.reinforcementRank < rank ? kUnmet : kMet);
        }
        if (const int star = rule.ucSkillOpenEvolutionRank; star > 1) {
            ui::setText(&box, {9004}, ui::words("ui.skillopen.evolution.condition", star));
            ui::setColor(&box, {9004}, hero.star < star ? kUnmet : kMet);
        }
    }

    // --- What a skill does, while its picture is held

    void explain(int event, int slot)
    {
        Node* box = ui::find(screen.infoPopup(), {kDescription});
        // Letting go hides the box before anything else is checked, so it can't stay open when the
        // hero or the tutorial state changed meanwhile.
        if (event == CustomActionButton::Released)
            return ui::hide(box, {});
        const bool isAsked = event == CustomActionButton::Pressed && !tutorial().IsPlayingTutorial();
        const ST_SkillInfo* skill = isAsked && screen.hero() ? skillAt(slot) : nullptr;
        if (!box || !skill || !ruleOf(slot))
            return;
        // Includes chosen levels, so the values match the level in the row. A closed skill shows
        // just its name.
        const int level = levelOf(slot);
        ui::setText(box, {9000}, ui::localized(skill->cstrEngScriptName));
        ui::setText(box, {9001},
            level < 1 ? ""
                      : withoutZeroDecimals(description(
                          *AbsLayer::player(), screen.heroId(), *skill, level, ruleOf(slot)->ssSkillLevelLimit)));
        ui::show(box, {});

        // Heights are read after the texts are set, because they follow from them.
        Node* title = ui::find(box, {9000});
        Node* words = ui::find(box, {9001});
        auto* background = ui::find<engine::Sprite>(box, {8000});
        if (!title || !words || !background)
            return;
        constexpr float gap = 5;
        constexpr float margin = 30;
        constexpr float corner = 20;
        const float top = title->height();
        const float bottom = level < 1 ? 0 : words->height();
        // Centres both texts as one block around 0, taking them as anchored in their middle. A
        // title of 20 and words of 40 are placed at 25 and -15, so they span 35 to 15 and 5 to
        // -35; the background gets 20 + 40 + 30 = 90. For a closed skill the title stands alone at
        // 0.
        title->setY(level < 1 ? 0 : bottom / 2 + gap);
        words->setY(-top / 2 - gap);
        CustomScale9GridSprit::setHeight(background, top + bottom + margin, corner);
        background->setColor(kDim);
    }

    // --- Raising

    void raise(int slot)
    {
        Node* info = screen.infoPopup();
        // The slot's range is tested before ruleOf narrows it to a byte. The contents check comes
        // last and, unlike the one in fillOpen, gets a node for its toast.
        if (sent_ || slot < 0 || slot >= kSkillSlots || !info || !screen.hero() || !ruleOf(slot)
            || !screen.check_OpenContents(CONTENTS_SKILLS, 0, ui::find(info, {kToast})))
            return;
        if (levelOf(slot) >= topLevel(*screen.hero(), *ruleOf(slot)))
            return screen.say(ui::words("ui.CharacterInfo.MaxSkillLevel"));
        // Levels already chosen are sent first, and the offer of gold follows once they are
        // accepted. With nothing chosen it opens at once.
        if (goldLeft() < priceOf(slot)) {
            const auto offerGold = [this] { screen.makeGoChargeGamemoneyPopup(); };
            return hasChosen() ? send(offerGold, false) : offerGold();
        }
        // The price must be added before the level, since priceOf looks at the chosen level. With
        // 100 at level 3 and 120 at level 4, two raises add up to 220; the other way round the
        // first step would cost 120.
        price_ += priceOf(slot);
        ++added_[static_cast<std::size_t>(slot)];
        Node* pane = ui::find(info, {kPane});
        if (pane) {
            showPoints(*pane);
            fillSkills(*pane);
        }
        // Looked up after the refill, so that the effect plays on the row as it is now.
        if (auto* table = ui::find<engine::TableView>(pane, {kSkillTable}))
            screen.showCharacterLevelUpEffect(ui::find(ui::rowContent(table->cell(slot)), {10000, 8002}), 0, false);
        if (AbsLayer::player()->GetCurrentSkillPoint() == 0)
            send([] {}, false);
    }

    // Sends the chosen levels once. If a request is already under way only its continuation is
    // replaced: the levels can't have changed since, and a second packet would ask for them again.
    // The tutorial rests until onRaised.
    void send(std::function<void()> next, bool isLeaving)
    {
        const bool isOnItsWay = sent_.has_value();
        sent_ = Request{std::move(next), isLeaving};
        if (isOnItsWay)
            return;
        tutorial().pauseProc(true);
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_SKILLLEVEL_INCREASE(screen.heroId(), added_);
    }

    void onRaised(bool isAccepted)
    {
        tutorial().resumeProc();
        // Emptied before the continuation runs, so that this may start a new request.
        const auto request = std::exchange(sent_, std::nullopt);
        // Accepted levels are now in the hero's own, and keeping them here would count them twice.
        // A refusal clears them only when the player is leaving; otherwise the choice stays on
        // show.
        if (isAccepted || (request && request->isLeaving)) {
            added_ = {};
            price_ = 0;
        }
        screen.updateCharacterInfoPopup();
        if (request && (isAccepted || request->isLeaving))
            request->next();
    }

    // --- Skill points

    void offerPoints()
    {
        const Player& player = *AbsLayer::player();
        const int bought = player.purchases.skillPointChargeCount;
        const int price = player.GetSkillInfoMgr()->getSkillPointChargePrice(bought);
        screen.pushMessage("PopupOkCancel.xml", "GoChargeSKillPoint_PopupOkCancel.xml",
            ui::words("ui.PopupText.GoChargeSkillPoint", Player::kSkillPointsPerCharge, price, bought),
            {ui::kPopupClose, ui::kPopupOk});
        // The price shown is captured, so the check on OK uses the amount that the player agreed
        // to.
        screen.onPopup(ui::kPopupOk, [this, price] {
            if (screen.canPayOrOffer({POINT_CRYSTAL, price, 0}))
                AbsLayer::hub().ZYRPlayer_PACKET_REQ_SKILLPOINT_CHARGE();
        });
    }

    std::array<std::uint8_t, kSkillSlots> added_{}; // levels that the server doesn't know yet
    std::int64_t price_ = 0; // of all of them
    // Set from the request until its reply.
    std::optional<Request> sent_;
};

}

// The class is local to this file, so this is the way to get one.
std::unique_ptr<HeroGrowth> makeHeroSkills(CharacterListLayer& screen)
{
    return std::make_unique<HeroSkills>(screen);
}
