/*
 * Builds list cells on demand for the rows in view and reuses those that leave it. layOut() asks
 * the source for the sizes, stores the row borders in edges_ and retires the live cells; it places
 * none, so a change of the offset has to follow it. That change reaches scrolled(), which calls
 * placeCells() and then tells the delegate. Cells move between live_, by row, and free_, from
 * which the source may take them with dequeue(). A press is held in pressed_ until a drag, the end
 * of the touch or a new layout clears it.
 */
#include "engine/widget/ScrollView.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace engine {

constexpr std::size_t kSpareCells = 16;

RefPtr<TableView> TableView::create(TableSource* source, Size viewSize)
{
    auto view = make<TableView>();
    return view->initWith(source, viewSize) ? view : nullptr;
}

bool TableView::initWith(TableSource* source, Size viewSize)
{
    // Set directly, and the base called for the size, so that the table is laid out once, by
    // reload() below.
    direction_ = ScrollDirection::Vertical;
    ScrollView::setViewSize(viewSize);
    source_ = source;
    reload();
    return true;
}

void TableView::setFillOrder(FillOrder order)
{
    if (std::exchange(order_, order) != order)
        reload();
}

void TableView::setDirection(ScrollDirection direction)
{
    if (std::exchange(direction_, direction) != direction)
        reload();
}

void TableView::setViewSize(Size size)
{
    // Taken before the size changes, because firstRow() depends on the view. Content 1000 in a
    // view of 200 starts at -800; at offset -700 the list is scrolled by 100, and in a view of 300
    // it lands at -600.
    const Point scrolledBy = offset() - firstRow();
    ScrollView::setViewSize(size);
    layOut();
    setOffset(inRange(firstRow() + scrolledBy));
}

Point TableView::firstRow() const
{
    const bool top = order_ == FillOrder::TopDown && !isHorizontal();
    return {0, top ? minOffset().y : 0};
}

void TableView::reload()
{
    layOut();
    setOffset(firstRow());
}

void TableView::reloadKeepingOffset()
{
    const Point scrolledBy = offset() - firstRow(); // the range moves with the number of rows
    layOut();
    setOffset(inRange(firstRow() + scrolledBy));
}

// Takes the old cells out and measures the new ones; placing them is left to the next change of the offset.
void TableView::layOut()
{
    pressed_ = nullptr;
    while (!live_.empty())
        retire(live_.begin()->second);
    // One entry more than there are rows: heights 40 and 60 give 0, 40, 100. With no source only
    // the 0 remains.
    edges_ = {0};
    TableSource* source = source_.callable();
    const int count = source ? source->cellCount(this) : 0;
    float across = 0;
    for (int i = 0; i < count; ++i) {
        const Size size = source->cellSize(this, i);
        edges_.push_back(edges_.back() + (isHorizontal() ? size.width : size.height));
        across = std::max(across, isHorizontal() ? size.height : size.width);
    }
    // Across the scrolling direction the content fits the view exactly, so it cannot move that
    // way. Only with Both does the widest cell count.
    if (direction_ != ScrollDirection::Both)
        across = isHorizontal() ? viewSize_.height : viewSize_.width;
    setScrollSize(isHorizontal() ? Size{edges_.back(), across} : Size{across, edges_.back()});
}

void TableView::retire(TableCell* cell)
{
    // Holds the cell while live_ and the content both let go of it.
    const RefPtr<TableCell> keep(cell);
    live_.erase(cell->index_);
    // Tells release() that a pressed cell no longer stands for a row.
    cell->index_ = -1;
    content_->remove(cell);
    free_.push_back(keep);
}

int TableView::indexAt(float along) const
{
    // With borders 0, 40, 100 a place of 39 is row 0 and 40 is row 1. Places before the start give
    // -1 and those from 100 on give 2, the row count, so callers must check the range.
    const auto next = std::upper_bound(edges_.begin(), edges_.end(), along);
    return static_cast<int>(next - edges_.begin()) - 1;
}

Point TableView::positionOf(int index) const
{
    const auto i = static_cast<std::size_t>(index);
    if (isHorizontal())
        return {edges_[i], 0};
    // y grows upwards, so top-down rows are counted back from the end: with borders 0, 40, 100 row
    // 0 lies at 60 and row 1 at 0.
    return {0, order_ == FillOrder::TopDown ? edges_.back() - edges_[i + 1] : edges_[i]};
}

