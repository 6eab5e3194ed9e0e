/*
 * Drives a player by keys over level ground, slopes, stairs and drops, and checks pace, height,
 * health and stance after a counted number of steps. Keys go into the current Input, steps() moves
 * the world on, and the player's fields are read in between. Where a test runs a table of cases,
 * again() lets go of the keys and puts a fresh player in place of the last. It leaves blocks and
 * water alone, so a test that changes them for one case has to undo that itself before the next.
 */
#include <functional>

#include "game/shared/water.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Leads down from the origin's `high` toward -z.
StaticBody& add_hillside(Placed& world, float steep, float high) {
    // The slanted length whose drop is `high`: for 60 degrees and 18 m it is 18 / 0.866 = 20.8 m,
    // over 10.4 m of level distance.
    const float angle = radians(steep), length = high / std::sin(angle);
    // `down` runs along the surface and `out` stands at right angles to it, pointing away from the
    // hill. Both have length 1, so they can be scaled in metres below.
    const Vec3 down{0, -std::sin(angle), -std::cos(angle)}, out{0, std::cos(angle), -std::sin(angle)};
    StaticBody& slope = world.add<StaticBody>();
    // The box is 1 m thick and placed by its middle: half its length down the slope and half its
    // thickness into the hill. So the upper face begins exactly at (0, high, 0) and ends at height
    // 0.
    slope.add_shape(box_shape({10, 1, length}),
                    {from_euler({-angle, 0, 0}), Vec3(0, high, 0) + down * (length / 2) - out * 0.5f});
    return slope;
}

// Over the rim of a valley nobody shoots down as on ice.
TEST_F(PlayerTest, ReachesTheFootOfASteepHillsideNoFasterThanOneRuns) {
    // Also the height of the block behind the rim, so that the plateau and the hillside meet
    // without a ledge.
    constexpr float kHigh = 18;
    place();
    for (float steep : {55.0f, 60.0f, 65.0f}) {
        SCOPED_TRACE(steep);
        // Covers z from 0 to 10. The player starts on it at z = 1, a metre before the rim, and
        // walks toward -z.
        Body& top = block({10, kHigh, 10}, {0, 0, 5});
        StaticBody& slope = add_hillside(world, steep, kHigh);
        again({0, kHigh + 0.01f, 1});
        hold("move_forward");
        float speed_below = 0, time = 0;
        for (; feet().y > 0.1f && time < 10; time += kStep) {
            // Read before the step, so the last value is the speed with which the player comes to
            // the foot, not what the ground has left of it.
            speed_below = glm::length(player->velocity);
            steps(1);
        }
        // 23 m/s after 18 m means a gravity of about 23² / 36 = 14.7 m/s². The bound of 9 leaves
        // room for running downhill but not for sliding without a hold.
        EXPECT_LT(speed_below, 9) << "a fall from there would end at 23 m/s";
        EXPECT_NEAR(player->health, player->max_health, 1);
        // Both go before the next angle, or the hillsides would lie in one another.
        top.free(), slope.free();
    }
}

TEST_F(PlayerTest, AHillsideThatStopsAFallHurtsLikeTheGround) {
    place();
    add_hillside(world, 60, 18);
    // 4 m out from the rim the slope lies 4 * 1.73 = 6.9 m lower, at about 11.1 m.
    const float middle = 18 - 4 * std::tan(radians(60.0f));  // its height where the player comes down
    // 14 m above that spot, so the damage has to match the 14 m case of FallsHurtFromSixMetresOn,
    // which is 25.
    again({0, middle + 14, -4});
    float least = 100;
    // Keeps the lowest health seen, so that nothing that happens to it after the landing can hide
    // the damage.
    for (int i = 0; i < 300; ++i) steps(1), least = std::min(least, player->health);
    EXPECT_LT(feet().y, 0.1f);
    EXPECT_NEAR(100 - least, 25, 4);
}

