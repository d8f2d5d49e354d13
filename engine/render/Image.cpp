/*
 * Turns PNG and JPG bytes into plain rows of pixels, and converts, reads and saves them. Bytes
 * pass the header checks first and reach the SDL picture library only if their size is within
 * bounds. Decoding yields RGBA with no gaps between rows, and the other formats come about by
 * unpacking and packing pixel by pixel. Failures come back as empty results, and only loading by
 * file name also logs them.
 */
#include "engine/render/Image.h"

#include "engine/base/Log.h"
#include "engine/render/Pixels.h"
#include "engine/storage/Files.h"

#include <SDL_image.h>

#include <cstring>
#include <mutex>

namespace engine {

namespace {

using Bytes = std::span<const std::uint8_t>;

// Doesn't check the range, so callers have to. Four bytes with the top bit set come out negative,
// which the size check later refuses.
int bigEndian(Bytes bytes, std::size_t at, int count)
{
    int value = 0;
    for (int i = 0; i < count; ++i)
        value = value << 8 | bytes[at + i];
    return value;
}

bool isPng(Bytes bytes)
{
    static constexpr std::uint8_t kMagic[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    // 24 bytes reach just past the width at 16 and the height at 20, so headerSize can read both.
    return bytes.size() >= 24 && std::equal(std::begin(kMagic), std::end(kMagic), bytes.begin());
}

bool isJpg(Bytes bytes)
{
    return bytes.size() > 4 && bytes[0] == 0xff && bytes[1] == 0xd8;
}

struct PixelSize {
    int width;
    int height;
};

// The picture library reads a chunk that ends early again and again, for ever.
bool isWholePng(Bytes bytes)
{
    constexpr std::size_t frame = 12; // length, name, checksum
    constexpr std::uint32_t end = 0x49454e44; // "IEND"
    for (std::size_t at = 8; at + frame <= bytes.size();) {
        const auto length = static_cast<std::uint32_t>(bigEndian(bytes, at, 4));
        // Compares with what is left instead of adding up, so a huge length can't overflow. The
        // loop condition keeps the subtraction from going below zero.
        if (length > bytes.size() - at - frame)
            return false;
        if (static_cast<std::uint32_t>(bigEndian(bytes, at + 4, 4)) == end)
            return true;
        at += frame + length;
    }
    return false;
}

// Walks from segment to segment until one starts a frame, as only that holds the size. Gives
// nothing if the data ends first or a segment doesn't begin with 0xff.
std::optional<PixelSize> jpgSize(Bytes bytes)
{
    std::size_t at = 2;
    // A frame header is read up to its ninth byte, at + 8.
    while (at + 9 <= bytes.size() && bytes[at] == 0xff) {
        const int marker = bytes[at + 1];
        if (marker == 0xff) {
            ++at; // padding
            continue;
        }
        // These three lie within the range of frame markers but have other uses.
        const bool startsFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        // The height comes before the width in the file.
        if (startsFrame)
            return PixelSize{bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2)};
        // The length counts its own two bytes but not the marker: a length of 16 moves on by 18.
        // Each round advances, so the walk ends.
        at += 2 + static_cast<std::size_t>(bigEndian(bytes, at + 2, 2));
    }
    return {};
}

// Read before decoding, so that a small file cannot ask for gigabytes.
std::optional<PixelSize> headerSize(Bytes bytes)
{
    std::optional<PixelSize> size;
    if (isPng(bytes))
        size = PixelSize{bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4)};
    else if (isJpg(bytes))
        size = jpgSize(bytes);
    const auto sound = [](int side) { return side > 0 && side <= Image::kMaxSide; };
    return size && sound(size->width) && sound(size->height) ? size : std::nullopt;
}

// Spreads the range so that the highest value becomes 255: with 5 bits, 31 gives 255 and 16 gives
// 131.
std::uint8_t widen(int value, int bits)
{
    return static_cast<std::uint8_t>(value * 255 / ((1 << bits) - 1));
}

// Adding 127 rounds to the nearest step, so a widened value returns to itself: 131 gives (131 * 31
// + 127) / 255 = 16.
int narrow(std::uint8_t value, int bits)
{
    return (value * ((1 << bits) - 1) + 127) / 255;
}

} // namespace

std::optional<Pixels> decodePicture(std::span<const std::uint8_t> bytes)
{
    if (!headerSize(bytes) || (isPng(bytes) && !isWholePng(bytes)))
        return {};
    static std::once_flag once;
    // Pictures may be decoded on several threads, but the library is to be set up once.
    std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); });

    // The stream reads the bytes in place, so they must stay until decoding is done. The loaders
    // leave it open, hence the close, which comes before the check so that a failure doesn't leak
    // it.
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    SDL_Surface* decoded = isPng(bytes) ? IMG_LoadPNG_RW(stream) : IMG_LoadJPG_RW(stream);
    SDL_RWclose(stream);
    if (!decoded)
        return {};
    SDL_Surface* surface = decoded;
    // RGBA32 means the bytes r, g, b, a in memory on every platform, as the pixel functions
    // expect.
    if (decoded->format->format != SDL_PIXELFORMAT_RGBA32) {
        surface = SDL_ConvertSurfaceFormat(decoded, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(decoded);
    }
    if (!surface)
        return {};

    Pixels pixels{surface->w, surface->h, {}};
    const std::size_t row = static_cast<std::size_t>(surface->w) * 4;
    pixels.rgba.reserve(row * static_cast<std::size_t>(surface->h));
    for (int y = 0; y < surface->h; ++y) {
        // A surface row may be longer than its pixels, so rows are copied one by one without their
        // padding.
        const auto* line = static_cast<const std::uint8_t*>(surface->pixels) + surface->pitch * y;
        pixels.rgba.insert(pixels.rgba.end(), line, line + row);
    }
    SDL_FreeSurface(surface);
    return pixels;
}

