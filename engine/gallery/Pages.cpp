/*
 * Lists the gallery's pages in order, each title beside the function that fills it, and holds the
 * helpers that label and frame the samples.
 */
#include "engine/gallery/Pages.h"

#include "engine/render/DrawingNodes.h"

namespace gallery {

using namespace engine;

const std::vector<Page> kPages = {
    {"Sprites", showSprites},
    {"Clipping and polygons", showClipping},
    {"Nine-slices and progress", showNineSlices},
    {"Parallax", showParallax},
    {"Shaders", showShaders},
    {"Offscreen pictures", showOffscreen},
    {"Text alignment", showAlignment},
    {"Wrapping and scripts", showWrapping},
    {"Rich text and bitmap fonts", showRichText},
    {"Actions", showActions},
    {"Buttons and input", showButtons},
    {"Lists and pages", showLists},
    {"Armatures", showArmatures},
};

Label* caption(Node& parent, const std::string& text, Point place, float size)
{
    return put(parent, Label::create(text, {}, size), place);
}

void outline(Node& parent, const Rect& r, Color4 color)
{
    auto lines = DrawNode::create();
    lines->addRect({r.x, r.y, r.width, 1}, color);
    lines->addRect({r.x, r.top() - 1, r.width, 1}, color);
    // The sides leave out the corners that the top and bottom strips cover, as a translucent
    // colour drawn twice would show there. For a height of 152 they are 150 long.
    lines->addRect({r.x, r.y + 1, 1, r.height - 2}, color);
    lines->addRect({r.right() - 1, r.y + 1, 1, r.height - 2}, color);
    parent.add(lines);
}

} // namespace gallery