// Where it grows steep little by little, the feet stay on it.
TEST_F(PlayerTest, NobodySailsOverTheRimOfAHillside) {
    std::vector<Vec3> points;
    std::vector<uint32_t> indices;
    float height = 40;
    // Forty rows of two points, 1 m apart toward -z. The angle grows from 36 degrees by 1.6 a row
    // and stays at 55 from row 12 on, since 36 + 19.2 is already more.
    for (uint32_t i = 0; i < 40; ++i) {
        const float steep = std::min(36.0f + 1.6f * float(i), 55.0f);
        for (float x : {-20.0f, 20.0f}) points.push_back({x, height, 2 - float(i)});
        // Lowered after the row's points are stored, so the angle of row i belongs to the strip
        // between rows i and i + 1.
        height -= std::tan(radians(steep));
        // Two triangles join a row to the one before it. Row 0 has none before it; row 1 gives 0,
        // 1, 2 and 1, 3, 2.
        if (i > 0) indices.insert(indices.end(), {2 * i - 2, 2 * i - 1, 2 * i, 2 * i - 1, 2 * i + 1, 2 * i});
    }
    world.add<StaticBody>().add_shape(triangle_shape(points, indices));
    place({0, 39, 1});
    hold("move_forward"), hold("sprint");
    float highest = 0;
    // Ends above the level ground at height 0, so that the ray keeps measuring the hillside.
    while (feet().y > 5) {
        steps(1);
        // Starts above the feet, because a ray that began at the surface could miss it, and leaves
        // out the player's own body.
        const Hit ground =
            PhysicsWorld::of_current().ray(feet() + kUp, feet() - 30.0f * kUp, {.self = player});
        // Without the metre by which the ray starts higher, this is the gap straight below the
        // feet.
        highest = std::max(highest, ground.distance - 1);
    }
    EXPECT_LT(highest, 0.9f);
}

TEST_F(PlayerTest, EveryStanceHasItsPaceAndHeight) {
    struct Case {
        const char* name;
        std::vector<const char*> taps, holds;
        float speed, height, eye;
    };
    // Taps are sent first and holds two steps later. A tap of sprint followed by a hold is
    // therefore a double tap, which is what sets the third case apart from the second.
    const Case cases[] = {
        {"Andando", {}, {}, 4.0f, 1.8f, 1.62f},
        {"Correndo", {}, {"sprint"}, 5.2f, 1.8f, 1.62f},
        {"Sprint tatico", {"sprint"}, {"sprint"}, 6.56f, 1.8f, 1.62f},
        {"Agachado", {"crouch"}, {}, 2.6f, 1.0f, 0.9f},
        {"Deitado", {"prone"}, {}, 1.3f, 0.72f, 0.42f},
    };
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(it.name);
        again();
        hold("move_forward");
        for (const char* action : it.taps) tap(action);
        steps(2);
        for (const char* action : it.holds) hold(action);
        // Long enough to reach the steady pace, which is what the table lists.
        seconds(1);
        EXPECT_EQ(player->get_state_name(), it.name);
        EXPECT_NEAR(speed(), it.speed, 0.01f);
        EXPECT_EQ(player->height(), it.height);
        EXPECT_NEAR(player->head().position().y, it.eye, 0.01f);
    }
}

TEST_F(PlayerTest, BombRoundsHaveTheirOwnPace) {
    struct Case {
        const char *weapon, *held;
        float speed;
    };
    // Under these rules sprint slows down: 4.8 becomes 2.4 with the rifle. The knife is a fifth
    // faster than the rifle, 5.76, but has the same 2.4 with the key held.
    const Case cases[] = {
        {"m4a1", "", 4.8f}, {"m4a1", "sprint", 2.4f}, {"faca", "", 5.76f}, {"faca", "sprint", 2.4f}};
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(std::string(it.weapon) + " " + it.held);
        again();
        // Set after again(), since the flag belongs to the player that was just made.
        player->cs_move = true;
        if (std::string_view(it.weapon) == "faca") player->weapon->_equip(Weapon::KNIFE);
        hold("move_forward");
        if (*it.held) hold(it.held);
        seconds(1);
        EXPECT_NEAR(speed(), it.speed, 0.01f);
        tap("crouch");  // never a slide
        steps(2);
        EXPECT_EQ(player->state, MoveState::NORMAL);
    }
}

TEST_F(PlayerTest, AJumpRises83CentimetresAndHurtsNobody) {
    place();
    // Press and release both come before the next step, so the player has to answer a key that is
    // already up again.
    tap("jump");
    float top = 0;
    int airborne = 0;
    for (int i = 0; i < 60; ++i) {
        steps(1);
        top = std::max(top, feet().y);
        // Counts steps without a floor: 0.67 s is about 40 of the 60. Together with a height of
        // 0.83 m that gives 8 * 0.83 / 0.67² = 14.8 m/s², so jump speed and gravity can't be
        // changed one without the other.
        airborne += !player->is_on_floor();
    }
    EXPECT_NEAR(top, 0.83f, 0.06f);
    EXPECT_NEAR(float(airborne) / 60, 0.67f, 0.04f);
    EXPECT_EQ(player->health, 100);
}

