// A few telling pixels of what the engine draws, read back from an offscreen window.
#include "EngineTest.h"
#include "engine/render/DrawingNodes.h"
#include "engine/render/RenderState.h"
#include "engine/text/Label.h"

#include <cmath>
#include <cstdlib>

namespace engine {

// Googletest finds this by the type of its argument, so it has to live in the namespace of Color4.
// The channels are widened to int because a stream would print bytes as characters; red comes out
// as "255 0 0 255".
void PrintTo(const Color4& c, std::ostream* out)
{
    *out << int{c.r} << ' ' << int{c.g} << ' ' << int{c.b} << ' ' << int{c.a};
}

} // namespace engine

using namespace engine;

namespace {

constexpr Color4 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};

class DrawTest : public EngineTest {
protected:
    // A fatal failure in here keeps the test body from running, so the tests need not ask whether
    // there is a picture to read.
    void SetUp() override
    {
        // The final 0 leaves a value from outside alone, so another driver can be chosen for a
        // run. Both variables must be set before createView starts the video.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
        // The height is counted on in at(), which turns rows around with 719.
        ASSERT_TRUE(app.createView("test", {1280, 720}, false));
        scene = showScene();
    }

    // Colours are given row by row from the top left, four bytes each, so width * height of them
    // are needed.
    static RefPtr<Image> image(int width, int height, std::initializer_list<Color4> colors)
    {
        std::vector<std::uint8_t> bytes;
        for (const Color4 c : colors)
            bytes.insert(bytes.end(), {c.r, c.g, c.b, c.a});
        return Image::fromPixels(width, height, PixelFormat::RGBA8888, std::move(bytes));
    }

    // Red and green above, blue and a half transparent white below.
    static RefPtr<Texture> fourColors()
    {
        // Without smoothing a pixel enlarged ten times is a block of one pure colour, and samples
        // at 5 and 15 hit the middles of the two blocks.
        auto texture = Texture::create(*image(2, 2, {kRed, kGreen, kBlue, {255, 255, 255, 128}}));
        texture->setSmooth(false);
        return texture;
    }

    // Puts the lower left corner of the node at the place. The pointer that comes back owns
    // nothing: the scene holds the node.
    template <class T>
    T* show(const RefPtr<T>& node, Point place, float scale = 1)
    {
        node->setAnchor(0, 0);
        node->setPosition(place);
        node->setScale(scale);
        scene->add(node);
        return node;
    }

    // Runs a frame in which no time passes and keeps its picture for at(), which has nothing to
    // read before the first call.
    void draw()
    {
        frame(0);
        picture = renderer().readFrame();
    }

    // Counted like everything else: from the bottom left.
    Color4 at(int x, int y) const { return picture->pixel(x, 719 - y); }

    RefPtr<Scene> scene;
    RefPtr<Image> picture;
};

// What stands still is not placed again; whatever changes around it or in it must show all the same.
TEST_F(DrawTest, PicturesThatRestFollowEveryChange)
{
    const auto plain = [](Color4 color) { return Texture::create(*image(1, 1, {color})); };
    Sprite* first = show(Sprite::create(plain(kRed)), {0, 0}, 10);
    Sprite* second = show(Sprite::create(plain(kGreen)), {100, 0}, 10);
    Sprite* third = show(Sprite::create(plain(kBlue)), {200, 0}, 10);
    // Samples x = 5, 105, 205 and 305, the middles of squares ten wide. Only the second of the two
    // frames is read, so a change must still show once nothing moves any more.
    const auto expect = [&](std::initializer_list<Color4> colors) {
        draw();
        draw();
        int x = 5;
        for (const Color4 color : colors) {
            EXPECT_EQ(at(x, 5), color) << x;
            x += 100;
        }
    };
    expect({kRed, kGreen, kBlue, kBlack});
    first->setVisible(false); // the others move up in the list
    expect({kBlack, kGreen, kBlue, kBlack});
    first->setVisible(true);
    // Black multiplies the green away, so the square can't be told from the background.
    second->setColor({0, 0, 0});
    // The blue square leaves 205 empty and turns up at the fourth sample, 305.
    third->setPosition({300, 0});
    expect({kRed, kBlack, kBlack, kBlue});
}

