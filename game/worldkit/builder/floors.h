#pragma once
// Floors, the wells in them, and the flights of stairs with the parts that close off the low space below.
#include "game/worldkit/builder/building_context.h"

namespace game {

void build_floors(BuildingContext& c);   // all, with their rails
void build_flights(BuildingContext& c);  // to be called after the floors

// A floor with its top at y.
void _slab(BuildingContext& c, double y, const FloorRect& hole, Color color, Pattern pattern);
// `next_over`: the next flight leaves from the far end of the same well.
void _well_rail(BuildingContext& c, double y, const FloorRect& well, bool next_over, bool reverse);

struct Flight {
    double y = 0;  // of its foot
    FloorRect strip;
    bool reverse = false, closed = false, both_sides = false;
};
void _stairs(BuildingContext& c, const Flight& flight);
void _stair_closet(BuildingContext& c, const Flight& flight);

}  // namespace game
