#pragma once
// Builds what maps with roads have in common. The build of each map derives from this and decides the order, which
// is also the order in which random numbers are taken.
#include "game/maps/land/room.h"

namespace game {

struct BridgeSpan {
    Vec3 center{0}, way{0};
    double length = 0;  // [m]
};

class LandBuild {
public:
    LandBuild(MapBuilder& builder, Land& land) : b(builder), m(land), room(land, builder) {}

    MapBuilder& b;
    Land& m;
    Room room;
    std::vector<BridgeSpan> bridge_spans;  // over wet ground

    // --- bridges.cpp, sidewalks.cpp, river_water.cpp -------------------------------------------------------
    void bridges();
    void sidewalks();
    void _water(size_t covered = SIZE_MAX);  // `covered`: number of points of the river that get water
    void _river_plants(size_t covered);

    // --- settlements.cpp, road_props.cpp -------------------------------------------------------------------
    void base(int team);
    void _vila(Vec3 c);
    void _chafariz(Vec3 c);
    void _fazenda(Vec3 c, bool paddock = false);
    void _fabrica(Vec3 c, bool yard = false);
    void _ruinas(Vec3 c);
    void _posto(Vec3 c);
    void _deposito(Vec3 c);
    void _road_props();

    // --- growth.cpp ----------------------------------------------------------------------------------------
    void _pick_burn_zones();
    void forests();
    void _photo_forests();
    void _burn_details();
    void _scatter();
    void _samambaias();
    void _tea_trees();
    void grass();

protected:
    std::string_view _tree_kind(Vec3 p);  // an empty kind: any may grow
    // False where a tree's crown has no room, as in the narrow streets of London.
    bool crown_ok(Vec3 p) const;
    void _ind(std::string_view name, Vec3 p, double yaw);
    void bridge(Vec3 c, Vec3 way, double length, double width);
    void wet_bridges();
    Vec3 on_ground(Vec3 p, double lift = 0) const { return Vec3(p.x, b.terrain_height(p) + lift, p.z); }
};

}  // namespace game
