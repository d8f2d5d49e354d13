/*
 * Runs the forge's screen: tab, hero and table of materials are handled here, and what differs
 * between the works is asked of the ForgeMode behind the open tab. Presses enter through
 * menuCallback(), and what the layer doesn't know goes on to that mode. Replies enter through
 * updateDataOnTop() and reach all modes. The selection is reached through the mode, while
 * materials_ is the layer's copy of what can be chosen. restart() empties the first and rereads
 * the second, and has to follow each change of tab or hero.
 */
#include "game/system/items/ForgeLayer.h"

#include "GameContext.h"
#include "data/Contents.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

#include <numeric>

namespace {

constexpr int kHeroes = 2007002;
// The tabs' tags run on from here in the order of Mode, so 2007006 is DIVIDE.
constexpr int kFirstMode = 2007005;
constexpr int kFirstMaterial = 4007002; // plus and minus of each in turn
constexpr int kFirstHero = 5007002;
constexpr int kSmith = 11007002;
constexpr int kInRow = 5;
constexpr int kBannerPlace = 15;
constexpr const char* kWorkEffect = "e/effect_item_reinforcement.xml";
constexpr const char* kSmithEffect = "e/effect_npc_forge.xml";

// The strongest first; who can't be chosen stands behind.
std::vector<int> heroesFor(const ForgeMode& mode)
{
    const CharacterMgr& owned = AbsLayer::player()->characters();
    // A copy is sorted, so the player's own list keeps its order.
    std::vector<ST_Character> heroes(owned.GetCharacterList(), owned.GetCharacterList() + owned.GetCharacterCount());
    // Level 30 with 4 stars and rank 2 gives 3000 + 40 + 2 = 3042. The level decides as long as
    // the rest stays below 100. Locked heroes get 0 and so sink to the end.
    const auto rank = [&](const ST_Character& hero) {
        return mode.isHeroLocked(hero) ? 0 : hero.level * 100 + hero.star * 10 + hero.reinforcementRank;
    };
    std::stable_sort(heroes.begin(), heroes.end(), [&](const auto& a, const auto& b) { return rank(a) > rank(b); });
    // Ids are handed out because pointers into the copy would dangle after the return.
    std::vector<int> ids;
    for (const ST_Character& hero : heroes)
        ids.push_back(int{hero.id});
    return ids;
}

}

ForgeMode::Node* ForgeMode::panel() const
{
    return forge.panelOf(*this);
}

// The modes must stand in the order of the enum Mode: mode() uses it as an index, and panelOf()
// makes the panel's tag from the place. The layer is still being built when they get their
// reference to it, so their constructors may store it but not call it.
ForgeLayer::ForgeLayer()
    : modes_{makeForgeReinforcement(*this), makeForgeDivide(*this), makeForgeWeapon(*this)}
{
    effects().LoadXML(kWorkEffect);
    effects().LoadXML(kSmithEffect);
}

ForgeLayer::~ForgeLayer()
{
    effects().RemoveXML(kWorkEffect);
    effects().RemoveXML(kSmithEffect);
}

void ForgeLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    constexpr int greetings = 3;
    // Has to come first: the smith's holder and the panels are looked up in the view that this
    // builds.
    buildScreen(view, menu, "ForgeUITest.xml");
    const auto smith = effects().startLoop(kSmithEffect, "effect_npc_forge");
    if (Node* holder = ui::find(view, {10000, 10000, 8000}); holder && smith)
        holder->add(smith);
    // restart() asks the mode for the player's things, so without a player the panels stay
    // unfilled until updateDataOnTop() finds one.
    if (player())
        restart();
    say(engine::random31() % greetings);
    ShowMultiBannerPopup(kBannerPlace, 0, 0);
}

// The place in modes_ gives the tag: the first panel is 10000, the third 30000. The mode must be
// one of this layer's own, since a stranger would be counted as a fourth, 40000.
AbsLayer::Node* ForgeLayer::panelOf(const ForgeMode& mode) const
{
    const auto found =
        std::find_if(modes_.begin(), modes_.end(), [&](const auto& each) { return each.get() == &mode; });
    return ui::find(getView(), {10000, 10000, static_cast<int>(found - modes_.begin() + 1) * 10000});
}

// Looked up by id on each call instead of keeping a pointer, which a reload of the heroes could
// leave behind.
const ST_Character* ForgeLayer::hero() const
{
    return player() ? player()->GetCharacter(heroId_) : nullptr;
}

void ForgeLayer::say(int line)
{
    CNpcChatMgr::getInstance()->UI_setNpcString(CNpcChatMgr::FORGE, line, ui::find(getView(), {10000, 10000, 9009}));
}

void ForgeLayer::toast(const std::string& text)
{
    ui::toast(getView(), {20000}, text);
}

// --- Works

