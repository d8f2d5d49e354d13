/*
 * Shows the player's heroes and those still to be won as a table of cards, two in a row, with tabs
 * by position and a header on the whole collection. heroes_ holds the counted collection, list_
 * the ids now in the table and heroId_ the hero last tapped; a tap is traced from row and button
 * back to list_. An owned hero opens the info popup, another is offered to the objects in growth_.
 * These are asked before the screen itself about presses and the back key, and the first to accept
 * ends the search. Replies from the server refresh the data here first and are then passed on.
 */
#include "game/system/heroes/CharacterListLayer.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "engine/text/RichText.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/HeroGrades.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kTable = 500000;
constexpr int kFirstTab = 2007002;
constexpr int kTabs = 4; // all, and one for each position
constexpr int kCardButton = 3007002; // of the left card; the right one's follows
// Filling the table and finding the tapped hero both count with this number, and the layout needs
// a card for each column.
constexpr int kHeroesInRow = 2;

// The tag of a part of the screen is what its button's tag begins with.
enum Menu { TABS = 2000000, CARDS = 3000000, INFO = 5000000, GEAR = 6000000, POPUP = 22000000 };

constexpr engine::Color3 kNameColor{248, 255, 185};
constexpr engine::Color3 kMarked{255, 127, 23};
constexpr engine::Color3 kShade{100, 100, 100};

// The hero whom the running part of the tutorial is about; 0: none.
int heroOfTutorial()
{
    const CTutorialProcMgr& guide = *CTutorialProcMgr::getInstance();
    // Outside the tutorial, or when the group isn't found, there is no hero; a negative number
    // counts as none as well.
    const auto* group = tutorial().IsPlayingTutorial() ? guide.getTutorialGroup(tutorial().getCurGroupType()) : nullptr;
    return group ? std::max(0, group->getTargetCharUnique()) : 0;
}

}

CharacterListLayer::CharacterListLayer()
    : guide_(*this,
        [this] {
            updateCharacterInfoPopup();
            _refreshRightTopNoty();
        })
    , growth_(makeHeroGrowth(*this))
{
    answerTutorial();
    tutorial().helper_preloadCharSummonEffect();
}

// Looks the hero up by heroId_ at each call, so no pointer is kept across a reload of the data.
// Null if the player doesn't own the hero.
const ST_Character* CharacterListLayer::hero() const
{
    return player() ? player()->GetCharacter(heroId_) : nullptr;
}

// Null for purpose clears the one set before. Without a player the old collection stays. list_
// goes back to all heroes, so the caller has to bring tab and table in line with it, as
// heroesChanged does.
void CharacterListLayer::initData(const char* purpose)
{
    purpose_ = purpose ? purpose : "";
    if (player())
        heroes_ = HeroCollection::of(*player(), heroOfTutorial());
    list_ = heroes_.all;
}

void CharacterListLayer::initMenu(Sprite* view, Sprite* menu, Sprite*)
{
    buildScreen(view, menu, "CharacterListUITest.xml");
    fillHeader();
    setList(heroes_.all);
    pressTab(kFirstTab);

    // The side menu leads here: its entry is the one that is open.
    constexpr int entry = 10000;
    Node* entries = ui::find(getRightTopMenu(), {10000, 20000});
    ui::enable(entries, {entry, 23007004}, false);
    ui::show(entries, {entry, 8001});

    // Comes last, so that each way begins with its purpose on a screen that is already built and
    // filled.
    for (const auto& way : growth_)
        way->begin(purpose_);
}

// --- The list

void CharacterListLayer::setList(const std::vector<int>& ids)
{
    list_ = ids;
    fillTable(true);
}

// initData has put all heroes into list_, so the first tab is marked as open to match, whichever
// was open before.
void CharacterListLayer::heroesChanged()
{
    initData(nullptr);
    fillHeader();
    showTab(0);
    refreshList();
}

void CharacterListLayer::refreshList()
{
    fillTable(false);
}