TEST_F(PlayerTest, SteeringInTheAirMakesNobodyFaster) {
    place();
    hold("move_forward"), hold("sprint");
    seconds(1);
    tap("jump");
    steps(2);
    hold("move_right");
    for (int i = 0; i < 30; ++i) {
        steps(1);
        // Forward and right are both held by now. If the sideways speed were simply added, the sum
        // would pass the 5.2 of the run-up.
        EXPECT_LE(speed(), 5.2f + 1e-3f);
    }
    EXPECT_GT(player->velocity.x, 1.5f);  // and yet the player turns
}

TEST_F(PlayerTest, ASlideBeginsFastAndEndsCrouched) {
    place();
    hold("move_forward"), hold("sprint");
    seconds(1);
    tap("crouch");
    steps(1);
    EXPECT_EQ(player->state, MoveState::SLIDING);
    // Faster than the 5.2 of the run before it: the slide gives a push in its very first step.
    EXPECT_NEAR(speed(), 6.6f, 0.01f);
    let_go("sprint");
    // Counts from the step after the first. The limit of 100 ends the test even if the slide
    // doesn't; about 25 steps are expected.
    int slid = 0;
    while (player->state == MoveState::SLIDING && slid < 100) steps(1), ++slid;
    EXPECT_NEAR(float(slid) / 60, 0.42f, 0.03f);
    EXPECT_TRUE(player->is_crouching);
    EXPECT_EQ(player->height(), Player::CROUCH_HEIGHT);
}

TEST_F(PlayerTest, ARunnerTooSlowToSlideCrouchesAndStaysDown) {
    struct Case {
        const char* why;
        std::function<void()> slows;
    };
    // The functions look up `player` when they are called, not when the table is built, so each
    // acts on the one that again() has just made.
    const Case cases[] = {
        {"a hit", [&] { player->take_damage(12, feet() + Vec3(0, 1, 0), &world, {}); }},
        {"shallow water",
         [] {
             Water::get() = {0.5f, [](Vec3) { return true; }};
         }},
        {"a heavy weapon", [&] { player->weapon->give_weapon("rpg"); }},
        {"the air", [&] { tap("jump"); }},
    };
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(it.why);
        again();
        hold("move_forward"), hold("sprint");
        seconds(1);
        it.slows();
        // A third of a second for the cause to slow the runner. A jump lasts about 40 steps, so in
        // the last case the crouch key still comes in mid-air.
        steps(20);
        tap("crouch");
        seconds(1);
        // The water is shared state that again() doesn't reset. Left in place, it would slow the
        // cases after it as well.
        Water::get() = {};
        EXPECT_TRUE(player->is_crouching);
        EXPECT_FALSE(player->is_sprinting);
        // Sprint was held all along and didn't raise the player. A new press is needed for that,
        // hence the release first.
        let_go("sprint"), hold("sprint");  // pressed anew, it works
        seconds(0.3f);
        EXPECT_TRUE(player->is_sprinting);
    }
}

TEST_F(PlayerTest, JumpAndCrouchInOneStepBothCount) {
    struct Case {
        const char* from;
        bool runs, crouched;
    };
    place();
    for (const Case& it :
         {Case{"standing", false, false}, {"running", true, false}, {"crouching", false, true}}) {
        SCOPED_TRACE(it.from);
        again();
        if (it.crouched) tap("crouch");
        if (it.runs) hold("move_forward"), hold("sprint");
        seconds(0.5f);
        // Both arrive before the same step. The jump must reach its full height, and the crouch
        // must still change the stance: who stood ends crouched, who crouched ends upright.
        tap("jump"), tap("crouch");
        float top = 0;
        for (int i = 0; i < 60; ++i) steps(1), top = std::max(top, feet().y);
        EXPECT_NEAR(top, 0.83f, 0.06f);
        EXPECT_EQ(player->is_crouching, !it.crouched);
    }
}

