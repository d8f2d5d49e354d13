/*
 * Pairs fragment shaders with the values they need and hands both to sprites as a program state. A
 * table gives each effect name its shader file and, where needed, a function that reads values off
 * the sprite and one that sets fixed values. Effect::create looks the name up, the constructor
 * loads the program and makes the state, and setTarget fills in what depends on the sprite.
 * Programs are shared between effects, but each effect has its own state, so one used for several
 * sprites keeps the values of the last target.
 */
#include "ui/Effect.h"

#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"

#include <algorithm>
#include <map>

using namespace engine;

namespace {

Vec2 toVec2(Size size)
{
    return {size.width, size.height};
}

void setPicture(ProgramState& state, const Sprite& sprite)
{
    state.set("u_texture", RefPtr<Texture>(sprite.texture()));
}

void setSize(ProgramState& state, const Sprite& sprite)
{
    state.set("resolution", toVec2(sprite.texture()->size()));
}

void setSizeAndPictures(ProgramState& state, const Sprite& sprite)
{
    setSize(state, sprite);
    // Both inputs get the same picture, the sprite's own.
    state.set("tex0", RefPtr<Texture>(sprite.texture()));
    state.set("tex1", RefPtr<Texture>(sprite.texture()));
}

void setSizeAndPlace(ProgramState& state, const Sprite& sprite)
{
    setSize(state, sprite);
    // The position is copied, so a sprite that moves needs setTarget again.
    state.set("center", Vec2{sprite.x(), sprite.y()});
}

void setSizes(ProgramState& state, const Sprite& sprite)
{
    state.set("textureResolution", toVec2(sprite.texture()->size()));
    // Here "resolution" is the window's size, unlike in setSize, where it is the texture's.
    state.set("resolution", toVec2(director().windowSize()));
}

void setSecondPicture(ProgramState& state, const Sprite& sprite)
{
    state.set("u_texture1", RefPtr<Texture>(sprite.texture()));
}

void setOutline(ProgramState& state)
{
    state.set("u_outlineColor", Vec3{1.0f, 0.2f, 0.3f});
    state.set("u_radius", 0.01f);
    state.set("u_threshold", 1.75f);
}

// Shared by all effects of a kind, for as long as one of them lives.
RefPtr<Program> loadProgram(const std::string& file)
{
    // The map is never destroyed, so it can still be used while other statics go down at exit. Its
    // references are weak and keep no program alive.
    static auto& programs = *new std::map<std::string, WeakPtr<Program>>;
    const std::string path = files().fullPath(file);
    // An entry whose program has gone yields null and is loaded anew below.
    if (Program* program = programs[path].get())
        return program;
    const std::string text = files().readText(file);
    // An empty file counts as a missing one.
    if (text.empty()) {
        log(LogLevel::Error, "shader", "no file " + file);
        return nullptr;
    }
    auto program = Program::create(Program::standardVertex(), text);
    // Filed under the full path, so two spellings that lead to the same path share one program.
    programs[path] = program.get();
    return program;
}

} // namespace

// Stands outside the unnamed namespace because the header declares it. setTarget runs for each
// target with a texture, init once when the effect is made; either may be null.
struct EffectKind {
    const char* name;
    const char* shader;
    void (*setTarget)(ProgramState&, const Sprite&) = nullptr;
    void (*init)(ProgramState&) = nullptr;
};

