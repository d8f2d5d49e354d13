/*
 * Lets the player share out experience items among the heroes they have. Giving changes only
 * training_ and the boxes on show; the server is told by send, when the popup closes or another
 * item is chosen. send makes one request for each hero and blocks the buttons until confirm has
 * crossed the last one off awaited_. If answers stay out, a timer gives up and loads the game data
 * anew, and hear then starts the plan again from it.
 */
#include "game/system/heroes/HeroTrainingPopup.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "engine/widget/Widgets.h"
#include "game/system/heroes/HeroCollection.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;

constexpr int kItemTable = 560000;
constexpr int kHeroTable = 550000;
constexpr int kChooseItem = 22007006;
constexpr int kGiveOne = 22007002; // to the left hero of a row; the right one's follows
constexpr int kGiveMany = 22007004;
constexpr int kHeroesInRow = 2;
constexpr const char* kAnswerTime = "experienceAnswers";
constexpr float kPatienceSeconds = 12; // as long as the hub waits for a reply

}

HeroTrainingPopup::HeroTrainingPopup(AbsLayer& screen, const char* file, std::function<void()> changed)
    : screen_(screen)
    , file_(file)
    , changed_(std::move(changed))
{
}

// Does nothing when the popup is already on top. It is pushed first, because the handlers and
// texts that follow are meant for it.
void HeroTrainingPopup::open(int item, const std::string& note)
{
    if (!AbsLayer::player() || screen_.isTopPopup(file_))
        return;
    screen_.pushPopup(file_);
    engine::settings().setBool("IsShowUseExpPopup", true);
    ui::setText(root(), {9000}, note);
    screen_.inPopup(kChooseItem, [this](Node* sender) { chooseRow(ui::rowOf(sender)); });
    for (int column = 0; column < kHeroesInRow; ++column) {
        screen_.inPopup(kGiveOne + column, [this](Node* sender) { pressOne(*sender); });
        screen_.inPopup(kGiveMany + column, [this](Node* sender) { askForMany(*sender); });
    }
    screen_.inPopup(ui::kPopupClose, [this](Node*) { close(); });
    // The back key takes the same way as the close button, so the shared units are sent then too.
    screen_.onPopupBack([this] { close(); });
    choose(item);
}

// Closing is what commits the plan: whatever was shared out goes to the server. False means that
// another popup is on top and nothing was done.
bool HeroTrainingPopup::close()
{
    if (!screen_.isTopPopup(file_))
        return false;
    screen_.popPopup(true);
    send();
    return true;
}

void HeroTrainingPopup::hear(const AbsLayer::Packet& packet)
{
    if (packet.id == reply::ExperienceGiven)
        confirm(packet.payloadReader().i32(4));
    // Choosing the same item again drops the plan and reads the fresh count.
    if (packet.id == reply::DataLoaded)
        choose(training_.item());
}

// Answers may come in any order, and one for a hero who isn't awaited is ignored. The screen is
// told and redrawn once, after the last.
void HeroTrainingPopup::confirm(int hero)
{
    const auto order = awaited_.find(hero);
    if (order == awaited_.end())
        return;
    awaited_.erase(order);
    if (!awaited_.empty())
        return;
    unblock();
    screen_._refreshRightTopNoty();
    changed_();
    show();
}

// Stops waiting and drops the plan, but keeps the item chosen.
void HeroTrainingPopup::forget()
{
    stopWaiting();
    if (AbsLayer::player())
        training_.choose(player(), training_.item());
}

void HeroTrainingPopup::choose(int item)
{
    if (AbsLayer::player())
        training_.choose(player(), item);
    show();
}

void HeroTrainingPopup::chooseRow(int row)
{
    const int item = player().GetItemInfoMgr()->GetCharacterExpUpItemUniqueNumber(static_cast<std::uint8_t>(row));
    if (row < 0 || item == training_.item())
        return;
    // The order matters: send empties training_, so the new item has to be chosen after it.
    send();
    training_.choose(player(), item);
    // While answers are out, the heroes' experience is still the old one. Redrawing them would
    // make their bars fall back, so confirm does it later.
    if (awaited_.empty())
        show();
    else
        showItems(); // the heroes follow when the server has answered
}

