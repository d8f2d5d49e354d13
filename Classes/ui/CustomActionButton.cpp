/*
 * Builds a picture button from a layout element and turns touches into looks, hold events and
 * clicks. The pictures are child nodes found again by name, so building, tinting and pressing must
 * agree on names and parents. onTouchBegan opens a press, and forceTouchEnded is the one place
 * that closes it, whether the finger lifts, slides away, is cancelled or the button leaves the
 * scene. While a press with a hold callback lasts, schedule_onTouchBegan keeps rescheduling itself
 * with shorter delays. Callbacks may change the button, so its state is checked again after them.
 */
#include "ui/CustomActionButton.h"

#include "engine/render/DrawingNodes.h"
#include "engine/widget/ScrollView.h"
#include "manager/LayoutAttributes.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"

#include <cmath>
#include <cstring>

using namespace layout;
using engine::Color3;
using engine::Node;
using engine::Point;
using engine::RefPtr;
using engine::Size;
using engine::Sprite;

namespace {

constexpr float kPressedScale = 0.96f;
constexpr float kSlideTolerance = 8;
constexpr const char* kRepeat = "schedule_onTouchBegan";
constexpr Color3 kGrey{100, 100, 100};

// Asked at the start, during and at the end of a touch, so a press that began before loading
// started gives no click.
bool areButtonsOff()
{
    return layouts().getIsAsyncLoad() || layouts().getIsIgnoreMenuEvent();
}

Point middle(const Node* node)
{
    return {node->width() / 2, node->height() / 2};
}

}

// --- Hits on visible pixels

RefPtr<CustomMutable> CustomMutable::create(const std::string& file)
{
    const auto picture = engine::make<CustomMutable>();
    if (!picture->init(file))
        return nullptr;
    // The pixel methods count four bytes to a pixel, so any other format is converted first.
    if (picture->format_ != engine::PixelFormat::RGBA8888) {
        picture->pixels_ = picture->converted(engine::PixelFormat::RGBA8888)->pixels();
        picture->format_ = engine::PixelFormat::RGBA8888;
    }
    return picture;
}

bool CustomMutable::isZeroPixel(const std::uint8_t* pixel)
{
    // All four bytes must be zero: a pixel with alpha 0 but some colour left still counts as
    // solid.
    return std::all_of(pixel, pixel + 4, [](std::uint8_t byte) { return byte == 0; });
}

bool CustomMutable::tapsOnNonTransparent(Point point) const
{
    const engine::Rect all{0, 0, static_cast<float>(width_), static_cast<float>(height_)};
    // The sizes are tested first because the remainders below would otherwise divide by zero.
    if (width_ <= 0 || height_ <= 0 || !all.contains(point))
        return false;
    const int column = static_cast<int>(point.x) % width_;
    // Rows count down while y goes up: in a picture 10 high, y 3 reads row 7. The remainder keeps
    // the row below the height, where bytesAt would give null.
    const int row = (height_ - static_cast<int>(point.y)) % height_;
    return !isZeroPixel(bytesAt(column, row));
}

const std::uint8_t* CustomMutable::bytesAt(int column, int row) const
{
    if (column < 0 || row < 0 || column >= width_ || row >= height_)
        return nullptr;
    // In a picture 10 wide, column 3 of row 2 is pixel 23 and starts at byte 92.
    return &pixels_[static_cast<std::size_t>(row * width_ + column) * 4];
}

engine::Color4 CustomMutable::pixelAt(Point point) const
{
    const std::uint8_t* bytes = bytesAt(static_cast<int>(point.x), static_cast<int>(point.y));
    return bytes ? engine::Color4{bytes[0], bytes[1], bytes[2], bytes[3]} : engine::Color4{0, 0, 0, 0};
}

void CustomMutable::setPixelAt(Point point, engine::Color4 color)
{
    if (auto* bytes = const_cast<std::uint8_t*>(bytesAt(static_cast<int>(point.x), static_cast<int>(point.y))))
        std::memcpy(bytes, &color, 4);
}

