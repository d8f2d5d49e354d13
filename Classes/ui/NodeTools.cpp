/*
 * Helpers that reach into laid-out node trees by a path of tags and fill, show, colour or move
 * what they find. Most go through find and do nothing if the node is missing or of another kind,
 * so a screen can be filled without checking each part. Tables get a source object that calls the
 * caller's fill function for each row asked for, and boxes choose their parts by the kind of
 * reward. Repeating actions carry a tag, by which they are stopped or kept from being started
 * twice.
 */
#include "ui/NodeTools.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ContentsHideInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/text/RichText.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Widgets.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "player/PlayerRecords.h"
#include "ui/BaseTextTableView.h"
#include "ui/CustomActionButton.h"
#include "ui/EffectSprite.h"

using engine::Label;
using engine::Sprite;
using engine::TableView;

namespace ui {

// --- Finding

Node* find(const Node* root, Path path)
{
    // An empty path means the root itself, even a null one, so callers can pass a node they
    // already hold with {}.
    if (path.size() == 0)
        return const_cast<Node*>(root);
    return root ? root->childAt(path) : nullptr;
}

// --- Filling

std::string defaultFont()
{
    return GameContext::getCtx()->getCurLocale_DefaultFontName();
}

std::string localized(const std::string& key)
{
    return StringManager::getStringManager()->getStringValue(key);
}

void setText(Node* root, Path path, const std::string& text)
{
    // A missing node fails all the casts, and so does a node that can't hold text; both are passed
    // over.
    Node* node = find(root, path);
    if (auto* label = dynamic_cast<Label*>(node))
        label->setText(text);
    else if (auto* bitmap = dynamic_cast<engine::BitmapLabel*>(node))
        bitmap->setText(text);
    else if (auto* box = dynamic_cast<engine::EditBox*>(node))
        box->setText(text);
    else if (auto* lines = dynamic_cast<BaseTextTableView*>(node))
        lines->setString(text);
}

void setLine(Node* root, Path path, const std::string& words)
{
    auto* label = find<Label>(root, path);
    if (!label)
        return;
    // Only the words before the first line break count.
    const std::string line = words.substr(0, words.find_first_of("\r\n"));
    label->setText(line);
    if (label->lineCount() <= 1)
        return;
    // Halves the range between a length that fits and one that doesn't. If 12 of 20 fit, it tries
    // 10, 15, 12 and 13 and ends with 12. Each try writes to the label and counts its lines with
    // the dots included.
    std::size_t fits = 0;
    for (std::size_t tooLong = line.size(); tooLong - fits > 1;) {
        const std::size_t half = (fits + tooLong) / 2;
        label->setText(text::cut(line, half) + "...");
        (label->lineCount() > 1 ? tooLong : fits) = half;
    }
    // The last try may have been one that was too long, so the best cut is written again.
    label->setText(text::cut(line, fits) + "...");
}

std::string textAt(const Node* root, Path path)
{
    const Node* node = find(root, path);
    if (auto* label = dynamic_cast<const Label*>(node))
        return label->text();
    if (auto* bitmap = dynamic_cast<const engine::BitmapLabel*>(node))
        return bitmap->text();
    if (auto* box = dynamic_cast<const engine::EditBox*>(node))
        return box->text();
    if (auto* lines = dynamic_cast<const BaseTextTableView*>(node))
        return lines->getString();
    return {};
}

bool isFeatureOff(const std::string& feature)
{
    const auto* table = CInfoMgr::GetInstance()->GetContentsHideInfoMgr(GameContext::getCtx()->GetDataVersion());
    // If there is no table for this data version, the feature counts as on.
    return table && table->isContentsHide(feature, false);
}

void setRichText(Node* root, Path path, const std::vector<ColoredText>& parts, float fontSize)
{
    auto* rich = find<engine::RichText>(root, path);
    if (!rich)
        return;
    // The new parts replace the old ones and are tagged 1, 2, 3 in their order.
    rich->removeAllElements();
    int tag = 0;
    for (const ColoredText& part : parts)
        rich->append(engine::make<engine::RichTextElement>(++tag, part.color, 255, part.text, defaultFont(), fontSize));
}

void setNumber(Node* root, Path path, std::int64_t number)
{
    setText(root, path, StringManager::createWithCommaFormat(std::to_string(number)));
}

void setColor(Node* root, Path path, engine::Color3 color)
{
    if (Node* node = find(root, path))
        node->setColor(color);
}

void show(Node* root, Path path, bool visible)
{
    if (Node* node = find(root, path))
        node->setVisible(visible);
}

void showOnly(Node* root, Path path, int tag, std::initializer_list<int> among)
{
    // Children not listed stay as they are; a tag outside the list hides all the listed ones.
    Node* parent = find(root, path);
    for (const int each : among)
        show(parent, {each}, each == tag);
}

void chooseTab(Node* root, Path path, int firstTag, int count, int open)
{
    // The open tab is the one disabled, so it can't be pressed again. From tag 100 with three tabs
    // and 1 open, 100 and 102 are enabled and 101 is not.
    Node* tabs = find(root, path);
    for (int i = 0; i < count; ++i)
        enable(tabs, {firstTag + i}, i != open);
}

void setPicture(Node* root, Path path, const std::string& file)
{
    LayoutManager::setTextureImage(find<Sprite>(root, path), file);
}

void setMaskPicture(Node* root, Path path, const std::string& baseName)
{
    LayoutManager::setTextureMaskImage(find(root, path), baseName, {0, 0}, true);
}

void setGrey(Node* root, Path path, bool grey)
{
    // Other nodes than EffectSprite are passed over. Turning grey off removes whatever effect was
    // set, not just the grey one.
    if (auto* picture = find<EffectSprite>(root, path))
        picture->setEffect(grey ? EffectGreyScale::create() : nullptr);
}

void setBar(Node* root, Path path, double value, double whole)
{
    // 30 of 120 scales to 0.25. Values outside the range are clamped, and a whole of 0 shows a
    // full bar.
    if (Node* bar = find(root, path))
        bar->setScaleX(whole > 0 ? static_cast<float>(std::clamp(value / whole, 0.0, 1.0)) : 1);
}

void enable(Node* root, Path path, bool enabled)
{
    // Of these three kinds the first that matches is switched; anything else is left alone.
    Node* node = find(root, path);
    if (auto* button = dynamic_cast<CustomActionButton*>(node))
        button->setEnable(enabled);
    else if (auto* menu = dynamic_cast<engine::Menu*>(node))
        menu->setEnabled(enabled);
    else if (auto* widget = dynamic_cast<engine::Button*>(node))
        widget->setEnabled(enabled);
}

void toast(Node* root, Path path, const std::string& text)
{
    LayoutManager::showMessageBox(find(root, path), text.c_str());
}

// --- A choice of one

constexpr int kChoiceMark = 8000;

Node* choiceRow(const Node* list, int index)
{
    // Rows are tagged 10000, 20000, 30000, so index 2 is the third.
    return find(list, {(index + 1) * 10000});
}

void toggleChoice(Node* list, int index)
{
    // Hides the marks of all other rows and flips the one at the index, so choosing the chosen row
    // again leaves none. The walk ends at the first missing tag, so rows must be numbered without
    // gaps.
    for (int i = 0; Node* row = choiceRow(list, i); ++i) {
        const Node* mark = find(row, {kChoiceMark});
        show(row, {kChoiceMark}, i == index && mark && !mark->visible());
    }
}

int chosenRow(const Node* list)
{
    // Gives the first row with a visible mark, or -1 if no row has one.
    for (int i = 0; const Node* row = choiceRow(list, i); ++i)
        if (const Node* mark = find(row, {kChoiceMark}); mark && mark->visible())
            return i;
    return -1;
}

// --- Tables

namespace {

// Belongs to its table, which asks it for rows.
class RowSource : public engine::Object, public engine::TableSource {
public:
    RowSource(std::size_t count, FillRow fill)
        : count_(static_cast<int>(count))
        , fill_(std::move(fill))
    {
    }
    int cellCount(TableView*) override { return count_; }
    engine::Size cellSize(TableView* view, int index) override { return layouts().tableCellSizeForIndex(view, index); }
    engine::RefPtr<engine::TableCell> cellAt(TableView* view, int index) override
    {
        // The layout makes the cell and fill_ then writes the row's content. This happens whenever
        // the table asks, also after fillTable has returned, so whatever the function captured
        // must still be alive then.
        auto cell = layouts().tableCellAtIndex(view, index);
        if (Node* row = rowContent(cell))
            fill_(*row, index);
        return cell;
    }

private:
    const int count_;
    const FillRow fill_;
};

TableView* setRows(Node* root, Path path, std::size_t count, FillRow fill)
{
    auto* view = find<TableView>(root, path);
    if (!view)
        return nullptr;
    // The count is fixed here; a list that grows or shrinks needs a new source through fillTable
    // or refillTable.
    const auto rows = engine::make<RowSource>(count, std::move(fill));
    view->setSource(rows);
    // Keeps the source alive as long as the table, since the local reference ends with this
    // function. It comes after setSource, so the old source is let go only once the table has the
    // new one. The table's user object must therefore not be used for anything else.
    view->setUserObject(rows);
    return view;
}

}

TableView* fillTable(Node* root, Path path, std::size_t count, FillRow fill)
{
    TableView* view = setRows(root, path, count, std::move(fill));
    if (view)
        view->reload();
    return view;
}

TableView* refillTable(Node* root, Path path, std::size_t count, FillRow fill)
{
    TableView* view = setRows(root, path, count, std::move(fill));
    if (view)
        view->reloadKeepingOffset();
    return view;
}

int rowOf(const Node* sender)
{
    // Climbs from the pressed node through its parents to the cell around it; the sender may be
    // the cell itself. Outside a table the result is -1.
    for (const Node* node = sender; node; node = node->parent())
        if (auto* cell = dynamic_cast<const engine::TableCell*>(node))
            return cell->index();
    return -1;
}

Node* rowContent(engine::TableCell* cell)
{
    if (!cell || cell->childCount() == 0)
        return nullptr;
    // A cell without a child of this tag gives its first child instead.
    Node* content = cell->childByTag(kRowContent);
    return content ? content : cell->children().front().get();
}

// --- Boxes

namespace {

const ST_ItemInfo* itemInfo(int itemId)
{
    // The data table depends on the player's data version and may be missing, so callers must be
    // ready for null.
    const auto* items = CInfoMgr::GetInstance()->GetItemInfoMgr(GameContext::getCtx()->GetDataVersion());
    return items ? items->GetItemInfo(itemId) : nullptr;
}

const ST_CharacterInfo* heroInfo(int heroId)
{
    const auto* heroes = CInfoMgr::GetInstance()->GetCharacterInfoMgr(GameContext::getCtx()->GetDataVersion());
    return heroes ? heroes->GetCharacterInfo(heroId) : nullptr;
}

void showTagged(Node* box, std::initializer_list<int> tags, bool visible)
{
    // A tag of 0 or less means that the box has no such part.
    for (const int tag : tags)
        if (tag > 0)
            show(box, {tag}, visible);
}

}

std::string itemName(int itemId)
{
    const ST_ItemInfo* info = itemInfo(itemId);
    if (!info)
        return {};
    // Soul stones take their name from another field than the other items.
    return localized(info->ucType == ITEM_SOUL_STONE ? info->cstrEngScriptName : info->cstrEngName);
}

std::string heroName(int heroId)
{
    const ST_CharacterInfo* info = heroInfo(heroId);
    return info ? localized(info->cstrEngName) : "";
}

std::string vipName(int vipLevel)
{
    return localized(text::format("vip.%d", vipLevel));
}

std::string pointName(const ST_Point& point)
{
    // For items and heroes the param is an id and gives the name; other kinds are named by their
    // type alone.
    if (point.type == POINT_ITEM)
        return itemName(point.param);
    if (point.type == POINT_HERO)
        return heroName(point.param);
    return words(text::format("ui.point.type.%d", point.type));
}

void showItem(Node* box, int itemId, const RewardTags& tags)
{
    // A box may have shown a point icon before, so the parts for that are hidden and those for
    // items shown.
    showTagged(box, {tags.icon, tags.back}, false);
    showTagged(box, {tags.face, tags.frame}, true);
    if (const ST_ItemInfo* info = itemInfo(itemId))
        LayoutManager::makeItemBoxUI(
            box, info->slItemImageUniqueNumber, info->ucRank, info->ucType, tags.face, tags.frame, tags.mark);
}

void showReward(Node* box, const ST_Point& reward, const RewardTags& tags)
{
    // A reward of no kind hides the whole box; the empty path stands for the box itself, and a
    // null box is harmless here.
    show(box, {}, reward.type != POINT_NONE);
    if (!box || reward.type == POINT_NONE)
        return;
    if (reward.type == POINT_ITEM) {
        showItem(box, reward.param, tags);
    } else if (reward.type == POINT_HERO) {
        const ST_CharacterInfo* hero = heroInfo(reward.param);
        // Each of the three branches also hides what the others show, so one box can hold
        // different rewards in turn.
        showTagged(box, {tags.icon, tags.back}, false);
        showTagged(box, {tags.face, tags.frame, tags.mark}, true);
        // A hero given as a reward is shown at rank 0, level 1 and the star he starts with; one
        // without data gets 0 stars.
        LayoutManager::makeCharacterBoxUI(
            box, reward.param, 0, hero ? hero->ucStartStarRank : 0, 1, tags.face, tags.frame, tags.mark, 0);
    } else {
        showTagged(box, {tags.face, tags.frame, tags.mark}, false);
        showTagged(box, {tags.icon, tags.back}, true);
        LayoutManager::makePointIconBoxUI(box, reward.type, tags.large, tags.icon, tags.back);
    }
    // Written for all three kinds: a value of 5 becomes "x5".
    if (tags.count > 0)
        setText(box, {tags.count}, text::format("x%d", int{reward.value}));
}

void showHero(Node* box, const ST_Character& hero)
{
    LayoutManager::makeCharacterBoxUI(box, hero.id, hero.reinforcementRank, hero.star, hero.level);
}

void showPlayer(Node* row, const ST_PlayerBasic& player, const PlayerTags& tags)
{
    setPicture(row, {tags.face}, text::format("Kelda/image/face/a%d.png", int{player.profileImage}));
    setMaskPicture(row, {tags.frame}, text::format("Kelda/image/mask/frame_profile_%d", player.frameIndex));
    setText(row, {tags.level}, std::to_string(player.level));
    setText(row, {tags.name}, player.nickName);
}

// --- Moving

engine::RefPtr<engine::Action> shake()
{
    // Each group of three adds up to nothing, as in 10 - 20 + 10, so after 15 steps and 0.45
    // seconds the node is back where it was. Stopped halfway, it would stay shifted.
    engine::ActionList steps;
    for (const float way : {10.f, -20.f, 10.f, 8.f, -16.f, 8.f, 5.f, -10.f, 5.f, 4.f, -8.f, 4.f, 2.f, -4.f, 2.f})
        steps.push_back(engine::moveBy(0.03f, {way, 0}));
    return engine::sequence(steps);
}

engine::RefPtr<engine::Action> bob()
{
    // Down and up by the same 20, so the node doesn't wander however long it runs.
    return engine::forever(engine::sequence({engine::moveBy(0.5f, {0, -20}), engine::moveBy(0.5f, {0, 20})}));
}

engine::RefPtr<engine::Armature> makeFigure(const std::string& name)
{
    const std::string file = "Kelda/image/animation/" + name + ".csb";
    // A figure already known needs no file. Otherwise the file must exist and load before the
    // armature can be made; if either fails, the result is null.
    if (!engine::armatures().has(name) && (!engine::files().exists(file) || !engine::armatures().load(file)))
        return nullptr;
    return engine::Armature::create(name);
}

void blink(Node* root, Path path, bool on, std::uint8_t from)
{
    constexpr std::uint8_t dark = 20;
    constexpr std::uint8_t bright = 150;
    constexpr int action = 1801;
    Node* node = find(root, path);
    show(node, {}, on);
    if (!node)
        return;
    // Stopped before a new one starts, so that two glows don't pull at the same opacity. The tag
    // leaves the node's other actions running.
    node->stopTagged(action);
    if (!on)
        return;
    // Started from 20 it goes up to 150 and back; from 150, or any other value, it goes down to 20
    // first and then up to 150. When it is turned off, the opacity stays where it was.
    node->setOpacity(from);
    const auto glowing = engine::forever(engine::sequence(
        {engine::fadeTo(0.8f, from == dark ? bright : dark), engine::fadeTo(0.8f, from == dark ? dark : bright)}));
    glowing->setTag(action);
    node->run(glowing);
}

// --- Waiting

constexpr int kSpinning = 1800;

void spin(Node* node)
{
    // One already turning is left alone; a second action would add its turn to the first.
    if (!node || node->actionTagged(kSpinning))
        return;
    // Half a turn in half a second, so one full turn each second.
    const auto turning = engine::forever(engine::rotateBy(0.5f, -180));
    turning->setTag(kSpinning);
    node->run(turning);
}

void stopSpinning(Node* node)
{
    if (node)
        node->stopTagged(kSpinning);
}

void showSpinner(Node* root, Path path, bool visible)
{
    Node* node = find(root, path);
    // A missing node is fine: show, spin and stopSpinning each check for it.
    show(node, {}, visible);
    if (visible)
        spin(node);
    else
        stopSpinning(node);
}

engine::RefPtr<engine::ColorLayer> dimmer(std::uint8_t opacity)
{
    const auto layer = engine::ColorLayer::create({0, 0, 0, opacity});
    const auto spinner = Sprite::create("Kelda/image/loading.png");
    // In the middle of the layer, as a child of it, so the two come and go together.
    spinner->setPosition(layer->width() / 2, layer->height() / 2);
    spin(spinner);
    layer->add(spinner, 1);
    return layer;
}

engine::RefPtr<Sprite> container(engine::Size size)
{
    const auto box = Sprite::create();
    // The sprite has no picture; the rect gives it a size for children to be placed in.
    box->setRect({0, 0, size.width, size.height});
    return box;
}

} // namespace ui
