// The pages of the mysterious forest and what changes on them by the second.
#include "GameContext.h"
#include "data/Lookup.h"
#include "data/MysteriousForestInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/challenge/MysteriousForestLayer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kTurner = 500000;
// The layout's row of page signs is walked this far; a page beyond it would have no sign.
constexpr int kMostPages = 6;
constexpr int kPoint = 1200; // seconds for one point of stamina
// Waiting fills stamina no further than this, yet it can stand higher, and updateStamina then
// changes its colour.
constexpr int kFull = 30;
constexpr const char* kEffects = "e/mysteriousforest_reward.xml";

constexpr engine::Color3 kBlue{90, 170, 255};
constexpr engine::Color3 kRed{255, 90, 80};
constexpr engine::Color3 kYellow{255, 255, 0};
constexpr engine::Color3 kGold{238, 184, 28};

// The inverse of kTreeCodes. A code it does not know gives 0, by which addPage tells that there is
// no tree.
int sizeOfTree(int code)
{
    return code == 1 ? 1 : code == 3 ? 2 : code == 10 ? 3 : 0;
}

// A span of time split for display. Negative spans become 0, so an overdue countdown rests at
// 00:00:00, and hours do not wrap at 24. For 3725 seconds the parts are 1, 2 and 5, written as
// 01:02:05.
struct Clock {
    explicit Clock(std::int64_t seconds)
        : all(std::max<std::int64_t>(seconds, 0))
    {
    }
    std::int64_t all;
    long hours() const { return static_cast<long>(all / 3600); }
    long minutes() const { return static_cast<long>(all / 60 % 60); }
    long seconds() const { return static_cast<long>(all % 60); }
    std::string after(const std::string& label) const
    {
        return text::format("%s: %02ld:%02ld:%02ld", label, hours(), minutes(), seconds());
    }
};

// Can be null when the label cannot be made; showSpoils then leaves its plaque empty.
engine::RefPtr<engine::Node> number(const std::string& words, engine::Color3 color)
{
    const auto label = engine::BitmapLabel::create("res/f/BM_White_36.fnt", words);
    if (label)
        label->setColor(color);
    return label;
}

std::string treePicture(int type, int size)
{
    return text::format(type == 1 ? "mysteriousgoldtree%d" : "mysteriousgrowtree%d", size);
}

}

// --- The list of pages

void MysteriousForestLayer::addPage(Page::Kind kind, int slot, const Gather& gather)
{
    // A slot without a known tree gets no page, so positions in the list and slot numbers may
    // differ. Any type but 1 is taken for nectar.
    if (const int size = sizeOfTree(gather.tree); size > 0)
        pages_.push_back({kind, slot, gather.type == 1 ? 1 : 2, size});
}

// Rebuilds the list from the player's data, gatherings by slot, then the enemy, then the start,
// and opens the page the goal asks for. Call it whenever one of these comes or goes, because
// current_ is only a position in this list.
void MysteriousForestLayer::updatePageView(Goal goal)
{
    // Comes before the list is built, so that an enemy who is forgotten here gets no page.
    leaveColdTrail();
    pages_.clear();
    const auto& gatherings = player()->forest.gatherSlots;
    for (std::size_t slot = 0; slot < gatherings.size(); ++slot)
        addPage(Page::Gathering, static_cast<int>(slot), gatherings[slot]);
    if (found())
        addPage(Page::Robbery, 0, found()->enemy.gather);
    // A default Page is a start page. As it is added each time, the list is not empty afterwards,
    // which page() depends on.
    pages_.emplace_back();

    // The start page is the fallback when the wanted one is missing. With gatherings in slots 0
    // and 1 and no enemy, the target begins at 2, and ToGathering with slot 1 moves it to 1.
    std::size_t target = pages_.size() - 1;
    for (std::size_t i = 0; i < pages_.size(); ++i)
        if ((goal == ToGathering && pages_[i].kind == Page::Gathering && pages_[i].slot == choice_.slot)
            || (goal == ToRobbery && pages_[i].kind == Page::Robbery))
            target = i;
    // The panels in the turner stay blank and only carry the swipe; what is seen is drawn in the
    // sections of the layout. So it is enough that their number matches the list.
    if (auto* turner = ui::find<engine::PageView>(getView(), {kTurner})) {
        while (turner->pageCount() > static_cast<int>(pages_.size()))
            turner->removePage(turner->pageCount() - 1);
        while (turner->pageCount() < static_cast<int>(pages_.size()))
            turner->addPage(engine::Panel::create({turner->width(), turner->height()}));
        turner->scrollTo(static_cast<int>(target), 0);
    }
    drawPageviewAtIndex(static_cast<int>(target));
}

