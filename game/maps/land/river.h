#pragma once
// The river of a map: a course between its places, found without random numbers, so that every machine finds the
// same; or one that was planned.
#include <optional>

#include "game/maps/land/roads.h"

namespace game {

class River {
public:
    static constexpr double WATER_Y = -1.2;  // [m]
    double river_bed = 5, river_bank = 10;   // [m] from its middle
    double river_floor = -3.6;               // [m]

    static constexpr float kWet = float(WATER_Y - 0.15);  // [m] what lies lower is in the water

    struct KeepOut {
        Vec3 center;
        double radius;
    };
    // `half`: of the map's square.
    void _pick_river(double half, const std::vector<KeepOut>& places, const Roads& roads);
    void follow(const std::vector<Vec3>& control);  // takes a course through all of these points
    // The height of the ground, which would be h without the river.
    double carved(Vec3 p, double h) const;
    const std::vector<Vec3>& river() const { return points_; }
    bool exists() const { return points_.size() > 1; }
    double river_dist(Vec3 p) const;  // [m] from its middle; infinite far away

private:
    void index();
    std::vector<Vec3> points_;
    SegmentGrid grid_{24};
};

// The point where two lines cross, seen from above.
struct Crossing {
    Vec3 at;
    double share;  // of the way from a to b
    double sine;   // of the angle between them
};
std::optional<Crossing> crossing(Vec3 a, Vec3 b, Vec3 c, Vec3 d);

}  // namespace game