void TableView::placeCells()
{
    const bool down = order_ == FillOrder::TopDown && !isHorizontal();
    const float length = isHorizontal() ? viewSize_.width : viewSize_.height;
    const float low = isHorizontal() ? -offset().x : -offset().y;
    // The distance from row 0 to the near edge of the view. With rows 1000 long in all, a view of
    // 200 and offset -800, low is 800 and from is 0: the list shows its start.
    const float from = down ? edges_.back() - low - length : low;
    const int first = std::max(indexAt(from), 0);
    const auto end = std::lower_bound(edges_.begin(), edges_.end(), from + length); // a row below the edge stays out
    const int last = static_cast<int>(end - edges_.begin()) - 1;

    // Collected first, since retire() erases from live_ and would break the loop over it.
    std::vector<TableCell*> gone;
    for (const auto& [index, cell] : live_)
        if (index < first || index > last)
            gone.push_back(cell);
    for (TableCell* cell : gone)
        retire(cell);
    // Runs after the retiring, so the source can dequeue cells that have just left the view. The
    // second test stops at the last row when the view reaches past the end.
    for (int i = first; i <= last && i + 1 < static_cast<int>(edges_.size()); ++i)
        if (!live_.count(i))
            placeCell(i);
    if (free_.size() > kSpareCells)
        free_.resize(kSpareCells);
}

void TableView::placeCell(int index)
{
    TableSource* source = source_.callable();
    const RefPtr<TableCell> made = source ? source->cellAt(this, index) : nullptr;
    // A row without a cell stays empty and is asked for again at the next change of the offset.
    if (!made || !ENGINE_ASSERT(!made->parent()))
        return;
    made->index_ = index;
    made->setAnchor(0, 0);
    made->setPosition(positionOf(index));
    live_[index] = made;
    content_->add(made, made->z());
}

RefPtr<TableCell> TableView::dequeue()
{
    if (free_.empty())
        return nullptr;
    RefPtr<TableCell> used = free_.front();
    free_.erase(free_.begin());
    return used;
}

TableCell* TableView::cell(int index) const
{
    const auto found = live_.find(index);
    return found == live_.end() ? nullptr : found->second.get();
}

std::vector<TableCell*> TableView::cells() const
{
    std::vector<TableCell*> all;
    for (const auto& entry : live_)
        all.push_back(entry.second);
    return all;
}

void TableView::scrolled()
{
    placeCells();
    if (TableDelegate* delegate = delegate_.callable())
        delegate->didScroll(this);
}

bool TableView::touchBegan(const Touch& touch)
{
    if (!ScrollView::touchBegan(touch))
        return false;
    // The same touch may come twice; the delegate hears of the press once.
    if (pressed_)
        return true;
    const Point inside = touch.in(content_);
    const bool down = order_ == FillOrder::TopDown && !isHorizontal();
    // A touch beyond the rows gives an index that has no live cell, and pressed_ stays null.
    pressed_ = cell(indexAt(isHorizontal() ? inside.x : down ? edges_.back() - inside.y : inside.y));
    TableDelegate* delegate = delegate_.callable();
    if (pressed_ && delegate)
        delegate->cellPressed(this, pressed_);
    return true;
}

void TableView::touchMoved(const Touch& touch)
{
    ScrollView::touchMoved(touch);
    // Once the list scrolls, the press is over and cannot become a touch of the cell.
    if (isDragging())
        release(false);
}

void TableView::touchEnded(const Touch& touch)
{
    const bool inside = Rect{0, 0, viewSize_.width, viewSize_.height}.contains(touch.in(this));
    ScrollView::touchEnded(touch);
    release(inside);
}

void TableView::touchCancelled(const Touch& touch)
{
    ScrollView::touchCancelled(touch);
    release(false);
}

void TableView::exited()
{
    pressed_ = nullptr; // a closing screen is told nothing
    ScrollView::exited();
}

void TableView::release(bool touched)
{
    // Cleared first, so a delegate that reloads or cancels from its call does not release the cell
    // twice.
    const RefPtr<TableCell> cell = std::exchange(pressed_, nullptr);
    if (!cell || cell->index() < 0)
        return;
    if (TableDelegate* delegate = delegate_.callable())
        delegate->cellReleased(this, cell);
    // Delegate and index are looked up again, because cellReleased() may have replaced the one or
    // retired the cell.
    if (TableDelegate* delegate = delegate_.callable(); delegate && touched && cell->index() >= 0)
        delegate->cellTouched(this, cell);
}

} // namespace engine
