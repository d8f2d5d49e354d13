// Writes a file beside its place and moves it there, so that a crash leaves the old one or the new one.
#pragma once

#include <string>
#include <string_view>

namespace engine {

enum class Access { Normal, OwnerOnly }; // owner-only ones also reach the disk before they count

bool writeWholeFile(const std::string& path, std::string_view bytes, Access access = Access::Normal);

// A file that can't be read makes room for a new one and is kept beside it. False when there is none.
bool putAside(const std::string& path);

} // namespace engine
