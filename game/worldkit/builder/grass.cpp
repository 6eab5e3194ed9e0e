/*
 * Scatters tufts over the ground and records them cell by cell. Discs grow at once: over_disc()
 * throws points, grow() sorts them into cells, and add_tuft() packs each into a record or drops
 * it. A field is only noted with a seed, and GrassField::grow() later makes one cell at a time
 * through the same add_tuft(). Random numbers are set aside before threads share the work, so the
 * result doesn't depend on how they run. A field copies the tall zones when it is noted, so tall
 * grass placed afterwards is not left out of it.
 */
#include "game/worldkit/builder/grass.h"

#include "engine/base/exact.h"

namespace game {
namespace {

using Kind = MapGrass::Kind;

// Not 0 at the lowest setting, unlike the rows below: tall grass is there to hide in, so it stays
// for everybody.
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

// The generator as it was, and then so many draws further: what was drawn meanwhile can be drawn again by others.
Rng draws_of(Rng& rng, size_t count) {
    // The caller must name at least as many draws as the work will take from the copy, or two
    // pieces of work would get the same numbers.
    const Rng before = rng;
    for (size_t i = 0; i < count; ++i) rng.next();
    return before;
}

// Tries are many, so workers share them.
std::vector<Vec3> over_disc(MapBuilder& b, Vec3 center, double radius, double density,
                            const std::function<bool(Vec3)>& accept) {
    constexpr int kShare = 2000, kDraws = 2;
    struct Share {
        int tries;
        Rng rng;
        std::vector<Vec3> points = {};
    };
    std::vector<Share> shares;
    // Shares have a fixed size, whatever the number of threads. A radius of 30 m at 1.4 tufts a m2
    // gives 3958 tries, in shares of 2000 and 1958.
    for (int left = trunc_i(kPi * radius * radius * density); left > 0; left -= kShare) {
        const int tries = std::min(left, kShare);
        shares.push_back({tries, draws_of(b.grass_rng, size_t(tries) * kDraws)});
    }
    // Each call writes only to its own share, but `accept` is called from several threads at once.
    b.each(shares.size(), [&](size_t number) {
        Share& share = shares[number];
        for (int i = 0; i < share.tries; ++i) {
            double angle = share.rng.real() * 2 * kPi;
            // The root spreads points evenly over the area; without it they would crowd round the
            // center. Half of them land beyond 0.71 of the radius.
            double away = std::sqrt(share.rng.real()) * radius;
            Vec3 p = center + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
            if (!accept || accept(p)) share.points.push_back(p);
        }
    });
    std::vector<Vec3> points;
    size_t count = 0;
    for (const Share& share : shares) count += share.points.size();
    points.reserve(count);
    // Joined in the order of the shares, not in the order in which they were finished.
    for (const Share& share : shares) points.insert(points.end(), share.points.begin(), share.points.end());
    return points;
}

uint16_t packed(double share) { return static_cast<uint16_t>(std::clamp(share, 0.0, 1.0) * 65535); }

// How steeply the ground rises from a tuft's foot along one axis.
int8_t rise(const MapBuilder& b, Vec3 foot, Vec3 aside) {
    constexpr float kReach = 0.4f;     // [m]
    constexpr double kSteepest = 1.9;  // metres a metre
    const double up = b.terrain_height(foot + aside * kReach) - double(foot.y);
    // 64 stands for 45 degrees. The limit of 1.9 gives 121, which still fits in eight bits.
    return static_cast<int8_t>(std::clamp(up / double(kReach), -kSteepest, kSteepest) * 64);
}

// How bare the ground is at a place, 0 to 1: earth and rock bear little.
float bareness(const MapTerrain& g, Vec3 p) {
    if (!g.n) return 0;
    // Rounds to the nearest grid point; places off the ground take the tint of its edge. With a
    // half of 100 and a step of 2, 3 m gives point 52.
    auto nearest = [&](double along) {
        return size_t(std::clamp(trunc_i((along + g.half) / g.step + 0.5), 0, g.n));
    };
    const Color& tint = g.tints[nearest(p.z) * size_t(g.n + 1) + nearest(p.x)];
    // Green doesn't count. The palette's GRASS has 0.42 at most in red and blue, so it isn't bare
    // at all; DIRT with 0.66 comes to about 0.54.
    return smoothstep(0.45f, 0.85f, std::max(tint.r, tint.b));
}

struct Slab {  // something paved
    Vec3 at, x, z;
    Vec2 half;
};
bool covered(const std::vector<Slab>& slabs, Vec3 p) {
    constexpr float kReach = 0.25f;  // [m] of a tuft round its foot
    return std::ranges::any_of(slabs, [&](const Slab& it) {
        const Vec3 off = flat(p - it.at);
        return std::abs(glm::dot(off, it.x)) < it.half.x + kReach &&
               std::abs(glm::dot(off, it.z)) < it.half.y + kReach;
    });
}

}  // namespace

// Gathers the hard planes once, when it is made; parts added to the builder later are not in it.
class Paving {  // nothing grows through it
public:
    explicit Paving(const MapBuilder& b) {
        for (const MapPart& it : b.parts)
            if (it.form.kind == MapForm::Kind::plane && is_hard(b.materials[size_t(it.material)].pattern))
                all_.push_back({it.at.origin, it.at.basis[0], it.at.basis[2],
                                Vec2(it.form.size.x, it.form.size.z) / 2.0f});
    }
    std::vector<Slab> near(Vec3 middle) const {
        std::vector<Slab> some;
        // Half a cell's diagonal is about 0.71 of its side, so a whole side also covers the reach
        // that covered() adds.
        for (const Slab& it : all_)
            if (flat_distance(middle, it.at) < glm::length(it.half) + MapTuft::kCell) some.push_back(it);
        return some;
    }

private:
    static bool is_hard(Pattern pattern) {
        return pattern == Pattern::PAVING || pattern == Pattern::CONCRETE || pattern == Pattern::ASPHALT ||
               pattern == Pattern::PEDRA_CHAO;
    }
    std::vector<Slab> all_;
};

namespace {

Vec3 middle_of(IVec2 cell) { return (Vec3(cell.x, 0, cell.y) + Vec3(0.5f, 0, 0.5f)) * MapTuft::kCell; }

// Must match what add_tuft() draws, since grow() sets aside this many for each point.
constexpr size_t kTuftDraws = 3;
void add_tuft(const MapBuilder& b, MapGrass& to, Vec3 p, Sizes sizes, Rng& rng,
              const std::vector<Slab>& paving) {
    constexpr int kSteep = 54;      // 40 degrees, as rise() counts
    constexpr float kLeft = 0.12f;  // share of the grass to look at that grows on bare ground
    // All three are drawn before the first return, so a dropped tuft uses up as many numbers as
    // one that stays.
    double size = rng.real(sizes.least, sizes.most);
    double turn = rng.real();
    double height = rng.real(0.85, 1.2);
    if (covered(paving, p)) return;
    // A second random number out of the first, without a fourth draw: a turn of 0.51 gives 32.64,
    // so 0.64.
    const double luck = turn * 64 - std::floor(turn * 64);
    if (to.kind != Kind::tall && luck > lerp(1.0f, kLeft, bareness(b.ground, p))) return;
    // Before rise(), which measures from the height of the foot.
    p.y = static_cast<float>(b.terrain_height(p));
    const int8_t x = rise(b, p, {1, 0, 0}), z = rise(b, p, {0, 0, 1});
    // Both axes count together: 40 and 40 make 3200, above the limit of 2916, though either alone
    // would pass.
    if (x * x + z * z > kSteep * kSteep) return;  // it would stand off the bank on its edge
    // The place is a share of the cell, also below zero: in cells of 20 m, x = -5 lies in cell -1,
    // at 0.75. Size and height are in thousandths.
    to.tufts.push_back({packed(p.x / MapTuft::kCell - to.cell.x), packed(p.z / MapTuft::kCell - to.cell.y),
                        static_cast<uint16_t>(turn * 65536), static_cast<uint16_t>(size * 1000),
                        static_cast<uint16_t>(height * 1000), x, z, p.y});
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
        // Through 32 bits without a sign, or a negative y would fill the upper half and overwrite
        // x.
        uint64_t key = uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y);
        auto at = where.find(key);
        if (at == where.end()) {
            at = where.emplace(key, cells.size()).first;
            cells.push_back({cell, {}});
        }
        cells[at->second].points.push_back(p);
    }
    const Paving paving(b);
    const size_t first = b.grass.size();
    std::vector<Rng> rngs;
    // All records and generators are added before the threads start: adding to the lists while
    // they write could move the records under them.
    for (const Cell& cell : cells) {
        b.grass.push_back({kind, cell.cell, {}});
        rngs.push_back(draws_of(b.grass_rng, cell.points.size() * kTuftDraws));
    }
    b.each(cells.size(), [&](size_t i) {
        const std::vector<Slab> slabs = paving.near(middle_of(cells[i].cell));
        for (Vec3 p : cells[i].points) add_tuft(b, b.grass[first + i], p, sizes, rngs[i], slabs);
    });
}

}  // namespace