// --- Pictures

RefPtr<CustomActionButton> CustomActionButton::create(const pugi::xml_node& pictureElement)
{
    const auto button = engine::make<CustomActionButton>();
    // The background comes first, since the caption is placed and hung on its nodes.
    if (!button->setButtonBGSprite(pictureElement))
        return nullptr;
    // Just the first child is looked at; an element with another name leaves the button without a
    // caption.
    if (const auto caption = pictureElement.first_child(); std::string_view(caption.name()) == "SPRITE")
        button->setButtonSRCSprite(caption);
    return button;
}

CustomActionButton::~CustomActionButton()
{
    // The listener's functions hold a bare pointer to this button, so they must be gone before it
    // is.
    engine::dispatcher().remove(listener_);
}

namespace {

RefPtr<Sprite> maskedPicture(const std::string& baseName)
{
    const auto holder = Sprite::create();
    holder->setContentSize(LayoutManager::createMaskSprite(holder, baseName));
    return holder;
}

RefPtr<Sprite> slicedPicture(const std::string& file, Size size)
{
    const auto holder = Sprite::create();
    holder->setContentSize(size);
    const auto slices = engine::NineSlice::create(file);
    slices->setContentSize(size);
    slices->setAnchor(0.5f, 0.5f);
    slices->setPosition(middle(holder));
    // setColor looks for the name "custom" to tint the slices instead of their empty holder.
    holder->add(slices, 0, "custom");
    return holder;
}

}

bool CustomActionButton::setButtonBGSprite(const pugi::xml_node& element)
{
    const auto written = [&](const char* name) { return std::string(element.attribute(name).as_string()); };
    if (written("normalImage").empty())
        return false;
    const bool hasDisabled = has(element, "disableImage");
    // Without a selected picture the normal one serves for both looks.
    const char* selectedName = has(element, "selectedImage") ? "selectedImage" : "normalImage";
    RefPtr<Sprite> normalOne, selectedOne, disabledOne;
    // A masked button gets no disabled picture, so setEnable greys it instead.
    if (has(element, "mask")) {
        normalOne = maskedPicture(written("normalImage"));
        selectedOne = maskedPicture(written(selectedName));
        hitFile_ = picture(element, "normalImage") + ".png";
    } else if (has(element, "w") && has(element, "h")) {
        normalOne = slicedPicture(written("normalImage"), size(element));
        selectedOne = slicedPicture(written(selectedName), size(element));
        disabledOne = hasDisabled ? slicedPicture(written("disableImage"), size(element)) : nullptr;
        hitFile_ = written("normalImage");
    } else {
        normalOne = Sprite::create(picture(element, "normalImage"));
        selectedOne = Sprite::create(picture(element, selectedName));
        disabledOne = hasDisabled ? Sprite::create(picture(element, "disableImage")) : nullptr;
        hitFile_ = picture(element, "normalImage");
    }
    // An action above 0 makes the selected picture replace the normal one during a press; 2 also
    // turns off the pixel test.
    const int action = integer(element, "action");
    separateSelected_ = action > 0;
    ignoresPixels_ = action == 2;
    addPictures(normalOne, selectedOne, disabledOne);
    return true;
}

void CustomActionButton::addPictures(Node* normalOne, Node* selectedOne, Node* disabledOne)
{
    setContentSize(normalOne->contentSize());
    normalOne->setCascadeOpacity(true);
    selectedOne->setCascadeOpacity(true);
    for (Node* one : {normalOne, selectedOne, disabledOne})
        if (one) {
            one->setAnchor(0.5f, 0.5f);
            one->setPosition(middle(normalOne));
        }
    add(normalOne, 0, "normalbtn");
    // A selected picture that replaces the normal one must be its sibling, or hiding the normal
    // one would hide both. Otherwise it lies on the normal one and shrinks with it.
    Node* holder = separateSelected_ ? static_cast<Node*>(this) : normalOne;
    holder->add(selectedOne, 1, "selectedbtn");
    selectedOne->setVisible(false);
    if (disabledOne) {
        normalOne->add(disabledOne, 2, "disablebtn");
        disabledOne->setVisible(false);
    }
}

