#pragma once
// A house, shed, tower or hall, with its storeys, stairs, rooms and the things in them.
//
//     BuildingResult house = building(b, {0, 0, -20}, {12, 6, 10}, MapBuilder::WALL_A, 0.3, Pattern::BRICK,
//                                     {.damage = 0.4});
#include <optional>

#include "game/worldkit/builder/floor_plan.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

enum class BuildingFinish : uint8_t {
    house,  // stone round its openings, bands and corner stones, shutters, awnings
    steel,  // of ships and trailers: sheets inside and outside
    raw,    // concrete as it came out of its moulds; no frames, no doors
};

struct BuildingOptions {
    double damage = 0;                 // 0 to 1: walls missing, holes in the floors, rubble
    bool favela = false;               // a slum house
    bool plain = false;                // bare walls, and no interior unless moveis_ate is given
    std::optional<bool> pitched = {};  // roof; by chance for low houses
    bool escada_x = false;             // stairs along x wherever they fit
    std::optional<bool> ladder = {};   // up the right wall; where there are no stairs to the roof
    int doors = 2;                     // 2: at the front and the back
    Color roof_color = MapBuilder::ROOF;
    Pattern roof_pat = Pattern::ROOF;
    bool sem_moveis = false;             // no interior
    std::optional<int> moveis_ate = {};  // so many storeys are furnished
    bool founded = true;                 // down to the terrain; not so on a deck
    BuildingFinish finish = BuildingFinish::house;
};

struct BuildingResult {
    double roof_y = 0;  // in the world
    FloorRect stair;    // in the building's frame; empty without stairs
};

// `base` is the middle of its floor; the size is width, height and depth. Without a turn the front door faces +z.
BuildingResult building(MapBuilder& b, Vec3 base, Vec3 size, Color color, double yaw = 0,
                        Pattern pattern = Pattern::by_color, const BuildingOptions& options = {});

}  // namespace game
