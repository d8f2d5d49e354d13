/*
 * Turns parsed layout files into trees of nodes. createLayer fetches the document, readies its
 * textures unless pictures load in the background, and passes the first element under ROOT to
 * addChilden, which picks a builder by element name. Builders of containers call addChilden again
 * for what stands inside them, so a tree grows from the top down and a parent needs its size
 * before its children are placed. getPositionSize does that placing for builders that follow the
 * alignment attributes. Masked pictures are built once and later changed by finding the parts
 * named "src" and "mask" in their holder.
 */
#include "manager/LayoutManager.h"

#include "AbsScene.h"
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"
#include "manager/LayoutAttributes.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "ui/NodeTools.h"

#include <cstring>

using namespace layout;

namespace {

LayoutManager* theManager = nullptr;

std::string ofLocale(const std::string& path)
{
    return StringManager::getStringManager()->convertLocaleFilePath(path);
}

// Gives the position of the name in the list. The match is exact, including case; a null or
// unknown text gives otherwise.
int indexOf(const char* text, std::initializer_list<const char*> names, int otherwise)
{
    int index = 0;
    for (const char* name : names) {
        if (text && std::strcmp(text, name) == 0)
            return index;
        ++index;
    }
    return otherwise;
}

}

// The cast relies on the enumerators standing in the order of these names. An unknown or missing
// name gives 1, center, which is why elements without alignment attributes count as centred.
engine::HAlign String2HALIGNMENT(const char* text)
{
    return static_cast<engine::HAlign>(indexOf(text, {"left", "center", "right"}, 1));
}

engine::VAlign String2VALIGNMENT(const char* text)
{
    return static_cast<engine::VAlign>(indexOf(text, {"top", "center", "bottom"}, 1));
}

// The values start one below the list: none is -1, horizontal 0, vertical 1 and both 2. An unknown
// name has index 1 and so becomes horizontal.
engine::ScrollDirection String2DIRECTION(const char* text)
{
    return static_cast<engine::ScrollDirection>(indexOf(text, {"none", "horizontal", "vertical", "both"}, 1) - 1);
}

// --- Life

LayoutManager* LayoutManager::getLayoutManager()
{
    if (!theManager)
        theManager = new LayoutManager;
    return theManager;
}

void LayoutManager::removeLayoutManager()
{
    // The pointer is already null while the destructor runs. A second call deletes null, which
    // does nothing, and the next getLayoutManager makes a new manager.
    delete std::exchange(theManager, nullptr);
}

LayoutManager::LayoutManager()
{
    install(static_cast<Screens*>(this));
    // One press a frame: the next one counts again.
    engine::scheduler().every(this, "setIsEventAtThisFrame", 0, [this](float) { setIsEventAtThisFrame(false); });
}

LayoutManager::~LayoutManager()
{
    install(static_cast<Screens*>(nullptr));
    Clear_UIXml();
}

// --- Layout files

void LayoutManager::Clear_UIXml()
{
    // Pointers handed out by preload_UIXml, and elements read from those documents, are invalid
    // after this.
    documents_.clear();
}

pugi::xml_document* LayoutManager::preload_UIXml(const std::string& file)
{
    // The reference is to the slot in the map, so the assignment below stores the document. A slot
    // left null is tried again at the next call.
    auto& document = documents_[file];
    if (!document)
        document = StringManager::getStringManager()->getXmlDocWithFile(file);
    return document.get();
}

pugi::xml_document* LayoutManager::createLayer(Node* parent, const std::string& file, bool)
{
    pugi::xml_document* document = preload_UIXml(file);
    // With a null parent the file is only parsed and kept, and no nodes are built.
    if (parent) {
        if (!isAsyncLoad_)
            engine::textures().prepare(picturesOf(file));
        parent->setName(file);
        addChilden(parent, document->child("ROOT").first_child());
    }
    return document;
}