void ForgeLayer::chooseMode(Mode mode)
{
    // Reinforcement needs no unlocking. The other two tabs share one condition, and a refusal
    // leaves tab, hero and selection as they were.
    if (mode != REINFORCEMENT && !check_OpenContents(CONTENTS_WEAPON_FORGE, 0, ui::find(getView(), {20000})))
        return;
    mode_ = mode;
    // Which heroes are locked depends on the mode, so the choice doesn't carry over to another
    // tab.
    heroId_ = 0;
    restart();
}

void ForgeLayer::restart()
{
    // The order counts: begin() may rely on an empty selection, and materials_ must be new before
    // updateUI(), because the mode's show() draws the table from it.
    mode().selected().clear();
    mode().begin();
    materials_ = mode().materials();
    updateUI();
}

// Back from buying gold the player goes on with what was selected, unless it has gone elsewhere.
void ForgeLayer::refresh()
{
    const auto& chosen = mode().selected();
    // With 5 of an item selected and 4 left, the whole selection is dropped, not cut down to 4. An
    // empty selection passes.
    const bool isThere = std::all_of(chosen.begin(), chosen.end(),
        [](const ST_Item& item) { return player()->GetItemCount(item.itemId) >= item.count; });
    if (!isThere)
        return restart();
    materials_ = mode().materials();
    updateUI();
}

void ForgeLayer::updateUI()
{
    Node* page = ui::find(getView(), {10000, 10000});
    ui::chooseTab(page, {}, kFirstMode, MODES, mode_);
    for (const auto& each : modes_)
        ui::show(panelOf(*each), {}, each.get() == &mode());
    updateTopMenuData(nullptr);
    mode().show();
}

int ForgeLayer::selectedCount() const
{
    const auto& chosen = mode().selected();
    return std::accumulate(
        chosen.begin(), chosen.end(), 0, [](int sum, const ST_Item& item) { return sum + item.count; });
}

// --- Materials

void ForgeLayer::showMaterials(bool visible)
{
    Node* box = ui::find(panelOf(mode()), {40000});
    ui::show(box, {500000}, visible);
    if (!visible)
        return;
    // Rounded up to whole rows: 11 materials make (11 + 4) / 5 = 3 rows. In the last, place 0
    // shows material 10 and the other four slots are hidden. No materials make no rows.
    ui::refillTable(box, {500000}, (materials_.size() + kInRow - 1) / kInRow, [this](Node& row, int index) {
        for (int place = 0; place < kInRow; ++place) {
            const std::size_t material = index * kInRow + place;
            Node* slot = ui::find(&row, {(place + 1) * 10000});
            ui::show(slot, {}, material < materials_.size());
            if (slot && material < materials_.size())
                fillMaterial(*slot, place, material);
        }
    });
}

void ForgeLayer::fillMaterial(Node& box, int place, std::size_t index)
{
    const ST_Item& material = materials_[index];
    const auto& chosen = mode().selected();
    // What isn't in the selection counts as 0 taken.
    const auto taken =
        std::find_if(chosen.begin(), chosen.end(), [&](const ST_Item& item) { return item.itemId == material.itemId; });
    const int count = taken == chosen.end() ? 0 : taken->count;
    const int worth = player()->Get_Item_ReinforcementExp(material.itemId, 1);
    ui::showItem(&box, material.itemId);
    ui::show(&box, {8003}, count > 0);
    // With 3 of 12 selected the label reads "3/12", with none just "12".
    ui::setText(
        &box, {9000}, count > 0 ? text::format("%d/%d", count, int{material.count}) : std::to_string(material.count));
    ui::setText(&box, {9001}, worth > 0 ? text::format("+%d", worth) : "");
    // Sign 0 is plus and 1 is minus. At place 2 that makes the tags 4007006 and 4007007, the same
    // numbers that menuCallback() takes apart.
    for (const int sign : {0, 1})
        if (auto* button = ui::find<CustomActionButton>(&box, {kFirstMaterial + 2 * place + sign})) {
            button->setRepeatTimes(0.3f, 0.06f);
            // The index is captured, not the material, because restart() and refresh() replace
            // materials_; changeMaterial() checks it against the present size. Events other than
            // Repeated are ignored here, while presses with these tags are answered in
            // menuCallback().
            button->setActionData(sign, this, [this, index](int event, int minus, CustomActionButton*) {
                const bool isBusy = getPopup() || hub().getNetDelayedCmd() != 0; // what is asked or sent stays as it is
                if (event == CustomActionButton::Repeated && !isBusy)
                    changeMaterial(index, minus ? -1 : 1);
            });
        }
}

