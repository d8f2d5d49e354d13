/*
 * Draws a sprite through a chain of effects. setEffect swaps the program state of the sprite's own
 * drawing, while addEffect adds further passes over the same quad, before or after it. Either call
 * hands the sprite's values to the effect at that moment; draw doesn't renew them.
 */
#include "ui/EffectSprite.h"

#include <algorithm>

using namespace engine;

RefPtr<EffectSprite> EffectSprite::create(const std::string& file)
{
    auto sprite = make<EffectSprite>();
    return sprite->load(file) ? sprite : nullptr;
}

RefPtr<EffectSprite> EffectSprite::create(const std::string& file, Rect rect)
{
    auto sprite = create(file);
    if (sprite)
        sprite->setRect(rect);
    return sprite;
}

RefPtr<EffectSprite> EffectSprite::createWithSpriteFrameName(const std::string& name)
{
    SpriteFrame* frame = spriteFrames().find(name);
    if (!frame)
        return nullptr;
    auto sprite = make<EffectSprite>();
    sprite->setFrame(frame);
    return sprite;
}

void EffectSprite::setEffect(Effect* effect)
{
    if (effect == effect_.get())
        return;
    effect_ = effect;
    if (effect)
        effect->setTarget(this);
    // The sprite's own drawing uses this state; null takes the effect off it.
    setProgramState(effect ? effect->programState() : nullptr);
}

void EffectSprite::addEffect(Effect* effect, int order)
{
    if (!effect)
        return;
    effect->setTarget(this);
    // The pass goes behind those of equal order, so equals are drawn as they were added.
    const auto next = std::upper_bound(
        passes_.begin(), passes_.end(), order, [](int wanted, const Pass& pass) { return wanted < pass.order; });
    passes_.insert(next, {effect, order});
}

void EffectSprite::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    if (!texture() || !renderer.isVisible(transform, contentSize()))
        return;
    // Each pass draws the sprite's quad, texture and blending again with its own state.
    const auto drawPass = [&](const Pass& pass) {
        renderer.add({globalZ(), texture(), pass.effect->programState(), blend(), &quad(), 1, transform});
    };
    // Passes of order -2, 0 and 3 put the first under the sprite and the other two over it.
    const auto above = std::find_if(passes_.begin(), passes_.end(), [](const Pass& pass) { return pass.order >= 0; });
    std::for_each(passes_.begin(), above, drawPass);
    Sprite::draw(renderer, transform, flags);
    std::for_each(above, passes_.end(), drawPass);
}
