// Nodes that draw in their own way: clipping, polygons, nine-slice, parallax, progress, offscreen pictures.
#pragma once

#include "engine/render/Sprite.h"

#include <vector>

namespace engine {

// Shows its children only where the stencil is drawn. The stencil stands at the node's bottom-left corner.
class ClippingNode : public Node {
public:
    static RefPtr<ClippingNode> create(Node* stencil = nullptr);
    void setStencil(Node* stencil);
    Node* stencil() const { return stencil_; }
    void setInverted(bool inverted) { inverted_ = inverted; }
    bool isInverted() const { return inverted_; }
    void setAlphaThreshold(float threshold) { threshold_ = threshold; } // 0..1
    float alphaThreshold() const { return threshold_; }
    void entered() override;
    void exited() override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

private:
    RefPtr<Node> stencil_;
    bool inverted_ = false;
    float threshold_ = 1;
};

class DrawNode : public Node {
public:
    static RefPtr<DrawNode> create() { return make<DrawNode>(); }
    void addPolygon(const std::vector<Point>& corners, Color4 color); // convex
    void addRect(const Rect& rect, Color4 color);
    void clear();
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

private:
    std::vector<Vertex> triangles_;
};

// Corners keep their size, the rest stretches.
class NineSlice : public Node {
public:
    static RefPtr<NineSlice> create(const std::string& file, Rect insets = {}); // from the top left; default thirds
    static RefPtr<NineSlice> create(Texture* texture, Rect rect, Rect insets = {});
    NineSlice();
    bool load(const std::string& file, Rect insets = {});
    Texture* texture() const { return texture_; }
    Size pictureSize() const { return rect_.size(); }
    Rect insets() const { return insets_; }
    void setContentSize(Size size) override;
    void setProgramState(ProgramState* state) { state_ = state; }
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

protected:
    void updateShownColor(std::uint8_t parentOpacity, Color3 parentColor) override;

private:
    void setPicture(Texture* texture, Rect rect, Rect insets);
    void buildQuads();
    RefPtr<Texture> texture_;
    RefPtr<ProgramState> state_;
    Rect rect_;
    Rect insets_;
    std::vector<Quad> quads_;
    bool dirty_ = true;
};

// Children move by a share of the node's own movement.
class ParallaxNode : public Node {
public:
    struct Entry {
        Point ratio;
        Point offset;
        RefPtr<Node> child;
    };
    static RefPtr<ParallaxNode> create() { return make<ParallaxNode>(); }
    using Node::add;
    void add(Node* child, int z, Point ratio, Point offset);
    std::vector<Entry>& entries() { return entries_; }
    void removeAll(bool cleanup = true) override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

protected:
    std::vector<Entry> entries_;
};

// A picture that shows from the left as far as its percentage.
class ProgressBar : public Node {
public:
    static RefPtr<ProgressBar> create(const std::string& file);
    static RefPtr<ProgressBar> create(Sprite* picture);
    ProgressBar();
    void setPercent(float percent);
    float percent() const { return percent_; }
    Sprite* picture() const { return picture_; }
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

private:
    RefPtr<Sprite> picture_;
    float percent_ = 0;
};

// Draws node trees into a texture.
class RenderTarget : public Object {
public:
    static RefPtr<RenderTarget> create(Size size); // works without a context, then stays empty
    void begin();
    void draw(Node* node);
    void end();
    Texture* texture() const { return texture_; } // rows upside down
    RefPtr<Texture> copyTexture() const;          // upright, outlives the target
    RefPtr<Image> readImage() const;

protected:
    ~RenderTarget() override;

private:
    friend RefPtr<RenderTarget> make<RenderTarget>();
    RenderTarget();
    void makeFramebuffer();
    void releaseFramebuffer();
    RefPtr<Texture> texture_;
    Size size_;
    unsigned framebuffer_ = 0;
    unsigned depthStencil_ = 0;
    unsigned context_ = 0;
    struct Saved;
    std::unique_ptr<Saved> saved_; // what the frame had collected before `begin`
};

} // namespace engine
