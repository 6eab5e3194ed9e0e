#pragma once
// The island of battle royale, as the match plays it.
#include <atomic>
#include <future>

#include "game/maps/island/island.h"
#include "game/maps/places/places.h"
#include "game/shared/game_map.h"

namespace game {

class IslandMap : public GameMap {
public:
    IslandMap();                                // with the pictures of the game data
    explicit IslandMap(IslandImages pictures);  // none: its coast comes from a formula
    ~IslandMap() override;                      // waits until the worker has ended its present step
    Sequence build(MapBuilder& builder) override;

    const Island& island() const { return island_; }

    std::vector<MapPlace> all_places() const override { return island_.all_places(); }
    std::string_view ground_surface(Vec3 p) const override { return island_.roads.ground_surface(p); }
    float terrain_height(Vec3 p) const override;
    float minimap_half() const override { return float(island_.minimap_half()); }

    bool has_coast() const override { return true; }
    float coast_dist(Vec3 p) const override { return float(island_.coast_dist(p)); }
    float shore_dist(Vec3 p) const override;
    float island_dist(Vec3 p) const override { return float(island_.island_dist(p)); }
    Vec3 land_point(Vec3 p, float margin) const override { return island_.land_point(p, margin); }
    bool is_water(Vec3 p) const override { return island_.is_water(p); }
    void freeze_water() override;

    const std::vector<RoadLine>& road_lines() const override { return island_.roads.road_lines(); }
    OnLine line_sample(const RoadLine& line, float s) const override { return Roads::line_sample(line, s); }
    std::vector<Vec3> road_route(Vec3 from, Vec3 to, float max_off = 80) const override {
        return island_.roads.road_route(from, to, max_off);
    }

private:
    struct Work;
    Island island_;
    std::future<void> built_;
    std::atomic<bool> left_ = false;  // the map is going: steps that are left are not needed
};

}  // namespace game
