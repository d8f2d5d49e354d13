/*
 * Runs what has been queued for a picture of an effect, and keeps the data of the last
 * notification. AddActionParam queues parameters by picture id; CallBackTrigger takes the oldest
 * one off the queue and acts on its kind, which may start a nested effect and then its follow-up.
 * Numbers and sound paths don't travel with the post: tellNumbers and PlaySound first fill the
 * shared noti fields, then post a name, and the getters read those fields. Each such notification
 * overwrites the one before.
 */
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Files.h"
#include "manager/ColonText.h"
#include "manager/EffectManager.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kNestedZ = 10000;

struct NotificationKind {
    const char* name;
    // Has to agree with what is sent: the HP row says 3 because followNested sends three numbers.
    int valueCount;
    int valueType;
};

// By EffectManager::ENOTI_TYPE.
constexpr NotificationKind kNotifications[] = {
    {EffectManager::NC_PLAY_SOUND_EFF, 1, 2},
    {EffectManager::NC_CHANGE_HP, 3, 1},
    {EffectManager::NC_CHANGE_COUNT, 1, 0},
    {EffectManager::NC_CHANGE_STATE, 1, 0},
};

// A type outside the table, negative ones included, gives a count of 0 and a value type of -1
// instead of a read past the array.
NotificationKind notification(int type)
{
    const bool isKnown = type >= 0 && type < static_cast<int>(std::size(kNotifications));
    return isKnown ? kNotifications[type] : NotificationKind{"", 0, -1};
}

// Points into the map of param, so the result is valid only as long as that object lives; null
// means that the key is missing.
const std::string* property(const _ST_CALLBACK_PARAM& param, E_ACTION_PARAM_PROPERTY key)
{
    const auto found = param.properties.find(key);
    return found == param.properties.end() ? nullptr : &found->second;
}

// Stops at the first character that is no digit: "12.7" gives 12, and text without a number gives
// 0.
int toInt(const std::string& text)
{
    return static_cast<int>(std::strtol(text.c_str(), nullptr, 10));
}

// Without a position the node stays where it is.
void placeAt(Node* node, const std::string* position)
{
    if (position)
        node->setPosition(static_cast<float>(toInt(getStringByIndex(*position, 0))),
            static_cast<float>(toInt(getStringByIndex(*position, 1))));
}

// Null for a missing parent or tag, and also when the child with that tag is no Sprite, so callers
// need just one test.
Sprite* childWithTag(const Node* parent, const std::string* tag)
{
    return parent && tag ? dynamic_cast<Sprite*>(parent->childByTag(toInt(*tag))) : nullptr;
}

void swapPicture(Sprite* sprite, const std::string* file)
{
    if (!sprite || !file)
        return;
    // Carried over the load, so that the new picture is drawn with the old blending whatever load
    // sets.
    const Blend blend = sprite->blend();
    sprite->load(*file);
    sprite->setBlend(blend);
}

void addPicture(Node* parent, const std::string& file, const std::string* position)
{
    const auto sprite = Sprite::create(file);
    parent->add(sprite);
    placeAt(sprite, position);
}

} // namespace

// --- What triggers do

void EffectManager::AddActionParam(const _ST_CALLBACK_PARAM& param, std::uint32_t pictureId)
{
    params_[pictureId].push_back(param);
}

// Reads the oldest entry without removing it. front() is allowed because RemoveActionParam never
// leaves an empty queue behind.
_ST_CALLBACK_PARAM EffectManager::GetActionParam(std::uint32_t pictureId) const
{
    const auto found = params_.find(pictureId);
    return found == params_.end() ? _ST_CALLBACK_PARAM{} : found->second.front();
}

void EffectManager::RemoveActionParam(std::uint32_t pictureId)
{
    const auto found = params_.find(pictureId);
    if (found == params_.end())
        return;
    found->second.pop_front();
    if (found->second.empty())
        params_.erase(found);
}

