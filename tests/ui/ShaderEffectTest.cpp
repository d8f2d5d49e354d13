// Effects as they arrive on an offscreen window.
#include "TemporaryFolder.h"
#include "engine/EngineTest.h"
#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/storage/Files.h"
#include "ui/EffectSprite.h"
#include "ui/ShaderArmature.h"

#include <cstdlib>

using namespace engine;

namespace {

// Draws real frames and reads pixels back. Two shaders are replaced by ones that paint a single
// colour, so the middle pixel tells which pass lies on top: green for EffectNormal, red for
// EffectSepia, white for the bare sprite.
class ShaderEffectTest : public EngineTest {
protected:
    void SetUp() override
    {
        // Has to be set before the window is created. The last argument 0 keeps a value that the
        // environment already has.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
        ASSERT_TRUE(app.createView("test", {1280, 720}, false));
        folder.write("sh/sh_Normal.fsh", paint("0.0, 1.0, 0.0, 1.0"));
        folder.write("sh/sh_Sepia.fsh", paint("1.0, 0.0, 0.0, 1.0"));
        // The test's folder comes first, so its two painted shaders win over the shipped ones,
        // while other files still come from the sample.
        files().setSearchPaths({folder / "", sampleFolder() + "/res/"});
        Image::fromPixels(1, 1, PixelFormat::RGBA8888, {255, 255, 255, 255})->savePng(folder / "white.png");
        scene = showScene();
    }

    static std::string paint(const std::string& color) { return "void main() { gl_FragColor = vec4(" + color + "); }"; }

    RefPtr<Image> draw()
    {
        // A frame of no length draws the present state without moving any animation on.
        frame(0);
        return renderer().readFrame();
    }
    Color4 middle() { return draw()->pixel(640, 360); }

    template <class T>
    T* show(const RefPtr<T>& node, float size)
    {
        // The centre of the 1280 by 720 window, where middle() reads; a 1x1 picture at scale 100
        // covers it amply.
        node->setPosition(640, 360);
        node->setScale(size);
        scene->add(node);
        // The scene holds the node from here on, so the plain pointer stays good while the node is
        // in it.
        return node;
    }

