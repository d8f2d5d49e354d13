/*
 * These tests cover the texture cache, its asynchronous loading, sprites that take their size from
 * a texture, and the decoding and conversion of pictures. A fixture writes a 4 by 2 picture and an
 * unreadable one into a temporary folder and makes that folder the search path. Asynchronous
 * answers arrive while frames run, so the tests collect them as text, pump frames until enough
 * have come, and compare the sorted list.
 */
#include "EngineTest.h"
#include "TemporaryFolder.h"
#include "engine/render/Pixels.h"
#include "engine/render/Sprite.h"
#include "engine/storage/Files.h"

#include <thread>

using namespace engine;

namespace {

// One colour throughout, with four bytes per pixel in the order r, g, b, a. The tests tell
// pictures apart by their width.
RefPtr<Image> plain(int width, int height, Color4 color = {})
{
    std::vector<std::uint8_t> bytes;
    for (int i = 0; i < width * height; ++i)
        bytes.insert(bytes.end(), {color.r, color.g, color.b, color.a});
    return Image::fromPixels(width, height, PixelFormat::RGBA8888, std::move(bytes));
}

class TextureTest : public EngineTest {
protected:
    // The folder has to be known to files() before a test loads by short name; the pictures
    // themselves are written through full paths.
    TextureTest()
    {
        files().setWritableFolder(folder / "");
        files().setSearchPaths({folder / ""});
        plain(4, 2)->savePng(folder / "a.png");
        folder.write("broken.png", "no picture");
    }

    // Notes the answer as "a.png 4", name and width, or as "a.png none" when there is no texture.
    // A target ties the request to an object's life; null ties it to nothing.
    void load(const std::string& name, Trackable* target = nullptr)
    {
        textures().loadAsync(
            name,
            [this](const std::string& loaded, Texture* texture) {
                answers.push_back(
                    loaded + (texture ? " " + std::to_string(static_cast<int>(texture->size().width)) : " none"));
            },
            target);
    }

    // Gives up after 2000 rounds of at least a millisecond, so a lost answer makes the comparison
    // fail rather than hang the test.
    void waitFor(std::size_t count)
    {
        for (int i = 0; i < 2000 && answers.size() < count; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            frame(0);
        }
        // One more frame lets a surplus answer show up. Sorting follows because the order in which
        // loads finish is not fixed.
        frame(0);
        std::sort(answers.begin(), answers.end());
    }

