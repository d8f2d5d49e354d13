/*
 * Runs the same sound checks on two SDL drivers and expects the same answers from both. Each test
 * starts with fresh services and a folder holding one playable file and one broken one. What is
 * checked is the state reported by the service, not any sound.
 */
#include "engine/audio/Audio.h"

#include "TemporaryFolder.h"
#include "engine/app/Application.h"
#include "engine/storage/Files.h"

#include <cstdint>
#include <cstdlib>

using namespace engine;

namespace {

// Copies the number as it lies in memory, which matches the WAV format on little-endian machines
// only.
template <class T>
std::string bytesOf(T value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

// Builds a mono file with 16 bits a sample, hence two bytes for each and 44100 * 2 = 88200 bytes a
// second. The 36 counts the header bytes after the first size field.
std::string silence(std::uint32_t samples)
{
    const std::uint32_t size = samples * 2;
    return "RIFF" + bytesOf(36 + size) + "WAVEfmt " + bytesOf(16u) + bytesOf<std::uint16_t>(1)
        + bytesOf<std::uint16_t>(1) + bytesOf(44100u) + bytesOf(88200u) + bytesOf<std::uint16_t>(2)
        + bytesOf<std::uint16_t>(16) + "data" + bytesOf(size) + std::string(size, '\0');
}

// With a sound card and without one the game must hear the same answers.
class AudioTest : public testing::TestWithParam<const char*> {
protected:
    void SetUp() override
    {
        resetServices();
        // Set after the reset and before audio() is first used, so that the device opens with this
        // driver.
        setenv("SDL_AUDIODRIVER", GetParam(), 1);
        folder_.write("a.wav", silence(44100 * 5));
        folder_.write("broken.mp3", "x");
        files().setSearchPaths({folder_ / ""});
    }
    void TearDown() override
    {
        resetServices();
        setenv("SDL_AUDIODRIVER", "dummy", 1);
    }
    TemporaryFolder folder_;
};

TEST_P(AudioTest, EffectsHaveIdsAndMissingOnesAreSilent)
{
    // The looped effect is still playing when it is stopped and unloaded below.
    const int first = audio().playEffect("a.wav", true);
    const int second = audio().playEffect("a.wav", false, 2, -1, 0.5f);
    EXPECT_GT(first, 0);
    EXPECT_GT(second, first);
    EXPECT_EQ(audio().playEffect("missing.mp3"), 0);
    // Stopping twice, or with an id that was never given, has to be harmless.
    for (const int id : {first, first, 0, -1, 999})
        audio().stopEffect(id);
    audio().unloadEffect("a.wav"); // while it plays
}

TEST_P(AudioTest, APauseRightAfterTheStartHoldsThroughTheBackground)
{
    audio().playMusic("a.wav", true);
    EXPECT_TRUE(audio().isMusicPlaying());
    audio().pauseMusic();
    // Coming back may resume only what the switch itself paused, not what the game paused before.
    audio().toBackground();
    audio().toForeground();
    EXPECT_FALSE(audio().isMusicPlaying());
    audio().resumeMusic();
    EXPECT_TRUE(audio().isMusicPlaying());
    audio().stopMusic();
    // Stopped music has nothing to resume, unlike paused music.
    audio().resumeMusic();
    EXPECT_FALSE(audio().isMusicPlaying());
}

// "dummy" is SDL's driver without output; "absent" names no driver, so opening the device fails.
INSTANTIATE_TEST_SUITE_P(Devices, AudioTest, testing::Values("dummy", "absent"));

} // namespace
