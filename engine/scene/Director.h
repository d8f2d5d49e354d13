// The stack of scenes and the picture's size. Switches are planned at once and carried out at the frame's end.
#pragma once

#include "engine/scene/Layer.h"

#include <functional>

namespace engine {

class Director {
public:
    Size visibleSize() const;
    Point visibleOrigin() const { return {}; }
    Size designSize() const { return {1280, 720}; }
    Size windowSize() const { return visibleSize(); }
    float contentScale() const { return 1; }
    Size frameSize() const;         // of the window, in pixels
    void keepWholeDesign(bool keep); // windows of any shape show all of it, between black bars
    void setFrameSize(Size pixels); // the platform's side; headless runs set it by hand

    void replace(Scene* scene, float fadeSeconds = 0);
    void push(Scene* scene, float fadeSeconds = 0);
    void pop();
    void popToRoot();

    Scene* runningScene() const; // the entered one; null before the first
    Scene* nextScene() const;    // the top of what is planned
    std::size_t plannedDepth() const;
    bool isFading() const;

    // Drawn above every scene; never paused or replaced. The game enters it by hand.
    void setNotificationNode(Node* node);
    Node* notificationNode() const;

    // Shows a node at once, from inside any handler; no time passes.
    void drawNow(Node* node);

    // Lookups, glyph pages, frames and textures that nobody uses.
    void purgeCaches();

    // Steps of the frame, called by the application.
    void draw();
    void applySwitches();
    void advanceFade(float dt);
    void shutDown(); // drops everything; afterwards answers "absent"
    void setPresenter(std::function<void()> present); // shows what was drawn; none without a window

    struct State;

private:
    friend Director& director();
    Director();
    State* state_;
};

Director& director();

} // namespace engine
