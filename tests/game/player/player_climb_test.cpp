/*
 * Drives a player by keys over ledges, walls, cliffs, ladders, ziplines and ropes, and checks
 * movement state, feet and camera along the way. A test builds its geometry, sets the player down
 * with place(), then lets keys and fixed steps of a sixtieth of a second do the rest. Where one
 * test runs several cases, again() begins the next one, and blocks that differ between cases are
 * freed first. Forward is -z, so ledges and walls stand at negative z and progress makes z
 * smaller.
 */
#include <fmt/format.h>

#include <fstream>

#include "engine/scene/resources.h"
#include "game/shared/bot.h"
#include "game/shared/game_map.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"
#include "tests/game/player/player_test.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

// The two cases of 0 bracket the reach of the hands: 0.44 m is too low for a climb and 2.25 m too
// high. In between, the time grows with the height: 1.35 m is about halfway from 0.52 to 2.19, and
// 0.675 s is halfway from 0.5 to 0.85.
TEST_F(PlayerTest, ClimbsWhatTheHandsReach) {
    struct Case {
        float height, seconds;  // 0: no climb
    };
    place();
    for (Case it : {Case{0.44f, 0}, {0.52f, 0.5f}, {1.35f, 0.675f}, {2.19f, 0.85f}, {2.25f, 0}}) {
        SCOPED_TRACE(it.height);
        // The second argument is the middle of the block's foot, so a depth of 3 around z = -2.1
        // puts the near face at -0.6, within reach of a player standing at z = 0. The same placing
        // returns in later tests.
        Body& ledge = block({3, it.height, 3}, {0, 0, -2.1f});
        again();
        tap("jump");
        int climbing = 0;
        // The jump key takes effect in this step. The loop after it counts the steps spent
        // climbing, and its limit of 100 keeps a climb that never ends from hanging the test.
        steps(1);
        while (player->state == MoveState::MANTLING && climbing < 100) steps(1), ++climbing;
        // 0.675 s is 40.5 steps, so the tolerance of 0.02 s leaves room for about one step either
        // way.
        EXPECT_NEAR(float(climbing) / 60, it.seconds, 0.02f);
        if (climbing) {
            steps(1);
            EXPECT_NEAR(feet().y, it.height, 0.01f);
            EXPECT_TRUE(player->is_on_floor());
            EXPECT_NEAR(player->camera->rotation().x, 0, 0.01f);
        }
        // The next ledge stands in the same place, and a taller one left behind would hide a lower
        // one.
        ledge.free();
    }
}

TEST_F(PlayerTest, TheEyesNeverGoBackOnTheWayOver) {
    place();
    for (float deep : {0.2f, 3.0f})  // a wall to vault over, a ledge to stand on
        for (float from : {0.75f, 0.8f, 0.85f, 0.9f}) {
            SCOPED_TRACE(fmt::format("{} from {}", deep, from));
            // Centring the block at -deep / 2 puts its near face at z = 0 for both depths, so
            // `from` is the player's true distance from the wall.
            Body& wall = block({3, 0.9f, deep}, {0, 0, -deep / 2});
            again({0, 0.01f, from});
            tap("jump");
            steps(3);
            ASSERT_EQ(player->state, MoveState::MANTLING);
            float eye = player->camera->world_position().z;
            while (player->state == MoveState::MANTLING) {
                steps(1);
                // Since z falls on the way forward, a larger z means that the eyes moved back.
                // `eye` is renewed after each step, so the 5 mm are allowed per step and not for
                // the whole climb.
                EXPECT_LT(player->camera->world_position().z, eye + 0.005f) << player->mantle_t;
                eye = player->camera->world_position().z;
            }
            wall.free();
        }
}