TEST_F(DrawTest, PicturesStandUprightWithTheirAlphaMultipliedIn)
{
    show(Sprite::create(fourColors()), {100, 100}, 10);
    // Flipped both ways the picture is turned by half: red goes from the upper left to the lower
    // right, and white to the upper left.
    auto flipped = show(Sprite::create(fourColors()), {200, 100}, 10);
    flipped->setFlipX(true);
    flipped->setFlipY(true);
    // Opacity and colour are multiplied in together. Red becomes 255 * 128 / 255 = 128; the white
    // with alpha 128 becomes 128 * 128 / 255, about 64, and loses its blue to the yellow tint.
    auto faded = show(Sprite::create(fourColors()), {300, 100}, 10);
    faded->setOpacity(128);
    faded->setColor({255, 255, 0});
    draw();

    EXPECT_EQ(at(105, 115), kRed);
    EXPECT_EQ(at(115, 115), kGreen);
    EXPECT_EQ(at(105, 105), kBlue);
    // White at alpha 128 over black gives 128 in each colour, and the window itself stays opaque.
    EXPECT_EQ(at(115, 105), (Color4{128, 128, 128, 255}));
    // The picture covers 100 to 119, so 99 and 120 are the first pixels outside.
    EXPECT_EQ(at(99, 105), kBlack);
    EXPECT_EQ(at(120, 105), kBlack);

    EXPECT_EQ(at(215, 105), kRed);
    EXPECT_EQ(at(205, 115), (Color4{128, 128, 128, 255}));

    EXPECT_EQ(at(305, 115), (Color4{128, 0, 0, 255}));
    EXPECT_EQ(at(315, 105), (Color4{64, 64, 0, 255}));
}

TEST_F(DrawTest, APictureOfAnySizeRepeatsAlsoWhereTheHardwareCannot)
{
    // Three pixels wide is not a power of two, the case in which repeating depends on the
    // hardware.
    auto texture = Texture::create(*image(3, 1, {kRed, kGreen, kBlue}));
    texture->setSmooth(false);
    texture->setRepeat(true);
    // The rect is far larger than the texture: 300 pixels across hold 100 repeats of the three
    // columns.
    show(Sprite::create(texture), {100, 100})->setRect({0, 0, 300, 4});
    for (const bool byHardware : {true, false}) {
        SCOPED_TRACE(byHardware);
        renderState().repeatsAnySize = byHardware;
        texture->setRepeat(false); // as if made on that hardware
        draw();
        EXPECT_EQ(at(150, 101), kBlue) << "the last column goes on";
        texture->setRepeat(true);
        draw();
        EXPECT_EQ(at(100, 101), kRed);
        EXPECT_EQ(at(100 + 3 * 50, 101), kRed);
        // Column 298 is the second of the last repeat, since 298 = 3 * 99 + 1. Rounding errors
        // would have added up by here.
        EXPECT_EQ(at(100 + 3 * 99 + 1, 103), kGreen);
    }
}

TEST_F(DrawTest, ClippingIsExactAndNests)
{
    const auto rect = [](Rect r, Color4 color) {
        auto node = DrawNode::create();
        node->addRect(r, color);
        return node;
    };
    // The stencil stands at the node's corner, not at its anchor.
    auto outer = ClippingNode::create(rect({0, 0, 20, 20}, {}));
    outer->setContentSize({100, 100});
    // Inverted, the inner stencil keeps what lies outside of it. Of the outer square, 100 to 119
    // both ways, this takes away the part from 110 on, and an L of red is left.
    auto inner = ClippingNode::create(rect({10, 10, 20, 20}, {}));
    inner->setInverted(true);
    // Larger than both stencils on all sides, so the edges seen below come from the clipping and
    // not from the picture.
    inner->add(rect({-50, -50, 200, 200}, kRed));
    outer->add(inner);
    show(outer, {100, 100});
    scene->add(rect({300, 100, 5, 5}, kGreen)); // nothing of the clipping is left
    draw();
    EXPECT_EQ(at(100, 100), kRed);
    EXPECT_EQ(at(99, 100), kBlack);
    // Row 109 is the last one under the hole, so red reaches the right edge of the outer stencil
    // at 119.
    EXPECT_EQ(at(119, 109), kRed);
    EXPECT_EQ(at(120, 109), kBlack);
    EXPECT_EQ(at(110, 110), kBlack) << "cut out by the inverted one";
    EXPECT_EQ(at(302, 102), kGreen);

    // Only what is opaque enough makes a stencil.
    auto holes = Texture::create(*image(2, 1, {{255, 255, 255, 5}, kBlack}));
    holes->setSmooth(false);
    auto stencil = Sprite::create(holes);
    stencil->setAnchor(0, 0);
    stencil->setScale(10);
    auto masked = show(ClippingNode::create(stencil), {400, 100});
    // Alpha 5 is 5 / 255, about 0.02, and falls below the threshold; the black pixel is opaque and
    // passes. So the left ten pixels of the mask stay shut and the right ten show blue.
    masked->setAlphaThreshold(0.05f);
    masked->add(rect({0, 0, 20, 20}, kBlue));
    draw();
    EXPECT_EQ(at(405, 105), kBlack);
    EXPECT_EQ(at(415, 105), kBlue);
}