    TemporaryFolder folder;
    RefPtr<Scene> scene;
};

constexpr Color4 kWhite{255, 255, 255, 255}, kGreen{0, 255, 0, 255}, kRed{255, 0, 0, 255};

TEST_F(ShaderEffectTest, EveryShippedShaderChangesThePicture)
{
    // Leaves out the test's folder, since its painted shaders would stand in for two of the
    // shipped ones.
    files().setSearchPaths({sampleFolder() + "/res/"});
    std::string errors;
    // The listener refers to a local string, so it is taken off again before the test ends.
    listenToLog([&errors](LogLevel level, std::string_view, std::string_view text) {
        if (level == LogLevel::Error)
            errors += std::string(text) + "\n";
    });
    EffectSprite* sprite = show(EffectSprite::create("Kelda/image/face/a1.png"), 1);
    const auto plain = draw()->pixels();
    const auto names = Effect::names();
    EXPECT_EQ(names.size(), 29u);
    for (const std::string& name : names) {
        const auto effect = Effect::create(name);
        ASSERT_TRUE(effect);
        // EffectNormal may look just like the plain sprite, so for it only the program shows that
        // its shader was really built.
        EXPECT_NE(effect->programState()->program(), Program::standard()) << name;
        sprite->setEffect(effect);
        // Compares two truths: the picture must be unchanged for EffectNormal and must differ for
        // every other name.
        EXPECT_EQ(draw()->pixels() == plain, name == "EffectNormal") << name;
    }
    sprite->removeEffect();
    EXPECT_EQ(draw()->pixels(), plain);
    EXPECT_EQ(errors, "");
    listenToLog(nullptr);
}

TEST_F(ShaderEffectTest, PassesLieUnderAndOverTheSprite)
{
    EffectSprite* sprite = show(EffectSprite::create("white.png"), 100);
    // A negative order lies under the sprite, so the opaque white hides the green; orders from 0
    // up lie over it.
    sprite->addEffect(Effect::create("EffectNormal"), -1);
    EXPECT_EQ(middle(), kWhite);
    sprite->addEffect(Effect::create("EffectSepia"), 2);
    EXPECT_EQ(middle(), kRed);
    sprite->addEffect(Effect::create("EffectNormal"), 0);
    EXPECT_EQ(middle(), kRed) << "between the sprite and the one above";
    sprite->addEffect(Effect::create("EffectNormal"), 2);
    EXPECT_EQ(middle(), kGreen) << "equal orders lie as they were added";
}

TEST_F(ShaderEffectTest, AnEffectSurvivesALostContextAndAMissingFile)
{
    EffectSprite* sprite = show(EffectSprite::create("white.png"), 100);
    sprite->setEffect(Effect::create("EffectSepia"));
    EXPECT_EQ(middle(), kRed);
    // Stands for the lost context: what the sprite draws with has to be built again without
    // setting the effect anew.
    textures().rebuild();
    EXPECT_EQ(middle(), kRed);

    // The sample is no longer searched, so the shader file of the next effect can't be found.
    files().setSearchPaths({folder / ""});
    sprite->setEffect(Effect::create("EffectIce"));
    EXPECT_EQ(middle(), kWhite) << "drawn plainly";
    EXPECT_FALSE(EffectSprite::create("missing.png"));
    EXPECT_FALSE(Effect::create("EffectOfNothing"));
}

TEST_F(ShaderEffectTest, AnEffectLearnsAboutItsSpriteWhenItIsSet)
{
    const auto effect = Effect::create("EffectFireBall");
    EffectSprite* sprite = show(EffectSprite::create("white.png"), 100);
    sprite->setEffect(effect);
    sprite->setPosition(0, 0);
    sprite->setEffect(effect); // the same: nothing new
    const auto* center = std::get_if<Vec2>(effect->programState()->value("center"));
    ASSERT_TRUE(center);
    // The centre was taken when the effect was first set, at 640. Setting the same effect again
    // after the move does not read the position anew, or this would be 0.
    EXPECT_EQ(center->x, 640);

    effect->setTarget(Sprite::create());
    effect->setTarget(nullptr); // neither has a picture to tell about
    const auto blur = EffectBlur::create(3, 4);
    // Set before there is a target, and still the value that the program gets, not the 3 from
    // create().
    blur->setBlurRadius(7);
    blur->setTarget(sprite);
    EXPECT_EQ(std::get<float>(*blur->programState()->value("blurRadius")), 7);
}

TEST_F(ShaderEffectTest, AFigureKeepsAStickyEffectOnPicturesThatComeLater)
{
    // The motion swaps the body from picture a to b, and b was not on show when the effect is set.
    // The second bone's display bears the placeholder name.
    folder.write("figure.csb", R"(<armature name="figure">
        <bone name="body"><display name="a" image="white.png"/><display name="b" image="white.png"/></bone>
        <bone name="mark"><display name="zeropoint" image="white.png"/></bone>
        <motion name="swap" frames="10"><track bone="body"><key frame="0" display="b"/></track></motion></armature>)");
    ASSERT_TRUE(armatures().load("figure.csb"));
    ShaderArmature* figure = show(ShaderArmature::create("figure"), 100);
    // Looks the display up on each call, because playing and init() exchange it.
    const auto stateOf = [&](const char* bone) {
        return dynamic_cast<Sprite&>(*figure->bone(bone)->display()).programState();
    };
    const auto red = Effect::create("EffectSepia");
    figure->setEffect(red, false);
    EXPECT_EQ(stateOf("body"), red->programState());
    EXPECT_EQ(stateOf("mark"), nullptr) << "a placeholder is no part of the figure";
    figure->play("swap");
    draw();
    // Without the sticky flag the effect goes only to the pictures on show at that moment, so b
    // comes without it.
    EXPECT_EQ(stateOf("body"), nullptr);

    const auto green = Effect::create("EffectNormal");
    figure->setEffect(green, true);
    figure->stop();
    figure->init("figure"); // new pictures
    draw();
    // The sticky effect reached a picture that was made after it was set.
    EXPECT_EQ(stateOf("body"), green->programState());
    // A null effect takes away the sticky one too, although the flag is false here.
    figure->setEffect(nullptr, false);
    EXPECT_EQ(stateOf("body"), nullptr);
    EXPECT_FALSE(ShaderArmature::create("nobody"));
}

} // namespace
