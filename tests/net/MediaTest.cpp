/*
 * Checks the texts and sounds a player meets, against files in a temporary folder or the sample.
 * The fixture renews the engine's services around each test and records the messages shown to the
 * user. Texts are loaded into a StringManager of the test's own, while the sound test works on the
 * shared SoundManager, whose switches must be put back.
 */
#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/storage/Files.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"

#include "TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

class Media : public testing::Test {
protected:
    Media()
    {
        engine::resetServices();
        engine::setHost(&device);
        engine::files().setPackageRoot(folder / "");
    }
    ~Media() override
    {
        // The switches are turned on again for the next test, before the services are renewed.
        sounds().soundBGMOnOff(true);
        sounds().soundEFFOnOff(true);
        engine::setHost(nullptr);
        engine::resetServices();
    }
    TemporaryFolder folder;
    engine::RecordingHost device;
};

TEST_F(Media, TextsOfBothFilesShareOneTable)
{
    StringManager strings;
    strings.setLocale("en");
    folder.write("Kelda/en/data/String.xml", "<Root><t n='a' v='A'/><t n='a' v='B'/><t n='ui.x' v='old'/></Root>");
    folder.write("Kelda/en/data/uiString.xml", "<Root><t n='x' v='new'/><t n='empty'/></Root>");
    strings.loadLocale();
    // A later entry of the same name wins. Names from uiString.xml are stored with "ui." in front,
    // so "x" alone is unknown and reads as "", while an entry without a value still exists.
    EXPECT_STREQ(strings.getStringValue("a"), "B");
    EXPECT_STREQ(strings.getStringValue("ui.x"), "new");
    EXPECT_STREQ(strings.getStringValue("x"), "");
    EXPECT_TRUE(strings.IsStringValue("ui.empty"));
    EXPECT_FALSE(strings.IsStringValue("x"));

    // Loading String.xml once more lays its entries over the table, and "ui.x" is back to "old".
    strings.initData("Kelda/en/data/String.xml", false);
    EXPECT_STREQ(strings.getStringValue("ui.x"), "old");
    strings.initData("missing.xml", true);
    ASSERT_EQ(device.messages.size(), 1u);
    EXPECT_EQ(device.messages[0].title, "missing.xml");
    // Just the locale folder after the first one is exchanged; a later "ko" stays, and so does a
    // path without a locale.
    EXPECT_EQ(strings.convertLocaleFilePath("Kelda/ko/a/ko/b.png"), "Kelda/en/a/ko/b.png");
    EXPECT_EQ(strings.convertLocaleFilePath("Kelda/a.png"), "Kelda/a.png");
}

TEST_F(Media, TextHelpers)
{
    std::vector<std::string> parts;
    StringManager::getStringArray("a::bc:", parts);
    // Empty parts are left out, but in the list of integers a part that is no number becomes 0.
    EXPECT_EQ(parts, (std::vector<std::string>{"a", "bc"}));
    std::vector<int> numbers;
    StringManager::getIntegerArray("12:x:-3", numbers);
    EXPECT_EQ(numbers, (std::vector<int>{12, 0, -3}));

    std::string before, inside, after;
    // Without an opening bracket the whole text is "before"; without a closing one the rest is
    // "inside".
    for (const auto& [source, result] : {std::pair{"a [b] c", "a |b| c"}, {"abc", "abc||"}, {"a[bc", "a|bc|"}}) {
        StringManager::devideString(source, before, inside, after, '[', ']');
        EXPECT_EQ(before + "|" + inside + "|" + after, result);
    }
    for (const auto& [digits, shown] : {std::pair{"1234567", "1,234,567"}, {"123", "123"}, {"", ""}})
        EXPECT_EQ(StringManager::createWithCommaFormat(digits), shown);

    const struct {
        const char* text;
        // Korean and Chinese characters pass, and so does the single byte E3. Line breaks, double
        // quotes, the curly apostrophe and the emoji are refused. Empty text depends on the second
        // argument.
        bool isUsable;
    } names[] = {{nullptr, false}, {"", false}, {"Ann", true}, {"한국 日本", true}, {"a\nb", false}, {"\"a", false},
        {"a\u2019s", false}, {"hi\U0001F600", false}, {"\xE3", true}};
    for (const auto& c : names)
        EXPECT_EQ(StringManager::getUsableString(c.text, false), c.isUsable) << (c.text ? c.text : "null");
    EXPECT_TRUE(StringManager::getUsableString("", true));
}

TEST_F(Media, SwitchesHoldForWhatIsPlayedLater)
{
    engine::files().setPackageRoot(sampleFolder() + "/res");
    SoundManager& sound = *SoundManager::getSoundManager();
    sound.soundEFFOnOff(false);
    // Three results to tell apart: -1 while effects are off, a positive number for a sound that
    // plays, 0 for an unknown effect.
    EXPECT_EQ(sound.playEffect(SoundManager::BUTTON_TOUCH), -1);
    sound.soundEFFOnOff(true);
    EXPECT_GT(sound.playEffect(SoundManager::BUTTON_TOUCH), 0);
    EXPECT_EQ(sound.playEffect(static_cast<SoundManager::ZYR_SOUND_EFFECT>(16)), 0);

    sound.soundBGMOnOff(false);
    // While music is off the track and its volume are remembered, so switching it on starts the
    // track without another playBGM.
    sound.playBGM(SoundManager::BGM_MAIN, 0.5f);
    EXPECT_FALSE(engine::audio().isMusicPlaying());
    EXPECT_EQ(sound.getVolumeBGM(), 0.5f);
    sound.soundBGMOnOff(true);
    EXPECT_TRUE(engine::audio().isMusicPlaying());
    sound.playBGM(static_cast<SoundManager::ZYR_SOUND_BGM>(4));
    EXPECT_TRUE(engine::audio().isMusicPlaying()) << "an unknown track changes nothing";
    sound.stopBGM();
    EXPECT_FALSE(engine::audio().isMusicPlaying());
}

}
