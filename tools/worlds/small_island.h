#pragma once
// An island of 400 m with one of everything that a battle royale needs: a shore, a hill, a road, a dozen houses with
// their chests and spots, a lair, a pen and a football. Whole matches on it are short, and it is built in a second.
#include "game/maps/places/places.h"

class SmallIsland : public game::Land {
public:
    static constexpr double HALF = 200, SEA_Y = game::River::WATER_Y;  // [m]
    static constexpr double BEACH = 8;                                 // [m]

    SmallIsland();
    void build(game::MapBuilder& b, game::Found& found) const;

    double coast_dist(engine::Vec3 p) const override;
    double beach_width(engine::Vec3) const override { return BEACH; }
    bool near_sea(engine::Vec3 p, double margin) const override { return coast_dist(p) > -margin; }
    bool is_water(engine::Vec3 p) const override { return p.y < SEA_Y - 0.15 && coast_dist(p) > -1; }
    engine::Vec3 land_point(engine::Vec3 p, double margin) const override;
    double _height_at(engine::Vec3 p) const override;
    engine::Color _terrain_tint(engine::Vec3 p, engine::Vec3 normal) const override;

private:
    bool meadow(engine::Vec3 p) const;  // nothing is built there
    void lay_ground(game::MapBuilder& b) const;
    void add_pen(game::MapBuilder& b, game::Found& found) const;
    void add_lair(game::MapBuilder& b, game::Found& found) const;
    void plant(game::MapBuilder& b) const;
};
