#pragma once
// The small flat map with what bomb rounds ask of one: two sites, and starts for both teams.
#include "tests/game/match/match_test.h"

namespace game {

struct FlatBombMap : FlatMap {
    BombPlan plan;
    FlatBombMap() {
        for (float x : {-8, -4, 4, 8}) {  // nobody beside the charge
            plan.spawns_t.emplace_back(x, 0.1f, 30);
            plan.spawns_ct.emplace_back(x, 0.1f, -30);
        }
        plan.sites["A"].center = {-20, 0, 0};
        plan.sites["B"].center = {20, 0, 0};
        plan.waypoints["meio"] = {0, 0, 10};
        for (const std::string site : {"A", "B"}) {
            plan.routes[site] = {{"meio"}};
            plan.holds[site] = {plan.sites[site].center + Vec3(0, 0, 4)};
        }
    }
    const BombPlan* bomb_plan() const override { return &plan; }
    std::string_view site_at(Vec3 p) const override {
        for (const auto& [name, site] : plan.sites)
            if (flat_distance(p, site.center) < 5) return name;
        return "";
    }
};

}  // namespace game
