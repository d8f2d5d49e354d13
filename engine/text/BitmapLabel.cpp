/*
 * Shows text with a font made of pictures: a text file describes where each character lies on its
 * page textures. create() finds or loads the font and lays the text out as quads, and setText()
 * does so again when the text differs. Color is kept apart from the layout: a change sets a mark,
 * and the next draw() recolors the quads. Labels with the same font file share one loaded font,
 * which lives as long as one of them holds it.
 */
#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/storage/Files.h"
#include "engine/text/Label.h"
#include "engine/text/TextLines.h"
#include "engine/text/TextQuads.h"

#include <cstdlib>
#include <map>
#include <sstream>

namespace engine {

namespace {

struct BitmapFont {
    struct Character {
        Rect picture; // from the page's top left
        Point offset; // from the line's top left, downwards
        float advance = 0;
        int page = 0;
    };
    float lineHeight = 0;
    std::map<int, RefPtr<Texture>> pages;
    std::map<char32_t, Character> characters;
    // Keyed by the left and the right character, in this order; added to the pen before the right
    // one is placed.
    std::map<std::pair<char32_t, char32_t>, float> kernings;
};

// One line of the file: a word, then name=value pairs; values with blanks stand in quotes.
struct FontLine {
    std::string kind;
    std::map<std::string, std::string> values;