TEST_F(DrawTest, AnOffscreenPictureIsUpsideDownAndItsCopyUpright)
{
    auto sprite = Sprite::create(fourColors());
    sprite->setAnchor(0, 0);
    // One row taller than the picture drawn into it. The empty row tells which end is up.
    auto target = RenderTarget::create({2, 3});
    target->begin();
    target->draw(sprite);
    target->end();

    const auto read = target->readImage();
    // Row 0 is the top one here, and the picture stands at the bottom, so the top row stays
    // transparent.
    EXPECT_EQ(read->pixel(0, 0).a, 0);
    EXPECT_EQ(read->pixel(0, 1), kRed);
    // The colour comes back as full white with its alpha beside it, not as the grey that
    // multiplying would leave.
    EXPECT_EQ(read->pixel(1, 2), (Color4{255, 255, 255, 128}));

    for (Texture* texture : {target->texture(), target->copyTexture().get()})
        texture->setSmooth(false);
    auto copy = target->copyTexture();
    copy->setSmooth(false);
    // From the bottom the target holds blue, red and the empty row. Shown upside down, red stays
    // in the middle at 115 and blue goes to 125; in the upright copy blue is at 105.
    show(Sprite::create(target->texture()), {100, 100}, 10);
    show(Sprite::create(copy), {200, 100}, 10);
    // The target goes before the frame is drawn, so its texture has to live on through the sprite.
    target = nullptr;
    draw();
    EXPECT_EQ(at(105, 115), kRed);
    EXPECT_EQ(at(105, 125), kBlue);
    EXPECT_EQ(at(205, 115), kRed);
    EXPECT_EQ(at(205, 105), kBlue);
}

TEST_F(DrawTest, EachRunOfLikePicturesIsOneCall)
{
    const auto a = fourColors(), b = fourColors();
    for (const auto& texture : {a, a, a, b, b, a})
        show(Sprite::create(texture), {100, 100});
    show(Sprite::create(a), {100, 100})->setBlend(Blend::additive());
    show(Sprite::create(a), {5000, 100}); // out of sight
    show(Sprite::create(b), {100, 100})->setOpacity(0);
    frame(0);
    // The runs are a a a, b b and a, and the additive one makes the fourth, because another blend
    // can't share a call even with the same texture.
    EXPECT_EQ(renderer().statistics().drawCalls, 4u);
    // Six plain ones and the additive one; the sprite out of sight and the one with no opacity are
    // not handed on.
    EXPECT_EQ(renderer().statistics().quads, 7u);

    // More corners than one call can number.
    const std::vector<Quad> many(20000);
    // Starts the statistics afresh, or the seven quads of the frame above would be counted in. The
    // 20000 quads have 80000 corners and are split over two calls, while the quad count stays
    // whole.
    renderer().beginFrame({1280, 720});
    renderer().add({0, a, nullptr, {}, many.data(), many.size(), {}});
    renderer().flush();
    EXPECT_EQ(renderer().statistics().drawCalls, 2u);
    EXPECT_EQ(renderer().statistics().quads, 20000u);
}

TEST_F(DrawTest, ProgramsTakeTheirValuesAndOutliveTheirContext)
{
    const std::string head = "varying vec2 v_texCoord; uniform sampler2D u_texture0, u_other; uniform vec3 u_color;";
    auto tint = ProgramState::create(Program::create(Program::standardVertex(),
        head + "void main() { gl_FragColor = vec4(u_color, 1.0) * texture2D(u_other, v_texCoord); }"));
    // Yellow times the green of u_other is green. The sprite's own texture is red at the sampled
    // place, so green proves that both values arrived.
    tint->set("u_color", Vec3{1, 1, 0});
    tint->set("u_other", Texture::create(*image(1, 1, {kGreen})));
    // A value the program doesn't declare must do no harm to the others.
    tint->set("u_unknown", 1.f);
    // This is not a shader at all. Its sprite must still show, looking like the plain one beside
    // it.
    auto broken = ProgramState::create(Program::create(Program::standardVertex(), "no program"));

    show(Sprite::create(fourColors()), {100, 100}, 10)->setProgramState(tint);
    show(Sprite::create(fourColors()), {200, 100}, 10)->setProgramState(broken);
    show(Sprite::create(fourColors()), {300, 100}, 10);
    for (int context = 0; context < 2; ++context) {
        SCOPED_TRACE(context);
        draw();
        EXPECT_EQ(at(105, 115), kGreen);
        EXPECT_EQ(at(205, 115), kRed);
        EXPECT_EQ(at(305, 115), kRed);
        // Ends the first round, so that the second draws the same nodes, programs and values after
        // everything was built again.
        textures().rebuild();
    }
}

