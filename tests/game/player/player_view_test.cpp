/*
 * Checks how a player's view answers to mouse, touch help, gamepad, recoil, leaning and open
 * screens. Each test places the player, pushes input or changes state, lets the game run by turns,
 * steps or seconds, and then reads the body's yaw, the head's pitch or the camera. Input belongs
 * to the current game and outlives the locals of a test, so a test that lends it a pad takes the
 * pad back at the end. Tests about enemies also need a current Mode, whose combatants the help
 * looks through.
 */
#include "game/shared/bodies.h"
#include "tests/game/player/player_test.h"
#include "tests/support/bystander.h"
#include "tests/support/pad.h"

namespace game {
namespace {

// Yaw sits on the body and pitch on the head, while sight() reads the camera and so takes in
// recoil that has yet to fade. A turn to the right lowers yaw, and a look upward raises pitch.
// After look() the game has to run before the view is read.
struct PlayerViewTest : PlayerTest {
    void look(float x, float y) { Input::of_current().push(InputEvent::of_motion({400, 300}, {x, y})); }
    float yaw() const { return player->rotation().y; }
    float pitch() const { return player->head().rotation().x; }
    Vec3 sight() const { return player->camera->forward(); }
};

TEST_F(PlayerViewTest, TheMouseTurnsThePlayerInTheVeryFrame) {
    place();
    look(100, -50);
    game.turn(0.001);  // a frame without a step
    // The mouse counts 0.0022 rad a pixel: 100 to the right gives -0.22, and 50 up, which is
    // negative on the screen, gives 0.11.
    EXPECT_NEAR(yaw(), -0.22f, 1e-4f);
    EXPECT_NEAR(pitch(), 0.11f, 1e-4f);
    EXPECT_NEAR(yaw_forward(sight()), -0.22f, 1e-3f);
    // Ten pulls of 0.66 rad up and ten of 1.32 rad down go far past both ends, so the pitch has to
    // stop at 89 degrees below the horizon.
    for (int i = 0; i < 20; ++i) look(0, i < 10 ? -300.0f : 600.0f), game.turn(0.001);
    EXPECT_NEAR(pitch(), -radians(89), 1e-4f);
}

TEST_F(PlayerViewTest, APartOfEachKickStaysAndTheRestFades) {
    place();
    player->add_recoil(0.1f, 0.02f, 0.7f);
    // The last argument is the share that stays: 0.1 * 0.7 = 0.07 goes into the pitch and 0.02 *
    // 0.7 = 0.014 into the yaw at once. The other 0.03 of pitch shows in the camera alone and is
    // gone a second later.
    EXPECT_NEAR(pitch(), 0.07f, 1e-5f);
    EXPECT_NEAR(yaw(), 0.014f, 1e-5f);
    game.turn(0.001);
    EXPECT_NEAR(sight().y, std::sin(0.1f), 2e-3f);
    seconds(1);
    EXPECT_NEAR(sight().y, std::sin(0.07f), 1e-3f);
}

TEST_F(PlayerViewTest, LeansAsFarAsTheWallAllows) {
    // The near face is at x = 0.6 - 0.1 = 0.5, so a head that stops at 0.3 keeps 0.2 m for its
    // sphere. To the left nothing stands in the way and the lean reaches its full -1.
    Body& wall = block({0.2f, 3, 6}, {0.6f, 0, 0});
    place();
    hold("lean_left");
    seconds(0.5f);
    EXPECT_FLOAT_EQ(player->lean, -1);
    EXPECT_NEAR(player->get_head_point()->x, -0.42f, 0.01f);
    EXPECT_GT(player->camera->rotation().z, 0.19f);  // the head tilts to the left
    let_go("lean_left"), hold("lean_right");
    seconds(0.5f);
    EXPECT_NEAR(player->lean * Player::LEAN_DIST, 0.3f, 0.02f);  // the head's sphere meets the wall
    wall.set_layers(collision::doors, 0);
    seconds(0.5f);
    EXPECT_NEAR(player->lean * Player::LEAN_DIST, 0.3f, 0.02f) << "nobody looks through a closed door";

    let_go("lean_right");
    seconds(0.5f);
    // Exact on purpose: the lean has to end at zero, not merely come close to it.
    EXPECT_EQ(player->get_head_point()->x, feet().x);
}

// A post that comes beside the head takes the view along, and does not knock it aside.
TEST_F(PlayerViewTest, TheEyesComeInSoftlyFromALean) {
    const float posts[] = {0.38f, 0.45f, 0.52f};  // [m] from the middle of the way
    // Adding half the thickness puts the near faces at 0.38, 0.45 and 0.52 m. The posts stand at z
    // = -4, -8 and -12, so the walk to -14 passes them all.
    for (int i = 0; i < 3; ++i) block({0.1f, 3, 0.1f}, {posts[i] + 0.05f, 0, -4.0f * float(i + 1)});
    place();
    for (const char* pace : {"walks", "aims"}) {
        SCOPED_TRACE(pace);
        again();
        hold("lean_right"), hold("move_forward");
        // Compares the text, since comparing two literals as pointers need not tell whether they
        // are equal.
        if (pace == std::string_view("aims")) hold("ads");
        seconds(0.5f);
        float most = 0, least = 1, x = player->camera->world_position().x;
        while (feet().z > -14) {
            steps(1);
            const float now = player->camera->world_position().x;
            most = std::max(most, std::abs(now - x));
            least = std::min(least, now);
            x = now;
        }
        // Guards the next check: if no post had pushed the head inward, a smooth path would prove
        // nothing.
        EXPECT_LT(least, 0.25f) << "the posts were in the way";
        // The limit is for one step, so a jump shows even if the head ends up in the right place.
        EXPECT_LT(most, 0.08f);
    }
}

TEST_F(PlayerViewTest, FingersAreHelpedTowardEnemiesInSight) {
    Mode mode;
    mode.make_current();
    place();
    player->team = 0;
    player->touch_active = true;
    struct Case {
        const char* what;
        float degrees;
        int team;
        float wall;  // [m] high
        bool helped;
    };
    // At 20 m, 3 degrees is about 1 m to the side, well behind the 6 m wide wall at 19 m. The
    // height of the wall therefore decides what shows: 0.1 m hides next to nothing, 1.45 m leaves
    // the top, and 3 m hides all.
    const Case cases[] = {
        {"near the middle", 3, 1, 0.1f, true}, {"beside the cone", 9, 1, 0.1f, false},
        {"an ally", 3, 0, 0.1f, false},        {"behind a wall", 3, 1, 3, false},
        {"over low cover", 3, 1, 1.45f, true},
    };
    for (const Case& it : cases) {
        SCOPED_TRACE(it.what);
        player->set_rotation(Vec3(0));
        Bystander& enemy = world.add<Bystander>();
        enemy.team = it.team;
        enemy.set_position(from_yaw_forward(radians(it.degrees)) * 20.0f);
        mode.combatants = {player, &enemy};
        Body& wall = block({6, it.wall, 0.2f}, {0, 0, -19});
        steps(1);
        for (int i = 0; i < 30; ++i) player->touch_assist(kStep), steps(1);
        EXPECT_EQ(yaw() > 0.01f, it.helped);
        if (it.helped) {
            // Behind the 0.1 m wall the body shows and the view is drawn down to it. Over the 1.45
            // m cover it must not sink, because what lies lower is hidden.
            EXPECT_EQ(player->camera->forward().y < -0.01f, it.wall < 1) << "to what shows";
        }
        enemy.free(), wall.free();
        for (int i = 0; i < 10; ++i) player->touch_assist(kStep), steps(1);
    }
}

// Whoever leads a runner pushes the stick away from the enemy under the crosshair.
TEST_F(PlayerViewTest, TheHelpHoldsOnARunnerAndNeverHoldsTheThumbBack) {
    Pad pad;
    Input& input = Input::of_current();
    input.device = &pad;
    Mode mode;
    mode.make_current();
    place();
    player->team = 0;
    Bystander& enemy = world.add<Bystander>();
    enemy.team = 1;
    // [rad] that the view turns to the right in half a second, from the middle of whoever stands or runs there.
    auto turned = [&](bool there, float run, float stick, float finger) {
        mode.combatants = {player};
        if (there) mode.combatants.emplace_back(&enemy);
        player->touch_active = finger != 0;
        enemy.set_position({0, 0, -20});
        player->set_rotation(Vec3(0));
        InputEvent event;
        event.kind = InputEvent::Kind::pad_axis, event.code = int(PadAxis::right_x);
        // The axis still holds the stick of the previous call. Taking it to 0.9 and back to 0
        // gives each measurement the same start, and the yaw this causes is wiped afterwards.
        for (float push : {0.9f, 0.0f}) event.strength = push, input.push(event), steps(7);
        player->set_rotation(Vec3(0));
        event.strength = stick;
        if (finger == 0) input.push(event);
        for (int i = 0; i < 30; ++i) {
            enemy.set_position(enemy.position() + Vec3(run * kStep, 0, 0));
            // The finger moves on every fourth step, eight times in thirty steps, while the help
            // runs on each step.
            if (finger != 0 && i % 4 == 0) look(finger, 0);
            if (finger != 0) player->touch_assist(kStep);
            steps(1);
        }
        // A right turn is negative yaw, so the sign is flipped to make it count as positive.
        return -yaw();
    };
    for (float side : {-1.0f, 1.0f}) {
        // The free turn is measured to the right alone; multiplying by side makes turns to the
        // left comparable. Someone standing still may slow the stick, but at least 60% of the free
        // turn must remain.
        for (float stick : {0.2f, 0.3f, 0.4f})
            EXPECT_GT(turned(true, 0, side * stick, 0) * side, 0.6f * turned(false, 0, stick, 0)) << stick;
        EXPECT_GT(turned(true, 0, 0, side) * side, 0.85f * turned(false, 0, 0, 1)) << "a slow finger";
        // The runner covers 4 m/s * 0.5 s = 2 m, about 0.1 rad at 20 m, in the direction of the
        // stick. Here the help has to add to the turn.
        EXPECT_GT(turned(true, side * 4, side * 0.3f, 0) * side, 1.5f * turned(false, 0, 0.3f, 0))
            << "the thumb follows a runner";
    }
    // The pad is a local of this test, so Input must let go of it before it is destroyed.
    input.device = nullptr;
}

TEST_F(PlayerViewTest, AClickOfThePadsLeftStickRunsOnAndTwoRunFaster) {
    Pad pad;
    Input& input = Input::of_current();
    input.device = &pad;
    auto stick = [&](PadAxis axis, float value) {
        InputEvent event;
        event.kind = InputEvent::Kind::pad_axis, event.code = int(axis), event.strength = value;
        input.push(event);
    };
    auto click = [&] {
        InputEvent event;
        event.kind = InputEvent::Kind::pad_button, event.code = int(PadButton::left_stick);
        // Press and release get two steps each, so that the game sees both edges of the click.
        for (bool down : {true, false}) event.pressed = down, input.push(event), steps(2);
    };
    place();
    stick(PadAxis::left_y, -1);
    click();
    seconds(0.5f);
    EXPECT_TRUE(player->is_sprinting && !player->is_tac_sprinting);
    click(), click();
    seconds(0.5f);
    EXPECT_TRUE(player->is_tac_sprinting);
    // Three steps with the stick at rest end the run for good: pushing forward again brings a walk
    // until the next click.
    stick(PadAxis::left_y, 0);
    steps(3);
    stick(PadAxis::left_y, -1);
    seconds(0.2f);
    EXPECT_FALSE(player->is_sprinting);

    stick(PadAxis::right_x, 1);
    steps(1);
    const float before = yaw();
    seconds(0.5f);
    EXPECT_NEAR(yaw() - before, -0.5f * Player::PAD_SPEED, 0.01f);

    for (const char* end : {"the pad is pulled out", "the player leaves the match"}) {
        SCOPED_TRACE(end);
        input.device = &pad;
        again();
        stick(PadAxis::left_y, -1);
        click();
        ASSERT_TRUE(input.pressed("sprint"));
        if (end[0] == 't')
            input.device = nullptr;
        else
            player->free();
        steps(2);
        EXPECT_FALSE(input.pressed("sprint"));
    }
    input.device = nullptr;
}

TEST_F(PlayerViewTest, MenusBagAndModeEachHoldThePlayerBackInTheirWay) {
    struct Case {
        const char* what;
        std::function<void()> holds;
        bool walks, fires, looks;
    };
    OpenScreen bag{Screen::bag}, menu{Screen::pause}, chat{Screen::chat};
    // The cases build on one another and must keep their order. The bag closes as the menu opens,
    // the chat opens and closes above a menu that stays, and the last case closes that menu before
    // it freezes movement.
    const Case cases[] = {
        {"nobody", [] {}, true, true, true},
        {"the backpack", [&] { bag.open(); }, true, false, false},
        {"a menu", [&] { bag.close(), menu.open(); }, false, false, false},
        {"one of two menus", [&] { chat.open(), chat.close(); }, false, false, false},
        {"the mode", [&] { menu.close(), player->move_frozen = true; }, false, true, true},
    };
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(it.what);
        again();
        // Comes after again(), so that a fresh start cannot undo what holds the player back.
        it.holds();
        hold("move_forward"), hold("lean_left");
        look(100, 0);
        seconds(0.5f);
        EXPECT_EQ(speed() > 3, it.walks);
        // Leaning stands in for `fires` here; no shot is fired.
        EXPECT_EQ(player->lean != 0, it.fires);
        EXPECT_EQ(yaw() != 0, it.looks);
    }
}

}  // namespace
}  // namespace game
