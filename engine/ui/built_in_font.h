#pragma once
// The face that serves until the game's own is loaded, and for letters that it lacks. Made into source by the
// build.
#include <cstddef>
#include <span>

namespace engine {
std::span<const std::byte> built_in_font();
}