const MysteriousForestLayer::Page& MysteriousForestLayer::page() const
{
    // Needs a list with current_ inside it. While updatePageView is shortening the list, current_
    // may still point past its end until drawPageviewAtIndex sets it.
    return pages_[static_cast<std::size_t>(current_)];
}

const MysteriousForestLayer::Gather* MysteriousForestLayer::gatherOf(const Page& page) const
{
    // Look at the page's kind as well: start and robbery pages have slot 0 too, and would give the
    // player's first gathering.
    return entryAt(player()->forest.gatherSlots, page.slot);
}

MysteriousForestLayer::Node* MysteriousForestLayer::section() const
{
    // The order of Page::Kind is tied to the layout: Start is section 10000, Gathering 20000 and
    // Robbery 30000.
    return ui::find(getView(), {10000, (page().kind + 1) * 10000});
}

bool MysteriousForestLayer::isTurningBlocked() const
{
    // Loot that waits to be taken holds the player on its page, but the start page can still be
    // left.
    return spoils_ || isWaiting_ || (page().kind != Page::Start && isLootPending());
}

void MysteriousForestLayer::turnPage(int step)
{
    const int target = current_ + step;
    // Tested here as well, because the arrows are only switched off at the next redraw.
    if (isTurningBlocked() || target < 0 || target >= static_cast<int>(pages_.size()))
        return;
    if (auto* turner = ui::find<engine::PageView>(getView(), {kTurner}))
        turner->scrollTo(target, 0);
    drawPageviewAtIndex(target);
}

void MysteriousForestLayer::drawPageviewAtIndex(int index)
{
    if (index < 0 || index >= static_cast<int>(pages_.size()))
        return;
    current_ = index;
    // Makes the slot of the page being looked at the chosen one, so that a later ToGathering comes
    // back to it.
    if (page().kind == Page::Gathering)
        choice_.slot = static_cast<std::uint8_t>(page().slot);
    ui::showOnly(getView(), {10000}, (page().kind + 1) * 10000, {10000, 20000, 30000});
    if (page().kind == Page::Start) {
        ui::setMaskPicture(getView(), {10000, 8000}, "Kelda/ko/image/mask/txt_title_mysteriousforest");
    } else {
        const std::string tree = treePicture(page().type, page().size);
        ui::setMaskPicture(getView(), {10000, 8000}, "Kelda/ko/image/mask/txt_title_" + tree);
        ui::setMaskPicture(section(), {8000}, "Kelda/image/mask/" + tree);
    }
    const int last = static_cast<int>(pages_.size()) - 1;
    ui::show(getView(), {20000, 5007002}, current_ > 0);
    ui::show(getView(), {20000, 5007003}, current_ < last);
    showIndicators();
    schedule_updateData();
}

void MysteriousForestLayer::showIndicators()
{
    constexpr float distance = 56;
    // The row is laid out for six signs, 56 apart. Each missing one shifts it by half that
    // distance: three pages give 640 + 28 * 3 = 724.
    if (Node* signs = ui::find(getView(), {20000, 60000})) // in the middle, however many there are
        signs->setX(640 + distance / 2 * static_cast<float>(kMostPages - static_cast<int>(pages_.size())));
    for (int place = 0; place < kMostPages; ++place) {
        Node* sign = ui::find(getView(), {20000, 60000, (place + 1) * 10000});
        const bool isShown = place < static_cast<int>(pages_.size());
        ui::show(sign, {}, isShown);
        if (!isShown)
            continue;
        const Page& shown = pages_[static_cast<std::size_t>(place)];
        // Sign 0 is the start, 1 and 2 are gold and nectar being gathered, 3 and 4 are gold and
        // nectar to rob. The open page also gets its second sign, five tags higher: for nectar to
        // rob, 8004 and 8009.
        const int kind = shown.kind == Page::Start ? 0 : (shown.kind == Page::Gathering ? 0 : 2) + shown.type;
        for (int i = 0; i < 5; ++i) {
            ui::show(sign, {8000 + i}, i == kind);
            ui::show(sign, {8005 + i}, i == kind && place == current_);
        }
    }
}

