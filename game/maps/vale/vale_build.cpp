// The order of the build, and what only the valley has.
#include "game/maps/vale/vale_build.h"

#include <algorithm>

#include "game/worldkit/builder/cables.h"
#include "game/worldkit/builder/terrain.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

constexpr ValeStep STEPS[] = {
    {0.04f, "Esculpindo o vale", [](ValeBuild& v) { v.carve(); }},
    {0.22f, "Abrindo estradas e o rio",
     [](ValeBuild& v) { v.strips(), v.bridges(), v.sidewalks(), v._water(); }},
    {0.3f, "Construindo bases e vilas",
     [](ValeBuild& v) {
         for (int team = 0; team < 3; ++team) v.base(team);
         const auto& at = v.m.pois;
         v._vila(at[0].pos), v._fazenda(at[1].pos, true), v._fabrica(at[2].pos, true);
         v._ruinas(at[3].pos), v._posto(at[4].pos), v._deposito(at[5].pos);
         wires(v.b);
     }},
    {0.66f, "Plantando as florestas", [](ValeBuild& v) { v.forests(); }},
    {0.76f, "Espalhando pedras, troncos e grama",
     [](ValeBuild& v) {
         v._burn_details(), v._scatter(), v._samambaias(), v._tea_trees();
         v._road_props(), v.grass();
     }},
};

// What lies outside the paved square of the central village, where a road would run through its houses.
std::vector<std::pair<Vec3, Vec3>> outside_village(Vec3 a, Vec3 b) {
    constexpr double kHalf = 19.5;  // [m]
    const Vec3 way = b - a;
    double in = 0, out = 1;
    for (int axis : {0, 2}) {
        if (std::abs(way[axis]) < 1e-6f) {
            if (std::abs(a[axis]) > kHalf) return {{a, b}};
            continue;
        }
        const double first = (-kHalf - a[axis]) / way[axis], second = (kHalf - a[axis]) / way[axis];
        in = std::max(in, std::min(first, second)), out = std::min(out, std::max(first, second));
    }
    if (in >= out) return {{a, b}};
    std::vector<std::pair<Vec3, Vec3>> pieces;
    if (in > 0) pieces.push_back({a, a + way * float(in)});
    if (out < 1) pieces.push_back({a + way * float(out), b});
    return pieces;
}

}  // namespace

const std::span<const ValeStep> VALE_STEPS = STEPS;

void ValeBuild::carve() {
    std::vector<River::KeepOut> places;
    for (Vec3 base : m.bases) places.push_back({base, 22});
    for (const MapPlace& place : m.pois) places.push_back({place.pos, place.r});
    m.river._pick_river(Vale::HALF, places, m.roads);
    _pick_burn_zones();
    terrain(
        b, Vale::GROUND, 2.5, Vale::HALF + 6, [&](Vec3 p) { return m._height_at(p); },
        [&](Vec3 p, Vec3 normal) { return m._terrain_tint(p, normal); });
    constexpr double w = Vale::WALL;
    for (double side : {-w, w}) {
        b.invisible_wall(Vec3(side, 30, 0), Vec3(1, 120, 2 * w + 4));
        b.invisible_wall(Vec3(0, 30, side), Vec3(2 * w + 4, 120, 1));
    }
}

void ValeBuild::strips() {
    const std::vector<double> lifts = m.roads._road_lifts();
    for (size_t i = 0; i < lifts.size(); ++i) {
        const RoadLine& line = m.roads.road_lines()[i];
        for (const auto& [from, to] : outside_village(line.pts.front(), line.pts.back())) {
            const Vec3 points[] = {from, to};
            b.road_strip(points, line.w, line.asphalt ? Map::ASPHALT : Map::DIRT, lifts[i]);
        }
    }
}

}  // namespace game
