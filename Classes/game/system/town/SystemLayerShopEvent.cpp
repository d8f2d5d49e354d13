// The two travelling shops, and three popups that explain: running events, questions and answers, what opens when.
#include "GameContext.h"
#include "data/Contents.h"
#include "data/PlayerInfoMgr.h"
#include "data/ShopInfoMgr.h"
#include "data/ShopRefreshInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "game/system/town/SystemLayer.h"
#include "lib/ServerWallClock.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "player/CEventMgr.h"
#include "player/Player.h"
#include "ui/CustomRichText.h"
#include "ui/NodeTools.h"

using engine::Node;

// --- Travelling shops: 1 the wagon, 2 the flying boat

namespace {

// Indexed by kind - SHOP_SECRETE_1, which needs the two shop constants to follow each other
// directly.
constexpr int kShopButtons[] = {2007012, 2007011};

// Guards the places that turn a kind into an index; any other kind would reach outside the arrays
// of two.
bool isTravellingShop(int kind)
{
    return kind == SHOP_SECRETE_1 || kind == SHOP_SECRETE_2;
}

// The shop is there while its closing time is still ahead. A kind other than SHOP_SECRETE_1 is
// treated as the second shop, so callers check the kind first.
bool isInTown(int kind)
{
    const GameContext& hub = AbsLayer::hub();
    const int leaves = kind == SHOP_SECRETE_1 ? hub.getSecret1ShopCloseDateTimeT() : hub.getSecret2ShopCloseDateTimeT();
    return leaves > Player::getCurrentTimeT();
}

// Tells whether the player has the shop open permanently. The kind is not checked here, although
// it becomes an index.
bool staysForGood(int kind)
{
    const Player* owner = AbsLayer::player();
    return owner && owner->shops.isSecretShopOpened[static_cast<std::size_t>(kind - SHOP_SECRETE_1)];
}

// Null when there is no player or no table, so the result has to be tested before its price is
// read.
const CShopOpenInfo* openingRule(int kind)
{
    const auto* table = AbsLayer::player() ? AbsLayer::player()->GetShopRefreshInfoMgr() : nullptr;
    return table ? table->getShopOpenInfo(kind) : nullptr;
}

}

// Searches upwards from 0 and returns the first level whose flag keeps this shop open, stopping
// before GetMaxVIPLevel(). The result is -1 without a table, for another kind of shop, or when no
// level has the flag. Callers compare it with the player's level, and 0 is already above -1.
int SystemLayer::_findOpenShopVIPLevel(int shopKind)
{
    const auto* table = player() ? player()->GetVIPInfoMgr() : nullptr;
    if (!table || !isTravellingShop(shopKind))
        return -1;
    for (std::uint8_t level = 0; level < table->GetMaxVIPLevel(); ++level) {
        const ST_VIPInfo* vip = table->GetVIPInfo(level);
        if (vip && (shopKind == SHOP_SECRETE_1 ? vip->ucIsSecretShopAlwaysOpen : vip->ucTradeFlyingBoatAlwaysOpen))
            return level;
    }
    return -1;
}

// Players see a shop some levels before they can keep it.
void SystemLayer::_handleSpecialShopButtonOpen()
{
    constexpr int levelsAhead = 2;
    constexpr std::uint8_t dimmed = 130;
    if (!player())
        return;
    for (const int kind : {SHOP_SECRETE_1, SHOP_SECRETE_2}) {
        Node* button = ui::find(buildings(), {kShopButtons[kind - SHOP_SECRETE_1]});
        if (!button)
            continue;
        // With 5 as the needed level, a player of level 3 is near, since 3 + 2 >= 5, while one of
        // level 2 sees the button only when the shop is in town.
        const bool isNear = player()->GetVIPLevel() + levelsAhead >= _findOpenShopVIPLevel(kind);
        button->setCascadeOpacity(true);
        button->setVisible(isNear || isInTown(kind));
        // Dimmed means that the button is seen only because the level is near. A shop that can be
        // entered now, for a while or for good, gets full opacity.
        button->setOpacity(isNear && !staysForGood(kind) && !isInTown(kind) ? dimmed : 255);
    }
}

// An open shop is entered at once. Otherwise the level decides: below the needed one the player is
// offered crystals to rise, from there on the shop itself is offered for a price. The result is
// true on every path, also when nothing happens.
bool SystemLayer::pressSecretShop(int shopKind)
{
    if (!player() || !isTravellingShop(shopKind))
        return true;
    const int needed = _findOpenShopVIPLevel(shopKind);
    if (isInTown(shopKind) || staysForGood(shopKind))
        openNow(SCENE_STORE, std::to_string(shopKind).c_str());
    else if (player()->GetVIPLevel() < needed)
        _displayShopOpenVIPUpgradePopUp(shopKind, needed);
    else
        _displayShopOpenVIPBuyPopup(shopKind);
    return true;
}

