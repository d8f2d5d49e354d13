/*
 * Makes nodes out of loaded motions and looks motions up. An effect is a container with one sprite
 * per picture, in the motion's order; the sprites run the keyframes while the container sees to
 * the delay and the end. Replaying relies on that order to match children with pictures again.
 * Files have to be loaded through LoadXML first, or the lookups give null and nothing starts.
 * Repeated effects live in a holder whose timer starts them anew.
 */
#include "manager/EffectManager.h"

#include "engine/action/Actions.h"
#include "engine/storage/Files.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr const char* kRepeatTimer = "EffectManager.repeat";

// An effect ends a moment after its pictures, so that rounding never cuts off their last keyframe.
constexpr float kSettling = 0.001f;

// Hides a whole container during the delay, for loops whose pictures are already running
// underneath.
RefPtr<Action> appearAfter(float delay)
{
    return sequence({hide(), wait(delay), show()});
}

RefPtr<Action> timed(RefPtr<Action> action, float delay, bool loop)
{
    // The delay is left out here, because a wait inside the repeated action would return in every
    // round; appearAfter covers it on the container.
    if (loop)
        return forever(action);
    return delay > 0 ? sequence({wait(delay), action}) : action;
}

} // namespace

EffectManager* EffectManager::getEffectManager()
{
    // Not being destroyed, the manager can be captured as a plain pointer by timers and callbacks.
    static auto* manager = new EffectManager; // for the whole run
    return manager;
}

bool EffectManager::init(
    const std::string& imagePath, const std::string& languageImagePath, const std::string& soundPath)
{
    imagePath_ = imagePath;
    languageImagePath_ = languageImagePath;
    soundPath_ = soundPath;
    return true;
}

std::string EffectManager::picturePath(const EffectAction& picture) const
{
    // The parts are joined without a separator, so the paths given to init must bring their own
    // slash at the end.
    return (picture.getLanguage() ? languageImagePath_ : imagePath_) + picture.getBitmapName();
}

// --- Starting

RefPtr<Node> EffectManager::startEffect(const std::string& file, const std::string& motionName, float& length,
    bool forceAdditive, bool useSpriteFrames, float delay, bool loop, bool stopAtEnd)
{
    // Set before the lookup, so that the caller reads 0 when there is no such motion.
    length = 0;
    delay = std::max(delay, 0.f);
    const Motion* motion = getAction(getMotion(file), motionName);
    if (!motion)
        return nullptr;
    auto container = Node::create();
    container->setName(motionName);
    for (const auto& part : *motion) {
        const std::string& name = part->getBitmapName();
        auto picture = FileEffectSprite::create(name, forceAdditive || part->getModulate());
        if (!name.starts_with(EffectAction::kNoPicture))
            picture->initWithFile(useSpriteFrames ? name : picturePath(*part));
        picture->setVisible(false); // until a keyframe shows it
        picture->setAnchor(part->getAnchorPoint());
        container->add(picture);
        if (part->getTag() != EffectAction::kNoTag)
            picture->setTag(part->getTag());
        // The template serves all effects of this motion, so the sprite needs an action of its
        // own.
        const auto action = part->getAction()->clone();
        length = std::max(length, action->duration());
        picture->run(timed(action, delay, loop));
    }
    // The longest picture decides: with pictures of 0.5 and 1.2 seconds and a delay of 0.3, the
    // container ends after 1.501 seconds. A loop gets no end, so whoever holds it has to remove
    // it.
    if (!loop)
        container->run(
            sequence({wait(delay + length + kSettling), stopAtEnd ? callWithNode(&StopAllAction) : removeSelf()}));
    else if (delay > 0)
        container->run(appearAfter(delay));
    return container;
}

RefPtr<Node> EffectManager::startEffectStop(const std::string& file, const std::string& motion, float& length,
    bool forceAdditive, bool useSpriteFrames, float delay)
{
    return startEffect(file, motion, length, forceAdditive, useSpriteFrames, delay, false, true);
}

RefPtr<Node> EffectManager::startLoop(const std::string& file, const std::string& motion, float delay)
{
    // May stay unset, as startEffect writes to it before reading it.
    float length;
    return startEffect(file, motion, length, false, false, delay, true);
}

void EffectManager::StopAllAction(Node* node)
{
    if (!node)
        return;
    // Pausing instead of stopping keeps the actions in place until playEffectNode stops them and
    // resumes the nodes. It reaches the container and its direct children, not what hangs below
    // those.
    node->pause();
    for (const auto& child : node->children())
        child->pause();
}

// --- Replaying

void EffectManager::playEffectNode(
    Node* node, const std::string& file, const std::string& motionName, float& length, float delay, bool loop)
{
    if (!node)
        return;
    // Also drops the removal or freeze still pending from the first start, which would otherwise
    // strike in the middle of the replay.
    node->stopAll();
    node->resume(); // it may have been frozen at its end
    const Motion* motion = getAction(getMotion(file), motionName);
    int index = 0;
    for (const auto& child : node->children()) {
        child->stopAll();
        child->resume();
        // The child's place selects the picture, so children must not be reordered or inserted
        // between. The first child without a picture ends the replay.
        const auto part = getAnimation(motion, index++);
        if (!part)
            return;
        // The caller must have set length to a value before, because it is compared and not reset.
        length = std::max(length, part->getAction()->duration());
        // getAnimation has already cloned the action, so it can run as it is.
        child->run(timed(part->getAction(), delay, loop));
    }
    if (delay > 0)
        node->run(appearAfter(delay));
}

