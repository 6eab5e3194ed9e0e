/*
 * Checks the marks that players set in the world, from the list of pings to the spot on the
 * screen. The first test works on the list alone, the second looks from the player's eyes at a
 * bot, and the third turns world points into hud positions. The pings are shared through
 * Pings::current().
 */
#include "game/hud/world_markers.h"

#include "engine/scene/graphics.h"
#include "game/shared/bot.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct WorldMarkers : PlayerTest {
    Pings& pings = Pings::current();
    std::string kinds() const {
        std::string all;
        for (const Pings::Mark& it : pings.marks) all += it.by + ":" + it.kind + " ";
        return all;
    }
};

TEST_F(WorldMarkers, EverybodyHasOnePlaceAndTheOldestGoes) {
    pings.add({Vec3(1), "destino", "", "Ana"});
    pings.add({Vec3(2), "destino", "", "Rui"});
    // Ana's second place takes away her first and goes to the end, behind Rui's.
    pings.add({Vec3(3), "destino", "", "Ana"});
    EXPECT_EQ(kinds(), "Rui:destino Ana:destino ");
    // Two places and five enemies make seven marks. With Ana's place in front, Rui's older one is
    // what had to go.
    for (int i = 0; i < 5; ++i) pings.add({Vec3(0), "inimigo", "", "Rui"});
    EXPECT_EQ(pings.marks.size(), Pings::MAX_MARKS);
    EXPECT_EQ(pings.marks.front().by, "Ana");
    // A mark that is exactly as old as its life still counts. The 0.01 that follows ends the
    // enemies, but not the place, which lasts longer.
    pings.tick(Pings::ENEMY_LIFE);
    EXPECT_EQ(pings.marks.size(), Pings::MAX_MARKS);
    pings.tick(0.01f);
    EXPECT_EQ(kinds(), "Ana:destino ");
    pings.tick(Pings::LIFE);
    EXPECT_EQ(kinds(), "");
}

TEST_F(WorldMarkers, AnEnemyIsMarkedAndAFriendIsNot) {
    Player& me = place();
    me.team = 0;
    EXPECT_FALSE(Pings::probe(me));  // the sky
    auto made = make<BotSoldier>();
    made->add_shape(box_shape({1, 3.6f, 1}));
    made->set_position({0, 0, -10});
    made->team = 1, made->display_name = "Lobo";
    BotSoldier& bot = world.add(std::move(made));
    steps(1);
    auto target = Pings::probe(me);
    ASSERT_TRUE(target);
    EXPECT_EQ(target->kind, "inimigo");
    EXPECT_EQ(target->label, "Lobo");
    bot.team = 0;
    target = Pings::probe(me);
    ASSERT_TRUE(target);
    // A friend is no enemy, but the look still ends on something, so a plain place is marked.
    EXPECT_EQ(target->kind, "destino");
}

TEST_F(WorldMarkers, WhatLiesBehindIsPinnedToTheSideToTurnTo) {
    place();
    Graphics::of_current().window = {1600, 900};
    Strokes strokes;
    Painter p(strokes);
    const HudPaint hud(p, {1600, 900});
    for (float x : {-5.0f, 5.0f}) {
        // The view goes towards negative z, so z = 10 is behind. The mark lands on the lower
        // border, 900 - 120 = 780, in the half that the sign of x names.
        const Vec2 at = ScreenSpot::of({x, 1, 10}).within(hud, 120, 120);
        EXPECT_EQ(at.x > 800, x > 0) << x;
        EXPECT_EQ(at.y, 780);
    }
    EXPECT_EQ((ScreenSpot{{300, 500}, false}.within(hud, 120, 120)), Vec2(300, 500));
    EXPECT_EQ((ScreenSpot{{-5000, 10}, false}.within(hud, 120, 120)), Vec2(40, 120));
}

}  // namespace
}  // namespace game
