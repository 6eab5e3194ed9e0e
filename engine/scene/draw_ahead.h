#pragma once
// What a match will show is drawn once before it begins, small and out of sight: then its programs are built
// and its meshes and images are on the graphics card, and nothing holds up the frame that needs it first.
//
//     for (auto& id : weapons) draw_ahead(Assets::gun(...));
//     co_await until([] { return left_to_draw_ahead() == 0; });
#include <memory>

#include "engine/tree/placed.h"

namespace engine {

void draw_ahead(std::unique_ptr<Placed> thing);  // some a frame; without a display it goes at once
size_t left_to_draw_ahead();

}  // namespace engine
