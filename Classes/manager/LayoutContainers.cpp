// The elements that take input or scroll.
#include "GameContext.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widgets.h"
#include "manager/LayoutAttributes.h"
#include "manager/LayoutManager.h"
#include "ui/BaseTextTableView.h"
#include "ui/CustomActionButton.h"
#include "ui/CustomPageView.h"
#include "ui/CustomScale9GridSprit.h"
#include "ui/CustomTableView.h"

using namespace layout;
using engine::RefPtr;
using engine::Size;
using engine::SpriteItem;

namespace {

// In the order in which SpriteItem::create takes its pictures.
constexpr const char* kStates[] = {"normalImage", "selectedImage", "disabledImage"};
constexpr int kNormal = 0;

engine::Point middle(Size size)
{
    return {size.width / 2, size.height / 2};
}

engine::Point offset(pugi::xml_node element)
{
    return {number(element, "offsetx"), number(element, "offsety")};
}

// A menu stands with its item in its middle, named and shown as its element says.
void addMenuNode(engine::Node* parent, pugi::xml_node element, engine::MenuItem* item, int itemTag)
{
    // Item and menu share one tag, so the element can be found by it at either level.
    item->setTag(itemTag);
    apply(item, element, Scale);
    const auto menu = engine::Menu::create();
    // With cascading on both levels the opacity that is set on the menu below reaches the pictures
    // of the item.
    menu->setCascadeOpacity(true);
    item->setCascadeOpacity(true);
    menu->add(item);
    menu->setPosition(point(element));
    apply(menu, element, Rotation | Opacity | Visible);
    parent->add(menu, 0, itemTag);
}

// A picture for each state, and one on top of each where the element has a caption.
using Picture = std::function<RefPtr<engine::Node>(pugi::xml_node element, const char* attribute)>;

// Returns null when the normal picture is missing, as the other states can't stand alone; callers
// then add nothing. make is called for the states and again for the caption, and isn't kept.
RefPtr<SpriteItem> makeItem(pugi::xml_node element, const Picture& make, engine::MenuItem::Callback pressed)
{
    RefPtr<engine::Node> states[std::size(kStates)];
    for (std::size_t i = 0; i < std::size(kStates); ++i)
        if (has(element, kStates[i]))
            states[i] = make(element, kStates[i]);
    if (!states[kNormal])
        return nullptr;
    const pugi::xml_node caption = element.first_child();
    // Only the first child can be the caption. Without a child the name is empty and the loop is
    // skipped.
    if (std::string_view(caption.name()) == "SPRITE")
        for (std::size_t i = 0; i < std::size(kStates); ++i)
            if (states[i] && has(caption, kStates[i])) {
                const auto over = make(caption, kStates[i]);
                over->setAnchor(0.5f, 0.5f);
                // The size of the normal picture serves all states, so the caption doesn't jump on
                // a press: 100 by 40 with an offset of (5, -2) puts it at (55, 18).
                over->setPosition(middle(states[kNormal]->contentSize()) + offset(caption));
                states[i]->add(over);
            }
    return SpriteItem::create(states[0], states[1], states[2], std::move(pressed));
}

RefPtr<engine::Node> plainPicture(pugi::xml_node element, const char* attribute)
{
    return engine::Sprite::create(picture(element, attribute));
}

}

// Captures nothing and asks for the manager at the moment of the press.
engine::MenuItem::Callback LayoutManager::pressed()
{
    return [](Node* sender) { getLayoutManager()->menuCallback(sender); };
}

// --- Menus

void LayoutManager::addMenu(Node* parent, Element element)
{
    const Element kind = element.first_child();
    const std::string_view name = kind.name();
    // A dialog menu builds its own dimmer item, so it branches off before makeItem.
    if (name == "MENUITEMDIALOG")
        return addModalDialog(parent, element, kind);
    if (name != "MENUITEMSPRITE" && name != "MENUITEMIMAGE")
        return;
    const auto item = makeItem(kind, plainPicture, pressed());
    if (!item)
        return;
    // The tag is a sum: menu 100 with item 5 gives 105, so the layout has to keep the sums apart.
    addMenuNode(parent, element, item, tag(element) + tag(kind));
    // The parent is the menu that addMenuNode has just made, so this can't come earlier.
    item->parent()->setName(element.attribute("name").as_string());
    LAYOUT_HELPER::triggerAction(item, element);
}