void SystemLayer::_displayShopOpenVIPUpgradePopUp(int shopKind, int vipLevel)
{
    if (!isTravellingShop(shopKind))
        return;
    const auto question = text::format("ui.shop.open.vip.sec%d", shopKind);
    // The message popup comes back from pushMessage, so the label of its button can be replaced in
    // the same statement.
    ui::setText(pushMessage("PopupOkCancel.xml", "buy_crystal", ui::words(question, ui::vipName(vipLevel))), {9002},
        ui::words("ui.shop.open.buy.crystal"));
    onPopup(ui::kPopupOk, [this] { makeChargeCrystalPopup("Normal"); });
}

void SystemLayer::_displayShopOpenVIPBuyPopup(int shopKind)
{
    if (!isTravellingShop(shopKind))
        return;
    const CShopOpenInfo* rule = openingRule(shopKind);
    // Builds one of the two texts from shop and price. For a kind of 2 the keys end in sec02 for
    // the question and sec12 for the button. Without a rule there is no price to name and both
    // stay empty.
    const auto line = [&](const char* key) {
        return rule ? ui::words(text::format(key, shopKind), rule->getVIPOpenPrice()) : "";
    };
    const std::string name = text::format("open_secrete_shop_%d", shopKind);
    ui::setText(pushMessage("PopupOkCancel.xml", name, line("ui.shop.open.vip.all.sec0%d")), {9002},
        line("ui.shop.open.vip.all.sec1%d"));
    // Only the kind is captured, so price and purse are read when the button is pressed, not when
    // the popup opened.
    onPopup(ui::kPopupOk, [this, shopKind] {
        const CShopOpenInfo* price = openingRule(shopKind);
        // A price that is not null also proves that there is a player, because openingRule gives
        // null without one. With too few crystals the player is led to buy some; without a price
        // nothing happens.
        if (price && player()->purse.crystals >= price->getVIPOpenPrice())
            hub().ZYRPlayer_PACKET_REQ_SHOP_VIP_SECRETSHOP_OPEN(static_cast<std::uint8_t>(shopKind));
        else if (price)
            makeGoChargeCrystalPopup();
    });
}

// --- To where something happens

void SystemLayer::travel(int contentsType, int scene)
{
    // Hero maps are settled before the scene is looked at, because they need the extra word for
    // the map.
    if (contentsType == CONTENTS_HERO_MAPS)
        return openLater(SCENE_MAP, "hero");
    if (scene != SCENE_GUILD && scene != SCENE_GUILD_RAID)
        return openLater(scene);
    // Set before the request goes out, so that the choice between guild and raid is in place when
    // the reply comes.
    goesToRaid_ = scene == SCENE_GUILD_RAID;
    hub().ZYRPlayer_PACKET_REQ_GUILD_DATA(); // the reply opens the guild
}

// --- Special events

