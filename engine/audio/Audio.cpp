/*
 * Plays one piece of music and up to kVoices effects through SDL_mixer. The device is opened on
 * first use, and when that fails the calls still keep their flags and hand out ids, so callers
 * need no special case. Music follows from three flags, started, paused and in background, which
 * applyMusic turns into mixer calls. Effects go through State::load, which caches decoded sounds
 * by path and pitch, and then onto a mixer channel whose id and gain are remembered in voices. All
 * of it lives in one State, which close() returns to its beginnings.
 */
#include "engine/audio/Audio.h"

#include "engine/app/Services.h"
#include "engine/base/Log.h"
#include "engine/storage/Files.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>
#include <memory>
#include <utility>

namespace engine {
namespace {

constexpr int kRate = 44100;
constexpr int kVoices = 32;
// At 44100 frames a second and 4 bytes a frame this is about 285 seconds of sound.
constexpr std::size_t kCacheBytes = 48u << 20; // decoded effects kept for the next time
constexpr std::size_t kFrame = 4; // bytes: two channels of 16 bits

struct FreeMusic {
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};
struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); } // stops the voices that play it
};
using Chunk = std::unique_ptr<Mix_Chunk, FreeChunk>;

// The mixer has no pitch of its own, so the sound is made longer or shorter.
Chunk atPitch(Chunk sound, float pitch)
{
    // The condition is written so that NaN fails it too. Pitches outside 0.1 to 10 leave the sound
    // as it is.
    if (!sound || pitch == 1 || !(pitch >= 0.1f && pitch <= 10))
        return sound;
    const std::size_t from = sound->alen / kFrame;
    // A pitch of 2 makes 22050 frames out of 44100, and frame 100 is then copied from frame 200.
    // Nothing is blended between frames.
    const auto count = static_cast<std::size_t>(static_cast<float>(from) / pitch);
    // Comes from SDL_malloc because the mixer later frees it with SDL's own function. At least one
    // frame is asked for, even when the count is 0.
    auto* bytes = static_cast<Uint8*>(SDL_malloc(std::max(count, std::size_t{1}) * kFrame));
    if (!bytes)
        return nullptr;
    for (std::size_t i = 0; i < count; ++i) {
        // The limit keeps rounding from reaching past the last frame. With no frames at all the
        // loop does not run, so from - 1 cannot wrap.
        const auto source = std::min(static_cast<std::size_t>(static_cast<float>(i) * pitch), from - 1);
        std::memcpy(bytes + i * kFrame, sound->abuf + source * kFrame, kFrame);
    }
    Chunk made(Mix_QuickLoad_RAW(bytes, static_cast<Uint32>(count * kFrame)));
    if (made)
        made->allocated = 1; // the mixer frees the bytes too
    else
        SDL_free(bytes);
    return made;
}

// 0.5 gives 64 of 128. The clamp also keeps negative numbers out, which the mixer would take as a
// question for the current volume.
int toMixer(float volume)
{
    return static_cast<int>(std::lround(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME));
}

} // namespace

struct Audio::State {
    struct Sound {
        Chunk chunk;
        // The value of uses when the sound was last asked for; the lowest is the oldest.
        unsigned used = 0;
    };
    struct Voice {
        int id = 0;
        float gain = 1;
    };

    bool asked = false;
    bool open = false;
    bool inBackground = false;

    std::unique_ptr<Mix_Music, FreeMusic> music;
    std::string musicPath;
    bool musicStarted = false;
    bool musicPaused = false;
    float musicVolume = 1;

    std::map<std::pair<std::string, float>, Sound> sounds; // by path and pitch
    // Indexed by mixer channel. An entry stays after its sound has ended, until the channel is
    // used again.
    std::array<Voice, kVoices> voices;
    float effectVolume = 1;
    int lastId = 0;
    unsigned uses = 0;

    bool device()
    {
        // The device is tried once; after a failure the answer stays false until close() clears
        // asked.
        if (std::exchange(asked, true))
            return open;
        // The device has to take this very form: effects at another pitch are worked out in it.
        open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0
            && Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
        if (!open)
            log(LogLevel::Warning, "audio", std::string("no sound: ") + SDL_GetError());
        else
            Mix_AllocateChannels(kVoices);
        return open;
    }