TEST_F(PlayerTest, StandsOnWhatRisesAfterClimbingOntoIt) {
    struct Lift : AnimatedBody {
        // 3 m/s is 5 cm in a step, and the platform rises during the climb too, so the place where
        // the hands took hold is no longer where the climb must end.
        void step(float dt) override { set_position(position() + Vec3(0, 3 * dt, 0)); }
    };
    place();
    Lift& lift = world.add<Lift>();
    lift.add_shape(box_shape({3, 1.3f, 3}), {Mat3(1), {0, -0.65f, 0}});  // its top is where it is
    lift.set_position({0, 1.3f, -2.1f});
    tap("jump");
    steps(2);
    ASSERT_EQ(player->state, MoveState::MANTLING);
    while (player->state == MoveState::MANTLING) steps(1);
    // Half a second lifts the platform by 1.5 m. The feet may differ from its top by 0.1 m, which
    // is two steps of its travel, so a player left behind or sunk into it fails soon.
    for (int i = 0; i < 30; ++i) {
        steps(1);
        EXPECT_NEAR(feet().y, lift.position().y, 0.1f) << i;
    }
}

TEST_F(PlayerTest, JumpsAtPeopleAndNotOverThem) {
    // The soldier stands 0.9 m ahead, where a wall would be vaulted. The upward speed checked
    // below shows that the key still gave an ordinary jump instead of being swallowed.
    auto somebody = make<BotSoldier>();
    somebody->set_position({0, 0.01f, -0.9f});
    world.add(std::move(somebody));
    place();
    tap("jump");
    steps(1);
    EXPECT_NE(player->state, MoveState::MANTLING);
    EXPECT_GT(player->velocity.y, 4);
}

TEST_F(PlayerTest, NoHandHoldsAboveWhatTheMapAllows) {
    GameMap arena;
    // Without such a limit 1.3 m lies well within reach, as the 1.35 m case of the first test
    // shows, so a refusal here comes from the map alone.
    arena.highest_ledge = 1.2f;
    arena.make_current();
    place();
    for (float height : {1.1f, 1.3f}) {
        Body& ledge = block({3, height, 3}, {0, 0, -2.1f});
        again();
        tap("jump");
        steps(1);
        EXPECT_EQ(player->state == MoveState::MANTLING, height < arena.highest_ledge) << height;
        ledge.free();
    }
}

TEST_F(PlayerTest, AShelfAboveTheLedgeDecidesHowAClimbEnds) {
    place();
    // The free height above the ledge gives three outcomes: 0.9 m is too low even for crouching
    // and prevents the climb, 1.4 m ends it crouched, and 2.0 m leaves room to stand.
    for (float room : {0.9f, 1.4f, 2.0f}) {
        SCOPED_TRACE(room);
        Body& ledge = block({3, 1, 3}, {0, 0, -2.1f});
        Body& shelf = block({3, 3, 3}, {0, 1 + room, -2.1f});
        again();
        tap("jump");
        steps(1);
        EXPECT_EQ(player->state == MoveState::MANTLING, room > 1);
        seconds(1);
        if (room > 1) {
            EXPECT_NEAR(feet().y, 1, 0.01f);
            EXPECT_EQ(player->is_crouching, room < 1.8f);
        }
        ledge.free(), shelf.free();
    }
}

TEST_F(PlayerTest, NobodyClimbsThroughWhatIsOverhead) {
    block({3, 1, 3}, {0, 0, -2.1f});
    place();
    for (float room : {1.9f, 2.2f, 2.9f}) {  // under stairs, beside which the ledge lies in the open
        SCOPED_TRACE(room);
        // The slab reaches from z = -0.4 to 1.5, over the player but short of the ledge at -0.6.
        // What counts is therefore the room over the start: 1.9 m stops the climb, 2.2 m allows it
        // crouched, and 2.9 m allows it upright.
        Body& stairs = block({3, 0.2f, 1.9f}, {0, room, 0.55f});
        again();
        tap("jump");
        steps(1);
        EXPECT_EQ(player->state == MoveState::MANTLING, room > 2);
        EXPECT_EQ(player->is_crouching, room > 2 && room < 2.8f);
        stairs.free();
    }
}

