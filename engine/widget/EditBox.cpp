/*
 * A text field that one user at a time can hold for typing. A tap or a call to type starts
 * editing, which ends the box edited before, listens for touches elsewhere and turns on SDL text
 * input; endEditing undoes this and tells the delegate. Typed changes go through typed, which
 * reports them, while setText changes the text silently. showText derives the label from text,
 * password, placeholder and editing state, so it has to follow a change to them.
 */
#include "engine/base/Utf8.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"

#include <SDL.h>
#include <algorithm>
#include <limits>

namespace engine {
namespace {

constexpr float kMargin = 5;
constexpr int kFirst = std::numeric_limits<int>::min();
constexpr Color3 kPlaceholderColor{150, 150, 150};

// A weak pointer, so a box that is destroyed doesn't remain the active one.
WeakPtr<EditBox>& activeBox()
{
    static auto* box = new WeakPtr<EditBox>;
    return *box;
}

// Text events, and the screen keyboard where the device has one.
void listenToKeyboard(bool on)
{
    if (SDL_WasInit(SDL_INIT_VIDEO))
        on ? SDL_StartTextInput() : SDL_StopTextInput();
}

std::string withoutControls(std::string text)
{
    // Bytes of multi-byte UTF-8 characters are negative or above 127, depending on the platform's
    // char, and pass either way. Line ends and tabs are removed.
    std::erase_if(text, [](char c) { return (c >= 0 && c < ' ') || c == 127; });
    return text;
}

} // namespace

RefPtr<EditBox> EditBox::create(Size size, Node* normal, Node* highlighted, Node* disabled)
{
    auto box = make<EditBox>();
    return box->initWith(size, normal, highlighted, disabled) ? box : nullptr;
}

RefPtr<EditBox> EditBox::create(Size size, const std::string& normalFile)
{
    return create(size, normalFile.empty() ? nullptr : NineSlice::create(normalFile));
}

EditBox::EditBox()
    : label_(Label::create())
{
    setAnchor(0.5f, 0.5f);
    label_->setAnchor(0, 0.5f);
    dispatcher().listen(this, touchHooksOf(this));
}

EditBox::~EditBox()
{
    // The listener captures this, so it must not outlive a box destroyed while editing.
    dispatcher().remove(elsewhere_);
}

bool EditBox::initWith(Size size, Node* normal, Node* highlighted, Node* disabled)
{
    backgrounds_[0].set(normal);
    backgrounds_[1].set(highlighted);
    backgrounds_[2].set(disabled);
    setContentSize(size);
    return true;
}

EditBox* EditBox::active()
{
    return activeBox().callable();
}

void EditBox::setText(const std::string& text)
{
    text_ = text;
    showText();
}

void EditBox::setFont(const std::string& file, float size)
{
    label_->setFont(file);
    label_->setFontSize(size);
}

void EditBox::setFontColor(Color3 color)
{
    fontColor_ = color;
    showText();
}

void EditBox::setPlaceholder(const std::string& text)
{
    placeholder_ = text;
    showText();
}

void EditBox::setPassword(bool password)
{
    password_ = password;
    showText();
}

// 0 or less means no limit. A text that is already longer stays until the next type call cuts it.
void EditBox::setMaxLength(int characters)
{
    maxLength_ = std::max(characters, 0);
}

void EditBox::showText()
{
    const bool empty = text_.empty();
    // One star for each character, not each byte. The cursor is added afterwards, so it stays
    // readable in a password.
    std::string shown = password_ ? std::string(utf8::length(text_), '*') : text_;
    if (editing_)
        shown += '|';
    else if (empty)
        shown = placeholder_;
    label_->setColor(empty && !editing_ ? kPlaceholderColor : fontColor_);
    label_->setText(shown);
}

void EditBox::beginEditing()
{
    if (editing_ || !enabled_)
        return;
    // Has to come before this box starts, since ending the other one switches text input off.
    if (EditBox* other = active())
        other->endEditing();
    editing_ = true;
    activeBox() = this;
    TouchListener listener;
    listener.began = [this](const Touch& touch) {
        if (!Rect{0, 0, width(), height()}.contains(touch.in(this)))
            endEditing();
        // Doesn't claim the touch, so a button outside the box can still react to the tap that
        // ends editing.
        return false;
    };
    elsewhere_ = dispatcher().listen(kFirst, this, std::move(listener));
    listenToKeyboard(true);
    showText();
    if (EditDelegate* delegate = delegate_.callable())
        delegate->editBegan(this);
}

void EditBox::stopEditing()
{
    editing_ = false;
    if (active() == this)
        activeBox() = nullptr;
    dispatcher().remove(elsewhere_);
    elsewhere_ = nullptr;
    listenToKeyboard(false);
    showText();
}

void EditBox::endEditing()
{
    if (!editing_)
        return;
    stopEditing();
    if (EditDelegate* delegate = delegate_.callable())
        delegate->editEnded(this);
}

// An unchanged text is not reported, such as when the length limit cuts off all that was typed.
void EditBox::typed(std::string text)
{
    if (text == text_)
        return;
    text_ = std::move(text);
    showText();
    // The delegate gets a copy, so its argument holds even if it calls setText on this box.
    if (EditDelegate* delegate = delegate_.callable())
        delegate->editChanged(this, std::string(text_));
}

// A disabled box doesn't start editing and ignores the input. With a limit of 5, "abcd" and "efg"
// become "abcde".
void EditBox::type(const std::string& text)
{
    beginEditing();
    if (!editing_)
        return;
    std::string whole = text_ + withoutControls(text);
    typed(maxLength_ > 0 ? utf8::substring(whole, 0, static_cast<std::size_t>(maxLength_)) : std::move(whole));
}

void EditBox::eraseLast()
{
    // The test for an empty text also keeps length - 1 from wrapping around.
    if (editing_ && !text_.empty())
        typed(utf8::substring(text_, 0, utf8::length(text_) - 1));
}

void EditBox::pressReturn()
{
    if (!editing_)
        return;
    // The delegate hears editEnded before editReturned, and is looked up again because the first
    // call may have changed it.
    endEditing();
    if (EditDelegate* delegate = delegate_.callable())
        delegate->editReturned(this);
}

bool EditBox::touchBegan(const Touch& touch)
{
    pressed_ = enabled_ && ScrollView::isHit(this, touch);
    return pressed_;
}

void EditBox::touchMoved(const Touch&) { }

void EditBox::touchEnded(const Touch& touch)
{
    // Editing starts when a press that began on the box also ends inside it.
    if (std::exchange(pressed_, false) && Rect{0, 0, width(), height()}.contains(touch.in(this)))
        beginEditing();
}

void EditBox::touchCancelled(const Touch&)
{
    pressed_ = false;
}

void EditBox::exited()
{
    Node::exited();
    pressed_ = false;
    if (editing_)
        stopEditing(); // a screen that closes is told nothing
}

void EditBox::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    const int wanted = !enabled_ ? 2 : pressed_ || editing_ ? 1 : 0;
    // A missing highlighted or disabled background falls back to the normal one.
    backgrounds_[backgrounds_[wanted].isEmpty() ? 0 : wanted].draw(*this, renderer, transform, flags);

    const float room = width() - 2 * kMargin;
    // With width 200 the room is 190; a label of 230 overflows by 40 and moves to x -35, so its
    // end, with the cursor, lies at 195, the edge of the clip.
    const float overflow = editing_ ? std::max(0.f, label_->width() - room) : 0; // what is typed stays in sight
    label_->setPosition(kMargin - overflow, height() / 2);
    // The label is drawn from here with drawTree, so its opacity is passed on by hand.
    label_->setOpacity(shownOpacity());
    renderer.pushClip(transform.apply(Rect{kMargin, 0, room, height()}));
    label_->drawTree(renderer, transform, flags);
    renderer.popClip();
}

} // namespace engine
