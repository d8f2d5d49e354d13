/*
 * Keeps two stacks of scenes, the one in use and the one planned. Requests such as push() and
 * pop() change only the plan, so a handler can switch scenes while its own is still running;
 * applySwitches() then makes the plan real, with one exit and one entry at the top however many
 * requests came before. A fade keeps the scene that left as outgoing until advanceFade() has
 * counted its time. draw() and drawNow() share a flag that stops one picture from starting inside
 * another.
 */
#include "engine/scene/Director.h"

#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/event/Events.h"
#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kDesignWidth = 1280;
constexpr float kDesignHeight = 720;

using SceneStack = std::vector<RefPtr<Scene>>;

bool holds(const SceneStack& stack, const Scene* scene)
{
    return std::any_of(stack.begin(), stack.end(), [&](const RefPtr<Scene>& other) { return other.get() == scene; });
}

} // namespace

struct Director::State {
    Size frame = {kDesignWidth, kDesignHeight};
    bool keepsDesign = false;
    SceneStack stack; // the last one is entered
    SceneStack planned; // what the frame's end will make of it
    float plannedFade = 0;

    RefPtr<Scene> outgoing; // still drawn while its fade lasts
    float fadeSeconds = 0;
    float fadeElapsed = 0;
    bool fadeBegins = false; // its first step passes no time: the new scene may have taken long to build

    RefPtr<Node> notification;
    std::function<void()> present;
    Size drawnSize; // of the last picture; what a new size shows must be found again
    bool drawing = false;

    // A scene may stay on the stack beneath a pushed one, so it is cleaned up only when no entry
    // holds it.
    void close(const RefPtr<Scene>& scene)
    {
        if (!holds(stack, scene))
            scene->cleanup(); // callbacks in its actions may hold it
    }

    void startFade(RefPtr<Scene> scene)
    {
        outgoing = std::move(scene);
        fadeSeconds = plannedFade;
        fadeElapsed = 0;
        fadeBegins = true;
        dispatcher().setTouchesBlocked(true);
    }

    void endFade()
    {
        if (!outgoing)
            return;
        dispatcher().setTouchesBlocked(false);
        // The stack must already be the new one here, since close() looks there. outgoing is
        // emptied first, so cleanup handlers see no fade.
        close(std::exchange(outgoing, nullptr));
    }

    // The old picture darkens, then the new one brightens.
    void drawScene(Renderer& renderer, Size size, std::uint32_t flags)
    {
        if (!outgoing) {
            if (!stack.empty())
                stack.back()->drawTree(renderer, {}, flags);
            return;
        }
        // fadeSeconds is above zero here, because applySwitches() tests it before startFade(). In
        // a fade of 2 seconds, 0.5 elapsed gives progress 0.25 and darkness 0.5 over the old
        // scene; 1.5 elapsed gives 0.75 and again 0.5, over the new one.
        const float progress = fadeElapsed / fadeSeconds;
        const bool firstHalf = progress < 0.5f;
        const RefPtr<Scene>& scene = firstHalf ? outgoing : stack.back();
        scene->drawTree(renderer, {}, flags);
        const float darkness = firstHalf ? progress * 2 : 2 - progress * 2;
        const Color4 color = {0, 0, 0, static_cast<std::uint8_t>(std::clamp(darkness, 0.f, 1.f) * 255)};
        const Vertex corners[] = {{{0, 0}, {}, color}, {{size.width, 0}, {}, color}, {{0, size.height}, {}, color},
            {{size.width, size.height}, {}, color}};
        const Vertex triangles[] = {corners[0], corners[1], corners[2], corners[2], corners[1], corners[3]};
        renderer.addTriangles(0, triangles, Blend{});
    }
};

Size Director::visibleSize() const
{
    // The width is fixed and the height follows the window: 1600 by 1200 pixels give 1280 by 960.
    // A frame without width gives the design height.
    const Size frame = state_->keepsDesign ? Size{} : state_->frame;
    return {kDesignWidth, frame.width > 0 ? kDesignWidth * frame.height / frame.width : kDesignHeight};
}

Size Director::frameSize() const
{
    return state_->frame;
}

void Director::keepWholeDesign(bool keep)
{
    state_->keepsDesign = keep;
}

void Director::setFrameSize(Size pixels)
{
    state_->frame = pixels;
}

// --- Planning

void Director::replace(Scene* scene, float fadeSeconds)
{
    if (!scene)
        return log(LogLevel::Warning, "director", "no scene to show");
    // Only the plan loses its top: from [A], replace(B) and replace(C) in one frame leave [C], and
    // B is never entered.
    if (!state_->planned.empty())
        state_->planned.pop_back();
    push(scene, fadeSeconds);
}

