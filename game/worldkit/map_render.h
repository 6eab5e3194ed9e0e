#pragma once
// The built world as a picture from straight above, for the small map and the large one. It is taken once and kept in a
// file; north is up.
#include <string>

#include "engine/data/image.h"
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"

namespace game {
using namespace engine;

class MapRender {
public:
    static constexpr float TILE_M = 120;      // [m] side of a tile
    static constexpr int TILE_PX = 512;       // pixels of that; half of them in light mode
    static constexpr int MOST_PIXELS = 4096;  // of the picture: wider worlds are shown with fewer details

    struct Tiles {
        int count;     // a side
        float metres;  // each
        int pixels;
    };
    static Tiles tiles_of(float half, bool light);
    static float covered_half(float half);  // [m] to each side that whole tiles cover

    struct Area {
        Vec2 center{0};       // x, z
        float half = 60;      // [m]
        float max_y = 60;     // [m] the camera stands higher than this, and as high as the world does there
        bool indoor = false;  // the camera looks down from under the roof
    };
    // `key` names the world and ends with "_" and a number for its state: pictures of its other states are deleted.
    static Sequence render(Placed& host, Area area, std::string key, TexturePtr& to);
};

}  // namespace game