// The first way that holds back has been given goOn and the call ends here, so the step isn't run
// a second time. If none objects, it runs at once.
void CharacterListLayer::settle(const std::function<void()>& goOn)
{
    for (const auto& way : growth_)
        if (way->holdsBack(goOn))
            return;
    goOn();
}

void CharacterListLayer::fillHeader()
{
    if (!player())
        return;
    const std::string owned =
        ui::words("ui.CharacterList.collection", player()->characters().GetCharacterCount(), heroes_.collectible);
    LayoutManager::makeRichTextUI(
        ui::find<engine::RichText>(getView(), {9000}), owned, nullptr, kNameColor, kMarked, 20);
    ui::setText(getView(), {9001}, ui::words("ui.CharacterList.grow"));
    // growth is a fraction of 1: 0.42 reads 42%, and the bar takes it as it is against a full
    // length of 1.
    ui::setText(getView(), {9002}, text::format("%.0f%%", heroes_.growth * 100));
    ui::setBar(getView(), {8002}, heroes_.growth, 1);
}

void CharacterListLayer::fillTable(bool fromTop)
{
    // Rounds up, so an odd hero gets a row of his own: 5 heroes make (5 + 1) / 2 = 3 rows. In the
    // last one the second card would be place 5, gets id 0 and is hidden.
    const std::size_t rows = (list_.size() + kHeroesInRow - 1) / kHeroesInRow;
    // Reads list_ itself and not a copy. Whoever replaces list_ must fill the table again, or the
    // cards and heroOfButton would speak of different heroes.
    const auto fill = [this](Node& row, int index) {
        for (int column = 0; column < kHeroesInRow; ++column) {
            const std::size_t place = index * kHeroesInRow + column;
            Node* card = ui::find(&row, {(column + 1) * 10000});
            const int id = place < list_.size() ? list_[place] : 0;
            ui::show(card, {}, id > 0);
            if (card && id > 0)
                fillCard(*card, id);
        }
    };
    auto* table = fromTop ? ui::fillTable(getView(), {10000, 10000, kTable}, rows, fill)
                          : ui::refillTable(getView(), {10000, 10000, kTable}, rows, fill);
    // During the tutorial the table doesn't take touches, so the list can't be scrolled away from
    // under it.
    if (table)
        table->setTouchEnabled(!tutorial().IsPlayingTutorial());
}

// An id without an entry in the hero data leaves the card unfilled. fillStranger relies on this
// check and uses the entry without asking again.
void CharacterListLayer::fillCard(Node& card, int heroId)
{
    const ST_CharacterInfo* info = player()->GetCharacterInfoMgr()->GetCharacterInfo(heroId);
    if (!info)
        return;
    ui::setMaskPicture(&card, {8003}, text::format("Kelda/ko/image/mask/txt_character_type%d", info->ucType));
    if (const ST_Character* hero = player()->GetCharacter(heroId))
        fillOwned(card, *hero);
    else
        fillStranger(card, heroId);
}

void CharacterListLayer::fillOwned(Node& card, const ST_Character& hero)
{
    const int heroId = hero.id;
    const int rank = hero.reinforcementRank;
    LayoutManager::makeCharacterBoxUI(&card, heroId, rank, hero.star, hero.level, 8000, 8001, 8002, 9001);
    ui::setPicture(&card, {8013},
        hero.subStar > 0 ? text::format("Kelda/image/mask/icon_substarrank_%d.png", int{hero.subStar})
                         : "zeropoint.png");
    ui::setRichText(
        &card, {9000}, {{ui::heroName(heroId), kNameColor}, {ui::gradeSuffix(rank), ui::gradeColor(rank)}}, 28);
    ui::show(&card, {8012});
    fillGear(card, hero);

    int soulStone = 0;
    int owned = 0;
    EvolutionParam next;
    // Fills the three variables above. A total below 1 means there is no further star, and the
    // card says so in place of a count.
    player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(heroId, soulStone, owned, next);
    ui::setBar(&card, {8006}, owned, next.total);
    if (next.total < 1) {
        ui::hide(&card, {9002});
        ui::setText(&card, {9003}, ui::words("ui.Characterinfo.MaxStarRank"));
    } else {
        ui::setText(&card, {9002}, text::format("%d/%d", owned, next.total));
        // The mark 8010 goes by needed, while bar and text go by total. fillGear can light the
        // same mark, so it stands for either reason.
        if (owned >= next.needed)
            ui::show(&card, {8010});
    }
}

