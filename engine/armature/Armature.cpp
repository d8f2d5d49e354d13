/*
 * Shows figures built from bones and plays their motions. init() makes a Bone for each one in the
 * data; play() starts a timer whose update() moves the time on, has showPose() work out, blend and
 * place the bones, and then tells events and ends to the callbacks. A bone's display is a sprite
 * or another Armature, made when first shown and kept. Callbacks may start another motion or drop
 * the figure, so the code checks for both after calling one.
 */
#include "engine/armature/Armature.h"

#include "engine/armature/ArmatureData.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr const char* kTimer = "engine.motion";
// Motion times are counted in these frames: half a second at speed 1 is 30 of them, whatever the
// rate of drawing.
constexpr float kFramesPerSecond = 60;
constexpr int kDeepest = 8; // figures that carry figures; stops one that carries itself

float eased(Ease ease, float t)
{
    // Maps 0..1 to 0..1, except that Hold gives 0, which keeps a key's pose until the next key
    // takes over. InOut is slow at both ends: 0.25 gives about 0.16 and 0.5 gives 0.5.
    switch (ease) {
    case Ease::In:
        return t * t;
    case Ease::Out:
        return 1 - (1 - t) * (1 - t);
    case Ease::InOut:
        return t * t * (3 - 2 * t);
    case Ease::Hold:
        return 0;
    case Ease::Linear:
        break;
    }
    return t;
}

float between(float a, float b, float t)
{
    return a + (b - a) * t;
}
Point between(Point a, Point b, float t)
{
    return a + (b - a) * t;
}

Pose between(const Pose& a, const Pose& b, float t)
{
    return {between(a.position, b.position, t), between(a.scale, b.scale, t), between(a.skew, b.skew, t),
        between(a.rotation, b.rotation, t), between(a.opacity, b.opacity, t), between(a.red, b.red, t),
        between(a.green, b.green, t), between(a.blue, b.blue, t)};
}

std::vector<KeyData>::const_iterator keyAfter(const std::vector<KeyData>& track, float frame)
{
    // Finds the first key later than `frame`, so a key exactly on the frame has already begun.
    // With keys at 0, 10 and 20, frame 10 gives the key at 20. The track must be sorted by frame.
    return std::upper_bound(track.begin(), track.end(), frame,
        [](float time, const KeyData& key) { return time < static_cast<float>(key.frame); });
}

Pose poseAt(const std::vector<KeyData>& track, std::vector<KeyData>::const_iterator next, float frame)
{
    // The first key's pose also holds before its time and the last one's after it. An empty track
    // must not come here, as there would be no key to read.
    if (next == track.begin())
        return next->pose;
    const KeyData& last = *std::prev(next);
    if (next == track.end())
        return last.pose;
    // Can't be zero: the last key is at or before `frame` and the next one after it. The easing is
    // that of the key being left, so for linear keys at 10 and 20, frame 15 is halfway.
    const float length = static_cast<float>(next->frame - last.frame);
    return between(last.pose, next->pose, eased(last.ease, (frame - static_cast<float>(last.frame)) / length));
}

std::uint8_t toByte(float value)
{
    // Adding a half rounds to the nearest: 127.5 gives 128. The cap comes first, so 300 gives 255
    // and doesn't wrap round.
    return value > 0 ? static_cast<std::uint8_t>(std::min(value, 255.f) + 0.5f) : std::uint8_t{0}; // also "nan"
}

void applyShape(Node& node, const Pose& pose)
{
    node.setPosition(pose.position);
    node.setScale(pose.scale.x, pose.scale.y);
    node.setSkew(pose.skew.x, pose.skew.y);
    node.setRotation(pose.rotation);
}

void applyLook(Node& node, const Pose& pose)
{
    node.setOpacity(toByte(pose.opacity));
    node.setColor({toByte(pose.red), toByte(pose.green), toByte(pose.blue)});
}

} // namespace

Bone::Bone()
{
    setFollowsParent(true);
}

Bone::DisplayKind Bone::displayKind() const
{
    if (!display_)
        return DisplayKind::None;
    if (sprite_)
        return DisplayKind::Sprite;
    return dynamic_cast<Armature*>(display_.get()) ? DisplayKind::Armature : DisplayKind::Other;
}

void Bone::setDisplay(Node* node, std::string dataName)
{
    dataName_ = std::move(dataName);
    // The name was taken over already, because two uses of the same node may carry different
    // names.
    if (display_ == node)
        return;
    if (display_)
        remove(display_, false); // it may come back
    display_ = node;
    // Kept so that drawBone() needs no cast for each bone it draws. It is null for a carried
    // figure or no display.
    sprite_ = dynamic_cast<Sprite*>(node);
    if (node) {
        node->setFollowsParent(true);
        add(node);
    }
}

