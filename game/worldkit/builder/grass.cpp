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

std::vector<Vec3> over_field(MapBuilder& b, double half, const std::function<bool(Vec3)>& accept,
                             double multiplier, const std::function<bool(Vec3)>& chunk) {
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
    return points;
}

uint16_t packed(double share) { return static_cast<uint16_t>(std::clamp(share, 0.0, 1.0) * 65535); }

// How steeply the ground rises from a tuft's foot along one axis.
int8_t rise(const MapBuilder& b, Vec3 foot, Vec3 aside) {
    constexpr float kReach = 0.4f;     // [m]
    constexpr double kSteepest = 1.9;  // metres a metre
    const double up = b.terrain_height(foot + aside * kReach) - double(foot.y);
    return static_cast<int8_t>(std::clamp(up / double(kReach), -kSteepest, kSteepest) * 64);
}

// What is paved round a cell: nothing grows through it.
class Paving {
public:
    explicit Paving(const MapBuilder& b) {
        for (const MapPart& it : b.parts)
            if (it.form.kind == MapForm::Kind::plane && is_hard(b.materials[size_t(it.material)].pattern))
                all_.push_back(&it);
    }
    void go_to(Vec3 center) {
        near_.clear();
        for (const MapPart* it : all_)
            if (flat_distance(center, it->at.origin) < glm::length(it->form.size) / 2 + MapTuft::kCell)
                near_.push_back(it);
    }
    bool covers(Vec3 p) const {
        constexpr float kReach = 0.25f;  // [m] of a tuft round its foot
        return std::ranges::any_of(near_, [&](const MapPart* it) {
            const Vec3 off = flat(p - it->at.origin);
            return std::abs(glm::dot(off, it->at.basis[0])) < it->form.size.x / 2 + kReach &&
                   std::abs(glm::dot(off, it->at.basis[2])) < it->form.size.z / 2 + kReach;
        });
    }

private:
    static bool is_hard(Pattern pattern) {
        return pattern == Pattern::PAVING || pattern == Pattern::CONCRETE || pattern == Pattern::ASPHALT ||
               pattern == Pattern::PEDRA_CHAO;
    }
    std::vector<const MapPart*> all_, near_;
};

// How bare the ground is at a place, 0 to 1: earth and rock bear little.
float bareness(const MapTerrain& g, Vec3 p) {
    if (!g.n) return 0;
    auto nearest = [&](double along) {
        return size_t(std::clamp(trunc_i((along + g.half) / g.step + 0.5), 0, g.n));
    };
    const Color& tint = g.tints[nearest(p.z) * size_t(g.n + 1) + nearest(p.x)];
    return smoothstep(0.45f, 0.85f, std::max(tint.r, tint.b));
}

// Cells in the order of their first point.
void grow(MapBuilder& b, const std::vector<Vec3>& points, Kind kind, Sizes sizes) {
    struct Cell {
        IVec2 cell;
        std::vector<Vec3> points;
    };
    std::vector<Cell> cells;
    std::unordered_map<uint64_t, size_t> where;
    for (Vec3 p : points) {
        IVec2 cell(floor_i(p.x / MapTuft::kCell), floor_i(p.z / MapTuft::kCell));
        uint64_t key = uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y);
        auto at = where.find(key);
        if (at == where.end()) {
            at = where.emplace(key, cells.size()).first;
            cells.push_back({cell, {}});
        }
        cells[at->second].points.push_back(p);
    }
    constexpr int kSteep = 54;      // 40 degrees, as rise() counts
    constexpr float kLeft = 0.12f;  // share of the grass to look at that grows on bare ground
    Paving paving(b);
    for (const Cell& cell : cells) {
        MapGrass& grass = b.grass.emplace_back(MapGrass{kind, cell.cell, {}});
        paving.go_to((Vec3(cell.cell.x, 0, cell.cell.y) + 0.5f) * MapTuft::kCell);
        for (Vec3 p : cell.points) {
            double size = b.grass_rng.real(sizes.least, sizes.most);
            double turn = b.grass_rng.real();
            double height = b.grass_rng.real(0.85, 1.2);
            if (paving.covers(p)) continue;
            const double luck = turn * 64 - std::floor(turn * 64);
            if (kind != Kind::tall && luck > lerp(1.0f, kLeft, bareness(b.ground, p))) continue;
            p.y = static_cast<float>(b.terrain_height(p));
            const int8_t x = rise(b, p, {1, 0, 0}), z = rise(b, p, {0, 0, 1});
            if (x * x + z * z > kSteep * kSteep) continue;  // it would stand off the bank on its edge
            grass.tufts.push_back({packed(p.x / MapTuft::kCell - cell.cell.x),
                                   packed(p.z / MapTuft::kCell - cell.cell.y),
                                   static_cast<uint16_t>(turn * 65536), static_cast<uint16_t>(size * 1000),
                                   static_cast<uint16_t>(height * 1000), x, z, p.y});
        }
    }
}

// No points are looked for where a former build has kept what they came to.
void scatter(MapBuilder& b, Kind kind, Sizes sizes, const std::function<std::vector<Vec3>()>& points) {
    const size_t before = b.grass.size();
    MapStore::GrassCall call{.began = b.rng.state()};
    if (b.store && b.store->take_grass(call, b.grass)) {
        b.grass_rng.set_state(call.ended);
        ++b.cache_hits;
    } else {
        grow(b, points(), kind, sizes);
    }
    call.ended = b.grass_rng.state();
    call.cells = b.grass.size() - before;
    b.grass_calls.push_back(call);
}

}  // namespace

void tall_grass(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept) {
    b.spots->tall_grass_zones.push_back({{center.x, center.z}, static_cast<float>(radius)});
    scatter(b, Kind::tall, {0.75, 1.3},
            [&] { return over_disc(b, center, radius, by_setting(b, kTall), accept); });
}

void grass_field(MapBuilder& b, double half, const std::function<bool(Vec3)>& accept, double multiplier,
                 const std::function<bool(Vec3)>& chunk) {
    if (b.grass_setting == 0 || b.leve) return;
    scatter(b, Kind::field, {0.7, 1.35}, [&] { return over_field(b, half, accept, multiplier, chunk); });
}

void grass_area(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept,
                double tufts_per_m2, Kind kind) {
    if (b.grass_setting == 0 || b.leve) return;
    scatter(b, kind, {0.8, 1.45},
            [&] { return over_disc(b, center, radius, tufts_per_m2 * by_setting(b, kArea), accept); });
}

}  // namespace game