// --- What is shown

void HeroTrainingPopup::show()
{
    if (!root())
        return;
    // The place in this list decides a hero's row and column, so it is rebuilt before the table is
    // filled.
    heroes_.clear();
    for (const int id : HeroCollection::of(player(), 0).all)
        if (player().HasCharacter(id))
            heroes_.push_back(id);
    showItems();
    // Rounded up to whole rows: 5 heroes need (5 + 1) / 2 = 3, and the last right place is empty.
    ui::refillTable(
        root(), {kHeroTable}, (heroes_.size() + kHeroesInRow - 1) / kHeroesInRow, [this](Node& row, int index) {
            for (int column = 0; column < kHeroesInRow; ++column)
                fillHero(row, index, column);
        });
}

void HeroTrainingPopup::showItems()
{
    const ItemInfoMgr& items = *player().GetItemInfoMgr();
    ui::refillTable(root(), {kItemTable}, static_cast<std::size_t>(items.GetCharacterExpUpItemCount()),
        [this, &items](Node& row, int index) {
            const int item = items.GetCharacterExpUpItemUniqueNumber(static_cast<std::uint8_t>(index));
            const bool isChosen = item == training_.item();
            ui::showItem(&row, item);
            ui::setText(&row, {9000}, ui::itemName(item));
            ui::setText(&row, {9001}, text::format("EXP +%d", items.GetItemInfo(item)->slExp));
            // The chosen item shows what the plan has left, the others the full number owned.
            ui::setText(
                &row, {9002}, text::format("x%d", isChosen ? training_.unitsLeft() : player().GetItemCount(item)));
            ui::show(&row, {8011}, isChosen);
        });
}

// Row 2, column 1 is place 2 * 2 + 1 = 5. With 5 heroes that is past the end and gives 0, which
// stands for no hero.
int HeroTrainingPopup::heroAt(int row, int column) const
{
    const std::size_t place = static_cast<std::size_t>(row * kHeroesInRow + column);
    return row >= 0 && place < heroes_.size() ? heroes_[place] : 0;
}
engine::Node* HeroTrainingPopup::boxIn(const Node& row, int column)
{
    // The left box has tag 10000, the right one 20000.
    return ui::find(&row, {(column + 1) * 10000});
}

// Fills one of a row's two boxes, or hides it when no hero belongs there. The level and bar come
// from the plan, so they show what the hero would become.
void HeroTrainingPopup::fillHero(Node& row, int index, int column)
{
    Node* box = boxIn(row, column);
    const int id = heroAt(index, column);
    const ST_Character* hero = player().GetCharacter(id);
    ui::show(box, {}, hero);
    if (!box || !hero)
        return;
    LayoutManager::makeCharacterBoxUI(box, id, hero->reinforcementRank, hero->star, hero->level, 8000, 8001, 8002, 0);
    ui::setMaskPicture(
        box, {8003}, text::format("Kelda/ko/image/mask/txt_character_type%d", player().characters().GetType(id)));
    ui::setText(box, {9000}, ui::heroName(id));
    showStarLimit(*box, *hero);
    const HeroTraining::Progress progress = training_.progress(player(), id);
    ui::setText(box, {9001}, std::to_string(progress.level));
    ui::setBar(box, {8006}, progress.share, 1);
    showFinished(*box, column, progress.isFinished);
    showOffer(*box, id);
    if (auto* button = ui::find<CustomActionButton>(box, {kGiveOne + column})) {
        button->setRepeatTimes(0.3f, 0.06f);
        button->setActionData(column, &screen_, [this](int event, int, CustomActionButton* held) {
            // A new press starts as a tap; the first repeat turns it into a hold, which pressOne
            // asks about on release.
            if (event == CustomActionButton::Pressed)
                wasHeld_ = false;
            // showFinished can disable the button while it is still held, so its state is checked
            // at every repeat.
            if (event != CustomActionButton::Repeated || training_.unitsLeft() <= 0 || !held->isEnabled())
                return;
            wasHeld_ = true;
            give(*held, 1);
        });
    }
}

