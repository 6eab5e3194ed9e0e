#pragma once
// Pictures of soldiers, vehicles and knives for the menu's pages, each drawn once a run.
#include <string_view>

#include "engine/data/image.h"

namespace game {
using namespace engine;

class Retratos {
public:
    // Kinds: "rosto" and "corpo" of a soldier (his skin, his outfit), "veiculo" (its kind, its paint), "faca"
    // (its model, what its strokes look like). Null while it is being drawn: ask again in the next frame, as a
    // PortraitTile does.
    static TexturePtr get_tex(std::string_view kind, std::string_view a, std::string_view b = {});
};

}  // namespace game
