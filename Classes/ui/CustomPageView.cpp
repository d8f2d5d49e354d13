/*
 * Turns a sideways drag into a page turn or a return to the same page, and posts notices of
 * touches and turns. dragPages adds up the movement from touchBegan on, and releasePages judges
 * the sum.
 */
#include "ui/CustomPageView.h"

#include "ui/TouchNotice.h"

#include <utility>

using namespace engine;

namespace {

constexpr int kTurningDrag = 100;

}

bool CustomPageView::touchBegan(const Touch& touch)
{
    if (!PageView::touchBegan(touch))
        return false;
    dragged_ = 0;
    postTouch("nc_pageview_on_touch_began", touch);
    return true;
}

void CustomPageView::touchMoved(const Touch& touch)
{
    postMove("nc_pageview_on_touch_moved", touch);
    PageView::touchMoved(touch);
}

void CustomPageView::touchEnded(const Touch& touch)
{
    postTouch("nc_pageview_on_touch_ended", touch);
    PageView::touchEnded(touch);
}

void CustomPageView::dragPages(const Touch& touch)
{
    const float dx = touch.delta().x;
    dragged_ = static_cast<int>(static_cast<float>(dragged_) + dx);
    movePages(dx);
}

void CustomPageView::releasePages(const Touch&)
{
    const int dragged = std::exchange(dragged_, 0);
    const Node* shown = page(currentPage());
    if (!shown)
        return;
    // A drag of -100 or less goes one page on, 100 or more one back; 99 returns to the same page.
    const int step = dragged <= -kTurningDrag ? 1 : dragged >= kTurningDrag ? -1 : 0;
    // With no page on that side, the shown one moves straight back to x 0 and no turn is
    // announced.
    if (step != 0 && !page(currentPage() + step))
        return movePages(-shown->x());
    scrollTo(currentPage() + step);
    if (step != 0)
        notifications().post(step > 0 ? "nc_page_scrolled_to_right" : "nc_page_scrolled_to_left");
}
