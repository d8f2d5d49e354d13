// Pictures of characters, packed on pages that all labels share, so that most texts draw in one call.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/text/Font.h"

namespace engine {

struct Glyph {
    Texture* page = nullptr; // null: nothing to draw
    Rect place; // in points, from the pen on the baseline, y up
    Rect texture; // 0..1, v down
};

// `scale`: pixels for one point.
const Glyph& findGlyph(const Font& font, char32_t character, float scale);
void purgeGlyphPages(); // those that no text holds
void resetGlyphPages();

} // namespace engine
