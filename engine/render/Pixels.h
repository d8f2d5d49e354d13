// Decoded pixels as plain memory: what worker threads may handle, unlike images, whose count belongs to one thread.
#pragma once

#include "engine/render/Image.h"

namespace engine {

struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba; // alpha not multiplied in, rows from the top
};

std::optional<Pixels> decodePicture(std::span<const std::uint8_t> bytes);

Color4 unpackPixel(const std::uint8_t* from, PixelFormat format);
void packPixel(std::uint8_t* to, PixelFormat format, Color4 color);
constexpr int bytesPerPixel(PixelFormat format)
{
    return format == PixelFormat::RGBA8888 ? 4 : format == PixelFormat::A8 ? 1 : 2;
}

constexpr std::uint8_t multiply(std::uint8_t a, std::uint8_t b)
{
    return static_cast<std::uint8_t>((a * b + 127) / 255);
}
constexpr Color4 premultiplied(Color4 c)
{
    return {multiply(c.r, c.a), multiply(c.g, c.a), multiply(c.b, c.a), c.a};
}
constexpr Color4 premultiplied(Color3 c, std::uint8_t opacity)
{
    return premultiplied(Color4{c.r, c.g, c.b, opacity});
}

} // namespace engine
