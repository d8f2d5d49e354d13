#include "net/ST_ChatMsgData.h"

namespace {

// Where the text that ends a message begins; without one, the whole size.
struct Layout {
    std::uint8_t textOffset = 0;
    std::uint8_t size = 0;
};

constexpr Layout kLayouts[] = {
    {}, {45}, {85}, {45}, {13}, {45}, {13}, {45}, // 0 to 7
    {14}, {7}, {0, 8}, {37}, {14}, {14}, {17}, {17}, // 8 to 15
    {53}, {15}, {14}, {14}, {17}, {14}, {14}, {14}, // 16 to 23
    {17}, {15}, {0, 7}, {0, 71}, {6}, {0, 6}, {0, 6}, {18}, {41}, // 24 to 32
};

}

std::uint16_t ST_ChatMsgData::GetSize() const
{
    if (kind >= std::size(kLayouts))
        return 0;
    const Layout& layout = kLayouts[kind];
    if (layout.textOffset == 0)
        return layout.size;
    const std::size_t length = PacketReader(this, sizeof *this).text(layout.textOffset, sizeof *this).size();
    return static_cast<std::uint16_t>(std::min(layout.textOffset + length + 1, sizeof *this));
}
