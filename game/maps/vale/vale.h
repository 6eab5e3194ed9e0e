#pragma once
// The valley of zone control: three bases, six places, their roads, a river and hills. What it is stands here,
// and ValeBuild (vale_build.h) makes it.
#include "game/maps/land/land.h"

namespace game {

class Vale : public Land {
public:
    static constexpr double HALF = 120;  // [m] of the square that is played on
    static constexpr double WALL = HALF + 2, GROUND = HALF + 90;
    static constexpr std::string_view BASE_NAMES[] = {"Base Sul", "Base Oeste", "Base Leste"};

    Vale();
    std::vector<MapPlace> all_places() const;  // the bases too

    double _height_at(Vec3 p) const override;
    Color _terrain_tint(Vec3 p, Vec3 normal) const override;
    bool is_water(Vec3 p) const override;

private:
    double _flatness(Vec3 p,
                     bool wide) const;  // 0: level ground for bases, and if wide, for places and roads
};

}  // namespace game