namespace {

// What an event is called, or what it does; empty when it is about an item that the tables lack.
std::string eventText(const char* keyPattern, const ST_EventStatus& event)
{
    // Two event types name an item, whose number is in param2; the others show param. Type 27
    // turns param into a percentage by whole division: 2 gives 50 and 3 gives 33. A param of 0 is
    // shown as it is, which avoids dividing by zero.
    constexpr int itemInStory = 17, itemOnHeroMaps = 18, cheaperRaid = 27;
    const std::string key = text::format(keyPattern, event.type);
    if (event.type == itemInStory || event.type == itemOnHeroMaps) {
        const std::string item = ui::itemName(event.param2);
        return item.empty() ? "" : ui::words(key, item);
    }
    const int value = event.param;
    return ui::words(key, event.type == cheaperRaid && value != 0 ? 100 / value : value);
}

std::string eventTitle(const ST_EventStatus& event)
{
    return eventText("ui.special.event.title.%d", event);
}

std::string eventTime(const ST_EventStatus& event)
{
    // tm_mon counts from 0, hence the + 1 for both months.
    std::tm start{};
    std::tm end{};
    GetTM(event.startTime, start);
    GetTM(event.endTime, end);
    return ui::words("ui.event.time", start.tm_mon + 1, start.tm_mday, start.tm_hour, start.tm_min, end.tm_mon + 1,
        end.tm_mday, end.tm_hour, end.tm_min);
}

// What stands in brackets is a headline.
void setArticle(CustomRichText* rich, const std::string& article)
{
    constexpr engine::Color3 gold{252, 203, 98};
    rich->removeAllElement();
    rich->SetCustom(true);
    // Empty pieces are left out, so text that begins or ends with a headline adds no blank
    // element.
    const auto add = [rich](const std::string& piece, engine::Color3 color, float size) {
        if (!piece.empty())
            rich->append(CustomRichElementText::create(0, color, 255, piece, ui::defaultFont(), size));
    };
    for (std::string rest = article, before, inside; !rest.empty();) {
        // Rest is emptied before the split, so the loop ends as soon as devideString leaves
        // nothing behind the brackets.
        const std::string whole = std::exchange(rest, {});
        StringManager::devideString(whole, before, inside, rest, '[', ']');
        add(before, ui::kWhite, 24);
        add(inside, gold, 30);
    }
    rich->setContentSize({rich->width(), 0});
    // The height must be settled here, because _showSpecialEventInfo reads it right afterwards to
    // size the scroll area.
    rich->formatText(); // as high as its lines
}

std::string eventArticle(const ST_EventStatus& event)
{
    constexpr const char* gap = "\r\n \r\n \r\n";
    std::string article = ui::words("ui.special.event.date") + "\r\n" + eventTime(event) + gap
        + ui::words("ui.special.event.des") + "\r\n" + eventText("ui.special.event.des.%d", event) + gap;
    // The heading for notes is added only together with a note, so events without one end after
    // their description.
    const std::string note = ui::words(text::format("ui.special.event.noti.%d", event.type));
    if (!note.empty())
        article += ui::words("ui.special.event.noti") + "\r\n" + note;
    return article;
}

}

void SystemLayer::onEventList()
{
    constexpr std::uint8_t events = 12;
    // The visit is recorded before the status is read, and the mark in the menu stays only if the
    // value is still above 0.
    hub().Record_MAINSTATUS_CHANGE_CHECK(events);
    const auto status = layouts().get_RES_MAINSTATUS_CHANGE_CHECK(events);
    ui::show(hubMenu(), {8007}, status.value > 0);
    // The list has to be ready first, because the popup takes its row count and its first
    // selection from it.
    initSpecialEventList();
    _showSpecialEventPopup();
}

void SystemLayer::initSpecialEventList()
{
    specialEvents_.clear();
    if (hub().GetEventMgr())
        hub().GetEventMgr()->GetEventStatusList(specialEvents_);
    std::reverse(specialEvents_.begin(), specialEvents_.end());
    // One moment is taken for the whole list, so all events are judged by the same clock. An empty
    // title means an event about an item without a name, and such an event is not listed.
    std::erase_if(specialEvents_, [now = Player::getCurrentTimeT()](const ST_EventStatus& event) {
        return !event.isActive(now) || eventTitle(event).empty();
    });
}

void SystemLayer::_showSpecialEventPopup()
{
    pushPopup("PopupSpecialEvent.xml");
    // The selection is stored before the details are shown, because showing them reloads the table
    // and the rows compare themselves with specialEvent_.
    inPopup(ui::kPopupOk, [this](Node* sender) {
        const int row = ui::rowOf(sender);
        if (row >= 0 && row < static_cast<int>(specialEvents_.size()))
            _showSpecialEventInfo(specialEvent_ = row);
    });
    inPopup(ui::kPopupSecond, [this](Node*) { goToSpecialEvent(); });
    Node* root = popupRoot();
    ui::hide(root, {9000});
    ui::setText(root, {9001}, ui::words("ui.special.event.list"));
    // -1 stands for no selection. It must be set before the table is filled, since the rows read
    // it to place their mark.
    specialEvent_ = specialEvents_.empty() ? -1 : 0;
    ui::fillTable(root, {20000, 550000}, specialEvents_.size(), [this](Node& row, int index) {
        const ST_EventStatus& event = specialEvents_[static_cast<std::size_t>(index)];
        ui::setText(&row, {9000}, eventTitle(event));
        ui::setText(&row, {9001}, eventTime(event));
        ui::setMaskPicture(&row, {8000}, SYSTEM_UI::contentsIcon(SYSTEM_UI::contentsOfEvent(event.type)));
        ui::show(&row, {8001}, index == specialEvent_);
    });
    _showSpecialEventInfo(specialEvent_);
}

