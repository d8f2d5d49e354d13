/*
 * Opens scalable fonts with FreeType and answers questions about their characters. open() keeps
 * one font for each path, file stamp and size, while the sizes of one file share its bytes.
 * openOrSystem() falls back to a list of known fonts and remembers which one worked. Measures are
 * taken from the face on first request and kept in it. purgeGlyphs() drops what is no longer used
 * and gives failed fonts another chance.
 */
#include "engine/text/Font.h"

#include "engine/base/Log.h"
#include "engine/render/FileStamp.h"
#include "engine/storage/Files.h"
#include "engine/text/FontFace.h"
#include "engine/text/Glyphs.h"

#include <cmath>
#include <map>

namespace engine {

namespace {

constexpr float kLargestSize = 800; // a shape must fit on one page of shapes

// Where a font for every text is looked for: with the game's files, then on the device.
const char* const kSystemFonts[] = {
    "f/NanumGothicBold.ttf",
    "res/f/NanumGothicBold.ttf",
    "/usr/share/fonts/truetype/nanum/NanumGothicBold.ttf",
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/system/fonts/DroidSansFallback.ttf",
    "/system/fonts/Roboto-Regular.ttf",
    "/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf",
};

FT_Library library()
{
    static FT_Library instance = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return instance;
}

// The stamp is part of the key, so a file whose stamp has changed is opened anew instead of being
// served from the store. Sizes are compared exactly: 12 and 12.5 are two fonts.
struct FontKey {
    std::string path;
    FileStamp stamp;
    float size;
    auto operator<=>(const FontKey&) const = default;
};

struct FontStore {
    const char* systemFont = nullptr; // the one of kSystemFonts that there is
    std::map<FontKey, RefPtr<Font>> fonts; // null: no usable font, so that it is tried once
    // Weak: the faces own the bytes, and these go with the last face that uses them.
    std::map<std::pair<std::string, FileStamp>, std::weak_ptr<const std::vector<std::uint8_t>>> bytes;
};

FontStore& store()
{
    static FontStore& instance = *new FontStore;
    return instance;
}

std::shared_ptr<const std::vector<std::uint8_t>> fontBytes(const std::string& path, FileStamp stamp)
{
    auto& known = store().bytes[{path, stamp}];
    if (auto bytes = known.lock())
        return bytes;
    auto read = files().read(path);
    if (!read)
        return nullptr;
    auto bytes = std::make_shared<const std::vector<std::uint8_t>>(std::move(*read));
    known = bytes;
    return bytes;
}

std::unique_ptr<Font::Face> openFace(const std::string& path, FileStamp stamp, float size)
{
    auto bytes = fontBytes(path, stamp);
    FT_Face ft = nullptr;
    if (!bytes || FT_New_Memory_Face(library(), bytes->data(), static_cast<FT_Long>(bytes->size()), 0, &ft) != 0)
        return nullptr;
    auto face = std::make_unique<Font::Face>();
    // FreeType reads from this memory for as long as the face is open and makes no copy, so the
    // face must hold on to it.
    face->bytes = std::move(bytes);
    face->ft = ft;
    // Fonts with nothing but fixed bitmaps are refused, since they can't be set to any size.
    return FT_IS_SCALABLE(ft) && face->setSize(size) ? std::move(face) : nullptr;
}

// Font units to pixels. FT_MulFix gives 64ths of a pixel: 800 units of 1000 at size 20 give 1024,
// and so 16.
float scaled(FT_Face ft, FT_Short units)
{
    return static_cast<float>(FT_MulFix(units, ft->size->metrics.y_scale)) / 64;
}

} // namespace

bool Font::Face::setSize(float size)
{
    // FreeType counts sizes in 64ths of a point, so 12.5 is passed as 800. At 72 dots per inch a
    // point is one pixel.
    return FT_Set_Char_Size(ft, 0, static_cast<FT_F26Dot6>(std::lround(size * 64)), 72, 72) == 0;
}

const Font::Face::Measure& Font::Face::measure(char32_t character)
{
    const auto [it, isNew] = measures.try_emplace(character);
    Measure& m = it->second;
    // The entry was just made with its default values, and an invisible character keeps them
    // without asking the face.
    if (!isNew || isInvisible(character))
        return m;
    // A tab is measured as a space. Index 0 is the font's sign for a missing character.
    const FT_UInt index = FT_Get_Char_Index(ft, character == '\t' ? ' ' : character);
    m.exists = index != 0;
    if (FT_Load_Glyph(ft, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
        return m;
    // The linear advance is unhinted and comes in 65536ths, while the metrics below come in 64ths.
    // Those are rounded up so that the whole shape fits: 641 gives 11.
    m.advance = static_cast<float>(ft->glyph->linearHoriAdvance) / 65536;
    m.width = std::ceil(static_cast<float>(ft->glyph->metrics.width) / 64);
    m.height = std::ceil(static_cast<float>(ft->glyph->metrics.height) / 64);
    return m;
}

RefPtr<Font> Font::open(const std::string& file, float size)
{
    const std::string path = files().fullPath(file);
    // Written as !(size > 0) to refuse NaN as well, which has no place in the order of the map's
    // keys.
    if (path.empty() || !(size > 0) || size > kLargestSize)
        return nullptr;
    const FontKey key{path, fileStamp(path), size};
    // Puts a null in first. If the face can't be opened it stays there, and later calls with this
    // key return it without reading the file again.
    const auto [it, isNew] = store().fonts.try_emplace(key);
    if (!isNew)
        return it->second;
    std::shared_ptr<Face> face = openFace(path, key.stamp, size);
    if (!face) {
        log(LogLevel::Warning, "text", "no usable font: " + path);
        return nullptr;
    }
    auto font = make<Font>();
    font->file_ = file;
    font->size_ = size;
    font->face_ = std::move(face);
    it->second = font;
    return font;
}

RefPtr<Font> Font::openOrSystem(const std::string& file, float size)
{
    if (!file.empty())
        if (auto font = open(file, size))
            return font;
    // A reference, so that the assignment in the loop reaches the store. The name is kept rather
    // than the font, as each size is opened on its own.
    const char*& known = store().systemFont;
    if (known)
        return open(known, size);
    for (const char* name : kSystemFonts)
        if (auto font = open(name, size)) {
            known = name;
            return font;
        }
    return nullptr;
}

GlyphInfo Font::glyph(char16_t unit) const
{
    const auto& m = face_->measure(unit);
    if (!m.exists)
        return {};
    const bool hasPicture = m.width > 0 && m.height > 0;
    // A character without a picture, such as a space, reports its advance as its width.
    return {hasPicture, hasPicture ? m.width : m.advance, m.height};
}

bool Font::has(char32_t character) const
{
    return face_->measure(character).exists;
}
float Font::advance(char32_t character) const
{
    return face_->measure(character).advance;
}

float Font::kerning(char32_t left, char32_t right) const
{
    // Stays zero for a font without a kerning table.
    FT_Vector delta{};
    if (FT_HAS_KERNING(face_->ft))
        FT_Get_Kerning(face_->ft, FT_Get_Char_Index(face_->ft, left), FT_Get_Char_Index(face_->ft, right),
            FT_KERNING_UNFITTED, &delta);
    return static_cast<float>(delta.x) / 64;
}

// Whole points, so that every baseline of a text falls on a row of pixels.
float Font::ascent() const
{
    return std::ceil(scaled(face_->ft, face_->ft->ascender));
}
float Font::lineHeight() const
{
    // The descender is negative below the baseline, hence the minus. Both parts are rounded up
    // separately: 15.2 and 4.1 give 16 + 5 = 21.
    return ascent() + std::ceil(-scaled(face_->ft, face_->ft->descender));
}

void purgeGlyphs()
{
    purgeGlyphPages();
    store().systemFont = nullptr; // a better one may have been downloaded
    // A count of 1 means that the store alone still holds the font. Null entries go too, so failed
    // files are tried again.
    std::erase_if(
        store().fonts, [](const auto& entry) { return !entry.second || entry.second->referenceCount() == 1; });
    // Comes after the fonts, because dropping them is what lets go of their bytes.
    std::erase_if(store().bytes, [](const auto& entry) { return entry.second.expired(); });
}

void resetFonts()
{
    // Fonts still held elsewhere live on through their own references; the next open() makes new
    // ones.
    store() = {};
    resetGlyphPages();
}

} // namespace engine