// The vectors run side by side: index i is the same bone in each of them and in data_->bones.
struct Armature::Playing {
    std::vector<RefPtr<Bone>> bones;
    std::vector<std::vector<RefPtr<Node>>> displays; // made when first shown
    std::vector<int> shown;
    std::vector<Pose> poses; // as shown now
    std::vector<Pose> before; // when the motion began
    std::vector<Affine> transforms; // in the figure's space
    const MotionData* motion = nullptr;
    unsigned run = 0; // counts what was played, so that a callback's new motion is noticed
    bool loop = false;
    bool paused = false;
    float time = 0; // frames
    float blend = 0;
    float blended = 0;
};

RefPtr<Armature> Armature::create(const std::string& name)
{
    return makeInit<Armature>(name);
}

Armature::Armature()
    : playing_(std::make_unique<Playing>())
{
}

Armature::~Armature() = default;

bool Armature::init(const std::string& name)
{
    const auto data = armatures().find(name);
    // An unknown name is refused before anything is changed, so a figure that already had bones
    // keeps them.
    if (!data) {
        log(LogLevel::Warning, "armature", "unknown figure \"" + name + "\"");
        return false;
    }
    for (const auto& bone : playing_->bones)
        remove(bone);
    data_ = data;
    dataName_ = name;
    motion_.clear();
    playing_ = std::make_unique<Playing>();
    for (const BoneData& from : data->bones) {
        auto bone = make<Bone>();
        bone->setBlend(from.blend);
        // Applied by hand because showPose() sets the look just when it differs from the pose
        // noted in `poses`, which begins as this same one.
        applyLook(*bone, from.pose);
        add(bone, from.z, from.name);
        playing_->bones.push_back(bone);
        // As many empty places as the bone has displays; showDisplay() fills them.
        playing_->displays.emplace_back(from.displays.size());
        playing_->poses.push_back(from.pose);
    }
    // Nothing counts as shown yet, so the showPose() below brings up the first display of each
    // bone that has one.
    playing_->shown.resize(data->bones.size(), kNoDisplay);
    playing_->before = playing_->poses;
    showPose();
    return true;
}

void Armature::play(const std::string& name, int blendFrames, int loop)
{
    const MotionData* motion = data_ ? data_->motion(name) : nullptr;
    if (!motion) {
        log(LogLevel::Warning, "armature", dataName_ + ": no motion \"" + name + "\"");
        return;
    }
    Playing& p = *playing_;
    motion_ = name;
    p.motion = motion;
    ++p.run;
    // A negative `loop` or `blendFrames` takes the motion's own setting. For `loop`, 0 plays once
    // and more than 0 plays round and round, not a number of times.
    p.loop = loop < 0 ? motion->loop : loop > 0;
    p.paused = false;
    p.time = 0;
    // Blending starts from what is on screen, even in the middle of another motion or blend, so
    // the change doesn't jump.
    p.before = p.poses;
    p.blend = static_cast<float>(blendFrames < 0 ? motion->blend : blendFrames);
    p.blended = 0;
    // Shows the start at once, without waiting for the timer.
    showPose();
    cancel(kTimer);
    every(kTimer, 0, [this](float dt) { update(dt); });
}

void Armature::stop()
{
    // Counted here too, so that a stop() made in a callback ends the update() that called it. The
    // bones stay as they were last shown.
    ++playing_->run;
    playing_->motion = nullptr;
    motion_.clear();
    cancel(kTimer);
}

void Armature::pauseMotion()
{
    playing_->paused = true;
    for (Armature* figure : carried())
        figure->pauseMotion();
}

void Armature::resumeMotion()
{
    playing_->paused = false;
    for (Armature* figure : carried())
        figure->resumeMotion();
}

void Armature::setSpeed(float speed)
{
    // Time can't run backwards; 0 holds the motion still while its timer goes on. Carried figures
    // made later get the speed in showDisplay().
    speed_ = std::max(speed, 0.f);
    for (Armature* figure : carried())
        figure->setSpeed(speed_);
}

// Covers carried figures that aren't shown at the moment, as long as they were made. Empty places
// are passed over because the cast of null is null.
std::vector<Armature*> Armature::carried() const
{
    std::vector<Armature*> figures;
    for (const auto& displays : playing_->displays)
        for (const auto& display : displays)
            if (auto* figure = dynamic_cast<Armature*>(display.get()))
                figures.push_back(figure);
    return figures;
}

