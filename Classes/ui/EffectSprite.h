// A sprite that draws with an effect, and with any number of further ones under and over itself.
#pragma once

#include "ui/Effect.h"

#include <vector>

class EffectSprite : public engine::Sprite {
public:
    static engine::RefPtr<EffectSprite> create(const std::string& file); // null: missing or broken
    static engine::RefPtr<EffectSprite> create(const std::string& file, engine::Rect rect);
    static engine::RefPtr<EffectSprite> createWithSpriteFrameName(const std::string& name);

    void setEffect(Effect* effect); // null: plain again
    void removeEffect() { setEffect(nullptr); }
    void addEffect(Effect* effect, int order); // negative ones lie under the sprite
    void draw(engine::Renderer& renderer, const engine::Affine& transform, std::uint32_t flags) override;

private:
    struct Pass {
        engine::RefPtr<Effect> effect;
        int order;
    };
    std::vector<Pass> passes_; // by order
    engine::RefPtr<Effect> effect_;
};
