/*
 * Turns effect files into the templates that EffectManager starts effects from. LoadXML reads the
 * text and _loadXmlType walks its motions, pictures and keyframes, building one chain of actions
 * per picture and storing the motions under the file's name. Frame counts become seconds on the
 * way, so the speed is fixed at loading. MakeCallBack translates the small command texts that
 * keyframes carry at their start and end.
 */
#include "engine/action/Actions.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/storage/Files.h"
#include "manager/ColonText.h"
#include "manager/EffectManager.h"

#include <pugixml.hpp>

#include <algorithm>

using namespace engine;

namespace {

constexpr float kFramesPerSecond = 30;

// What all keyframes of one picture share.
struct KeyframeRules {
    float framesPerSecond;
    // Comes from the motion: neither a first keyframe nor a missing "tween" then makes a keyframe
    // hold.
    bool alwaysTweens;
    // The alpha then darkens the colour too.
    bool tints;
};

std::uint8_t toByte(float share)
{
    // Cut off, not rounded: 0.5 gives 127, and 1 or more gives 255.
    return share > 0 ? static_cast<std::uint8_t>(std::min(share, 1.f) * 255) : std::uint8_t{0}; // also "nan"
}

// Everything that a keyframe changes, at the same time.
ActionList readLook(const pugi::xml_node& key, float seconds, bool tints)
{
    const auto has = [&key](const char* name) { return !key.attribute(name).empty(); };
    const auto number = [&key](const char* name) { return key.attribute(name).as_float(); };
    ActionList look;
    // A pair is set as a whole: when one of the two attributes is missing, it counts as 0. The
    // same goes for skew and position.
    if (has("scaleX") || has("scaleY"))
        look.push_back(scaleTo(seconds, number("scaleX"), number("scaleY")));
    if (has("rotation"))
        look.push_back(rotateTo(seconds, number("rotation")));
    if (has("skewX") || has("skewY"))
        look.push_back(skewTo(seconds, number("skewX"), number("skewY")));
    // The file counts y in the opposite direction, so 20 there becomes -20 here.
    if (has("x") || has("y"))
        look.push_back(moveTo(seconds, {number("x"), -number("y")}));
    if (has("alpha")) {
        const std::uint8_t alpha = toByte(number("alpha"));
        look.push_back(fadeTo(seconds, alpha));
        if (tints)
            look.push_back(tintTo(seconds, {alpha, alpha, alpha}));
    }
    return look;
}

RefPtr<Action> readKeyframe(
    const EffectManager& manager, const pugi::xml_node& key, const KeyframeRules& rules, bool isFirst)
{
    const float seconds = key.attribute("frameCount").as_float() / rules.framesPerSecond;
    // A keyframe that holds takes its look at once and then waits out its time; otherwise the look
    // is reached gradually over that time. With 15 frames at 30 per second, that is a jump and a
    // wait of 0.5 seconds, or a change lasting 0.5 seconds.
    const bool holds = !rules.alwaysTweens && (isFirst || key.attribute("tween").as_int() == 0);
    const ActionList look = readLook(key, holds ? 0 : seconds, rules.tints);

    ActionList parts;
    const auto append = [&parts](RefPtr<Action> part) {
        if (part)
            parts.push_back(std::move(part));
    };
    if (const auto delay = key.attribute("delay"))
        append(wait(delay.as_float() / rules.framesPerSecond));
    append(manager.MakeCallBack(key.attribute("onStart").as_string()));
    if (!look.empty())
        append(together(look));
    // Without a look nothing else would fill the keyframe's time, and later keyframes would come
    // too early.
    if (holds || look.empty())
        append(wait(seconds));
    append(manager.MakeCallBack(key.attribute("onComplete").as_string()));
    return EffectActionSequence::create(parts);
}

RefPtr<EffectAction> readPicture(const EffectManager& manager, const pugi::xml_node& motion,
    const pugi::xml_node& picture, float framesPerSecond, std::size_t index)
{
    const bool repeats = std::string_view(motion.attribute("state").as_string()).starts_with("loop");
    const KeyframeRules rules{
        framesPerSecond, motion.attribute("FirstActionRemove").as_int() != 0, picture.attribute("Tint").as_int() > 0};
    ActionList keyframes;
    // keyframes.empty() is true just for the first keyframe, as it is asked before the push.
    for (const auto& key : picture.children("Keyframe"))
        keyframes.push_back(readKeyframe(manager, key, rules, keyframes.empty()));
    if (keyframes.empty())
        keyframes.push_back(wait(0)); // it still counts: screens know pictures by their place

    RefPtr<Action> action = EffectActionSequence::create(keyframes);
    if (repeats)
        action = EffectActionRepeatForever::create(action);
    float anchor[] = {0.5f, 0.5f};
    getStringByFloatArray(picture.attribute("AnchorPoint").as_string(), anchor);
    // A picture without bitmapData gets its place as its name, such as "noname_2" for the third;
    // startEffect knows the prefix and loads no file for it.
    const std::string unnamed = EffectAction::kNoPicture + std::to_string(index);
    return EffectAction::create(action, picture.attribute("bitmapData").as_string(unnamed.c_str()),
        picture.attribute("Tag").as_int(), picture.attribute("Modulate").as_float() == 1,
        picture.attribute("Language").as_int() == 1, {anchor[0], anchor[1]}, repeats);
}

} // namespace

