#pragma once
// What the island has between its named places: bunkers, lone houses, shelters by the roads, the bridge to London,
// buses and the like. In the order of the build. Only functions marked so take random numbers from the builder's
// generator.
#include "game/maps/island/island.h"
#include "game/maps/land/land_build.h"
#include "game/maps/places/places.h"

namespace game {

// Houses that stand alone; the ground under them is level.
inline constexpr Vec3 FOTO_CASINHAS[] = {{-348, 0, -449}, {-136, 0, -396}, {-185, 0, -235},
                                         {253, 0, -289},  {345, 0, 125},   {-77, 0, 302},
                                         {162, 0, 278},   {-363, 0, 547},  {-571, 0, 708}};

// Takes random numbers; to be called before there is ground, which is dug out for the bunkers.
void _pick_bunkers(MapBuilder& b, Island& island);
void sea_bridge(LandBuild& build, const Island& island);

void _houses(LandBuild& build, Places& places);     // takes random numbers
void _bunker(MapBuilder& b, const Bunker& bunker);  // takes random numbers
void _road_shelters(LandBuild& build);

struct Traffic {
    int buses = 0, stops = 0, stations = 0;
};
Traffic _bus_network(LandBuild& build);
void _decor_pacote2(LandBuild& build, const Island& island);
int _zip_towers(MapBuilder& b);  // returns the number of ropes

}  // namespace game