void LayoutManager::addMaskMenu(Node* parent, Element element)
{
    const Element kind = element.first_child();
    if (std::string_view(kind.name()) != "MENUITEMSPRITE")
        return;
    // The mask settings come from the menu element, while the picture comes from source, which is
    // the item or its caption. The holder takes the size that addMaskImage returns, because
    // makeItem centres captions by the content size.
    const auto masked = [&](Element source, const char* attribute) -> RefPtr<Node> {
        const auto holder = Sprite::create();
        holder->setContentSize(addMaskImage(holder, element, source.attribute(attribute).as_string()));
        return holder;
    };
    if (const auto item = makeItem(kind, masked, pressed()))
        addMenuNode(parent, element, item, tag(element) + tag(kind));
}

// --- Modal dialogs: the root of every popup

namespace {

// Touches on the dialog must not reach the dimmer behind it.
void addCatcher(engine::Node* behind, Size size, engine::Point place, engine::MenuItem::Callback pressed)
{
    constexpr int silent = 25007002;
    const auto item = SpriteItem::create(
        tiledSprite("zeropoint.png", size), tiledSprite("zeropoint.png", size), nullptr, std::move(pressed));
    // The press is still reported through the given callback, but with this tag instead of the
    // dimmer's.
    item->setTag(silent);
    const auto menu = engine::Menu::create();
    menu->add(item);
    menu->setPosition(place);
    behind->add(menu, 0, silent);
}

}

// Builds two things in parent: the dimmer with its menu at z 0, and the dialog above it at z 1.
// The catcher is a child of the dimmer, so it lies between them and takes touches that no control
// of the dialog has used.
void LayoutManager::addModalDialog(Node* parent, Element menu, Element element)
{
    const Size visible = engine::director().visibleSize();
    const auto opacity = static_cast<std::uint8_t>(std::clamp(integer(menu, "bgOpacity", 100), 0, 255));
    const auto dimmer = tiledSprite("blackpoint.png", visible);
    // A second sprite with the same look, so that pressing the dimmer changes nothing visible.
    const auto pressedDimmer = tiledSprite("blackpoint.png", visible);
    dimmer->setOpacity(opacity);
    pressedDimmer->setOpacity(opacity);
    const auto background = SpriteItem::create(dimmer, pressedDimmer, nullptr, pressed());

    RefPtr<Sprite> dialog;
    Point place;
    if (pattern(element) == NineSlice) {
        int x = 0, y = 0, width = 0, height = 0;
        // Works out place and size relative to the dimmer, which is as large as the visible area.
        // A stretched dialog has its size from the element, any other from its picture.
        getPositionSize(dimmer, element, x, y, width, height);
        dialog = CustomScale9GridSprit::create(
            picture(element), static_cast<float>(width), static_cast<float>(height), number(element, "size"));
        place = {static_cast<float>(x), static_cast<float>(y)};
    } else {
        dialog = Sprite::create(picture(element));
        place = centredPoint(dimmer, element);
    }
    // Needs the finished size and place of the dialog, so it follows both branches.
    addCatcher(dimmer, dialog->contentSize(), place, pressed());
    dialog->setAnchor(0.5f, 0.5f);
    dialog->setPosition(place);
    apply(dialog, element, Scale | Opacity | Visible);
    // The dialog has the menu's tag alone; the dimmer's menu further down has the sum of both
    // tags.
    parent->add(dialog, 1, tag(menu));
    addChilden(dialog, element.first_child());
    // Kept on parent for whoever closes the popup; 1 when the attribute is missing.
    parent->setUserWord(integer(element, "hideAction", 1));

    addMenuNode(parent, menu, background, tag(menu) + tag(element));
    Node* node = background->parent();
    node->setName(menu.attribute("name").as_string());
    if (has(menu, "y"))
        node->setY(visible.height / 2); // windows may be taller than the design
    // The action runs on the dialog, so the dimmer doesn't move with it.
    LAYOUT_HELPER::triggerAction(dialog, menu);
}

// --- Buttons

