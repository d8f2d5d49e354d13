/*
 * Runs one popup that shows an item or a list of goods on the left and the way to get an item on
 * the right, and composes items there. open() has to come first; then the left side is filled, and
 * follow() starts the way. path_ holds the items stepped through, and the current one is shown as
 * a recipe or, if it has no parts, as a list of sources. Requests go to the server and hear()
 * takes the answers. A quick composition is replayed step by step on the player's data, and the
 * popup's buttons are ignored meanwhile.
 */
#include "game/system/items/ItemGuide.h"

#include "GameContext.h"
#include "data/ItemInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/items/ItemSources.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

constexpr int kWay = 20000;
constexpr int kPathTable = 580000;
constexpr int kSourceTable = 590000;
// The same number as kWay, but looked up below the way's node instead of the popup's root.
constexpr int kRecipe = 20000; // on the right side
constexpr int kSources = 30000;
constexpr int kItemBox = 10000;
constexpr int kToast = 100000;

constexpr int kWorn = 22007005; // the item is on already: closes like the cross
constexpr int kCompose = 22007006;
constexpr int kComposeQuickly = 22007008;
// Part buttons count up from here, one for each of kItemParts. The next tag in use is kBack, which
// leaves room for 8 parts.
constexpr int kFirstPart = 22007011;
constexpr int kBack = 22007019;
constexpr int kPathRow = 22007021;
// The tag of the first column; openRow() subtracts it to get the column back.
constexpr int kFirstInRow = 22007900;

// follow() adds it and hideWay() takes it off again, so the two have to stay a pair.
constexpr float kAside = 310; // how far the left side makes room for the way
constexpr int kInRow = 4;

constexpr engine::Color3 kEnough{248, 255, 185};
constexpr engine::Color3 kTooFew{255, 0, 0};
constexpr engine::Color3 kStatName{251, 194, 79};
constexpr engine::Color3 kStatValue{241, 230, 199};
constexpr engine::Color3 kStatBonus{35, 157, 74};

Player& me()
{
    return *AbsLayer::player();
}

// Null without a player, without the manager or for an unknown id, so callers test the result
// before using it.
const ST_ItemInfo* itemInfo(int id)
{
    const ItemInfoMgr* items = AbsLayer::player() ? me().GetItemInfoMgr() : nullptr;
    return items ? items->GetItemInfo(id) : nullptr;
}

// A part that a recipe lists twice must be there for both.
struct Part {
    int item;
    int needed; // in one place
    // What the box displays, which isn't always the real stock: partsOf() sets it to 0 when a
    // repeated part isn't there for this place as well.
    int shown; // of those that the player has
};

std::vector<Part> partsOf(const ST_ItemInfo& item)
{
    std::vector<Part> parts;
    std::map<int, int> taken;
    for (int i = 0; i < std::min<int>(item.ucPartCount, kItemParts); ++i) {
        const int id = item.slItemUniqueNumberPart[i];
        const ST_ItemInfo* part = itemInfo(id);
        if (!part)
            continue;
        // The running total over all places that list this part. Say a part stands in two places
        // at 2 pieces each, its ucNeedCount is also 2, and the player has 3. The first place shows
        // (3/2). At the second the total is 4, which 3 pieces don't cover, so it shows (0/2).
        const int together = taken[id] += item.partCounts[i];
        const int owned = me().GetItemCount(id);
        const bool isShort = together != part->ucNeedCount && owned < together;
        parts.push_back({id, part->ucNeedCount, isShort ? 0 : owned});
    }
    return parts;
}

void showPartCount(engine::Node* box, const Part& part)
{
    ui::setText(box, {ui::kText}, text::format("(%d/%d)", part.shown, part.needed));
    ui::setColor(box, {ui::kText}, part.shown < part.needed ? kTooFew : kEnough);
}

// There is one layout for each number of parts: 1 part uses the node 20000 and 3 parts use 40000.
// showRecipe() picks the node to show by the same sum.
engine::Node* partBoxes(engine::Node* recipe, const ST_ItemInfo& item)
{
    return ui::find(recipe, {item.ucPartCount * 10000 + 10000});
}

