// The scrolling tables of the layouts: with a bar that fades in while a finger is on them, and a kind that the chat
// overlay puts before everything below it.
#pragma once

#include "engine/render/DrawingNodes.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"

// Stands in the moving content and keeps up with the window.
class ScrollBar : public engine::Node {
public:
    static engine::RefPtr<ScrollBar> create(engine::ScrollView* view); // null unless it scrolls along one axis
    explicit ScrollBar(engine::ScrollView* view);

    void SetActive(bool active); // shown all the time
    bool GetActive() const { return isActive_; }
    void Refresh();
    void FadeIn();
    void FadeOut();

private:
    engine::RefPtr<engine::NineSlice> addBar(engine::Size size, engine::Point position);
    void placeThumb(float offset, float length);

    engine::WeakPtr<engine::ScrollView> view_;
    bool isVertical_;
    bool isActive_ = false;
    engine::RefPtr<engine::NineSlice> background_;
    engine::RefPtr<engine::NineSlice> thumb_;
};

class CustomTableViewCell : public engine::TableCell {
public:
    static engine::RefPtr<CustomTableViewCell> create() { return engine::make<CustomTableViewCell>(); }
};

class CustomTableView : public engine::TableView {
public:
    static engine::RefPtr<CustomTableView> create(engine::TableSource* source, engine::Size viewSize);
    void LaunchScrollBar(ScrollBar* bar);
    ScrollBar* getScrollBar() const { return bar_; }

    bool touchBegan(const engine::Touch& touch) override;
    void touchEnded(const engine::Touch& touch) override;
    void touchCancelled(const engine::Touch& touch) override;

protected:
    void scrolled() override;

private:
    void fadeOutBar();
    engine::RefPtr<ScrollBar> bar_;
};

class CustomNotificationTableView : public CustomTableView {
public:
    static engine::RefPtr<CustomNotificationTableView> create(engine::TableSource* source, engine::Size viewSize);
    void setActionEvent(); // touches come here before they reach the screens

    bool touchBegan(const engine::Touch& touch) override { return TableView::touchBegan(touch); }
    void touchEnded(const engine::Touch& touch) override { TableView::touchEnded(touch); }
    void touchCancelled(const engine::Touch& touch) override { TableView::touchCancelled(touch); }
};

class CustomNotificationEditBox : public engine::EditBox {
public:
    static engine::RefPtr<CustomNotificationEditBox> create(
        engine::Size size, engine::Node* normal, engine::Node* pressed = nullptr, engine::Node* disabled = nullptr);
    void setActionEvent(); // likewise, after the tables
};