void LayoutManager::addActionButton(Node* parent, Element element)
{
    constexpr int chatMenu = 26000000;
    constexpr int chatLock = 7909;
    const Element pictures = element.first_child();
    // The button reads its pictures from the first child; when it can't be made, the element is
    // left out.
    const auto button = CustomActionButton::create(pictures);
    if (!button)
        return;
    // The chat menu is set up through setActionNotiEvent, with -1 for the lock and -2 for its
    // other buttons.
    if (tag(element) == chatMenu)
        button->setActionNotiEvent(tag(pictures) == chatLock ? -1 : -2);
    else
        button->setActionEvent();
    button->setPosition(centredPoint(parent, element));
    apply(button, element, Anchor | Look);
    button->setSensitive(flag(element, "sensitive", false));
    button->setScaleAction(flag(element, "scaleAction", true));
    parent->add(button, integer(element, "zorder"), tag(element) + tag(pictures));
}

void LayoutManager::addUIButton(Node* parent, Element element)
{
    const auto button = engine::Button::create(
        picture(element, "normalImage"), picture(element, "selectedImage"), picture(element, "disabledImage"));
    // The element's size counts only for a nine-slice button.
    if (pattern(element) == NineSlice) {
        button->setNineSlice(true);
        button->setContentSize(size(element));
    }
    button->setCallback(
        [](engine::Button* sender, engine::ButtonEvent event) { getLayoutManager()->uiButtonEvent(sender, event); });
    button->setPosition(point(element));
    parent->add(button, 0, tag(element));
    addChilden(button, element.first_child());
}

// --- Tables

void LayoutManager::addTableView(Node* parent, Element element)
{
    constexpr int chatTable = 650000;
    // The chat table is another class, but from here on both are set up alike through the common
    // base.
    RefPtr<CustomTableView> view;
    if (tag(element) == chatTable) {
        const auto chat = CustomNotificationTableView::create(this, size(element));
        chat->setActionEvent();
        view = chat;
    } else {
        view = CustomTableView::create(this, size(element));
    }
    view->setDirection(String2DIRECTION(element.attribute("layout_direction").as_string()));
    // Lets cellTemplate find the rows again when the table asks for cells. It is a bare pointer
    // into the XML tree, so the document must outlive the table.
    view->setUserPointer(element.internal_object());
    // Anything but "bottomup", a missing attribute included, fills from the top.
    const bool upwards = std::string_view(element.attribute("layout_verticalfillorder").as_string()) == "bottomup";
    view->setFillOrder(upwards ? engine::FillOrder::BottomUp : engine::FillOrder::TopDown);
    if (flag(element, "activeScroll", true))
        if (const auto bar = ScrollBar::create(view))
            view->LaunchScrollBar(bar);
    view->setPosition(point(element));
    view->setAnchor(0.5f, 0.5f);
    apply(view, element, Look);
    // Missing means on; if the attribute is there, only 1 turns it on.
    view->setBounce(!has(element, "bounce") || integer(element, "bounce") == 1);
    parent->add(view, 0, tag(element));
}

void LayoutManager::addTextTableView(Node* parent, Element element)
{
    const auto view = BaseTextTableView::create(integer(element, "w"), integer(element, "h"));
    if (has(element, "alignment"))
        view->setCustomAlignment(String2HALIGNMENT(element.attribute("alignment").as_string()));
    view->setTextColor(color(element));
    view->setFontName(GameContext::getCtx()->getCurLocale_DefaultFontName());
    view->setFontSize(integer(element, "fontSize"));
    view->setLineHeight(integer(element, "line_h"));
    engine::TableView* rows = view->getTableView();
    rows->setDirection(String2DIRECTION(element.attribute("layout_direction").as_string()));
    // Fixed here; no attribute of the element is read for it.
    rows->setFillOrder(engine::FillOrder::BottomUp);
    rows->setTouchEnabled(!has(element, "touch") || integer(element, "touch") == 1);
    view->setPosition(point(element));
    view->setAnchor(0.5f, 0.5f);
    apply(view, element, Look);
    parent->add(view, integer(element, "zorder"), tag(element));
    // Comes last, when width, font, size and line height are known.
    view->setString(layout::text(element));
}

// The first template serves all rows, unless there are several: then each names its row.
pugi::xml_node LayoutManager::cellTemplate(engine::TableView* view, int index)
{
    // A null view or pointer gives a null element. pugixml lets such a handle be read, so callers
    // get a size of 0 by 0 and no crash.
    auto* known = view ? static_cast<pugi::xml_node_struct*>(view->userPointer()) : nullptr;
    const Element first = Element(known).first_child();
    if (!first.next_sibling())
        return first;
    // A template without idx counts as row 0. With rows 0 and 2 given, index 1 finds nothing,
    // which gives an empty cell without size.
    return Element(known).find_child([index](Element row) { return integer(row, "idx") == index; });
}