void ForgeLayer::changeMaterial(std::size_t index, int step)
{
    // The mode is asked for a plus alone, so a minus works even when nothing more may be added.
    // mayAdd() may also tell the player why not.
    if (index >= materials_.size() || (step > 0 && !mode().mayAdd()))
        return;
    const ST_Item& material = materials_[index];
    auto& chosen = mode().selected();
    auto taken =
        std::find_if(chosen.begin(), chosen.end(), [&](const ST_Item& item) { return item.itemId == material.itemId; });
    // A first plus enters the material with 0, and the step below makes it 1. A minus on something
    // not selected does nothing.
    if (taken == chosen.end()) {
        if (step < 0)
            return;
        taken = chosen.insert(chosen.end(), {material.itemId, 0});
    }
    // The stack is the limit: at 12 of 12 a plus ends here.
    if (step > 0 && taken->count >= material.count)
        return;
    taken->count = static_cast<std::int16_t>(taken->count + step);
    // An entry that falls to 0 is removed, because the modes take selected().empty() to mean that
    // nothing is chosen. `taken` is invalid from here on.
    if (taken->count <= 0)
        chosen.erase(taken);
    // Just the touched slot is redrawn, not the whole table: index 12 is row 2, place 2. Without a
    // table or row the selection has changed all the same, and the mode still hears of it below.
    auto* table = ui::find<engine::TableView>(panelOf(mode()), {40000, 500000});
    const int place = static_cast<int>(index) % kInRow;
    Node* row = table ? ui::rowContent(table->cell(static_cast<int>(index) / kInRow)) : nullptr;
    if (Node* box = ui::find(row, {(place + 1) * 10000}); row && box)
        fillMaterial(*box, place, index);
    mode().selectionChanged();
}

// --- Heroes

void ForgeLayer::showHeroPicker()
{
    static constexpr engine::Color3 grey{148, 148, 148};
    // Both callbacks below keep their own copy of this order, so a row and place mean the same
    // hero when drawn and when pressed.
    const std::vector<int> heroes = heroesFor(mode());
    pushPopup(mode_ == WEAPON ? "ForgeCharacter_WeaponPopup.xml" : "ForgeCharacterPopup.xml");
    ui::fillTable(popupRoot(), {550000}, (heroes.size() + kInRow - 1) / kInRow, [this, heroes](Node& row, int index) {
        for (int place = 0; place < kInRow; ++place) {
            const std::size_t number = index * kInRow + place;
            Node* box = ui::find(&row, {(place + 1) * 10000});
            // The hero is looked up when the row is drawn; one that no longer exists gets a hidden
            // box, as do places past the end.
            const ST_Character* each = number < heroes.size() ? player()->GetCharacter(heroes[number]) : nullptr;
            ui::show(box, {}, each);
            if (!each)
                continue;
            LayoutManager::makeCharacterBoxUI(
                box, each->id, each->reinforcementRank, each->star, each->level, 8000, 8001, 8002, 9000);
            const bool isLocked = mode().isHeroLocked(*each);
            ui::show(box, {8004}, isLocked);
            ui::setText(box, {9001}, mode().heroNote(*each));
            ui::setColor(box, {9001}, isLocked ? grey : ui::kWhite);
        }
    });
    for (int place = 0; place < kInRow; ++place)
        inPopup(kFirstHero + place, [this, heroes, place](Node* sender) {
            // Each handler knows its place and gets the row from the button: row 1, place 3 is
            // hero number 8.
            const std::size_t number = ui::rowOf(sender) * kInRow + place;
            const ST_Character* chosen = number < heroes.size() ? player()->GetCharacter(heroes[number]) : nullptr;
            if (!chosen)
                return;
            // The popup stays open, so another hero can be picked at once.
            if (mode().isHeroLocked(*chosen))
                return ui::toast(popupRoot(), {100000}, ui::words("ui.forge.weapon.upgrade.err"));
            heroId_ = chosen->id;
            popPopup(true);
            // Comes after the new id is set, so that begin() and show() already find the new hero.
            restart();
        });
}

// --- Presses and replies

bool ForgeLayer::menuCallback(Node* sender)
{
    constexpr int firstTouch = 10, touches = 2;
    // playEffect() hangs its effect into this holder. While something is in it, presses are
    // swallowed and reported as handled.
    const Node* effect = ui::find(getView(), {10000, 8000});
    if (effect && effect->childCount() > 0)
        return true;
    // For materials the distance from the first tag holds both place and sign: 4007007 is 5 away,
    // so place 2 and, being odd, a minus. In row 1 that is material 7.
    const int tag = sender->tag();
    if (tag == kSmith)
        say(firstTouch + engine::random31() % touches);
    else if (tag == kHeroes)
        showHeroPicker();
    else if (tag >= kFirstMode && tag < kFirstMode + MODES)
        chooseMode(static_cast<Mode>(tag - kFirstMode));
    else if (tag >= kFirstMaterial && tag < kFirstMaterial + 2 * kInRow)
        changeMaterial(static_cast<std::size_t>(ui::rowOf(sender) * kInRow + (tag - kFirstMaterial) / 2),
            (tag - kFirstMaterial) % 2 == 0 ? 1 : -1);
    else
        return mode().press(*sender);
    return true;
}

