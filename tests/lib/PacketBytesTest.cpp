/*
 * Checks that fields packed without gaps by PacketWriter come back from PacketReader by byte
 * offset, and that a read past the end gives zero or an empty result.
 */
#include "lib/PacketReader.h"
#include "lib/PacketWriter.h"

namespace {

#pragma pack(push, 1)
struct Stack {
    std::int32_t item;
    std::int16_t count;
};
#pragma pack(pop)

TEST(PacketBytes, WhatIsWrittenIsReadBack)
{
    PacketWriter out;
    out.u8(200).i16(-2).i64(-5'000'000'000).f32(1.5f).text("Zoë", 4).put(Stack{7, 9});
    ASSERT_EQ(out.size(), 1u + 2 + 8 + 4 + 4 + 6);

    const PacketReader in(out.data(), out.size());
    EXPECT_EQ(in.u8(0), 200);
    EXPECT_EQ(in.i16(1), -2);
    EXPECT_EQ(in.i64(3), -5'000'000'000);
    EXPECT_EQ(in.f32(11), 1.5f);
    // The offset is 1 + 2 + 8 + 4 = 15. In UTF-8 the name fills its four bytes exactly, and still
    // loses its last letter.
    EXPECT_EQ(in.text(15, 4), "Zo") << "a letter of two bytes is not cut in half";
    EXPECT_EQ(in.at<Stack>(19).count, 9);
}

TEST(PacketBytes, NothingIsReadPastTheEnd)
{
    const char bytes[] = {3, 1, 0, 0, 0, 5, 0, 2, 0, 0};
    const PacketReader in(bytes, sizeof bytes);
    EXPECT_EQ(in.i32(7), 0);
    // Adding four to this offset wraps round to 2, which looks like a valid end.
    EXPECT_EQ(in.i32(static_cast<std::size_t>(-2)), 0);
    EXPECT_EQ(in.text(50, 8), "");
    EXPECT_EQ(PacketReader("abc", 3).text(1, 100), "bc");
    // One six-byte record fills bytes 1 to 6; the three bytes left are too few for another.
    EXPECT_EQ(in.records<Stack>(0, 1, 50).size(), 1u) << "three are announced, one is there";
    EXPECT_EQ(in.records<Stack>(0, 1, 0).size(), 0u);
    EXPECT_EQ(in.records<Stack>(0, 99, 50).size(), 0u);
    const std::int32_t negative = -1;
    EXPECT_EQ((PacketReader(&negative, 4).records<char, std::int32_t>(0, 0, 9).size()), 0u);
}

}
