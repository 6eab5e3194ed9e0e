#pragma once
// A match on a flat map, with real soldiers who stand still and never think.
#include "game/bots/bot.h"
#include "game/shared/cameras.h"
#include "game/shared/kill_feed.h"
#include "tests/game/match/match_test.h"
#include "tests/support/temp_folder.h"

namespace game {

struct WatchedMode : GameMode {
    void prepare() override {
        map = Makers::current().map("chao");
        freeze_bots = true;
    }
    void spawn_bots() override {
        for (int i = 0; i < 3; ++i) {
            auto bot = make<Bot>();
            bot->team = i == 2 ? 0 : i + 1;
            bot->display_name = "Bot " + std::to_string(i + 1);
            bot->set_position({float(5 * i), 0, -10});
            add_bot(std::move(bot));
        }
    }
    void start_match() override { player->respawn_at({0, 0.1f, 0}); }
    bool can_spectate(const Fighter& who) const override {
        return !own_team_only || who.team == player->team;
    }
    bool own_team_only = false;
};

struct CamerasTest : MatchTest<WatchedMode> {
    TempFolder folder;
    Player& me() { return *mode->player; }
    void die_by(Object* killer) {
        Damage damage;
        damage.name = "AK-47";
        damage.damage = 1000;
        me().take_damage(1000, me().world_position() + Vec3(0, 1, 0), killer, damage);
        EXPECT_FALSE(me().alive);
    }
    static const Camera* view() { return Graphics::of_current().camera.get(); }
    static bool players_view(const Player& player) { return view() == player.camera; }
};

}  // namespace game
