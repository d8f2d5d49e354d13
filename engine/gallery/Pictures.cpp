/*
 * Makes the gallery's pictures from functions that give a colour for a point, and puts them into
 * the texture cache under fixed names. A small bitmap font and an animated figure are written as
 * files to the writable folder, and they refer to those pictures by name. makePictures does all of
 * it and has to run before the pages ask for any of these.
 */
#include "engine/gallery/Pictures.h"

#include "engine/render/Texture.h"
#include "engine/storage/Files.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

namespace gallery {

using namespace engine;

namespace {

using Painter = std::function<Color4(float x, float y)>; // from the top left

constexpr Color4 kClear{0, 0, 0, 0};

// Sixteen looks at each pixel make smooth edges.
void paint(const char* name, int width, int height, const Painter& colorAt)
{
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int r = 0, g = 0, b = 0, a = 0;
            for (int i = 0; i < 16; ++i) {
                // The centres of a 4 x 4 grid inside the pixel: 0.125, 0.375, 0.625 and 0.875 each
                // way.
                const float dx = (static_cast<float>(i % 4) + 0.5f) / 4, dy = (static_cast<float>(i / 4) + 0.5f) / 4;
                const Color4 c = colorAt(static_cast<float>(x) + dx, static_cast<float>(y) + dy);
                // Colours are weighted by alpha, so clear samples do not darken an edge. With 8 of
                // 16 looks on an opaque red of 200, the pixel keeps red 200 and gets alpha 127.
                r += c.r * c.a, g += c.g * c.a, b += c.b * c.a, a += c.a;
            }
            // A wholly clear pixel has no weight, and the 1 avoids a division by zero.
            const int weight = std::max(a, 1);
            for (const int value : {r / weight, g / weight, b / weight, a / 16})
                pixels.push_back(static_cast<std::uint8_t>(value));
        }
    textures().put(name, Image::fromPixels(width, height, PixelFormat::RGBA8888, std::move(pixels)));
}

Color4 shade(Color4 color, float light)
{
    const auto lit = [light](int c) {
        // Clamped before the cast, since a float outside the target's range has no defined result
        // as a byte.
        return static_cast<std::uint8_t>(std::clamp(static_cast<float>(c) * light, 0.f, 255.f));
    };
    return {lit(color.r), lit(color.g), lit(color.b), color.a};
}

Painter roundPanel(Color4 fill, Color4 edge)
{
    return [fill, edge](float x, float y) {
        // How far the point lies outside the inner square from 16 to 32, zero within it. Measuring
        // from there rounds the corners: (2, 24) is 14 away and falls on the edge, while (2, 2) is
        // 19.8 away and stays clear.
        const float dx = std::max({16 - x, x - 32, 0.f}), dy = std::max({16 - y, y - 32, 0.f});
        const float distance =
            std::max(std::hypot(dx, dy), std::max({16 - std::min(x, 48 - x), 16 - std::min(y, 48 - y)}));
        if (distance > 15.5f)
            return kClear;
        // The edge is the ring from 12.5 to 15.5, three points wide. The fill darkens from top to
        // bottom.
        return distance > 12.5f ? edge : shade(fill, 1.15f - y / 160);
    };
}

Color4 star(float x, float y)
{
    // Zero points straight up and grows clockwise, as y runs downwards here.
    const float angle = std::atan2(x - 48, 48 - y), pi = std::numbers::pi_v<float>;
    // Folds the five points onto half of one: 0 is at a tip and pi / 5 at a notch.
    const float part = std::abs(std::remainder(angle, 2 * pi / 5));
    const float inner = 20, outer = 46, half = pi / 5;
    // The straight edge between a point and the notch beside it.
    const float edge = inner * outer * std::sin(half) / (inner * std::sin(half - part) + outer * std::sin(part));
    return std::hypot(x - 48, y - 48) < edge ? Color4{255, 205, 60, 255} : kClear;
}

Color4 arrow(float x, float y)
{
    // A band along x + y = 64, the diagonal from bottom left to top right.
    const bool shaft = std::abs(x + y - 64) < 7 && x > 8 && x < 48;
    const bool head = x > 20 && y < 44 && x - y > 8;
    // The ground is opaque, so the turned or slanted outline of the whole square can be seen as
    // well.
    return shaft || head ? Color4{90, 200, 250, 255} : Color4{40, 50, 70, 255};
}

constexpr const char* kDigits[] = {"111101101101111", "010110010010111", "111001111100111", "111001111001111",
    "101101111001001", "111100111001111", "111100111101111", "111001010010010", "111101111101111", "111101111001111"};

// Digits of 3 x 5 blocks, 4 points each.
void makeBitmapFont()
{
    paint("digits.png", 160, 20, [](float x, float y) {
        const int digit = static_cast<int>(x) / 16, column = static_cast<int>(x) % 16 / 4,
                  row = static_cast<int>(y) / 4;
        // Each digit has a cell of 16, whose fourth column is the gap. The point (37, 9) is in
        // digit 2, column 1, row 2, and so reads character 2 * 3 + 1 = 7.
        return column < 3 && kDigits[digit][row * 3 + column] == '1' ? Color4{} : kClear;
    });
    std::ostringstream text;
    text << "info face=\"Blocks\" size=20\ncommon lineHeight=24 base=20 scaleW=160 scaleH=20 pages=1\n"
            "page id=0 file=\"digits.png\"\nchars count=10\n";
    // '0' + i is an int, so the stream gets the character's code, 48 for the first, as the format
    // wants. Cells of 16 match the picture painted above.
    for (int i = 0; i < 10; ++i)
        text << "char id=" << '0' + i << " x=" << i * 16
             << " y=0 width=12 height=20 xoffset=0 yoffset=2 xadvance=16 page=0\n";
    files().write(files().writableFolder() + kBitmapFont, text.str());
}

// The images are names from the texture cache. The legs have the lowest z and so lie behind the
// body. They swing in opposite phase, and frame 60 repeats the pose of frame 0, so the loop has no
// jump.
constexpr const char* kFigureText = R"(<armature name="walker">
  <bone name="body" z="2"><display image="panel" scaleX="1.4" scaleY="2"/></bone>
  <bone name="head" parent="body" y="72" z="3"><display image="ball"/><display name="wink" image="star" scaleX="0.7" scaleY="0.7"/></bone>
  <bone name="left" parent="body" x="-20" y="-40" z="0"><display image="panel-pressed" ay="1" scaleX="0.5" scaleY="1.4"/></bone>
  <bone name="right" parent="body" x="20" y="-40" z="1"><display image="panel-pressed" ay="1" scaleX="0.5" scaleY="1.4"/></bone>
  <motion name="walk" frames="60" loop="true">
    <track bone="left"><key frame="0" rotation="-30" ease="inout"/><key frame="30" rotation="30" ease="inout"/><key frame="60" rotation="-30"/></track>
    <track bone="right"><key frame="0" rotation="30" ease="inout"/><key frame="30" rotation="-30" ease="inout"/><key frame="60" rotation="30"/></track>
  </motion>
  <motion name="wink" frames="60" loop="true" blend="10">
    <track bone="head"><key frame="0"/><key frame="30" display="wink"/><key frame="60" display="ball"/></track>
  </motion>
</armature>)";

} // namespace

