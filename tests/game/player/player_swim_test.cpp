/*
 * Puts a player into a pool and checks floating, diving, air, drowning and the ways out. The pool
 * replaces the flat ground of the base test, and its water lies at height 0, so depth is simply
 * the feet's height with the sign turned. Crouch dives, jump reaches up or climbs, and forward
 * swims. Water and hearing are shared state outside the player, which is why some cases look at
 * the sound after he has surfaced, died or been freed.
 */
#include "game/shared/water.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Water of a pool whose level is 0; its ground lies 5 m deep, a ramp leads out toward +z, and a wall stands at -z.
struct PoolTest : PlayerTest {
    PoolTest() {
        // The first child is the flat ground that the base constructor has just laid. Its top is
        // at height 0 and would cover the pool.
        world.children().front()->free();
        block({60, 1, 60}, {0, -6, 0});
        StaticBody& shore = block({60, 1, 40}, {0, -1.5f, 30});
        // Tilted about its middle, which lies at -1. The near end sinks by 20 * sin 12° = 4.2 m to
        // just below the pool's ground, so no ledge is left there, and the far end rises out of
        // the water.
        shore.set_rotation({-radians(12), 0, 0});
        block({60, 8, 22}, {0, -7.5f, -18});  // its edge 0.5 m over the water
        Water::get().water_y = 0;
        Water::get().water_test = [](Vec3) { return true; };
    }
    float depth() const { return -feet().y; }
};

TEST_F(PoolTest, FloatsWithTheEyesAboveTheWater) {
    place({0, -1, 0});
    seconds(3);
    EXPECT_TRUE(player->swimming);
    // At rest the feet hang at a fixed depth, which keeps the eyes above the surface.
    EXPECT_NEAR(depth(), Player::SWIM_FEET, 0.06f);
    EXPECT_FALSE(player->underwater);
    hold("move_forward");
    seconds(2);
    EXPECT_NEAR(speed(), Player::SWIM_SPEED, 0.05f);
}

TEST_F(PoolTest, WaterStopsWhoeverFallsInFromTheSide) {
    struct Case {
        const char* name;
        bool chute;
        Vec3 velocity;
    };
    place();
    for (const Case& it :
         {Case{"under a parachute", true, {15, -Player::CHUTE_FALL, 0}},
          Case{"off a quay", false, {20, -4, 0}}, Case{"over a cliff", false, {20, -17, 0}}}) {
        SCOPED_TRACE(it.name);
        again({-25, 0.5f, 0});
        // again() lets ten steps pass, in which the player already falls into the water. So he is
        // put back before the throw.
        player->set_position({-25, 0.5f, 0});
        // Turned toward +x, the way he flies, so that the held key pushes on instead of braking.
        player->set_yaw(-radians(90));
        if (it.chute) player->drop_from_sky(), steps(1);
        ASSERT_EQ(player->sky_state, it.chute ? SkyState::CHUTE : SkyState::NONE);
        // Set last, after the step that opens the parachute, which would otherwise have changed it
        // already.
        player->velocity = it.velocity;
        hold("move_forward");
        while (feet().y > 0) steps(1);
        const float touches = feet().x;
        for (int i = 0; i < 120 && speed() > Player::SWIM_SPEED + 0.1f; ++i) steps(1);
        EXPECT_TRUE(player->swimming);
        // At 20 m/s the two seconds would carry him 40 m; the water has to take that away within
        // 5.
        EXPECT_LT(feet().x - touches, 5);
    }
}

TEST_F(PoolTest, AirLastsTenSecondsUnderWaterAndComesBackAbove) {
    place({0, -1, 0});
    hold("crouch");
    seconds(5);
    EXPECT_TRUE(player->underwater);
    EXPECT_GT(Hearing::of_current().main().low_pass, 0);
    // On the ground of the pool, 5 m down.
    EXPECT_NEAR(depth(), 5 - 0.08f, 0.1f);
    seconds(4);
    // Nine seconds under water cost nothing. Four more go past the ten, and the health drops.
    EXPECT_EQ(player->health, 100);
    seconds(4);
    EXPECT_LT(player->health, 80);
    let_go("crouch");
    seconds(3);
    EXPECT_FALSE(player->underwater);
    EXPECT_EQ(Hearing::of_current().main().low_pass, 0);
    seconds(4.1f);
    EXPECT_EQ(player->oxygen, Player::OXYGEN_MAX);
    hold("crouch");
    // Held down for up to 22 s: the air first, then the health, until death.
    for (int i = 0; i < 22 * 60 && player->alive; ++i) steps(1);
    EXPECT_FALSE(player->alive);
}

