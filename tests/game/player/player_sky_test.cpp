/*
 * Takes a player from a plane or a height through free fall and parachute to the ground, and
 * checks the sky state, the sinking speed and the landing. The jump key leaves the plane and opens
 * the parachute, crouch cuts it, and the steps in between let the fall go on. Other cases put
 * somebody in the way, kill the player in mid-air, place marks or set up a map with a coast. The
 * sky state is asserted before a check that relies on it, so a failed opening isn't mistaken for
 * something else.
 */
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/vehicles/aircraft.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct SkyTest : PlayerTest {
    Placed* plane = nullptr;
    // The plane only carries the player; the single step puts him in his place, 7 m below it.
    void board(float height) {
        place();
        plane = &world.add<Placed>();
        plane->set_position({0, height, 0});
        player->board_plane(plane, {0, 0, -20});
        steps(1);
    }
    float sinks() const { return -player->velocity.y; }
    void look_down() { player->turn(0, -radians(85)); }
};

TEST_F(SkyTest, RidesJumpsFallsAndLands) {
    board(307);
    EXPECT_NEAR(feet().y, 300, 0.01f);
    tap("jump");
    steps(1);
    EXPECT_EQ(player->sky_state, SkyState::FREEFALL);
    EXPECT_NEAR(player->velocity.z, -7, 0.01f);
    steps(5);
    tap("jump");  // too soon after the plane
    steps(1);
    EXPECT_EQ(player->sky_state, SkyState::FREEFALL);
    seconds(2.5f);
    EXPECT_NEAR(sinks(), Player::FREEFALL_SPEED, 0.1f);
    look_down();
    // The plain falling speed has settled before the view goes down, so this second measures the
    // dive alone.
    seconds(1);
    EXPECT_NEAR(sinks(), Player::FREEFALL_DIVE_SPEED, 0.1f);
    while (player->sky_state == SkyState::FREEFALL) steps(1);
    // No key was pressed here: the parachute opens by itself at this height, and a step of the
    // dive may overshoot it a little.
    EXPECT_NEAR(feet().y, Player::CHUTE_AUTO_HEIGHT, 1);
    EXPECT_LE(sinks(), 14);
    seconds(1);
    EXPECT_NEAR(sinks(), Player::CHUTE_FALL, 0.01f);
    seconds(16);
    EXPECT_EQ(player->sky_state, SkyState::NONE);
    EXPECT_EQ(player->health, 100);
    // Where one lands becomes the place of the next life.
    EXPECT_EQ(player->spawn_point, feet());
    // The sound may be gone or merely silent, so it is looked up before it is asked.
    EXPECT_FALSE(player->find<SoundPlayer>("ChutePop") && player->find<SoundPlayer>("ChutePop")->playing());
}

TEST_F(SkyTest, WhoDivesOffARoofHangsWholeUnderTheCanopy) {
    Player& me = place();
    tap("prone");
    steps(5);
    ASSERT_TRUE(me.is_prone);
    // Lifted while still lying down: the fall begins with the low body of a prone player.
    me.set_position({0, 60, 0});
    seconds(0.5f);
    tap("jump");
    steps(2);
    ASSERT_EQ(me.sky_state, SkyState::CHUTE);
    const Vec3 head = *me.get_head_point(), beside(2, 0, 0);
    // Shot sideways through the head from 2 m away. It hits only if the body reaches up to there
    // again; the prone one, 0.72 m high, would let it pass.
    EXPECT_EQ(PhysicsWorld::of_current().ray(head + beside, head - beside).body, &me);
}

TEST_F(SkyTest, SomebodyWhoFallsPastIsNoGround) {
    Player& me = place();
    me.set_position({0, 60, 0});
    seconds(0.5f);
    tap("jump");
    steps(2);
    ASSERT_EQ(me.sky_state, SkyState::CHUTE);
    CharacterBody& other = world.add<CharacterBody>();
    other.set_position(feet() - Vec3(0, 2.5f, 0));
    seconds(1);
    // The other one does count as a floor, so a floor by itself must not end the flight.
    EXPECT_EQ(me.floor(), &other);
    EXPECT_EQ(me.sky_state, SkyState::CHUTE);
}

struct CountedMarks : HudCalls {
    int marks = 0;
    void mark_view() override { ++marks; }
};

