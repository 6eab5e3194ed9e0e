#pragma once
// The face that is used until the game's own is loaded, and for letters that the game's lacks. The build makes its
// source.
#include <cstddef>
#include <span>

namespace engine {
std::span<const std::byte> built_in_font();
}
