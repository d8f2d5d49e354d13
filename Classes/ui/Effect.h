// What a sprite or a figure is drawn with instead of plainly: a fragment shader from "sh/" and its values. There are 29
// of them, listed in Effect.cpp; scripts make them by name.
#pragma once

#include "engine/render/Sprite.h"

#include <string>
#include <vector>

struct EffectKind;

class Effect : public engine::Object {
public:
    static engine::RefPtr<Effect> create(const std::string& name); // "EffectStone"; null: there is none
    static std::vector<std::string> names();
    explicit Effect(const EffectKind& kind);

    bool initGLProgramState(const std::string& shaderFile); // false: there is none, and it draws plainly
    engine::ProgramState* programState() const { return state_; }
    virtual void setTarget(const engine::Sprite* sprite); // gives the shader what it needs to know of the sprite

private:
    const EffectKind& kind_;
    engine::RefPtr<engine::ProgramState> state_;
};

struct EffectGreyScale {
    static engine::RefPtr<Effect> create() { return Effect::create("EffectGreyScale"); }
};

class EffectBlur : public Effect {
public:
    static engine::RefPtr<EffectBlur> create(float radius = 10, float samples = 5);
    EffectBlur(float radius, float samples);
    void setBlurRadius(float radius) { radius_ = radius; }
    void setBlurSampleNum(float samples) { samples_ = samples; }
    void setTarget(const engine::Sprite* sprite) override;

private:
    float radius_;
    float samples_;
};

class EffectMultiTexture : public Effect {
public:
    static engine::RefPtr<EffectMultiTexture> create(float interpolate = 0.5f);
    explicit EffectMultiTexture(float interpolate);
    void setTarget(const engine::Sprite* sprite) override;

private:
    float interpolate_;
};
