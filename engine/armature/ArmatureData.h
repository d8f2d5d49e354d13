// What an armature file holds, ready to play. Figures share it; the store only knows it by name.
#pragma once

#include "engine/render/Renderer.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

struct Pose {
    Point position;
    Point scale{1, 1};
    Point skew;
    float rotation = 0;
    float opacity = 255;
    float red = 255;
    float green = 255;
    float blue = 255;

    bool looksLike(const Pose& o) const
    {
        return opacity == o.opacity && red == o.red && green == o.green && blue == o.blue;
    }
};

struct DisplayData {
    std::string name;
    std::string image;
    Rect rect; // empty: the whole picture
    std::string armature;
    std::string motion;
    Pose pose;
    Point anchor{0.5f, 0.5f};
    RefPtr<Texture> texture; // loaded with the file
};

constexpr int kNoDisplay = -1;

struct BoneData {
    std::string name;
    int parent = -1; // an earlier bone
    int z = 0;
    Blend blend;
    Pose pose;
    std::vector<DisplayData> displays;
};

enum class Ease { Linear, In, Out, InOut, Hold };

struct KeyData {
    int frame = 0;
    Pose pose;
    int display = kNoDisplay;
    Ease ease = Ease::Linear;
};

struct EventData {
    int frame = 0;
    std::string bone;
    std::string name;
};

struct MotionData {
    std::string name;
    int frames = 0;
    bool loop = false;
    int blend = 0;
    std::vector<std::vector<KeyData>> tracks; // one for each bone, empty when it rests
    std::vector<EventData> events; // by frame
};

struct ArmatureData {
    std::string name;
    std::string file; // full path
    std::vector<BoneData> bones;
    std::vector<MotionData> motions;

    const MotionData* motion(const std::string& motionName) const;
};

std::vector<std::shared_ptr<ArmatureData>> readArmatures(const std::string& fullPath); // without textures

} // namespace engine
