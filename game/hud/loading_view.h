#pragma once
// While a mode prepares its map and shows no loading screen of its own.
#include <string_view>

#include "engine/base/rng.h"
#include "game/hud/hud_paint.h"

namespace game {

struct LoadingView {
    std::string_view title = {}, tip = {};
    std::string_view doing = {};  // empty: the map
    TexturePtr background = {};
    double clock = 0;  // [s]
};
void fill(LoadingView& view, Rng& luck);  // its tip and picture stay
void draw_loading(const HudPaint& hud, const LoadingView& loading);

}  // namespace game