    void close()
    {
        // Music and sounds are freed while the mixer is still open. The fresh State at the end
        // also resets volumes and flags, and lets the next use open the device again.
        music.reset();
        sounds.clear();
        if (open) {
            Mix_CloseAudio();
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        }
        *this = State();
    }

    bool musicShouldSound() const { return musicStarted && !musicPaused && !inBackground; }

    void applyMusic()
    {
        // Without a device the flags and the volume are just remembered; playMusic calls this
        // again once music has started.
        if (!open)
            return;
        Mix_VolumeMusic(toMixer(musicVolume));
        musicShouldSound() ? Mix_ResumeMusic() : Mix_PauseMusic();
    }

    Mix_Chunk* load(const std::string& path, float pitch)
    {
        // This makes an empty entry when there is none. It is erased again if loading fails,
        // because trimCache reads the chunk of each entry.
        Sound& sound = sounds[{path, pitch}];
        sound.used = ++uses;
        if (sound.chunk)
            return sound.chunk.get();
        sound.chunk = atPitch(Chunk(Mix_LoadWAV(path.c_str())), pitch);
        if (!sound.chunk) {
            log(LogLevel::Warning, "audio", path + ": " + Mix_GetError());
            sounds.erase({path, pitch});
            return nullptr;
        }
        Mix_Chunk* chunk = sound.chunk.get();
        trimCache();
        return chunk;
    }

    static bool isPlaying(const Mix_Chunk* chunk)
    {
        // The mixer still names the last chunk of a channel that has ended, so Mix_Playing has to
        // agree. A paused voice counts as playing.
        for (int i = 0; i < kVoices; ++i)
            if (Mix_Playing(i) && Mix_GetChunk(i) == chunk)
                return true;
        return false;
    }

    // Lets go what was not heard for longest, never what plays or was just asked for.
    void trimCache()
    {
        std::size_t bytes = 0;
        for (const auto& entry : sounds)
            bytes += entry.second.chunk->alen;
        while (bytes > kCacheBytes) {
            auto oldest = sounds.end();
            // The sound just asked for is the one whose used equals uses. It may not have a voice
            // yet, so isPlaying alone would not protect it.
            for (auto i = sounds.begin(); i != sounds.end(); ++i)
                if (i->second.used != uses && !isPlaying(i->second.chunk.get())
                    && (oldest == sounds.end() || i->second.used < oldest->second.used))
                    oldest = i;
            // All that is left is in use, so the cache stays above its limit for now.
            if (oldest == sounds.end())
                return;
            bytes -= oldest->second.chunk->alen;
            sounds.erase(oldest);
        }
    }
};

namespace {

Audio::State& audioState()
{
    static auto* state = new Audio::State;
    return *state;
}

} // namespace

Audio::Audio()
    : state_(&audioState())
{
}

Audio& audio()
{
    static auto* service = new Audio;
    return *service;
}

void resetAudio()
{
    audioState().close();
}

void Audio::shutDown()
{
    state_->close();
}

void Audio::playMusic(const std::string& path, bool loop)
{
    State& s = *state_;
    const std::string file = files().fullPath(path);
    // Comes before the check for the file, so a missing one still ends the music that was playing.
    stopMusic();
    if (file.empty()) {
        log(LogLevel::Warning, "audio", "missing file " + path);
        return;
    }
    s.musicPaused = false;
    // Set before the device is asked for: without one, the music counts as playing until it is
    // stopped.
    s.musicStarted = true;
    if (!s.device())
        return;
    // The same file again is started from the music already loaded.
    if (!s.music || s.musicPath != file)
        s.music.reset(Mix_LoadMUS(file.c_str()));
    s.musicPath = file;
    s.musicStarted = s.music && Mix_PlayMusic(s.music.get(), loop ? -1 : 0) == 0;
    if (!s.musicStarted)
        log(LogLevel::Warning, "audio", file + ": " + Mix_GetError());
    // Sets the volume, and pauses the new music at once when the program is in the background.
    s.applyMusic();
}