TEST_F(PlayerTest, ARunnerDivesOntoTheBelly) {
    place();
    hold("move_forward"), hold("sprint");
    seconds(1);
    tap("prone");
    steps(5);
    // Five steps later the dive is still in the air, lying flat already and faster than the
    // sprint. A second on, only the crawling pace is left.
    EXPECT_TRUE(player->is_prone && !player->is_on_floor());
    EXPECT_GT(speed(), 6);
    seconds(1);
    EXPECT_TRUE(player->is_prone && player->is_on_floor());
    EXPECT_NEAR(speed(), 1.3f, 0.01f);
}

TEST_F(PlayerTest, NobodyHopsFasterAndFaster) {
    for (const char* push : {"crouch", "prone"}) {
        SCOPED_TRACE(push);
        // The first round has no player yet, and again() would free one that doesn't exist.
        player ? again() : void(place());
        hold("move_forward"), hold("sprint");
        seconds(1);
        float fastest = 0;
        for (int hop = 0; hop < 12; ++hop) {
            tap(push), steps(1);
            // A crouch is followed by a jump out of the slide, a dive by a second press of the
            // same key. Each hop begins on the floor, thanks to the wait at the end of the loop.
            tap(push[0] == 'c' ? "jump" : push), steps(1);
            fastest = std::max(fastest, speed());
            while (!player->is_on_floor()) steps(1);
        }
        // The lower bound shows that the pushes worked at all; without it the upper one would also
        // hold for somebody who merely runs.
        EXPECT_GT(fastest, Player::SPRINT_SPEED + 1);
        EXPECT_LT(fastest, Player::TAC_SPRINT_SPEED * 1.1f + 2);
    }
}

TEST_F(PlayerTest, NobodyStandsUpIntoWhatIsAbove) {
    struct Case {
        const char* what;
        Vec3 size, foot;
        bool room;
    };
    // Undersides at 1.2 and 1.4 m leave room for the crouched 1.0 m but not for 1.8. The beam
    // covers x from 0.2 to 0.3, so a single ray up through the middle would miss it.
    const Case cases[] = {
        {"a table overhead", {3, 0.1f, 3}, {0, 1.2f, 0}, false},
        {"a beam beside the middle of the head", {0.1f, 0.1f, 3}, {0.25f, 1.4f, 0}, false},
        {"a ceiling high enough to stand", {3, 0.1f, 3}, {0, 1.95f, 0}, true},
    };
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(it.what);
        again();
        tap("crouch");
        steps(5);
        // Put there after the crouch, since a standing player would already be inside the lower
        // ones.
        Body& above = block(it.size, it.foot);
        for (const char* key : {"crouch", "jump", "sprint"}) {
            // Once upright there is nothing left to ask for, and the next key would jump or run
            // instead.
            if (!player->is_crouching) break;
            hold("move_forward"), hold(key);
            steps(1);
            let_go("move_forward"), let_go(key);
            steps(1);
        }
        EXPECT_EQ(player->is_crouching, !it.room);
        EXPECT_EQ(player->height(), it.room ? 1.8f : 1.0f);
        above.free();
    }
}

TEST_F(PlayerTest, StepsAreClimbedAndTheEyesRiseSmoothly) {
    // Two blocks side by side: 0.38 m has to be climbed, 0.45 m has to stop the player. Their near
    // edges lie at z = -2, half a second's walk away.
    block({4, 0.38f, 4}, {0, 0, -4});
    block({4, 0.45f, 4}, {8, 0, -4});
    place();
    hold("move_forward");
    float before = player->camera->world_position().y, most = 0;
    for (int i = 0; i < 240; ++i) {  // frames between the steps too
        // Four frames to a step. A camera that simply followed the feet would leap by up to 0.38 m
        // in one of them, over ten times what is allowed below.
        game.turn(1 / 240.0);
        float now = player->camera->world_position().y;
        most = std::max(most, std::abs(now - before));
        before = now;
    }
    EXPECT_GT(feet().y, 0.37f);
    EXPECT_LT(most, 0.03f);
    EXPECT_NEAR(before, 0.38f + 1.62f, 0.08f);

    again({8, 0.01f, 0});
    hold("move_forward");
    seconds(1);
    EXPECT_LT(feet().y, 0.02f);
}

