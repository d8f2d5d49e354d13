/*
 * Draws the simple widgets and turns touches into button events. Each widget holds pictures loaded
 * from files, and its draw hands itself to the picture, which takes on the widget's size, opacity
 * and color for that frame. Loading an image or a button also sets the widget's size from the
 * picture, while switching nine-slicing reloads the same files and leaves the size alone. A
 * button's listener keeps one pressed flag, which picks the picture and decides whether a release
 * still counts.
 */
#include "engine/widget/Widgets.h"

#include "engine/widget/ScrollView.h"

namespace engine {

RefPtr<Panel> Panel::create(Size size)
{
    auto panel = make<Panel>();
    panel->setContentSize(size);
    return panel;
}

void WidgetPicture::load(const std::string& file, bool nineSlice, Rect insets)
{
    node_ = nullptr;
    naturalSize_ = {};
    if (file.empty())
        return;
    if (nineSlice) {
        const auto picture = NineSlice::create(file, insets);
        node_ = picture;
        naturalSize_ = picture ? picture->pictureSize() : Size{};
    } else {
        node_ = Sprite::create(file);
        naturalSize_ = node_->contentSize();
    }
}

void WidgetPicture::draw(const Node& widget, Renderer& renderer, const Affine& transform, std::uint32_t flags) const
{
    if (!node_)
        return;
    const Size size = widget.contentSize();
    const Size own = node_->contentSize();
    // A nine-slice is laid out anew at the widget's size, while a plain picture is scaled: 50 wide
    // in a widget 200 wide gives 4. A picture without width or height keeps its scale, as dividing
    // by 0 must not happen.
    if (dynamic_cast<NineSlice*>(node_.get()))
        node_->setContentSize(size);
    else if (own.width > 0 && own.height > 0)
        node_->setScale(size.width / own.width, size.height / own.height);
    node_->setAnchor(0, 0);
    node_->setPosition(0, 0);
    node_->setOpacity(widget.shownOpacity());
    node_->setColor(widget.shownColor());
    node_->drawTree(renderer, transform, flags);
}

RefPtr<ImageView> ImageView::create(const std::string& file)
{
    auto view = make<ImageView>();
    if (!file.empty())
        view->load(file);
    return view;
}

ImageView::ImageView()
{
    setAnchor(0.5f, 0.5f);
}

bool ImageView::load(const std::string& file)
{
    file_ = file;
    picture_.load(file, false, {});
    setContentSize(picture_.naturalSize());
    return picture_.naturalSize() != Size{};
}

void ImageView::setNineSlice(bool on, Rect insets)
{
    picture_.load(file_, on, insets);
}

void ImageView::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    picture_.draw(*this, renderer, transform, flags);
}

RefPtr<Button> Button::create(const std::string& normal, const std::string& pressed, const std::string& disabled)
{
    auto button = make<Button>();
    button->load(normal, pressed, disabled);
    return button;
}

Button::Button()
{
    setAnchor(0.5f, 0.5f);
    TouchListener listener;
    listener.began = [this](const Touch& touch) {
        // A second touch is refused while the first one holds the button.
        if (pressed_ || !enabled_ || !ScrollView::isHit(this, touch))
            return false;
        pressed_ = true;
        tell(ButtonEvent::Began);
        return true;
    };
    listener.moved = [this](const Touch&) { tell(ButtonEvent::Moved); };
    listener.ended = [this](const Touch& touch) {
        // Cleared before the callback runs, so that the callback already finds the button
        // released.
        const bool wasPressed = std::exchange(pressed_, false);
        if (wasPressed)
            tell(enabled_ && ScrollView::isHit(this, touch) ? ButtonEvent::Ended : ButtonEvent::Cancelled);
    };
    listener.cancelled = [this](const Touch&) {
        if (std::exchange(pressed_, false))
            tell(ButtonEvent::Cancelled);
    };
    dispatcher().listen(this, std::move(listener));
}

void Button::load(const std::string& normal, const std::string& pressed, const std::string& disabled)
{
    files_[0] = normal, files_[1] = pressed, files_[2] = disabled;
    setNineSlice(false);
    setContentSize(pictures_[0].naturalSize());
}

void Button::setNineSlice(bool on, Rect insets)
{
    for (int i = 0; i < 3; ++i)
        pictures_[i].load(files_[i], on, insets);
}

void Button::tell(ButtonEvent event)
{
    // The copy keeps the function alive while it runs, even if it gives the button another
    // callback.
    if (const Callback callback = callback_)
        callback(this, event);
}

void Button::exited()
{
    Node::exited();
    // A button taken off the stage in mid-press must not come back looking pressed; no event is
    // told.
    pressed_ = false;
}

void Button::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    const int wanted = !enabled_ ? 2 : pressed_ ? 1 : 0;
    // A missing pressed or disabled picture falls back to the normal one.
    pictures_[pictures_[wanted].isEmpty() ? 0 : wanted].draw(*this, renderer, transform, flags);
}

} // namespace engine
