/*
 * Fills the gallery's picture pages with sprites, clipping, nine-slices, parallax, shaders and
 * offscreen drawing, each sample beside a caption that says what should be seen. Positions are
 * fixed numbers, often with an outline one point outside the expected area so that a small error
 * shows. Textures are looked up by name, so makePictures has to run before a page is filled.
 */
#include "engine/action/Actions.h"
#include "engine/gallery/Pages.h"
#include "engine/gallery/Pictures.h"
#include "engine/render/DrawingNodes.h"
#include "engine/widget/ScrollView.h"

namespace gallery {

using namespace engine;

void showSprites(Node& page)
{
    struct Sample {
        const char* name;
        // Lambdas without captures turn into plain function pointers, which lets the table be
        // constexpr.
        void (*change)(Sprite&);
    };
    static constexpr Sample kSamples[] = {
        {"as it is", [](Sprite&) {}},
        {"flip x", [](Sprite& s) { s.setFlipX(true); }},
        {"flip y", [](Sprite& s) { s.setFlipY(true); }},
        {"30 degrees", [](Sprite& s) { s.setRotation(30); }},
        {"scale 1.5, 0.5", [](Sprite& s) { s.setScale(1.5f, 0.5f); }},
        {"scale -1", [](Sprite& s) { s.setScale(-1, 1); }},
        {"skew x 20", [](Sprite& s) { s.setSkew(20, 0); }},
        {"opacity 128", [](Sprite& s) { s.setOpacity(128); }},
        {"red tint",
            [](Sprite& s) {
                s.setColor({255, 80, 80});
            }},
        {"additive", [](Sprite& s) { s.setBlend(Blend::additive()); }},
        {"top right part",
            [](Sprite& s) {
                // The rect counts from the picture's top left, so this is the upper right quarter
                // of the 64 x 64 arrow.
                s.setRect({32, 0, 32, 32});
            }},
    };
    float x = 80;
    for (const Sample& sample : kSamples) {
        auto sprite = Sprite::create(kArrow);
        sample.change(*sprite);
        put(page, sprite, {x, 560});
        caption(page, sample.name, {x, 495}, 14);
        // Eleven samples put the last one at 80 + 10 * 112 = 1200.
        x += 112;
    }

    // The rect below is larger than the picture, so the texture has to repeat: 300 / 12 = 25 tiles
    // across and 150 / 10 = 15 down. The setting belongs to the cached texture, not to this one
    // sprite.
    textures().find(kTiles)->setRepeat(true);
    auto tiled = put(page, Sprite::create(kTiles), {240, 330});
    tiled->setRect({0, 0, 300, 150});
    caption(page, "12 x 10 repeated over 300 x 150", {240, 235});
    auto stretched = put(page, Sprite::create(kDot), {600, 330});
    stretched->setRect({0, 0, 200, 150});
    stretched->setColor({70, 90, 160});
    caption(page, "1 x 1 over 200 x 150", {600, 235});

    auto parent = put(page, Sprite::create(kStar), {850, 330});
    // A negative z draws the child behind its parent's own picture, a positive one in front of it.
    put(*parent, Sprite::create(kBall), {10, 80}, -1);
    put(*parent, Sprite::create(kBall), {86, 16}, 1)->setScale(0.6f);
    caption(page, "children behind and before", {850, 235});
    put(page, Sprite::create("there is no such file"), {1100, 330})
        ->add(Label::create("child of a missing picture", {}, 14));
}

void showClipping(Node& page)
{
    // Twelve bars of 240 x 20 in two colours fill a square of 240 around the given middle. A layer
    // is placed by its lower left corner, hence the - 120.
    const auto stripes = [](Node& parent, Point middle) {
        for (int i = 0; i < 12; ++i)
            put(parent, ColorLayer::create(i % 2 ? Color4{240, 180, 60, 255} : Color4{60, 90, 200, 255}, {240, 20}),
                {middle.x - 120, middle.y - 120 + static_cast<float>(i) * 20});
    };
    const char* const names[] = {"star", "star, inverted", "star inside a slanted square"};
    for (int i = 0; i < 3; ++i) {
        const Point middle{180 + static_cast<float>(i) * 290, 470};
        auto stencil = Sprite::create(kStar);
        // The star of 96 becomes 192 wide, still inside the 240 of the stripes, so the inverted
        // sample has stripes left around the star.
        stencil->setScale(2);
        auto clip = put(page, ClippingNode::create(stencil), middle);
        // The star's picture is a full square, and only its alpha tells the star from the clear
        // corners. The faintest edge pixel has one hit in sixteen looks, an alpha of 15 / 255 or
        // about 0.06, just above this limit.
        clip->setAlphaThreshold(0.05f);
        clip->setInverted(i == 1);
        caption(page, names[i], {middle.x, 320});
        if (i < 2) {
            // The clip itself already stands at the middle, so its content is centred on its own
            // origin.
            stripes(*clip, {});
            continue;
        }
        auto square = DrawNode::create();
        square->addRect({-60, -60, 120, 120}, {});
        square->setRotation(20);
        // A clip within a clip: the stripes show only where the star and the slanted square
        // overlap.
        auto inner = put(*clip, ClippingNode::create(square), {});
        stripes(*inner, {});
    }

    auto view = put(page, ScrollView::create({200, 150}), {1020, 400});
    // The stripes span 0 to 240 across and -20 to 220 up, beyond the 200 x 150 view at the right,
    // top and bottom, so there is something to cut off on those sides.
    stripes(*view, {120, 100});
    // One point outside the view on each side: a stripe that touches or covers this line was cut
    // too late, and a gap means too early.
    outline(page, {1019, 399, 202, 152}, {255, 255, 255, 255});
    caption(page, "scrolling view, exact to the pixel", {1120, 320});

    auto shapes = put(page, DrawNode::create(), {140, 160});
    shapes->addPolygon({{0, 0}, {120, 0}, {60, 100}}, {230, 90, 90, 255});
    shapes->addPolygon({{150, 50}, {200, 0}, {250, 50}, {200, 100}}, {90, 230, 90, 128});
    shapes->addRect({280, 0, 100, 100}, {90, 90, 230, 255});
    caption(page, "polygons", {330, 130});
}

void showNineSlices(Node& page)
{
    // The last size is smaller than two corners of 16 together, the case where the slices no
    // longer fit side by side.
    static constexpr Size kSizes[] = {{48, 48}, {200, 48}, {48, 200}, {300, 200}, {20, 20}};
    float x = 60;
    for (const Size size : kSizes) {
        auto slice = NineSlice::create(kPanel, {16, 16, 16, 16});
        slice->setContentSize(size);
        // Anchored at the left edge, so x is where the panel starts and the next one follows 90
        // after its end: 60, 198, 488, 626, 1016.
        slice->setAnchor(0, 0.5f);
        put(page, slice, {x, 470});
        caption(page,
            std::to_string(static_cast<int>(size.width)) + " x " + std::to_string(static_cast<int>(size.height)),
            {x + size.width / 2, 350});
        x += size.width + 90;
    }
    float y = 280;
    for (const float percent : {0.f, 25.f, 50.f, 100.f}) {
        // The bar is 200 x 24 around (400, y), so it covers 300 to 500 across, and the frame lies
        // one point outside. It also shows how much of a partly filled bar is missing.
        outline(page, {299, y - 13, 202, 26});
        put(page, ProgressBar::create(kBar), {400, y})->setPercent(percent);
        caption(page, std::to_string(static_cast<int>(percent)) + " %", {560, y});
        y -= 45;
    }
    auto moving = put(page, ProgressBar::create(kBar), {850, 212});
    moving->setScale(1.5f);
    // Fills in two seconds, rests half a second when full, then starts again from empty.
    moving->run(forever(sequence({progressFromTo(2, 0, 100), wait(0.5f)})));
}

void showParallax(Node& page)
{
    struct Range {
        // The share of the parallax node's own movement that a range follows. When the node has
        // moved by -600, the three have moved by -120, -300 and -600.
        Point ratio;
        Point offset;
        Color3 color;
    };
    static constexpr Range kRanges[] = {{{0.2f, 0}, {-100, 330}, {110, 130, 190}},
        {{0.5f, 0}, {-100, 250}, {80, 140, 120}}, {{1, 0}, {-100, 170}, {90, 170, 70}}};
    auto parallax = put(page, ParallaxNode::create(), {0, 0});
    textures().find(kHills)->setRepeat(true);
    for (const auto& [ratio, offset, color] : kRanges) {
        auto hills = Sprite::create(kHills);
        // Six repeats of the 400 wide picture. The fastest range starts at -100 and goes 600 to
        // the left, so its right end still reaches -100 - 600 + 2400 = 1700.
        hills->setRect({0, 0, 2400, 120});
        hills->setAnchor(0, 0);
        hills->setColor(color);
        parallax->add(hills, 0, ratio, offset);
    }
    parallax->run(forever(sequence({moveTo(4, {-600, 0}), moveTo(4, {0, 0})})));
    caption(page, "each range moves at its own share of the whole", {640, 120});
}

void showShaders(Node& page)
{
    // Put before each body, so the samples need not declare their inputs. The names must match
    // those that the standard vertex shader and the engine supply.
    static constexpr const char* kHead =
        "varying vec4 v_fragmentColor;\nvarying vec2 v_texCoord;\n"
        "uniform sampler2D u_texture0;\nuniform float u_time;\nuniform float u_amount;\n";
    struct Sample {
        const char* name;
        const char* body;
    };
    // The grey weights add up to 1, which keeps white white. The waves shift each row sideways by
    // a sine of its height and the time. The last body is meant not to compile, to show the
    // fallback to the standard program.
    static constexpr Sample kSamples[] = {
        {"standard", nullptr},
        {"grey",
            "void main() { vec4 c = v_fragmentColor * texture2D(u_texture0, v_texCoord);"
            "gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), c.a); }"},
        {"waves",
            "void main() { gl_FragColor = v_fragmentColor * texture2D(u_texture0,"
            "v_texCoord + vec2(u_amount * sin(v_texCoord.y * 20.0 + u_time * 4.0), 0.0)); }"},
        {"broken: drawn as standard", "void main() { this is no shader }"},
    };
    float x = 200;
    for (const Sample& sample : kSamples) {
        auto sprite = put(page, Sprite::create(kStar), {x, 430});
        sprite->setScale(2);
        if (sample.body) {
            auto state =
                ProgramState::create(Program::create(Program::standardVertex(), std::string(kHead) + sample.body));
            // In texture coordinates: 0.05 moves a row by at most a twentieth of the picture's
            // width, about 5 of the star's 96 points.
            state->set("u_amount", 0.05f);
            sprite->setProgramState(state);
        }
        caption(page, sample.name, {x, 300});
        x += 290;
    }
}

void showOffscreen(Node& page)
{
    auto scene = Node::create();
    // Only 100 of the target's 150 rows are covered, so the empty strip tells which way up the
    // result is.
    put(*scene, ColorLayer::create({60, 60, 90, 255}, {200, 100}), {});
    put(*scene, Sprite::create(kArrow), {50, 50});
    put(*scene, Label::create("upright", {}, 24), {140, 50});

    auto target = RenderTarget::create({200, 150});
    target->begin();
    target->draw(scene);
    target->end();

    auto turned = Sprite::create(target->texture());
    // The rows of a render target's texture run the opposite way to those of a loaded picture, so
    // the sprite has to flip them.
    turned->setFlipY(true);
    put(page, Sprite::create(target->texture()), {240, 450});
    caption(page, "as drawn: rows upside down", {240, 340});
    put(page, turned, {640, 450});
    caption(page, "flipped by its sprite", {640, 340});
    put(page, Sprite::create(target->copyTexture()), {1040, 450});
    caption(page, "copy", {1040, 340});
    for (const float x : {240.f, 640.f, 1040.f})
        outline(page, {x - 101, 374, 202, 152});

    // The picture shows where the mask has alpha.
    auto mask = put(*Node::create(), Sprite::create(kStar), {48, 48});
    mask->setBlend({1, 0});
    auto picture = Sprite::create(kTiles);
    picture->setRect({0, 0, 96, 96});
    picture->setPosition(48, 48);
    // The result is the picture times the alpha already in the target, and the old colour is
    // dropped. This is why the picture is drawn last: where the target's alpha is 0, nothing of it
    // remains.
    picture->setBlend({0x0304, 0}); // GL_DST_ALPHA, GL_ZERO
    auto masked = RenderTarget::create({96, 96});
    masked->begin();
    masked->draw(mask);
    masked->draw(picture);
    masked->end();
    put(page, Sprite::create(masked->copyTexture()), {640, 220})->setScale(1.5f);
    caption(page, "masked", {640, 120});
}

} // namespace gallery
