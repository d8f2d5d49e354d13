// The elements that show something. Those that take input or scroll are in LayoutContainers.cpp.
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/render/DrawingNodes.h"
#include "engine/widget/Widgets.h"
#include "lib/TextFormat.h"
#include "manager/LayoutAttributes.h"
#include "manager/LayoutManager.h"
#include "ui/CustomParallaxNode.h"
#include "ui/CustomRichText.h"
#include "ui/CustomScale9GridSprit.h"
#include "ui/CustomTableView.h"
#include "ui/EffectSprite.h"

using namespace layout;
using engine::Label;
using engine::Rect;
using engine::RefPtr;
using engine::Size;

namespace {

std::string defaultFont()
{
    return GameContext::getCtx()->getCurLocale_DefaultFontName();
}

}

// --- Pictures

// A picture that is still to be loaded keeps its room, so that what stands in it is placed the same.
LayoutManager::Sprite* LayoutManager::fillWhenLoaded(
    Sprite* placeholder, const std::string& file, Element element, int width, int height)
{
    // A plain picture takes its room from the size of its file, or 0 by 0 when that cannot be
    // read. Tiled and nine-slice pictures take the width and height passed in.
    const Pattern kind = pattern(element);
    const Size room = kind == Plain ? engine::Image::sizeOf(file).value_or(Size{})
                                    : Size{static_cast<float>(width), static_cast<float>(height)};
    placeholder->setRect({0, 0, room.width, room.height});
    // The entry carries what is needed to finish the picture later: its pattern, size, corner and
    // the placeholder's present texture. It holds the node in a RefPtr, so the node stays alive
    // even if its screen drops it first.
    _pushAsyncLoadFile(
        file, {placeholder, element.name(), kind, width, height, integer(element, "size"), placeholder->texture()});
    return placeholder;
}

RefPtr<LayoutManager::Sprite> LayoutManager::makePicture(Element element, int width, int height)
{
    const std::string file = picture(element);
    const auto w = static_cast<float>(width);
    const auto h = static_cast<float>(height);
    // This comes before the pattern is looked at, so a waiting tiled or nine-slice picture also
    // starts as a simple sprite; the entry remembers its pattern.
    if (waitsForPicture(file))
        return fillWhenLoaded(Sprite::create(), file, element, width, height);
    switch (pattern(element)) {
    case Tiled:
        return tiledSprite(file, {w, h});
    case NineSlice:
        return CustomScale9GridSprit::create(file, w, h, number(element, "size"));
    default:
        return file.empty() ? Sprite::create() : Sprite::create(file);
    }
}

void LayoutManager::addSprite(Node* parent, Element element)
{
    int x = 0, y = 0, width = 0, height = 0;
    getPositionSize(parent, element, x, y, width, height);
    const auto sprite = makePicture(element, width, height);
    sprite->setPosition(static_cast<float>(x), static_cast<float>(y));
    apply(sprite, element, Anchor | Look | Color | Flip | Blending);
    parent->add(sprite, integer(element, "zorder"), tag(element));
}

void LayoutManager::addDialog(Node* parent, Element element)
{
    int x = 0, y = 0, width = 0, height = 0;
    getPositionSize(parent, element, x, y, width, height);
    const auto dialog = makePicture(element, width, height);
    // A tiled or nine-slice dialog has a box of its own and follows the alignment rules of
    // getPositionSize. A plain one goes where centredPoint puts it.
    const Point place =
        pattern(element) == Plain ? centredPoint(parent, element) : Point{static_cast<float>(x), static_cast<float>(y)};
    dialog->setPosition(regional(element, place));
    apply(dialog, element, Anchor | Look);
    parent->add(dialog, integer(element, "zorder"), tag(element));
    // Children come after the dialog has its size, because getPositionSize measures them against
    // their parent. The action comes last: when the element asks for one, it overwrites the scale
    // and ends at 1, whatever was applied before.
    addChilden(dialog, element.first_child());
    LAYOUT_HELPER::triggerAction(dialog, element);
}