// A card for a hero the player doesn't own: starting stars, no rank or level, greyed picture and
// darkened frame. With 20 of 30 pieces it reads 20/30; from 30 on it offers the summoning and
// lights 8010.
void CharacterListLayer::fillStranger(Node& card, int heroId)
{
    const ST_CharacterInfo* info = player()->GetCharacterInfoMgr()->GetCharacterInfo(heroId);
    LayoutManager::makeCharacterBoxUI(&card, heroId, 0, info->ucStartStarRank, 0, 8000, 8001, 8002, 0);
    ui::show(&card, {8009});
    ui::setGrey(&card, {8000});
    if (Node* frame = ui::find(&card, {8001}); frame && frame->childNamed("src"))
        frame->childNamed("src")->setColor(kShade);
    ui::setRichText(&card, {9000}, {{ui::heroName(heroId), kNameColor}}, 28);

    int soulStone = 0;
    int owned = 0;
    EvolutionParam summon;
    player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(heroId, soulStone, owned, summon);
    ui::setBar(&card, {8006}, owned, summon.total);
    if (owned < summon.total) {
        ui::setText(&card, {9002}, text::format("%d/%d", owned, summon.total));
        return;
    }
    ui::setText(&card, {9003}, ui::words("ui.CharacterInfo.CharacterSummon"));
    ui::show(&card, {8010});
}

void CharacterListLayer::fillGear(Node& card, const ST_Character& hero)
{
    int items[kEquipSlots];
    int states[kEquipSlots];
    player()->Get_character_equiped(hero.id, items, states);
    for (int slot = 0; slot < kEquipSlots; ++slot) {
        Node* place = ui::find(&card, {(slot + 1) * 10000});
        ui::show(place, {});
        const ST_ItemInfo* item = player()->GetItemInfoMgr()->GetItemInfo(items[slot]);
        if (!item)
            continue;
        // A worn item is drawn. One that is neither worn nor missing gets 8003 if the hero's level
        // is high enough, otherwise 8002: level 20 is too low for an item from 25 on. A missing
        // one adds nothing.
        if (states[slot] == EQUIP_WORN) {
            ui::showItem(place, items[slot]);
        } else if (states[slot] != EQUIP_MISSING) {
            const bool isReady = hero.level >= item->slEquipMinLevel;
            ui::show(place, {isReady ? 8003 : 8002});
            if (isReady)
                ui::show(&card, {8010});
        }
    }
}

// --- Presses

bool CharacterListLayer::menuCallback(Node* sender)
{
    // While the guide replays, presses are swallowed: true reports them as handled.
    if (guide_.isReplaying())
        return true;
    // A press may lead to this layer being removed. The reference keeps it, and growth_ with it,
    // alive until the method returns.
    const engine::RefPtr<CharacterListLayer> self(this);
    for (const auto& way : growth_)
        if (way->press(*sender))
            return true;
    switch (ui::menuPart(sender->tag())) {
    case TABS:
        return pressTab(sender->tag());
    case CARDS:
        tapCard(*sender);
        return true;
    case INFO:
        return pressInInfo(sender->tag());
    case POPUP:
        if (!isTopPopup(kInfoPopup))
            return false;
        closeCharacterInfoPopup();
        return true;
    default:
        return false;
    }
}

