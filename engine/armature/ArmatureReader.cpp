/*
 * Turns the XML of an armature file into ArmatureData, bones with their displays first and then
 * the motions whose tracks refer to those bones by index. readArmatures parses the text and hands
 * each armature element to readArmature, which runs readBone and readMotion over its children.
 * Names of parents, track bones and key displays become indices while reading, so a parent has to
 * stand above its children and the bones have to be complete before the first motion. Absent
 * attributes fall back to defaults or to the value before them. Textures stay null for the caller
 * to fill in.
 */
#include "engine/armature/ArmatureData.h"

#include "engine/base/Log.h"
#include "engine/storage/Files.h"

#include <algorithm>
#include <cstdio>
#include <pugixml.hpp>

namespace engine {
namespace {

constexpr int kLongestMotion = 60 * 60 * 60; // frames; an hour

// An absent attribute leaves its value as it was, so the caller sets the defaults by what the pose
// holds beforehand: readBone passes a fresh pose, readTrack the pose of the key before.
void readPose(const pugi::xml_node& from, Pose& pose)
{
    struct Field {
        const char* name;
        float& value;
    };
    const Field fields[] = {
        {"x", pose.position.x},
        {"y", pose.position.y},
        {"scaleX", pose.scale.x},
        {"scaleY", pose.scale.y},
        {"skewX", pose.skew.x},
        {"skewY", pose.skew.y},
        {"rotation", pose.rotation},
        {"opacity", pose.opacity},
        {"r", pose.red},
        {"g", pose.green},
        {"b", pose.blue},
    };
    for (const Field& field : fields)
        field.value = from.attribute(field.name).as_float(field.value);
    // Only opacity and colour have a range: an opacity of 300 becomes 255, while positions, scales
    // and angles stay as written.
    for (float* part : {&pose.opacity, &pose.red, &pose.green, &pose.blue})
        *part = std::clamp(*part, 0.f, 255.f);
}

// The match is exact; an unknown or absent name gives Linear.
Ease easeNamed(const std::string& name)
{
    constexpr std::pair<const char*, Ease> kinds[] = {
        {"in", Ease::In}, {"out", Ease::Out}, {"inout", Ease::InOut}, {"hold", Ease::Hold}};
    for (const auto& [known, ease] : kinds)
        if (name == known)
            return ease;
    return Ease::Linear;
}

// Without a slash, npos + 1 is 0 and nothing is erased; without a dot the rest is kept whole.
// "ui/arm.left.png" gives "arm.left".
std::string bareName(std::string path)
{
    path.erase(0, path.rfind('/') + 1);
    return path.substr(0, path.rfind('.'));
}

DisplayData readDisplay(const pugi::xml_node& from, const std::string& folder)
{
    DisplayData display;
    display.image = from.attribute("image").value();
    // A picture found beside the armature file wins; otherwise the path stays as written.
    if (!display.image.empty() && files().exists(folder + display.image))
        display.image = folder + display.image;
    display.armature = from.attribute("armature").value();
    display.motion = from.attribute("motion").value();
    display.name = from.attribute("name").value();
    if (display.name.empty())
        display.name = display.armature.empty() ? bareName(display.image) : display.armature;
    display.anchor = {from.attribute("ax").as_float(0.5f), from.attribute("ay").as_float(0.5f)};
    readPose(from, display.pose);
    Rect& r = display.rect;
    // Fewer than four numbers may have filled part of the rectangle already, so it is emptied
    // again.
    if (std::sscanf(from.attribute("rect").value(), "%f %f %f %f", &r.x, &r.y, &r.width, &r.height) != 4)
        r = {};
    return display;
}

template <class Named>
int indexOf(const std::vector<Named>& all, const std::string& name)
{
    const auto found = std::find_if(all.begin(), all.end(), [&](const Named& one) { return one.name == name; });
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

BoneData readBone(const pugi::xml_node& from, const ArmatureData& armature, const std::string& folder)
{
    BoneData bone;
    bone.name = from.attribute("name").value();
    // Without a z the bone takes its place in the file: the third bone gets 2.
    bone.z = from.attribute("z").as_int(static_cast<int>(armature.bones.size()));
    bone.blend = std::string(from.attribute("blend").value()) == "add" ? Blend::additive() : Blend{};
    const std::string parent = from.attribute("parent").value();
    // Only bones read so far are searched, so a parent's index is lower than its child's. An
    // unknown parent leaves -1, and the bone is kept as one without a parent.
    bone.parent = parent.empty() ? -1 : indexOf(armature.bones, parent);
    if (!parent.empty() && bone.parent < 0)
        log(LogLevel::Warning, "armature", armature.file + ": no bone \"" + parent + "\" above \"" + bone.name + "\"");
    readPose(from, bone.pose);
    for (const auto& display : from.children("display"))
        bone.displays.push_back(readDisplay(display, folder));
    return bone;
}

std::vector<KeyData> readTrack(const pugi::xml_node& from, const BoneData& bone, std::vector<EventData>& events)
{
    std::vector<KeyData> keys;
    // One key is carried through the loop, so pose and display hold until a later key changes
    // them. It starts from the bone's own pose and first display. The ease is not carried over.
    KeyData key;
    key.pose = bone.pose;
    key.display = bone.displays.empty() ? kNoDisplay : 0;
    for (const auto& element : from.children("key")) {
        // Frames never run backwards: keys at 10 and then 5 end up at 10 and 10.
        key.frame = std::clamp(element.attribute("frame").as_int(), keys.empty() ? 0 : key.frame, kLongestMotion);
        key.ease = easeNamed(element.attribute("ease").value());
        readPose(element, key.pose);
        // A name that is not among the bone's displays gives -1, which is kNoDisplay.
        if (const auto display = element.attribute("display"))
            key.display = indexOf(bone.displays, display.value());
        keys.push_back(key);
        if (const auto event = element.attribute("event"))
            events.push_back({key.frame, bone.name, event.value()});
    }
    return keys;
}

MotionData readMotion(const pugi::xml_node& from, const ArmatureData& armature)
{
    MotionData motion;
    motion.name = from.attribute("name").value();
    motion.loop = from.attribute("loop").as_bool();
    motion.blend = std::max(from.attribute("blend").as_int(), 0);
    motion.tracks.resize(armature.bones.size());
    // The length when no frames are given: the last key of the longest track, but at least 1.
    int last = 1;
    for (const auto& track : from.children("track")) {
        const int bone = indexOf(armature.bones, track.attribute("bone").value());
        if (bone < 0)
            continue;
        const auto index = static_cast<std::size_t>(bone);
        motion.tracks[index] = readTrack(track, armature.bones[index], motion.events);
        if (!motion.tracks[index].empty())
            last = std::max(last, motion.tracks[index].back().frame);
    }
    // Events were gathered track by track. The stable sort puts them in order of frame and keeps
    // the reading order within a frame.
    std::stable_sort(motion.events.begin(), motion.events.end(),
        [](const EventData& a, const EventData& b) { return a.frame < b.frame; });
    motion.frames = std::clamp(from.attribute("frames").as_int(last), 1, kLongestMotion);
    return motion;
}

std::shared_ptr<ArmatureData> readArmature(const pugi::xml_node& from, const std::string& file)
{
    auto armature = std::make_shared<ArmatureData>();
    armature->name = from.attribute("name").value();
    armature->file = file;
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    // readBone looks up parents in the bones pushed before it, so they are added one at a time.
    for (const auto& bone : from.children("bone"))
        armature->bones.push_back(readBone(bone, *armature, folder));
    for (const auto& motion : from.children("motion"))
        armature->motions.push_back(readMotion(motion, *armature));
    return armature;
}

} // namespace

// The pointer leads into this armature's own list and is valid only as long as the armature lives.
const MotionData* ArmatureData::motion(const std::string& motionName) const
{
    const int index = indexOf(motions, motionName);
    return index < 0 ? nullptr : &motions[static_cast<std::size_t>(index)];
}

std::vector<std::shared_ptr<ArmatureData>> readArmatures(const std::string& fullPath)
{
    const std::string text = files().readText(fullPath);
    pugi::xml_document document;
    const auto result = document.load_buffer(text.data(), text.size());
    if (!result)
        log(LogLevel::Error, "armature", fullPath + ": " + result.description());
    std::vector<std::shared_ptr<ArmatureData>> all;
    const auto list = document.child("armatures");
    // A single armature may also be the root itself. After a parse error pugixml keeps what it
    // read up to there, so the armatures before the error can still be returned.
    for (const auto& element : (list ? list : pugi::xml_node(document)).children("armature"))
        all.push_back(readArmature(element, fullPath));
    return all;
}

} // namespace engine