TEST_F(PlayerTest, VaultsOverAThinWallAndRunsOn) {
    // The wall fills z from -1.0 to -0.8. Feet beyond -1.6 and near the ground at the end mean
    // that the player came down behind it, and the speed in between shows that the vault didn't
    // stop the run.
    block({3, 0.9f, 0.2f}, {0, 0, -0.9f});
    place();
    hold("move_forward"), tap("jump");
    seconds(0.65f);
    EXPECT_EQ(player->state, MoveState::NORMAL);
    EXPECT_GT(speed(), 2.4f);
    seconds(0.5f);
    EXPECT_LT(feet().z, -1.6f);
    EXPECT_LT(feet().y, 0.02f);
}

TEST_F(PlayerTest, DeathInTheMiddleOfAClimbLeavesNothingBehind) {
    block({3, 2, 3}, {0, 0, -2.1f});
    place();
    tap("jump");
    // A 2 m ledge takes about 0.8 s, so 0.3 s is well inside the climb. The camera must already be
    // tilted here, or the check for a level camera after the return would prove nothing.
    seconds(0.3f);
    ASSERT_EQ(player->state, MoveState::MANTLING);
    ASSERT_LT(player->camera->rotation().x, -0.2f);
    player->take_damage(999, feet(), nullptr, {});
    EXPECT_FALSE(player->alive);
    // Long enough for the player to return without help. State, position, pitch, roll and eye
    // height must then all be back to those of a player who stands at the start.
    seconds(1.6f);
    EXPECT_TRUE(player->alive);
    EXPECT_EQ(player->state, MoveState::NORMAL);
    EXPECT_EQ(feet().z, 0);
    EXPECT_NEAR(player->camera->rotation().x, 0, 1e-3f);
    EXPECT_NEAR(player->camera->rotation().z, 0, 1e-3f);
    EXPECT_NEAR(player->camera->world_position().y, 1.62f, 0.02f);
}

TEST_F(PlayerTest, RockFacesOfBattleRoyaleTakeSevenMetresOfStrength) {
    Mode royale;
    royale.make_current();
    Body& cliff = block({6, 30, 3}, {0, 0, -2.1f});
    place();
    // Both the mode and the rock must permit the climb. In the other three combinations the same
    // keys give no more than a jump, which stays below 1 m.
    for (bool allowed : {false, true}) {
        for (bool climbable : {false, true}) {
            royale.wall_climb = allowed;
            cliff.climb = climbable;
            again();
            hold("move_forward"), hold("jump");
            float top = 0;
            // The highest point is kept, because the feet may be lower again by the end of the 5
            // s.
            for (int i = 0; i < 300; ++i) steps(1), top = std::max(top, feet().y);
            if (allowed && climbable)
                EXPECT_NEAR(top, 7, 0.2f);
            else
                EXPECT_LT(top, 1);
        }
    }
}

TEST_F(PlayerTest, ClimbsAlongSteepSlopesWithoutLettingGo) {
    Mode royale;
    royale.wall_climb = true;
    royale.make_current();
    place();
    for (float degrees : {48.0f, 51.0f, 60.0f, 75.0f, 105.0f}) {
        SCOPED_TRACE(degrees);
        const float angle = radians(degrees);
        // `along` points up the slope and `out` away from its surface, at right angles to it. At
        // 60 degrees they are about (0, 0.87, -0.5) and (0, 0.5, 0.87); at 105 degrees the rock
        // overhangs and `out` points downward.
        const Vec3 along{0, std::sin(angle), -std::cos(angle)}, out{0, std::cos(angle), std::sin(angle)};
        StaticBody& rock = world.add<StaticBody>();
        // Moving the centre back by half the thickness lays the surface through (0, 0, -1). Of the
        // 30 m length, 12 m up the slope leaves 3 m below that point, so the rock has no open
        // lower edge at the ground.
        rock.add_shape(box_shape({20, 1, 30}),
                       {from_euler({angle, 0, 0}), Vec3(0, 0, -1) + along * 12.0f - out * 0.5f});
        rock.climb = true;
        again();
        hold("move_forward"), hold("jump");
        int changes = 0;
        float top = 0;
        for (int i = 0; i < 185; ++i) {
            const bool before = player->wall_climbing;
            const float height = feet().y;
            steps(1);
            // Counts each taking hold and each letting go. One change means that the player took
            // hold and kept it; flickering between walking and climbing would give more.
            changes += player->wall_climbing != before;
            top = std::max(top, feet().y);
            if (before && player->wall_climbing) {
                EXPECT_NEAR(feet().y - height, Player::WALL_CLIMB_SPEED * std::sin(angle) * kStep, 0.01f);
            }
        }
        // The 48 degree slope is walked up without climbing, while from 51 degrees on the hands
        // are needed.
        EXPECT_EQ(changes, degrees < 50 ? 0 : 1);
        if (degrees > 50) {
            // The limit is a length along the rock, so the height reached shrinks with the sine:
            // 60 degrees gives about 0.87 of it.
            EXPECT_NEAR(top, Player::WALL_CLIMB_MAX * std::sin(angle), 0.9f);
        }
        rock.free();
    }
}