void LayoutManager::addScale9Sprite(Node* parent, Element element)
{
    int x = 0, y = 0, width = 0, height = 0;
    getPositionSize(parent, element, x, y, width, height);
    const std::string file = picture(element);
    const Size whole = engine::Image::sizeOf(file).value_or(Size{});
    const float edge = number(element, "size");
    // The middle slice is what remains inside an edge of equal width on all four sides: a 60 by 40
    // picture with size 10 gives a rectangle at 10, 10 of 40 by 20.
    const auto slices =
        engine::NineSlice::create(file, Rect{edge, edge, whole.width - 2 * edge, whole.height - 2 * edge});
    slices->setContentSize({static_cast<float>(width), static_cast<float>(height)});
    slices->setAnchor(0.5f, 0.5f);
    slices->setPosition(static_cast<float>(x), static_cast<float>(y));
    apply(slices, element, Look);
    parent->add(slices, 0, tag(element));
}

void LayoutManager::addAnimation(Node* parent, Element element)
{
    if (!has(element, "count"))
        return;
    const std::string pattern = picture(element);
    std::vector<RefPtr<engine::SpriteFrame>> pictures;
    // The file name is a format that takes the number of the picture. A count of 3 asks for 0, 1
    // and 2; if 1 fails to load, the animation goes on with the two others.
    for (int i = 0; i < integer(element, "count"); ++i)
        if (engine::Texture* texture = engine::textures().load(text::format(pattern, i)))
            pictures.push_back(
                engine::SpriteFrame::create(texture, {0, 0, texture->size().width, texture->size().height}));
    const auto sprite = Sprite::create(text::format(pattern, 0));
    sprite->setPosition(centredPoint(parent, element));
    apply(sprite, element, Anchor | Look | Blending);
    parent->add(sprite, integer(element, "zorder"), tag(element));
    if (!pictures.empty())
        sprite->run(engine::forever(engine::frames(pictures, number(element, "DelayPerUnit", 0.3f))));
}

void LayoutManager::addEFFectSprite(Node* parent, Element element)
{
    const std::string file = picture(element);
    const bool waits = waitsForPicture(file);
    // While its own file is awaited, the effect sprite is made from zeropoint.png and then queued.
    // If create gives null, the element is left out and nothing is queued.
    const RefPtr<EffectSprite> sprite = EffectSprite::create(waits ? "zeropoint.png" : file);
    if (!sprite)
        return;
    if (waits)
        fillWhenLoaded(sprite, file, element, 0, 0);
    sprite->setPosition(centredPoint(parent, element));
    apply(sprite, element, Anchor | Look);
    parent->add(sprite, integer(element, "zorder"), tag(element));
}

void LayoutManager::addMaskSprite(Node* parent, Element element)
{
    int x = 0, y = 0, width = 0, height = 0;
    getPositionSize(parent, element, x, y, width, height);
    const auto holder = Sprite::create();
    // The holder has no picture of its own. Opacity and flip go to the parts inside addMaskImage,
    // while scale, rotation and visibility go to the holder, so that picture and mask turn and
    // grow as one.
    addMaskImage(holder, element);
    holder->setPosition(static_cast<float>(x), static_cast<float>(y));
    apply(holder, element, Scale | Rotation | Visible);
    parent->add(holder, 0, tag(element));
}

void LayoutManager::addMaskDialog(Node* parent, Element element)
{
    const auto holder = Sprite::create();
    // The holder takes the picture's size before its children are built, because they are placed
    // by their parent's width and height. addMaskSprite builds no children and leaves this out.
    holder->setContentSize(addMaskImage(holder, element));
    holder->setPosition(centredPoint(parent, element));
    apply(holder, element, Scale | Rotation | Visible);
    parent->add(holder, integer(element, "zorder"), tag(element));
    addChilden(holder, element.first_child());
}

