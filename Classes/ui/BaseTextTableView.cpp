/*
 * Shows a long text as a scrolling table of labels, one for each piece between "//n" marks.
 * setString cuts the text, keeps the rows in reverse and reloads the table, which then asks for
 * sizes and cells through cellSize and cellAt. Both build their label with makeLabel, so the
 * measured height and the drawn row agree. The style setters merely store values, so a change
 * shows after the next setString or reloadData.
 */
#include "ui/BaseTextTableView.h"

#include "ui/TouchNotice.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr std::string_view kNewRow = "//n";

// A mark at the very end of the text ends its last row; others have a row on both sides.
std::vector<std::string> splitRows(const std::string& text)
{
    std::vector<std::string> rows;
    std::size_t start = 0;
    // "a//nb" finds the mark at 1, pushes "a" and moves start to 4, which leaves "b" for the tail.
    for (std::size_t end; (end = text.find(kNewRow, start)) != std::string::npos; start = end + kNewRow.size())
        rows.push_back(text.substr(start, end - start));
    // An empty text still gives one empty row.
    if (start < text.size() || rows.empty())
        rows.push_back(text.substr(start));
    return rows;
}

} // namespace

RefPtr<CustomTextTableView> CustomTextTableView::create(TableSource* source, Size viewSize)
{
    auto view = make<CustomTextTableView>();
    return view->initWith(source, viewSize) ? view : nullptr;
}

bool CustomTextTableView::touchBegan(const Touch& touch)
{
    // A touch that the base refuses posts no notice.
    if (!TableView::touchBegan(touch))
        return false;
    postTouch("nc_text_tableview_on_touch_began", touch);
    return true;
}

void CustomTextTableView::touchMoved(const Touch& touch)
{
    postMove("nc_text_tableview_on_touch_moved", touch);
    TableView::touchMoved(touch);
}

void CustomTextTableView::touchEnded(const Touch& touch)
{
    postTouch("nc_text_tableview_on_touch_ended", touch);
    TableView::touchEnded(touch);
}

RefPtr<BaseTextTableView> BaseTextTableView::create(int width, int height)
{
    return make<BaseTextTableView>(Size{static_cast<float>(width), static_cast<float>(height)});
}

BaseTextTableView::BaseTextTableView(Size size)
{
    setContentSize(size);
    // rows_ is still empty here, so cellCount answers 0 until setString is called.
    table_ = CustomTextTableView::create(this, size);
    table_->setDelegate(this);
    table_->setFillOrder(FillOrder::BottomUp);
    add(table_);
}

RefPtr<BaseTextTableView> BaseTextTableView::copyWith(const std::string& text) const
{
    // The look and the direction go in before setString, because its reload lays out the rows with
    // them.
    const auto copy = make<BaseTextTableView>(contentSize());
    copy->font_ = font_;
    copy->fontSize_ = fontSize_;
    copy->lineHeight_ = lineHeight_;
    copy->alignment_ = alignment_;
    copy->textColor_ = textColor_;
    copy->table_->setDirection(table_->direction());
    copy->setAnchor(anchor().x, anchor().y);
    copy->setPosition(position());
    copy->setString(text);
    return copy;
}

void BaseTextTableView::setString(const std::string& text)
{
    text_ = text;
    rows_ = splitRows(text);
    std::reverse(rows_.begin(), rows_.end());
    reloadData();
}

void BaseTextTableView::reloadData()
{
    table_->reload();
    // The rows fill from the bottom, so the smallest offset is the one that shows the beginning of
    // the text.
    table_->setOffset({0, table_->minOffset().y});
}

RefPtr<Label> BaseTextTableView::makeLabel(int index) const
{
    auto label = Label::create(rows_[static_cast<std::size_t>(index)], font_, static_cast<float>(fontSize_),
        {width(), 0}, alignment_, VAlign::Top);
    label->setColor(textColor_);
    return label;
}

float BaseTextTableView::rowHeight(const Label& label) const
{
    // The default line height of -1 leaves the label's own height in force; with 30, a label 24
    // high gets a row of 30.
    return std::max(label.height(), static_cast<float>(lineHeight_));
}

Size BaseTextTableView::cellSize(TableView*, int index)
{
    return {width(), rowHeight(*makeLabel(index))};
}

RefPtr<TableCell> BaseTextTableView::cellAt(TableView* view, int index)
{
    // A reused cell still carries the label of its former row, so it is emptied before the new one
    // goes in.
    RefPtr<TableCell> cell = view->dequeue();
    if (cell)
        cell->removeAll();
    else
        cell = TableCell::create();
    const auto label = makeLabel(index);
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(width() / 2, rowHeight(*label) / 2);
    cell->add(label);
    return cell;
}
