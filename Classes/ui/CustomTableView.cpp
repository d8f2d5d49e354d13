/*
 * Ties a scroll bar to a table and lets some widgets take touches ahead of the scenes. The bar is
 * a child of the scrolling view, so each scroll must call Refresh, which works out from the view's
 * offset where bar and thumb belong. An accepted touch fades the bar in and its end or cancelling
 * fades it out, unless the bar is set active and stays shown. The notification widgets get their
 * touches through the dispatcher once setActionEvent has been called.
 */
#include "ui/CustomTableView.h"

#include "engine/action/Actions.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kBarWidth = 12;
constexpr float kThumbWidth = 8;
constexpr float kMargin = 2;
constexpr int kBarZ = 1000000;
// Lower numbers are served first, so the tables come before the edit boxes.
constexpr int kTablePriority = -2;
constexpr int kEditBoxPriority = -1;

// A grey square with round corners, 8 x 8.
Texture* barPicture()
{
    constexpr const char* kKey = "ScrollBar";
    constexpr int kSide = 8;
    constexpr int kCut[kSide] = {2, 1, 0, 0, 0, 0, 1, 2}; // clear pixels at each end of a row
    // The picture is made once and found under its key from then on.
    if (Texture* texture = textures().find(kKey))
        return texture;
    std::vector<std::uint8_t> pixels;
    // Four bytes for each pixel. The first row has two clear pixels, four grey ones and two clear
    // ones.
    for (const int cut : kCut)
        for (int x = 0; x < kSide; ++x)
            for (const int value : {162, 162, 162, x < cut || x >= kSide - cut ? 0 : 255})
                pixels.push_back(static_cast<std::uint8_t>(value));
    return textures().put(kKey, Image::fromPixels(kSide, kSide, PixelFormat::RGBA8888, std::move(pixels)));
}

// A widget above all scenes. Its touches go on to the buttons in it; the overlay's lock keeps them from the screens.
template <class Widget>
void listenFirst(Widget* widget, int priority)
{
    TouchListener listener = touchHooksOf(widget);
    // Replaces the plain hook so that a widget that isn't on stage lets the touch go by.
    listener.began = [widget](const Touch& touch) { return widget->isEntered() && widget->touchBegan(touch); };
    dispatcher().listen(priority, widget, std::move(listener));
}

} // namespace

// --- Scroll bar

RefPtr<ScrollBar> ScrollBar::create(ScrollView* view)
{
    const bool scrollsOneWay =
        view && (view->direction() == ScrollDirection::Vertical || view->direction() == ScrollDirection::Horizontal);
    if (!scrollsOneWay)
        return nullptr;
    // The constructor reads the view's direction and size, so a null view has to be turned away
    // before this.
    auto bar = make<ScrollBar>(view);
    view->add(bar, kBarZ);
    bar->Refresh();
    return bar;
}

ScrollBar::ScrollBar(ScrollView* view)
    : view_(view)
    , isVertical_(view->direction() == ScrollDirection::Vertical)
{
    const Size size = view->viewSize();
    background_ = addBar(isVertical_ ? Size{kBarWidth, size.height} : Size{size.width, kBarWidth}, {});
    background_->setOpacity(150);
    thumb_ = addBar(isVertical_ ? Size{kThumbWidth, size.height} : Size{size.width, kThumbWidth}, {kMargin, kMargin});
    thumb_->setName("SCROLLBAR");
    setCascadeOpacity(true);
    setVisible(false);
}

RefPtr<NineSlice> ScrollBar::addBar(Size size, Point position)
{
    Texture* picture = barPicture();
    auto bar = NineSlice::create(picture, {0, 0, picture->size().width, picture->size().height}, {3, 3, 2, 2});
    // Vertical parts hang down from the bar's position and horizontal ones reach to the left of
    // it, which is why placeThumb negates the offset.
    bar->setAnchor(isVertical_ ? Point{0, 1} : Point{1, 0});
    bar->setPosition(position);
    bar->setContentSize(size);
    add(bar);
    return bar;
}

void ScrollBar::SetActive(bool active)
{
    isActive_ = active;
    setVisible(active);
}

