#pragma once
// A maze in which bots fight for as long as one looks: to watch them, and to measure them.
#include <deque>

#include "engine/tree/sequence.h"
#include "game/bots/bot.h"
#include "game/match/match_navigation.h"
#include "game/shared/mode.h"
#include "tools/gallery/gallery.h"

namespace gallery {

using namespace game;

class BotMaze : public Placed, public Mode {
public:
    static constexpr float CELL = 6, THICK = 0.3f, TALL = 3;  // [m]
    static constexpr std::string_view PLAN[] = {
        // Walls above and to the left of each cell: "_" above, "|" left, "L" both; "c" a crate.
        "LL_ _c__L", "| | L | |", "L_ |_ c |", "| c  |L_|", "|L| _   |",
        "|  |  L_|", "L_ _|c  |", "|  L  | |", "L__L___L_",
    };
    static constexpr int SIDE = int(std::size(PLAN)) - 1;

    int fighters = 12, teams = 4;
    int fallen = 0;
    bool plays() const { return state == State::PLAYING; }

    void enter() override {
        make_current();
        state = State::LOADING;
        build();
        run(*this, start());
    }
    void step(float dt) override {
        if (!plays()) return;
        match_time += dt;
        while (!dead_.empty() && dead_.front().at + 3 < match_time) {
            Bot& bot = *dead_.front().who;
            dead_.pop_front();
            bot.respawn_at(anywhere());
            bot.give_spawn_shield();
        }
    }
    void on_kill(Object* killer, Fighter& victim, bool, std::string_view) override {
        ++fallen, ++victim.deaths;
        if (auto* by = dynamic_cast<Fighter*>(killer)) ++by->kills;
        dead_.push_back({static_cast<Bot*>(&victim), match_time});
    }
    ObjectiveSpot get_objective_spot(const Fighter&) override { return {anywhere()}; }
    Vec3 zone_pos() const override { return Vec3(0); }

    Vec3 anywhere() {
        Rng& rng = Game::current().fx_rng;
        const int x = rng.whole(0, SIDE - 1), z = rng.whole(0, SIDE - 1);
        return navigation_.nav_closest(middle(x, z) + Vec3(1.6f, 0.1f, 1.6f));
    }

private:
    static Vec3 middle(int x, int z) {
        return CELL * Vec3(float(x) + 0.5f - 0.5f * SIDE, 0, float(z) + 0.5f - 0.5f * SIDE);
    }
    void block(Vec3 size, Vec3 at, Color color) {
        static const MeshPtr cube = make_mesh(box_surface(Vec3(1)));
        StaticBody& body = add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(at);
        MeshObject& look = body.add<MeshObject>(cube);
        look.set_scale(size);
        look.change().material = make_material(color, 0.9f);
    }
    void build() {
        constexpr Color kWall{0.62f, 0.58f, 0.52f, 1}, kCrate{0.45f, 0.3f, 0.17f, 1};
        const float side = CELL * SIDE;
        block({side + 4, 1, side + 4}, {0, -0.5f, 0}, {0.4f, 0.42f, 0.38f, 1});
        for (int z = 0; z <= SIDE; ++z)
            for (int x = 0; x <= SIDE; ++x) {
                const char what = PLAN[z][size_t(x)];
                const Vec3 corner = middle(x, z) - Vec3(CELL / 2, 0, CELL / 2) + Vec3(0, TALL / 2, 0);
                if ((what == '_' || what == 'L' || z == 0 || z == SIDE) && x < SIDE)
                    block({CELL + THICK, TALL, THICK}, corner + Vec3(CELL / 2, 0, 0), kWall);
                if ((what == '|' || what == 'L' || x == 0 || x == SIDE) && z < SIDE)
                    block({THICK, TALL, CELL + THICK}, corner + Vec3(0, 0, CELL / 2), kWall);
                if (what == 'c') block({1.4f, 1.2f, 1.4f}, middle(x, z) + Vec3(0, 0.6f, 0), kCrate);
            }
    }
    Sequence start() {
        co_await navigation_.bake_navigation(*this);
        navigation_.make_current();
        constexpr std::string_view kGuns[] = {"ak47", "m4a1", "mp5", "shotgun", "scar", "ump45", "awm"};
        for (int i = 0; i < fighters; ++i) {
            auto made = make<Bot>();
            made->team = i % teams;
            made->display_name = "Bot " + std::to_string(i + 1);
            made->random_level();
            made->weapon_id = kGuns[size_t(i) % std::size(kGuns)];
            made->set_position(anywhere());
            combatants.emplace_back(&add(std::move(made)));
        }
        state = State::PLAYING;
    }

    struct Dead {
        Bot* who;
        float at;
    };
    std::deque<Dead> dead_;
    MatchNavigation navigation_;
};

}  // namespace gallery