void tall_grass(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept) {
    // The zone is the full disc, even where `accept` refuses tufts, and doesn't depend on the
    // setting.
    b.spots->tall_grass_zones.push_back({{center.x, center.z}, static_cast<float>(radius)});
    grow(b, over_disc(b, center, radius, by_setting(b, kTall), accept), Kind::tall, {0.75, 1.3});
}

void grass_area(MapBuilder& b, Vec3 center, double radius, const std::function<bool(Vec3)>& accept,
                double tufts_per_m2, Kind kind) {
    if (b.grass_setting == 0 || b.leve) return;
    grow(b, over_disc(b, center, radius, tufts_per_m2 * by_setting(b, kArea), accept), kind, {0.8, 1.45});
}

void grass_field(MapBuilder& b, double half, std::function<bool(Vec3)> accept, double multiplier,
                 std::function<bool(Vec3)> chunk) {
    if (b.grass_setting == 0 || b.leve) return;
    const int tries = trunc_i(by_setting(b, kField) * multiplier);
    // Takes a single number now; the cells derive their own generators from it.
    b.grass_fields.push_back(
        std::make_shared<GrassField>(b, GrassField::Form{half, tries, b.grass_rng.next(), std::move(accept),
                                                         std::move(chunk), b.spots->tall_grass_zones}));
}

