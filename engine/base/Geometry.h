// Points, sizes, rectangles, affine transforms and colours. Lengths are design points, y goes up.
#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

namespace engine {

struct Point {
    float x = 0;
    float y = 0;

    Point operator+(Point o) const { return {x + o.x, y + o.y}; }
    Point operator-(Point o) const { return {x - o.x, y - o.y}; }
    Point operator*(float f) const { return {x * f, y * f}; }
    Point& operator+=(Point o) { return *this = *this + o; }
    // Compares exactly, without tolerance, so two positions reached by different sums may differ;
    // a NaN equals nothing.
    bool operator==(const Point&) const = default;
    float length() const;
    float distance(Point o) const { return (*this - o).length(); }
};

struct Size {
    float width = 0;
    float height = 0;

    bool operator==(const Size&) const = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    bool operator==(const Rect&) const = default;
    Point origin() const { return {x, y}; }
    Size size() const { return {width, height}; }
    float right() const { return x + width; }
    float top() const { return y + height; }
    // All four edges belong to the rectangle: one at 0 with width 10 contains x = 0 and x = 10. A
    // point on the border of two neighbours is in both.
    bool contains(Point p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
    bool intersects(const Rect& o) const
    {
        // Touching counts: x ranges 0..10 and 10..15 overlap, since 0 <= 15 and 10 <= 10.
        return x <= o.right() && o.x <= right() && y <= o.top() && o.y <= top();
    }
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Affine {
    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float tx = 0;
    float ty = 0;

    bool operator==(const Affine&) const = default;
    Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rect apply(const Rect& r) const; // the box around the transformed corners
    Affine inverse() const;          // identity when there is none
};

// First `inner`, then `outer`.
inline Affine operator*(const Affine& outer, const Affine& inner)
{
    // The inner translation passes through the outer matrix. With an outer scale of 2 and an inner
    // move of 3, tx is 6; the other way round it stays 3.
    return {outer.a * inner.a + outer.c * inner.b, outer.b * inner.a + outer.d * inner.b,
        outer.a * inner.c + outer.c * inner.d, outer.b * inner.c + outer.d * inner.d,
        outer.a * inner.tx + outer.c * inner.ty + outer.tx, outer.b * inner.tx + outer.d * inner.ty + outer.ty};
}

// Skewed and scaled, then turned (degrees, clockwise), then moved.
inline Affine placed(Point position, Point scale, float rotation, Point skew)
{
    constexpr float kRadians = std::numbers::pi_v<float> / 180;
    Affine t = {scale.x, 0, 0, scale.y, position.x, position.y};
    if (skew.x != 0 || skew.y != 0) {
        // Each shear is multiplied by the scale of its own source axis: skew.x = 45 with scale.y =
        // 2 gives c = 2, so (0, 1) lands on (2, 2).
        t.b = std::tan(skew.y * kRadians) * scale.x;
        t.c = std::tan(skew.x * kRadians) * scale.y;
    }
    // Without rotation the entries stay free of rounding from sine and cosine.
    if (rotation == 0)
        return t;
    const float c = std::cos(rotation * kRadians);
    const float s = std::sin(rotation * kRadians);
    // Turns only the four matrix entries; the position is added afterwards and must not turn. For
    // 90 degrees and no scaling, a = 0 and b = -1, so (1, 0) goes to (0, -1): clockwise with y up.
    return {c * t.a + s * t.b, c * t.b - s * t.a, c * t.c + s * t.d, c * t.d - s * t.c, t.tx, t.ty};
}

struct Color3 {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;

    bool operator==(const Color3&) const = default;
};

struct Color4 {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;

    bool operator==(const Color4&) const = default;
    Color3 rgb() const { return {r, g, b}; }
};

} // namespace engine