void EffectManager::playEffectNodeStop(
    Node* node, const std::string& file, const std::string& motion, float& length, float delay)
{
    // Needs no freeze: a replay adds no removal, so the node stays after its last keyframe.
    playEffectNode(node, file, motion, length, delay, false);
}

// --- Repeating

RefPtr<Node> EffectManager::startEffectRepeatly(
    const std::string& file, const std::string& motion, float minGap, float maxGap)
{
    // Negative gaps become 0 and swapped ones are put in order: 5 and -1 give 0 and 5. The braces
    // matter, for minmax then returns values and not references to temporaries.
    const auto [shorter, longer] = std::minmax({std::max(minGap, 0.f), std::max(maxGap, 0.f)});
    const auto repeater = make<CEffRepeater>(file, motion, shorter, longer);
    auto holder = Node::create();
    holder->setUserObject(repeater);
    // The holder is captured as a plain pointer, since a counted one inside its own timer could
    // keep it alive for good.
    holder->once(kRepeatTimer, repeater->nextGap(), [this, node = holder.get()](float) { repeatEffect(node); });
    return holder;
}

void EffectManager::repeatEffect(Node* holder)
{
    const auto* repeater = dynamic_cast<CEffRepeater*>(holder->userObject());
    if (!repeater)
        return;
    // The gap runs from start to start, so a gap of 2 seconds cuts off a motion of 3. Whatever
    // else was added to the holder goes as well.
    holder->removeAll();
    float length;
    const auto effect = startEffect(repeater->getXmlName(), repeater->getMotionName(), length);
    // No new timer is set here, so the repetition ends once the motion is no longer loaded.
    if (!effect)
        return;
    holder->add(effect);
    holder->once(kRepeatTimer, repeater->nextGap(), [this, holder](float) { repeatEffect(holder); });
}

// --- Pictures in advance

int EffectManager::preloadEffect(
    const std::string& file, const std::string& motionName, TextureCache::Loaded loaded, Node* holder)
{
    const Motion* motion = getAction(getMotion(file), motionName);
    if (!motion)
        return 0;
    // Hidden sprites hold the textures. The reference to the holder is weak because it may be gone
    // before a background load ends; without a holder nothing is kept.
    const auto keep = [weak = WeakPtr<Node>(holder)](Texture* texture) {
        Node* node = weak.callable();
        if (!node || !texture)
            return;
        const auto sprite = Sprite::create(texture);
        sprite->setVisible(false);
        node->add(sprite);
    };
    int count = 0;
    for (const auto& part : *motion) {
        const std::string path = picturePath(*part);
        // Pictures already in memory are neither counted nor added to the holder, and names
        // without a file are passed over.
        if (textures().find(path) || !files().exists(path))
            continue;
        ++count;
        if (!loaded) {
            keep(textures().load(path));
            continue;
        }
        textures().loadAsync(path, [keep, loaded](const std::string& name, Texture* texture) {
            // Kept first, so that the holder has the texture by the time the callback runs.
            keep(texture);
            loaded(name, texture);
        });
    }
    return count;
}

// --- Looking up

const EffectManager::File* EffectManager::getMotion(const std::string& file) const
{
    // The pointer stays valid while other files are loaded, as map entries do not move, but not
    // beyond RemoveXML for this file.
    const auto found = files_.find(file);
    return found == files_.end() ? nullptr : &found->second;
}

const EffectManager::Motion* EffectManager::getAction(const File* file, const std::string& motion)
{
    if (!file)
        return nullptr;
    const auto found = file->find(motion);
    return found == file->end() ? nullptr : &found->second;
}

RefPtr<EffectAction> EffectManager::getAnimation(const Motion* motion, int index)
{
    if (!motion || index < 0 || index >= static_cast<int>(motion->size()))
        return nullptr;
    // The cast holds because EffectAction::clone makes an EffectAction. The clone has the default
    // look; tag, anchor and blending must be read from the template.
    return static_cast<EffectAction*>((*motion)[static_cast<std::size_t>(index)]->clone().get());
}

RefPtr<Action> EffectManager::getAnimation(const std::string& file, const std::string& motion, int index) const
{
    const auto part = getAnimation(getAction(getMotion(file), motion), index);
    return part ? part->getAction() : nullptr;
}

int EffectManager::getXMLTotalActionCount(const std::string& file) const
{
    const File* motions = getMotion(file);
    // A file with three motions gives 4, because of the "stringFile" entry; 0 means that it is not
    // loaded.
    return motions ? static_cast<int>(motions->size()) : 0;
}

std::vector<std::string> EffectManager::getXMLToAllKeys(const std::string& file) const
{
    std::vector<std::string> names;
    // The names come in the map's sorted order, not in that of the file, with "stringFile" among
    // them.
    if (const File* motions = getMotion(file))
        for (const auto& [name, motion] : *motions)
            names.push_back(name);
    return names;
}