// --- Each second

void MysteriousForestLayer::schedule_updateData()
{
    // Also called straight from replies, which may come before the first list is built, and page()
    // must not be used until then.
    if (!player() || pages_.empty())
        return;
    ui::show(getView(), {20000, 8000}, unseenAttacks_ != 0);
    for (const int button : {5007002, 5007003})
        ui::enable(getView(), {20000, button}, !isTurningBlocked());
    // Swiping follows the same rule as the arrows, and also stops while a popup lies over the
    // page.
    if (auto* turner = ui::find<engine::PageView>(getView(), {kTurner}))
        turner->setTouchEnabled(!isTurningBlocked() && popupCount() == 0);
    updateStamina();
    updateStaminaPanel();
    // Kept last, because updateRobbery may rebuild the list and so call this method again. That
    // second pass lands on the start page, where it ends.
    switch (page().kind) {
    case Page::Start:
        return updateStart();
    case Page::Gathering:
        return updateGathering();
    case Page::Robbery:
        return updateRobbery();
    }
}

void MysteriousForestLayer::updateStamina()
{
    const int stamina = player()->GetCurrentMysteriousForestStamina();
    ui::setText(getView(), {30000, 9000}, std::to_string(stamina));
    ui::setText(getView(), {30000, 9001}, text::format("/%d", kFull));
    ui::setColor(getView(), {30000, 9000}, stamina > kFull ? engine::Color3{0, 255, 60} : ui::kWhite);
    // The last number shown is kept in the hub and not in the layer, so the label jumps only when
    // the stamina has changed, even if the screen was left in between.
    if (stamina == hub().getOldMysteriousforestStamina())
        return;
    hub().setOldMysteriousforestStamina(stamina);
    if (Node* label = ui::find(getView(), {30000, 9000}))
        label->run(engine::sequence({engine::scaleTo(0.2f, 1, 1.5f), engine::scaleTo(0.1f, 1, 1)}));
}

void MysteriousForestLayer::updateStaminaPanel()
{
    Node* panel = ui::find(getView(), {40000});
    if (!panel || !panel->visible())
        return;
    // Done before the values are read, because both countdowns below are reckoned from stored and
    // start.
    player()->UpdateMysteriousForestStamina();
    const RegenClock& stamina = player()->purse.forestStamina;
    const std::time_t now = Player::getCurrentTimeT();
    // The clock line shows the device's local time, while the countdowns use the game's time; the
    // two need not agree.
    const std::time_t device = std::time(nullptr);
    const std::tm* local = std::localtime(&device);
    const bool isFull = stamina.stored >= kFull;
    const CMysteriousForestInfoMgr* tables = player()->GetMysteriousForestInfoMgr();
    ui::setText(panel, {9000},
        Clock(local->tm_hour * 3600 + local->tm_min * 60 + local->tm_sec)
            .after(ui::words("ui.mysteryforest.meat.current")));
    ui::setText(panel, {9001},
        text::format("%s: %d / %d", ui::words("ui.mysteryforest.meat.charge.count"),
            player()->forest.staminaChargeCount, tables ? int{tables->GetMaxStaminaRefillStep()} : 0));
    // Time to the next point: if the current one began 300 seconds ago, 1200 - 300 = 900 is left,
    // shown as 00:15:00.
    ui::setText(panel, {9002},
        Clock(isFull ? 0 : stamina.start - now + kPoint).after(ui::words("ui.mysteryforest.meat.remain.time")));
    // Time until full: with 27 stored and the same 300 seconds gone, 3 * 1200 - 300 = 3300, shown
    // as 00:55:00.
    ui::setText(panel, {9003},
        Clock(isFull ? 0 : stamina.start - now + (kFull - stamina.stored) * kPoint)
            .after(ui::words("ui.mysteryforest.meat.charge.time")));
    ui::setText(panel, {9004},
        text::format(
            "%s: %d%s", ui::words("ui.mysteryforest.meat.charge.gap"), kPoint / 60, ui::words("ui.time.minute")));
}

