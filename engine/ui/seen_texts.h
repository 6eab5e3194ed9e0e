#pragma once
// Finds texts that nobody can read, for tests and tools. They turn Strokes::keeps_writings on before anything is painted;
// the game itself notes nothing.
#include <span>
#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace engine {

struct TextsThatOverlap {
    struct One {
        std::string text;
        Rect r;  // of its letters, pixels of the window
    } below, above;
};
// Those whose letters lie on one another where both are seen; a table over a text covers it, and hides nothing else.
std::vector<TextsThatOverlap> texts_that_overlap(std::span<const Controls::Painted> painted);

}  // namespace engine
