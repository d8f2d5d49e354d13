// Effect animations: files in "e/" hold named motions of a few pictures, keyframe by keyframe. A screen starts a motion
// and adds the node that it gets; EffectFile.md beside this file describes the format.
//
//     float length;
//     if (auto effect = EffectManager::getEffectManager()->startEffect("e/effect_main_ui.xml", "coin", length))
//         icon->add(effect);
#pragma once

#include "engine/render/Texture.h"
#include "manager/EffectActions.h"

#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

enum E_ACTION_PARAM_PROPERTY {
    NESTED_EFFECT = 1, // "file:motion"
    PICTURE_POSITION = 2, // "x:y"
    HP_NUMBERS = 3, // up to three decimals, "1.5:2:0"
    EFFECT_POSITION = 4, // "x:y"
    PICTURE_FILE = 5,
    CHILD_TAG = 6,
    FOLLOW_UP = 7, // after a nested effect: 0 swap a picture, 1 add a downloaded one, 2 tell the count, 3 the HP
    STATE = 8,
    STATE_CONFIRMED = 9, // a state is only told when this is there too
    COUNT = 10,
};

// What the next "trigger" of a picture does. It acts once; several act in the order in which they were added.
struct _ST_CALLBACK_PARAM {
    enum Kind { None = -1, NestedEffect, TellState, SwapPicture, AddPicture, Nothing, TellCustom };

    int kind = None;
    std::map<E_ACTION_PARAM_PROPERTY, std::string> properties = {};
    int extra = 0; // the caller's own
    engine::WeakPtr<engine::Node> parent = {}; // of what is added; none: the picture itself
};

class EffectManager : public engine::Object {
public:
    using Node = engine::Node;
    using Motion = std::vector<engine::RefPtr<EffectAction>>; // its pictures, in order
    using File = std::map<std::string, Motion>; // by name, and an empty one under "stringFile"

    static EffectManager* getEffectManager();

    bool init(const std::string& imagePath, const std::string& languageImagePath, const std::string& soundPath);
    const std::string& getImagePath() const { return imagePath_; }
    const std::string& getLanguageImagePath() const { return languageImagePath_; }
    const std::string& getSoundPath() const { return soundPath_; }

    // --- EffectFile.cpp

    void LoadXML(const std::string& file, float speed = 1); // once, even when it fails, until RemoveXML
    void RemoveXML(const std::string& file); // running effects go on
    engine::RefPtr<engine::Action> MakeCallBack(const std::string& text) const; // null: nothing to do in it

    // --- EffectManager.cpp: null when the file or the motion is not loaded

    // `length` is told in seconds, without the delay; a motion that repeats counts 0. Without `loop` the effect removes
    // itself at its end, or stays as it is then with `stopAtEnd`.
    engine::RefPtr<Node> startEffect(const std::string& file, const std::string& motion, float& length,
        bool forceAdditive = false, bool useSpriteFrames = false, float delay = 0, bool loop = false,
        bool stopAtEnd = false);
    engine::RefPtr<Node> startEffectStop(const std::string& file, const std::string& motion, float& length,
        bool forceAdditive = false, bool useSpriteFrames = false, float delay = 0);
    engine::RefPtr<Node> startLoop(const std::string& file, const std::string& motion, float delay = 0);
    // Again and again with a pause between the two gaps, also before the first time.
    engine::RefPtr<Node> startEffectRepeatly(
        const std::string& file, const std::string& motion, float minGap, float maxGap);

    // Once more on an effect that exists; `length` only grows.
    void playEffectNode(
        Node* node, const std::string& file, const std::string& motion, float& length, float delay, bool loop);
    void playEffectNodeStop(Node* node, const std::string& file, const std::string& motion, float& length, float delay);
    static void StopAllAction(Node* node);

    // Loads the pictures that are not in memory yet and returns their number; in the background when there is a
    // callback, which then comes once for each. The holder keeps them in memory.
    int preloadEffect(const std::string& file, const std::string& motion, engine::TextureCache::Loaded loaded = {},
        Node* holder = nullptr);

    const File* getMotion(const std::string& file) const;
    static const Motion* getAction(const File* file, const std::string& motion);
    static engine::RefPtr<EffectAction> getAnimation(const Motion* motion, int index); // a clone
    engine::RefPtr<engine::Action> getAnimation(const std::string& file, const std::string& motion, int index) const;
    int getXMLTotalActionCount(const std::string& file) const; // its motions and one more
    std::vector<std::string> getXMLToAllKeys(const std::string& file) const;

    // --- EffectTriggers.cpp: what pictures do besides moving

    void AddActionParam(const _ST_CALLBACK_PARAM& param, std::uint32_t pictureId);
    _ST_CALLBACK_PARAM GetActionParam(std::uint32_t pictureId) const; // the next one; kind None: there is none
    void RemoveActionParam(std::uint32_t pictureId);
    void CallBackTrigger(Node* picture);
    void PlaySound(const std::string& name);

    // The last notification, for who hears one of these names.
    enum ENOTI_TYPE { NOTI_SOUND, NOTI_HP, NOTI_COUNT, NOTI_STATE };
    static constexpr const char* NC_PLAY_SOUND_EFF = "nc_PLAY_SOUND_EFF";
    static constexpr const char* NC_CHANGE_HP = "nc_CHANGE_HP";
    static constexpr const char* NC_CHANGE_COUNT = "nc_CHANGE_COUNT";
    static constexpr const char* NC_CHANGE_STATE = "nc_CHANGE_STATE";
    static constexpr const char* NC_CUSTOM = "nc_EFF_CUSTOM"; // with the picture as its object

    int getNotiType() const { return notiType_; }
    static int getNotiValueCount(int type);
    static int getNotiValueType(int type); // 0 integers, 1 thousandths, 2 strings, -1 none
    static std::string getNotiKey(int type);
    int getNotiValueAtIndex(int index) const; // -1 outside
    std::string getNotiStringAtIndex(int index) const;
    void _resetNotiSystem(int type);

private:
    void _loadXmlType(const std::string& file, std::string_view xml, float framesPerSecond);
    std::string picturePath(const EffectAction& picture) const;
    void repeatEffect(Node* holder);
    void tellNumbers(ENOTI_TYPE type, std::vector<int> numbers);
    void startNested(Node* picture, const _ST_CALLBACK_PARAM& param);
    void followNested(Node* effect, const _ST_CALLBACK_PARAM& param);

    std::string imagePath_;
    std::string languageImagePath_;
    std::string soundPath_;
    std::map<std::string, File> files_;
    std::set<std::string> fileNames_; // asked for, loaded or not
    std::map<std::uint32_t, std::deque<_ST_CALLBACK_PARAM>> params_;
    int notiType_ = -1;
    std::vector<int> notiNumbers_;
    std::vector<std::string> notiStrings_;
};

inline EffectManager& effects()
{
    return *EffectManager::getEffectManager();
}
