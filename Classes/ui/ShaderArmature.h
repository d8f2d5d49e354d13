// A figure whose pictures are drawn with an effect.
#pragma once

#include "engine/armature/Armature.h"
#include "ui/Effect.h"

class ShaderArmature : public engine::Armature {
public:
    static engine::RefPtr<ShaderArmature> create(const std::string& name); // null: no such figure is loaded

    // Sticky: pictures that a motion brings in later take it too. Once sticky, a figure stays so.
    void setEffect(Effect* effect, bool sticky);
    void removeEffect();
    void updateEffect(); // on all pictures shown now

protected:
    void drawBone(
        engine::Bone& bone, engine::Renderer& renderer, const engine::Affine& transform, std::uint32_t flags) override;

private:
    void apply(engine::Sprite* picture) const;
    bool isSticky_ = false;
    engine::RefPtr<Effect> effect_;
};