void SystemLayer::_showSpecialEventInfo(int index)
{
    // An index of -1 turns into a huge unsigned number, so this one comparison catches both an
    // empty selection and one past the end.
    const auto place = static_cast<std::size_t>(index);
    if (place >= specialEvents_.size())
        return;
    const ST_EventStatus& event = specialEvents_[place];
    Node* root = popupRoot();
    ui::show(root, {10000});
    ui::show(root, {9000});
    ui::setText(root, {9000}, eventTitle(event));
    auto* scroll = ui::find<engine::ScrollPanel>(root, {10000, 10000});
    auto* rich = ui::find<CustomRichText>(scroll, {10000, 9000});
    if (!rich)
        return;
    setArticle(rich, eventArticle(event));
    // The content is at least as high as the visible part. An article of 200 in a view of 400 gets
    // 400 and begins at the top edge; one of 900 gets 900 and can be scrolled.
    const float height = std::max(rich->height(), scroll->viewSize().height);
    rich->setY(height);
    scroll->setInnerSize({scroll->viewSize().width, height});
    scroll->scrollToTop(0.5f);
    ui::show(root, {ui::kPopupSecond});
    // Reloading moves the selection mark to the new row, and keeping the offset stops the list
    // from jumping.
    if (auto* list = ui::find<engine::TableView>(root, {20000, 550000}))
        list->reloadKeepingOffset();
}

void SystemLayer::goToSpecialEvent()
{
    // As in _showSpecialEventInfo, -1 becomes a huge number and ends the method here.
    const auto selected = static_cast<std::size_t>(specialEvent_);
    if (selected >= specialEvents_.size())
        return;
    const int contents = SYSTEM_UI::contentsOfEvent(specialEvents_[selected].type);
    Node* toast = ui::find(popupRoot(), {100000});
    if (contents == CONTENTS_CRYSTAL_SHOP) {
        makeChargeCrystalPopup("Normal");
    } else if (contents == CONTENTS_SECRET_SHOP_1 || contents == CONTENTS_SECRET_SHOP_2) {
        const int shop = contents == CONTENTS_SECRET_SHOP_1 ? SHOP_SECRETE_1 : SHOP_SECRETE_2;
        const Node* button = ui::find(buildings(), {kShopButtons[shop - SHOP_SECRETE_1]});
        // The visible button is the test whether this player may deal with the shop now. If it is
        // hidden, a toast explains the shop instead.
        if (button && button->visible())
            return void(pressSecretShop(shop));
        ui::toast(toast, {}, ui::words(text::format("ui.description.contents.type.%d", contents)));
    } else if (const int scene = SYSTEM_UI::contentsScene(contents);
               scene != 0 && check_OpenContents(static_cast<std::uint8_t>(contents), 0, toast)) {
        travel(contents, scene == SCENE_GUILD ? SCENE_GUILD_RAID : scene); // guild events are about raids
    }
}

// --- Questions and answers

void SystemLayer::showFAQPopup()
{
    constexpr int lastKey = 100;
    constexpr float gap = 10;
    constexpr float width = 670;
    pushPopup("FAQPopup.xml");
    inPopup(ui::kPopupOk, [](Node*) { openCommunity(); });
    Node* root = popupRoot();
    if (ui::isFeatureOff("ios_review_mode"))
        ui::hide(root, {ui::kPopupOk});
    auto* scroll = ui::find<engine::ScrollPanel>(root, {20000});
    Node* page = ui::find(scroll, {10000});
    if (!page)
        return;

    struct Entry {
        Node* question;
        Node* answer;
        Node* line;
    };
    std::vector<Entry> entries;
    float height = 0;
    for (int key = 1; key <= lastKey; ++key) {
        // The slot follows the number of entries accepted, not the key. If key 3 has an empty
        // text, key 4 takes slot 8002 and no hole appears on the page.
        const int slot = 8000 + static_cast<int>(entries.size());
        const Entry entry{ui::find(page, {10000, slot}), ui::find(page, {20000, slot}), ui::find(page, {slot})};
        const std::string titleKey = text::format("ui.faq.title.%d", key);
        // The first unknown title ends the list, and so does a page that has run out of slots.
        // Keys therefore have to follow each other without gaps, while a known key with empty text
        // is merely skipped.
        if (!entry.question || !entry.answer || !StringManager::getStringManager()->IsStringValue(titleKey))
            break;
        const std::string answer = ui::localized(text::format("ui.faq.des.%d", key));
        if (ui::localized(titleKey).empty() || answer.empty())
            continue;
        ui::setText(entry.question, {}, ui::localized(titleKey));
        ui::setText(entry.answer, {}, answer);
        entries.push_back(entry);
        // This sum must match what the second loop takes off. A question of 30 and an answer of
        // 100 need 10 + 30 + 10 + 100 + 20 = 170: a gap above each text and one on either side of
        // the line.
        height += gap + entry.question->height() + gap + entry.answer->height() + 2 * gap;
    }

    // Positions are counted down from the top, so a short list needs at least the visible height
    // or it would begin too low.
    height = std::max(height, scroll->viewSize().height);
    float y = height;
    const auto place = [&y](Node* node) {
        // Puts the middle of the node half its height below the gap, then moves y to its lower
        // edge. From 400 a node of height 40 lands at 370 and leaves y at 350.
        y -= gap + node->height() / 2;
        node->setY(y);
        y -= node->height() / 2;
    };
    for (const Entry& entry : entries) {
        place(entry.question);
        place(entry.answer);
        y -= gap;
        ui::show(entry.line, {});
        if (entry.line)
            entry.line->setY(y);
        y -= gap;
    }
    page->setContentSize({width, height});
    scroll->setInnerSize({width, height});
}

