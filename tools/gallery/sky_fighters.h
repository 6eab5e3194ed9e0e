/*
 * Is a scene object and the current game mode at once. On entering it registers itself, makes the
 * plane and seats the bots in it; step() then advances the match clock, moves the plane along -z
 * and lets the bots go in the order of the list. The scene owns plane and bots, and the pointers
 * here only refer to them.
 */
#pragma once
// Sixty bots leave a plane one after another and come down all over a town: to watch them, and to measure them.
#include "engine/base/rng.h"
#include "game/bots/bot.h"
#include "game/shared/mode.h"
#include "game/vehicles/aircraft.h"

namespace gallery {

using namespace game;

class SkyFighters : public Placed, public Mode {
public:
    static constexpr int COUNT = 60;
    static constexpr float HIGH = 260, APART = 0.12f;  // [m, s]
    Aircraft* plane = nullptr;
    std::vector<Bot*> bots;

    void enter() override {
        make_current();
        plane = &add(Aircraft::make("carga"));
        plane->set_position({0, HIGH, 260});
        plane->snap();
        for (int i = 0; i < COUNT; ++i) {
            auto made = make<Bot>();
            // A team of its own for each bot, so no two are on the same side.
            made->team = i;
            made->random_level();
            Bot& bot = add(std::move(made));
            bot.board_plane(*plane);
            bots.push_back(&bot);
            combatants.emplace_back(&bot);
        }
    }
    void step(float dt) override {
        match_time += dt;
        plane->set_position(plane->position() - Vec3(0, 0, 20 * dt));
        // A loop rather than a single test, so that a long step releases all who are due. The
        // first leaves after 1 s, the last after about 8.1 s.
        while (jumped_ < COUNT && match_time > 1 + APART * float(jumped_)) {
            const Vec3 goal{float(rng_.real(-150, 150)), 0, float(rng_.real(-150, 150))};
            bots[size_t(jumped_++)]->jump_from_plane(goal);
        }
    }
    int in_the_sky() const {
        return int(std::ranges::count_if(bots, [](const Bot* it) { return it->is_skydiving(); }));
    }

private:
    // The fixed seed gives the same landing goals in each run.
    Rng rng_{3};
    int jumped_ = 0;
};

}  // namespace gallery
