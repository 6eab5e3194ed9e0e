// Where everything lies, and the shape and colour of the ground.
#include "game/maps/vale/vale.h"

#include <algorithm>

namespace game {
namespace {

std::vector<RoadLine> lines_of(const std::vector<Vec3>& bases, const std::vector<MapPlace>& pois) {
    constexpr float kWide = 6, kNarrow = 4;  // [m]
    std::vector<RoadLine> lines;
    for (Vec3 base : bases) lines.push_back({{base, Vec3(0)}, kWide, true});
    for (size_t first : {size_t(1), size_t(4)})
        lines.push_back({{pois[first].pos, pois[first + 1].pos}, kNarrow, false});
    return lines;
}

}  // namespace

Vale::Vale() {
    half = HALF, wall = WALL, ground = GROUND;
    bases = {{0, 0, 100}, {-88, 0, -55}, {88, 0, -55}};
    pois = {{"Vila Central", {0, 0, 0}}, {"Fazenda", {-50, 0, 40}}, {"Fabrica", {50, 0, 40}},
            {"Ruinas", {0, 0, -70}},     {"Posto", {-55, 0, -15}},  {"Deposito", {55, 0, -15}}};
    roads = Roads(lines_of(bases, pois));
}

std::vector<MapPlace> Vale::all_places() const {
    std::vector<MapPlace> all = pois;
    for (size_t i = 0; i < bases.size(); ++i) all.push_back({std::string(BASE_NAMES[i]), bases[i]});
    return all;
}

bool Vale::is_water(Vec3 p) const { return p.y < River::kWet && river.river_dist(p) < river.river_bank; }

double Vale::_flatness(Vec3 p, bool wide) const {
    // [m] from a base's middle to its corners; half a place's pavement.
    constexpr double kYard = 21.5, kSquare = 20;
    double flat = 1;
    for (Vec3 base : bases)
        flat = std::min(flat, smoothstep(kYard, wide ? 36.0 : 28.0, double(flat_distance(p, base))));
    if (!wide) return flat;
    for (const MapPlace& place : pois) {
        const LevelGround square{place.pos.x - kSquare, place.pos.z - kSquare, place.pos.x + kSquare,
                                 place.pos.z + kSquare};
        flat = std::min({flat, smoothstep(place.r + 1.0, place.r + 13.0, double(flat_distance(p, place.pos))),
                         smoothstep(1.0, 13.0, square.distance(p))});
    }
    return std::min(flat, smoothstep(3.0, 11.0, roads.road_dist(p)));
}

double Vale::_height_at(Vec3 p) const {
    constexpr double kRim = 26;
    double h = relief_at(p);
    const double rim =
        smoothstep(HALF - 34, HALF + 8, std::max(std::abs(double(p.x)), std::abs(double(p.z)))) * kRim;
    h = h * _flatness(p, true) + rim * _flatness(p, false);
    return river.carved(p, h);
}

Color Vale::_terrain_tint(Vec3 p, Vec3 normal) const {
    const double v = detail_.at(p.x, p.z), steep = 1 - normal.y;
    double dry = clamp01(1.6 * v) * 0.6 + smoothstep(9.0, 22.0, double(p.y)) * 0.45;
    dry *= 1 - smoothstep(-1.0, -5.0, double(p.y));
    double dirt = smoothstep(0.16, 0.3, steep);
    const double rock = smoothstep(0.32, 0.5, steep);
    for (const MapPlace& place : pois) {
        const double ragged = detail_.at(0.35 * p.x, 0.35 * p.z) * 12 + 4 * v, r = place.r;
        dirt = std::max(dirt,
                        1 - smoothstep(r - 5 + ragged, r + 4 + ragged, double(flat_distance(p, place.pos))));
    }
    const double mud = 1 - smoothstep(river.river_bank - 1, river.river_bank + 4, river.river_dist(p));
    dirt = std::max(dirt, mud);
    dry *= 1 - mud;
    return {float(dirt), float(clamp01(dry)), float(rock), float(1 - burn_at(p))};
}

}  // namespace game
