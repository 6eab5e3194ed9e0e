#pragma once
// A whole match on a small flat map, with soldiers who stand where they are put.
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/tree/job_pace.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/makers.h"
#include "game/shared/match_menu.h"
#include "game/shared/match_options.h"
#include "game/shared/network.h"
#include "game/shared/shop.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/builder/map_builder.h"
#include "tests/support/luck.h"

namespace game {

struct FlatMap : GameMap {
    FlatMap() {
        half = 40;
        map_name = "CHAO";
        for (float x = -30; x <= 30; x += 10)
            for (float z = -30; z <= 30; z += 10) spawns.emplace_back(x, 0.1f, z);
        for (float x : {-30, -10, 10, 30}) pois.push_back({"Ponto " + std::to_string(int(x)), {x, 0, 0}});
        bases = {{0, 0, 30}, {-30, 0, -30}, {30, 0, -30}};
    }
    Sequence build(MapBuilder& b) override {
        b.box({0, -0.5f, 0}, {80, 1, 80}, MapBuilder::GRASS);
        co_return;
    }
};

template <class M>
struct MatchTest : testing::Test {
    Game game;
    Game::Use use{game};
    M* mode = nullptr;

    MatchTest() {
        game.fx_rng.set_state(luck());
        game.state<JobPace>().at_once = true;
        game.root().add<GameSettings>();
        game.root().add<GameInputSounds>();
        game.register_scene("match", [] { return make<M>(); });
        game.register_scene("menu", [] { return make<Object>(); });
        Makers::current().map = [](std::string_view) { return std::make_unique<FlatMap>(); };
    }
    M& start() {
        game.change_scene("match");
        for (int i = 0; i < 3000 && (!mode || mode->state == Mode::State::LOADING); ++i) {
            game.run(kStep);
            mode = dynamic_cast<M*>(game.scene());
        }
        EXPECT_EQ(mode->state, Mode::State::PLAYING);
        if (Screens::current().is_open(Screen::shop))
            Shop::current().deploy_player();  // with what the player has
        return *mode;
    }
    Fighter& fighter(size_t number) { return *mode->combatants[number]; }  // 0 is the player
    void kill(Fighter& victim, Object* by, std::string_view weapon = "AK-47") {
        Damage damage;
        damage.name = weapon;
        if (&victim == mode->player) {
            mode->player->set_inactive();
            mode->on_kill(by, victim, false, weapon);
        } else {
            victim.take_damage(1000, victim.world_position(), by, damage);
        }
    }
    void press(std::string_view action) {
        Input::of_current().press(action);
        game.run(kStep);
        Input::of_current().release(action);
        game.run(kStep);
    }
};

}  // namespace game