Node* CustomActionButton::selected() const
{
    // Must choose the same parent as addPictures, or the selected picture is not found.
    const Node* holder = separateSelected_ ? static_cast<const Node*>(this) : normal();
    return holder ? holder->childNamed("selectedbtn") : nullptr;
}

void CustomActionButton::setButtonSRCSprite(const pugi::xml_node& element)
{
    const bool isMasked = has(element, "mask");
    const auto addCaption = [&](Node* holder, const char* attribute, const char* name) -> Node* {
        if (!holder)
            return nullptr;
        // A look without a caption picture of its own borrows the normal one.
        const char* source = has(element, attribute) ? attribute : "normalImage";
        const auto caption =
            isMasked ? maskedPicture(element.attribute(source).as_string()) : Sprite::create(picture(element, source));
        caption->setAnchor(number(element, "ax", 0.5f), number(element, "ay", 0.5f));
        // Offsets count from the middle of the normal picture: at 100 by 40, an offsetx of 10 puts
        // the caption at 60, 20.
        caption->setPosition(middle(normal()) + Point{number(element, "offsetx"), number(element, "offsety")});
        holder->add(caption, 0, name);
        return caption;
    };
    Node* shown = addCaption(normal(), "normalImage", "normalimage");
    apply(shown, element, Scale);
    if (Node* pressedOne = addCaption(selected(), "selectedImage", "selectedimage"))
        apply(pressedOne, element, Scale);
    addCaption(normal()->childNamed("disablebtn"), "disableImage", "disableimage");
    // A tab caption without a disabled picture starts out dimmed.
    if (!isMasked && has(element, "bTab") && !has(element, "disableImage"))
        shown->setColor({150, 150, 150});
}

// --- Looks

void CustomActionButton::setEnable(bool enable)
{
    isEnabled_ = enable;
    Node* disabled = normal() ? normal()->childNamed("disablebtn") : nullptr;
    // A button with a disabled picture merely shows or hides it and keeps its colours.
    if (disabled)
        disabled->setVisible(!enable);
    else
        setEnableColor(enable);
}

void CustomActionButton::setEnabled(bool enable)
{
    isEnabled_ = enable;
    if (normal())
        normal()->setVisible(true);
    // The selected picture goes on while the normal one stays visible under it.
    if (selected())
        selected()->setVisible(!enable);
}

void CustomActionButton::setEnableColor(bool enable)
{
    setColor(enable ? Color3{} : kGrey);
}

void CustomActionButton::setColor(Color3 color)
{
    // A masked or sliced picture lies in a holder that shows nothing itself.
    const auto tint = [color](Node* one) {
        if (!one)
            return;
        Node* inner = one->childNamed("src");
        if (!inner)
            inner = one->childNamed("custom");
        (inner ? inner : one)->setColor(color);
    };
    tint(normal());
    tint(selected());
    if (normal())
        tint(normal()->childNamed("normalimage"));
    if (selected())
        tint(selected()->childNamed("selectedimage"));
    Sprite::setColor(color);
}

void CustomActionButton::showPressed()
{
    if (separateSelected_) {
        normal()->setVisible(false);
        if (!selected())
            return;
        selected()->setVisible(true);
        if (Node* caption = selected()->childNamed("selectedimage"))
            caption->setScale(kPressedScale);
    } else if (scales_) {
        // In this mode the selected picture is a child of the normal one, so both shrink together.
        normal()->setScale(kPressedScale);
        if (selected())
            selected()->setVisible(true);
    }
}