void LayoutManager::addImageView(Node* parent, Element element)
{
    const std::string file = picture(element);
    const auto view = engine::ImageView::create();
    if (waitsForPicture(file)) {
        view->setContentSize(engine::Image::sizeOf(file).value_or(Size{}));
        _pushAsyncLoadFile(
            file, {view, element.name(), pattern(element), integer(element, "w"), integer(element, "h"), 0, nullptr});
    } else if (!file.empty()) {
        view->load(file);
    }
    // Done after both branches, so a nine-slice view has the w and h of its element and not the
    // size of its picture, whether that is loaded or still awaited.
    if (pattern(element) == NineSlice) {
        view->setNineSlice(true);
        view->setContentSize(size(element));
    }
    view->setPosition(point(element));
    apply(view, element, Scale);
    parent->add(view, 0, tag(element));
    addChilden(view, element.first_child());
}

// --- Parallax

void LayoutManager::addParallaxNode(Node* parent, Element element)
{
    const auto node = CustomParallaxNode::create();
    // The width has to be set before the children are built: addParallaxDialog reads it to find
    // how far each layer moves.
    node->setWidth(number(element, "w"));
    parent->add(node, 0, tag(element));
    addChilden(node, element.first_child());
}

// Layers farther away are narrower and so move less.
void LayoutManager::addParallaxDialog(Node* parent, Element element)
{
    auto* parallax = dynamic_cast<CustomParallaxNode*>(parent);
    if (!parallax)
        return;
    const Point scale{number(element, "scaleX", 1), number(element, "scaleY", 1)};
    const float visible = GameContext::getVisibleSize().width;
    const float way = parallax->getWidth() - visible;
    // The ratio is what the layer has beyond the screen, divided by what the whole node has. With
    // a screen of 1000, a node of 3000 and a layer of 2000 it is 1000 / 2000 = 0.5; a layer as
    // wide as the screen gets 0. A node exactly as wide as the screen has no way to go, so the
    // division is avoided.
    const float ratio = way != 0 ? (number(element, "w") * scale.x - visible) / way : 0;
    for (const Element dialog : element.children("DIALOG")) {
        const auto layer = makePicture(dialog, integer(dialog, "w"), integer(dialog, "h"));
        if (pattern(dialog) == Plain)
            layer->setScale(scale.x, scale.y);
        else
            apply(layer, dialog, Opacity);
        layer->setAnchor(0, 0);
        layer->setTag(tag(dialog));
        // x is scaled along with the width, so that plain pictures side by side still meet: with
        // scaleX 2 one of 400 ends at 800, and its neighbour with x 400 begins there.
        parallax->add(layer, 0, Point{ratio, 0}, Point{number(dialog, "x") * scale.x, number(dialog, "y")});
        addChilden(layer, dialog.first_child());
    }
}

void LayoutManager::addClippingNode(Node* parent, Element element)
{
    const auto width = static_cast<float>(integer(element, "w"));
    const auto height = static_cast<float>(integer(element, "h"));
    // The window lies around the node's origin: 200 by 100 reaches from -100, -50 to 100, 50.
    const Rect window{-width / 2, -height / 2, width, height};
    const auto place = [&](Node* node) {
        node->setContentSize({width, height});
        apply(node, element, Anchor);
        node->setPosition(point(element));
    };
    const auto shape = engine::DrawNode::create();
    shape->addRect(window, {255, 255, 255, 255});
    const auto clip = engine::ClippingNode::create(shape);
    place(clip);
    parent->add(clip, 0, tag(element));
    // With test 1 the window shows as a translucent green rectangle. It is added to the parent
    // above the clip, not inside it, and is placed by the same lambda so that the two coincide.
    if (integer(element, "test") == 1) {
        const auto shown = engine::DrawNode::create();
        shown->addRect(window, {0, 255, 0, 64});
        place(shown);
        parent->add(shown, 1);
    }
    addChilden(clip, element.first_child());
}

// --- Texts

