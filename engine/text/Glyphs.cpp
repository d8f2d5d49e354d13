/*
 * Renders characters with FreeType and packs the pictures into 1024 by 1024 alpha pages that texts
 * share. findGlyph looks up a font, character and scale; on a miss drawGlyph renders the character
 * and puts it on the newest page, or on a fresh one when that has no room. Pages and glyphs live
 * in one atlas, where a glyph points to its page's texture without owning it, so purging has to
 * drop both together.
 */
#include "engine/text/Glyphs.h"

#include "engine/text/FontFace.h"

#include <cmath>
#include <cstring>
#include <map>
#include <tuple>

namespace engine {

namespace {

constexpr int kPageSide = 1024;
constexpr int kGap = 1; // keeps neighbours out of smoothed edges

class PageImage : public Image {
public:
    bool init()
    {
        width_ = height_ = kPageSide;
        format_ = PixelFormat::A8;
        pixels_.resize(static_cast<std::size_t>(kPageSide) * kPageSide);
        return true;
    }
    void copyRow(int x, int y, const std::uint8_t* from, int count)
    {
        std::memcpy(&pixels_[static_cast<std::size_t>(y) * kPageSide + x], from, static_cast<std::size_t>(count));
    }
};

} // namespace

// Filled in rows from the top.
class GlyphPage : public Object {
public:
    GlyphPage()
        : image_(makeInit<PageImage>())
        , texture_(Texture::create(image_, PixelFormat::A8, {}))
    {
    }

    Texture* texture() const { return texture_; }

    // Starts a new row when the picture doesn't fit beside the last one: at x 1010 a width of 20
    // needs 1010 + 20 + 1 = 1031 pixels, so it goes to x 1, below the tallest picture of the row.
    // False means that there is no room there either.
    bool put(const FT_Bitmap& bitmap, Rect& where)
    {
        const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
        if (x_ + width + kGap > kPageSide) {
            x_ = kGap;
            y_ += rowHeight_ + kGap;
            rowHeight_ = 0;
        }
        if (x_ + width + kGap > kPageSide || y_ + height + kGap > kPageSide)
            return false;
        for (int row = 0; row < height; ++row)
            image_->copyRow(x_, y_ + row, bitmap.buffer + row * bitmap.pitch, width);
        // Equal bounds are an empty range of changed rows, so the new rows replace it instead of
        // widening it.
        const bool isClean = texture_->dirtyTop_ == texture_->dirtyBottom_;
        texture_->dirtyTop_ = isClean ? y_ : std::min(texture_->dirtyTop_, y_);
        texture_->dirtyBottom_ = std::max(isClean ? 0 : texture_->dirtyBottom_, y_ + height);

        constexpr float side = kPageSide;
        where = {x_ / side, y_ / side, width / side, height / side};
        x_ += width + kGap;
        rowHeight_ = std::max(rowHeight_, height);
        return true;
    }

private:
    RefPtr<PageImage> image_;
    RefPtr<Texture> texture_;
    int x_ = kGap;
    int y_ = kGap;
    int rowHeight_ = 0;
};

namespace {

using GlyphKey = std::tuple<std::uint32_t, char32_t, float>; // font, character, scale

struct Atlas {
    std::vector<RefPtr<GlyphPage>> pages;
    std::map<GlyphKey, Glyph> glyphs;
};

Atlas& atlas()
{
    // Never deleted, so no texture is released while the program's statics are torn down.
    static Atlas& instance = *new Atlas;
    return instance;
}

Glyph drawGlyph(const Font& font, char32_t character, float scale)
{
    Font::Face& face = *font.face();
    if (isBlank(character) || isInvisible(character) || !face.setSize(font.size() * scale))
        return {};
    const FT_UInt index = FT_Get_Char_Index(face.ft, character);
    const bool isDrawn = FT_Load_Glyph(face.ft, index, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) == 0;
    const FT_GlyphSlot slot = face.ft->glyph;
    Glyph glyph;
    // copyRow takes one byte for a pixel, which fits FreeType's gray bitmaps but not its mono or
    // colour ones.
    if (isDrawn && slot->bitmap.width > 0 && slot->bitmap.rows > 0 && slot->bitmap.pixel_mode == FT_PIXEL_MODE_GRAY) {
        auto& pages = atlas().pages;
        bool fits = !pages.empty() && pages.back()->put(slot->bitmap, glyph.texture);
        if (!fits) {
            pages.push_back(make<GlyphPage>());
            fits = pages.back()->put(slot->bitmap, glyph.texture);
        }
        const float width = static_cast<float>(slot->bitmap.width), height = static_cast<float>(slot->bitmap.rows);
        glyph.page = fits ? pages.back()->texture() : nullptr;
        // bitmap_top counts up from the baseline to the top row, so the bottom is top minus
        // height: 20 and 24 pixels at scale 2 give y -2 points.
        glyph.place = {static_cast<float>(slot->bitmap_left) / scale,
            (static_cast<float>(slot->bitmap_top) - height) / scale, width / scale, height / scale};
    }
    face.setSize(font.size());
    return glyph;
}

} // namespace

// Empty results are kept too, so a blank or a failed character is not tried again. The reference
// stays valid while other glyphs are added, until a purge or reset removes the entry.
const Glyph& findGlyph(const Font& font, char32_t character, float scale)
{
    const auto [it, isNew] = atlas().glyphs.try_emplace({font.id(), character, scale});
    if (isNew)
        it->second = drawGlyph(font, character, scale);
    return it->second;
}

void purgeGlyphPages()
{
    auto& [pages, glyphs] = atlas();
    // A count of one is the page's own reference; the batches of TextQuads hold further ones.
    const auto isUnused = [](const RefPtr<GlyphPage>& page) { return page->texture()->referenceCount() == 1; };
    for (const auto& page : pages)
        if (isUnused(page))
            std::erase_if(glyphs, [&](const auto& entry) { return entry.second.page == page->texture(); });
    std::erase_if(pages, isUnused);
}

void resetGlyphPages()
{
    atlas() = {};
}

} // namespace engine