bool MysteriousForestLayer::onChildTouchBegan(const engine::Touch& touch)
{
    const Node* stamina = ui::find(getView(), {30000});
    if (stamina && popupCount() == 0 && layouts().topSceneTag() == SCENE_MYSTERIOUS_FOREST
        && engine::ScrollView::isHit(stamina, touch)) {
        // Shown before it is filled, since updateStaminaPanel passes over a hidden panel. The
        // timer keeps it current while the finger stays down.
        ui::show(getView(), {40000});
        updateStaminaPanel();
    }
    return true;
}

void MysteriousForestLayer::onChildTouchEnded(const engine::Touch&)
{
    ui::hide(getView(), {40000});
}

void MysteriousForestLayer::updateStart()
{
    ui::setNumber(section(), {30000, 9000}, player()->GetMysteriousForest_EnemySearch_Fee());
    bool canStart = false;
    for (int slot = 0; slot < kForestSlots; ++slot)
        canStart = canStart || player()->CanGahterStart(slot);
    // One free slot is enough for all four gathering buttons. The search buttons between them,
    // 2007004 and 2007007, are left as they are.
    for (const int button : {2007002, 2007003, 2007005, 2007006})
        ui::enable(section(), {button}, canStart);
}

void MysteriousForestLayer::updateGathering()
{
    const Gather* gather = gatherOf(page());
    if (!gather)
        return;
    const bool isGold = page().type == 1;
    const int running = isGold ? 40000 : 50000;
    const int finished = isGold ? 60000 : 70000;
    const std::time_t now = Player::getCurrentTimeT();
    // Spoils hold the finished look until they have played, even if the record has changed under
    // them by then.
    const bool isFinished = spoils_ || gather->endTime <= now;
    ui::showOnly(section(), {}, isFinished ? finished : running, {40000, 50000, 60000, 70000});
    ui::show(section(), {3007002}, !isFinished);
    const std::string motion = isGold ? "mysteriousforest_reward_gold" : "mysteriousforest_reward_potion";
    Node* stage = ui::find(section(), {finished, 8000});
    for (const int button : {3007005, 3007006})
        ui::show(section(), {finished, button}, !spoils_);
    if (spoils_)
        return showSpoils(stage, motion + "_get",
            {number(std::to_string(spoils_->amount), isGold ? kGold : kYellow),
                number(std::to_string(spoils_->crystals), kBlue), number(std::to_string(spoils_->summonStones), kRed)});

    // The rest of the time that a robber has settled is in `gathered` already.
    Gather unsettled = *gather;
    // Cleared in a copy, so that the settled part is added once and not multiplied: 300 settled
    // and 100 gathered since, with a multiplier of 2, make 300 + 2 * 100 = 500.
    unsettled.gathered = 0;
    // The float is clamped before the cast, because a value beyond the range of int has no defined
    // result. The time is capped at the end, so a finished gathering grows no further.
    const int amount = static_cast<int>(std::clamp(float{gather->gathered}, 0.F, 2e9F))
        + gather->multiplier
            * static_cast<int>(gatheredUntil(unsettled, std::min<std::time_t>(now, int{gather->endTime})));
    // Crystals and summon stones are known only from the answer to collecting, so question marks
    // stand in their places until then.
    if (isFinished)
        return showSpoils(stage, motion,
            {number(std::to_string(amount), isGold ? kGold : ui::kGreen), number("?", kBlue), number("?", kRed)},
            "gather_finish");
    ui::setNumber(section(), {running, 9000}, amount);
    // The same rounding as in showOwnTeam; keep the two alike, or the popup and the page will show
    // different yields.
    ui::setText(section(), {running, 9001},
        ui::words("ui.mysteryforest.per.time",
            gather->multiplier * static_cast<int>(0.05 + 60 * double{gather->yieldPerMinute})));
    const Clock left(gather->endTime - now);
    ui::setText(section(), {running, 9002},
        ui::words(isGold ? "ui.mysteryforest.gold.time" : "ui.mysteryforest.grow.time", left.hours(), left.minutes()));
}