void CustomActionButton::showReleased()
{
    if (!normal())
        return;
    normal()->setVisible(true);
    Node* pressedOne = selected();
    if (pressedOne && pressedOne->visible()) {
        if (Node* caption = separateSelected_ ? pressedOne->childNamed("selectedimage") : nullptr)
            caption->setScale(1);
        // If neither holds, showPressed changed nothing, so a selected picture put up by
        // setEnabled stays.
        if (separateSelected_ || scales_)
            pressedOne->setVisible(false);
    }
    if (!separateSelected_ && scales_)
        normal()->setScale(1);
}

// --- Touches

engine::TouchListener CustomActionButton::touchListener(bool swallow)
{
    engine::TouchListener listener;
    listener.began = [this](const engine::Touch& touch) { return onTouchBegan(touch); };
    listener.moved = [this](const engine::Touch& touch) { onTouchMoved(touch); };
    listener.ended = [this](const engine::Touch& touch) { onTouchEnded(touch); };
    // A cancelled touch restores the look and ends the hold, but never clicks.
    listener.cancelled = [this](const engine::Touch&) { forceTouchEnded(); };
    listener.swallow = swallow;
    return listener;
}

void CustomActionButton::setActionEvent()
{
    if (normal())
        listener_ = engine::dispatcher().listen(normal(), touchListener(false));
}

void CustomActionButton::setActionNotiEvent(int priority)
{
    if (normal())
        listener_ = engine::dispatcher().listen(priority, this, touchListener(true));
}

bool CustomActionButton::checkAllNodeVisible(const Node* node)
{
    return node && node->visibleInTree();
}

bool CustomActionButton::isHit(const engine::Touch& touch) const
{
    const Node* shown = normal();
    // The touch is measured in the picture's own space, and must also pass the scroll view's test
    // of what is shown there.
    return shown && engine::Rect{0, 0, shown->width(), shown->height()}.contains(touch.in(shown))
        && engine::ScrollView::isShownAt(shown, touch.location);
}

// A picture that can't be read counts as solid.
bool CustomActionButton::isSolidAt(const engine::Touch& touch)
{
    if (ignoresPixels_)
        return true;
    // The file is read once and kept; after a failed read the pointer stays null and the next test
    // tries again.
    if (!hitPicture_)
        hitPicture_ = CustomMutable::create(hitFile_);
    return !hitPicture_ || hitPicture_->tapsOnNonTransparent(touch.in(normal()));
}

bool CustomActionButton::onTouchBegan(const engine::Touch& touch)
{
    // isPressed_ turns away a second finger while the first is still down.
    if (areButtonsOff() || !isEnabled_ || isPressed_ || !checkAllNodeVisible(normal()) || !isHit(touch))
        return false;
    // While a forced tutorial points at another tag, the button shows no press and skips the pixel
    // test, but the press itself still counts.
    const bool isForTutorial = tutorial().IsForcePlaying() && tag() != tutorial().getCurButtonTargetTag();
    if (showsPress_ && !isForTutorial) {
        // This returns before any state changes, so a touch on an empty pixel leaves nothing to
        // undo.
        if (separateSelected_ && !isSolidAt(touch))
            return false;
        showPressed();
    }
    isPressed_ = true;
    touchStart_ = touch.location;
    // The hold state is complete before Pressed is told, because the callback may end the press at
    // once; scheduleRepeat then sees that and does nothing.
    if (holdCallback_) {
        isHeld_ = true;
        heldTime_ = 0;
        tell(Pressed);
        scheduleRepeat(firstDelay_);
    }
    return true;
}

void CustomActionButton::onTouchMoved(const engine::Touch& touch)
{
    // Sliding ends a press only on buttons made sensitive; by default the finger may wander and
    // come back.
    if (!isPressed_ || !isSensitive_ || areButtonsOff())
        return;
    const Point way = touch.location - touchStart_;
    // Each axis is judged alone: a slide of 7, 7 keeps the press, while 9 on one axis ends it.
    if (std::abs(way.x) > kSlideTolerance || std::abs(way.y) > kSlideTolerance)
        forceTouchEnded();
}