// While stars still limit heroes, the highest level of this star is told.
void HeroTrainingPopup::showStarLimit(Node& box, const ST_Character& hero)
{
    const CharacterInfoMgr& heroes = *player().GetCharacterInfoMgr();
    const auto* first = heroes.GetCharacterEvolutionInfo(1);
    const auto* star = heroes.GetCharacterEvolutionInfo(hero.star);
    // If even the first star allows every level, stars limit nothing and the line is left out.
    if (!first || !star || first->ssMaxCharacterLevel >= player().GetPlayerInfoMgr()->GetPlayerLevelInfoCount())
        return;
    ui::setRichText(&box, {9005},
        {{" " + ui::words("ui.evolution.condition.level") + " : ", {248, 255, 185}},
            {std::to_string(star->ssMaxCharacterLevel), ui::kWhite}},
        16);
    const auto stars =
        engine::Sprite::create(text::format("Kelda/image/lua/icon_character_star%d.png", int{hero.star}));
    stars->setScale(0.5f);
    // Inserted at 0, so that the star stands before the text.
    if (auto* line = ui::find<engine::RichText>(&box, {9005}))
        line->insert(engine::make<engine::RichNodeElement>(0, ui::kWhite, 255, stars), 0);
}

// Shows the units planned for the hero and how many more would lead to which level. Empty texts
// wipe what an earlier fill left.
void HeroTrainingPopup::showOffer(Node& box, int hero)
{
    const int units = training_.unitsOf(hero);
    const HeroTraining::Offer offer = training_.untilTop(player(), hero);
    ui::setText(&box, {9002}, units > 0 ? text::format("x%d", units) : "");
    ui::setText(&box, {9003}, offer.units > 0 ? ui::words("ui.item.use.count", offer.units) : "");
    ui::setText(&box, {9004}, offer.units > 0 ? ui::words("ui.item.use.level", offer.level) : "");
}

void HeroTrainingPopup::showFinished(Node& box, int column, bool isFinished)
{
    // Only the button for one unit is disabled; askForMany finds out by itself that nothing can be
    // added.
    ui::enable(&box, {kGiveOne + column}, !isFinished);
    ui::show(&box, {8007}, isFinished);
}

// The offers depend on what is left of the item; bars may be moving and stay as they are.
void HeroTrainingPopup::showOffers()
{
    auto* table = ui::find<engine::TableView>(root(), {kHeroTable});
    if (!table)
        return;
    // Goes through the table's present cells instead of refilling it, which would set the bars
    // anew.
    for (engine::TableCell* cell : table->cells())
        for (int column = 0; column < kHeroesInRow; ++column)
            if (const int hero = heroAt(cell->index(), column); hero > 0)
                if (Node* box = boxIn(*ui::rowContent(cell), column))
                    showOffer(*box, hero);
    showItems();
}

// --- Giving

void HeroTrainingPopup::pressOne(const Node& button)
{
    if (std::exchange(wasHeld_, false)) // letting go gives no further one
        return;
    // Checked before give, which would otherwise refuse and mark the hero as finished.
    if (training_.unitsLeft() <= 0)
        return ui::toast(root(), {40000}, ui::words("ui.ExpItem.nothing", ui::itemName(training_.item())));
    give(button, 1);
}

void HeroTrainingPopup::askForMany(const Node& button)
{
    const int row = ui::rowOf(&button);
    const int column = button.tag() - kGiveMany;
    const int units = training_.untilTop(player(), heroAt(row, column)).units;
    if (units <= 0)
        return;
    screen_.pushMessage("PopupOkCancel.xml", "MultiUseExpItem_PopupOkCancel.xml",
        ui::words("ui.ExpItemUse.Multi", ui::itemName(training_.item()), units), {ui::kPopupClose, ui::kPopupOk});
    // Row and column are captured rather than the button, and give looks the box up again when OK
    // is pressed.
    screen_.onPopup(ui::kPopupOk, [this, row, column, units] { give(row, column, units); });
}