// Changes the open tab but not the list; callers set list_ themselves. tab_ is remembered for the
// return from another screen.
void CharacterListLayer::showTab(int open)
{
    tab_ = open;
    ui::chooseTab(getView(), {}, kFirstTab, kTabs, open);
}

// Tab 0 holds all heroes and tabs 1 to 3 read byPosition 0 to 2, so the caller must pass a tab
// below kTabs.
const std::vector<int>& CharacterListLayer::heroesOf(int tab) const
{
    return tab == 0 ? heroes_.all : heroes_.byPosition[tab - 1];
}

// The tab is the distance from the first tag: 2007004 is tab 2. A tag outside the range is
// reported as not handled.
bool CharacterListLayer::pressTab(int tag)
{
    const int tab = tag - kFirstTab;
    if (tab < 0 || tab >= kTabs)
        return false;
    showTab(tab);
    setList(heroesOf(tab));
    return true;
}

void CharacterListLayer::tapCard(const Node& button)
{
    const int id = heroOfButton(button);
    if (id <= 0 || !player())
        return;
    // Set before hero() is called, because hero() looks up this very id.
    heroId_ = id;
    if (hero())
        return showCharacterInfoPopup(id);
    for (const auto& way : growth_)
        if (way->meet(id))
            return;
}

int CharacterListLayer::heroOfButton(const Node& button) const
{
    const int row = ui::rowOf(&button);
    // Row 3 with the right card's tag 3007003 gives 3 * 2 + 1 = place 7. A negative row makes this
    // number useless, so the row is tested before the place is used. 0 stands for no hero.
    const std::size_t place = row * kHeroesInRow + (button.tag() - kCardButton);
    return row >= 0 && place < list_.size() ? list_[place] : 0;
}

bool CharacterListLayer::onBackKey_released()
{
    if (guide_.isReplaying())
        return true;
    for (const auto& way : growth_)
        if (way->goBack())
            return true;
    if (!isTopPopup(kInfoPopup))
        return false;
    closeCharacterInfoPopup();
    return true;
}

// --- Replies

void CharacterListLayer::updateDataOnTop(const Packet* packet)
{
    if (!packet) { // back from another screen, where heroes may have come
        if (player())
            heroes_ = HeroCollection::of(*player(), heroOfTutorial());
        // Coming back keeps the open tab, unlike heroesChanged, which returns to the first.
        list_ = heroesOf(tab_);
        fillHeader();
        refreshList();
        updateCharacterInfoPopup();
        guide_.refresh();
        for (const auto& way : growth_)
            way->comeBack();
        return;
    }
    switch (packet->id) {
    case reply::DataLoad:
        updateTopMenuData(nullptr);
        for (const auto& way : growth_)
            way->forget();
        while (infoPopup()) // with what stands over it: the hero isn't there for a moment
            popPopup(false);
        break;
    case reply::DataLoaded:
        heroesChanged();
        updateCharacterInfoPopup();
        break;
    case reply::GoldBought:
        updateCharacterInfoPopup();
        break;
    }
    // Passed on after the switch, so guide_ and the ways meet data and popups that are already up
    // to date. Nobody can claim a reply: all of them hear it.
    guide_.hear(*packet);
    for (const auto& way : growth_)
        way->hear(*packet);
}

// Called with the reply that was being waited for. For those in the list the whole data is
// requested again, which also covers a load that failed itself; for others false leaves the matter
// to the caller.
bool CharacterListLayer::netwait_do_proper_action(std::uint16_t awaitedReply)
{
    // Whether the server has acted, only the whole data can tell.
    constexpr reply::Id unsure[] = {reply::DataLoad, reply::ItemComposed, reply::ItemComposedQuickly,
        reply::ItemEquipped, reply::HeroReinforced, reply::HeroReinforcedQuickly, reply::HeroEvolved,
        reply::SkillsRaised, reply::SkillPointsBought};
    if (std::find(std::begin(unsure), std::end(unsure), awaitedReply) == std::end(unsure))
        return false;
    hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    return true;
}
