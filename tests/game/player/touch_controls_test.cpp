/*
 * Checks the on-screen controls by playing fingers on a 1600 by 900 screen and looking at the
 * actions they press. Events go through Input to TouchControls, which belongs to the player and
 * presses actions as keys would; each helper then runs two steps so that they arrive. The tests
 * cover what lets go of held buttons, the running lock, a gamepad taking over, stored layouts, and
 * the help with aiming and firing.
 */
#include "game/player/touch_controls.h"

#include "game/bots/bot.h"
#include "game/core/settings.h"
#include "game/shared/bodies.h"
#include "game/shared/shop.h"
#include "game/weapons/grenade.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct TouchTest : PlayerTest {
    TouchControls* touch = nullptr;
    Vec2 screen{1600, 900};

    TouchTest() {
        game.root().add<GameSettings>();
        // Set before the controls are made, so that they lay out their buttons for the same screen
        // that button() asks about.
        Controls::of_current().window = screen;
        place();
        touch = &player->add<Layer>(20).add<TouchControls>(*player);
        steps(2);
    }
    void finger(int number, Vec2 at, bool down) {
        InputEvent event;
        event.kind = InputEvent::Kind::touch;
        event.code = number, event.pressed = down, event.position = at;
        Input::of_current().push(event);
        steps(2);
    }
    void drag(int number, Vec2 from, Vec2 to) {
        InputEvent event;
        event.kind = InputEvent::Kind::touch_drag;
        // The motion has to fit the finger's last place, so `from` should be where the previous
        // event left it.
        event.code = number, event.position = to, event.motion = to - from;
        Input::of_current().push(event);
        steps(2);
    }
    Vec2 button(std::string_view id) {
        for (const TouchButton& it : TouchLayout::default_layout(screen, true))
            if (it.id == id) return it.center;
        // An unknown id yields the corner of the screen, so a misspelt name shows up as a press
        // that does nothing.
        return Vec2(0);
    }
    bool pressed(std::string_view action) { return Input::of_current().pressed(action); }
};

TEST_F(TouchTest, NothingStaysPressedBehindWhateverTakesTheScreen) {
    OpenScreen pause{Screen::pause}, bag{Screen::bag}, chat{Screen::chat}, shop{Screen::shop};
    struct Case {
        const char* what;
        std::function<void(bool)> set;
    };
    // Each entry is switched on and off again. The two pauses differ in that the first stops the
    // game as well, while online it runs on behind the menu.
    const Case cases[] = {{"a pause", [&](bool on) { pause.set(game.paused = on); }},
                          {"a pause online", [&](bool on) { pause.set(on); }},
                          {"the backpack", [&](bool on) { bag.set(on); }},
                          {"a message", [&](bool on) { chat.set(on); }},
                          {"the shop", [&](bool on) { shop.set(on); }},
                          {"a death", [&](bool on) { on ? player->set_inactive() : player->respawn(); }}};
    for (const Case& it : cases) {
        finger(0, {300, 700}, true);
        // 110 pixels up is far enough to walk forward and to sprint.
        drag(0, {300, 700}, {300, 590});
        finger(1, button("fire"), true);
        // A tap is enough for aiming, which stays on after the finger has left; fire needs its
        // finger held.
        finger(2, button("ads"), true), finger(2, button("ads"), false);
        for (const char* action : {"move_forward", "sprint", "fire", "ads"})
            EXPECT_TRUE(pressed(action)) << action << " before " << it.what;
        it.set(true);
        steps(3);
        for (const char* action : {"move_forward", "sprint", "fire", "ads"})
            EXPECT_FALSE(pressed(action)) << action << " behind " << it.what;
        // With the buttons away, touches work as clicks for whatever is on the screen.
        EXPECT_TRUE(Input::of_current().touches_click) << it.what;
        EXPECT_FALSE(player->touch_active);
        // These fingers lift while the buttons are away, and the controls must not go on counting
        // them as down.
        finger(1, button("fire"), false), finger(0, {300, 590}, false);
        finger(3, {800, 450}, true);  // a tap that closes it ends when the buttons are back
        it.set(false);
        steps(3);
        finger(3, {800, 450}, false);
        EXPECT_FALSE(Input::of_current().button_held(mouse::left)) << it.what;
        EXPECT_TRUE(player->touch_active) << it.what;
        // Closing the screen must bring back neither the held actions nor the aim that was tapped
        // on.
        for (const char* action : {"move_forward", "sprint", "fire", "ads"})
            EXPECT_FALSE(pressed(action)) << action << " after " << it.what;
    }
}

TEST_F(TouchTest, OneOfTwoFingersGoesOnFiring) {
    finger(0, button("fire"), true);
    finger(1, button("fire_l"), true);
    finger(0, button("fire"), false);
    // Both buttons press the same action, so it may end only when the last finger has left.
    EXPECT_TRUE(pressed("fire"));
    finger(1, button("fire_l"), false);
    EXPECT_FALSE(pressed("fire"));
}

