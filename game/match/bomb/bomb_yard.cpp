/*
 * Lays out a small bomb plan by hand, with the teams 60 m apart and a site on either side, and
 * tells which site a point lies in.
 */
#include "game/match/bomb/bomb_yard.h"

namespace game {

BombYard::BombYard() {
    for (float x = -8; x <= 8; x += 4) {
        plan_.spawns_t.emplace_back(x, 0.1f, 30);
        plan_.spawns_ct.emplace_back(x, 0.1f, -30);
    }
    plan_.sites["A"].center = {-18, 0, 0};
    plan_.sites["B"].center = {18, 0, 0};
    plan_.waypoints = {{"oeste", {-27, 0, 22}},
                       {"leste", {27, 0, 22}},
                       {"meio", {0, 0, 10}},
                       {"fundo_a", {-27, 0, 7}},
                       {"fundo_b", {27, 0, 7}}};
    // Names must be keys of the waypoints above, because bots look them up with at().
    plan_.routes["A"] = {{"oeste", "fundo_a"}, {"meio"}};
    plan_.routes["B"] = {{"leste", "fundo_b"}, {"meio"}};
    plan_.holds["A"] = {{-22, 0, -4}, {-14, 0, -5}, {-22, 0, 5}, {-13, 0, 3}, {-17, 0, 0}};
    plan_.holds["B"] = {{22, 0, -6}, {14, 0, -4}, {21, 0, 5}, {13, 0, 4}, {17, 0, 0}};
    plan_.holds["meio"] = {{-4, 0, -9}, {4, 0, -10}, {0, 0, -14}};
}

std::string_view BombYard::site_at(Vec3 point) const {
    constexpr float kRadius = 6.5f, kTall = 3;  // [m]
    // The centres are 36 m apart, so the circles can't overlap and order doesn't matter. The view
    // points at the key in plan_ and lives as long as the yard.
    for (const auto& [name, site] : plan_.sites)
        if (flat_distance(point, site.center) < kRadius && std::abs(point.y) < kTall) return name;
    return "";
}

}  // namespace game