void CustomActionButton::onTouchEnded(const engine::Touch& touch)
{
    const RefPtr<CustomActionButton> self(this); // a click may close the screen
    // forceTouchEnded clears the flag, so it is saved first. The other conditions are read
    // afterwards, so a release callback that disables the button also prevents the click.
    const bool wasPressed = isPressed_;
    forceTouchEnded();
    if (wasPressed && isEnabled_ && !areButtonsOff() && isHit(touch))
        layouts().menuCallback(this);
}

// However a press ends, the picture comes back and the repeat stops.
void CustomActionButton::forceTouchEnded()
{
    // Clearing the flag first makes a second call harmless, even one made from the callback below.
    if (!std::exchange(isPressed_, false))
        return;
    if (showsPress_)
        showReleased();
    cancel(kRepeat);
    if (std::exchange(isHeld_, false))
        tell(std::exchange(longPressFired_, false) ? ReleasedAfterLongPress : Released);
}

void CustomActionButton::exited()
{
    Sprite::exited();
    forceTouchEnded();
}

// --- Holding

void CustomActionButton::setActionData(
    int value, engine::Trackable* target, HoldCallback callback, bool longPressWanted)
{
    holdValue_ = value;
    holdTarget_ = target;
    // A weak pointer that is empty can't tell a target that died from one never given; this flag
    // can.
    hasHoldTarget_ = target != nullptr;
    holdCallback_ = std::move(callback);
    longPressWanted_ = longPressWanted;
}

void CustomActionButton::setRepeatTimes(float firstDelay, float shortestInterval)
{
    firstDelay_ = firstDelay;
    shortestInterval_ = shortestInterval;
}

void CustomActionButton::tell(int event)
{
    if (!holdCallback_ || (hasHoldTarget_ && !holdTarget_.callable()))
        return;
    const HoldCallback callback = holdCallback_; // it may be replaced by what it calls
    callback(event, holdValue_, this);
}

void CustomActionButton::scheduleRepeat(float delay)
{
    // Callers may have told the callback just before, and it may have ended the press.
    if (isPressed_)
        once(kRepeat, delay, [this, delay](float) { schedule_onTouchBegan(delay); }); // late frames don't slow it
}

// Slow at first, then ever faster; at the shortest interval several at a time.
void CustomActionButton::schedule_onTouchBegan(float dt)
{
    // The longest time comes first because the search takes the first match: after 1.2 seconds it
    // finds 3 extra calls, so 4 in that round.
    constexpr struct {
        float heldFor;
        int extra;
    } bursts[] = {{2.0f, 15}, {1.5f, 7}, {1.0f, 3}, {0.5f, 1}};

    // Keeps the button alive if a callback drops the last other reference to it.
    const RefPtr<CustomActionButton> self(this);
    const auto goesOn = [this] { return isPressed_ && isEnabled_ && holdCallback_; };
    if (!goesOn())
        return;
    tell(Repeated);
    constexpr float rounding = 0.001f;
    // Each slow round is 0.05 shorter. By default the delays run from 1 second down to 0.25 in 16
    // rounds, then 0.2 takes the fast path. The small margin keeps float error from counting 0.2
    // as still slow.
    if (dt > shortestInterval_ + rounding) {
        scheduleRepeat(dt - 0.05f);
        // Fires at most once in a press, right after the first slow repeat, and makes the release
        // report ReleasedAfterLongPress.
        if (longPressWanted_ && !std::exchange(longPressFired_, true))
            tell(LongPress);
        return;
    }
    // Counts fast rounds only: at 0.2 each, the third brings 0.6 and with it the first extra call.
    heldTime_ += dt;
    const auto burst =
        std::find_if(std::begin(bursts), std::end(bursts), [this](const auto& row) { return heldTime_ > row.heldFor; });
    // Any of these calls may end the press, disable the button or clear the callback, so each is
    // preceded by a check.
    for (int i = 0; burst != std::end(bursts) && i < burst->extra && goesOn(); ++i)
        tell(Repeated);
    scheduleRepeat(shortestInterval_);
}
