#pragma once
// A player in a tiny world, driven by keys.
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "game/core/input_setup.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

struct PlayerTest : testing::Test {
    Game game;
    Game::Use use{game};
    Placed& world = game.root().add<Placed>();
    Player* player = nullptr;

    PlayerTest() {
        game.root().add<GameInputSounds>();
        block({200, 1, 200}, {0, -1, 0});
    }
    StaticBody& block(Vec3 size, Vec3 foot) {  // `foot` is the middle of its lower side
        StaticBody& body = world.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(foot + Vec3(0, size.y / 2, 0));
        return body;
    }
    Player& place(Vec3 at = {0, 0.01f, 0}) {
        auto made = make<Player>();
        made->set_position(at);
        player = &world.add(std::move(made));
        player->weapon->give_weapon("m4a1");  // as heavy as the speeds are meant for
        steps(10);                            // the player comes to stand
        return *player;
    }
    void hold(std::string_view action) { Input::of_current().press(action); }
    void let_go(std::string_view action) { Input::of_current().release(action); }
    void tap(std::string_view action) { hold(action), let_go(action); }
    void steps(int count) {
        for (int i = 0; i < count; ++i) game.run(kStep);
    }
    void seconds(float time) { steps(round_i(time * 60)); }
    void again(Vec3 at = {0, 0.01f, 0}) {  // a fresh player in place of the last
        Input::of_current().release_all();
        steps(1);
        player->free();
        steps(1);
        place(at);
    }
    Vec3 feet() const { return player->world_position(); }
    float speed() const { return glm::length(flat(player->velocity)); }
};

}  // namespace game
