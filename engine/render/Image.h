// Pixels in memory, decoded from PNG or JPG. Rows go from the top down.
#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Object.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

enum class PixelFormat { RGBA8888, RGB565, A8, RGBA4444, RGB5A1 };

class Image : public Object {
public:
    static constexpr int kMaxSide = 8192;

    static RefPtr<Image> load(const std::string& file); // null when missing or broken
    static RefPtr<Image> decode(std::span<const std::uint8_t> bytes);
    static RefPtr<Image> fromPixels(int width, int height, PixelFormat format, std::vector<std::uint8_t> pixels);
    static std::optional<Size> sizeOf(const std::string& file); // without decoding it
    bool init(const std::string& file);                         // for classes that derive from this one

    int width() const { return width_; }
    int height() const { return height_; }
    PixelFormat format() const { return format_; }
    const std::vector<std::uint8_t>& pixels() const { return pixels_; } // alpha not multiplied in
    RefPtr<Image> converted(PixelFormat format) const;
    Color4 pixel(int x, int y) const; // from the top left; transparent outside
    bool savePng(const std::string& path) const;

protected:
    int width_ = 0;
    int height_ = 0;
    PixelFormat format_ = PixelFormat::RGBA8888;
    std::vector<std::uint8_t> pixels_;
};

} // namespace engine
