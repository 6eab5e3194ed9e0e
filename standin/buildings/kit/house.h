#pragma once
// Houses that are only seen from outside: four facades put together from bays that repeat their texels. In
// centimetres; storeys are 3 m high.
#include "standin/scenery/thing.h"

namespace standin {

enum class Wall { plaster, brick, concrete };
enum class Roof { flat, hipped };

struct House {
    const char* file;
    Vec3 size;        // metres, with all that juts out
    float reach = 0;  // metres that eaves and balconies jut out on every side
    int storeys = 3;
    Wall wall = Wall::plaster;
    Vec3 color{0.6f, 0.57f, 0.5f};  // light: the game tints it
    Roof roof = Roof::flat;
    bool balconies = false, shutters = false, shops = false;
    bool distant = false;  // window bars are flat, to save triangles
    bool stacks = false;   // chimneys of a workshop stand on the roof, up to its whole height
    uint32_t seed = 1;
    int image = 1536;
};
Thing build_house(const House& house);

// A wall of the plane z 0 with openings, and their reveals so deep; nothing behind it.
Solid pierced(float x0, float x1, float y0, float y1, const std::vector<Outline>& openings, float deep);
// Weathered walls that repeat every bay (centimetres) and every storey, counted from one corner of the house.
// `peeled` is the size of a patch in each bay where the plaster has come off, in bays.
Finish facade(Wall wall, Vec3 color, Vec2 corner, Vec2 bay, uint32_t seed, float peeled = 0.001f);

}  // namespace standin
