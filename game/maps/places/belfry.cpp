/*
 * Four stone posts carry a four-sided roof over a bell, all placed from the site at the tower's
 * top.
 */
#include "game/maps/places/belfry.h"

namespace game {

void belfry(const Site& top, double half, Color stone) {
    using P = Pattern;
    constexpr double kHigh = 2.6, kEaves = 0.5, kDiagonal = 1.41421356;  // [m], the last of a square
    const double roof = half;                                            // [m] high
    for (double x : {-half, half})
        for (double z : {-half, half})
            top.box(Vec3(x, kHigh / 2, z), Vec3(0.36, kHigh, 0.36), stone, P::STONE);
    top.unseen(Vec3(0, kHigh + roof / 2, 0), Vec3(1.6 * half, roof, 1.6 * half), P::ROOF);
    // With 4 sides the radius reaches a corner, so it is the half side times the root of 2; the
    // eighth turn sets the sides along the posts.
    top.places._tronco_cone(top.at(0, kHigh + roof / 2, 0), 0.06, (half + kEaves) * kDiagonal, roof,
                            MapBuilder::ROOF, {0, float(top.yaw + kTurn / 8), 0}, P::ROOF, 4);
    top.places._tronco_cone(top.at(0, kHigh - 0.3, 0), 0.28, 0.5, 0.7, {0.55f, 0.42f, 0.2f}, Vec3(0),
                            P::METAL, 10);
}

}  // namespace game