TEST_F(PlayerTest, ClimbsALadderAndStepsOverTheTop) {
    block({4, 5, 20}, {0, 0, -11.2f});
    auto made = Ladder::make(5);
    made->set_position({0, 0, -1.1f});
    world.add(std::move(made));
    place({0, 0.01f, 0.5f});
    hold("move_forward"), hold("lean_left");
    seconds(0.8f);
    EXPECT_EQ(player->get_state_name(), "Escada");
    EXPECT_EQ(player->lean, 0);  // climbing takes both hands
    seconds(2);
    EXPECT_NEAR(feet().y, 5, 0.02f);
    EXPECT_EQ(player->health, 100);

    again({0, 0.01f, -0.4f});
    player->set_yaw(kPi);  // turned away, the player just walks off
    hold("move_forward");
    seconds(0.5f);
    EXPECT_LT(feet().y, 0.02f);

    again({0, 0.01f, 4});  // a slide ends where a climb begins
    hold("move_forward"), hold("sprint");
    seconds(0.6f);
    tap("crouch");
    steps(2);
    ASSERT_EQ(player->state, MoveState::SLIDING);
    let_go("sprint");
    seconds(0.8f);
    ASSERT_EQ(player->get_state_name(), "Escada");
    EXPECT_EQ(player->state, MoveState::NORMAL);
}

TEST_F(PlayerTest, StepsBackwardOverAnEdgeOntoItsLadder) {
    constexpr float kHigh = 20;  // [m] no fall that one survives
    block({4, kHigh, 20}, {0, 0, -11.2f});
    // The ladder stands 0.1 m in front of the wall and ends 0.3 m above the edge. The player faces
    // away from the edge and backs toward it.
    auto made = Ladder::make(kHigh + 0.3f);
    made->set_position({0, 0, -1.1f});
    world.add(std::move(made));
    place({0, kHigh + 0.01f, -2.5f});
    hold("move_back");
    seconds(1.2f);
    EXPECT_EQ(player->get_state_name(), "Escada");
    seconds(7);
    EXPECT_LT(feet().y, 0.02f);
    // Full health tells a descent by the ladder from a fall, which from 20 m would kill.
    EXPECT_EQ(player->health, 100);

    again({0, kHigh + 0.01f, -2.5f});
    hold("move_back");
    seconds(1.5f);
    tap("jump");  // pushes off, whatever other key is held
    seconds(1);
    EXPECT_NE(player->get_state_name(), "Escada");
}

TEST_F(PlayerTest, RidesACableAtThirteenMetresASecond) {
    // The cable is 65 m long, from z = -2 to -67, and 65 / 13 gives the 5 s expected below.
    Zipline& cable = world.add(Zipline::make({0, 12, -2}, {0, 12, -67}));
    block({4, 9.8f, 4}, {0, 0, 0});
    place({0, 9.81f, -1});
    const Vec3 eye = player->camera->world_position();
    cable.use(*player);
    steps(1);
    EXPECT_LT(glm::length(player->camera->world_position() - eye), 0.35f);  // the eyes glide onto it
    // Starts at 1 because the step above already belongs to the ride.
    int ridden = 1;
    while (player->state == MoveState::ZIPLINE && ridden < 400) steps(1), ++ridden;
    EXPECT_NEAR(float(ridden) / 60, 5, 0.05f);
    EXPECT_NEAR(speed(), 6, 0.1f);
}

