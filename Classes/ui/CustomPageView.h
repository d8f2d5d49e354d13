// Pages that turn after a drag of 100 points, and tell by name of every touch and turn:
// "nc_pageview_on_touch_began", "..._moved", "..._ended", "nc_page_scrolled_to_right", "nc_page_scrolled_to_left".
#pragma once

#include "engine/widget/ScrollView.h"

class CustomPageView : public engine::PageView {
public:
    static engine::RefPtr<CustomPageView> create() { return engine::make<CustomPageView>(); }

    bool touchBegan(const engine::Touch& touch) override;
    void touchMoved(const engine::Touch& touch) override;
    void touchEnded(const engine::Touch& touch) override;

protected:
    void dragPages(const engine::Touch& touch) override;
    void releasePages(const engine::Touch& touch) override;

private:
    int dragged_ = 0; // points since the finger came down
};
