#pragma once
// Pictures of guns for the HUD and the menus, each drawn once a run.
#include <string_view>

#include "engine/data/image.h"

namespace game {
using namespace engine;

class WeaponPortrait {
public:
    static constexpr IVec2 SIZE{400, 150};  // pixels
    // Null while it is being drawn: ask again in the next frame, and show the vector icon meanwhile. Null for ever
    // for an id that is no gun, or without a display.
    static TexturePtr get_tex(std::string_view weapon, std::string_view optic = {},
                              std::string_view skin = {});
};

}  // namespace game