void Director::push(Scene* scene, float fadeSeconds)
{
    if (!scene)
        return log(LogLevel::Warning, "director", "no scene to show");
    state_->planned.emplace_back(scene);
    state_->plannedFade = fadeSeconds;
}

void Director::pop()
{
    if (state_->planned.size() < 2)
        return log(LogLevel::Warning, "director", "the last scene stays");
    state_->planned.pop_back();
    state_->plannedFade = 0;
}

void Director::popToRoot()
{
    if (state_->planned.size() < 2)
        return;
    state_->planned.resize(1);
    state_->plannedFade = 0;
}

void Director::applySwitches()
{
    State& s = *state_;
    // A push() undone by a pop() in the same frame ends here, with no scene exited or entered.
    if (s.planned == s.stack)
        return;
    SceneStack before = std::exchange(s.stack, s.planned);
    Scene* left = before.empty() ? nullptr : before.back().get();
    Scene* next = s.stack.back();
    if (left != next) {
        s.endFade();
        if (left)
            left->exited();
        next->entered();
        // Matches no visible size, so the next draw() passes TransformChanged.
        s.drawnSize = {};
        if (left && s.plannedFade > 0)
            s.startFade(left);
    }
    // close() spares scenes that the new stack still holds, and the fading one is left to
    // endFade().
    for (; !before.empty(); before.pop_back()) // top first
        if (before.back() != s.outgoing)
            s.close(before.back());
}

Scene* Director::runningScene() const
{
    return state_->stack.empty() ? nullptr : state_->stack.back().get();
}
Scene* Director::nextScene() const
{
    return state_->planned.empty() ? nullptr : state_->planned.back().get();
}
std::size_t Director::plannedDepth() const
{
    return state_->planned.size();
}
bool Director::isFading() const
{
    return state_->outgoing;
}

void Director::advanceFade(float dt)
{
    State& s = *state_;
    // The order of the tests matters: the first step clears fadeBegins and stops there, before dt
    // is added.
    if (s.outgoing && !std::exchange(s.fadeBegins, false) && (s.fadeElapsed += dt) >= s.fadeSeconds)
        s.endFade();
}

// --- Notification node

void Director::setNotificationNode(Node* node)
{
    state_->notification = node;
}
Node* Director::notificationNode() const
{
    return state_->notification;
}

// --- Drawing

void Director::setPresenter(std::function<void()> present)
{
    state_->present = std::move(present);
}

void Director::draw()
{
    State& s = *state_;
    if (std::exchange(s.drawing, true))
        return;
    Renderer& r = renderer();
    const Size size = visibleSize();
    // The old size is compared while the new one is stored. Equal sizes pass 0, so nodes that have
    // not moved keep their world transforms.
    const std::uint32_t flags = std::exchange(s.drawnSize, size) == size ? 0u : Node::TransformChanged;
    r.beginFrame(size);
    s.drawScene(r, size, flags);
    if (s.notification)
        s.notification->drawTree(r, {}, flags);
    r.flush();
    if (s.present)
        s.present();
    s.drawing = false;
}

void Director::drawNow(Node* node)
{
    State& s = *state_;
    if (!node || s.drawing)
        return;
    // draw() takes the drawing flag itself, so it must be called before the flag is set below.
    // Nodes that fail this test are walked but not presented.
    if (s.present && !s.outgoing && !s.stack.empty() && node->isInside(s.stack.back()))
        return draw();
    s.drawing = true;
    renderer().beginFrame(visibleSize());
    node->drawElsewhere(renderer(), {});
    renderer().beginFrame(visibleSize()); // forgets what was only walked
    s.drawing = false;
}

// --- Service

void Director::shutDown()
{
    State& s = *state_;
    s.endFade();
    s.planned.clear();
    // Emptied before the handlers run, so runningScene() already answers null in them. Only the
    // top scene needs exited(); those beneath had it when they were covered.
    SceneStack stack = std::exchange(s.stack, {});
    if (!stack.empty())
        stack.back()->exited();
    while (!stack.empty()) {
        stack.back()->cleanup();
        stack.pop_back();
    }
    if (const RefPtr<Node> node = std::exchange(s.notification, nullptr)) {
        node->exited();
        node->cleanup();
    }
}

Director::Director()
    : state_(new State)
{
}

Director& director()
{
    // Never deleted, so it stays valid while other statics are destroyed at exit.
    static auto& it = *new Director;
    return it;
}

void resetDirector()
{
    director().shutDown();
    director().setPresenter(nullptr);
    director().setFrameSize({kDesignWidth, kDesignHeight});
    director().keepWholeDesign(false);
}

} // namespace engine
