// Jointed figures that play named motions. The file format is described in armature/FORMAT.md.
#pragma once

#include "engine/render/Sprite.h"

#include <functional>
#include <memory>

namespace engine {

struct ArmatureData; // bones, motions and pictures; shared by the figures that use it

class ArmatureStore {
public:
    bool load(const std::string& file); // twice is harmless
    void loadAsync(const std::string& file, std::function<void(float progress)> done, Trackable* target = nullptr);
    bool has(const std::string& name) const;
    void release(const std::string& file);
    void clear(); // living figures go on playing
    std::shared_ptr<const ArmatureData> find(const std::string& name) const;
    std::vector<std::string> motions(const std::string& name) const;
    int frameCount(const std::string& name, const std::string& motion) const; // 60 a second
    void deliverLoaded();
    struct State;

private:
    friend ArmatureStore& armatures();
    ArmatureStore();
    State* state_;
};

ArmatureStore& armatures();

class Bone final : public Node {
public:
    enum class DisplayKind { None, Sprite, Armature, Other };
    Bone();
    const std::string& boneName() const { return name(); }
    const std::string& dataName() const { return dataName_; } // of the shown picture
    Node* display() const { return display_; }
    DisplayKind displayKind() const;
    void setDisplay(Node* node, std::string dataName = {});
    Blend blend() const { return blend_; }
    void setBlend(Blend blend) { blend_ = blend; }

private:
    friend class Armature;
    void place(const Affine& inFigure) { setToParent(inFigure); }
    std::string dataName_;
    RefPtr<Node> display_;
    Sprite* sprite_ = nullptr; // the display, when it is one
    Blend blend_;
};

class Armature : public Node {
public:
    using Event = std::function<void(Armature* sender, const std::string& bone, const std::string& event, int frame)>;
    using Ended = std::function<void(Armature* sender, const std::string& motion, bool looped)>;

    static RefPtr<Armature> create(const std::string& name); // null when unknown
    Armature();
    virtual bool init(const std::string& name);
    using Node::init;

    void play(const std::string& motion, int blendFrames = -1, int loop = -1); // -1: as in the data
    void stop();
    void pauseMotion();
    void resumeMotion();
    void setSpeed(float speed); // of the figures that it carries too
    float speed() const { return speed_; }
    const std::string& currentMotion() const { return motion_; } // empty once a single one has ended
    int frameCount(const std::string& motion) const;
    Bone* bone(const std::string& name) const;
    void setFrameEvent(Event event) { event_ = std::move(event); }
    void setMotionEnded(Ended ended) { ended_ = std::move(ended); }
    const std::string& dataName() const { return dataName_; }
    Rect figureBox() const; // around all shown pictures, in the parent's space

    void entered() override;
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

protected:
    ~Armature() override;
    // One bone's picture: a sprite takes the bone's blending. Open to figures with shaders, like draw().
    virtual void drawBone(Bone& bone, Renderer& renderer, const Affine& transform, std::uint32_t flags);
    void update(float dt);

private:
    void showPose();
    void showDisplay(std::size_t bone, int display);
    RefPtr<Node> makeDisplay(std::size_t bone, int display) const;
    bool tellEvents(float from, float to);
    std::vector<Armature*> carried() const;
    std::string dataName_;
    std::shared_ptr<const ArmatureData> data_;
    std::string motion_;
    float speed_ = 1;
    Event event_;
    Ended ended_;
    struct Playing;
    std::unique_ptr<Playing> playing_;
};

} // namespace engine
