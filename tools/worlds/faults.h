#pragma once
// Faults of a map, found in its records: things that hang in the air or stand in each other, doorways that something
// blocks, hills in rooms, chests that cannot be opened, forms that hide a player who stands in them. `world_hash
// --faults` looks through all worlds, `survey ilha` through the whole island.
#include <string>
#include <vector>

#include "game/worldkit/builder/map_builder.h"

struct Fault {
    std::string what;  // with the names of the things
    engine::Vec3 at{0};
};
std::vector<Fault> map_faults(const game::MapBuilder& b);
// Of these, what is wrong with doors, windows and lamps.
std::vector<Fault> front_faults(const game::MapBuilder& b);