// --- the field -----------------------------------------------------------------------------------------------

GrassField::GrassField(const MapBuilder& b, Form form) : b_(b), form_(std::move(form)) {}
// Here, because Paving is complete only in this file and the unique_ptr has to delete it.
GrassField::~GrassField() = default;

MapGrass GrassField::grow(IVec2 cell) const {
    // On first use rather than in the constructor, so paving laid after the field was noted still
    // counts. It reads the builder, which must therefore outlive the field.
    std::call_once(all_built_, [&] { paving_ = std::make_unique<const Paving>(b_); });
    MapGrass it{Kind::field, cell, {}};
    const Vec3 middle = middle_of(cell);
    constexpr float kHalf = MapTuft::kCell / 2;
    // A cell that only touches the square still grows, and its points are tested below. With a
    // half of 50 m and cells of 20 m, a middle at 50 passes and one at 70 doesn't.
    if (std::abs(middle.x) > form_.half + kHalf || std::abs(middle.z) > form_.half + kHalf ||
        (form_.chunk && !form_.chunk(middle)))
        return it;
    MapSpots tall;  // only the zones that reach the cell
    for (const GrassZone& zone : form_.tall)
        if (glm::length(zone.center - Vec2(middle.x, middle.z)) < zone.radius + MapTuft::kCell)
            tall.tall_grass_zones.push_back(zone);
    const std::vector<Slab> slabs = paving_->near(middle);
    // From the seed and the cell alone, so a cell comes out the same whenever and in whatever
    // order it is grown.
    Rng rng(form_.seed ^ (uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y)) * 0x9e3779b97f4a7c15ull);
    for (int i = 0; i < form_.tries; ++i) {
        const double x = rng.real(-kHalf, kHalf);
        const double z = rng.real(-kHalf, kHalf);
        const Vec3 p = middle + Vec3(x, 0, z);
        if (std::abs(p.x) > form_.half || std::abs(p.z) > form_.half || (form_.accept && !form_.accept(p)) ||
            tall.in_tall_grass(p))
            continue;
        add_tuft(b_, it, p, {0.7, 1.35}, rng, slabs);
    }
    return it;
}

float GrassField::height_over(Vec3 point) const { return point.y - float(b_.terrain_height(point)); }

// Rounded up: a half of 50 m with cells of 20 m gives 3, so cells -3 to 2.
int GrassField::cells() const { return trunc_i(std::ceil(form_.half / MapTuft::kCell)); }

void grow_fields(MapBuilder& b) {
    for (const auto& field : b.grass_fields) {
        const int side = 2 * field->cells();
        std::vector<MapGrass> all(size_t(side) * size_t(side));
        // Each call fills its own slot. With a side of 6, number 8 is column 2 of row 1, which is
        // cell (-1, -2).
        b.each(all.size(),
               [&](size_t i) { all[i] = field->grow(IVec2(int(i) % side, int(i) / side) - field->cells()); });
        for (MapGrass& it : all)
            if (!it.tufts.empty()) b.grass.push_back(std::move(it));
    }
    // They are in the records now; if they stayed, they could be grown a second time.
    b.grass_fields.clear();
}

}  // namespace game
