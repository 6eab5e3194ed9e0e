// Where the island ends: what stands on it is dry, what floats has water under it, and its bridge meets both shores.
#include "game/maps/island/island.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/base/exact.h"
#include "game/maps/places/favela_ground.h"
#include "game/maps/places/london.h"
#include "game/maps/played/island_map.h"
#include "tests/game/maps/packed_island.h"

namespace game {
namespace {

// The largest coast_dist over a disc, taken at its middle, half-way out and on its rim in 48
// directions, 7.5 degrees apart. Land is negative, so a result below -1 means that each sample
// lies more than 1 inland.
double wettest(const Island& island, Vec3 center, double radius) {
    double most = -kInfinity;
    for (int i = 0; i < 48; ++i)
        for (double share : {0.0, 0.5, 1.0}) {
            const double turn = i * 2 * double{kPi} / 48;
            const Vec3 p = center + Vec3(exact::cos(turn), 0, exact::sin(turn)) * float(share * radius);
            // Swamp counts as 99 whatever the distance to the coast, so a place that touches it
            // fails even far inland.
            most = std::max(most, island.swamp_at(p) > 0.05 ? 99 : island.coast_dist(p));
        }
    return most;
}

TEST(IslandTest, WhatStandsOnLandIsDry) {
    const Island& island = packed_island();
    ASSERT_TRUE(island.has_mask());
    constexpr std::string_view kAfloat[] = {"Porto", "Aldeia Alagada", "Navio Encalhado"};
    std::vector<MapPlace> dry = island.pois;
    // Of the extra places, the three named above are left out, since they stand in or over water.
    // The island's pois are all taken.
    for (const MapPlace& place : island.extra_pois)
        if (std::ranges::find(kAfloat, place.name) == std::end(kAfloat)) dry.push_back(place);
    for (Vec3 base : island.bases) dry.push_back({"base", base, 32});
    dry.push_back({"castle hill", {511, 0, 236}, 66});
    dry.push_back({"fence of the radar", {-262, 0, -240}, 110});
    // Twelve small discs in a grid of three by four cover the long field, which one circle would
    // overshoot.
    for (float x : {-750.0f, -700.0f, -640.0f})
        for (float z : {-240.0f, -100.0f, 30.0f, 170.0f}) dry.push_back({"airfield", {x, 0, z}, 8});
    for (Vec2 at : {Vec2(-564, -454), {-538, -506}, {-449, -558}, {-361, -610}, {-296, -548}})
        dry.push_back({"wind turbine", {at.x, 0, at.y}, 15});
    for (Vec2 at :
         {Vec2(-280, -23), {-342, -88}, {-382, -80}, {-690, 698}, {-520, 700}, {19, -255},  {-113, -308},
          {-135, -410},    {76, -522},  {70, -545},  {290, -268}, {264, -244}, {373, -180}, {580, 170},
          {640, 404},      {596, 487},  {440, 568},  {490, 640},  {362, 456},  {17, 498}})
        dry.push_back({"end of a road", {at.x, 0, at.y}, 12});
    // The lot's radius about its middle holds the house however it is turned, so yaw plays no part
    // here.
    for (const LondonLot& lot : LD_CASAS)
        dry.push_back({"house of London", {lot.at.x, 0, lot.at.y}, float(lot.radius())});
    for (const MapPlace& it : dry)
        EXPECT_LT(wettest(island, it.pos, it.r), -1)
            << fmt::format("{} at {:.0f}, {:.0f}", it.name, it.pos.x, it.pos.z);
}

TEST(IslandTest, ShipsLieInTheSeaAndTheVillageOnStiltsInAShallowLagoon) {
    const Island& island = packed_island();
    for (Vec2 ship : {Vec2(850, 155), {836, 396}, {757, 230}, {736, 323}, {723, 466}, {215, 570}})
        EXPECT_GT(island.coast_dist({ship.x, 0, ship.y}), 10) << ship.x;
    for (Vec2 house : {Vec2(-175, 548),
                       {-156, 586},
                       {-147, 634},
                       {-90, 691},
                       {-28, 648},
                       {1, 724},
                       {29, 582},
                       {53, 558},
                       {-28, 605}}) {
        const Vec3 p(house.x, 0, house.y);
        // The bed must lie between 1.3 and 2.3 below zero, and 1.5 below zero there must be water.
        EXPECT_NEAR(island._height_at(p), -1.8, 0.5) << house.x;
        EXPECT_TRUE(island.is_water(p + Vec3(0, -1.5f, 0))) << house.x;
    }
    // 0.6 either way allows from 0 to 1.2, so at these three spots the ground is not below zero.
    for (Vec2 foot : {Vec2(-28, 500), {-130, 528}, {127, 665}})  // where one steps up from the ground
        EXPECT_NEAR(island._height_at({foot.x, 0, foot.y}), 0.6, 0.6) << foot.x;
}

// Hills behind the coast, and the rise of the ground towards the beach, leave paved yards alone.
TEST(IslandTest, WhatIsPavedIsLevel) {
    const Island& drawn = packed_island();
    // Empty pictures give the island its plain coast, which has to keep the same yards level as
    // the drawn one.
    const Island plain{IslandImages()};
    for (const Island* island : {&drawn, &plain}) {
        std::vector<MapPlace> yards = island->pois;
        for (Vec3 base : island->bases) yards.push_back({"a base", base});
        for (const MapPlace& it : island->extra_pois)
            if (it.kind == "cidade") yards.push_back(it);
        for (const MapPlace& it : yards) {
            // A yard without a kind is tried on a square reaching 15 each way, others on one of
            // 0.9 of their radius. With a radius of 40 that is -36, 0 and 36 on both axes, so the
            // corners lie 51 out, beyond the circle itself.
            const double half = it.kind.empty() ? 15 : 0.9 * it.r;
            for (double x : {-half, 0.0, half})
                for (double z : {-half, 0.0, half})
                    EXPECT_NEAR(island->_height_at(it.pos + Vec3(x, 0, z)), 0, 0.02)
                        << it.name << " " << x << " " << z;
        }
    }
}

TEST(IslandTest, TheBridgeReachesFromShoreToShore) {
    const Island& island = packed_island();
    // The same point is among the ends of roads that must be dry above, so a road's end and the
    // bridge's head meet.
    EXPECT_LT(flat_distance(island.bridge_head(), {264, 0, -244}), 10);
    // Distance to the coast at a point on the bridge's line, counted from the island's middle. It
    // is negative on land.
    auto at = [&](double along) {
        return island.coast_dist(island.island_c + island.bridge_dir() * float(along));
    };
    EXPECT_LT(at(island.bridge.start), 0);
    EXPECT_LT(at(island.bridge.end()), 0);
    // Both ends on land would also hold for a bridge that never left one shore, so its middle must
    // be more than 100 out over water.
    EXPECT_GT(at(island.bridge.start + island.bridge.length / 2), 100);
}

// A pixel's own value in its middle; beyond the picture there is nothing but ever deeper sea.
TEST(IslandTest, ReadsThePictureBetweenAndBeyondItsPixels) {
    IslandImages images;
    images.coast_side = images.feature_side = 4;
    for (int i = 0; i < 16; ++i) {
        // The distance is stored as (metres + 512) * 64 in two bytes, the high one first. Pixel 5
        // holds -20: 492 * 64 = 31488, which is bytes 123 and 0.
        const int value = (512 - 4 * i) * 64;  // metres: 0, -4, -8, ...
        // The third byte is the marsh as a share of 255. Steps of 17 take it from 0 at pixel 0 to
        // 255 at pixel 15, hence pixel / 15 below.
        images.coast.insert(images.coast.end(),
                            {uint8_t(value >> 8), uint8_t(value & 255), uint8_t(i * 17), 51});
        images.features.insert(images.features.end(), {uint8_t(i), 0, 255, 0});
    }
    // The middle of column i and row j on the ground. Four pixels span 1950, so each is 487.5 wide
    // and the first has its middle at -731.25.
    auto middle = [](int i, int j) {
        return Vec3(((float(i) + 0.5f) / 4 - 0.5f) * 1950, 0, ((float(j) + 0.5f) / 4 - 0.5f) * 1950);
    };
    for (IVec2 it : {IVec2(0, 0), {1, 0}, {2, 1}, {3, 2}, {3, 3}}) {
        // Pixels lie row after row, with x along the row and z from row to row: column 2 of row 1
        // is pixel 6.
        const int pixel = it.y * 4 + it.x;
        EXPECT_NEAR(images._mask_at(middle(it.x, it.y), IslandImages::distance), -4 * pixel, 0.01);
        EXPECT_NEAR(images._mask_at(middle(it.x, it.y), IslandImages::marsh), pixel / 15.0, 0.001);
        EXPECT_NEAR(images._feat_at(middle(it.x, it.y), 0), pixel, 0.01);
    }
    // The corner where pixels 5, 6, 9 and 10 meet. Each has an equal share there, so the index
    // comes to 7.5 and the distance to -30.
    const Vec3 between = (middle(1, 1) + middle(2, 2)) * 0.5f;
    EXPECT_NEAR(images._mask_at(between, IslandImages::distance), -4 * 7.5, 0.01);
    // The picture ends at 975, half of 1950, so this is 100 past its edge. Repeating the edge
    // there would give -36, half-way between pixels 7 and 11, and not a distance out at sea.
    const Vec3 beyond(975 + 100, 0, 0);
    EXPECT_NEAR(images._mask_at(beyond, IslandImages::distance), 18 + 100 + 1950 / 8.0, 0.1);
    EXPECT_EQ(images._mask_at(beyond, IslandImages::marsh), 0);
    // Each pixel holds 255 in this channel, so 0 shows that the border is not stretched outwards.
    EXPECT_EQ(images._feat_at(beyond, 2), 0);
}

TEST(IslandTest, HasTwentyNinePlacesBesideTheSixOfEachMap) {
    const Island& island = packed_island();
    const std::vector<MapPlace> all = island.all_places();
    // The six places of the map come first, so index 6 falls on the first of the three bases.
    ASSERT_EQ(all.size(), 6u + 3 + 29);
    EXPECT_EQ(all[6].name, "Base Sul");
    EXPECT_EQ(island.extra_pois.front().name, "Cidade Grande");
    // Places are held to their position as well as their name: one put into the middle of the list
    // moves those behind it and fails here.
    EXPECT_EQ(island.extra_pois[20].name, "Posto Militar");
    EXPECT_EQ(island.extra_pois.back().name, "Farol");
    EXPECT_EQ(island.half, 900);
    const MapPlace& cave = island.extra_pois[13];
    ASSERT_EQ(cave.name, "Caverna Escura");
    const std::vector<Vec3>& path = island.cave_path(cave.pos);
    ASSERT_EQ(path.size(), 24u);
    EXPECT_NEAR(path.front().x, cave.pos.x - 30, 0.01);
    // A point that is no cave's gets an empty path, not that of the nearest cave.
    EXPECT_TRUE(island.cave_path({0, 0, 0}).empty());
}

// The ground of each kind of place, as its builders count on it.
TEST(IslandTest, TheGroundIsWhatPlacesNeed) {
    // A copy, because its bunkers are replaced below while other tests read packed_island() too.
    Island island = packed_island();
    EXPECT_NEAR(island._height_at({-738, 0, -35}), 0, 1e-6);  // the runway
    EXPECT_LE(island._height_at({650, 0, 250}), 0.1);         // the harbour
    EXPECT_NEAR(island._height_at({17, 0, 40}), 0, 1e-6);     // the stadium
    EXPECT_GE(island._height_at({511, 0, 236}), 15);          // the castle's hill
    EXPECT_NEAR(island._height_at({700, 0, -600}), Island::ISLAND_Y, 1e-6);
    // Half the lot's size each way, turned by its yaw, gives the four corners of the house. All
    // must lie level at ISLAND_Y, or a wall would hang in the air or sink in.
    for (const LondonLot& lot : LD_CASAS)
        for (float x : {-0.5f, 0.5f})
            for (float z : {-0.5f, 0.5f})
                EXPECT_NEAR(
                    island._height_at(Vec3(lot.at.x, 0, lot.at.y) +
                                      from_yaw(float(lot.yaw)) * Vec3(x * lot.size.x, 0, z * lot.size.y)),
                    Island::ISLAND_Y, 0.01);
    const Vec3 center(-338.5f, 0, -384);
    // The one bunker is set anew for each quarter turn. The points below are in its own axes, so a
    // turn the wrong way would put the ramp on another side and fail.
    for (float yaw : {0.0f, kPi / 2, kPi, 3 * kPi / 2}) {
        // The last value is the level of the ground around the bunker. From 2 the pit goes down
        // 4.5 to -2.5, and half-way up the ramp the ground is at -0.25.
        island.bunkers = {{center, yaw, 2}};
        auto height = [&](float x, float z) {
            return island._height_at(center + from_yaw(yaw) * Vec3(x, 0, z));
        };
        EXPECT_NEAR(height(7, -3.5f), 2 - 4.5, 1e-3) << yaw;   // the pit, to its corner
        EXPECT_NEAR(height(0, 10.5f), 2 - 2.25, 1e-3) << yaw;  // half-way up the ramp
        EXPECT_NEAR(height(12, 0), 2, 1e-3) << yaw;            // the level ground round it
    }
}

TEST(IslandTest, WithoutPicturesItHasACoastAllTheSame) {
    const Island island{IslandImages()};
    EXPECT_FALSE(island.drawn_coast);
    EXPECT_EQ(island.half, 600);
    EXPECT_EQ(island.extra_pois.size(), 20u);
    EXPECT_EQ(island.future_places.size(), 8u);
    for (const MapPlace& place : island.pois) EXPECT_LT(island.coast_dist(place.pos), 0) << place.name;
    // Two points on the line to the bridge enclose the island's edge: at 230 one is still within
    // island_r, at 240 no longer.
    EXPECT_LT(island.island_dist(island.island_c + island.bridge_dir() * 230.0f), island.island_r);
    EXPECT_GT(island.island_dist(island.island_c + island.bridge_dir() * 240.0f), island.island_r);
    // sea_dist grows inland: it is 0 out at sea, on the side of the island away from the bridge,
    // and more than sea_outer at the bridge's head on the mainland.
    EXPECT_NEAR(island.sea_dist(island.island_c - island.bridge_dir() * 900.0f), 0, 1e-3);

    // Its bridge reaches the mainland, its river runs from sea to sea past all places, and a road leads to the bridge.
    EXPECT_GT(island.sea_dist(island.bridge_head()), island.sea_outer);
    EXPECT_LT(island.coast_dist(island.bridge_head()), 0);
    // Asserted first, since front() and back() below need a river that has points.
    ASSERT_TRUE(island.river.exists());
    EXPECT_GT(island.coast_dist(island.river.river().front()), 0);
    EXPECT_GT(island.coast_dist(island.river.river().back()), 0);
    // The place's own radius is added to the bank, so the river misses the whole of it and not
    // just its middle.
    for (const auto* places : {&island.pois, &island.extra_pois})
        for (const MapPlace& place : *places)
            EXPECT_GT(island.river.river_dist(place.pos), island.river.river_bank + place.r) << place.name;
    ASSERT_EQ(island.roads.road_lines().size(), 32u);
    EXPECT_FALSE(island.roads.road_route(Vec3(0, 0, 140), island.bridge_head(), 80).empty());
}

// By which it snows there, and the first circle of fire holds it.
TEST(IslandTest, TheMatchKnowsWhereLondonIs) {
    Game game;
    const Game::Use use{game};
    for (const bool drawn : {true, false}) {
        const IslandMap map(drawn ? packed_island_images() : IslandImages());
        // The result of find is read at once, so both islands must have a place of this kind. The
        // map is a copy of neither: it is built anew for each coast.
        const MapPlace london = *std::ranges::find(map.island().extra_pois, "londres", &MapPlace::kind);
        EXPECT_LT(flat_distance(map.island_c, london.pos), 1);
        EXPECT_LT(map.island_dist(london.pos), map.island_r);
        EXPECT_GT(map.island_dist(map.bases[0]), map.island_r + 100);
        // A point on the rim of the island's circle, on the side of the bridge.
        const Vec3 shore = map.island_c + map.island().bridge_dir() * float(map.island().island_r);
        EXPECT_LT(map.shore_dist(shore), 60) << "one hears the sea";
        EXPECT_GT(map.shore_dist(london.pos), 100);
    }
}

// Row after row of the favela rises by two metres, and a road leads up beside it.
TEST(FavelaGround, RisesInTerracesWithARoadBesideThem) {
    const Vec3 c(100, 0, -50);
    for (int row = 0; row < FAV_ROWS; ++row) {
        // Height at so many metres into a row, v to the side of the middle. The 40 is the ground
        // that was there before the favela. The terraces are tried at v of 0 and -90, the road at
        // 98.
        auto at = [&](double into, double v) {
            return favela_ground(c + Vec3(v, 0, -FAV_U + FAV_ROW * row + into), c, 40);
        };
        EXPECT_NEAR(at(4, 0), 2 * row - 0.12, 1e-4) << row;
        EXPECT_NEAR(at(13, -90), 2 * row - 0.12, 1e-4) << row;
        // The road climbs two metres along each row: near 2 * row at its start and two more at its
        // end. The cap of 18 takes hold from row 9 on, where 2 * 9 + 2 would be 20.
        EXPECT_NEAR(at(1, 98), 2 * row, 1e-4) << row;
        EXPECT_NEAR(at(13.5, 98), std::min(2 * row + 2, 18), 0.05) << row;
    }
    // Just outside, 84.1 along z or 110.1 against x, the height passed in comes back exactly as it
    // was.
    EXPECT_EQ(favela_ground(c + Vec3(0, 0, 84.1f), c, 40), 40);
    EXPECT_EQ(favela_ground(c + Vec3(-110.1f, 0, 0), c, 40), 40);
}

}  // namespace
}  // namespace game