namespace {

// Effects keep a reference to their row, so the table must live as long as the program. The search
// stops at the first match, so names must be unique.
constexpr EffectKind kKinds[] = {
    {"EffectBanish", "sh/sh_Banish.fsh", setPicture},
    {"EffectFrozen", "sh/sh_Frozen.fsh", setPicture},
    {"EffectIce", "sh/sh_Ice.fsh", setPicture},
    {"EffectInvisible", "sh/sh_Invisible.fsh", setPicture},
    {"EffectMirror", "sh/sh_Mirror.fsh", setPicture},
    {"EffectPosion", "sh/sh_Posion.fsh", setPicture},
    {"EffectStone", "sh/sh_Stone.fsh", setPicture},
    {"EffectBloom", "sh/sh_Bloom.fsh", setSize},
    {"EffectCelShading", "sh/sh_CelShading.fsh", setSize},
    {"EffectEdgeDetect", "sh/sh_EdgeDetection.fsh", setSize},
    {"EffectNoisy", "sh/sh_Noisy.fsh", setSize},
    {"EffectTwist", "sh/sh_Twist.fsh", setSizeAndPictures},
    {"EffectBlur", "sh/sh_Blur.fsh", setSize},
    {"EffectMultiTexture", "sh/sh_MultiTexture.fsh", setSecondPicture},
    {"EffectFireBall", "sh/sh_FireBall.fsh", setSizeAndPlace},
    {"EffectFlower", "sh/sh_Flower.fsh", setSizeAndPlace},
    {"EffectGlow", "sh/sh_Glow.fsh", setSizeAndPlace},
    {"EffectHeart", "sh/sh_Heart.fsh", setSizeAndPlace},
    {"EffectJulia", "sh/sh_Julia.fsh", setSizeAndPlace},
    {"EffectMandelbrot", "sh/sh_Mandelbrot.fsh", setSizeAndPlace},
    {"EffectMonjori", "sh/sh_Monjori.fsh", setSizeAndPlace},
    {"EffectPlasma", "sh/sh_Plasma.fsh", setSizeAndPlace},
    {"EffectLensFlare", "sh/sh_LensFlare.fsh", setSizes},
    {"EffectColorBars", "sh/sh_ColorBars.fsh"},
    {"EffectGreyScale", "sh/sh_GreyScale.fsh"},
    {"EffectHorizontalColor", "sh/sh_HorizontalColor.fsh"},
    {"EffectNormal", "sh/sh_Normal.fsh"},
    {"EffectSepia", "sh/sh_Sepia.fsh"},
    {"EffectOutline", "sh/sh_Outline.fsh", nullptr, setOutline},
};

const EffectKind* findKind(const std::string& name)
{
    const auto found = std::find_if(
        std::begin(kKinds), std::end(kKinds), [&name](const EffectKind& kind) { return name == kind.name; });
    return found == std::end(kKinds) ? nullptr : found;
}

} // namespace

RefPtr<Effect> Effect::create(const std::string& name)
{
    // These two have values of their own and must be made as their own classes; the plain Effect
    // would never set them.
    if (name == "EffectBlur")
        return EffectBlur::create();
    if (name == "EffectMultiTexture")
        return EffectMultiTexture::create();
    const EffectKind* kind = findKind(name);
    return kind ? make<Effect>(*kind) : nullptr;
}

std::vector<std::string> Effect::names()
{
    std::vector<std::string> names;
    for (const EffectKind& kind : kKinds)
        names.push_back(kind.name);
    return names;
}

Effect::Effect(const EffectKind& kind)
    : kind_(kind)
{
    // Makes state_, which init needs. It exists even if the shader file is missing, so the effect
    // is still made.
    initGLProgramState(kind.shader);
    if (kind.init)
        kind.init(*state_);
}

bool Effect::initGLProgramState(const std::string& shaderFile)
{
    const auto program = loadProgram(shaderFile);
    // Falls back to the standard program, so that state_ is never left null by a missing file.
    state_ = ProgramState::create(program ? program.get() : Program::standard());
    return bool(program);
}

void Effect::setTarget(const Sprite* sprite)
{
    // The functions in the table read the sprite's texture unchecked, so a sprite without one is
    // stopped here and the state keeps its earlier values.
    if (kind_.setTarget && sprite && sprite->texture())
        kind_.setTarget(*state_, *sprite);
}

RefPtr<EffectBlur> EffectBlur::create(float radius, float samples)
{
    return make<EffectBlur>(radius, samples);
}

// The lookup result is used unchecked, so this name must stay in kKinds.
EffectBlur::EffectBlur(float radius, float samples)
    : Effect(*findKind("EffectBlur"))
    , radius_(radius)
    , samples_(samples)
{
}

void EffectBlur::setTarget(const Sprite* sprite)
{
    // The shader gets radius and samples only here, so a value changed by a setter takes effect
    // with the next setTarget. Both are passed on even when the sprite is null.
    Effect::setTarget(sprite);
    programState()->set("blurRadius", radius_);
    programState()->set("sampleNum", samples_);
}

RefPtr<EffectMultiTexture> EffectMultiTexture::create(float interpolate)
{
    return make<EffectMultiTexture>(interpolate);
}

// As with the blur, the name must stay in the table.
EffectMultiTexture::EffectMultiTexture(float interpolate)
    : Effect(*findKind("EffectMultiTexture"))
    , interpolate_(interpolate)
{
}

void EffectMultiTexture::setTarget(const Sprite* sprite)
{
    // The base gives the shader the sprite's picture as "u_texture1"; the mixing value is set for
    // a null sprite too.
    Effect::setTarget(sprite);
    programState()->set("u_interpolate", interpolate_);
}
