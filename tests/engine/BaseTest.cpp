/*
 * Covers the engine's basics: when objects die, what a seed fixes, and how text, time and
 * transforms treat odd input. Dropped objects wait in a queue until Object::destroyDropped, which
 * these tests call by hand in place of the end of a frame. The other tests are independent of each
 * other and call plain functions.
 */
#include "engine/base/Clock.h"
#include "engine/base/Geometry.h"
#include "engine/base/Object.h"
#include "engine/base/Random.h"
#include "engine/base/Utf8.h"

#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Reports its destruction through onDeath, which runs while the object is being destroyed.
struct Probe : Object {
    std::function<void()> onDeath;
    ~Probe() override
    {
        if (onDeath)
            onDeath();
    }
};

// Keeps a reference to the log, so the log has to outlive every probe that carries the mark.
std::function<void()> note(std::string& log, char mark)
{
    return [&log, mark] { log += mark; };
}

TEST(ObjectTest, DroppedObjectsDieInOrderAtTheEndOfTheFrame)
{
    std::string log;
    auto a = make<Probe>(), b = make<Probe>(), inner = make<Probe>();
    // The closure holds the only reference to inner and needs mutable to drop it. That happens
    // during the drain, after b is already queued, so the order is a, b, i.
    a->onDeath = [&, inner = std::move(inner)]() mutable {
        log += 'a';
        inner->onDeath = note(log, 'i');
        inner = nullptr; // dropped by a destructor: goes in the same drain
    };
    b->onDeath = note(log, 'b');
    const WeakPtr<Probe> weak = a;
    a = nullptr;
    b = nullptr;
    EXPECT_EQ(log, "");
    EXPECT_TRUE(weak.get()) << "whole until the frame ends";
    EXPECT_FALSE(weak.callable()) << "but nobody calls it any more";
    Object::destroyDropped();
    EXPECT_EQ(log, "abi");
    EXPECT_FALSE(weak.get());
}

TEST(ObjectTest, TakingAReferenceAgainSavesADroppedObject)
{
    std::string log;
    auto object = make<Probe>();
    object->onDeath = note(log, 'x');
    // The bare pointer stays good after the drop because the object isn't destroyed before the
    // drain; a reference taken by then brings it back.
    Probe* raw = object;
    object = nullptr;
    object = raw;
    Object::destroyDropped();
    EXPECT_EQ(log, "");
    EXPECT_TRUE(WeakPtr<Probe>(raw).callable());
    object = nullptr;
    Object::destroyDropped();
    EXPECT_EQ(log, "x");
}

TEST(ObjectTest, ADestructorMayHandOutReferencesToItself)
{
    int deaths = 0;
    auto object = make<Probe>();
    // Captured as a bare pointer, since a counted one would keep the object alive for ever. The
    // reference taken inside goes from none to one and back, which must not queue the object a
    // second time; the second drain would show it.
    object->onDeath = [&, raw = object.get()] {
        ++deaths;
        const RefPtr<Object> again = raw;
    };
    object = nullptr;
    Object::destroyDropped();
    Object::destroyDropped();
    EXPECT_EQ(deaths, 1);
}

// Else every launch would bring the same drops and shops.
TEST(RandomTest, TheSeedHoldsForTheGamesRules)
{
    // The draws are read from lrand48 directly, so seedRandom has to seed that very generator.
    seedRandom(1);
    const long first = ::lrand48();
    seedRandom(2);
    EXPECT_NE(::lrand48(), first);
    seedRandom(1);
    EXPECT_EQ(::lrand48(), first);
}

TEST(Utf8Test, BrokenBytesCountOneEachAndNeverRunPastTheEnd)
{
    struct Case {
        const char* name;
        std::string text;
        std::size_t length;
    };
    // A sequence that is cut off, overlong, a surrogate or beyond U+10FFFF counts one for each
    // byte: "a" with two bytes of a cut character gives 3. Taking the whole text returns it
    // unchanged, broken bytes included.
    for (const Case& c : {Case{"plain", "abc", 3}, Case{"korean", "한글", 2}, Case{"four bytes", "😀a", 2},
             Case{"cut off", "a\xE2\x82", 3}, Case{"overlong", "\xC0\x80", 2}, Case{"surrogate", "\xED\xA0\x80", 3},
             Case{"stray", "\x80\xFF", 2}, Case{"beyond the last", "\xF4\x90\x80\x80", 4}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(utf8::length(c.text), c.length);
        EXPECT_EQ(utf8::substring(c.text, 0), c.text);
    }
    EXPECT_EQ(utf8::substring("가나다라", 1, 2), "나다");
    EXPECT_EQ(utf8::fromUtf16(utf8::toUtf16("a한😀")), "a한😀");
    // The space ends the hex escape. The high surrogate has no partner and becomes U+FFFD, while
    // the text after it survives.
    EXPECT_EQ(utf8::fromUtf16(u"\xD83D x"), "\uFFFD x");
}

TEST(ClockTest, AZoneThatChangesWhileRunningIsHonoured)
{
    ::setenv("TZ", "UTC0", 1);
    EXPECT_EQ(toLocalTime(0).tm_hour, 0);
    ::setenv("TZ", "KST-9", 1);
    // In TZ the sign is reversed, so KST-9 is nine hours ahead of UTC. The zone has to be read
    // again on each call, or the hour would still be 0.
    const std::tm local = toLocalTime(0);
    EXPECT_EQ(local.tm_hour, 9);
    EXPECT_EQ(fromLocalTime(local), 0);
    ::unsetenv("TZ");
}

TEST(AffineTest, InverseUndoesAndAFlatOneIsHarmless)
{
    // The determinant is 0.8 * 1.6 + 0.6 * 1.2 = 2, so an inverse exists; the flat one below has 0
    // and yields the default Affine.
    const Affine t = {0.8f, 0.6f, -1.2f, 1.6f, 30, -7};
    const Point back = t.inverse().apply(t.apply(Point{12, 34}));
    EXPECT_NEAR(back.x, 12, 1e-4);
    EXPECT_NEAR(back.y, 34, 1e-4);
    EXPECT_EQ((Affine{0, 0, 0, 0, 5, 5}.inverse()), Affine{});
}

} // namespace
