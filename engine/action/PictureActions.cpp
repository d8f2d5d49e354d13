// Actions on sprites and progress bars.
#include "engine/action/Actions.h"
#include "engine/render/DrawingNodes.h"

#include <algorithm>

namespace engine {

namespace {

// Turns progress into a picture's index and touches the sprite when that index changes, so steps
// that fall within one picture cost nothing.
class Frames final : public IntervalAction {
public:
    Frames(std::vector<RefPtr<SpriteFrame>> pictures, float secondsEach)
        : IntervalAction(secondsEach * static_cast<float>(pictures.size()))
        , pictures_(std::move(pictures))
        , secondsEach_(secondsEach)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Frames>(pictures_, secondsEach_)); }
    RefPtr<Action> reversed() const override
    {
        return make<Frames>(std::vector<RefPtr<SpriteFrame>>(pictures_.rbegin(), pictures_.rend()), secondsEach_);
    }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        // One past the last index matches no picture, so the first step sets its picture even when
        // that is picture 0, and again when the action is run a second time.
        shown_ = pictures_.size();
    }
    void step(float progress) override
    {
        auto* sprite = dynamic_cast<Sprite*>(target_);
        if (!sprite || pictures_.empty())
            return;
        constexpr float kRounding = 1e-4f; // a sum of frame times may fall just short of a picture's start
        // With 4 pictures, progress 0.5 gives index 2. Progress 1 gives 4, which the next line
        // brings back to 3, the last picture.
        const auto index = static_cast<std::size_t>(progress * static_cast<float>(pictures_.size()) + kRounding);
        const std::size_t picture = std::min(index, pictures_.size() - 1);
        if (picture != std::exchange(shown_, picture))
            sprite->setFrame(pictures_[picture]);
    }

private:
    std::vector<RefPtr<SpriteFrame>> pictures_;
    float secondsEach_;
    std::size_t shown_ = 0;
};

// Lies outside the percents a bar shows, so it can mark "begin where the bar is". It is compared
// exactly and must stay a value that a float holds without rounding.
constexpr float kFromCurrent = -1;

class Progress final : public IntervalAction {
public:
    Progress(float seconds, float from, float to)
        : IntervalAction(seconds)
        , from_(from)
        , to_(to)
    {
    }
    RefPtr<Action> clone() const override { return tagged(make<Progress>(duration_, from_, to_)); }
    void start(Node* target) override
    {
        IntervalAction::start(target);
        bar_ = dynamic_cast<ProgressBar*>(target);
        // from_ itself stays untouched, so clones and later runs read the bar afresh.
        begin_ = from_ == kFromCurrent && bar_ ? bar_->percent() : from_;
    }
    void step(float progress) override
    {
        // From 20 to 80 at progress 0.25 gives 35. The end is set as to_ itself, so rounding can't
        // leave the bar just short of it.
        if (bar_)
            bar_->setPercent(progress == 1 ? to_ : begin_ + (to_ - begin_) * progress);
    }

private:
    float from_;
    float to_;
    float begin_ = 0;
    // Found once in start(); null when the target is no ProgressBar, and then the steps do
    // nothing.
    ProgressBar* bar_ = nullptr;
};

} // namespace

RefPtr<Action> frames(std::vector<RefPtr<SpriteFrame>> pictures, float secondsEach)
{
    return make<Frames>(std::move(pictures), secondsEach);
}

RefPtr<Action> progressTo(float seconds, float percent)
{
    return make<Progress>(seconds, kFromCurrent, percent);
}

RefPtr<Action> progressFromTo(float seconds, float from, float to)
{
    return make<Progress>(seconds, from, to);
}

} // namespace engine