void LayoutManager::addChilden(Node* parent, Element first)
{
    using Builder = void (LayoutManager::*)(Node*, Element);
    // Built at the first call and kept. The keys must match the names in layout files letter for
    // letter, SACLE9SPRITE included. An element with another name is skipped with all that stands
    // in it, and its siblings go on.
    static const std::map<std::string_view, Builder> builders = {
        {"SPRITE", &LayoutManager::addSprite},
        {"DIALOG", &LayoutManager::addDialog},
        {"SACLE9SPRITE", &LayoutManager::addScale9Sprite},
        {"ANIMATION", &LayoutManager::addAnimation},
        {"EFFSPRITE", &LayoutManager::addEFFectSprite},
        {"MASKSPRITE", &LayoutManager::addMaskSprite},
        {"MASKDIALOG", &LayoutManager::addMaskDialog},
        {"IMAGEVIEW", &LayoutManager::addImageView},
        {"PARALLAXNODE", &LayoutManager::addParallaxNode},
        {"PARALLAXCHILDDIALOG", &LayoutManager::addParallaxDialog},
        {"CLIP_NODE", &LayoutManager::addClippingNode},
        {"LABEL", &LayoutManager::addLabel},
        {"LABELBM", &LayoutManager::addBMFont},
        {"RICHTEXT", &LayoutManager::addLRichText},
        {"EDITBOX", &LayoutManager::addEditBox},
        {"MENU", &LayoutManager::addMenu},
        {"MASKMENU", &LayoutManager::addMaskMenu},
        {"ACTIONBUTTON", &LayoutManager::addActionButton},
        {"UI_BUTTON", &LayoutManager::addUIButton},
        {"TABLEVIEW", &LayoutManager::addTableView},
        {"TEXT_TABLEVIEW", &LayoutManager::addTextTableView},
        {"PAGEVIEW", &LayoutManager::addPageView},
        {"SCROLLVIEW", &LayoutManager::addScrollView},
        {"LAYOUT", &LayoutManager::addLayout},
    };
    if (!parent)
        return;
    for (Element element = first; element; element = element.next_sibling())
        if (const auto row = builders.find(element.name()); row != builders.end())
            (this->*row->second)(parent, element);
}

// --- Placing

namespace {

// Along one axis: where the middle of a box lies, and how long the box is.
struct Extent {
    int centre;
    int length;
};

// Without a length the box fills the parent and lies at its centre, whatever the place says. In a
// parent of 800, no w gives centre 400 and length 800; x 100 with w 50 gives 100 and 50.
Extent extentOf(Extent parentBox, pugi::xml_node element, const char* place, const char* length)
{
    const int middle = has(element, place) ? integer(element, place) : parentBox.centre;
    if (!has(element, length))
        return {parentBox.centre, parentBox.length};
    return {middle, static_cast<int>(number(element, length))};
}

}

// Gives the middle of the box in the parent's coordinates, with y counted upwards, and its size. A
// null parent leaves the four values as the caller set them.
void LayoutManager::getPositionSize(const Node* parent, Element element, int& x, int& y, int& width, int& height) const
{
    if (!parent)
        return;
    const engine::HAlign horizontal = String2HALIGNMENT(element.attribute("layout_hAlignment").as_string());
    const engine::VAlign vertical = String2VALIGNMENT(element.attribute("layout_vAlignment").as_string());
    const Extent across{static_cast<int>(parent->width() / 2), static_cast<int>(parent->width())};
    const Extent upright{static_cast<int>(parent->height() / 2), static_cast<int>(parent->height())};
    const bool isCentred = horizontal == engine::HAlign::Center && vertical == engine::VAlign::Center;

    if (isCentred) {
        x = has(element, "x") ? integer(element, "x") : across.centre;
        y = has(element, "y") ? integer(element, "y") : upright.centre;
        width = static_cast<int>(number(element, "w", static_cast<float>(across.length)));
        height = static_cast<int>(number(element, "h", static_cast<float>(upright.length)));
        // A -1 in either w or h replaces both with the visible size. This holds only when the
        // element is centred along both axes.
        if (number(element, "w") == -1 || number(element, "h") == -1) {
            const engine::Size visible = engine::director().visibleSize();
            width = static_cast<int>(visible.width);
            height = static_cast<int>(visible.height);
        }
    } else {
        const int w = static_cast<int>(number(element, "w"));
        const int h = static_cast<int>(number(element, "h"));
        const Extent freeX = extentOf(across, element, "x", "w");
        const Extent freeY = extentOf(upright, element, "y", "h");
        width = horizontal == engine::HAlign::Center ? freeX.length : w;
        height = vertical == engine::VAlign::Center ? freeY.length : h;
        // Along an axis tied to an edge, x or y is not read and only the offset shifts the box. In
        // a parent of 800, a w of 200 gives 100 on the left and 800 - 100 = 700 on the right.
        x = horizontal == engine::HAlign::Center ? freeX.centre
            : horizontal == engine::HAlign::Left ? w / 2
                                                 : static_cast<int>(parent->width() - static_cast<float>(w / 2));
        y = vertical == engine::VAlign::Center   ? freeY.centre
            : vertical == engine::VAlign::Bottom ? h / 2
                                                 : static_cast<int>(parent->height() - static_cast<float>(h / 2));
    }
    constexpr float farthest = 1e6f; // files may say anything
    const auto moved = [&](int place, const char* offset) {
        // Converting a float that does not fit an int is undefined, so the sum is first held
        // within a million either way. A place of 400 with an offset of -30 gives 370.
        return static_cast<int>(std::clamp(static_cast<float>(place) + number(element, offset), -farthest, farthest));
    };
    x = moved(x, "offsetx");
    y = moved(y, "offsety");
}