TEST_F(PlayerTest, FallsHurtFromSixMetresOn) {
    struct Case {
        float height, damage;
    };
    place();
    // The figures fit 100 * ((height - 6) / 16)²: 10 m gives 6.25 and 14 m gives 25. 22.5 m would
    // give 106, more than the whole health.
    for (Case it : {Case{5.8f, 0}, {10, 6.25f}, {14, 25}, {22.5f, 100}}) {
        SCOPED_TRACE(it.height);
        again({0, it.height, 0});
        float least = 100;
        // 2.5 s outlast the longest fall, but mustn't be stretched much: a dead player comes back
        // by himself, and `alive` is read afterwards.
        for (int i = 0; i < 150; ++i) steps(1), least = std::min(least, player->health);
        EXPECT_NEAR(100 - least, it.damage, 1.5f);
        EXPECT_EQ(player->alive, it.damage < 100);
    }
}

TEST_F(PlayerTest, WhoHoldsTheBreathStaysDown) {
    for (const char* down : {"prone", "crouch"}) {
        SCOPED_TRACE(down);
        player ? again() : void(place());
        player->weapon->give_weapon("awm_ouro");  // with its scope
        tap(down);
        hold("ads"), hold("move_forward");
        seconds(1);
        hold("sprint");
        steps(5);
        // The sprint key now steadies the scope, so it must not get the player up as it would
        // otherwise.
        EXPECT_TRUE(player->weapon->holding_breath);
        EXPECT_TRUE(player->is_prone || player->is_crouching);
        let_go("ads");
        seconds(1);
        // Sprint has been down since the scope was up. The tap lets go of it, and the hold is then
        // a new press.
        tap("sprint"), hold("sprint");
        seconds(1);
        EXPECT_TRUE(player->is_sprinting) << "without the scope it means running";
    }
}

TEST_F(PlayerTest, ADoubleTapSprintsForAWhileAndThenRests) {
    place();
    hold("move_forward");
    tap("sprint");
    steps(3);
    hold("sprint");
    seconds(2.7f);
    EXPECT_TRUE(player->is_tac_sprinting);
    // The fast sprint ends between 2.7 and 2.9 s after it began and turns into the plain one, as
    // the key is still held.
    seconds(0.2f);
    EXPECT_FALSE(player->is_tac_sprinting);
    EXPECT_TRUE(player->is_sprinting);
    // The same double tap twice: half a second after the end it gives a plain sprint, another 2.5
    // s later the fast one again.
    for (float later : {0.5f, 2.5f}) {
        seconds(later);
        let_go("sprint"), tap("sprint");
        steps(3);
        hold("sprint");
        steps(3);
        EXPECT_EQ(player->is_tac_sprinting, later > 1) << later;
    }
}

TEST_F(PlayerTest, RunsDownStairsSteadilyAndCanJumpOnEveryStep) {
    constexpr int kSteps = 30;
    // Treads 0.3 m deep, each 0.2 m lower than the last, from 6 m down to 0.2. They all stand on
    // the ground, so there are no gaps between them.
    for (int i = 0; i < kSteps; ++i) block({4, 0.2f * float(kSteps - i), 0.3f}, {0, 0, -0.3f * float(i)});
    block({4, 0.2f * kSteps, 8}, {0, 0, 4.1f});
    int jumps = 0;
    // Each run jumps one step later than the last. At 5.2 m/s a tread takes about 3.5 steps, so 24
    // runs meet it at its edge, its middle and its end.
    for (int jump_after = 0; jump_after < 24; ++jump_after) {
        if (player)
            again({0, 0.2f * kSteps + 0.01f, 3});
        else
            place({0, 0.2f * kSteps + 0.01f, 3});
        hold("sprint"), hold("move_forward");
        float before = 0;
        for (int i = 0; i < 60 + jump_after; ++i) {
            steps(1);
            EXPECT_TRUE(player->is_on_floor());
            float now = player->head().world_position().y;
            // At first `before` holds no height of this run to compare with.
            if (i > 1) {
                // The slope of the stairs alone makes 0.087 * 2 / 3 = 0.06 m a step; a head that
                // dropped with each tread would fall 0.2 at once.
                EXPECT_LT(std::abs(now - before), 0.09f);
            }
            before = now;
        }
        tap("jump");
        steps(3);
        // Being in the air isn't enough, as that could be a stumble over an edge. The player also
        // has to be moving up.
        jumps += !player->is_on_floor() && player->velocity.y > 3;
    }
    EXPECT_EQ(jumps, 24);
}

}  // namespace
}  // namespace game
