#pragma once
// What a match will show is drawn once before it begins, small and out of sight: then its programs are built and its
// meshes and images are on the graphics card, and no frame of the match has to wait for them.
//
//     for (auto& id : weapons) draw_ahead(Assets::gun(...));
//     co_await until([] { return left_to_draw_ahead() == 0; });
#include <memory>

#include "engine/tree/placed.h"

namespace engine {

// Some are drawn in each frame; without a display the thing is dropped at once.
void draw_ahead(std::unique_ptr<Placed> thing);
size_t left_to_draw_ahead();

}  // namespace engine
