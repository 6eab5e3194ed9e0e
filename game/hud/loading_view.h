#pragma once
// What is seen while a mode prepares its map and shows no loading screen of its own.
#include <string_view>

#include "engine/base/rng.h"
#include "game/hud/hud_paint.h"

namespace game {

struct LoadingView {
    std::string_view title = {}, tip = {};
    std::string_view doing = {};  // what is being loaded; empty: the map
    TexturePtr background = {};
    double clock = 0;  // [s]
};
void fill(LoadingView& view, Rng& luck);  // chooses the tip and the picture, which then stay
void draw_loading(const HudPaint& hud, const LoadingView& loading);

}  // namespace game
