// The way from the platform's window to the game: pixels out, touches, keys and text in.
#include "EngineTest.h"

#include "engine/event/Events.h"
#include "engine/render/Renderer.h"
#include "engine/widget/Widgets.h"

#include <SDL.h>

#include <cstring>

using namespace engine;

namespace {

// Opens a window of 640 by 320 and feeds it through SDL's event queue, so input takes the same way
// as a user's. Polling directly after the push delivers it before the helper returns, without a
// frame.
struct ViewTest : EngineTest {
    void SetUp() override { ASSERT_TRUE(app.createView("test", {640, 320})); }

    void click(int x, int y)
    {
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event = {};
            event.type = type;
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
            SDL_PushEvent(&event);
        }
        app.pollPlatform();
    }
    void key(Uint32 type, SDL_Keycode code)
    {
        SDL_Event event = {};
        event.type = type;
        event.key.keysym.sym = code;
        SDL_PushEvent(&event);
        app.pollPlatform();
    }
};

TEST_F(ViewTest, AClickReachesThePointThatItShows)
{
    // The game sees 1280 by 640, two units for each pixel of the window.
    EXPECT_EQ(director().visibleSize(), (Size{1280, 640}));
    auto scene = showScene();
    auto box = ColorLayer::create({255, 0, 0, 255}, {200, 100});
    box->setPosition(0, 540); // the top left corner
    scene->add(box);
    frame();
    const auto picture = renderer().readFrame();
    ASSERT_TRUE(picture);
    // On screen the box is 100 by 50 pixels, counted from the top left corner, so 99 and 49 are
    // still inside while 101 and 51 are not.
    EXPECT_EQ(picture->pixel(99, 49), (Color4{255, 0, 0, 255}));
    EXPECT_EQ(picture->pixel(101, 49), (Color4{0, 0, 0, 255}));
    EXPECT_EQ(picture->pixel(99, 51), (Color4{0, 0, 0, 255}));

    std::vector<Point> touched;
    dispatcher().listen(box, {.began = [&](const Touch& t) { return touched.push_back(t.in(box)), false; }});
    // Pixel (50, 25) is (100, 590) in the game, as y runs upwards there: 640 - 2 * 25. Less the
    // box's corner at 540, that leaves (100, 50).
    click(50, 25);
    EXPECT_EQ(touched, (std::vector<Point>{{100, 50}}));
}

TEST_F(ViewTest, TheKeyboardBelongsToTheBoxThatIsEdited)
{
    struct Keys : Layer {
        Keys() { setKeysEnabled(true); }
        void keyReleased(int code) override { codes.push_back(code); }
        std::vector<int> codes;
    };
    auto scene = showScene();
    auto keys = make<Keys>();
    auto box = EditBox::create({100, 30}, nullptr);
    scene->add(keys);
    scene->add(box);
    box->beginEditing();
    SDL_Event text = {};
    text.type = SDL_TEXTINPUT;
    std::strcpy(text.text.text, "한a");
    SDL_PushEvent(&text);
    // Backspace removes one character, the 'a'. While the box is edited, the layer hears nothing,
    // not even the release of the key.
    key(SDL_KEYDOWN, SDLK_BACKSPACE);
    key(SDL_KEYUP, SDLK_BACKSPACE);
    EXPECT_EQ(box->text(), "한");
    EXPECT_TRUE(keys->codes.empty());
    // Return ends the editing, and from then on releases reach the layer, as the engine's own
    // codes instead of SDL's.
    key(SDL_KEYDOWN, SDLK_RETURN);
    EXPECT_FALSE(box->isEditing());
    key(SDL_KEYUP, SDLK_BACKSPACE);
    key(SDL_KEYUP, SDLK_ESCAPE);
    EXPECT_EQ(keys->codes, (std::vector{7, 6}));
}

TEST_F(ViewTest, AFadePassesThroughBlack)
{
    const auto shade = [] { return renderer().readFrame()->pixel(10, 10); };
    auto from = showScene(), to = Scene::create();
    from->add(ColorLayer::create({255, 0, 0, 255}));
    to->add(ColorLayer::create({0, 0, 255, 255}));
    director().replace(to, 1);
    frame(0);
    frame(9); // the frame that built the new scene
    // A quarter of the fade is half of its way to black, so red stands at 128 and the new scene's
    // blue is not seen yet. At three quarters blue is halfway up.
    frame(0.25);
    EXPECT_NEAR(shade().r, 128, 2);
    EXPECT_EQ(shade().b, 0);
    frame(0.5);
    EXPECT_NEAR(shade().b, 128, 2);
    frame(0.5);
    EXPECT_EQ(shade(), (Color4{0, 0, 255, 255}));
}

} // namespace