std::string countText(int id, int needed)
{
    const std::string text = text::format("%s : %d", ui::words("ui.have"), me().GetItemCount(id));
    // A need of 0 means that no amount was asked for, so only the stock is shown.
    return needed > 0 ? text + text::format("/%d", needed) : text;
}

}

ItemGuide::ItemGuide(AbsLayer& screen, std::function<void()> changed)
    : screen_(screen)
    , changed_(std::move(changed))
{
}

// The server has composed everything; what wasn't replayed is missing here.
ItemGuide::~ItemGuide()
{
    if (isReplaying_ && AbsLayer::player())
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

// --- The popup and its left side

void ItemGuide::button(int tag, std::function<void(Node*)> action)
{
    // All buttons of the popup are registered through here, so this one test keeps the player from
    // changing path_ or closing the popup by button in the middle of a replay.
    screen_.inPopup(tag, [this, action = std::move(action)](Node* sender) {
        if (!isReplaying_)
            action(sender);
    });
}

engine::Node* ItemGuide::open(Side side)
{
    // Drops what an earlier opening left behind, so showCount() doesn't write an old item's count
    // into the new popup.
    side_ = side;
    item_ = 0;
    path_.clear();
    // Loaded early for playComposed(), which starts this effect.
    effects().LoadXML("e/gacha_spark0.xml");
    screen_.pushPopup(kPopup);
    Node* root = screen_.popupRoot();
    // The values of Side are also the tags of the three left sides, which is why side_ can be used
    // to look a node up.
    ui::showOnly(root, {}, side, {ITEM, MISSING, COSTS});
    ui::hide(root, {kWay});
    for (const int tag : {ui::kPopupClose, kWorn})
        button(tag, [this](Node*) { close(); });
    button(kBack, [this](Node*) { stepBack(); });
    button(kCompose, [this](Node*) { compose(); });
    button(kComposeQuickly, [this](Node*) { composeQuickly(); });
    for (int part = 0; part < kItemParts; ++part)
        button(kFirstPart + part, [this, part](Node*) { openPart(part); });
    for (int column = 0; column < kInRow; ++column)
        button(kFirstInRow + column, [this](Node* sender) { openRow(*sender); });
    button(kPathRow, [this](Node* sender) {
        const int row = ui::rowOf(sender);
        if (row < 0 || row + 1 >= static_cast<int>(path_.size()))
            return;
        // Cuts the path behind the pressed item: in a path of 3, row 0 leaves only the first.
        // Pressing the last row changes nothing and was sent back above.
        path_.resize(row + 1);
        showStep();
    });
    return root;
}

void ItemGuide::close()
{
    screen_.closePopupNamed(kPopup, true);
}

void ItemGuide::showItem(int itemId, int star, int needed)
{
    const ST_ItemInfo* item = itemInfo(itemId);
    Node* side = ui::find(screen_.popupRoot(), {ITEM});
    if (!item || !side)
        return;
    // Both are kept so that showCount() can write the stock again after something has been
    // composed.
    item_ = itemId;
    needed_ = needed;
    Node* box = ui::find(side, {kItemBox});
    ui::showItem(box, itemId);
    ui::show(box, {8003}, star > 0);
    if (star > 0)
        ui::setMaskPicture(box, {8003}, text::format("Kelda/image/mask/icon_item_star%d", star));
    ui::setText(side, {9000}, text::format("%s%d", ui::words("ui.Characterinfo.minlevel"), item->slEquipMinLevel));
    ui::setText(side, {9001}, ui::itemName(itemId));
    ui::setText(side, {30000, 9000}, ui::localized(item->cstrEngScriptName));
    showCount();
    showItemStats(ui::find(side, {20000}), itemId, star);
}

void ItemGuide::showCount()
{
    // popupRoot() belongs to the popup on top, so the text is written only while that is this one.
    if (item_ > 0 && screen_.isTopPopup(kPopup))
        ui::setText(screen_.popupRoot(), {ITEM, 9002}, countText(item_, needed_));
}

void ItemGuide::showList(const std::vector<ST_Point>& rows)
{
    // Keeps a copy, because the table's rows and openRow() read the list after this call has
    // returned.
    rows_ = rows;
    const int table = side_ == COSTS ? 610000 : 600000;
    // Rounded up so that a partly filled last row is counted: 9 goods make (9 + 3) / 4 = 3 rows.
    ui::refillTable(
        screen_.popupRoot(), {side_, table}, (rows_.size() + kInRow - 1) / kInRow, [this](Node& row, int index) {
            for (int column = 0; column < kInRow; ++column) {
                const std::size_t place = index * kInRow + column;
                Node* box = ui::find(&row, {(column + 1) * 10000});
                ui::show(box, {}, place < rows_.size());
                if (!box || place >= rows_.size())
                    continue;
                // A copy, so that rows_ keeps the full amounts and a later filling subtracts the
                // stock from the right number.
                ST_Point point = rows_[place];
                // This side shows what is still lacking: 10 wanted and 4 owned give 6. Having more
                // than enough gives 0, not a negative number.
                if (side_ == MISSING)
                    point.value = std::max<std::int64_t>(0, point.value - me().GetPointValue(point.type, point.param));
                ui::showReward(box, point);
                ui::setText(box, {ui::kText}, std::to_string(point.value));
            }
        });
}

void ItemGuide::openRow(const Node& sender)
{
    // The reverse of the sum in showList(): the third box of row 2 is 2 * 4 + 2 = 10. If the row
    // is -1 the result is negative, becomes a huge unsigned number and fails the test below.
    const std::size_t place = ui::rowOf(&sender) * kInRow + (sender.tag() - kFirstInRow);
    if (place < rows_.size() && rows_[place].type == POINT_ITEM)
        follow(rows_[place].param);
}

// --- The way to an item

engine::Node* ItemGuide::way() const
{
    // Null while another popup lies on top, since the root would then be the other one's. The
    // methods that work on the way test for this first.
    return screen_.isTopPopup(kPopup) ? ui::find(screen_.popupRoot(), {kWay}) : nullptr;
}

engine::Node* ItemGuide::recipe() const
{
    return ui::find(way(), {kRecipe});
}

void ItemGuide::follow(int itemId)
{
    Node* side = ui::find(screen_.popupRoot(), {side_});
    if (!way() || !itemInfo(itemId))
        return;
    // Only the first opening moves the left side. Without the test each further item would push it
    // another 310 along.
    if (!way()->visible() && side)
        side->setX(side->x() + kAside);
    ui::show(way(), {});
    path_ = {itemId};
    showStep();
}

void ItemGuide::refresh()
{
    // A replay draws its own steps, so a refresh from outside is ignored until it is over.
    if (!isReplaying_)
        showStep();
}

void ItemGuide::hideWay()
{
    Node* side = ui::find(screen_.popupRoot(), {side_});
    // The shift is taken back only if the way is visible, that is, only if follow() has made it.
    if (!way() || !way()->visible())
        return;
    ui::hide(way(), {});
    path_.clear();
    if (side)
        side->setX(side->x() - kAside);
}

void ItemGuide::stepBack()
{
    // Goes back one thing at a time: first along the path, then from the first item to the list of
    // missing goods, and at last out of the popup.
    if (path_.size() > 1) {
        path_.pop_back();
        return showStep();
    }
    if (side_ == MISSING && way() && way()->visible())
        return hideWay();
    close();
}

void ItemGuide::showStep()
{
    const ST_ItemInfo* item = itemInfo(shown());
    if (!item || !way())
        return;
    showPath();
    // An item without parts can't be composed, so the places where it is found are shown instead
    // of a recipe.
    ui::showOnly(way(), {}, item->ucPartCount > 0 ? kRecipe : kSources, {kRecipe, kSources});
    if (item->ucPartCount > 0)
        showRecipe();
    else
        showSources();
}

void ItemGuide::showPath()
{
    ui::refillTable(way(), {10000, kPathTable}, path_.size(), [this](Node& row, int index) {
        ui::showItem(&row, path_[index]);
        // The child 8003 is left out on the last row: in a path of 3 items it shows on rows 0 and
        // 1.
        ui::show(&row, {8003}, index + 1 < static_cast<int>(path_.size()));
    });
}

void ItemGuide::showRecipe()
{
    const ST_ItemInfo* item = itemInfo(shown());
    Node* panel = recipe();
    if (!item || !panel)
        return;
    Node* box = ui::find(panel, {kItemBox});
    ui::showItem(box, shown());
    ui::setText(box, {ui::kText}, ui::itemName(shown()));
    ui::showOnly(panel, {}, item->ucPartCount * 10000 + 10000, {20000, 30000, 40000, 50000});
    if (Node* boxes = partBoxes(panel, *item))
        showParts(*boxes);
    showPrice(*panel, shown());
}

void ItemGuide::showParts(Node& boxes)
{
    int place = 0;
    for (const Part& part : partsOf(*itemInfo(shown()))) {
        Node* box = ui::find(&boxes, {++place * 10000});
        ui::showItem(box, part.item);
        showPartCount(box, part);
    }
}

void ItemGuide::showPrice(Node& panel, int itemId)
{
    const ST_ItemInfo* item = itemInfo(itemId);
    const std::vector<Part> parts = partsOf(*item);
    // Goes by the shown counts, so a part that is needed twice but owned once makes the recipe
    // incomplete.
    const bool isComplete =
        std::all_of(parts.begin(), parts.end(), [](const Part& part) { return part.shown >= part.needed; });
    ItemPlan plan;
    std::int64_t quickPrice = 0;
    // The quick way is offered only when parts are missing and the whole item can still be made.
    // Its price then replaces the recipe's own. The plan is filled by the call but not used here.
    const bool isQuick = !isComplete && me().items().CanQuickCompositeItem(itemId, 1, plan, quickPrice);
    const std::int64_t price = isQuick ? quickPrice : item->sl64CompositeUseGameMoney;

    for (const int tag : {kComposeQuickly, 8004})
        ui::show(&panel, {tag}, isQuick);
    // The normal button also stays when parts are missing and the quick way is closed; compose()
    // then points at the missing part.
    for (const int tag : {kCompose, 8002})
        ui::show(&panel, {tag}, !isQuick);
    // Undoes the disabling in playComposed(), so drawing the recipe again is what makes the button
    // usable.
    ui::enable(&panel, {kCompose}, true);
    ui::setText(&panel, {ui::kText}, std::to_string(price));
    ui::setColor(&panel, {ui::kText}, me().canPay(POINT_GAME_MONEY, price) ? ui::kWhite : kTooFew);
}

void ItemGuide::showSources()
{
    Node* panel = ui::find(way(), {kSources});
    ui::showItem(ui::find(panel, {kItemBox}), shown());
    ui::setText(panel, {ui::kText}, ui::itemName(shown()));
    showItemSources(screen_, panel, {kSourceTable}, shown(), ui::find(screen_.popupRoot(), {kToast}));
}

void ItemGuide::openPart(int index)
{
    const ST_ItemInfo* item = itemInfo(shown());
    // Buttons are registered for the largest recipe, so an index beyond this item's parts is
    // turned away here.
    if (!item || index >= item->ucPartCount || !itemInfo(item->slItemUniqueNumberPart[index]))
        return;
    path_.push_back(item->slItemUniqueNumberPart[index]);
    showStep();
}

// --- Composing

void ItemGuide::compose()
{
    const ST_ItemInfo* item = itemInfo(shown());
    Node* root = screen_.popupRoot();
    if (!item)
        return;
    if (!me().canPay(POINT_GAME_MONEY, item->sl64CompositeUseGameMoney))
        return ui::toast(root, {kToast}, ui::words("ui.Error.3"));
    // Filled by the call below. The place counts from 0 and the boxes from 10000, so place 1 puts
    // the message on box 20000.
    int missingPlace = 0;
    int missing = 0;
    if (!me().items().CanCompositeItem(shown(), missingPlace, missing))
        return ui::toast(partBoxes(recipe(), *item), {(missingPlace + 1) * 10000, 10000},
            ui::words("ui.Characterinfo.equipItem.firstCraft"));
    if (!screen_.check_PointOver(POINT_ITEM, 1, shown(), ui::find(root, {kToast})))
        return;
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_COMPOSITE(shown()); // nothing can be pressed until it is answered
}

void ItemGuide::composeQuickly()
{
    // Worked out anew rather than taken from showPrice(), because stock and money may have changed
    // since. Only the item's id is sent, not the plan.
    ItemPlan plan;
    std::int64_t price = 0;
    if (!me().items().CanQuickCompositeItem(shown(), 1, plan, price))
        return;
    if (!me().canPay(POINT_GAME_MONEY, price))
        return ui::toast(screen_.popupRoot(), {kToast}, ui::words("ui.Error.3"));
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_QUICK_COMPOSITE(shown());
}

void ItemGuide::hear(const AbsLayer::Packet& packet)
{
    const PacketReader answer = packet.payloadReader();
    if (packet.id == reply::ItemComposed) {
        playComposed();
        changed_();
    } else if (packet.id == reply::ItemComposedQuickly && answer.i32(0) == 1) {
        ItemPlan plan;
        std::int64_t price = 0;
        // Taken from the answer and not from the screen, since the player may have moved on to
        // another item while waiting.
        const int item = answer.i32(4);
        if (!me().Can_Item_Composite_Quick(item, plan, price))
            return;
        // The replay needs the recipe of this very item on screen. Otherwise the whole change is
        // applied in one go.
        if (recipe() && shown() == item) {
            isReplaying_ = true;
            // The length of the path at the start. Steps into missing parts make it longer, and
            // the replay is over once something is composed at this length again.
            replayDepth_ = path_.size();
            replay();
        } else { // nobody is looking
            me().update_Item_Composite_Quick(item);
        }
        changed_();
    }
}

// The server composes an item with all its parts at once. Here each step is shown and applied in its turn.
void ItemGuide::replay()
{
    // One round of the replay: if the current item can be made, it is; if not, the path is led
    // down to a part that can. playComposed() and afterComposed() then lead back here by timers.
    // When the recipe has gone or no part can be made, the replay gives up and loads the data
    // anew.
    if (!recipe())
        return endReplay(true);
    if (me().items().CanCompositeItem(shown()))
        return playComposed();
    if (!findPartToCompose())
        return endReplay(true);
    showStep();
    later(0.1f, [this] { playComposed(); });
}

void ItemGuide::endReplay(bool reload)
{
    // The flag is cleared in the same step, so one replay asks for a reload at most once, and
    // calls outside a replay do nothing. No reload is needed when the replay has applied every
    // step itself.
    if (std::exchange(isReplaying_, false) && reload)
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}

bool ItemGuide::findPartToCompose()
{
    // Searches in depth. On success path_ ends at a part that can be composed now; on failure it
    // is as before. If A lacks B, and B lacks D, which can be made, the path goes from A to A, B,
    // D.
    const ST_ItemInfo* item = itemInfo(shown());
    std::map<int, int> needed;
    for (int i = 0; item && i < std::min<int>(item->ucPartCount, kItemParts); ++i) {
        const int part = item->slItemUniqueNumberPart[i];
        // Adds up repeated parts: with 2 pieces in each of two places, the second asks for 4 in
        // stock.
        needed[part] += item->partCounts[i];
        // Skipping parts that are already on the path keeps a circle of recipes from recursing
        // without end.
        if (me().items().HasItem(part, needed[part]) || std::count(path_.begin(), path_.end(), part) > 0)
            continue;
        path_.push_back(part);
        if (me().items().CanCompositeItem(part) || findPartToCompose())
            return true;
        path_.pop_back();
    }
    return false;
}

void ItemGuide::later(float seconds, std::function<void()> action)
{
    screen_.once("ItemGuide", seconds, [action = std::move(action)](float) { action(); });
}

void ItemGuide::playComposed()
{
    constexpr float gathering = 0.4f;
    Node* panel = recipe();
    const int item = shown();
    if (!panel || !itemInfo(item))
        return endReplay(true);
    showRecipe();

    // Stays 0 if the effect can't be started; the waiting times below then still hold, only
    // shorter.
    float length = 0;
    if (const auto spark = effects().startEffect("e/gacha_spark0.xml", "gacha_spark0", length, false, false, gathering))
        if (Node* box = ui::find(panel, {kItemBox})) {
            spark->setPosition(box->width() / 2, box->height() / 2);
            box->add(spark, 10);
        }
    panel->run(engine::sequence(
        {engine::wait(gathering), engine::call([] { sounds().playEffect(SoundManager::ITEM_COMPOSITE1); })}));
    flyParts(*panel, item);
    LayoutManager::showMessageBox(ui::find(screen_.popupRoot(), {kToast}),
        ui::words("ui.PieceComposite.success").c_str(), length + gathering, 0.9f);

    if (isReplaying_) {
        // Only a replay changes the player's data here, one item at a time. If a step can't be
        // applied, the local data no longer follows the server's, so it is loaded again.
        if (!me().update_Item_Composite(item))
            return endReplay(true);
        // The wanted item itself has now been made. Ending here keeps afterComposed() from
        // starting another round.
        if (path_.size() <= replayDepth_)
            endReplay(false);
        changed_();
        // Drawn again because the stock has just changed.
        showRecipe();
    }
    // Has to come after showRecipe(), which enables the button again. It stays off until
    // afterComposed() draws the next step.
    ui::enable(recipe(), {kCompose}, false);
    later(length + 0.9f, [this, item] { afterComposed(item); });
}

void ItemGuide::flyParts(Node& panel, int itemId)
{
    // The same length as gathering in playComposed(), so the last piece arrives as the sound is
    // played.
    constexpr float time = 0.4f;
    constexpr int most = 5;
    const ST_ItemInfo* item = itemInfo(itemId);
    Node* target = ui::find(&panel, {kItemBox});
    Node* boxes = partBoxes(&panel, *item);
    if (!target || !boxes)
        return;
    // The boxes lie deeper in the tree than the flying sprites, which are children of the panel,
    // so the point goes through world coordinates.
    const auto middleOf = [&panel](const Node& box) {
        return panel.fromWorld(box.toWorld({box.width() / 2, box.height() / 2}));
    };
    int place = 0;
    for (const Part& part : partsOf(*item)) {
        const Node* box = ui::find(boxes, {++place * 10000});
        // At most 5 sprites for each part, however many are needed. With a need of 0 the loop
        // never starts, so nothing is divided by 0.
        const int count = std::min(part.needed, most);
        for (int i = 0; box && i < count; ++i) {
            const auto flying = engine::Sprite::create(
                text::format("Kelda/image/face/item_%d.jpg", itemInfo(part.item)->slItemImageUniqueNumber));
            flying->setPosition(middleOf(*box));
            flying->setScale(0);
            // The pieces leave one after another: with 4 of them each flies for 0.1 seconds and
            // the last starts at 0.3. Until its turn a sprite has scale 0 and can't be seen.
            flying->run(engine::sequence({engine::wait(time / count * i), engine::scaleTo(0, 0.5f),
                engine::together({engine::scaleTo(time / count, 1), engine::moveTo(time / count, middleOf(*target))}),
                engine::removeSelf()}));
            panel.add(flying, 5);
        }
    }
}

void ItemGuide::afterComposed(int item)
{
    if (!recipe())
        return endReplay(true);
    showCount();
    // A finished part leads back to the recipe that wanted it. The item is compared because the
    // player may have gone elsewhere during the effect; the first item of the path always stays.
    if (path_.size() > 1 && shown() == item)
        path_.pop_back();
    showStep();
    if (isReplaying_)
        later(0.2f, [this] { replay(); });
}

// --- What an item gives

void showItemStats(engine::Node* lines, int itemId, int star)
{
    // Counts only the stats that the item has, so the lines follow each other without gaps.
    int line = 0;
    for (int stat = 0; stat < STAT_COUNT; ++stat) {
        ST_DISPLAY_STAT row;
        if (AbsLayer::makeItemOneStatString(
                static_cast<std::uint8_t>(stat), itemId, static_cast<std::uint8_t>(star), row))
            ui::setRichText(lines, {ui::kText + line++},
                {{row.name, kStatName}, {row.value, kStatValue}, {row.bonus, kStatBonus}}, 20);
    }
    // Empties the lines that a previous item may have filled. It stops at the first number without
    // a label, so the labels have to be numbered without gaps.
    while (ui::find(lines, {ui::kText + line}))
        ui::setRichText(lines, {ui::kText + line++}, {}, 20);
}
