// The window with its drawing context, and what people do to it.
#pragma once

#include "engine/base/Geometry.h"

#include <string>
#include <vector>

struct SDL_Window;
union SDL_Event;

namespace engine {

class View {
public:
    ~View();
    bool open(const std::string& title, Size points, bool visible);
    void present();
    void measure(); // tells the director how large the picture is

    // Touches, keys and text; false for events of another kind.
    bool handle(const SDL_Event& event);

private:
    bool handleFinger(const SDL_Event& event);
    bool handleMouse(const SDL_Event& event);
    int fingerNumber(std::int64_t finger);

    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool isUnseen_ = false;
    std::vector<std::int64_t> fingers_; // by touch number less one; the mouse is touch 0
};

} // namespace engine
