/*
 * Places single props and checks what the builder works out for them from name, place and size,
 * and how many random draws that costs.
 */
#include "game/worldkit/builder/props.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Props, NamesGiveTheMarks) {
    // The marks come from the name alone; the call gives neither surface nor softness.
    struct Case {
        std::string_view name, surface;
        float soft;
        bool climb;
    } const cases[] = {
        {"barril_vinho", "madeira", 0.6f, false},
        {"exploding_barrel", "metal", 1, false},
        {"tires", "", 1, false},
        {"rocha_b", "", 1, true},
        {"crate", "madeira", 0.65f, false},
    };
    MapBuilder b;
    for (const Case& c : cases) {
        const MapProp& it = prop(b, c.name, {0, 0, 0});
        EXPECT_EQ(it.surface, c.surface) << c.name;
        EXPECT_EQ(it.soft, c.soft) << c.name;
        EXPECT_EQ(it.climb, c.climb) << c.name;
    }
}

TEST(Props, EachTakesItsDrawsEvenWhereNothingIsPlaced) {
    MapBuilder b;
    container(b, {50, 0, 0}, 0);
    EXPECT_EQ(b.rng.draws(), 1u);
    clutter(b, {200, 0, 0});  // far from any street
    // Clutter takes its two draws although it places nothing here, so what is built later keeps
    // its random numbers.
    EXPECT_EQ(b.rng.draws(), 3u);
    EXPECT_EQ(b.props.size(), 1u);
    b._mark_footprint({0, 0, 0}, Mat3(1), {-4, 0, -4}, {4, 0, 4});
    clutter(b, {0, 0, 0});
    // Inside a footprint it gives up before drawing.
    EXPECT_EQ(b.rng.draws(), 3u);
}

TEST(Props, OldBinsBecomeThoseOfTheRoomOrTheStreet) {
    MapBuilder b;
    b._mark_footprint({0, 0, 0}, Mat3(1), {-4, 0, -4}, {4, 0, 4});
    EXPECT_EQ(prop(b, "dumpster", {0, 0, 0}).id, "lixeira_casa");
    std::string outside = prop(b, "dumpster", {20, 0, 0}).id;
    EXPECT_TRUE(outside == "lixeira_a" || outside == "lixeira_b");
    // The choice between the two street bins hangs on the place, not on a draw.
    EXPECT_EQ(prop(b, "dumpster", {20, 0, 0}).id, outside);
}

TEST(Props, OnlyRocksTakeAnySize) {
    MapBuilder b;
    // A crate asked for at double size is held at 1.15.
    EXPECT_EQ(prop(b, "crate", {0, 0, 0}, 0, 2).scale, 1.15f);
    EXPECT_EQ(prop(b, "rocha_a", {9, 0, 0}, 0, 2).scale, 2);
    EXPECT_EQ(prop(b, "sack_trench", {19, 0, 0}, 0, 0.5).scale, 0.5f);
}

}  // namespace
}  // namespace game
