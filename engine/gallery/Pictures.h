// The gallery's own small pictures, drawn in code, known to the texture cache by the names below.
#pragma once

namespace gallery {

inline constexpr const char* kBall = "ball"; // 64 x 64
inline constexpr const char* kStar = "star"; // 96 x 96
inline constexpr const char* kArrow = "arrow"; // 64 x 64, points to the top right: shows every flip
inline constexpr const char* kPanel = "panel"; // 48 x 48, corners of 16
inline constexpr const char* kPressed = "panel-pressed";
inline constexpr const char* kDisabled = "panel-disabled";
inline constexpr const char* kTiles = "tiles"; // 12 x 10: no power of two
inline constexpr const char* kDot = "dot"; // 1 x 1, white
inline constexpr const char* kBar = "bar"; // 200 x 24
inline constexpr const char* kHills = "hills"; // 400 x 120, repeats sideways
inline constexpr const char* kBitmapFont = "digits.fnt";
inline constexpr const char* kFigure = "gallery.csb";

void makePictures(); // and the two files above, in the writable folder

} // namespace gallery