void ForgeLayer::updateDataOnTop(const Packet* packet)
{
    if (!player())
        return;
    // Without a packet there is no reply to evaluate, so the selection is kept if the bag still
    // covers it.
    if (!packet)
        return refresh();
    // A data load may have changed everything, so the selection isn't even compared.
    if (packet->id == reply::DataLoaded)
        return restart();
    // Closed tabs hear it too, so a reply finds its mode after a change of tab. Each mode has to
    // test the id itself.
    for (const auto& each : modes_)
        each->hear(*packet);
}

// What a lost reply has changed is known again after a whole data load.
bool ForgeLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    constexpr std::uint16_t ours[] = {reply::DataLoad, reply::EquipmentReinforced,
        reply::EquipmentReinforcedForCrystals, reply::SoulStonesDivided, reply::WeaponUpgraded,
        reply::WeaponOptionAdded, reply::WeaponOptionDeleted};
    // For a reply that isn't in the list, false tells the caller that nothing was done here.
    if (std::find(std::begin(ours), std::end(ours), awaitedReply) == std::end(ours))
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}

// --- Effects

void ForgeLayer::playEffect(const std::string& face, const std::string& frame, std::function<void()> done)
{
    constexpr float tail = 0.6f;
    float length = 0;
    sounds().playEffect("s/item_reinforcement.mp3");
    const auto effect = effects().startEffect(kWorkEffect, "item_reinforcement", length);
    Node* holder = ui::find(getView(), {10000, 8000});
    // Without an effect `done` runs at once, because the steps that follow the work, such as the
    // result and restart(), depend on it.
    if (!holder || !effect) {
        if (done)
            done();
        return;
    }
    for (const int tag : {1, 2})
        ui::setPicture(effect, {tag}, face);
    ui::setPicture(effect, {3}, frame);
    holder->add(effect);
    // An effect of 2 seconds calls back after 1.4; one shorter than the tail calls back with a
    // delay of 0.
    once("ForgeLayer::playEffect", std::max(length - tail, 0.f), [done = std::move(done)](float) {
        if (done)
            done();
    });
}

void ForgeLayer::moveGauge(Node* panel, Gauge& gauge, int value, int maximum, int change)
{
    constexpr float blink = 0.02f;
    // 30 of 40 gives 0.75. A maximum of 0 gives an empty bar instead of a division by zero, and
    // values past the maximum stay at 1.
    const float share = maximum > 0 ? std::clamp(static_cast<float>(value) / static_cast<float>(maximum), 0.f, 1.f) : 0;
    if (Node* bar = ui::find(panel, {8002})) {
        const auto to = [](float part) { return engine::scaleTo(blink, part, 1); };
        // A run still under way would pull the bar against the new one.
        bar->stopAll();
        // A gauge not shown before is set without a run, and an unchanged maximum runs straight to
        // the new part. A higher maximum counts as a step up, so the bar fills, empties and then
        // goes to its part; a lower one goes the other way round.
        if (gauge.maximum == 0)
            bar->setScaleX(share);
        else if (gauge.maximum == maximum)
            bar->run(to(share));
        else if (gauge.maximum < maximum)
            bar->run(engine::sequence({to(1), to(0), to(share)}));
        else
            bar->run(engine::sequence({to(0), to(1), to(share)}));
    }
    // Stored even if there is no bar, and before the early return below, so the next call compares
    // with these values.
    gauge = {share, maximum, value};

    auto* label = ui::find<engine::Label>(panel, {9008});
    if (!label || change == 0)
        return;
    // A negative number brings its own minus, so a sign is added just for a rise. The label
    // removes itself after fading.
    const auto floatAway = [&](engine::Point offset, engine::Color3 color) {
        const auto floating =
            engine::Label::create(text::format("%s%d", change > 0 ? "+" : "", change), ui::defaultFont(), 30);
        floating->setColor(color);
        floating->setPosition(label->x() + offset.x, label->y() + offset.y);
        floating->setOpacity(0);
        floating->run(engine::sequence(
            {engine::fadeIn(0.1f), engine::moveBy(0.2f, {0, 70}), engine::fadeOut(0.8f), engine::removeSelf()}));
        panel->add(floating, 20);
    };
    const bool isRise = change > 0;
    // The number is drawn twice: the first, one point aside and in a lighter tone, lies under the
    // second as an edge.
    floatAway({1, -1}, isRise ? engine::Color3{255, 105, 0} : engine::Color3{0, 105, 255});
    floatAway({}, isRise ? engine::Color3{255, 0, 0} : engine::Color3{0, 0, 255});
}