int Armature::frameCount(const std::string& name) const
{
    const MotionData* motion = data_ ? data_->motion(name) : nullptr;
    return motion ? motion->frames : 0;
}

Bone* Armature::bone(const std::string& name) const
{
    return dynamic_cast<Bone*>(childNamed(name));
}

void Armature::entered()
{
    Node::entered();
    if (playing_->motion && !isScheduled(kTimer)) // a clean-up took the timer
        every(kTimer, 0, [this](float dt) { update(dt); });
}

void Armature::update(float dt)
{
    Playing& p = *playing_;
    if (!p.motion || p.paused)
        return;
    const float frames = static_cast<float>(p.motion->frames);
    const float step = dt * kFramesPerSecond * speed_;
    float from = p.time;
    float to = from + step;
    const bool ends = !p.loop && to >= frames;
    // Round and round, 58 plus 5 in a motion of 60 gives 3; played once, it stays at 60.
    p.time = p.loop ? std::fmod(to, frames) : std::min(to, frames);
    p.blended += step;
    // Comes before the callbacks, so they find the figure where the new time puts it.
    showPose();

    // Copied because a callback or stop() may change motion_ before the name is told.
    const std::string name = motion_;
    // One pass for each end crossed in this step, so a slow frame skips no events. From 58 to 63
    // in 60 frames, the events from 58 to the end are told, then the end, and the tail is left as
    // 0 to 3.
    for (; p.loop && to >= frames; to -= frames, from = 0) {
        const unsigned run = p.run;
        // One more than the length, so that an event on the last frame itself is told.
        if (!tellEvents(from, frames + 1))
            return;
        // Called through a copy, since the callback may set another one while it runs.
        if (const Ended ended = ended_)
            ended(this, name, true);
        if (link()->dropped || run != playing_->run)
            return;
    }
    if (!tellEvents(from, ends ? frames + 1 : to) || !ends)
        return;
    // Before the callback, so that a motion it starts isn't stopped again here.
    stop();
    if (const Ended ended = ended_)
        ended(this, name, false);
}

// Those from `from` on and before `to`; false when one of them changed what is played or dropped the figure.
bool Armature::tellEvents(float from, float to)
{
    const auto data = data_;
    const unsigned run = playing_->run;
    for (const EventData& event : playing_->motion->events) {
        const auto frame = static_cast<float>(event.frame);
        // An event exactly at `to` waits for the next step, which begins there, so it is told
        // once: event 10 is left out of 8 to 10 and told in 10 to 12.
        if (frame < from || frame >= to || !event_)
            continue;
        const Event callback = event_;
        callback(this, event.bone, event.name, event.frame);
        // The data is compared as well because init() starts a new count, which could happen to
        // match.
        if (link()->dropped || data != data_ || run != playing_->run)
            return false;
    }
    return true;
}

void Armature::showPose()
{
    Playing& p = *playing_;
    // Halfway through a blend of 10 frames this is 0.5. Without a blend the test fails and gives
    // 1, which also avoids dividing by zero.
    const float share = p.blended < p.blend ? p.blended / p.blend : 1;
    std::vector<Affine>& transforms = p.transforms;
    transforms.resize(p.bones.size());
    for (std::size_t i = 0; i < p.bones.size(); ++i) {
        const BoneData& bone = data_->bones[i];
        // Null when nothing plays or the motion has no keys for this bone; it then takes its
        // resting pose and first display.
        const auto* track = p.motion && !p.motion->tracks[i].empty() ? &p.motion->tracks[i] : nullptr;
        const auto next = track ? keyAfter(*track, p.time) : std::vector<KeyData>::const_iterator();
        Pose pose = track ? poseAt(*track, next, p.time) : bone.pose;
        int display = bone.displays.empty() ? kNoDisplay : 0;
        // Displays aren't blended: the last key reached decides, or the first key before its time.
        if (track)
            display = next == track->begin() ? next->display : std::prev(next)->display;
        if (share < 1) {
            Pose old = p.before[i];
            // From 350 to 10 the old angle becomes -10, so the bone turns 20 degrees through zero
            // and not 340 back.
            old.rotation = pose.rotation + std::remainder(old.rotation - pose.rotation, 360.f); // the short way
            pose = between(old, pose, share);
        }
        Bone& node = *p.bones[i];
        if (!pose.looksLike(p.poses[i]))
            applyLook(node, pose);
        p.poses[i] = pose;
        // All bones are children of the figure, so that any may be drawn first.
        const Affine own = placed(pose.position, pose.scale, pose.rotation, pose.skew);
        // Reads a transform worked out earlier in this loop, so in the data a parent must stand
        // before its bones.
        const Affine inFigure = bone.parent < 0 ? own : transforms[static_cast<std::size_t>(bone.parent)] * own;
        transforms[i] = inFigure;
        node.place(inFigure);
        showDisplay(i, display);
    }
}

