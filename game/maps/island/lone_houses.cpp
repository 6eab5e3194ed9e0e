// Houses that stand alone in the country.
#include <array>

#include "engine/base/exact.h"
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

constexpr float kSide = 7;  // [m] from a house's middle, for most of them

std::array<Vec3, 9> corners(Vec3 p, float side) {  // and middles of what a house covers
    std::array<Vec3, 9> all;
    for (int i = 0; i < 9; ++i)
        all[size_t(i)] = p + Vec3(side * float(i / 3 - 1), 0, side * float(i % 3 - 1));
    return all;
}
bool _flat_for_house(const MapBuilder& b, Vec3 p, float side) {
    double low = kInfinity, high = -kInfinity;
    for (Vec3 it : corners(p, side)) {
        const double h = b.terrain_height(it);
        low = std::min(low, h), high = std::max(high, h);
    }
    return high - low <= 2.2;
}
// The nearest spot beside roads and houses; the point itself where there is none.
Vec3 _off_buildings(const LandBuild& v, Vec3 p, float side) {
    for (double off_road : {13, 8})  // [m]; a ramp may lead down from its door
        for (int away = 0; away <= 18; away += 3)
            for (int k = 0; k < 8; ++k) {
                const double angle = k * kTurn / 8;
                const Vec3 q = p + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
                if (v.m.roads.road_dist(q) >= off_road + side - kSide &&
                    std::ranges::none_of(corners(q, side), [&](Vec3 it) { return v.b.in_footprint(it); }) &&
                    _flat_for_house(v.b, q, side))
                    return q;
            }
    return p;
}

void capybaras(const LandBuild& v) {  // on the river's banks
    constexpr int kCount = 10;
    constexpr float kHalf = 0.6f;  // [m] of an animal
    const std::vector<Vec3>& river = v.m.river.river();
    for (int i = 0; i < kCount && v.m.river.exists(); ++i) {
        const Vec3 by = river[v.b.rng.u32() % river.size()];
        const double angle = v.b.rng.real() * kTurn;
        const double away = v.m.river.river_bank + v.b.rng.real(1, 4);
        Vec3 p = by + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
        p.y = float(v.b.terrain_height(p));
        bool level = true;
        for (float x : {-kHalf, kHalf})
            for (float z : {-kHalf, kHalf})
                level = level && std::abs(v.b.terrain_height(p + Vec3(x, 0, z)) - p.y) < kHalf / 2;
        if (level && !v.m.is_water(p)) prop(v.b, "capivara", p, v.b.rng.real() * kTurn, 1, false);
    }
}

}  // namespace

void _houses(LandBuild& v, Places& places) {
    auto place = [&](Vec3 p) {
        v.m.houses.push_back(p);
        v.room.changed();
        places.casinha(p, int(v.m.houses.size()) - 1);
    };
    auto next_side = [&] { return kSide + float(places.more_room(int(v.m.houses.size()))); };
    if (v.m.drawn_coast) {
        for (Vec3 p : FOTO_CASINHAS) place(_off_buildings(v, p, next_side()));
        return;
    }
    constexpr double kHilly = 0.45;
    for (int i = 0; i < 800 && v.m.houses.size() < 22; ++i) {
        const double x = v.b.rng.real(-v.m.half + 30, v.m.half - 30);
        const double z = v.b.rng.real(-v.m.half + 30, v.m.half - 30);
        Vec3 p(x, 0, z);
        if (!v.room._clear_of_features(p, 16) || v.m.river.river_dist(p) < v.m.river.river_bank + 12 ||
            v.m.near_sea(p, 20) || v.room._in_future_place(p, 12) || std::abs(v.m.hills_at(p)) > kHilly ||
            v.m.burn_at(p) > 0 || v.m.roads.road_dist(p) < 12 || !_flat_for_house(v.b, p, next_side()) ||
            std::ranges::any_of(v.m.houses, [&](Vec3 it) { return flat_distance(p, it) < 60; }))
            continue;
        p = _off_buildings(v, p, next_side());
        if (_flat_for_house(v.b, p, next_side())) place(p);
    }
    capybaras(v);
}

}  // namespace game
