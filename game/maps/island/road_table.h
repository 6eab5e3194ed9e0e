#pragma once
// The roads of the island, in the order in which they are drawn.
#include "game/shared/game_map.h"

namespace game {

class Island;

struct RoadRow {
    std::string_view name;
    float w;  // [m]
    bool asphalt;
    std::vector<Vec2> over;  // x and z of the points that its curve goes through
};
extern const std::vector<RoadRow> ROAD_TABLE;  // on the drawn coast; tools/trace_roads.cpp writes it

// To be called once the island has its places, its coast and its bridge.
std::vector<RoadLine> island_road_lines(const Island& island);

}  // namespace game
