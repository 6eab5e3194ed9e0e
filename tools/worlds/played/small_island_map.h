/*
 * Adapts the game's map interface to a SmallIsland that it owns, passing questions about coast,
 * water and roads straight to it.
 */
#pragma once
// The small island, as a match plays it.
#include "tools/worlds/small_island.h"

class SmallIslandMap : public game::GameMap {
public:
    static void serve(engine::Game& game);  // battle royale is played on it; all other maps stay

    SmallIslandMap();
    // A coroutine that keeps a pointer to the builder for later height queries, so the builder
    // must outlive them.
    engine::Sequence build(game::MapBuilder& builder) override;

    std::vector<game::MapPlace> all_places() const override;
    std::string_view ground_surface(engine::Vec3 p) const override;
    float terrain_height(engine::Vec3 p) const override;
    bool is_water(engine::Vec3 p) const override { return land_.is_water(p); }
    void freeze_water() override;
    bool has_coast() const override { return true; }
    // Positive out at sea and negative on land, in metres along the line from the island's middle.
    float coast_dist(engine::Vec3 p) const override { return float(land_.coast_dist(p)); }
    engine::Vec3 land_point(engine::Vec3 p, float margin) const override {
        return land_.land_point(p, margin);
    }
    const std::vector<game::RoadLine>& road_lines() const override { return land_.roads.road_lines(); }
    OnLine line_sample(const game::RoadLine& line, float s) const override {
        return game::Roads::line_sample(line, s);
    }
    std::vector<engine::Vec3> road_route(engine::Vec3 from, engine::Vec3 to,
                                         float max_off = 80) const override {
        return land_.roads.road_route(from, to, max_off);
    }

private:
    // The constructor copies its bases and places, and its build is const, so the layout stays the
    // same through a match.
    SmallIsland land_;
    void draw_minimap();
};
