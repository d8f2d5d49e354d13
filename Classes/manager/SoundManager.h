// Music and sound effects of the whole game, with the two switches of the settings.
#pragma once

#include <string>

class SoundManager {
public:
    enum ZYR_SOUND_BGM { BGM_START, BGM_MAIN, BGM_BATTLE_WIN, BGM_BATTLE_LOSE };
    enum ZYR_SOUND_EFFECT {
        BUTTON_TOUCH,
        BACKBUTTON_TOUCH,
        MAP_MOVE,
        SELECT_ADVENTURE,
        BATTLE_START,
        CHARACTER_POP,
        CHARACTER_PUSH,
        CHARACTER_UPGRADE,
        CHARACTER_EVOLUTION,
        CHARACTER_EQIUPITEM,
        CHARACTER_STATUP,
        CHARACTER_LEVELUP,
        USE_EXPITEM,
        PLAYER_RANKUP,
        CONTENTS_OPEN,
        ITEM_COMPOSITE1,
    };

    static SoundManager* getSoundManager();

    // With music off a track starts paused: switching music on lets it sound.
    void playBGM(const std::string& path, float volume = 1, bool loop = true);
    void playBGM(ZYR_SOUND_BGM track, float volume = 1, bool loop = true);
    void stopBGM();
    void setVolumBGM(float volume);
    float getVolumeBGM() const;

    void preloadEffect(const std::string& path);
    // The sound's id; -1 while effects are off. The volume holds for all effects.
    int playEffect(const std::string& path, float volume = 1, bool loop = false);
    int playEffect(ZYR_SOUND_EFFECT sound, float volume = 1, bool loop = false);
    void stopEffect(int id);
    void stopAllEffects();

    void soundBGMOnOff(bool on);
    void soundEFFOnOff(bool on);
    void applySettings(); // both switches as the player has set them

private:
    bool isMusicOn_ = true;
    bool areEffectsOn_ = true;
};

inline SoundManager& sounds()
{
    return *SoundManager::getSoundManager();
}
