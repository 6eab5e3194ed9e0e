/*
 * Covers water with flat quads at River::WATER_Y, for the sea and for the ice. Both walk a square
 * grid row by row, put a test of their own to the middle of each cell and join neighbouring wet
 * cells into one quad. The sea adds four huge quads round the grid; the ice asks for ground
 * heights, so the terrain has to be there first.
 */
#include "game/maps/island/sea.h"

namespace game {
namespace {

void add_quad(MapMesh& mesh, double x0, double z0, double x1, double z1) {
    constexpr double kPicture = 10;  // [m]
    const uint32_t first = uint32_t(mesh.positions.size());
    for (Vec2 at : {Vec2(x0, z0), Vec2(x1, z0), Vec2(x0, z1), Vec2(x1, z1)}) {
        mesh.positions.push_back(Vec3(at.x, River::WATER_Y, at.y));
        mesh.normals.push_back(kUp);
        // Taken from the place in the world, so the picture runs on from quad to quad: x = 25
        // gives 2.5.
        mesh.uv.push_back(at / float(kPicture));
    }
    mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2, first + 1, first + 3, first + 2});
}

// One quad for each stretch of wet cells in a row.
template <class Wet>
void add_rows(MapMesh& mesh, double half, double cell, Wet wet) {
    const int n = trunc_i(std::ceil(2 * half / cell));
    for (int j = 0; j < n; ++j) {
        const double z = -half + j * cell;
        // i goes one past the last cell; that one counts as dry and so closes a stretch that
        // reaches the edge.
        for (int i = 0, begin = -1; i <= n; ++i) {
            const bool here = i < n && wet(Vec3(-half + (i + 0.5) * cell, 0, z + cell / 2));
            if (here && begin < 0) begin = i;
            if (here || begin < 0) continue;
            // n is rounded up, so the last cell is cut at half: with half 10 and cell 8 it would
            // end at 14.
            add_quad(mesh, -half + begin * cell, z, std::min(-half + i * cell, half),
                     std::min(z + cell, half));
            begin = -1;
        }
    }
}

}  // namespace

MapMesh sea_of(const Island& island) {
    constexpr double kCell = 8, kShore = 14, kHorizon = 60000;  // [m]; it reaches under the beach
    const double half = island.ground;
    MapMesh mesh;
    add_rows(mesh, half, kCell, [&](Vec3 p) {
        const bool coast = island.coast_dist(p) > -kShore;
        if (island.has_mask()) return coast || island.swamp_at(p) > 0.02;
        const bool off_london = island.island_dist(p) > island.island_r - kShore;
        return off_london && (coast || island.sea_dist(p) < island.sea_outer + 16);
    });
    // The first two take the full width and the other two fill the sides between them, so none
    // overlap.
    add_quad(mesh, -kHorizon, -kHorizon, kHorizon, -half);
    add_quad(mesh, -kHorizon, half, kHorizon, kHorizon);
    add_quad(mesh, -kHorizon, -half, -half, half);
    add_quad(mesh, half, -half, kHorizon, half);
    return mesh;
}

MapMesh ice_of(const Land& land, const MapBuilder& b) {
    constexpr double kCell = 4, kUnder = 0.3, kOver = 0.6;  // [m]
    constexpr double kBeyond = 125;                         // the square that is played on
    // On a drawn coast with size_mult 3 this is 125 + 120 = 245 m beyond land.half, but not past
    // the wall.
    const double half = land.drawn_coast ? std::min(land.half + kBeyond * land.size_mult / 3 + 120, land.wall)
                                         : land.half + kBeyond;
    MapMesh mesh;
    add_rows(mesh, half, kCell, [&](Vec3 p) {
        return land.is_water(p + Vec3(0, River::WATER_Y - kUnder, 0)) &&
               b.terrain_height(p) < River::WATER_Y + kOver;
    });
    return mesh;
}

}  // namespace game
