#pragma once
// Pictures of soldiers, vehicles and knives for the menu's pages, each drawn once a run.
#include <string_view>

#include "engine/data/image.h"

namespace game {
using namespace engine;

class Retratos {
public:
    // Kinds: "rosto" and "corpo" of a soldier (skin, outfit), "veiculo" (kind, paint), "faca" (model, look of its
    // strokes). Null while the picture is being drawn: ask again in the next frame, as a PortraitTile does.
    static TexturePtr get_tex(std::string_view kind, std::string_view a, std::string_view b = {});
};

}  // namespace game
