#pragma once
// The river of a map: a course between its places, found without drawing, so that everybody finds the same.
#include <optional>

#include "game/maps/land/roads.h"

namespace game {

class River {
public:
    static constexpr double WATER_Y = -1.2;                  // [m]
    static constexpr double river_bed = 5, river_bank = 10,  // [m] from its middle
        river_floor = -3.6;                                  // [m]

    struct KeepOut {
        Vec3 center;
        double radius;
    };
    void _pick_river(double half, const std::vector<KeepOut>& places, const Roads& roads);  // of its square
    const std::vector<Vec3>& river() const { return points_; }
    bool exists() const { return points_.size() > 1; }
    double river_dist(Vec3 p) const;  // [m] from its middle; infinite far away

private:
    std::vector<Vec3> points_;
    SegmentGrid grid_{24};
};

// Where two stretches of ground cross, seen from above.
struct Crossing {
    Vec3 at;
    double share;  // of the way from a to b
    double sine;   // of the angle between them
};
std::optional<Crossing> crossing(Vec3 a, Vec3 b, Vec3 c, Vec3 d);

}  // namespace game