    TemporaryFolder folder;
    std::vector<std::string> answers;
};

// The picture library would read some of these for ever.
TEST(Picture, ThatEndsTooEarlyIsNone)
{
    const TemporaryFolder folder;
    const auto image = Image::fromPixels(4, 4, PixelFormat::RGBA8888, std::vector<std::uint8_t>(64, 9));
    ASSERT_TRUE(image->savePng(folder / "whole.png"));
    const auto whole = files().read(folder / "whole.png").value();
    EXPECT_TRUE(decodePicture(whole));
    // Tries each proper beginning of the file, from no bytes at all to all but the last one.
    for (std::size_t size = 0; size < whole.size(); ++size)
        EXPECT_FALSE(decodePicture(std::span(whole).first(size))) << size;
}

TEST_F(TextureTest, EveryRequestIsAnsweredOnceWhateverHappens)
{
    for (const char* name : {"a.png", "a.png", "missing.png", "broken.png"})
        load(name);
    textures().load("a.png"); // cached meanwhile
    load("a.png");
    {
        // The node dies at the end of this block, before a frame has run, so its request must stay
        // without an answer. Five of the six requests remain.
        auto gone = Node::create();
        load("a.png", gone);
    }
    EXPECT_TRUE(answers.empty()) << "never from inside the call";
    waitFor(5);
    EXPECT_EQ(
        answers, (std::vector<std::string>{"a.png 4", "a.png 4", "a.png 4", "broken.png none", "missing.png none"}));
    // The repeated requests share one texture, and the two failures leave no entry behind.
    EXPECT_EQ(textures().count(), 1u);

    answers.clear();
    load("a.png"); // cached, but nobody holds it
    // The request is still waiting for its frame here, and clearing the cache must not turn its
    // answer into "none".
    textures().removeUnused();
    frame(0);
    EXPECT_EQ(answers, std::vector<std::string>{"a.png 4"});

    answers.clear();
    load("a.png");
    load("broken.png");
    // Drops both waiting requests; one made afterwards still gets through.
    textures().cancelAsync();
    load("missing.png");
    waitFor(1);
    EXPECT_EQ(answers, std::vector<std::string>{"missing.png none"});
}

TEST_F(TextureTest, TheCacheSharesPicturesAndSeesReplacedDownloads)
{
    const RefPtr<Texture> first = textures().load("a.png");
    EXPECT_EQ(textures().find(folder / "a.png"), first.get()) << "short name and full path are one";
    EXPECT_EQ(textures().load("a.png"), first.get());

    plain(8, 2)->savePng(folder / "a.png");
    files().purgeLookup();
    EXPECT_EQ(textures().load("a.png")->size().width, 8);
    EXPECT_EQ(first->size().width, 4) << "who shows the old one keeps it";

    // This entry is one pixel wide while the file on disk is eight wide, so the width shows which
    // of them load() returned.
    textures().put("a.png", plain(1, 1));
    EXPECT_EQ(textures().load("a.png")->size().width, 1) << "the game's own keys come first";
    const auto user = Sprite::create("a.png");
    // The sprite holds the one-pixel texture. The eight-wide one has no holder left and goes.
    textures().removeUnused();
    EXPECT_EQ(textures().count(), 1u);
}

TEST_F(TextureTest, SpritesHaveTheirSizeWithoutAContext)
{
    auto sprite = Sprite::create("a.png");
    EXPECT_EQ(sprite->contentSize(), (Size{4, 2}));
    sprite->setBlend(Blend::additive());
    // A failed load changes neither size nor blend, while the successful one further down resets
    // both, even after setRect() has set a size larger than the picture.
    EXPECT_FALSE(sprite->load("missing.png"));
    EXPECT_EQ(sprite->contentSize(), (Size{4, 2}));
    EXPECT_EQ(sprite->blend(), Blend::additive());
    sprite->setRect({0, 0, 100, 50});
    EXPECT_EQ(sprite->contentSize(), (Size{100, 50}));
    ASSERT_TRUE(sprite->load("a.png"));
    EXPECT_EQ(sprite->contentSize(), (Size{4, 2}));
    EXPECT_EQ(sprite->blend(), Blend{});
    EXPECT_TRUE(Sprite::create("missing.png"));
    EXPECT_FALSE(Sprite::createWithFrame("missing"));
}

TEST_F(TextureTest, ImagesKeepTheirColoursInEveryFormat)
{
    // Each channel is at 0 or 255, values that survive the loss of bits in the smaller formats
    // unchanged.
    const auto image = plain(1, 1, {255, 0, 255, 255});
    for (const auto format : {PixelFormat::RGB565, PixelFormat::RGBA4444, PixelFormat::RGB5A1, PixelFormat::RGBA8888})
        EXPECT_EQ(image->converted(format)->pixel(0, 0), (Color4{255, 0, 255, 255})) << static_cast<int>(format);
    EXPECT_EQ(image->converted(PixelFormat::A8)->pixel(0, 0), Color4{});
    // A position outside the picture reads as transparent.
    EXPECT_EQ(image->pixel(1, 0).a, 0);
    EXPECT_EQ(Image::sizeOf("a.png"), (Size{4, 2}));
}

TEST_F(TextureTest, AHeaderThatAsksForGigabytesIsRefused)
{
    std::string bytes = folder.read("a.png");
    // A PNG file keeps its width at byte 16 and its height at byte 20, high byte first. Both
    // become 65535, which at four bytes per pixel would need about 17 gigabytes. The length 8 is
    // given because the text contains zero bytes.
    bytes.replace(16, 8, std::string("\x00\x00\xff\xff\x00\x00\xff\xff", 8));
    folder.write("huge.png", bytes);
    EXPECT_FALSE(Image::sizeOf("huge.png"));
    EXPECT_FALSE(Image::load("huge.png"));
    // Twenty bytes end after the width and before the height.
    folder.write("cut.png", bytes.substr(0, 20));
    EXPECT_FALSE(Image::load("cut.png"));
}

} // namespace
