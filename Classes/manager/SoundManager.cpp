/*
 * Plays music and effects through the engine's audio and keeps a switch for each. The enum
 * overloads look up a file and pass it to the path overloads, which obey the switches.
 */
#include "manager/SoundManager.h"

#include "engine/audio/Audio.h"
#include "engine/storage/Settings.h"

namespace {

// In the order of ZYR_SOUND_BGM, whose values are the indexes; a new track goes to the same place
// in both.
constexpr const char* kTracks[] = {
    "s/ZYR_SOUND_BGM_START.mp3",
    "s/ZYR_SOUND_BGM_MAIN.mp3",
    "s/battle_win.mp3",
    "s/battle_lose.mp3",
};

// In the order of ZYR_SOUND_EFFECT. These are only the middle of the file name: BUTTON_TOUCH
// becomes s/ZYR_SOUND_EFFECT_BUTTON_TOUCH.mp3.
constexpr const char* kEffects[] = {
    "BUTTON_TOUCH",
    "BACKBUTTON_TOUCH",
    "MAP_MOVE",
    "SELECT_ADVENTURE",
    "BATTLE_START",
    "CHARACTER_POP",
    "CHARACTER_PUSH",
    "CHARACTER_UPGRADE",
    "CHARACTER_EVOLUTION",
    "CHARACTER_EQIUPITEM",
    "CHARACTER_STATUP",
    "CHARACTER_LEVELUP",
    "USE_EXPITEM",
    "PLAYER_RANKUP",
    "CONTENTS_OPEN",
    "ITEM_COMPOSITE1",
};

// N comes from the table itself, so the range check follows when a table grows; an index outside
// gives null.
template <std::size_t N>
const char* nameOf(const char* const (&names)[N], int index)
{
    return index >= 0 && index < static_cast<int>(N) ? names[index] : nullptr;
}

}

SoundManager* SoundManager::getSoundManager()
{
    static SoundManager manager;
    return &manager;
}

void SoundManager::playBGM(const std::string& path, float volume, bool loop)
{
    engine::Audio& audio = engine::audio();
    audio.playMusic(path, loop);
    audio.setMusicVolume(volume);
    if (!isMusicOn_)
        audio.pauseMusic();
}

void SoundManager::playBGM(ZYR_SOUND_BGM track, float volume, bool loop)
{
    if (const char* path = nameOf(kTracks, track))
        playBGM(std::string(path), volume, loop);
}

void SoundManager::stopBGM()
{
    engine::audio().stopMusic();
}

void SoundManager::setVolumBGM(float volume)
{
    engine::audio().setMusicVolume(volume);
}

float SoundManager::getVolumeBGM() const
{
    return engine::audio().musicVolume();
}

void SoundManager::preloadEffect(const std::string& path)
{
    if (areEffectsOn_)
        engine::audio().preloadEffect(path);
}

int SoundManager::playEffect(const std::string& path, float volume, bool loop)
{
    if (!areEffectsOn_)
        return -1;
    engine::audio().setEffectVolume(volume);
    return engine::audio().playEffect(path, loop);
}

// An unknown sound gives 0, unlike the -1 for effects that are switched off.
int SoundManager::playEffect(ZYR_SOUND_EFFECT sound, float volume, bool loop)
{
    const char* name = nameOf(kEffects, sound);
    return name ? playEffect("s/ZYR_SOUND_EFFECT_" + std::string(name) + ".mp3", volume, loop) : 0;
}

void SoundManager::stopEffect(int id)
{
    engine::audio().stopEffect(id);
}

void SoundManager::stopAllEffects()
{
    engine::audio().stopAllEffects();
}

void SoundManager::soundBGMOnOff(bool on)
{
    isMusicOn_ = on;
    on ? engine::audio().resumeMusic() : engine::audio().pauseMusic();
}

// Switching off also silences what is sounding now; switching on brings none of it back.
void SoundManager::soundEFFOnOff(bool on)
{
    areEffectsOn_ = on;
    if (!on)
        stopAllEffects();
}

// A switch that was never stored counts as on.
void SoundManager::applySettings()
{
    soundBGMOnOff(engine::settings().getBool("SoundOnOffSetting", true));
    soundEFFOnOff(engine::settings().getBool("SoundFxOnOffSetting", true));
}