TEST_F(PlayerTest, NobodyHidesInShallowWater) {
    Water::get().water_test = [](Vec3) { return true; };
    place();
    for (const float depth : {0.3f, 0.7f, 1.1f}) {
        SCOPED_TRACE(depth);
        // A prone player's eyes are at 0.42 m, a crouched one's at 0.9. So 0.3 m allows lying
        // down, 0.7 would cover the prone view and 1.1 even the crouched one.
        Water::get().water_y = depth;
        tap("prone");
        seconds(1);
        EXPECT_GT(player->camera->world_position().y, depth);
        EXPECT_EQ(player->is_prone, depth < 0.4f);
        tap("prone");
        seconds(1);
    }
}

TEST_F(PoolTest, WhoeverCrawlsWoundedIntoTheWaterDrowns) {
    struct Watching : Mode {
        Object* killer = nullptr;
        void on_kill(Object* by, Fighter&, bool, std::string_view weapon) override {
            killer = by;
            EXPECT_EQ(weapon, "Afogado");
        }
    } mode;
    mode.make_current();
    Placed& enemy = world.add<Placed>();
    // The syringe comes first because `killer` isn't reset between the rounds: it has to be still
    // empty there.
    for (const bool uses_syringe : {true, false}) {
        SCOPED_TRACE(uses_syringe);
        // On the ramp close to the water's edge, facing -z, so that forward crawls down into the
        // pool.
        place({0, 0.3f, 32.5f});
        player->weapon->inv.add("seringa", 1);
        ASSERT_TRUE(player->take_damage(200, feet() + kUp, &enemy, {}).downed);
        hold("move_forward");
        seconds(5);
        EXPECT_TRUE(player->downed && player->underwater);
        if (uses_syringe) tap("fire");
        // Time to get up again and surface in the one case, to use up the air and drown in the
        // other.
        seconds(uses_syringe ? 7.0f : 12.0f);
        EXPECT_EQ(player->alive, uses_syringe);
        // The water kills, but the kill goes to whoever caused the wound.
        EXPECT_EQ(mode.killer, uses_syringe ? nullptr : &enemy);
        EXPECT_FALSE(player->underwater);  // and hears everything again
        let_go("move_forward");
        // The next round calls place(), which doesn't remove the last player.
        player->free();
        steps(1);
    }
}

TEST_F(PoolTest, NobodyTakesTheMuffledSoundHome) {
    place({0, -1, 0});
    hold("crouch");
    seconds(3);
    ASSERT_TRUE(player->underwater);
    player->free();
    steps(1);
    // Nobody surfaced here. The muffling has to end with the player who caused it, or it would
    // stay for whatever comes next.
    EXPECT_EQ(Hearing::of_current().main().low_pass, 0);
}

TEST_F(PoolTest, WalksOutOverTheShoreAndClimbsOutOverTheEdge) {
    place({0, -1, 4});
    // Turned round toward +z and the ramp; the second half keeps the first direction and meets the
    // wall at z = -7.
    player->set_yaw(kPi);
    hold("move_forward");
    seconds(8);
    EXPECT_FALSE(player->swimming);
    EXPECT_GT(feet().y, -1);
    let_go("move_forward");

    again({0, -1, -5});
    hold("move_forward"), hold("jump");
    seconds(4);
    EXPECT_FALSE(player->swimming);
    EXPECT_NEAR(feet().y, 0.5f, 0.05f);
}

TEST_F(PoolTest, ClimbsAQuay) {
    // Same outline as the wall of the pool but 1 m higher: -6.5 + 8 = 1.5.
    block({60, 8, 22}, {0, -6.5f, -18});  // 1.5 m over the water
    place({0, -1, -5});
    hold("move_forward"), hold("jump");
    seconds(4);
    EXPECT_FALSE(player->swimming);
    EXPECT_NEAR(feet().y, 1.5f, 0.05f);
}

TEST_F(PoolTest, TreadingWaterIsOneSwim) {  // one that reaches up neither stands nor falls in again
    place({0, -1, 0});
    seconds(2);
    hold("jump");
    for (int i = 0; i < 120; ++i) {
        steps(1);
        ASSERT_TRUE(player->swimming);
    }
    // Reaching up lifts the body by 0.45 m and holds it there, without leaving the water at any
    // step before.
    EXPECT_NEAR(depth(), Player::SWIM_FEET - 0.45f, 0.05f);
}

TEST_F(PoolTest, AFallFromACliffEndsUnderWater) {
    place({0, 15, 0});
    float deepest = 0;
    for (int i = 0; i < 300; ++i) {
        steps(1);
        deepest = std::max(deepest, depth());
    }
    // On land 15 m would cost about 32 health. Here the depth takes up the fall, and the player
    // then rises to where he floats.
    EXPECT_GT(deepest, 3);
    EXPECT_EQ(player->health, 100);
    EXPECT_NEAR(depth(), Player::SWIM_FEET, 0.06f);
}

}  // namespace
}  // namespace game
