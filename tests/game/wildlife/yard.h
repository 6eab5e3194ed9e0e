/*
 * Gives the animal tests their ground, their mode and their soldiers. The yard is both the node
 * that holds everything and the current mode, so messages sent to the mode end up in news, where a
 * test can read them. Time passes only when a test calls seconds() or runs the game itself.
 */
#pragma once
// A meadow of 400 m with a pond behind x = 30, and soldiers who stand where they are put.
#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "game/shared/bodies.h"
#include "game/shared/bot.h"
#include "game/shared/events.h"
#include "game/shared/game_map.h"
#include "game/shared/mode.h"

namespace game {

struct Meadow : GameMap {
    bool is_water(Vec3 p) const override { return p.x > 30; }
};

struct Yard : Placed, Mode {
    std::vector<std::string> news;
    // Code that asks for the current mode finds this one as soon as the yard is in the tree.
    void enter() override { make_current(); }
    void _feed_message(std::string_view text, Color) override { news.emplace_back(text); }
};

struct YardTest : testing::Test {
    Game game;
    Game::Use use{game};
    Yard& yard = game.root().add<Yard>();

    // The foot is at -1 and the box is 1 m high, so one walks at y = 0.
    YardTest() { block({400, 1, 400}, {0, -1, 0}); }
    StaticBody& block(Vec3 size, Vec3 foot) {
        StaticBody& body = yard.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(foot + Vec3(0, size.y / 2, 0));
        return body;
    }
    BotSoldier& somebody(Vec3 at, std::string_view name = "Ana") {
        BotSoldier& it = yard.add<BotSoldier>();
        it.display_name = name;
        it.set_position(at);
        it.set_layers(collision::world, collision::world);
        // The bear looks for its prey among the combatants, so a soldier missing here would not be
        // hunted.
        yard.combatants.emplace_back(&it);
        return it;
    }
    void seconds(float time) {
        // Rounded to whole steps: 0.02 s is 1.2 steps and runs one.
        for (int i = 0; i < round_i(time * 60); ++i) game.run(kStep);
    }
};

}  // namespace game