TEST_F(DrawTest, CornersOfANineSliceKeepTheirSize)
{
    auto texture = Texture::create(*image(3, 3, {kRed, kGreen, kRed, kGreen, kBlue, kGreen, kRed, kGreen, kRed}));
    texture->setSmooth(false);
    auto slice = show(NineSlice::create(texture, {0, 0, 3, 3}), {100, 100});
    // The one-pixel corners stay as they are, and the blue middle is stretched to 38 by 18, from
    // (101, 101) to (138, 118).
    slice->setContentSize({40, 20});
    draw();
    for (const Point corner : {Point{100, 100}, Point{139, 100}, Point{100, 119}, Point{139, 119}})
        EXPECT_EQ(at(static_cast<int>(corner.x), static_cast<int>(corner.y)), kRed);
    // Directly beside a corner the edge begins, which is stretched along one direction only.
    EXPECT_EQ(at(101, 100), kGreen);
    EXPECT_EQ(at(100, 118), kGreen);
    EXPECT_EQ(at(101, 101), kBlue);
    EXPECT_EQ(at(138, 118), kBlue);
}

TEST_F(DrawTest, TextStandsOnItsBaselineAndKnownTextMakesNoTexture)
{
    auto label = show(Label::create("LLL", {}, 40), {100, 100});
    draw();
    const int baseline = 100 + static_cast<int>(label->baseline());
    // Adds up the red of a row and counts it in full pixels, so that soft edges count in part.
    const auto ink = [&](int y) {
        int sum = 0;
        for (int x = 100; x < 100 + static_cast<int>(label->width()); ++x)
            sum += at(x, y).r;
        return sum / 255;
    };
    int foot = 100;
    // Climbs to the lowest row with ink. The bound ends the search if nothing was drawn.
    while (foot < 150 && ink(foot) == 0)
        ++foot;
    EXPECT_NEAR(foot, baseline, 3) << "some fonts reach a little below it";
    EXPECT_GT(ink(foot + 1), 2 * ink(foot + 15)) << "the foot of an L is wider than its stem";
    EXPECT_GT(ink(foot + 15), 0);

    const std::size_t made = textures().created();
    label->setText("");
    draw();
    // The letter L was drawn before, so neither the shorter text nor the new colour may cost
    // another texture.
    label->setText("LL");
    label->setColor({255, 0, 0});
    draw();
    EXPECT_EQ(textures().created(), made);
}

TEST_F(DrawTest, LettersKeepToWholePixelsInWindowsOfAnySize)
{
    Queue& queue = renderState().queue;
    for (const float scale : {1.f, 1.5f, 1.83f})
        for (const float size : {20.f, 21.f, 22.f, 23.f}) {
            SCOPED_TRACE(testing::Message() << size << " at " << scale);
            renderer().beginFrame({1000, 500});
            // Pretends a window with scale pixels to a unit: 1.5 gives 1500 pixels for a width of
            // 1000.
            queue.surface.width = static_cast<int>(1000 * scale);
            Label::create("Two\nlines", {}, size, {0, 101}, HAlign::Center, VAlign::Center)->draw(renderer(), {}, 0);
            ASSERT_GT(queue.vertices.size(), 0u);
            for (std::size_t i = 0; i < queue.vertices.size(); ++i) {
                // In units of the scene the corners may well lie between whole numbers; it is the
                // pixels of the window that count.
                const Point place = queue.vertices.data()[i].position * scale;
                EXPECT_NEAR(place.x, std::round(place.x), 0.01f);
                EXPECT_NEAR(place.y, std::round(place.y), 0.01f);
            }
            // Otherwise the next round would measure these corners with its own scale.
            queue.clear();
        }
}

} // namespace
