// The parts that effect animations are made of (see EffectManager), and three small helpers of the battle scripts:
// a shake, a repeater and a parallax node whose children can be pushed.
#pragma once

#include "engine/action/Action.h"
#include "engine/render/DrawingNodes.h"

#include <string>
#include <vector>

// One picture of a motion as a template: what it looks like and the keyframes that it runs. Running the template itself
// does nothing; effects run clones of its inner action.
class EffectAction : public engine::IntervalAction {
public:
    static constexpr int kNoTag = -100; // the picture keeps its own
    static constexpr const char* kNoPicture = "noname_"; // names what only holds a screen's own nodes

    static engine::RefPtr<EffectAction> create(engine::Action* action, const std::string& bitmapName, int tag = kNoTag,
        bool modulate = false, bool language = false, engine::Point anchor = {}, bool repeatForever = false);
    explicit EffectAction(engine::Action* action = nullptr, std::string bitmapName = {});
    bool initWithAction(engine::Action* action, const std::string& bitmapName); // false: no action

    engine::RefPtr<engine::Action> clone() const override; // the action and the name; the look is the template's
    engine::RefPtr<engine::Action> reversed() const override;
    void step(float) override { }

    engine::Action* getAction() const { return action_; }
    const std::string& getBitmapName() const { return bitmapName_; }
    bool getModulate() const { return modulate_; } // additive blending
    void setModulate(bool modulate) { modulate_ = modulate; }
    engine::Point getAnchorPoint() const { return anchor_; }
    void setAnchorPoint(engine::Point anchor) { anchor_ = anchor; }
    bool getLanguage() const { return language_; } // the picture differs by language
    void setLanguage(bool language) { language_ = language; }
    int getTag() const { return tag(); }
    bool getRepeatForever() const { return repeatForever_; }
    void setRepeatForever(bool repeat) { repeatForever_ = repeat; }

private:
    engine::RefPtr<engine::Action> action_;
    std::string bitmapName_;
    engine::Point anchor_{0.5f, 0.5f};
    bool modulate_ = false;
    bool language_ = false;
    bool repeatForever_ = false;
};

class EffectActionSequence : public engine::SequenceAction {
public:
    using SequenceAction::SequenceAction;
    static engine::RefPtr<engine::Action> create(const std::vector<engine::RefPtr<engine::Action>>& parts);
    static engine::RefPtr<EffectActionSequence> createWithTwoActions(engine::Action* first, engine::Action* second);
    engine::RefPtr<engine::Action> clone() const override;
};

class EffectActionRepeatForever : public engine::ForeverAction {
public:
    using ForeverAction::ForeverAction;
    static engine::RefPtr<EffectActionRepeatForever> create(engine::Action* action); // null: nothing to repeat
    engine::RefPtr<engine::Action> clone() const override;
};

// Keeps its blending whatever picture it shows.
class FileEffectSprite : public engine::Sprite {
public:
    static engine::RefPtr<FileEffectSprite> create(const std::string& name, bool modulate); // still without a picture
    bool initWithFile(const std::string& file); // true even when the file is missing: then it shows nothing
    bool initWithSpriteFrameName(const std::string& name) { return initWithFile(name); }
    const std::string& GetFileName() const { return fileName_; }
    void SetFileName(const std::string& name) { fileName_ = name; }

private:
    std::string fileName_;
    bool modulate_ = false;
};

// What a node of EffectManager::startEffectRepeatly repeats; gaps in seconds.
class CEffRepeater : public engine::Object {
public:
    CEffRepeater(std::string xmlName, std::string motionName, float minGap, float maxGap);
    const std::string& getXmlName() const { return xmlName_; }
    const std::string& getMotionName() const { return motionName_; }
    float nextGap() const; // anywhere between the two

private:
    std::string xmlName_;
    std::string motionName_;
    float minGap_;
    float maxGap_;
};

// Throws its node about, less and less, and puts it back at the end.
class ShakeAction : public engine::IntervalAction {
public:
    // The frequency is the number of moves in all; 0 moves with every frame.
    static engine::RefPtr<ShakeAction> create(float duration, float strength, bool horizontalOnly, int frequency = 0);
    static engine::RefPtr<ShakeAction> actionWithDuration(
        float duration, engine::Point strength, bool horizontalOnly, int frequency);
    ShakeAction(float duration, engine::Point strength, bool horizontalOnly, int frequency);
    bool initWithDuration(float duration, engine::Point strength, bool horizontalOnly, int frequency);

    engine::RefPtr<engine::Action> clone() const override;
    void start(engine::Node* target) override;
    void step(float progress) override;
    void stop() override;

private:
    engine::Point strength_;
    bool horizontalOnly_;
    int frequency_;
    float nextMove_ = 0; // progress
    engine::Point home_;
};

class ParallaxNode_Extras : public engine::ParallaxNode {
public:
    static engine::RefPtr<ParallaxNode_Extras> create() { return engine::make<ParallaxNode_Extras>(); }
    void incrementOffset(engine::Point offset, const engine::Node* child);
};
