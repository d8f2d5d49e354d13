/*
 * Shows one page of a row at a time and turns between them by finger or from code. Page positions
 * are kept relative to current_, whose page rests at x 0. A drag shifts the pages directly; on
 * release releasePages() picks the nearest page and scrollTo() makes it current at once, then
 * glides it to its place with a timer. The turned callback comes when that glide arrives.
 */
#include "engine/render/Renderer.h"
#include "engine/widget/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr const char* kTimer = "engine.pages";
constexpr int kNoTouch = -1;

} // namespace

RefPtr<PageView> PageView::create(Size size)
{
    auto view = make<PageView>();
    view->setContentSize(size);
    return view;
}

PageView::PageView()
{
    dispatcher().listen(this, touchHooksOf(this));
}

PageView::~PageView() = default;

void PageView::addPage(Node* page)
{
    insertPage(page, pageCount());
}

void PageView::insertPage(Node* page, int index)
{
    if (!page || page->parent())
        return;
    index = std::clamp(index, 0, pageCount());
    pages_.insert(pages_.begin() + index, page);
    add(page);
    placePages(0);
}

void PageView::removeAllPages()
{
    while (!pages_.empty())
        removePage(pageCount() - 1);
}

void PageView::removeAll(bool cleanup)
{
    removeAllPages();
    Node::removeAll(cleanup);
}

void PageView::removePage(int index)
{
    // Holds the page while pages_ and the node tree both let go of it.
    const RefPtr<Node> gone(page(index));
    if (!gone)
        return;
    pages_.erase(pages_.begin() + index);
    remove(gone);
    // Removing the last of three pages while it is current moves current_ from 2 to 1; with no
    // pages left it is 0.
    current_ = std::clamp(current_, 0, std::max(pageCount() - 1, 0));
    placePages(0);
}

Node* PageView::page(int index) const
{
    return index >= 0 && index < pageCount() ? pages_[static_cast<std::size_t>(index)].get() : nullptr;
}

void PageView::setContentSize(Size size)
{
    Node::setContentSize(size);
    placePages(0);
}

void PageView::placePages(float currentX)
{
    // With width 300, current_ 1 and currentX 0, pages 0, 1 and 2 get x -300, 0 and 300. The
    // height of each page is left alone.
    for (int i = 0; i < pageCount(); ++i)
        page(i)->setPosition(currentX + static_cast<float>(i - current_) * width(), page(i)->y());
}

void PageView::movePages(float dx)
{
    for (const auto& page : pages_)
        page->setX(page->x() + dx);
}

void PageView::scrollTo(int index, float seconds)
{
    if (!page(index))
        return;
    current_ = index;
    from_ = page(index)->x();
    elapsed_ = 0;
    seconds_ = seconds;
    // The pages are placed now, but the timer still starts, so the callback comes from its tick
    // and not from inside scrollTo().
    if (seconds <= 0)
        placePages(0);
    every(kTimer, 0, [this](float dt) { glide(dt); });
}

void PageView::glide(float dt)
{
    elapsed_ += dt;
    // Tested before the division below: with seconds_ 0 the first tick has arrived already.
    const bool arrived = elapsed_ >= seconds_;
    placePages(arrived ? 0 : from_ * (1 - elapsed_ / seconds_));
    if (!arrived)
        return;
    cancel(kTimer); // first: the callback may scroll again
    // A copy, since the callback may replace turned_ while it runs.
    if (const Turned turned = turned_)
        turned(this);
}

void PageView::setTouchEnabled(bool enabled)
{
    touchEnabled_ = enabled;
    if (!enabled)
        touchCancelled({});
}

bool PageView::touchBegan(const Touch& touch)
{
    // The same touch may be offered twice; the answer stays yes.
    if (touchId_ == touch.id)
        return true;
    const bool hit = touchEnabled_ && touchId_ == kNoTouch && ScrollView::isHit(this, touch);
    if (hit)
        touchId_ = touch.id;
    return hit;
}

void PageView::touchMoved(const Touch& touch)
{
    if (touchId_ != touch.id)
        return;
    cancel(kTimer); // the finger takes over
    dragPages(touch);
}

void PageView::touchEnded(const Touch& touch)
{
    if (touchId_ != touch.id)
        return;
    touchId_ = kNoTouch;
    releasePages(touch);
}

void PageView::touchCancelled(const Touch& touch)
{
    if (std::exchange(touchId_, kNoTouch) != kNoTouch)
        releasePages(touch);
}

void PageView::dragPages(const Touch& touch)
{
    movePages(touch.delta().x);
}

void PageView::releasePages(const Touch&)
{
    const Node* shown = page(current_);
    if (!shown || shown->x() == 0)
        return;
    // Under half a width the page returns. With width 300, x -160 gives step 1 and x 160 gives -1;
    // the clamp then keeps the first and last page from turning into nothing.
    const int step = std::abs(shown->x()) < width() / 2 ? 0 : shown->x() < 0 ? 1 : -1;
    scrollTo(std::clamp(current_ + step, 0, pageCount() - 1));
}

void PageView::exited()
{
    Node::exited();
    // On leaving the scene the pages jump into place, where releasePages() could start a glide.
    if (std::exchange(touchId_, kNoTouch) != kNoTouch)
        placePages(0);
}

void PageView::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    if (!visible())
        return;
    renderer.pushClip((parentTransform * toParent()).apply(Rect{0, 0, width(), height()}));
    Node::drawTree(renderer, parentTransform, flags);
    renderer.popClip();
}

} // namespace engine
