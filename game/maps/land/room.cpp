#include "game/maps/land/room.h"

#include <algorithm>

#include "engine/base/exact.h"

namespace game {

void Room::changed() {
    constexpr double kBunker = 20, kHouse = 9, kBase = 22, kFarthest = 62;  // [m]
    features_.clear();
    for (const Bunker& it : m.bunkers) features_.push_back({it.center, kBunker, true});
    for (Vec3 it : m.houses) features_.push_back({it, kHouse, false});
    for (Vec3 it : m.bases) features_.push_back({it, kBase, false});
    for (const auto* places : {&m.pois, &m.extra_pois})
        for (const MapPlace& it : *places) features_.push_back({it.pos, poi_clear(it), false});
    grid_ = SegmentGrid(32);
    for (int i = 0; i < std::ssize(features_); ++i) {
        const Feature& it = features_[size_t(i)];
        grid_.add(i, it.center, it.center, it.radius + kFarthest);
    }
}

bool Room::_clear_of_features(Vec3 p, double margin) const {
    if (m.coast_dist(p) > -m.beach_width(p) - 6 - margin || _in_future_place(p, margin)) return false;
    if (!m.drawn_coast && m.near_sea(p, 0)) return false;  // in the bay before London
    return std::ranges::all_of(grid_.near(p), [&](int number) {
        const Feature& it = features_[size_t(number)];
        const double away = it.flat ? flat_distance(p, it.center) : glm::distance(p, it.center);
        return away >= it.radius + margin;
    });
}

bool Room::_in_future_place(Vec3 p, double margin) const {
    return std::ranges::any_of(m.future_places,
                               [&](const MapPlace& it) { return flat_distance(p, it.pos) < it.r + margin; });
}

bool Room::_forest_ok(Vec3 p) const {
    const double inside = m.half - 3;
    return _clear_of_features(p, 2) && std::abs(p.x) <= inside && std::abs(p.z) <= inside &&
           !b.in_footprint(p) && m.river.river_dist(p) >= m.river.river_bank + 2 &&
           m.roads.road_dist(p) >= 3 && m.swamp_at(p) <= 0.25;
}

bool Room::_grass_ok(Vec3 p) const {
    constexpr double kUnderWater = 0.1;  // how marshy it is
    const double kShore = m.river.river_bed + 0.6 * (m.river.river_bank - m.river.river_bed);
    return _clear_of_features(p, -4) && m.roads.road_dist(p) >= 0.6 && !b.in_footprint(p) &&
           m.river.river_dist(p) >= kShore && m.burn_at(p) <= 0.3 && m.swamp_at(p) <= kUnderWater;
}

bool Room::in_a_tree(Vec3 p, double reach) const {  // trunks are the only capsules of a map
    return std::ranges::any_of(b.bodies, [&](const MapBody& it) {
        return !it.shapes.empty() && it.shapes[0].form.kind == MapForm::Kind::capsule &&
               flat_distance(it.at.origin, p) < reach;
    });
}

bool Room::at_a_door(Vec3 p, double reach) const {
    return std::ranges::any_of(b.nav_links, [&](const NavLink& it) {
        return flat_distance(it.from, p) < reach || flat_distance(it.to, p) < reach;
    });
}

bool Room::is_taken(Vec3 p, double reach) const {
    constexpr float kFoot = 0.3f, kHead = 5;  // [m]: what lies lower or higher is in nothing's way
    auto meets = [&](const Transform& at, Vec3 half) {
        const Vec3 off = p - at.origin;
        if (std::abs(off.x) > 20 || std::abs(off.z) > 20 || -off.y + half.y < kFoot ||
            -off.y - half.y > kHead)
            return false;
        const Vec3 local = glm::abs(glm::transpose(at.basis) * flat(off)) - half;
        return std::max(local.x, local.z) < float(reach);
    };
    for (const MapProp& it : b.props)
        if (const Aabb box = b.prop_box(it.id); it.collide && !box.empty())
            if (meets({it.at.basis, it.at(box.center() * it.scale)}, box.size() * (it.scale / 2)))
                return true;
    for (const MapBody& body : b.bodies)
        for (const MapBody::Piece& it : body.shapes)
            if (it.form.kind != MapForm::Kind::mesh && (body.layer & MapBuilder::SOLID_LAYER) &&
                meets(body.at * it.at, it.form.kind == MapForm::Kind::box
                                           ? it.form.size * 0.5f
                                           : Vec3(it.form.size.x, it.form.size.y / 2, it.form.size.x)))
                return true;
    return false;
}

std::optional<Vec3> Room::_livre(Vec3 c, double r0, double r1, double raio, Rng& rng) const {
    constexpr double kLevel = 1.2, kDry = River::WATER_Y + 0.8;  // [m]
    constexpr double kWidest = 2.5;                              // [m] of what is put there, half of it
    constexpr double kDoor = 3;
    auto round = [](Vec3 at, double angle, double away) {
        return at + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
    };
    for (int i = 0; i < 28; ++i) {
        const double angle = rng.real() * kTurn;
        const Vec3 p = round(c, angle, rng.real(r0, r1));
        const double h = b.terrain_height(p);
        if (h < kDry || m.roads.road_dist(p) < raio + 1.5 || b.in_footprint(p) ||
            m.river.river_dist(p) < m.river.river_bank + raio || m.coast_dist(p) > -m.beach_width(p) - raio)
            continue;
        bool free = true;
        for (int k = 0; k < 6 && free; ++k) {
            const Vec3 rim = round(p, k * kTurn / 6, raio);
            free = !b.in_footprint(rim) && std::abs(b.terrain_height(rim) - h) <= kLevel;
        }
        const Vec3 spot(p.x, h, p.z);
        if (free && !is_taken(spot, std::min(raio, kWidest)) && !at_a_door(spot, kDoor)) return spot;
    }
    return {};
}

}  // namespace game
