#pragma once
// Cables that hang from house to house and from post to post.
#include "game/worldkit/builder/map_builder.h"

namespace game {

struct Cable {
    Vec3 from{0}, to{0};
    float sag = 0;  // [m] in the middle
    Vec3 at(float t) const { return lerp(from, to, t) - Vec3(0, 4 * sag * t * (1 - t), 0); }  // t: 0 to 1
};
// To be asked once all houses near it stand.
bool runs_through_a_house(const MapBuilder& b, const Cable& cable);
void wires(MapBuilder& b);  // between the facades, once all buildings stand

}  // namespace game
