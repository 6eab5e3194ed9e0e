#pragma once
// The valley of zone control: three bases, six places, their roads, a river and hills. This class says how it lies,
// and ValeBuild (vale_build.h) builds it.
#include "game/maps/land/land.h"

namespace game {

class Vale : public Land {
public:
    static constexpr double HALF = 120;  // [m] of the square that is played on
    static constexpr double WALL = HALF + 2, GROUND = HALF + 90;
    static constexpr std::string_view BASE_NAMES[] = {"Base Sul", "Base Oeste", "Base Leste"};

    Vale();
    std::vector<MapPlace> all_places() const;  // with the bases

    double _height_at(Vec3 p) const override;
    Color _terrain_tint(Vec3 p, Vec3 normal) const override;
    bool is_water(Vec3 p) const override;

private:
    double _flatness(Vec3 p,
                     // 0: the ground is level there, for a base or, if `wide`, for a place or a road.
                     bool wide) const;
};

}  // namespace game