void HeroTrainingPopup::give(const Node& button, int units)
{
    give(ui::rowOf(&button), button.tag() - kGiveOne, units);
}

// Books the units and brings the box up to date. The old level is read before booking, because the
// bar has to know how many levels were gained.
void HeroTrainingPopup::give(int row, int column, int units)
{
    auto* table = ui::find<engine::TableView>(root(), {kHeroTable});
    Node* content = table ? ui::rowContent(table->cell(row)) : nullptr;
    Node* box = content ? boxIn(*content, column) : nullptr;
    const int hero = heroAt(row, column);
    if (!box || hero == 0)
        return;
    const int oldLevel = training_.progress(player(), hero).level;
    const bool isGiven = training_.give(player(), hero, units);
    const HeroTraining::Progress now = training_.progress(player(), hero);
    // The callers have made sure that units are left, so a refusal means that the hero can gain
    // nothing more.
    showFinished(*box, column, now.isFinished || !isGiven);
    if (!isGiven)
        return;
    ui::setText(box, {9001}, std::to_string(now.level));
    fillBar(*box, now.level - oldLevel, static_cast<float>(now.share));
    sounds().playEffect(SoundManager::USE_EXPITEM);
    // Units given to one hero are missing from the offers to all others.
    showOffers();
}

// Once to its end for each level.
void HeroTrainingPopup::fillBar(Node& box, int levels, float share)
{
    constexpr float seconds = 0.1f;
    Node* bar = ui::find(&box, {8006});
    if (!bar)
        return;
    // A bar still moving from the last unit is stopped, so that two runs don't pull at its scale;
    // the new one starts where it stands.
    bar->stopAll();
    engine::ActionList steps;
    // Two levels and a share of 0.4 fill the bar to 1 and empty it twice, then fill it to 0.4. The
    // effects get 0.1 and 0.2 seconds, the moments when the bar is full.
    for (int level = 1; level <= levels; ++level) {
        steps.push_back(engine::scaleTo(seconds, 1, bar->scaleY()));
        steps.push_back(engine::scaleTo(0, 0, bar->scaleY()));
        screen_.showCharacterLevelUpEffect(ui::find(&box, {8008}), seconds * static_cast<float>(level), false);
    }
    steps.push_back(engine::scaleTo(seconds, share, bar->scaleY()));
    bar->run(engine::sequence(steps));
}

// --- Telling the server

void HeroTrainingPopup::send()
{
    // The plan is copied and emptied first, so that nothing can be sent twice. Without units no
    // request goes out and no button is blocked.
    const auto units = training_.units();
    const int item = training_.item();
    training_ = {};
    if (units.empty())
        return;
    layouts().netwait_blockButtons(true);
    layouts().netwait_displayLoading(true);
    for (const auto& [hero, count] : units) {
        awaited_.insert(hero);
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_USE_FOR_CHARACTEREXP(hero, item, count);
    }
    // What the server refuses it doesn't answer.
    screen_.once(kAnswerTime, kPatienceSeconds, [this](float) {
        // Waiting ends before the data is asked for, so the buttons work again; which requests
        // succeeded shows in the data loaded.
        stopWaiting();
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    });
}

void HeroTrainingPopup::stopWaiting()
{
    // Buttons are released only if this popup was waiting, so a block set by something else stays.
    // The check must come before awaited_ is cleared.
    if (!awaited_.empty())
        unblock();
    awaited_.clear();
}

void HeroTrainingPopup::unblock()
{
    // Undoes all that send set up. Without cancelling the timer, it would reload the data although
    // every answer had come.
    screen_.cancel(kAnswerTime);
    layouts().netwait_blockButtons(false);
    layouts().netwait_displayLoading(false);
}
