// The engine's share of a frame, each beside the least that the same work could cost. The counter "times_floor"
// is the ratio and should stay at 3 or below; it means the same on any machine.
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/armature/Armature.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"
#include "engine/storage/Files.h"
#include "engine/text/Label.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

using namespace engine;

namespace {

constexpr float kStep = 1.f / 60;

template <class Work>
double secondsOf(Work&& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Taken in turns, so that both see the same machine.
template <class Subject, class Floor>
void measureBeside(benchmark::State& state, Subject&& subject, Floor&& floor)
{
    for (int i = 0; i < 20; ++i)
        subject(), floor();
    double subjectSeconds = 0;
    double floorSeconds = 0;
    for (auto _ : state) {
        const double seconds = secondsOf(subject);
        state.SetIterationTime(seconds);
        subjectSeconds += seconds;
        floorSeconds += secondsOf(floor);
    }
    state.counters["times_floor"] = subjectSeconds / floorSeconds;
}

// --- A busy frame

constexpr int kTextures = 12;
constexpr int kSprites = 600;
constexpr int kLabels = 150;
constexpr int kFigures = 20;
constexpr int kBones = 12;
constexpr int kMoving = 100;

std::string figureFile()
{
    const std::string folder = std::filesystem::temp_directory_path() / "engine-bench/";
    std::filesystem::create_directories(folder);
    std::vector<std::uint8_t> pixels(32 * 32 * 4, 200);
    Image::fromPixels(32, 32, PixelFormat::RGBA8888, std::move(pixels))->savePng(folder + "bone.png");
    std::string bones;
    std::string tracks;
    for (int i = 0; i < kBones; ++i) {
        const std::string name = "b" + std::to_string(i);
        const std::string parent = i % 4 ? " parent=\"b" + std::to_string(i - 1) + "\"" : "";
        bones += "<bone name=\"" + name + "\"" + parent + " x=\"10\"><display name=\"p\" image=\"bone.png\"/></bone>";
        tracks += "<track bone=\"" + name + "\"><key frame=\"0\"/><key frame=\"60\" rotation=\"40\"/></track>";
    }
    files().write(folder + "bench.csb",
        "<armature name=\"bench\">" + bones + "<motion name=\"go\" frames=\"60\" loop=\"true\">" + tracks
            + "</motion></armature>");
    return folder + "bench.csb";
}

// Most of it stands still, as on a real screen, and needs no placing again; the floor places all of it in each frame. So
// the quotient tells how such a screen does, not what one moving sprite costs.
RefPtr<Scene> busyScene()
{
    auto scene = Scene::create();
    const auto place = [](int i) {
        return Point{static_cast<float>(40 + i * 37 % 1200), static_cast<float>(40 + i * 53 % 640)};
    };
    for (int i = 0; i < kSprites; ++i) {
        const std::string name = "bench" + std::to_string(i * kTextures / kSprites);
        Texture* texture = textures().find(name);
        if (!texture)
            texture = textures().put(
                name, Image::fromPixels(32, 32, PixelFormat::RGBA8888, std::vector<std::uint8_t>(32 * 32 * 4, 255)));
        auto sprite = Sprite::create(texture);
        sprite->setPosition(place(i));
        if (i % (kSprites / kMoving) == 0)
            sprite->run(forever(sequence({moveBy(1, {20, 0}), moveBy(1, {-20, 0})})));
        scene->add(sprite);
    }
    for (int i = 0; i < kLabels; ++i) {
        auto label = Label::create("Level " + std::to_string(i), {}, 20);
        label->setPosition(place(i));
        scene->add(label);
    }
    armatures().load(figureFile());
    for (int i = 0; i < kFigures; ++i) {
        auto figure = Armature::create("bench");
        figure->setPosition(place(i));
        figure->play("go");
        scene->add(figure);
    }
    return scene;
}

void busyFrame(benchmark::State& state)
{
    resetServices();
    Application app;
    director().replace(busyScene());
    app.frame(0);
    app.frame(kStep);
    const Renderer::Statistics drawn = renderer().statistics();

    struct Placed {
        Vertex bottomLeft, bottomRight, topLeft, topRight;
        Affine transform;
    };
    const Color4 white;
    std::vector<Placed> quads(drawn.quads,
        Placed{{{0, 0}, {0, 1}, white}, {{32, 0}, {1, 1}, white}, {{0, 32}, {0, 0}, white}, {{32, 32}, {1, 0}, white},
            {}});
    std::vector<Vertex> buffer(drawn.quads * 4);
    measureBeside(
        state, [&] { app.frame(kStep); },
        [&] {
            Vertex* out = buffer.data();
            for (const Placed& placed : quads) {
                for (const Vertex& corner : {placed.bottomLeft, placed.bottomRight, placed.topLeft, placed.topRight})
                    *out++ = {placed.transform.apply(corner.position), corner.texture, corner.color};
            }
            benchmark::DoNotOptimize(buffer.data());
            benchmark::ClobberMemory();
        });
    state.counters["draw_calls"] = static_cast<double>(drawn.drawCalls);
    state.counters["quads"] = static_cast<double>(drawn.quads);
}
BENCHMARK(busyFrame)->UseManualTime()->Unit(benchmark::kMicrosecond);

// --- Timers and actions

void timersAndActions(benchmark::State& state)
{
    constexpr int kTimers = 5000;
    constexpr int kActions = 2000;
    resetServices();
    std::vector<RefPtr<Node>> nodes;
    std::vector<std::function<void(float)>> functions;
    double sum = 0;
    const auto callback = [&sum](float dt) { sum += dt; };
    for (int i = 0; i < kTimers; ++i) {
        auto node = Node::create();
        node->entered();
        node->every("tick", 0, callback);
        functions.emplace_back(callback);
        nodes.push_back(node);
    }
    for (int i = 0; i < kActions; ++i) {
        Node* node = nodes[static_cast<std::size_t>(i)];
        node->run(moveTo(1e9f, {100, 100}));
        functions.emplace_back([node, progress = 0.f](float dt) mutable {
            progress += dt * 1e-9f;
            node->setPosition(Point{100 * progress, 100 * progress});
        });
    }
    measureBeside(
        state,
        [&] {
            actionRunner().update(kStep);
            scheduler().update(kStep);
        },
        [&] {
            for (const auto& function : functions)
                function(kStep);
        });
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(timersAndActions)->UseManualTime()->Unit(benchmark::kMicrosecond);

// --- Texts

void labelText(benchmark::State& state)
{
    resetServices();
    auto label = Label::create("99/100");
    label->setText("100/100");
    const std::size_t before = textures().created();
    bool odd = false;
    for (auto _ : state)
        label->setText((odd = !odd) ? "99/100" : "100/100");
    state.counters["textures_created"] = static_cast<double>(textures().created() - before);
}
BENCHMARK(labelText);

} // namespace
