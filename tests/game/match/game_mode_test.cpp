/*
 * Exercises what GameMode gives to its modes, through PlainMode, a small mode with a player and
 * three bots. Scenes are entered, restarted and left to see that a match starts in order and
 * leaves nothing behind; kills, the feed, nightfall, usable things and the rejoin snapshot are
 * then checked on a running match. Where a test needs other weather or another network role, it
 * puts its own object in place with make_current().
 */
#include "engine/base/printf_text.h"
#include "game/core/career/progress.h"
#include "game/core/teams.h"
#include "game/shared/hud_calls.h"
#include "game/shared/usable.h"
#include "game/shared/weather.h"
#include "tests/game/match/match_test.h"
#include "tests/support/damage.h"

namespace game {
namespace {

struct PlainMode : GameMode {
    void prepare() override { map = Makers::current().map("chao"); }
    void spawn_bots() override {
        for (int i = 0; i < 3; ++i) {
            auto bot = Makers::current().bot();
            // Teams run from 1 to 3 in step with the names, so fighter(2) is "Bot 2" of team 2.
            bot->team = i + 1;
            bot->display_name = "Bot " + std::to_string(i + 1);
            bot->set_position({float(5 * i), 0, -10});
            add_bot(std::move(bot));
        }
    }
    void start_match() override { player->respawn_at({0, 0.1f, 0}); }
    using GameMode::_restore_player;
    using GameMode::plays_here;
};
using GameModeTest = MatchTest<PlainMode>;

TEST_F(GameModeTest, StartsInOrderAndCanBeLeftAtAnyMoment) {
    // Leaves after 1 to 12 frames, so a start spread over several frames is broken off at
    // different points.
    for (int frames = 0; frames < 12; ++frames) {
        game.change_scene("match");
        for (int i = 0; i <= frames; ++i) game.run(kStep);
        game.change_scene("menu");
        game.run(0.1);
    }
    start();
    EXPECT_EQ(mode->combatants.size(), 4u);
    EXPECT_EQ(mode->combatants.front().get(), mode->player);
    EXPECT_TRUE(mode->navigation.mesh());
    EXPECT_EQ(mode->player->display_name, "Você");
}

TEST_F(GameModeTest, OneMatchAfterAnotherLeavesNothingBehind) {
    auto objects = [&] {
        int count = 0;
        // The walk goes on as long as the callback returns true, which ++count > 0 does for each
        // object.
        game.root().walk([&](Object&) { return ++count > 0; });
        return count;
    };
    game.change_scene("menu");
    game.run(0.1);
    // Counted in the menu after a short run, the same state in which the later counts are taken.
    const int before = objects();
    for (int i = 0; i < 3; ++i) {
        // The pointer belongs to the scene that was left, so it is dropped before start() sets it
        // anew.
        mode = nullptr;
        start();
        kill(fighter(1), mode->player);
        game.run(1);
        game.change_scene("menu");
        game.run(0.1);
        EXPECT_EQ(objects(), before);
    }
}

TEST_F(GameModeTest, TheEndTellsNothingOfAMatchThatWasStartedAnew) {
    start();
    kill(fighter(1), mode->player);
    // The kill above belongs to the match given up here; the text below has to open with the bare
    // XP_MATCH.
    game.restart_scene();
    mode = nullptr;
    game.run(0.1);
    start();
    EXPECT_TRUE(
        Progress::on_match_end("tdm", false).starts_with(printf_text("+%d XP", int(Progress::XP_MATCH))));
}

TEST_F(GameModeTest, KillsAreCountedAndTold) {
    start();
    Fighter &one = fighter(1), &two = fighter(2);
    kill(two, &one);
    // It counts as a death but not as a kill, and its line in the feed names no killer.
    kill(one, &one);  // a suicide
    kill(fighter(3), mode->player);
    ASSERT_EQ(mode->kill_feed.size(), 3u);
    EXPECT_EQ(mode->kill_feed[0].killer, "Bot 1");
    EXPECT_EQ(mode->kill_feed[0].vcolor, Teams::color(2));
    EXPECT_EQ(mode->kill_feed[1].killer, "");
    EXPECT_EQ(one.kills, 1);
    EXPECT_EQ(one.deaths, 1);
    EXPECT_EQ(mode->player_kills, 1);

    // Three kills and five messages make eight lines. The two oldest drop out, which leaves the
    // third kill, that of Bot 3, in front.
    for (int i = 0; i < 5; ++i) mode->_feed_message("aviso", {});
    EXPECT_EQ(mode->kill_feed.size(), GameMode::FEED_LINES);
    EXPECT_EQ(mode->kill_feed.front().victim, "Bot 3");
    game.run(GameMode::FEED_TIME - 0.1);
    EXPECT_FALSE(mode->kill_feed.empty());
    game.run(0.3);
    EXPECT_TRUE(mode->kill_feed.empty());
}

TEST_F(GameModeTest, BotsSeeFarAgainWhenTheDayBreaks) {
    struct Sky : WeatherView {
        float dark = 0.75f;
        float night() const override { return dark; }
    } sky;
    start();
    sky.make_current();
    sky.is_night = true;
    auto& bot = dynamic_cast<BotSoldier&>(fighter(1));
    bot.night = true;
    game.run(0.1);
    EXPECT_TRUE(bot.night);
    // Between 0.75 and 0.3 the night ends: the bot's flag and the sky's are both cleared, and one
    // line in the feed tells of it.
    sky.dark = 0.3f;
    game.run(0.1);
    EXPECT_FALSE(bot.night || sky.is_night);
    EXPECT_EQ(mode->kill_feed.size(), 1u);
}

struct Lever : Placed, Usable {
    int used = 0;
    // Joining the group is what lets the prompt find a lever.
    void enter() override { join(Group::usable); }
    float usable_dist(const Fighter& by) const override {
        return glm::distance(by.world_position(), world_position());
    }
    std::string use_label(const Fighter&) const override { return name; }
    void use(Fighter&) override { ++used; }
};

TEST_F(GameModeTest, TheNearestUsableThingIsOffered) {
    start();
    auto put = [&](std::string name, Vec3 at) -> Lever& {
        auto made = make<Lever>();
        made->name = std::move(name);
        made->set_position(at);
        return mode->add(std::move(made));
    };
    for (int i = 0; i < 100; ++i) put("longe", {float(i), 0, 35});  // more than one frame looks at
    Lever &near = put("perto", {0, 0, 1}), &nearer = put("mais perto", {0.5f, 0, 0});
    game.run(0.3);
    // A reference, so the checks below read the current text without fetching it again.
    const std::string& text = HudCalls::current().interact_text;
    EXPECT_EQ(text, "mais perto");
    press("interact");
    EXPECT_EQ(nearer.used, 1);
    nearer.free();
    game.run(0.1);
    EXPECT_EQ(text, "perto");
    // A player out of play is offered nothing, and the key must not reach the lever that was
    // offered last.
    mode->player->set_inactive();
    game.run(0.1);
    EXPECT_EQ(text, "");
    press("interact");
    EXPECT_EQ(near.used, 0);
}

TEST_F(GameModeTest, WhoComesBackHasTheSameThings) {
    start();
    Weapon& weapon = *mode->player->weapon;
    weapon.give_weapon("m4a1");
    weapon.attach_optic("2x", 0);
    weapon.ammo = 7;
    weapon.inv.grow("mochila");
    weapon.inv.set_count("frag", 2);
    mode->player->armor = 60;
    mode->player_kills = 4;
    const Record snapshot = mode->rejoin_snapshot();
    // Everything saved is wiped first, so the values checked below can come from the snapshot
    // alone.
    weapon.reset_loadout();
    mode->player->armor = 0;
    mode->player_kills = 0;
    mode->net_rejoined(snapshot);
    mode->_restore_player(snapshot);
    EXPECT_EQ(mode->player_kills, 4);
    EXPECT_EQ(mode->player->armor, 60);
    EXPECT_EQ(weapon.def.id, "m4a1");
    EXPECT_EQ(weapon.ammo, 7);
    EXPECT_EQ(weapon.optic, "2x");
    EXPECT_EQ(weapon.inv.count("frag"), 2);
    EXPECT_EQ(weapon.inv.capacity, 15);

    // A file may say anything.
    Record strange = snapshot;
    Record gun;
    gun["id"] = "nada";
    // One entry names an unknown gun and the other is no record at all; neither may break the
    // restoring.
    strange["slots"] = List{gun, 3};
    // 100 entries are cut down to MAX_SLOTS, and the health of -5 below must still give a living
    // player.
    strange["inv"] = List(100, Value(gun));
    strange["current"] = 77;
    strange["health"] = -5;
    mode->_restore_player(strange);
    EXPECT_EQ(weapon.inv.slots.size(), size_t(Inventory::MAX_SLOTS));
    EXPECT_GT(mode->player->health, 0);
}

struct Server : Network {
    bool dedicated() const override { return true; }
};

TEST_F(GameModeTest, AServersOwnPlayerIsOutOfPlay) {
    Server server;
    server.make_current();
    game.register_scene("match", [] {
        // PlainMode's start_match would respawn the player at the origin and so bring it back into
        // play.
        struct Quiet : PlainMode {
            void start_match() override {}
        };
        return make<Quiet>();
    });
    start();
    EXPECT_EQ(mode->combatants.size(), 3u);
    EXPECT_EQ(mode->player->world_position().y, -500);
    // With the player parked at y = -500 and not among the combatants, no human is left to measure
    // to, so the distance is infinite.
    EXPECT_EQ(mode->nearest_human_dist2({0, 0, 0}), kInfinity);
}

}  // namespace
}  // namespace game
