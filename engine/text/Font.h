// Glyph shapes and their measures, the same with and without a drawing context.
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <string>

namespace engine {

struct GlyphInfo {
    bool hasPicture = false;
    float width = 0;
    float height = 0;
};

class Font : public Object {
public:
    static RefPtr<Font> open(const std::string& file, float size);       // null when no usable font
    static RefPtr<Font> openOrSystem(const std::string& file, float size); // a name that is no file: the system font

    GlyphInfo glyph(char16_t unit) const; // blanks report their advance; missing characters nothing
    bool has(char32_t character) const;
    float advance(char32_t character) const;
    float kerning(char32_t left, char32_t right) const;
    float lineHeight() const;
    float ascent() const;
    float size() const { return size_; }
    const std::string& file() const { return file_; }

    struct Face;
    Face* face() const { return face_.get(); }

private:
    std::string file_;
    float size_ = 0;
    std::shared_ptr<Face> face_;
};

void purgeGlyphs(); // pages that no label uses

} // namespace engine