void Armature::showDisplay(std::size_t bone, int display)
{
    Playing& p = *playing_;
    // Most frames end here. It also keeps a carried figure's motion from starting afresh on each
    // of them.
    if (std::exchange(p.shown[bone], display) == display)
        return;
    if (display == kNoDisplay)
        return p.bones[bone]->setDisplay(nullptr);
    const DisplayData& data = data_->bones[bone].displays[static_cast<std::size_t>(display)];
    RefPtr<Node>& node = p.displays[bone][static_cast<std::size_t>(display)];
    if (!node)
        node = makeDisplay(bone, display);
    p.bones[bone]->setDisplay(node, data.name);
    if (auto* figure = dynamic_cast<Armature*>(node.get())) {
        figure->setSpeed(speed_);
        const auto& motions = figure->data_->motions;
        // A carried figure starts anew whenever it comes into view, with the motion named for the
        // display or else its first. With neither, it rests.
        if (!data.motion.empty() || !motions.empty())
            figure->play(data.motion.empty() ? motions.front().name : data.motion);
    }
}

RefPtr<Node> Armature::makeDisplay(std::size_t bone, int display) const
{
    // Counts figures being made inside one another, as create() leads through init() and
    // showPose() back here. With the limit at 8, seven levels of carried figures are made and the
    // next is left out, so its bone shows nothing.
    static int depth = 0;
    const DisplayData& data = data_->bones[bone].displays[static_cast<std::size_t>(display)];
    RefPtr<Node> node;
    if (!data.armature.empty()) {
        ++depth;
        if (depth < kDeepest)
            node = Armature::create(data.armature);
        --depth;
        if (!node)
            return nullptr;
    } else {
        const auto sprite = data.texture ? Sprite::create(data.texture) : Sprite::create();
        // An empty rect means none was given, and the sprite keeps its own.
        if (data.rect != Rect{})
            sprite->setRect(data.rect);
        sprite->setAnchor(data.anchor);
        node = sprite;
    }
    applyShape(*node, data.pose);
    applyLook(*node, data.pose);
    return node;
}

Rect Armature::figureBox() const
{
    Rect box;
    bool first = true;
    for (const auto& bone : playing_->bones) {
        const Node* display = bone->display();
        if (!display || !display->visible() || !bone->visible())
            continue;
        const auto* figure = dynamic_cast<const Armature*>(display);
        // Both kinds of box are in the bone's space, so the same transform takes them on to the
        // space of the figure's parent.
        const Rect inBone = figure ? figure->figureBox() : display->boundingBox();
        if (inBone.size() == Size{})
            continue;
        const Rect r = (toParent() * bone->toParent()).apply(inBone);
        // The first box is taken alone; joined with the empty starting box, it would be stretched
        // to reach the origin. With nothing to show, the result stays empty.
        const Rect old = std::exchange(first, false) ? r : box;
        box.x = std::min(old.x, r.x);
        box.y = std::min(old.y, r.y);
        box.width = std::max(old.right(), r.right()) - box.x;
        box.height = std::max(old.top(), r.top()) - box.y;
    }
    return box;
}

void Armature::drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags)
{
    // The flag goes down on each draw, so children don't rely on transforms from the frame before.
    if (visible())
        draw(renderer, parentTransform * toParent(), flags | TransformChanged);
}

void Armature::draw(Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    sortChildren();
    for (const auto& child : childList()) {
        Node& node = *child;
        // An exact match, so a class derived from Bone takes the other way and its sprite isn't
        // given the bone's blend.
        if (typeid(node) == typeid(Bone)) // cheaper than a cast, and there are many
            drawBone(static_cast<Bone&>(node), renderer, transform, flags);
        else
            node.drawTree(renderer, transform, flags);
    }
}

void Armature::drawBone(Bone& bone, Renderer& renderer, const Affine& transform, std::uint32_t flags)
{
    if (bone.sprite_)
        bone.sprite_->setBlend(bone.blend());
    bone.drawTree(renderer, transform, flags);
}

} // namespace engine