engine::Size LayoutManager::tableCellSizeForIndex(engine::TableView* view, int index)
{
    return size(cellTemplate(view, index));
}

RefPtr<engine::TableCell> LayoutManager::tableCellAtIndex(engine::TableView* view, int index)
{
    RefPtr<engine::TableCell> cell = view->dequeue();
    // A recycled cell still holds the nodes of another row, so it is emptied before it is filled
    // again.
    if (cell)
        cell->removeAll();
    else
        cell = CustomTableViewCell::create();
    const Element row = cellTemplate(view, index);
    cell->setContentSize(size(row));
    // Other templates give a cell of the right size with nothing in it.
    if (std::string_view(row.name()) == "DIALOG")
        addDialog(cell, row);
    return cell;
}

// --- Pages and panels

void LayoutManager::_addChildToRollView(Node* container, Element element)
{
    // Null for a scroll panel. Pages are handed to addPage without a position, whereas panels in a
    // scroll panel stand at their own x and y.
    auto* pages = dynamic_cast<engine::PageView*>(container);
    for (const Element child : element.children()) {
        const bool isPanel = std::string_view(child.name()) == "LAYOUT";
        // The assertion yields its condition, so a child of another kind is skipped.
        if (!ENGINE_ASSERT(isPanel))
            continue;
        // count repeats one template: 3 makes three equal panels with the same tag, 0 makes none.
        for (int i = 0; i < integer(child, "count", 1); ++i) {
            const auto panel = engine::Panel::create(size(child));
            panel->setTag(tag(child));
            addChilden(panel, child.first_child());
            if (pages) {
                pages->addPage(panel);
            } else {
                panel->setPosition(point(child));
                container->add(panel);
            }
        }
    }
}

void LayoutManager::addPageView(Node* parent, Element element)
{
    const auto view = CustomPageView::create();
    view->setContentSize(size(element));
    view->setPosition(point(element));
    view->setVisible(integer(element, "hide") != 1);
    view->setTouchEnabled(flag(element, "touchenabled", true));
    parent->add(view, 0, tag(element));
    _addChildToRollView(view, element);
    // The pages have to exist before the view can go to the first one.
    view->scrollTo(0, 0);
    // Set after the building above, so that nothing done there is reported as a turned page.
    view->setTurned([](engine::PageView* sender) { getLayoutManager()->pageViewEvent(sender, sender->currentPage()); });
}

void LayoutManager::addScrollView(Node* parent, Element element)
{
    Size room = size(element);
    // Only a width and a height that are both negative ask for the whole window.
    const bool coversWindow = room.width < 0 && room.height < 0;
    if (coversWindow) {
        const Size visible = engine::director().visibleSize();
        // The scale of 1.2 below makes up for the 10/12: a window of 1200 by 600 gives a room of
        // 1000 by 500, shown at 1200 by 600 with its content enlarged.
        room = {visible.width * 10 / 12, visible.height * 10 / 12};
    }
    const auto view = engine::ScrollPanel::create(room);
    if (coversWindow)
        view->setScale(1.2f);
    view->setPosition(point(element));
    view->setInnerSize({number(element, "inner_w"), number(element, "inner_h")});
    // Unlike in tables, a missing attribute means no bounce.
    view->setBounce(integer(element, "bounce") == 1);
    const std::string_view direction = element.attribute("direction").as_string();
    // Any other text leaves the direction the panel was created with. data() may be passed on
    // because the view covers a whole null-terminated string.
    if (direction == "horizontal" || direction == "vertical" || direction == "both")
        view->setDirection(String2DIRECTION(direction.data()));
    // Only Visible: with Scale included, a missing attribute would set the 1.2 back to 1.
    apply(view, element, Visible);
    parent->add(view, 0, tag(element));
    _addChildToRollView(view, element);
}

// A plain container: the positions of its children count from the panel, not from parent.
void LayoutManager::addLayout(Node* parent, Element element)
{
    const auto panel = engine::Panel::create(size(element));
    panel->setPosition(point(element));
    parent->add(panel, 0, tag(element));
    addChilden(panel, element.first_child());
}