void ScrollBar::Refresh()
{
    // The reference is weak, since the bar is itself a child of the view.
    const ScrollView* view = view_.get();
    if (!view)
        return;
    const Size whole = view->scrollSize();
    const Size shown = view->viewSize();
    const float content = isVertical_ ? whole.height : whole.width;
    const float window = isVertical_ ? shown.height : shown.width;
    background_->setVisible(content > 0);
    thumb_->setVisible(content > 0);
    if (content <= 0)
        return;
    background_->setContentSize(isVertical_ ? Size{kBarWidth, window} : Size{window, kBarWidth});
    // In a vertical view with 1000 of content, a window of 200 and an offset of -400, 400 are
    // hidden and the edge lies at 600, the top of the window in the content.
    const float hidden = content - window + (isVertical_ ? view->offset().y : view->offset().x); // beyond the far edge
    const float edge = content - hidden;
    setPosition(isVertical_ ? Point{shown.width - kBarWidth, edge} : Point{edge, 1});

    // In that example the thumb starts at 400 * 200 / 1000 + 2 = 82 and is 200 * 200 / 1000 = 40
    // long.
    float offset = hidden * window / content + (isVertical_ ? kMargin : 0);
    float length = std::min(window * window / content, window);
    // Pulled 50 past the top, the offset is -8, so the length drops from 40 to 30 and the thumb
    // stays at the margin.
    if (offset < kMargin) { // pulled past an end the thumb shrinks
        length -= kMargin - offset;
        offset = kMargin;
    } else if (offset > window - length - kMargin) {
        // With 800 hidden the offset is 162, beyond 158: the length becomes 38 and the start 160,
        // which leaves the margin of 2 at the far end.
        length = window - offset;
        offset -= kMargin;
    }
    placeThumb(offset, std::max(length, 0.f));
}

void ScrollBar::placeThumb(float offset, float length)
{
    thumb_->setContentSize(isVertical_ ? Size{kThumbWidth, length} : Size{length, kThumbWidth});
    thumb_->setPosition(isVertical_ ? Point{kMargin, -offset} : Point{-offset, kMargin});
}

void ScrollBar::FadeIn()
{
    // A fade-out still running would otherwise hide the bar again at its end.
    stopAll();
    setOpacity(0);
    setVisible(true);
    run(fadeTo(0.2f, 255));
}

void ScrollBar::FadeOut()
{
    stopAll();
    setOpacity(255);
    // Hiding at the end matters: fadeOutBar asks for visibility to tell whether there is something
    // to fade.
    run(sequence({fadeTo(0.7f, 0), hide()}));
}

// --- Tables

RefPtr<CustomTableView> CustomTableView::create(TableSource* source, Size viewSize)
{
    auto view = make<CustomTableView>();
    return view->initWith(source, viewSize) ? view : nullptr;
}

void CustomTableView::LaunchScrollBar(ScrollBar* bar)
{
    bar_ = bar;
    if (!bar_)
        return;
    // Brings the bar to the present offset, then hides it unless it is set to stay; a touch will
    // fade it in.
    bar_->Refresh();
    bar_->setVisible(bar_->GetActive());
}

void CustomTableView::scrolled()
{
    // The bar stands in the content that has just moved, so without a refresh it would drift out
    // of the window.
    TableView::scrolled();
    if (bar_)
        bar_->Refresh();
}

bool CustomTableView::touchBegan(const Touch& touch)
{
    // A touch that the table turns down must not bring up the bar.
    if (!TableView::touchBegan(touch))
        return false;
    if (bar_ && !bar_->GetActive())
        bar_->FadeIn();
    return true;
}

void CustomTableView::touchEnded(const Touch& touch)
{
    TableView::touchEnded(touch);
    fadeOutBar();
}

void CustomTableView::touchCancelled(const Touch& touch)
{
    TableView::touchCancelled(touch);
    fadeOutBar();
}

void CustomTableView::fadeOutBar()
{
    // A bar that is shown all the time is left alone.
    if (bar_ && !bar_->GetActive() && bar_->visible())
        bar_->FadeOut();
}

// --- Above all scenes

RefPtr<CustomNotificationTableView> CustomNotificationTableView::create(TableSource* source, Size viewSize)
{
    auto view = make<CustomNotificationTableView>();
    return view->initWith(source, viewSize) ? view : nullptr;
}

void CustomNotificationTableView::setActionEvent()
{
    listenFirst(this, kTablePriority);
}

RefPtr<CustomNotificationEditBox> CustomNotificationEditBox::create(
    Size size, Node* normal, Node* pressed, Node* disabled)
{
    auto box = make<CustomNotificationEditBox>();
    return box->initWith(size, normal, pressed, disabled) ? box : nullptr;
}

void CustomNotificationEditBox::setActionEvent()
{
    listenFirst(this, kEditBoxPriority);
}
