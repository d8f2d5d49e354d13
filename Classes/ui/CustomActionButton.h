// The picture button of the layouts: normal, selected and disabled looks with captions, hits on visible pixels only,
// and a repeat while it is held. A click goes the way of every layout button, through LayoutManager::menuCallback.
#pragma once

#include "engine/event/Events.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"

#include <functional>

namespace pugi {
class xml_node;
}

// A picture in memory that answers where it is solid.
class CustomMutable : public engine::Image {
public:
    static engine::RefPtr<CustomMutable> create(const std::string& file); // null: missing or broken

    bool tapsOnNonTransparent(engine::Point point) const; // y goes up
    static bool isZeroPixel(const std::uint8_t* pixel);
    engine::Color4 pixelAt(engine::Point point) const; // y goes down; transparent outside
    void setPixelAt(engine::Point point, engine::Color4 color);

private:
    const std::uint8_t* bytesAt(int column, int row) const; // null outside
};

class CustomActionButton : public engine::Sprite {
public:
    enum HoldEvent { Pressed = 1, Repeated = 2, Released = 3, LongPress = 4, ReleasedAfterLongPress = 5 };
    using HoldCallback = std::function<void(int event, int value, CustomActionButton* sender)>;

    static engine::RefPtr<CustomActionButton> create(const pugi::xml_node& pictureElement); // null: no picture

    void setActionEvent(); // hears touches in scene order and lets them pass on
    void setActionNotiEvent(int priority); // the chat overlay's buttons: before the scenes, touches end here

    // The target's death ends the calls.
    void setActionData(int value, engine::Trackable* target, HoldCallback callback, bool longPressWanted = false);
    void setRepeatTimes(float firstDelay, float shortestInterval);

    void setEnable(bool enable); // grey when disabled, or its own disabled picture
    void setEnabled(bool enable); // tabs: the disabled one shows its selected picture
    void setEnableColor(bool enable); // the look alone
    bool isEnabled() const { return isEnabled_; }
    bool isPressed() const { return isPressed_; }
    void setColor(engine::Color3 color) override;
    void setSensitive(bool sensitive) { isSensitive_ = sensitive; }
    void setScaleAction(bool scales) { scales_ = scales; }
    bool getApplyClickAction() const { return showsPress_; }
    void setApplyClickAction(bool apply) { showsPress_ = apply; }
    void forceTouchEnded(); // ends a press without a click
    static bool checkAllNodeVisible(const engine::Node* node);

    bool onTouchBegan(const engine::Touch& touch);
    void onTouchMoved(const engine::Touch& touch);
    void onTouchEnded(const engine::Touch& touch);
    void schedule_onTouchBegan(float dt);
    void exited() override;

protected:
    ~CustomActionButton() override;

private:
    bool setButtonBGSprite(const pugi::xml_node& pictureElement);
    void setButtonSRCSprite(const pugi::xml_node& spriteElement);
    void addPictures(engine::Node* normal, engine::Node* selected, engine::Node* disabled);
    engine::TouchListener touchListener(bool swallow);
    bool isHit(const engine::Touch& touch) const;
    bool isSolidAt(const engine::Touch& touch);
    void showPressed();
    void showReleased();
    void tell(int event);
    void scheduleRepeat(float delay);

    engine::Node* normal() const { return childNamed("normalbtn"); }
    engine::Node* selected() const;

    bool isPressed_ = false;
    bool isHeld_ = false; // the callback knows of the press and not yet of its end
    bool longPressFired_ = false;
    bool isEnabled_ = true;
    bool longPressWanted_ = false;
    bool scales_ = true;
    bool isSensitive_ = false;
    bool separateSelected_ = false;
    bool ignoresPixels_ = false;
    bool showsPress_ = true;
    std::string hitFile_;
    engine::RefPtr<CustomMutable> hitPicture_; // read with the first press
    engine::Point touchStart_;
    engine::WeakPtr<engine::Trackable> holdTarget_;
    bool hasHoldTarget_ = false;
    HoldCallback holdCallback_;
    int holdValue_ = 0;
    float firstDelay_ = 1;
    float shortestInterval_ = 0.2f;
    float heldTime_ = 0;
    engine::TouchListenerRef listener_;
};
