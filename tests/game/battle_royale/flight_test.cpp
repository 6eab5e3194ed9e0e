#include "game/battle_royale/flight.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct PlacesMap : GameMap {
    PlacesMap() {
        half = 600;
        for (int i = 0; i < 40; ++i)
            pois.push_back({i % 2 ? "Casinha" : "Lugar " + std::to_string(i),
                            {float(i * 28 - 560), 0, float(i % 5 * 40)}});
    }
};

TEST(Flight, CrossesTheMapOnTwoHeadings) {
    for (uint64_t seed = 0; seed < 100; ++seed) {
        Rng rng(seed);
        const auto flights = Flight::two(600, rng);
        ASSERT_EQ(flights.size(), 2u);
        EXPECT_LE(std::abs(glm::dot(flights[0].dir, flights[1].dir)), 0.501f) << seed;
        for (const Flight& it : flights)
            EXPECT_LT(glm::length(flat(it.at(Flight::length(600) / 2))), 0.41f * 600) << seed;
    }
}

TEST(DropPlan, EachBotHasAPlaceWithinReachAndNobodyJumpsBeforeTheMap) {
    const PlacesMap map;
    for (uint64_t seed = 0; seed < 30; ++seed) {
        Rng rng(seed);
        const auto flights = Flight::two(map.half, rng);
        DropPlan plan(map);
        for (float at : DropPlan::spread(59, Flight::length(map.half), rng)) {
            const DropPlan::Jump jump = plan.plan(at, flights[0], rng);
            EXPECT_LE(std::max(std::abs(jump.toward.x), std::abs(jump.toward.z)), 585) << seed;
            const Vec3 over = flights[0].at(jump.at);
            EXPECT_LE(std::max(std::abs(over.x), std::abs(over.z)), 600) << seed;
        }
    }
}

TEST(DropPlan, SomeChooseAShipAndNobodyElseTheSea) {
    struct Coast : GameMap {
        Coast() {
            half = 600;
            pois = {{"Navio", {0, 0, 300}, 20}};
        }
        Vec3 land_point(Vec3 p, float) const override { return {p.x, p.y, std::min(p.z, 100.0f)}; }
    };
    const Coast map;
    const Flight along{{-640, Flight::HEIGHT, 300}, {1, 0, 0}};
    int on_board = 0;
    for (uint64_t seed = 0; seed < 40; ++seed) {
        Rng rng(seed);
        const Vec3 to = DropPlan(map).plan(640, along, rng).toward;
        const bool ship = flat_distance(to, map.pois[0].pos) <= 16.1f;
        on_board += ship;
        EXPECT_TRUE(ship || to.z <= 100) << seed;
    }
    EXPECT_GT(on_board, 10);
}

}  // namespace
}  // namespace game