void LAYOUT_HELPER::triggerAction(engine::Node* node, const pugi::xml_node& element)
{
    if (!node || integer(element, "action") != 1)
        return;
    // The tutorial stops searching for its target while the node grows from a hundredth to full
    // size. The search goes on when the sequence reaches cb_endOfTriggerAction.
    tutorial().setIsPauseSearchTarget(true);
    node->setScale(0.01f);
    node->run(engine::sequence(
        {engine::scaleTo(0.1f, 1), engine::call([] { LayoutManager::getLayoutManager()->cb_endOfTriggerAction(); })}));
}

void LayoutManager::cb_endOfTriggerAction()
{
    tutorial().setIsPauseSearchTarget(false);
}

// --- Masked pictures

bool LAYOUT_HELPER::useMaskImage = false;

namespace {

constexpr const char* kEmpty = "zeropoint";

struct MaskFiles {
    std::string picture;
    std::string mask; // empty: the picture brings its own transparency
};

// Base names come without an ending. With useMaskImage "hero" gives hero.jpg and hero_Mask.jpg,
// otherwise hero.png alone, assuming the locale leaves the name as it is.
MaskFiles maskFiles(const std::string& baseName)
{
    const std::string base = ofLocale(baseName);
    if (base == kEmpty)
        return {"zeropoint.png", "zeropoint.png"};
    if (LAYOUT_HELPER::useMaskImage)
        return {base + ".jpg", base + "_Mask.jpg"};
    return {base + ".png", ""};
}

void blendMasked(engine::Sprite* picture, engine::Sprite* mask)
{
    constexpr unsigned one = 1, zero = 0, destinationColor = 0x0306;
    if (!LAYOUT_HELPER::useMaskImage || !picture || !mask)
        return;
    // The mask multiplies what is already on the screen and the picture is then added. Over a
    // background of 0.8, mask 0 and picture 0.5 give 0.5; mask 1 and picture 0 leave 0.8. So the
    // mask has to be drawn before the picture.
    picture->setBlend({one, one});
    mask->setBlend({destinationColor, zero});
}

}

engine::Size LayoutManager::createMaskSprite(Node* holder, const std::string& baseName)
{
    const MaskFiles files = maskFiles(baseName);
    const auto picture = Sprite::create(files.picture);
    const auto mask = files.mask.empty() ? nullptr : Sprite::create(files.mask);
    // The mask is added first: both parts have order 0, and blending needs it beneath the picture.
    if (mask) {
        mask->setAnchor(0, 0);
        holder->add(mask, 0, "mask");
    }
    picture->setAnchor(0, 0);
    holder->add(picture, 0, "src");
    if (ofLocale(baseName) != kEmpty)
        blendMasked(picture, mask);
    return picture->contentSize();
}

engine::Size LayoutManager::addMaskImage(Node* holder, Element element, const char* baseName)
{
    const engine::Size size = createMaskSprite(holder, baseName ? baseName : element.attribute("filename").as_string());
    const std::string_view kind = element.name();
    // Parts of a menu or dialog start at the holder's lower left corner, others lie around its
    // origin. ax and ay in the element override this.
    const float anchor = kind == "MASKMENU" || kind == "MASKDIALOG" ? 0 : 0.5f;
    for (const char* name : {"mask", "src"})
        if (auto* part = dynamic_cast<Sprite*>(holder->childNamed(name))) {
            apply(part, element, Opacity | Flip);
            part->setAnchor(number(element, "ax", anchor), number(element, "ay", anchor));
        }
    return size;
}

void LayoutManager::setTextureMaskImage(Node* holder, const std::string& baseName, Point anchor, bool resize)
{
    if (!holder || baseName.empty())
        return;
    // A holder without parts gets them here, so this also serves for the first picture. A null
    // holder or an empty name changes nothing.
    if (!holder->childNamed("src"))
        createMaskSprite(holder, baseName);
    const MaskFiles files = maskFiles(baseName);
    auto* picture = dynamic_cast<Sprite*>(holder->childNamed("src"));
    auto* mask = dynamic_cast<Sprite*>(holder->childNamed("mask"));
    if (picture) {
        picture->load(files.picture);
        picture->setAnchor(anchor);
        if (resize)
            holder->setContentSize(picture->contentSize());
    }
    if (mask && !files.mask.empty()) {
        mask->load(files.mask);
        mask->setAnchor(anchor);
    }
    blendMasked(picture, mask);
}

void LayoutManager::setTextureImage(Sprite* sprite, const std::string& path)
{
    // The path is a whole file name with its ending, unlike the base names of masked pictures. An
    // empty one keeps the present picture.
    if (sprite && !path.empty())
        sprite->load(ofLocale(path));
}
