#pragma once
// Tall grass to hide in and short grass to look at. It has a random generator of its own, so that its setting
// changes nothing else.
#include <mutex>

#include "game/worldkit/builder/map_builder.h"

namespace game {

void tall_grass(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept = {});
void grass_area(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept,
                double tufts_per_m2 = 2.2, MapGrass::Kind kind = MapGrass::Kind::field);
// Covers a square of that half side. `chunk` gets the middle of a cell: may grass grow there at all? A large map has
// millions of tufts, so a cell only grows when a camera comes near: both functions are called as long as the world
// stands, by several threads.
void grass_field(MapBuilder& b, double half, std::function<bool(Vec3)> accept, double multiplier = 1,
                 std::function<bool(Vec3)> chunk = {});

// All fields at once, for worlds that outlive the land on which they were built.
void grow_fields(MapBuilder& b);

class Paving;

class GrassField {
public:
    struct Form {
        double half;
        int tries;  // in a cell
        uint64_t seed;
        std::function<bool(Vec3)> accept, chunk;
        std::vector<GrassZone> tall;  // where no short grass grows
    };
    GrassField(const MapBuilder& b, Form form);
    ~GrassField();
    MapGrass grow(IVec2 cell) const;      // the same each time; any thread may call it
    int cells() const;                    // to each side of the middle
    float height_over(Vec3 point) const;  // [m] that a point is above the ground

private:
    const MapBuilder& b_;
    Form form_;
    mutable std::once_flag all_built_;
    mutable std::unique_ptr<const Paving> paving_;
};

}  // namespace game
