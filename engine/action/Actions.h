// The kinds of actions, as functions: node->run(sequence({wait(1), fadeOut(0.3f), removeSelf()})).
#pragma once

#include "engine/action/Action.h"

#include <functional>
#include <vector>

namespace engine {

class Sprite;
class SpriteFrame;

using ActionList = std::vector<RefPtr<Action>>;

RefPtr<Action> moveTo(float seconds, Point position);
RefPtr<Action> moveBy(float seconds, Point delta);
RefPtr<Action> scaleTo(float seconds, float scale);
RefPtr<Action> scaleTo(float seconds, float x, float y);
RefPtr<Action> rotateTo(float seconds, float degrees); // numerically, not the short way
RefPtr<Action> rotateBy(float seconds, float degrees);
RefPtr<Action> skewTo(float seconds, float x, float y);
RefPtr<Action> fadeTo(float seconds, std::uint8_t opacity);
RefPtr<Action> fadeIn(float seconds);
RefPtr<Action> fadeOut(float seconds);
RefPtr<Action> tintTo(float seconds, Color3 color);
RefPtr<Action> blink(float seconds, unsigned times);
// Lasts secondsEach times the number of pictures, so 4 pictures at 0.1 take 0.4 seconds. An empty
// list gives a length of zero and changes no picture, and a target that isn't a Sprite is left
// alone.
RefPtr<Action> frames(std::vector<RefPtr<SpriteFrame>> pictures, float secondsEach);
// The starting percent is read from the bar when the action starts, not when it is made, so in a
// sequence it goes on from wherever the parts before it left the bar.
RefPtr<Action> progressTo(float seconds, float percent);
// A `from` of exactly -1 is taken as "the bar's current percent", the same mark progressTo()
// passes. Other values are used as given, without clamping here.
RefPtr<Action> progressFromTo(float seconds, float from, float to);
RefPtr<Action> wait(float seconds);

RefPtr<Action> show();
RefPtr<Action> hide();
RefPtr<Action> place(Point position);
RefPtr<Action> call(std::function<void()> function);
RefPtr<Action> callWithNode(std::function<void(Node*)> function);
RefPtr<Action> removeSelf(bool cleanup = true);

RefPtr<Action> sequence(const ActionList& parts); // nested in twos from the left; null when empty
RefPtr<Action> together(const ActionList& parts);
RefPtr<Action> repeat(RefPtr<Action> action, unsigned times);
RefPtr<Action> forever(RefPtr<Action> action);
RefPtr<Action> easeExpIn(RefPtr<Action> action);
RefPtr<Action> easeElasticOut(RefPtr<Action> action, float period = 0.3f);

} // namespace engine
