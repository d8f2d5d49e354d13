// One track of music and any number of effects. Without a sound device the calls give the same results.
#pragma once

#include <string>

namespace engine {

class Audio {
public:
    void playMusic(const std::string& path, bool loop);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    bool isMusicPlaying() const;
    void setMusicVolume(float volume); // 0..1
    float musicVolume() const;

    void preloadEffect(const std::string& path);
    void unloadEffect(const std::string& path);
    int playEffect(const std::string& path, bool loop = false, float pitch = 1, float pan = 0, float gain = 1); // 0: silent
    void stopEffect(int id); // 0, -1 and ended ones are harmless
    void stopAllEffects();
    void setEffectVolume(float volume);
    float effectVolume() const;

    void toBackground();
    void toForeground(); // only what was playing
    void shutDown();

    struct State;

private:
    friend Audio& audio();
    Audio();
    State* state_;
};

Audio& audio();

} // namespace engine
