#pragma once
// The island of battle royale: thirty-five places between hills, woods and beaches, a bay, and London on an island
// of its own behind a long bridge. This class says how the island lies; steps.h builds it.
//
//     Island island(images);            // from both pictures; without them a plainer coast comes from a formula
//     island.coast_dist(p);             // and whatever else a Land is asked
#include "game/maps/island/coast.h"
#include "game/maps/land/land.h"

namespace game {

struct SeaBridge {  // from London toward the middle of the map; metres from London's middle
    double start = 128, length = 208.72, ramp = 30, width = 10.8;
    double scale = 1;  // of its model
    double end() const { return start + length; }
    double head() const { return end() + ramp + 2; }  // where the road begins
};

class Island : public Land {
public:
    static constexpr double MAP_SCALE = 5;  // against the valley
    static constexpr double WATER_Y = River::WATER_Y, SEA_FLOOR = -7, ISLAND_Y = 1, BRIDGE_Y = 6;  // [m]
    static constexpr double BEACH_ARC = LondonIsle::BEACH_ARC, BEACH_SAND = LondonIsle::BEACH_SAND;
    static constexpr std::string_view BASE_NAMES[] = {"Base Sul", "Base Oeste", "Base Leste"};

    explicit Island(IslandImages images);

    // London's island, the bay round it, the beach that faces it, the stadium. Radii in metres.
    Vec3 island_c{0}, beach_c{0}, stadium_c{0};
    double island_r = 0, sea_outer = 0, london_flat = 0;
    SeaBridge bridge;

    bool has_mask() const { return images_.coast_side > 0; }
    std::vector<MapPlace> all_places() const;  // bases, lone houses, shelters and bunkers too
    const std::vector<Vec3>& cave_path(Vec3 place) const override;
    double minimap_half() const;

    Vec3 bridge_dir() const;  // from London's middle to that of the map
    Vec3 bridge_head() const { return island_c + bridge_dir() * float(bridge.head()); }
    double island_dist(Vec3 p) const;   // [m] from London's middle; on its island when less than island_r
    double sea_dist(Vec3 p) const;      // the same for the bay and its way out, when less than sea_outer
    double beach_weight(Vec3 p) const;  // 0 to 1, in the sector of the beach
    double island_sand(Vec3 p) const;   // [m] of beach round London, on the side where p is

    double coast_dist(Vec3 p) const override;
    double beach_width(Vec3 p) const override;
    double coast_sand(Vec3 p) const override;
    double swamp_at(Vec3 p) const override;
    double forest_at(Vec3 p) const override;
    double cliff_height(Vec3 p) const;  // [m] above what the ground would be
    bool near_sea(Vec3 p, double margin) const override;
    bool is_water(Vec3 p) const override;
    Vec3 land_point(Vec3 p, double margin) const override;
    LondonIsle london() const override;

    double _height_at(Vec3 p) const override;
    Color _terrain_tint(Vec3 p, Vec3 normal) const override;

private:
    IslandImages images_;
    std::vector<std::pair<Vec3, std::vector<Vec3>>> cave_paths_;

    std::vector<LevelGround> level_;  // besides the circles of the places

    void place_all();
    void level_corners();
    void follow_coast();  // works out everything that depends on where the picture has land
    void make_cave_paths();
    double _first_land(Vec3 direction, double from) const;

    // --- ground.cpp: each term of the height takes what those before it came to ----------------------------
    double wild(Vec3 p) const;
    double _flatness(Vec3 p, double high) const;
    double _coast_height(Vec3 p, double h) const;
    double _sea_height(Vec3 p, double h) const;
    double _london_height(Vec3 p, double h) const;
    double _beach_height(Vec3 p, double h) const;
    double marsh_and_cliffs(Vec3 p, double h) const;
    double flat_grounds(Vec3 p, double h) const;
    double _bunker_height(Vec3 p, double h, const Bunker& bunker) const;

    double _island_sand_w(double from_bridge) const;
    double angle_from(Vec3 p, Vec3 direction) const;  // [rad] seen from London's middle, -pi to pi
};

}  // namespace game