TEST_F(TouchTest, TheLockKeepsThePlayerRunningUntilAiming) {
    // STICK_R is in hundredths of the screen's height, so at 900 pixels r is 9 times it. The lock
    // lies LOCK_DIST such radii straight above the finger's start.
    const float r = TouchControls::STICK_R * screen.y / 100;
    const Vec2 from{300, 700}, lock = from - Vec2(0, TouchControls::LOCK_DIST * r);
    finger(0, from, true);
    drag(0, from, lock);
    finger(0, lock, false);
    steps(60);
    EXPECT_TRUE(player->is_sprinting || player->is_tac_sprinting);
    Input::of_current().release_all();  // the window was left
    steps(2);
    // Losing the keys does not end the lock: the controls press them again within two steps.
    EXPECT_TRUE(pressed("move_forward") && pressed("sprint"));
    finger(1, button("ads"), true);
    steps(2);
    EXPECT_FALSE(pressed("move_forward") || pressed("sprint"));
}

// Phones report gamepads that nobody has.
TEST_F(TouchTest, AGamepadHidesTheButtonsUntilAFingerComes) {
    struct Pad : Input::Device {
        std::string pad_name() override { return "Sensor"; }
    } pad;
    // Being connected hides nothing yet; the buttons go when a press comes from the pad.
    Input::of_current().device = &pad;
    finger(0, button("fire"), true);
    EXPECT_TRUE(player->touch_active);
    InputEvent used;
    used.kind = InputEvent::Kind::pad_button;
    used.pressed = true;
    Input::of_current().push(used);
    steps(2);
    // The first finger is still down, yet its fire has to end with the buttons that showed it.
    EXPECT_FALSE(player->touch_active || pressed("fire"));
    finger(1, button("fire"), true);
    EXPECT_TRUE(player->touch_active && pressed("fire"));
    finger(1, button("fire"), false);
    EXPECT_FALSE(pressed("fire"));
    // Input would otherwise keep a pointer to a pad that ends with this test.
    Input::of_current().device = nullptr;
}

TEST(TouchLayout, OfAStoredLayoutOnlyWhatMakesSenseCounts) {
    const Vec2 screen{1600, 900};
    Record stored;
    // An entry is x and y as shares of the screen, then a scale. 0.5 and 0.25 give (800, 225), and
    // the scale of 9 is cut to 2.5.
    stored["fire"] = List{0.5, 0.25, 9};  // far too large
    // Too short, and the next ones hold a text in place of a number, no list at all, and a button
    // that does not exist. Each is dropped whole, so the button keeps its default.
    stored["ads"] = List{0.5, 0.25};
    stored["jump"] = List{0.5, "a", 1.0};
    stored["crouch"] = 3;
    stored["nobody"] = List{0.1, 0.1, 1.0};
    const auto own = TouchLayout::default_layout(screen, false);
    const auto now = TouchLayout::changed(own, screen, stored);
    // The count shows that the unknown name added no button.
    ASSERT_EQ(now.size(), 18u);
    EXPECT_EQ(now[0].center, Vec2(800, 225));
    EXPECT_FLOAT_EQ(now[0].radius, 2.5f * own[0].radius);
    for (size_t i = 1; i < own.size(); ++i) {
        EXPECT_EQ(now[i].center, own[i].center);
        EXPECT_EQ(now[i].radius, own[i].radius);
    }
}

// Whom the player cannot see, a phone neither aims nor fires at.
TEST_F(TouchTest, HelpsAgainstEnemiesInSightAlone) {
    constexpr float kAway = 15;  // [m]
    Mode mode;
    mode.make_current();
    GameSettings::set_value("auto_fire", true);
    player->team = 0;
    auto made = make<Bot>();
    // Team and weapon are set before the bot joins the world.
    made->team = 1, made->weapon_id = "pistola";
    made->set_position({0, 0, -kAway});
    Bot& enemy = world.add(std::move(made));
    enemy.puppet = true;
    mode.combatants = {player, &enemy};
    auto helps = [&](std::string_view what, bool expected) {
        SCOPED_TRACE(what);
        // 0.03 rad at 15 m is about 0.45 m beside the middle, near enough for the help yet far
        // enough to measure the pull.
        player->set_rotation({0, 0.03f, 0});  // a little beside the middle
        player->head().set_rotation({-0.03f, 0, 0});
        hold("ads");
        bool fires = false;
        // Gathers over all 60 steps, since a shot may come and go in any of them.
        for (int i = 0; i < 60; ++i) steps(1), fires |= pressed("fire");
        EXPECT_EQ(fires, expected);
        EXPECT_EQ(std::abs(player->rotation().y - 0.03f) > 0.005f, expected) << "the view is pulled";
        let_go("ads");
        // Lets aiming and firing die down, so that one case does not leak into the next.
        seconds(0.5f);
    };
    helps("nothing in between", true);
    const std::pair<const char*, BodyLayers> obstacles[] = {
        {"a wall", collision::world}, {"a closed door", collision::doors}, {"leaves", collision::cover}};
    for (const auto& [what, layer] : obstacles) {
        // Stands halfway, 4 m wide and 3 m high, and so covers the whole enemy. The layer alone
        // changes from case to case.
        Body& it = block({4, 3, 0.1f}, {0, 0, -kAway / 2});
        it.set_layers(layer, 0);
        helps(what, false);
        it.free();
    }
    Grenade::throw_from(enemy, "smoke", {0, 0.1f, -kAway / 2}, Vec3(0));
    // The smoke needs time to spread. This case comes last because nothing here clears it away.
    seconds(4);
    helps("smoke", false);
}

}  // namespace
}  // namespace game
