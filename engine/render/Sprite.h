// One picture, or part of one. A missing file gives an empty sprite, so that layouts can still hang children on it.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

class SpriteFrame : public Object {
public:
    static RefPtr<SpriteFrame> create(Texture* texture, Rect rect) // from the picture's top left
    {
        auto frame = make<SpriteFrame>();
        frame->texture = texture;
        frame->rect = rect;
        return frame;
    }
    RefPtr<Texture> texture;
    Rect rect;
};

// Named pictures of a sheet: an XML file of ours, <sheet image="a.png"><frame name="" x="" y="" w="" h=""/>.
class SpriteFrameCache {
public:
    bool load(const std::string& sheetFile);
    SpriteFrame* find(const std::string& name) const;
    void put(const std::string& name, SpriteFrame* frame);
    void removeUnused();
    struct State;

private:
    friend SpriteFrameCache& spriteFrames();
    friend void resetSpriteFrames();
    SpriteFrameCache();
    State* state_;
};

SpriteFrameCache& spriteFrames();

class Sprite : public Node {
public:
    static RefPtr<Sprite> create() { return make<Sprite>(); }
    static RefPtr<Sprite> create(const std::string& file); // never null
    static RefPtr<Sprite> create(const std::string& file, Rect rect);
    static RefPtr<Sprite> create(Texture* texture);
    static RefPtr<Sprite> createWithFrame(const std::string& frameName); // null when unknown
    Sprite();

    bool load(const std::string& file); // false: missing, the old picture stays
    void setTexture(Texture* texture); // keeps rectangle and blending
    void setFrame(SpriteFrame* frame);
    Texture* texture() const { return texture_; }
    void setRect(Rect rect); // may exceed the picture, which then tiles under repeat
    Rect rect() const { return rect_; }
    void setFlipX(bool flip);
    void setFlipY(bool flip);
    bool flipX() const { return flipX_; }
    bool flipY() const { return flipY_; }
    void setBlend(Blend blend) { blend_ = blend; }
    Blend blend() const { return blend_; }
    void setProgramState(ProgramState* state) { state_ = state; } // survives a change of picture; null: standard
    ProgramState* programState() const { return state_; }

    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

protected:
    void updateShownColor(std::uint8_t parentOpacity, Color3 parentColor) override;
    const Quad& quad(); // up to date corners, for who draws them again

private:
    RefPtr<Texture> texture_;
    RefPtr<ProgramState> state_;
    Blend blend_;
    bool onScreen_ = true; // as last drawn
    bool quadDirty_ = true;
    bool flipX_ = false;
    bool flipY_ = false;
    KeptPlace kept_;
    Quad quad_;
    Rect rect_;
};

} // namespace engine
