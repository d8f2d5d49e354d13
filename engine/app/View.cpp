/*
 * Owns the SDL window with its OpenGL ES context and turns SDL's input into touches, text and
 * keys. open() sets up both and measures the picture, present() shows what was drawn, and handle()
 * sorts events as they come. Mouse and finger positions are first made parts of the window, then
 * design points by toDesign(), and go on to the dispatcher with a touch number. While an EditBox
 * is active, typed text, backspace and return go to it.
 */
#include "engine/app/View.h"

#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widgets.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <algorithm>

namespace engine {

namespace {

constexpr std::int64_t kNoFinger = -1;

// SDL reads these when it creates the window and the context, so open() must set them before
// either.
constexpr struct {
    SDL_GLattr attribute;
    int value;
} kContext[] = {
    {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
    {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
    {SDL_GL_CONTEXT_MINOR_VERSION, 0},
    {SDL_GL_RED_SIZE, 8},
    {SDL_GL_GREEN_SIZE, 8},
    {SDL_GL_BLUE_SIZE, 8},
    {SDL_GL_ALPHA_SIZE, 8},
    {SDL_GL_DEPTH_SIZE, 24},
    {SDL_GL_STENCIL_SIZE, 8},
};

// From parts of the window, counted from the top left.
Point toDesign(float x, float y)
{
    // Turns y over, since design points count from the bottom, and takes off the margins around
    // the picture. With a window of 1000 by 500, a place of 750 by 500 at x 125 and a design 960
    // wide, x 0.5 gives 480 and x 0.1 gives -32: a touch in the margin lands outside the design.
    const Size size = director().visibleSize();
    const Size window = director().frameSize();
    const Rect place = fitted(size, window);
    // Without a usable place there is nothing to divide by, so the design is spread over the whole
    // window.
    if (place.width <= 0 || place.height <= 0)
        return {x * size.width, (1 - y) * size.height};
    return {(x * window.width - place.x) / place.width * size.width,
        ((1 - y) * window.height - place.y) / place.height * size.height};
}

bool typeKey(EditBox& box, SDL_Keycode key)
{
    if (key == SDLK_BACKSPACE)
        box.eraseLast();
    else if (key == SDLK_RETURN || key == SDLK_KP_ENTER)
        box.pressReturn();
    else
        return false;
    return true;
}

} // namespace

View::~View()
{
    // The context goes first because it was made for the window.
    if (context_)
        SDL_GL_DeleteContext(context_);
    if (window_)
        SDL_DestroyWindow(window_);
}

bool View::open(const std::string& title, Size points, bool visible)
{
    if (window_)
        return true;
    // Stops SDL from making mouse events out of touches and the reverse; otherwise one press would
    // arrive twice, as touch 0 and as a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        log(LogLevel::Warning, "view", SDL_GetError());
        return false;
    }
    for (const auto& row : kContext)
        SDL_GL_SetAttribute(row.attribute, row.value);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE
        | (visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
    window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        static_cast<int>(points.width), static_cast<int>(points.height), flags);
    context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    if (!context_) {
        // Logged before the window is destroyed, as a later SDL call may replace the error.
        // Clearing window_ lets open() be tried again and keeps the destructor from destroying it
        // twice.
        log(LogLevel::Warning, "view", SDL_GetError());
        SDL_DestroyWindow(std::exchange(window_, nullptr));
        return false;
    }
    const char* driver = SDL_GetCurrentVideoDriver();
    isUnseen_ = !visible || !driver || std::string(driver) == "offscreen";
    SDL_GL_SetSwapInterval(1);
    // SDL may switch text input on along with the video driver, before an edit box has asked for
    // it.
    SDL_StopTextInput();
    textures().rebuild(); // nothing from an earlier context holds
    measure();
    return true;
}

void View::present()
{
    SDL_GL_SwapWindow(window_);
    if (isUnseen_)
        glFinish(); // nothing else waits for the picture, and the driver would pile them up
}

void View::measure()
{
    int width = 0;
    int height = 0;
    // In pixels, which on dense screens are more than the window's points. An empty size, as from
    // a minimized window, is passed over and the director keeps the last one.
    SDL_GL_GetDrawableSize(window_, &width, &height);
    if (width > 0 && height > 0)
        director().setFrameSize({static_cast<float>(width), static_cast<float>(height)});
}

bool View::handle(const SDL_Event& event)
{
    EditBox* box = EditBox::active();
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONUP:
        return handleMouse(event);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return handleFinger(event);
    // Text without an active box is taken and dropped.
    case SDL_TEXTINPUT:
        if (box)
            box->type(event.text.text);
        return true;
    case SDL_KEYDOWN:
        // Without a box, or for keys it doesn't use, this is false and the event goes back to the
        // caller.
        return box && typeKey(*box, event.key.keysym.sym);
    case SDL_KEYUP:
        // Escape on a keyboard and the back button on a phone are the same key to the game.
        // Backspace is told just while no box is active, since otherwise it has already erased a
        // letter.
        if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK)
            dispatcher().keyReleased(KeyBack);
        else if (event.key.keysym.sym == SDLK_BACKSPACE && !box)
            dispatcher().keyReleased(KeyBackspace);
        return true;
    default:
        return false;
    }
}

bool View::handleMouse(const SDL_Event& event)
{
    int width = 1;
    int height = 1;
    // Mouse positions are in the window's points, so they are divided by its size in points and
    // not by the drawable size in pixels.
    SDL_GetWindowSize(window_, &width, &height);
    const auto at = [&](int x, int y) {
        return toDesign(
            static_cast<float>(x) / static_cast<float>(width), static_cast<float>(y) / static_cast<float>(height));
    };
    // The left button alone acts as a finger, so moving the mouse without it held is no touch.
    if (event.type == SDL_MOUSEMOTION) {
        if (event.motion.state & SDL_BUTTON_LMASK)
            dispatcher().touchMoved(0, at(event.motion.x, event.motion.y));
    } else if (event.button.button == SDL_BUTTON_LEFT) {
        const Point point = at(event.button.x, event.button.y);
        event.type == SDL_MOUSEBUTTONDOWN ? dispatcher().touchBegan(0, point) : dispatcher().touchEnded(0, point);
    }
    return true;
}

bool View::handleFinger(const SDL_Event& event)
{
    const SDL_TouchFingerEvent& finger = event.tfinger;
    const int number = fingerNumber(finger.fingerId);
    const Point point = toDesign(finger.x, finger.y);
    if (event.type == SDL_FINGERDOWN) {
        dispatcher().touchBegan(number, point);
    } else if (event.type == SDL_FINGERMOTION) {
        dispatcher().touchMoved(number, point);
    } else {
        // Frees the place but doesn't shrink the list, so other fingers still down keep their
        // numbers. The index is valid because numbers start at 1.
        fingers_[static_cast<std::size_t>(number - 1)] = kNoFinger;
        dispatcher().touchEnded(number, point);
    }
    return true;
}

// Looks for the finger, then for a free place, then adds one. Fingers 71 and 72 get 1 and 2; once
// 71 lifts, the next new finger gets 1 again while 72 stays 2.
int View::fingerNumber(std::int64_t finger)
{
    auto place = std::find(fingers_.begin(), fingers_.end(), finger);
    if (place == fingers_.end())
        place = std::find(fingers_.begin(), fingers_.end(), kNoFinger);
    // insert() may move the list's memory, so the place it returns must be used from here on.
    if (place == fingers_.end())
        place = fingers_.insert(place, finger);
    *place = finger;
    return static_cast<int>(place - fingers_.begin()) + 1;
}

} // namespace engine
