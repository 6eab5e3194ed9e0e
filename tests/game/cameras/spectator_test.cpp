/*
 * Plays short matches and checks where the view goes when the player is out of action: to other
 * fighters, to the killer, to the victory view or to the intro, and back to the player's own
 * camera. Clicks go in as input events and take effect when the game is run, so the tests
 * alternate between changing the state, running some time and looking at the cameras. Several
 * expectations depend on how much time has passed, and the steps that a click runs count towards
 * it.
 */
#include "game/cameras/spectator.h"

#include "game/cameras/below_menus.h"
#include "game/cameras/intro_cam.h"
#include "game/cameras/victory_cam.h"
#include "game/hud/pause_menu.h"
#include "tests/game/cameras/cameras_test.h"

namespace game {
namespace {

struct SpectatorTest : CamerasTest {
    Cameras& cameras() { return Cameras::current(); }
    // Press and release are both queued before the game runs, so one call is one complete click.
    // It also moves time on by two steps.
    void click(int button) {
        Input::of_current().push(InputEvent::of_button(button, true, {5, 5}));
        Input::of_current().push(InputEvent::of_button(button, false, {5, 5}));
        game.run(2 * kStep);
    }
};

TEST_F(SpectatorTest, GoesRoundTheLivingAndFromTheFallenToTheKiller) {
    start();
    me().set_inactive();
    ASSERT_TRUE(cameras().spectate());
    EXPECT_EQ(cameras().watched(), &fighter(1));
    game.run(kStep);
    EXPECT_TRUE(fighter(1).spectated);
    click(mouse::left);
    EXPECT_EQ(cameras().watched(), &fighter(2));
    EXPECT_FALSE(fighter(1).spectated);
    // Two steps back from fighter 2 pass fighter 1 and wrap round to fighter 3. The player is
    // inactive and is left out of the ring.
    click(mouse::right), click(mouse::right);
    EXPECT_EQ(cameras().watched(), &fighter(3));
    kill(fighter(3), &fighter(2));
    // The view is still on the dead fighter after 1 second and with the killer after 1.4, so the
    // switch has to fall between the two.
    game.run(1);
    EXPECT_EQ(cameras().watched(), &fighter(3));  // a moment for the dead
    game.run(0.4);
    EXPECT_EQ(cameras().watched(), &fighter(2));

    cameras().stop_spectating();
    game.run(kStep);
    EXPECT_TRUE(players_view(me()));
    EXPECT_FALSE(cameras().watched());
    // Stopping has to undo what watching did to the fighters. A flag or a hide layer left on one
    // of them would outlast the spectator.
    for (const Ref<Fighter>& one : mode->combatants) {
        EXPECT_FALSE(one->spectated);
        for (const Drawable* it : one->find_all<Drawable>()) EXPECT_NE(it->look().layers, Unseen::HIDE_LAYER);
    }
}

TEST_F(SpectatorTest, TheViewDistanceCountsFromTheMomentItIsChanged) {
    start();
    me().set_inactive();
    cameras().spectate();
    // No step is run after the change, so the spectator's view and the player's own camera, which
    // is not in use now, must both have the new distance at once.
    GameSettings::set_value("view_distance", 250.0);
    EXPECT_EQ(view()->far, GameSettings::cam_far());
    EXPECT_EQ(me().camera->far, GameSettings::cam_far());
}

TEST_F(SpectatorTest, NoTextOfACameraStandsOverTheMenus) {
    start();
    // Runs two steps first, so that layers can come, go or change before they are examined. The
    // number of layers is returned because the loop would also pass with no layer there: 0 means
    // gone, while 1 with seen false means present but hidden.
    auto all_seen = [this](bool seen) {
        game.run(2 * kStep);
        for (const BelowMenus* layer : game.root().find_all<BelowMenus>())
            for (const Object* it : layer->children())
                EXPECT_EQ(dynamic_cast<const Control&>(*it).visible_on_screen(), seen);
        return game.root().find_all<BelowMenus>().size();
    };
    auto& menu = dynamic_cast<PauseMenu&>(MatchMenu::current());
    die_by(&fighter(1));
    EXPECT_EQ(all_seen(true), 1);  // the killer's card
    menu.open_pause();
    EXPECT_EQ(all_seen(false), 0);  // which ends with the replay
    menu.resume();
    cameras().spectate();
    EXPECT_EQ(all_seen(true), 1);
    // Unlike the killer's card, the spectator's layer survives the pause: it is hidden, still
    // counted as 1, and shown again on resuming.
    menu.open_pause();
    EXPECT_EQ(all_seen(false), 1);
    menu.resume();
    EXPECT_EQ(all_seen(true), 1);
}

TEST_F(SpectatorTest, OnlyWhoMayBeWatchedIsOffered) {
    start();
    mode->own_team_only = true;
    me().set_inactive();
    EXPECT_TRUE(cameras().spectate());
    // Fighter 3 is the one candidate under this rule, so the click below goes round a ring of one
    // and ends where it began.
    EXPECT_EQ(cameras().watched(), &fighter(3));
    click(mouse::left);
    EXPECT_EQ(cameras().watched(), &fighter(3));
    cameras().stop_spectating();
    // With the last candidate dead, spectate() has to refuse and leave the view with the player.
    kill(fighter(3), nullptr);
    EXPECT_FALSE(cameras().spectate());
    EXPECT_TRUE(players_view(me()));
}

TEST_F(SpectatorTest, TheHandsFollowAndChangeNothingOfThePlayer) {
    start();
    auto& bot = dynamic_cast<Bot&>(fighter(1));
    // The player holds another weapon than the bot, so a mix-up between the two would show in the
    // ids below.
    me().weapon->give_weapon("scar");
    me().set_inactive();
    Spectator::first_person() = true;
    cameras().spectate();
    game.run(0.1);
    const Record settings = GameSettings::values();
    Weapon* hands = const_cast<Camera*>(view())->find<Weapon>();
    ASSERT_TRUE(hands);
    EXPECT_EQ(hands->def.id, "ak47");
    // A shot time equal to the bot's present time stands for a shot just fired. Two steps follow,
    // and the hands must still count it once.
    bot.last_shot_time = bot.time;
    game.run(2 * kStep);
    EXPECT_EQ(hands->shots_fired, 1);
    EXPECT_EQ(const_cast<Camera*>(view())->find<Weapon>(), hands);  // the same in every frame
    bot.set_weapon("awm", "4x");
    game.run(2 * kStep);
    // Looked up again, because the pointer from before the change of weapon need not be the one in
    // use now.
    hands = const_cast<Camera*>(view())->find<Weapon>();
    EXPECT_EQ(hands->def.id, "awm");
    EXPECT_EQ(hands->optic, "4x");
    EXPECT_EQ(GameSettings::values(), settings);
    EXPECT_EQ(me().weapon->def.id, "scar");
}

TEST_F(SpectatorTest, TheVictoryCallsBackOnceAlsoWithoutAScreen) {
    start();
    int called = 0;
    cameras().show_victory([&] { ++called; });
    game.run(0.3);
    click(mouse::left);  // too early
    EXPECT_EQ(called, 0);
    EXPECT_TRUE(me().input_locked());
    game.run(VictoryCam::TIME);
    EXPECT_EQ(called, 1);
    EXPECT_TRUE(players_view(me()));
    EXPECT_FALSE(me().input_locked());
    // The same click that was ignored after 0.3 seconds ends the view after 0.7, long enough for
    // the callback to come without waiting for the full time.
    cameras().show_victory([&] { ++called; });
    game.run(0.7);
    click(mouse::left);
    EXPECT_EQ(called, 2);
    cameras().step_down();  // a dedicated server has no cameras
    // No step is run after this call, so without cameras the callback has to come from within
    // show_victory() itself.
    Cameras::current().show_victory([&] { ++called; });
    EXPECT_EQ(called, 3);
}

TEST_F(SpectatorTest, TheIntroHoldsTheInputAsOneOfSeveral) {
    start();
    me().sky_state = SkyState::PLANE;
    // Menu, intro and chat hold the input in overlapping turns. Closing the menu leaves the
    // intro's hold, the end of the intro leaves the chat's, and the input is free when the last
    // one lets go.
    OpenScreen menu{Screen::pause}, chat{Screen::chat};
    menu.open();
    cameras().show_intro();
    EXPECT_FALSE(players_view(me()));
    menu.close();
    EXPECT_TRUE(me().input_locked());
    game.run(0.2);
    chat.open();
    game.run(IntroCam::TIME);
    EXPECT_TRUE(players_view(me()));
    EXPECT_TRUE(me().input_locked());
    chat.close();
    EXPECT_FALSE(me().input_locked());

    cameras().show_intro();
    me().sky_state = SkyState::NONE;  // landed
    // Two steps instead of the intro's full time: leaving the plane has to end it early.
    game.run(2 * kStep);
    EXPECT_TRUE(players_view(me()));
}

}  // namespace
}  // namespace game
