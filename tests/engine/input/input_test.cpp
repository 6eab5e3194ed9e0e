/*
 * Drives a Game by hand with made-up events and checks what steps, frames and the queries of Input
 * report. A test pushes events and then calls game.turn, which hands them on; a turn may hold no
 * step, one or several, depending on the time it is given. The fixture binds "fire" to the left
 * mouse button and F, and its Looker counts how often the action was seen. Tests about who takes
 * an event add a Taker or set input.controls, both of which can keep it from the action.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr double kFrame144 = 1.0 / 144, kFrame30 = 1.0 / 30;

struct Looker : Object {  // counts what it sees in steps and in frames
    int step_presses = 0, frame_presses = 0, steps_down = 0, step_releases = 0, frame_releases = 0;
    void step(float) override {
        Input& input = Input::of_current();
        step_presses += input.just_pressed("fire");
        step_releases += input.just_released("fire");
        steps_down += input.pressed("fire");
        // Whoever sees a press in a step must also see the action as down in that step, even if
        // the key is already up again.
        EXPECT_FALSE(input.just_pressed("fire") && !input.pressed("fire"));
    }
    void frame(float) override {
        frame_presses += Input::of_current().just_pressed("fire");
        frame_releases += Input::of_current().just_released("fire");
    }
};

struct InputTest : testing::Test {
    // Must stay the first member: the two references below are taken from it as the fixture is
    // built.
    Game game;
    Input& input = game.state<Input>();
    Looker& looker = game.root().add<Looker>();
    void SetUp() override {
        input.add_action("fire");
        input.set_bindings("fire", {{Binding::Kind::mouse, mouse::left}, {Binding::Kind::key, 'F'}});
    }
    void key(Key code, bool down) { input.push(InputEvent::of_key(code, down)); }
    void click(int button) {
        input.push(InputEvent::of_button(button, true, Vec2(0)));
        input.push(InputEvent::of_button(button, false, Vec2(0)));
    }
};

TEST_F(InputTest, EachPressIsSeenInOneStepAndOneFrameAtAnyRate) {
    for (double rate : {kFrame144, kFrame30, 1.0 / 60, 0.1}) {
        // The four rates share one fixture, so the counts start over for each.
        looker.step_presses = looker.frame_presses = looker.step_releases = looker.frame_releases = 0;
        for (int i = 0; i < 40; ++i) {
            if (i % 4 == 0) key('F', true);
            // Each group of four turns has one press. The release follows one turn later in even
            // groups and two turns later in odd ones: down at 0, up at 1, then down at 4, up at 6.
            // Forty turns make ten of each.
            if (i % 4 == 1 + i / 4 % 2) key('F', false);  // sometimes gone before a step has come
            game.turn(rate);
        }
        // Presses and releases may still be waiting for their step, so the game runs on without
        // input.
        for (int i = 0; i < 10; ++i) game.turn(rate);
        EXPECT_EQ(looker.step_presses, 10) << rate;
        EXPECT_EQ(looker.frame_presses, 10) << rate;
        EXPECT_EQ(looker.step_releases, 10) << rate;
        EXPECT_EQ(looker.frame_releases, 10) << rate;
        EXPECT_FALSE(input.pressed("fire"));
    }
}

TEST_F(InputTest, ClicksAndWheelNotchesShorterThanAStepCountAsPressedForOne) {
    input.set_bindings("fire", {{Binding::Kind::mouse, mouse::wheel_up}});
    for (int i = 0; i < 3; ++i) click(mouse::wheel_up);  // three notches at once
    // The six events came before any turn, so each notch must get a step and a frame of its own.
    // Twenty turns, about 0.14 s, leave time for that.
    for (int i = 0; i < 20; ++i) game.turn(kFrame144);
    EXPECT_EQ(looker.step_presses, 3);
    EXPECT_EQ(looker.steps_down, 3);
    EXPECT_EQ(looker.frame_presses, 3);
}

TEST_F(InputTest, KeysMashedDuringAHitchDoNotReplayForSeconds) {
    for (int i = 0; i < 100; ++i) click(mouse::left);
    game.run(1);
    EXPECT_GE(looker.step_presses, 1);
    // Played one per step like the notches above, a hundred clicks would go on for a hundred
    // steps. The upper bound shows that most of them are not replayed.
    EXPECT_LE(looker.step_presses, 4);
    EXPECT_FALSE(input.pressed("fire"));
}

TEST_F(InputTest, RepeatsOfAHeldKeyAndASecondKeyDoNotPressAgain) {
    key('F', true);
    game.turn(kStep);
    InputEvent repeat = InputEvent::of_key('F', true);
    repeat.repeat = true;
    input.push(repeat);
    input.push(InputEvent::of_button(mouse::left, true, Vec2(0)));
    game.turn(kStep);
    // F goes up while the mouse button, pressed one step earlier, is still down. The action lifts
    // only when its last binding does.
    key('F', false);
    game.turn(kStep);
    EXPECT_TRUE(input.pressed("fire"));  // the button still holds it
    EXPECT_EQ(looker.step_presses, 1);
    EXPECT_FALSE(input.presses(repeat, "fire"));
}

// Writes down when it is asked, "e" before and "l" after the other stages, and takes the event if
// the flag of that stage is set. It keeps a reference, so the string must outlive its use in the
// game.
struct Taker : Object {
    std::string& order;
    bool early = false, leftover = false;
    Taker(std::string& order) : order(order) {}
    bool early_input(const InputEvent&) override {
        order += "e";
        return early;
    }
    bool leftover_input(const InputEvent&) override {
        order += "l";
        return leftover;
    }
};

TEST_F(InputTest, TheRightShiftDoesWhatTheLeftOneDoesUntilItIsBound) {
    // True only if the key both presses the action and lifts it again.
    auto fires = [&](Key code) {
        key(code, true), game.turn(kStep);
        const bool down = input.pressed("fire");
        key(code, false), game.turn(kStep);
        return down && !input.pressed("fire");
    };
    input.set_bindings("fire", {{Binding::Kind::key, key::shift}});
    EXPECT_TRUE(fires(key::right_shift));
    EXPECT_FALSE(fires(key::right_control));
    input.add_action("jump");
    input.set_bindings("jump", {{Binding::Kind::key, key::right_shift}});
    // Once bound to an action of its own, even a different one, the right key no longer counts as
    // the left.
    EXPECT_FALSE(fires(key::right_shift));
    EXPECT_TRUE(fires(key::shift));
}

TEST_F(InputTest, TheFirstTakerOfThreeStagesWins) {
    std::string order;
    Taker& taker = game.root().add<Taker>(order);
    bool control = false;
    input.controls = [&](const InputEvent&) {
        order += "c";
        return control;
    };
    auto press_and_release = [&] {
        order.clear();
        looker.step_presses = 0;
        key('F', true);
        game.turn(kStep);
        // Copied before the release, which passes through the same stages and would add its own
        // letters.
        std::string seen = order;
        // held() tells of the key itself, so it is true even where a taker kept the press from the
        // action.
        EXPECT_TRUE(input.held("fire"));  // whoever took it
        key('F', false);
        game.turn(kStep);
        EXPECT_FALSE(input.held("fire"));
        return seen;
    };
    EXPECT_EQ(press_and_release(), "ecl");
    EXPECT_EQ(looker.step_presses, 1);
    taker.leftover = true;
    // The letters are the same as before, since the last stage is asked either way. That it took
    // the event shows only in the count of 0 below.
    EXPECT_EQ(press_and_release(), "ecl");
    EXPECT_EQ(looker.step_presses, 0);
    // The flags stay set from here on, so each case adds an earlier taker, and the stages after it
    // are no longer asked.
    control = true;
    EXPECT_EQ(press_and_release(), "ec");
    taker.early = true;
    EXPECT_EQ(press_and_release(), "e");
    EXPECT_EQ(looker.step_presses, 0);
}

TEST_F(InputTest, AReleaseTakenByAMenuStillLiftsTheAction) {
    std::string order;
    Taker& taker = game.root().add<Taker>(order);
    key('F', true);
    game.turn(kStep);
    EXPECT_TRUE(input.pressed("fire"));
    // Set between press and release, as when a menu opens while the key is down. Were the release
    // lost to the action, it would stay down for good.
    taker.early = true;
    key('F', false);
    game.turn(kStep);
    EXPECT_FALSE(input.pressed("fire"));
}

TEST_F(InputTest, SyntheticActionsTakeTheSameRoadAndKeepTheirStrength) {
    std::string order;
    game.root().add<Taker>(order);
    input.press("fire", 0.3f);
    game.turn(kStep);
    // No "c", because this test sets no input.controls. A press made by the program is offered to
    // the takers like one from a device.
    EXPECT_EQ(order, "el");
    EXPECT_FLOAT_EQ(input.strength("fire"), 0.3f);
    EXPECT_TRUE(input.pressed("fire"));
    input.release("fire");
    game.turn(kStep);
    EXPECT_FALSE(input.pressed("fire"));
}

TEST_F(InputTest, SticksHaveOneDeadZoneAndPressOnce) {
    struct Row {
        const char* name;
        PadAxis axis;
        int direction;
    };
    for (auto [name, axis, direction] : {Row{"left", PadAxis::left_x, -1},
                                         {"right", PadAxis::left_x, 1},
                                         {"up", PadAxis::left_y, -1},
                                         {"down", PadAxis::left_y, 1}}) {
        input.add_action(name, 0.2f);
        input.set_bindings(name, {{Binding::Kind::pad_axis, int(axis), direction}});
    }
    int presses = 0;
    // Counts presses event by event, to show that a stick moving on within its range does not
    // press again.
    input.watch = [&](const InputEvent& event) { presses += input.presses(event, "right"); };
    auto tilt = [&](float x, float y) {
        // Each axis is an event of its own, so both are pushed before the turn and the stick is
        // read as one point.
        for (auto [axis, value] : {std::pair{PadAxis::left_x, x}, {PadAxis::left_y, y}}) {
            InputEvent event;
            event.kind = InputEvent::Kind::pad_axis, event.code = int(axis), event.strength = value;
            input.push(event);
        }
        game.turn(kStep);
        return input.stick("left", "right", "up", "down");
    };
    EXPECT_EQ(tilt(0.1f, 0.1f), Vec2(0));
    // What lies beyond the dead zone is stretched to the full range: (0.6 - 0.2) / (1 - 0.2) =
    // 0.5.
    EXPECT_NEAR(tilt(0.6f, 0).x, 0.5f, 1e-5f);
    EXPECT_NEAR(tilt(0.6f, -0.01f).y, 0, 0.02f);  // no snapping to the axes
    // A corner has a length of about 1.41 and is cut back to 1, so a slanted push is no stronger
    // than a straight one.
    EXPECT_NEAR(glm::length(tilt(1, -1)), 1, 1e-5f);
    EXPECT_EQ(presses, 1);
}

TEST_F(InputTest, AFingerThatTremblesPullsATriggerOnce) {
    input.add_action("fire", 0.5f);
    input.set_bindings("fire", {{Binding::Kind::pad_axis, int(PadAxis::right_trigger), 1}});
    int pulls = 0;
    bool pulled = false;
    // The trigger presses at 0.5 but lets go only well below it: 0.51 pulls, 0.49 and 0.48 still
    // hold, 0.3 releases, and 0.6 is the second pull.
    for (float strength : {0.3f, 0.51f, 0.49f, 0.51f, 0.48f, 0.52f, 0.9f, 0.3f, 0.6f}) {
        InputEvent event;
        event.kind = InputEvent::Kind::pad_axis, event.code = int(PadAxis::right_trigger);
        event.strength = strength;
        input.push(event);
        game.turn(kStep);
        // exchange stores the new state and returns the old one. The && settles the left side
        // first, so the right side reads the new state, and only a change from up to down counts.
        pulls += !std::exchange(pulled, input.pressed("fire")) && pulled;
    }
    EXPECT_EQ(pulls, 2);
}

TEST_F(InputTest, LossOfFocusReleasesEverythingAndTellsWhoSawThePress) {
    int releases = 0;
    input.controls = [&](const InputEvent& event) {
        // Returns false further on, so it counts the releases without taking them.
        releases += !event.pressed;
        return false;
    };
    key('F', true);
    input.push(InputEvent::of_button(mouse::right, true, Vec2(5)));
    game.turn(kStep);
    input.release_all();
    game.turn(kStep);
    EXPECT_FALSE(input.pressed("fire"));
    EXPECT_FALSE(input.key_held('F') || input.button_held(mouse::right));
    // One for F and one for the right button, which is bound to no action: whoever saw a press is
    // also told of its end.
    EXPECT_EQ(releases, 2);
}

TEST_F(InputTest, TheFirstFingerClicksUnlessEarlyInputTakesIt) {
    std::string order;
    Taker& taker = game.root().add<Taker>(order);
    auto touch = [&](int finger, bool down, Vec2 at) {
        InputEvent event;
        event.kind = InputEvent::Kind::touch, event.code = finger, event.pressed = down, event.position = at;
        input.push(event);
        game.turn(kStep);
    };
    // The finger acts as the left button, to which "fire" is bound, and brings the pointer with
    // it.
    touch(3, true, {50, 60});
    EXPECT_TRUE(input.button_held(mouse::left));
    EXPECT_EQ(input.pointer(), Vec2(50, 60));
    touch(4, true, {500, 60});  // a second finger is none
    touch(4, false, {500, 60});
    EXPECT_TRUE(input.button_held(mouse::left));
    EXPECT_EQ(input.pointer(), Vec2(50, 60));
    touch(3, false, {50, 60});
    EXPECT_FALSE(input.button_held(mouse::left));
    EXPECT_EQ(looker.step_presses, 1);
    taker.early = true;
    // Taken early, the finger neither clicks nor moves the pointer, which stays at 50, 60 to the
    // end.
    touch(3, true, {80, 60});
    taker.early = false;
    // With this off, even a new first finger makes no click.
    input.touches_click = false;
    touch(3, false, {80, 60}), touch(5, true, {80, 60});
    EXPECT_EQ(looker.step_presses, 1);
    EXPECT_EQ(input.pointer(), Vec2(50, 60));
}

TEST_F(InputTest, AWarpIsSeenOnceAsTheGamesOwnMotion) {
    // Only notes where the pointer was sent, so that the test can report the motion back as a
    // window does.
    struct : Input::Device {
        Vec2 at{0};
        void warp(Vec2 to) override { at = to; }
    } device;
    input.device = &device;
    std::vector<int> from;
    input.watch = [&](const InputEvent& event) { from.push_back(event.device); };
    input.warp({300, 200});
    input.push(InputEvent::of_motion(device.at, {300, 200}));  // as the window reports it
    game.turn(kStep);
    // The warp itself comes through marked with device -1. The window's report of the same motion
    // is left out, or the move would count twice.
    EXPECT_EQ(from, std::vector<int>{-1});
    EXPECT_EQ(input.pointer(), Vec2(300, 200));
}

}  // namespace