void LayoutManager::addLabel(Node* parent, Element element)
{
    // An alignment is what gives the text a box of w by h; without one the size is empty and
    // valignment is not read. In a box, a missing valignment means top, but an unknown word means
    // center.
    const bool isBoxed = has(element, "alignment");
    const std::string font = has(element, "fontname") ? element.attribute("fontname").as_string() : defaultFont();
    const auto label = Label::create(layout::text(element), font, static_cast<float>(integer(element, "fontSize")),
        isBoxed ? size(element) : Size{},
        isBoxed ? String2HALIGNMENT(element.attribute("alignment").as_string()) : engine::HAlign::Left,
        isBoxed ? String2VALIGNMENT(element.attribute("valignment").as_string("top")) : engine::VAlign::Top);
    label->setPosition(point(element));
    apply(label, element, Anchor | Look | Color);
    parent->add(label, integer(element, "zorder"), tag(element));
}

void LayoutManager::addBMFont(Node* parent, Element element)
{
    const auto label =
        engine::BitmapLabel::create(element.attribute("font").as_string(), element.attribute("text").as_string());
    if (!label)
        return;
    label->setPosition(point(element));
    apply(label, element, Anchor | Look | Color);
    parent->add(label, 0, tag(element));
}

void LayoutManager::addLRichText(Node* parent, Element element)
{
    const auto rich = CustomRichText::create();
    rich->setAdaptSize(false);
    rich->setContentSize(size(element));
    rich->setPosition(regional(element, point(element)));
    apply(rich, element, Anchor);
    parent->add(rich, integer(element, "zorder"), tag(element));
}

// --- Edit boxes

// What is typed shows in the label, where screens put text as well.
static void mirrorTypedText(engine::EditBox* box, Label* label)
{
    box->setTextVisible(false);
    // Runs on the label with interval 0, so once a frame. The captured pointers are plain ones, as
    // a RefPtr to the box held by its own child would keep both alive. The label must therefore
    // stay inside the box.
    label->every("mirrorTypedText", 0, [box, label, shown = std::string()](float) mutable {
        const std::string now = box->shownText();
        // Compared with the last text copied, not with what the label shows. A hint put into the
        // label stays while the box is empty, because shown starts empty too; typing replaces it,
        // and deleting everything then leaves the label empty.
        if (now != shown)
            label->setText(shown = now);
    });
}

void LayoutManager::addEditBox(Node* parent, Element element)
{
    constexpr int chatBox = 6003;
    constexpr int typedText = 9000;
    constexpr float margin = 14; // the frame of the background
    const Size room = size(element);
    const Point middle{room.width / 2, room.height / 2};
    const auto fontSize = static_cast<float>(integer(element, "fontSize"));
    RefPtr<engine::EditBox> box;
    if (tag(element) == chatBox) {
        const auto chat = CustomNotificationEditBox::create(room, Sprite::create());
        chat->setActionEvent();
        box = chat;
    } else {
        box = engine::EditBox::create(room, Sprite::create());
    }

    const auto background =
        engine::NineSlice::create(element.attribute("filename").as_string("Kelda/image/black_edit.png"));
    background->setContentSize(room);
    background->setAnchor(0.5f, 0.5f);
    background->setPosition(middle);
    box->add(background, 0);

    const auto align = has(element, "alignment") ? String2HALIGNMENT(element.attribute("alignment").as_string())
                                                 : engine::HAlign::Left;
    // The text is as wide as the box less the frame on both sides: a box of 300 gives 300 - 28 =
    // 272.
    const auto label = Label::create({}, defaultFont(), fontSize, {room.width - 2 * margin, 0}, align, engine::VAlign::Center);
    label->setColor(color(element));
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(middle);
    box->add(label, 1, typedText);
    mirrorTypedText(box, label);

    box->setFont(defaultFont(), fontSize);
    box->setFontColor(color(element));
    // The presence of the attribute counts, not its value: a password of 0 makes a password box
    // too.
    box->setPassword(has(element, "password"));
    box->setMaxLength(integer(element, "maxlength", 8));
    box->setPosition(point(element));
    apply(box, element, Visible);
    parent->add(box, 0, tag(element));
}