// --- What opens when

namespace {

struct Opening {
    int level;
    int contents; // 0: past the end
};

// Turns a table row into its opening, in the order of the table. A missing player or table and a
// row outside the range give contents 0, so a press without a valid row needs no check of its own.
Opening openingAt(const Player* player, int row)
{
    const auto* table = player ? player->GetPlayerInfoMgr() : nullptr;
    if (!table || row < 0 || row >= static_cast<int>(table->GetOpenContentsTypes().size()))
        return {0, 0};
    const auto [level, contents] = *std::next(table->GetOpenContentsTypes().begin(), row);
    return {level, contents};
}

// Contents serve as index into the list of icon paths, so this has to hold before an icon is
// fetched.
bool hasIcon(int contents)
{
    return contents < static_cast<int>(SYSTEM_UI::strContentsIconFilePath.size());
}

void fillOpening(Node& row, const Opening& opening, int playerLevel)
{
    if (!hasIcon(opening.contents))
        return;
    const auto contentsText = [&](const char* key) { return ui::localized(text::format(key, opening.contents)); };
    // Reaching the level is enough: at level 10 an opening for level 10 is no longer locked.
    const bool isLocked = playerLevel < opening.level;
    ui::setMaskPicture(&row, {8000}, SYSTEM_UI::contentsIcon(opening.contents));
    ui::setText(&row, {9000}, text::format("%s\n%d", ui::words("ui.team.level"), opening.level));
    ui::setText(&row, {9001}, contentsText("ui.unlock.contents.type.%d"));
    ui::setText(&row, {9002}, contentsText("ui.description.contents.type.%d"));
    ui::show(&row, {8001}, isLocked);
    ui::show(&row, {8002}, isLocked);
    // The button to go there needs both: the contents are unlocked and there is a scene to open.
    ui::show(&row, {ui::kPopupOk}, !isLocked && SYSTEM_UI::contentsScene(opening.contents) != 0);
}

}

void SystemLayer::showOpenContentsLvPopup()
{
    pushPopup("OpenContentsLvPopup.xml");
    // Both buttons share one handler, which finds the row through the sender and looks its
    // contents up again when pressed.
    for (const int button : {ui::kPopupOk, ui::kPopupSecond}) // "go", and the whole row
        inPopup(button, [this](Node* sender) { goToContents(openingAt(player(), ui::rowOf(sender)).contents); });
    Node* root = popupRoot();
    addKeeper(ui::find(root, {8002}), "e/npc_tutorial.xml", "npc_tutorial");
    const auto* table = player() ? player()->GetPlayerInfoMgr() : nullptr;
    if (!table)
        return;
    ui::setText(root, {30000, 9001}, text::format("%s%d", ui::words("ui.team.level"), player()->purse.level));
    showExperience(ui::find(root, {30000}));
    ui::fillTable(root, {550000}, table->GetOpenContentsTypes().size(),
        [](Node& row, int index) { fillOpening(row, openingAt(player(), index), player()->purse.level); });
}

void SystemLayer::goToContents(int contents)
{
    const int scene = SYSTEM_UI::contentsScene(contents);
    // The check comes before the test of the scene, so it also runs for contents that have no
    // scene. It is handed the toast of this popup, so the popup may be closed only after it.
    if (!check_OpenContents(static_cast<std::uint8_t>(contents), 0, ui::find(popupRoot(), {100000})) || scene == 0)
        return;
    popPopup(false);
    if (hasIcon(contents))
        travel(contents, scene);
}
