// The gallery's pages, and the few helpers that they share.
#pragma once

#include "engine/scene/Layer.h"
#include "engine/text/Label.h"

namespace gallery {

struct Page {
    const char* title;
    // Gets a node and adds the samples to it as children.
    void (*fill)(engine::Node& page);
};

// Filled at run time during static initialization, so initializers of statics in other source
// files must not read it.
extern const std::vector<Page> kPages;

// PicturePages.cpp
void showSprites(engine::Node& page);
void showClipping(engine::Node& page);
void showNineSlices(engine::Node& page);
void showParallax(engine::Node& page);
void showShaders(engine::Node& page);
void showOffscreen(engine::Node& page);
// TextPages.cpp
void showAlignment(engine::Node& page);
void showWrapping(engine::Node& page);
void showRichText(engine::Node& page);
// WidgetPages.cpp
void showActions(engine::Node& page);
void showButtons(engine::Node& page);
void showLists(engine::Node& page);
void showArmatures(engine::Node& page);

// Positions the node, adds it and hands it back for further settings. The returned pointer owns
// nothing: a node created in the call itself lives on through its parent, so use the result only
// while that parent holds it.
template <class T>
T* put(engine::Node& parent, const engine::RefPtr<T>& node, engine::Point place, int z = 0)
{
    node->setPosition(place);
    parent.add(node, z);
    return node;
}

engine::Label* caption(engine::Node& parent, const std::string& text, engine::Point place, float size = 18);
void outline(engine::Node& parent, const engine::Rect& rect, engine::Color4 color = {255, 255, 255, 90});

} // namespace gallery