Color4 unpackPixel(const std::uint8_t* from, PixelFormat format)
{
    if (format == PixelFormat::RGBA8888)
        return {from[0], from[1], from[2], from[3]};
    if (format == PixelFormat::A8)
        return {255, 255, 255, from[0]};
    std::uint16_t v;
    // Copied because the address may be odd. packPixel writes in the same native byte order, so
    // the two must change together.
    std::memcpy(&v, from, 2);
    switch (format) {
    case PixelFormat::RGB565:
        return {widen(v >> 11, 5), widen(v >> 5 & 63, 6), widen(v & 31, 5), 255};
    case PixelFormat::RGBA4444:
        return {widen(v >> 12, 4), widen(v >> 8 & 15, 4), widen(v >> 4 & 15, 4), widen(v & 15, 4)};
    default:
        return {widen(v >> 11, 5), widen(v >> 6 & 31, 5), widen(v >> 1 & 31, 5), widen(v & 1, 1)};
    }
}

// Drops what the format can't hold: A8 keeps only alpha and reads back as white, RGB565 loses
// alpha and reads back as opaque.
void packPixel(std::uint8_t* to, PixelFormat format, Color4 c)
{
    int v = 0;
    switch (format) {
    case PixelFormat::RGBA8888:
        to[0] = c.r, to[1] = c.g, to[2] = c.b, to[3] = c.a;
        return;
    case PixelFormat::A8:
        to[0] = c.a;
        return;
    case PixelFormat::RGB565:
        v = narrow(c.r, 5) << 11 | narrow(c.g, 6) << 5 | narrow(c.b, 5);
        break;
    case PixelFormat::RGBA4444:
        v = narrow(c.r, 4) << 12 | narrow(c.g, 4) << 8 | narrow(c.b, 4) << 4 | narrow(c.a, 4);
        break;
    case PixelFormat::RGB5A1:
        v = narrow(c.r, 5) << 11 | narrow(c.g, 5) << 6 | narrow(c.b, 5) << 1 | narrow(c.a, 1);
        break;
    }
    const auto packed = static_cast<std::uint16_t>(v);
    std::memcpy(to, &packed, 2);
}

RefPtr<Image> Image::load(const std::string& file)
{
    return makeInit<Image>(file);
}

// The fields change only after a successful decode, so a failure leaves the image as it was.
bool Image::init(const std::string& file)
{
    const auto bytes = files().read(file);
    auto pixels = bytes ? decodePicture(*bytes) : std::nullopt;
    if (!pixels) {
        log(LogLevel::Warning, "picture", (bytes ? "broken: " : "missing: ") + file);
        return false;
    }
    width_ = pixels->width;
    height_ = pixels->height;
    format_ = PixelFormat::RGBA8888;
    pixels_ = std::move(pixels->rgba);
    return true;
}

RefPtr<Image> Image::decode(std::span<const std::uint8_t> bytes)
{
    auto pixels = decodePicture(bytes);
    if (!pixels)
        return nullptr;
    return fromPixels(pixels->width, pixels->height, PixelFormat::RGBA8888, std::move(pixels->rgba));
}

// The one gate for raw pixels: the data must fit the size exactly, so a 2 by 3 picture in RGB565
// needs 12 bytes. Later reads count on this and don't check the length again.
RefPtr<Image> Image::fromPixels(int width, int height, PixelFormat format, std::vector<std::uint8_t> pixels)
{
    if (width <= 0 || height <= 0 || width > kMaxSide || height > kMaxSide)
        return nullptr;
    if (pixels.size() != static_cast<std::size_t>(width) * height * bytesPerPixel(format))
        return nullptr;
    auto image = make<Image>();
    image->width_ = width;
    image->height_ = height;
    image->format_ = format;
    image->pixels_ = std::move(pixels);
    return image;
}

// Reads the file but only looks at its header, so a picture with a damaged body can still report a
// size.
std::optional<Size> Image::sizeOf(const std::string& file)
{
    const auto bytes = files().read(file);
    const auto size = bytes ? headerSize(*bytes) : std::nullopt;
    if (!size)
        return {};
    return Size{static_cast<float>(size->width), static_cast<float>(size->height)};
}

// Always gives a separate image, even for the same format, and leaves this one unchanged.
RefPtr<Image> Image::converted(PixelFormat format) const
{
    if (format == format_)
        return fromPixels(width_, height_, format_, pixels_);
    const int from = bytesPerPixel(format_), to = bytesPerPixel(format);
    const std::size_t count = static_cast<std::size_t>(width_) * height_;
    std::vector<std::uint8_t> pixels(count * to);
    for (std::size_t i = 0; i < count; ++i)
        packPixel(&pixels[i * to], format, unpackPixel(&pixels_[i * from], format_));
    return fromPixels(width_, height_, format, std::move(pixels));
}

// Outside the picture the answer is transparent black, so callers may probe past the edges.
Color4 Image::pixel(int x, int y) const
{
    if (x < 0 || y < 0 || x >= width_ || y >= height_)
        return {0, 0, 0, 0};
    return unpackPixel(&pixels_[(static_cast<std::size_t>(y) * width_ + x) * bytesPerPixel(format_)], format_);
}

bool Image::savePng(const std::string& path) const
{
    const auto rgba = converted(PixelFormat::RGBA8888);
    if (!rgba)
        return false;
    // The surface borrows the pixels, so the converted image has to live until the file is
    // written. Freeing the surface leaves them alone and accepts null.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        rgba->pixels_.data(), width_, height_, 32, width_ * 4, SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    SDL_FreeSurface(surface);
    return saved;
}

} // namespace engine