TEST_F(SkyTest, MarksAPlaceFromThePlaneTheAirAndTheGround) {
    CountedMarks hud;
    hud.make_current();
    // The tap needs steps to be noticed, and it is the same in all three places.
    auto mark = [&] { tap("ping"), steps(2); };
    board(300);
    mark();
    tap("jump");
    steps(2);
    mark();
    EXPECT_EQ(hud.marks, 2);
    // Lands at once instead of waiting for the way down.
    player->_land();
    // Has to be there before the hit, which is meant to leave the player downed and not dead.
    player->weapon->inv.add("seringa", 1);
    player->take_damage(200, feet(), nullptr, {});
    ASSERT_TRUE(player->downed);
    mark();
    EXPECT_EQ(hud.marks, 3);
}

TEST_F(SkyTest, WhatIsCutOpensAgainOnlyByHand) {
    board(150);
    tap("jump");
    seconds(1);
    tap("jump");
    steps(1);
    ASSERT_EQ(player->sky_state, SkyState::CHUTE);
    tap("crouch");
    steps(1);
    // The cut is remembered. Down to 30 m nothing may open by itself, but the key still works.
    EXPECT_TRUE(player->_chute_cut);
    while (feet().y > 30) steps(1);
    EXPECT_EQ(player->sky_state, SkyState::FREEFALL);
    tap("crouch");
    steps(1);
    EXPECT_EQ(player->sky_state, SkyState::CHUTE);
    tap("crouch");
    // Stops at the moment of death, as a later step could already bring the next life.
    for (int i = 0; i < 180 && player->alive; ++i) steps(1);
    EXPECT_FALSE(player->alive);  // down without a parachute
}

TEST_F(SkyTest, BreaksADeepFallAndNoShallowOne) {
    place();
    for (const float height : {6.0f, 14.0f}) {
        player->teleport_to({0, height, 0});
        seconds(0.35f);
        tap("jump");
        steps(1);
        // The same key at two heights: from 14 m it opens the parachute, from 6 m it does nothing,
        // and such a fall does no harm anyway.
        EXPECT_EQ(player->is_skydiving(), height > 10);
        EXPECT_FALSE(player->arrives()) << "the fire spares nobody who leaps off a roof";
        seconds(4);
        EXPECT_FALSE(player->is_skydiving());
        EXPECT_TRUE(player->alive);
    }
}

TEST_F(SkyTest, WhoDiesInTheAirFallsToTheGround) {
    board(200);
    tap("jump");
    seconds(1);
    tap("jump");
    seconds(0.5f);
    ASSERT_EQ(player->sky_state, SkyState::CHUTE);
    // 30 m aside and just above the ground, so that the new life can't be confused with the body's
    // landing.
    player->spawn_point = {30, 0.01f, 0};
    player->take_damage(999, feet(), nullptr, {});
    EXPECT_FALSE(player->is_skydiving());
    const float from = feet().y;
    seconds(1);
    // The parachute must not go on carrying the dead.
    EXPECT_LT(feet().y, from - 4);
    seconds(1);  // the next life finds nothing of it
    EXPECT_TRUE(player->alive);
    EXPECT_NEAR(feet().y, 0, 0.02f);
}

struct Coast : Mode {  // all of the land lies to the south
    GameMap map;
    Coast() {
        map.half = 50;
        map.make_current();
        make_current();
    }
    // Whatever the point, the nearest land is at z = 40 with the same x. Forward is -z, so the
    // player flies away from it.
    std::optional<Vec3> clamp_to_map(Vec3 p, float) const override { return Vec3(p.x, p.y, 40); }
};

TEST_F(SkyTest, TheEdgeOfTheMapStopsAFallSoftly) {
    const Coast coast;
    board(300);
    tap("jump");
    hold("move_forward");
    float last = feet().z;
    for (int i = 0; i < 1200 && player->is_skydiving(); ++i) {
        steps(1);
        // Guards against being set back: toward the land no step may move the player more than 0.2
        // m.
        ASSERT_LT(feet().z - last, 0.2f) << "after " << i << " steps";
        ASSERT_GE(feet().z, -42.9f);
        last = feet().z;
    }
    // Shows that the edge was really neared; otherwise the limits above would prove nothing.
    EXPECT_LT(last, -30);
}

TEST_F(SkyTest, OneComesDownBeforeTheCoast) {  // on ships and piers
    const Coast coast;
    board(100);
    tap("jump");
    while (player->is_skydiving()) steps(1);
    // No key is held, and still the player isn't carried back to the land at z = 40 but comes down
    // on the near side, without drifting in x.
    EXPECT_LT(feet().z, 0);
    EXPECT_NEAR(feet().x, 0, 0.1f);
}

}  // namespace
}  // namespace game