void MysteriousForestLayer::updateRobbery()
{
    // Spoils or loot keep the page open even after the deadline. Otherwise the enemy is gone: his
    // popup closes, and a result noted from the team screen is dropped with him. The null test
    // must stand before isTrailCold, which reads the record.
    if (!spoils_ && !isLootPending() && (!found() || isTrailCold())) {
        closePopupNamed("MysteriousForestRobDeckInfoPopup.xml");
        returnKind_ = -1;
        return updatePageView(ToStart);
    }
    const bool isGold = page().type == 1;
    // Three looks follow from this: 10000 with nothing won yet, 20000 with loot to receive, 30000
    // with the spoils playing. Once won, the 0 matches neither preview, so both are hidden.
    const bool isWon = spoils_ || isLootPending();
    const int preview = isGold ? 40000 : 50000;
    ui::setNumber(section(), {9000}, player()->GetMysteriousForest_EnemySearch_Fee());
    ui::showOnly(section(), {}, isWon ? 0 : preview, {40000, 50000});
    ui::showOnly(section(), {20000}, spoils_ ? 30000 : isWon ? 20000 : 10000, {10000, 20000, 30000});
    const std::string motion = isGold ? "mysteriousforest_robreward_gold_" : "mysteriousforest_robreward_potion_";
    if (spoils_) {
        const bool areCrystals = spoils_->crystals > 0;
        return showSpoils(ui::find(section(), {20000, 30000, 8000}),
            motion + (areCrystals ? "crystal_get" : "sstone_get"),
            {number(std::to_string(spoils_->amount), isGold ? kYellow : ui::kGreen),
                number(std::to_string(areCrystals ? spoils_->crystals : spoils_->summonStones),
                    areCrystals ? kBlue : kRed)});
    }
    // Won without spoils means that loot is pending, so found() is not null here. Further down it
    // is not null either, because the test at the top has already sent that case away.
    if (isWon) {
        const bool areCrystals = found()->bonusKind == POINT_CRYSTAL;
        return showSpoils(ui::find(section(), {20000, 20000, 8000}), motion + (areCrystals ? "crystal" : "sstone"),
            {number(std::to_string(found()->robbedAmount), isGold ? kYellow : ui::kGreen),
                number(std::to_string(found()->bonusValue), areCrystals ? kBlue : kRed)},
            "rob_win");
    }
    const Gather& gather = found()->enemy.gather;
    const std::time_t now = Player::getCurrentTimeT();
    const Clock left(gather.robDeadline - now);
    ui::setNumber(section(), {preview, 9000}, GetAvailableStealValue(gather, now));
    ui::setText(section(), {preview, 9001},
        ui::words("ui.mysteryforest.rob.time", left.hours(), left.minutes(), left.seconds()));
}

// An effect with a title waits to be taken home; the others play once, and then the screen goes on.
void MysteriousForestLayer::showSpoils(
    Node* stage, const std::string& motion, const std::vector<engine::RefPtr<Node>>& labels, const char* title)
{
    // The stage's name remembers what is playing, so the redraw each second neither restarts it
    // nor sets a second timer. For the same reason new labels do not reach a motion that already
    // runs.
    if (!stage || stage->name() == motion)
        return;
    stage->removeAll();
    stage->setName(motion);
    float length = 0;
    // Only startEffect sets the length. The loops leave it at 0, which does not matter, as they
    // return before the timer.
    const auto effect = title ? effects().startLoop(kEffects, motion) : effects().startEffect(kEffects, motion, length);
    if (effect) {
        // The first label goes to the child with tag 1, the second to tag 2 and so on; an effect
        // may lack some of them.
        for (std::size_t slot = 0; slot < labels.size(); ++slot)
            if (Node* plaque = effect->childByTag(static_cast<int>(slot) + 1); plaque && labels[slot]) {
                labels[slot]->setPosition(plaque->width() / 2, plaque->height() / 2);
                plaque->add(labels[slot]);
            }
        stage->add(effect);
    }
    if (title) {
        if (const auto words = effects().startLoop(kEffects, title)) {
            words->setPosition(0, 300);
            words->setScale(0.75f);
            stage->add(words);
        }
        return;
    }
    // Keeps the stage alive until the timer has run.
    const engine::RefPtr<Node> shown(stage);
    once("spoils", length, [this, shown](float) {
        shown->removeAll();
        // Without this the next spoils with the same motion would be taken for one still playing.
        shown->setName("");
        // Cleared before the list is rebuilt, because leaveColdTrail does not let go of a robbed
        // enemy while there are spoils.
        spoils_.reset();
        updatePageView(ToStart);
        // Last of all, since it may close the scene or begin a search, and both should find the
        // loot dealt with.
        if (const auto next = std::exchange(next_, nullptr))
            next();
    });
}
