#include "game/worldkit/builder/grass.h"

#include "engine/base/exact.h"

namespace game {
namespace {

using Kind = MapGrass::Kind;

constexpr double kTall[] = {0.9, 0.9, 1.4, 2.0};  // tufts a m2, by the setting
constexpr double kField[] = {0, 480, 950, 1550};  // tufts tried in 20 x 20 m
constexpr double kArea[] = {0, 0.5, 1, 1.6};      // share of what the caller asks for

struct Sizes {
    double least, most;
};

template <size_t N>
double by_setting(const MapBuilder& b, const double (&row)[N]) {
    return row[std::clamp(b.grass_setting, 0, 3)];
}

std::vector<Vec3> over_disc(MapBuilder& b, Vec3 center, double radius, double density,
                            const std::function<bool(Vec3)>& accept) {
    std::vector<Vec3> points;
    int count = trunc_i(kPi * radius * radius * density);
    for (int i = 0; i < count; ++i) {
        double angle = b.grass_rng.real() * 2 * kPi;
        double away = std::sqrt(b.grass_rng.real()) * radius;
        Vec3 p = center + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
        if (!accept || accept(p)) points.push_back(p);
    }
    return points;
}

uint16_t packed(double share) { return static_cast<uint16_t>(std::clamp(share, 0.0, 1.0) * 65535); }

// Cells in the order of their first point.
void scatter(MapBuilder& b, const std::vector<Vec3>& points, Kind kind, Sizes sizes) {
    struct Cell {
        IVec2 cell;
        std::vector<Vec3> points;
    };
    std::vector<Cell> cells;
    std::unordered_map<uint64_t, size_t> where;
    for (Vec3 p : points) {
        IVec2 cell(floor_i(p.x / MapTuft::kCell), floor_i(p.z / MapTuft::kCell));
        uint64_t key = uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y);
        auto [at, added] = where.try_emplace(key, cells.size());
        if (added) cells.push_back({cell, {}});
        cells[at->second].points.push_back(p);
    }
    for (const Cell& cell : cells) {
        MapGrass& grass = b.grass.emplace_back(MapGrass{kind, cell.cell, {}});
        for (Vec3 p : cell.points) {
            double size = b.grass_rng.real(sizes.least, sizes.most);
            double turn = b.grass_rng.real();
            double height = b.grass_rng.real(0.85, 1.2);
            grass.tufts.push_back(
                {packed(p.x / MapTuft::kCell - cell.cell.x), packed(p.z / MapTuft::kCell - cell.cell.y),
                 static_cast<uint16_t>(turn * 65536), static_cast<uint16_t>(size * 1000),
                 static_cast<uint16_t>(height * 1000), static_cast<float>(b.terrain_height(p))});
        }
    }
}

}  // namespace

void tall_grass(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept) {
    b.spots->tall_grass_zones.push_back({{center.x, center.z}, static_cast<float>(radius)});
    scatter(b, over_disc(b, center, radius, by_setting(b, kTall), accept), Kind::tall, {0.75, 1.3});
}

void grass_field(MapBuilder& b, double half, const std::function<bool(Vec3)>& accept, double multiplier,
                 const std::function<bool(Vec3)>& chunk) {
    if (b.grass_setting == 0 || b.leve) return;
    constexpr double cell = MapTuft::kCell;
    const int per_chunk = trunc_i(by_setting(b, kField) * multiplier),
              n = trunc_i(std::ceil(2 * half / cell));
    std::vector<Vec3> points;
    for (int i = 0; i < n; ++i) {
        for (int j = 0; j < n; ++j) {
            Vec3 center(-half + (i + 0.5) * cell, 0, -half + (j + 0.5) * cell);
            if (chunk && !chunk(center)) continue;
            MapSpots tall;  // only the zones that reach the chunk: there are millions of tufts
            for (const GrassZone& zone : b.spots->tall_grass_zones)
                if (glm::length(zone.center - Vec2(center.x, center.z)) < zone.radius + cell)
                    tall.tall_grass_zones.push_back(zone);
            for (int k = 0; k < per_chunk; ++k) {
                double x = b.grass_rng.real(-10, 10);
                double z = b.grass_rng.real(-10, 10);
                Vec3 p = center + Vec3(x, 0, z);
                if ((!accept || accept(p)) && !tall.in_tall_grass(p)) points.push_back(p);
            }
        }
    }
    scatter(b, points, Kind::field, {0.7, 1.35});
}

void grass_area(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept,
                double tufts_per_m2, Kind kind) {
    if (b.grass_setting == 0 || b.leve) return;
    scatter(b, over_disc(b, center, radius, tufts_per_m2 * by_setting(b, kArea), accept), kind, {0.8, 1.45});
}

}  // namespace game
