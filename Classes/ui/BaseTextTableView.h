// A long text that scrolls. "//n" parts its rows; a row too long for the width wraps. It is read from the top.
#pragma once

#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

#include <string>
#include <vector>

// Tells by name of every touch: "nc_text_tableview_on_touch_began", "..._moved", "..._ended".
class CustomTextTableView : public engine::TableView {
public:
    static engine::RefPtr<CustomTextTableView> create(engine::TableSource* source, engine::Size viewSize);
    bool touchBegan(const engine::Touch& touch) override;
    void touchMoved(const engine::Touch& touch) override;
    void touchEnded(const engine::Touch& touch) override;

protected:
    bool startsAtTop() const override { return true; }
};

class BaseTextTableView : public engine::Layer, public engine::TableSource, public engine::TableDelegate {
public:
    static engine::RefPtr<BaseTextTableView> create(int width, int height);
    explicit BaseTextTableView(engine::Size size);
    engine::RefPtr<BaseTextTableView> copyWith(const std::string& text) const; // as large, at the same place

    // The look comes before the text.
    void setFontName(const std::string& font) { font_ = font; }
    void setFontSize(int size) { fontSize_ = size; }
    void setCustomAlignment(engine::HAlign alignment) { alignment_ = alignment; }
    void setLineHeight(int height) { lineHeight_ = height; } // rows are at least this high
    void setTextColor(engine::Color3 color) { textColor_ = color; }
    void setString(const std::string& text);
    const std::string& getString() const { return text_; }
    engine::TableView* getTableView() const { return table_; }
    void reloadData();

    int cellCount(engine::TableView*) override { return static_cast<int>(rows_.size()); }
    engine::Size cellSize(engine::TableView* view, int index) override;
    engine::RefPtr<engine::TableCell> cellAt(engine::TableView* view, int index) override;

private:
    engine::RefPtr<engine::Label> makeLabel(int index) const;
    float rowHeight(const engine::Label& label) const;

    std::string text_;
    std::vector<std::string> rows_; // the last one first: the table fills from the bottom
    std::string font_;
    int fontSize_ = 20;
    int lineHeight_ = -1;
    engine::HAlign alignment_ = engine::HAlign::Center;
    engine::Color3 textColor_;
    engine::RefPtr<CustomTextTableView> table_;
};