void Audio::stopMusic()
{
    state_->musicStarted = false;
    if (state_->open)
        Mix_HaltMusic();
}

void Audio::pauseMusic()
{
    state_->musicPaused = true;
    state_->applyMusic();
}

void Audio::resumeMusic()
{
    state_->musicPaused = false;
    state_->applyMusic();
}

bool Audio::isMusicPlaying() const
{
    // The mixer reports paused music as playing, so the flags are asked first. Without a device
    // they alone decide.
    return state_->musicShouldSound() && (!state_->open || Mix_PlayingMusic());
}

void Audio::setMusicVolume(float volume)
{
    state_->musicVolume = std::clamp(volume, 0.f, 1.f);
    state_->applyMusic();
}

float Audio::musicVolume() const
{
    return state_->musicVolume;
}

void Audio::preloadEffect(const std::string& path)
{
    const std::string file = files().fullPath(path);
    if (!file.empty() && state_->device())
        state_->load(file, 1);
}

// Removes the sound at each pitch it was cached in, and voices still playing it fall silent.
void Audio::unloadEffect(const std::string& path)
{
    const std::string file = files().fullPath(path);
    std::erase_if(state_->sounds, [&](const auto& entry) { return entry.first.first == file; });
}

// Gives 0 when the file is missing, cannot be loaded or finds no free channel. Without a device it
// still gives a new id, as if the effect had been played.
int Audio::playEffect(const std::string& path, bool loop, float pitch, float pan, float gain)
{
    State& s = *state_;
    const std::string file = files().fullPath(path);
    if (file.empty())
        return 0;
    if (!s.device())
        return ++s.lastId;
    Mix_Chunk* chunk = s.load(file, pitch);
    const int voice = chunk ? Mix_PlayChannel(-1, chunk, loop ? -1 : 0) : -1;
    if (voice < 0)
        return 0;
    s.voices[static_cast<std::size_t>(voice)] = {++s.lastId, gain};
    // The product is limited, not the gain: a gain of 2 at an effect volume of 0.25 gives 0.5,
    // which is 64 for the mixer.
    Mix_Volume(voice, toMixer(s.effectVolume * gain));
    // Panning only turns down the far side: 0.5 gives 127 on the left and 255 on the right, 0
    // gives 255 on both.
    const float side = std::clamp(pan, -1.f, 1.f);
    Mix_SetPanning(
        voice, static_cast<Uint8>(255 * std::min(1.f, 1 - side)), static_cast<Uint8>(255 * std::min(1.f, 1 + side)));
    // Held back until toForeground resumes all channels.
    if (s.inBackground)
        Mix_Pause(voice);
    return s.lastId;
}

void Audio::stopEffect(int id)
{
    // Ids start at 1, and 0 marks both a failed playEffect and a channel not used yet, so it must
    // not match. Halting a channel whose sound has already ended does nothing.
    for (int i = 0; state_->open && id > 0 && i < kVoices; ++i)
        if (state_->voices[static_cast<std::size_t>(i)].id == id)
            Mix_HaltChannel(i);
}

void Audio::stopAllEffects()
{
    // -1 means every channel; music is not on a channel and plays on.
    if (state_->open)
        Mix_HaltChannel(-1);
}

void Audio::setEffectVolume(float volume)
{
    state_->effectVolume = std::clamp(volume, 0.f, 1.f);
    // Each voice keeps its own gain, so the balance between effects that are playing is preserved.
    for (int i = 0; state_->open && i < kVoices; ++i)
        Mix_Volume(i, toMixer(state_->effectVolume * state_->voices[static_cast<std::size_t>(i)].gain));
}

float Audio::effectVolume() const
{
    return state_->effectVolume;
}

void Audio::toBackground()
{
    state_->inBackground = true;
    state_->applyMusic();
    if (state_->open)
        Mix_Pause(-1);
}

void Audio::toForeground()
{
    state_->inBackground = false;
    // Goes by the flags, so music that was paused by pauseMusic stays paused, whereas the effects
    // below are all resumed.
    state_->applyMusic();
    if (state_->open)
        Mix_Resume(-1);
}

} // namespace engine
