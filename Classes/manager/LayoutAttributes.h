// Reads the elements of layout files. A default stands for a missing attribute only: an empty number is 0.
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <cstdint>
#include <pugixml.hpp>
#include <string>

namespace engine {
class Node;
class Sprite;
}

namespace layout {

inline bool has(pugi::xml_node element, const char* name)
{
    return element.attribute(name);
}
inline int integer(pugi::xml_node element, const char* name, int fallback = 0)
{
    return element.attribute(name).as_int(fallback);
}
inline float number(pugi::xml_node element, const char* name, float fallback = 0)
{
    return element.attribute(name).as_float(fallback);
}
inline bool flag(pugi::xml_node element, const char* name, bool fallback)
{
    return element.attribute(name).as_bool(fallback);
}
inline engine::Size size(pugi::xml_node element)
{
    return {number(element, "w"), number(element, "h")};
}
inline engine::Point point(pugi::xml_node element)
{
    return {number(element, "x"), number(element, "y")};
}

int tag(pugi::xml_node element);
engine::Color3 color(pugi::xml_node element);
std::string picture(pugi::xml_node element, const char* name = "filename"); // of the locale
std::string text(pugi::xml_node element); // "@+id/key" stands for a text of the string table

// Whole numbers; without them the middle of the parent.
engine::Point centredPoint(const engine::Node* parent, pugi::xml_node element);
// Outside Korea texts are longer, and some elements have another place for them.
engine::Point regional(pugi::xml_node element, engine::Point otherwise);

enum Pattern { Plain = -1, Tiled = 1, NineSlice = 9 }; // how a picture fills the room of its element
Pattern pattern(pugi::xml_node element);
engine::RefPtr<engine::Sprite> tiledSprite(const std::string& file, engine::Size size);

// What an element may say about its node; each kind of element reads only some of it.
enum Shared : unsigned {
    Anchor = 1,
    Scale = 2,
    Rotation = 4,
    Opacity = 8,
    Visible = 16,
    Color = 32,
    Flip = 64,
    Blending = 128,
    Look = Scale | Rotation | Opacity | Visible,
};
void apply(engine::Node* node, pugi::xml_node element, unsigned shared);

} // namespace layout