TEST_F(PlayerTest, ARopeLeadsToTheRoofAndBack) {
    block({6, 10, 6}, {0, 0, -4.5f});
    Zipline& rope = world.add(Zipline::rope({0, 12.2f, 0}, 0, {0, 10, -2.5f}));
    place({0, 0.01f, 1});
    rope.use(*player);
    seconds(1.2f);
    EXPECT_EQ(player->state, MoveState::NORMAL);
    EXPECT_NEAR(glm::length(feet() - Vec3(0, 10, -2.5f)), 0, 0.05f);
    // The same call leads the other way, because the player now stands on the roof.
    rope.use(*player);
    seconds(1);
    EXPECT_EQ(player->state, MoveState::NORMAL);
    EXPECT_LT(feet().y, 0.2f);
    EXPECT_EQ(player->health, 100);
}

TEST_F(PlayerTest, ARopeIsTakenWhereThePlayerIs) {
    block({6, 10, 6}, {0, 0, -4.5f});
    block({2, 7, 1}, {0, 0, 1.2f});  // a balcony in its upper half
    Zipline& rope = world.add(Zipline::rope({0, 12.2f, 0}, 0, {0, 10, -2.5f}));
    place({0, 7.01f, 1});
    rope.use(*player);
    float highest = 0;
    for (int i = 0; i < 60; ++i) steps(1), highest = std::max(highest, feet().y);
    // The final height alone would also allow a ride up followed by a fall. The peak shows that
    // the rope led down from the start.
    EXPECT_LT(highest, 7.1f);
    EXPECT_LT(feet().y, 0.2f);
}

TEST_F(PlayerTest, ARideEndsWithItsRopeWithDeathOrElsewhere) {
    TempFolder pack;
    std::filesystem::create_directories(pack.path + "/assets/sounds/eventos");
    Sound hum;
    hum.samples.assign(9000, 1000);
    auto bytes = write_wav(hum);
    // The stream is a temporary, so it is closed and the file complete at the end of this
    // statement, before the folder is mounted.
    std::ofstream(pack.path + "/assets/sounds/eventos/tirolesa_corre.wav", std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    forget_resources();
    Files::mount(pack.path);

    place();
    auto humming = [&] {
        for (SoundPlayer* sound : player->find_all<SoundPlayer>())
            if (sound->playing() && sound->sound->loop) return true;
        return false;
    };
    // Three ways to cut a ride short: the cable vanishes, the rider dies, or the rider is moved
    // elsewhere. After each, the state must be normal and the looping sound silent.
    const std::function<void(Zipline&)> ends[] = {
        [&](Zipline& cable) { cable.free(); },
        [&](Zipline&) { player->take_damage(999, feet(), nullptr, {}); },
        [&](Zipline&) {
            player->teleport_to({50, 0.01f, 0});
        },
    };
    for (const auto& end : ends) {
        again();
        Zipline& cable = world.add(Zipline::make({0, 3, 0}, {0, 3, -60}));
        cable.use(*player);
        // At 13 m/s, 40 steps cover less than 9 of the 60 m, so the ride can't have ended by
        // itself.
        steps(40);
        ASSERT_EQ(player->state, MoveState::ZIPLINE);
        ASSERT_TRUE(humming());
        end(cable);
        steps(2);
        EXPECT_EQ(player->state, MoveState::NORMAL);
        EXPECT_FALSE(humming());
    }
    // Unmounted while `pack` still exists, so that later tests don't look for files in this test's
    // folder.
    Files::unmount_all();
    forget_resources();
}

}  // namespace
}  // namespace game