void EffectManager::LoadXML(const std::string& file, float speed)
{
    // The name is noted before reading, so a file that fails is reported once and not at every
    // call. A second call with another speed changes nothing.
    if (!fileNames_.insert(file).second)
        return;
    const std::string xml = files().readText(file);
    if (xml.empty())
        return messageBox("EffectManager can not get file data", file);
    // Speed 2 means 60 frames per second and halves the times; zero or a negative speed counts as
    // 1.
    _loadXmlType(file, xml, kFramesPerSecond * (speed > 0 ? speed : 1));
}

void EffectManager::RemoveXML(const std::string& file)
{
    // Both entries must go: with the name left behind, LoadXML would refuse to read the file
    // again. Pointers from getMotion and getAction into this file end here.
    files_.erase(file);
    fileNames_.erase(file);
}

void EffectManager::_loadXmlType(const std::string& file, std::string_view xml, float framesPerSecond)
{
    pugi::xml_document document;
    const auto result = document.load_buffer(xml.data(), xml.size());
    if (!result) // what stands before the mistake still works
        log(LogLevel::Warning, "effect", file + ": " + result.description());
    if (!document.document_element())
        return;
    File motions;
    for (const auto& element : document.document_element().children("Motion")) {
        Motion motion;
        for (const auto& picture : element.children("node"))
            motion.push_back(readPicture(*this, element, picture, framesPerSecond, motion.size()));
        // Of two motions with the same name, the later one stays.
        motions[element.attribute("name").as_string()] = std::move(motion);
    }
    motions["stringFile"] = {}; // counted and listed like a motion
    files_[file] = std::move(motions);
}

// "visible:1,sound:coin,trigger:0": words with their values, all carried out together.
RefPtr<Action> EffectManager::MakeCallBack(const std::string& text) const
{
    std::vector<std::string> words;
    for (std::size_t start = 0, end; start < text.size(); start = end + 1) {
        // Colons and commas separate alike and empty pieces are dropped, so "visible:1,sound:coin"
        // gives visible, 1, sound, coin.
        end = std::min(text.find_first_of(":,", start), text.size());
        if (end > start)
            words.push_back(text.substr(start, end - start));
    }
    ActionList calls;
    // Stops before the last word, because a command without a value is ignored.
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
        const std::string& value = words[i + 1];
        if (words[i].starts_with("visible")) {
            if (value == "0" || value == "1")
                calls.push_back(value == "1" ? show() : hide());
        } else if (words[i].starts_with("sound")) {
            // The value is captured as a copy, since the words are gone when the sound is played.
            calls.push_back(call([value] { getEffectManager()->PlaySound(value); }));
        } else if (words[i].starts_with("trigger")) {
            calls.push_back(callWithNode([](Node* picture) { getEffectManager()->CallBackTrigger(picture); }));
        } else {
            // Moves on by one word only: in "foo:1,sound:coin" both foo and 1 are passed over and
            // the sound is still found.
            continue;
        }
        ++i; // the value is no word
    }
    return calls.empty() ? nullptr : together(calls);
}