    // "char id=65 x=2" gives the kind "char" and the values id "65" and x "2". In file="a b.png"
    // the quotes are dropped and the blank stays.
    explicit FontLine(const std::string& line)
    {
        std::istringstream in(line);
        in >> kind;
        std::string name;
        while (std::getline(in >> std::ws, name, '=')) {
            std::string& value = values[name];
            if (in.peek() == '"') {
                in.get();
                std::getline(in, value, '"');
            } else {
                in >> value;
            }
        }
    }
    // A missing name gives an empty text, and so 0 as a number.
    std::string text(const char* name) const
    {
        const auto it = values.find(name);
        return it == values.end() ? std::string() : it->second;
    }
    int number(const char* name) const { return std::atoi(text(name).c_str()); }
    float length(const char* name) const { return static_cast<float>(number(name)); }
    char32_t character(const char* name) const { return static_cast<char32_t>(number(name)); }
};

std::shared_ptr<const BitmapFont> loadBitmapFont(const std::string& file)
{
    auto font = std::make_shared<BitmapFont>();
    // "f/a.fnt" gives "f/". Without a slash, npos + 1 wraps to 0 and the folder is empty.
    const std::string folder = file.substr(0, file.find_last_of('/') + 1);
    // A missing file reads as empty text and so fails the check for pages and characters below.
    std::istringstream lines(files().readText(file));
    for (std::string text; std::getline(lines, text);) {
        const FontLine line(text);
        if (line.kind == "common")
            font->lineHeight = line.length("lineHeight");
        else if (line.kind == "page")
            font->pages[line.number("id")] = textures().load(folder + line.text("file"));
        else if (line.kind == "char")
            font->characters[line.character("id")] = {
                {line.length("x"), line.length("y"), line.length("width"), line.length("height")},
                {line.length("xoffset"), line.length("yoffset")}, line.length("xadvance"), line.number("page")};
        else if (line.kind == "kerning")
            font->kernings[{line.character("first"), line.character("second")}] = line.length("amount");
    }
    // One page without a texture spoils the font, because layOut() uses the texture of a page
    // without checking it for null.
    const bool isWhole = !font->pages.empty() && !font->characters.empty()
        && std::none_of(font->pages.begin(), font->pages.end(), [](const auto& page) { return !page.second; });
    if (isWhole)
        return font;
    log(LogLevel::Warning, "text", "no usable bitmap font: " + file);
    return nullptr;
}

// Weak, so that this map doesn't keep fonts alive. An entry whose font has gone is filled again at
// the next request.
std::map<std::string, std::weak_ptr<const BitmapFont>>& bitmapFonts()
{
    static auto& fonts = *new std::map<std::string, std::weak_ptr<const BitmapFont>>;
    return fonts;
}

std::shared_ptr<const BitmapFont> findBitmapFont(const std::string& file)
{
    // Keyed by the full path, so a name that now leads to another file gets that file's font. The
    // reference stays valid during the load, as map entries don't move.
    auto& known = bitmapFonts()[files().fullPath(file)];
    auto font = known.lock();
    if (!font)
        known = font = loadBitmapFont(file);
    return font;
}

} // namespace

struct BitmapLabel::Layout {
    std::shared_ptr<const BitmapFont> font;
    TextQuads quads;
    bool colorDirty = true;
};

BitmapLabel::BitmapLabel()
    : layout_(std::make_unique<Layout>())
{
    setAnchor(0.5f, 0.5f);
}

BitmapLabel::~BitmapLabel() = default;

RefPtr<BitmapLabel> BitmapLabel::create(const std::string& fontFile, const std::string& text)
{
    // Without a usable font there is no label, so layOut() can count on a font. It has to be set
    // before the first layout.
    auto font = findBitmapFont(fontFile);
    if (!font)
        return nullptr;
    auto label = make<BitmapLabel>();
    label->font_ = fontFile;
    label->layout_->font = std::move(font);
    label->text_ = text;
    label->layOut();
    return label;
}

void BitmapLabel::setText(const std::string& text)
{
    if (text == text_)
        return;
    text_ = text;
    layOut();
}

// Heights count upwards from the label's bottom, so lines start at the full height and step down.
// With a line height of 20, "A\nB" is 40 high; A hangs from 40 and B from 20.
void BitmapLabel::layOut()
{
    Layout& l = *layout_;
    const BitmapFont& font = *l.font;
    l.quads.clear();
    l.colorDirty = true;
    const std::u32string characters = toCharacters(text_);
    // Empty text still counts as one line, so the label keeps a height with a width of 0.
    const auto lines = 1 + std::count(characters.begin(), characters.end(), U'\n');
    float top = font.lineHeight * static_cast<float>(lines), pen = 0, widest = 0;
    const float height = top;
    char32_t last = 0;
    for (const char32_t c : characters) {
        if (c == '\n') {
            top -= font.lineHeight;
            pen = 0;
            // No kerning across a line break.
            last = 0;
            continue;
        }
        const auto it = font.characters.find(c);
        // A character that the font lacks takes no room and leaves "last" alone, so its neighbors
        // are kerned as if they touched.
        if (it == font.characters.end())
            continue;
        const auto& [picture, offset, advance, page] = it->second;
        if (const auto kerning = font.kernings.find({last, c}); kerning != font.kernings.end())
            pen += kerning->second;
        const auto texture = font.pages.find(page);
        // A blank has no picture, but still moves the pen below.
        if (picture.width > 0 && picture.height > 0 && texture != font.pages.end()) {
            const Size side = texture->second->size();
            // The offset runs down from the line's top: with top 40, offset 3 and height 12, the
            // quad spans 25 to 37. The picture becomes a share of the page, so x 64 on a page 256
            // wide is 0.25.
            l.quads.add(texture->second,
                {pen + offset.x, top - offset.y - picture.height, picture.width, picture.height},
                {picture.x / side.width, picture.y / side.height, picture.width / side.width,
                    picture.height / side.height});
        }
        pen += advance;
        widest = std::max(widest, pen);
        last = c;
    }
    setContentSize({widest, height});
}

void BitmapLabel::updateShownColor(std::uint8_t parentOpacity, Color3 parentColor)
{
    Node::updateShownColor(parentOpacity, parentColor);
    // Marked here and applied in draw(), so several changes between two frames recolor the quads
    // once.
    layout_->colorDirty = true;
}

void BitmapLabel::draw(Renderer& renderer, const Affine& transform, std::uint32_t)
{
    if (layout_->colorDirty)
        layout_->quads.setColor(premultiplied(shownColor(), shownOpacity()));
    layout_->colorDirty = false;
    layout_->quads.draw(renderer, globalZ(), onWholePixels(transform, renderer.pixelScale()));
}

} // namespace engine
