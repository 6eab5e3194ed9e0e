#pragma once
// The valley of zone control: three bases, six places, their roads, a river and hills. What it is stands here,
// and ValeBuild (vale_build.h) makes it.
#include "engine/base/noise.h"
#include "game/maps/land/land.h"

namespace game {

class Vale : public Land {
public:
    static constexpr double HALF = 120;  // [m] of the square that is played on
    static constexpr double WALL = HALF + 2, GROUND = HALF + 90;
    static constexpr std::string_view BASE_NAMES[] = {"Base Sul", "Base Oeste", "Base Leste"};

    Vale();
    std::vector<MapPlace> all_places() const;  // the bases too

    double burn_at(Vec3 p) const override;
    double _height_at(Vec3 p) const override;
    Color _terrain_tint(Vec3 p, Vec3 normal) const override;
    bool is_water(Vec3 p) const override;
    // So many metres away from all bases and places.
    bool _clear_of_features(Vec3 p, double margin) const;

private:
    double _flatness(Vec3 p,
                     bool wide) const;  // 0: level ground for bases, and if wide, for places and roads
    SimplexNoise hills_{7, 0.013, 3, 0.42}, detail_{11, 0.045};
};

}  // namespace game
