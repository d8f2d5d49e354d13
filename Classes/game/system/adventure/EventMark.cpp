/*
 * Gathers the event texts of the given places and shows the mark only if there are any.
 */
#include "game/system/adventure/EventMark.h"

#include "AbsLayer.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

void showEventMark(AbsLayer& screen, std::initializer_list<std::uint8_t> places)
{
    constexpr int mark = 2007011;
    constexpr int bubble = 100000;
    std::string text;
    for (const std::uint8_t place : places) {
        std::string events;
        AbsLayer::makeEventString(place, events);
        // A line break goes only between two texts, so a place without events leaves no blank
        // line.
        text += (text.empty() || events.empty() ? "" : "\r\n") + events;
    }
    auto* button = ui::find<CustomActionButton>(screen.getView(), {mark});
    AbsLayer::setVisibleEventMark(button, !text.empty());
    // The handler outlives this call, so it copies the text; the screen must live as long as the
    // handler.
    if (button)
        button->setActionData(0, &screen, [&screen, text](int event, int, CustomActionButton*) {
            AbsLayer::setEventInfoVisible(
                ui::find(screen.getView(), {bubble}), event != CustomActionButton::Released, text);
        });
}