void makePictures()
{
    paint(kBall, 64, 64, [](float x, float y) {
        // Brightest at (22, 20), up and left of the middle, which makes the disc look round.
        const float light = 1.5f - std::hypot(x - 22, y - 20) / 44;
        return std::hypot(x - 32, y - 32) < 31 ? shade({220, 70, 60, 255}, light) : kClear;
    });
    paint(kStar, 96, 96, star);
    paint(kArrow, 64, 64, arrow);
    paint(kPanel, 48, 48, roundPanel({70, 110, 170, 255}, {200, 220, 250, 255}));
    paint(kPressed, 48, 48, roundPanel({170, 110, 50, 255}, {250, 220, 160, 255}));
    paint(kDisabled, 48, 48, roundPanel({90, 90, 90, 255}, {140, 140, 140, 255}));
    paint(kTiles, 12, 10, [](float x, float y) {
        // The dark line is only at the left and top, so repeated tiles get single lines between
        // them.
        return x < 1 || y < 1 ? Color4{30, 30, 40, 255} : x < 6 ? Color4{90, 150, 90, 255} : Color4{150, 110, 70, 255};
    });
    paint(kDot, 1, 1, [](float, float) { return Color4{}; });
    paint(kBar, 200, 24, [](float x, float) { return shade({80, 200, 100, 255}, 0.6f + x / 300); });
    paint(kHills, 400, 120, [](float x, float y) {
        // One whole sine over the width, so the right end meets the left at the same height when
        // repeated.
        const float top = 50 + 30 * std::sin(x / 400 * 2 * std::numbers::pi_v<float>);
        return y > top ? shade({255, 255, 255, 255}, 1.1f - y / 300) : kClear;
    });
    makeBitmapFont();
    files().write(files().writableFolder() + kFigure, kFigureText);
}

} // namespace gallery
