#pragma once
// The valley of zone control, as the match plays it.
#include "game/maps/vale/vale.h"
#include "game/shared/game_map.h"

namespace game {

class ValeMap : public GameMap {
public:
    ValeMap();
    Sequence build(MapBuilder& builder) override;

    std::vector<MapPlace> all_places() const override { return vale_.all_places(); }
    std::string_view ground_surface(Vec3 p) const override { return vale_.roads.ground_surface(p); }
    float terrain_height(Vec3 p) const override;
    bool is_water(Vec3 p) const override { return vale_.is_water(p); }
    const std::vector<RoadLine>& road_lines() const override { return vale_.roads.road_lines(); }
    OnLine line_sample(const RoadLine& line, float s) const override { return Roads::line_sample(line, s); }
    std::vector<Vec3> road_route(Vec3 from, Vec3 to, float max_off = 80) const override {
        return vale_.roads.road_route(from, to, max_off);
    }

private:
    Vale vale_;
};

}  // namespace game
