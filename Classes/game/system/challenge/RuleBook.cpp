/*
 * Opens a rules popup, writes a title and numbered rules into its labels and stacks them from the
 * top of a scrolling page. It goes through the labels twice, because the first position depends on
 * the height of them all. A popup without the page is left as it is.
 */
#include "game/system/challenge/RuleBook.h"

#include "AbsLayer.h"

void showRuleBook(AbsLayer& layer, const char* popup, const std::string& key, int rules, int level)
{
    constexpr float belowTitle = 20;
    constexpr float between = 10;
    layer.pushPopup(popup);
    auto* window = ui::find<engine::ScrollPanel>(layer.popupRoot(), {20000});
    engine::Node* page = ui::find(window, {20000, 10000});
    if (!page)
        return;
    ui::setText(page, {9000}, ui::words(key + ".title") + " :");
    float height = 0;
    for (int line = 0; line <= rules; ++line) {
        const int tag = 9000 + line;
        if (line > 0)
            ui::setText(page, {tag}, ui::words(text::format("%s.%d", key, line), level));
        if (const auto* label = ui::find(page, {tag}))
            height += label->height() + (line == 0 ? belowTitle : between);
    }
    const float inside = std::max(height, window->viewSize().height);
    page->setContentSize({page->width(), inside});
    page->setAnchor(0.5f, 0);
    page->setPosition(page->x(), 0);
    window->setInnerSize({window->viewSize().width, inside});
    float top = inside;
    for (int line = 0; line <= rules; ++line)
        if (engine::Node* label = ui::find(page, {9000 + line})) {
            // The position is that of the label's anchor: 30 high, anchored at 0.5, with the top
            // at 200 gives 185, and the next rule starts at 160.
            label->setPosition(label->x(), top - label->height() * (1 - label->anchor().y));
            top -= label->height() + (line == 0 ? belowTitle : between);
        }
}
