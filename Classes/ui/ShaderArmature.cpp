#include "ui/ShaderArmature.h"

#include <utility>

using namespace engine;

namespace {

bool isPlaceholder(const Bone& bone)
{
    return bone.dataName() == "zeropoint";
}

} // namespace

RefPtr<ShaderArmature> ShaderArmature::create(const std::string& name)
{
    return makeInit<ShaderArmature>(name);
}

void ShaderArmature::setEffect(Effect* effect, bool sticky)
{
    if (effect == effect_.get())
        return;
    if (isSticky_ && !sticky)
        removeEffect(); // also from what the new one leaves alone
    effect_ = effect;
    isSticky_ |= sticky;
    updateEffect();
}

void ShaderArmature::removeEffect()
{
    if (std::exchange(effect_, nullptr))
        updateEffect();
}

void ShaderArmature::updateEffect()
{
    for (const auto& child : childList()) {
        const auto* bone = dynamic_cast<const Bone*>(child.get());
        if (!bone)
            continue;
        const bool isFigure = bone->boneName() == "body" || bone->boneName().starts_with("char");
        if (!effect_ || isFigure || !isPlaceholder(*bone))
            apply(dynamic_cast<Sprite*>(bone->display()));
    }
}

void ShaderArmature::apply(Sprite* picture) const
{
    if (!picture)
        return;
    if (effect_)
        effect_->setTarget(picture);
    picture->setProgramState(effect_ ? effect_->programState() : nullptr);
}

void ShaderArmature::drawBone(Bone& bone, Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    auto* picture = isSticky_ ? dynamic_cast<Sprite*>(bone.display()) : nullptr;
    ProgramState* wanted = effect_ ? effect_->programState() : nullptr;
    if (picture && picture->programState() != wanted && (!effect_ || !isPlaceholder(bone)))
        apply(picture);
    Armature::drawBone(bone, renderer, transform, flags);
}