void EffectManager::CallBackTrigger(Node* picture)
{
    // A copy, not a reference: RemoveActionParam destroys the queued entry, while file and the
    // other property pointers are used after that.
    const _ST_CALLBACK_PARAM param = GetActionParam(picture->id());
    if (param.kind == _ST_CALLBACK_PARAM::None)
        return;
    RemoveActionParam(picture->id()); // used up, whatever comes of it
    // Holds the picture until the end of the call, even if an action or a listener takes it out of
    // the scene.
    const RefPtr<Node> keep(picture);
    Node* parent = param.parent.callable() ? param.parent.callable() : picture;
    const std::string* file = property(param, PICTURE_FILE);
    switch (param.kind) {
    case _ST_CALLBACK_PARAM::NestedEffect:
        return startNested(picture, param);
    case _ST_CALLBACK_PARAM::TellState:
        // STATE_CONFIRMED only has to be present; its value isn't read.
        if (property(param, STATE) && property(param, STATE_CONFIRMED))
            tellNumbers(NOTI_STATE, {toInt(*property(param, STATE))});
        return;
    case _ST_CALLBACK_PARAM::SwapPicture:
        // The sprite to change is looked up beside the picture, not below it, and param.parent
        // plays no part here.
        if (Sprite* sibling = childWithTag(picture->parent(), property(param, CHILD_TAG)); sibling && file) {
            swapPicture(sibling, file);
            placeAt(sibling, property(param, PICTURE_POSITION));
        }
        return;
    case _ST_CALLBACK_PARAM::AddPicture:
        if (file)
            addPicture(parent, *file, property(param, PICTURE_POSITION));
        return;
    case _ST_CALLBACK_PARAM::TellCustom:
        notifications().post(NC_CUSTOM, picture);
        return;
    }
}

void EffectManager::startNested(Node* picture, const _ST_CALLBACK_PARAM& param)
{
    const std::string* name = property(param, NESTED_EFFECT);
    if (!name)
        return;
    // startEffect wants it as an argument; nothing here reads it.
    float length;
    const auto effect = startEffect(getStringByIndex(*name, 0), getStringByIndex(*name, 1), length);
    if (!effect)
        return;
    Node* parent = param.parent.callable();
    (parent ? parent : picture)->add(effect, kNestedZ);
    placeAt(effect, property(param, EFFECT_POSITION));
    followNested(effect, param);
}

void EffectManager::followNested(Node* effect, const _ST_CALLBACK_PARAM& param)
{
    // The numbers 0 to 3 are what FOLLOW_UP holds as text, so the order is part of the data
    // format.
    enum { SwapChild, AddDownloaded, TellCount, TellHp };
    const std::string* followUp = property(param, FOLLOW_UP);
    if (!followUp)
        return;
    Sprite* child = childWithTag(effect, property(param, CHILD_TAG));
    const std::string* file = property(param, PICTURE_FILE);
    switch (toInt(*followUp)) {
    case SwapChild:
        return swapPicture(child, file);
    case AddDownloaded:
        if (child && file)
            addPicture(child, files().writableFolder() + *file, property(param, PICTURE_POSITION));
        return;
    case TellCount:
        if (const std::string* count = property(param, COUNT))
            tellNumbers(NOTI_COUNT, {toInt(*count)});
        return;
    case TellHp:
        if (const std::string* text = property(param, HP_NUMBERS)) {
            // An entry that the text doesn't fill stays -1 and goes out as -1000.
            float hp[] = {-1, -1, -1};
            getStringByFloatArray(*text, hp);
            std::vector<int> thousandths;
            // Listeners get whole numbers, so 12.5 is sent as 12500. The limit keeps the product
            // within an int: 3000000 is cut to 2000000 and sent as 2000000000.
            for (const float value : hp)
                thousandths.push_back(static_cast<int>(std::clamp(value, -2e6f, 2e6f) * 1000));
            tellNumbers(NOTI_HP, std::move(thousandths));
        }
        return;
    }
}

// --- The last notification

void EffectManager::PlaySound(const std::string& name)
{
    _resetNotiSystem(NOTI_SOUND);
    notiStrings_.push_back(soundPath_ + name + ".mp3");
    notifications().post(NC_PLAY_SOUND_EFF);
}

void EffectManager::tellNumbers(ENOTI_TYPE type, std::vector<int> numbers)
{
    // The reset has to come first, since it clears the numbers, and the post last, so that
    // listeners find the new ones.
    _resetNotiSystem(type);
    notiNumbers_ = std::move(numbers);
    notifications().post(getNotiKey(type));
}

void EffectManager::_resetNotiSystem(int type)
{
    notiType_ = type;
    notiNumbers_.clear();
    notiStrings_.clear();
}

int EffectManager::getNotiValueCount(int type)
{
    return notification(type).valueCount;
}

int EffectManager::getNotiValueType(int type)
{
    return notification(type).valueType;
}

std::string EffectManager::getNotiKey(int type)
{
    return notification(type).name;
}

int EffectManager::getNotiValueAtIndex(int index) const
{
    // The -1 for a bad index can also be a real value; getNotiValueCount tells how many to expect.
    const bool isInside = index >= 0 && index < static_cast<int>(notiNumbers_.size());
    return isInside ? notiNumbers_[static_cast<std::size_t>(index)] : -1;
}

std::string EffectManager::getNotiStringAtIndex(int index) const
{
    const bool isInside = index >= 0 && index < static_cast<int>(notiStrings_.size());
    return isInside ? notiStrings_[static_cast<std::size_t>(index)] : std::string();
}
