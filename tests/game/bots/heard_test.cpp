// What is heard tells how far it is.
#include <functional>

#include "engine/audio/audio.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/door.h"
#include "standin/synth/signal.h"
#include "tests/game/bots/bots_test.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

// Records what the player's card plays. The player looks along -z.
class Recorded : public Yard {
protected:
    Camera& ear = game.root().add<Camera>();
    AudioOutput card{"loopback"};

    Recorded() {
        Files::mount(pack_folder());
        forget_resources();
        ear.set_position({0, 1.7f, 0});
    }
    ~Recorded() override {
        Files::unmount_all();
        forget_resources();
    }
    // [dB] of the loudest moment, to the ear. Each time the same pitch and the same of several recordings is drawn.
    double loudness(const std::function<void()>& sounds, uint64_t luck = 1) {
        constexpr int kHeard = 24, kDies = 60;  // [frames]
        game.fx_rng = Rng(luck);
        sounds();
        standin::Signal heard;
        for (int i = 0; i < kHeard + kDies; ++i) {
            game.turn(kStep);
            card.play(game);
            const std::vector<int16_t> some = card.render(kStep);
            for (size_t at = 0; at + 1 < some.size() && i < kHeard; at += 2)
                heard.push_back(float(some[at] + some[at + 1]) / 65536);
        }
        return standin::a_loudness(heard);
    }
    double shot(std::string_view gun, float distance, bool silenced = false) {
        Bot& bot = put(1, {0, 0, -distance}, kPi, gun);
        bot.puppet = true, bot.silenced = silenced;
        const double heard = loudness([&] { bot.puppet_fire({}); });
        mode.combatants.clear();
        bot.free();
        return heard;
    }
};

TEST_F(Recorded, GunsAndBlastsGetSofterAllTheWayAsOneWalksAway) {
    if (card.silent()) GTEST_SKIP() << "no sound library";
    constexpr float kPlaces[] = {12, 30, 54, 56, 69, 71, 89, 91, 150, 240};  // [m]
    auto walk_away = [&](std::string_view what, const std::function<double(float)>& heard_at) {
        double before = 0;
        for (float distance : kPlaces) {
            const double now = heard_at(distance);
            EXPECT_LT(now, before) << what << " at " << distance << " m";
            before = now;
        }
    };
    for (const char* where : {"in the open", "behind a wall"}) {
        SCOPED_TRACE(where);
        if (where[0] == 'b') wall({60, 12, 0.4f}, {0, 6, -1.5f});
        for (const WeaponDef& gun : WeaponData::DEFS)
            if (gun.mag > 0) walk_away(gun.id, [&](float distance) { return shot(gun.id, distance); });
        for (const char* kind : {"frag", "rocket", "air_bomb"})
            walk_away(kind, [&](float distance) {
                constexpr int kRecordings = 12;
                double sum = 0;
                for (int i = 0; i < kRecordings; ++i)
                    sum += loudness(
                        [&] {
                            Grenade::_explosion_effects(game.root(), {0, 0.2f, -distance}, kind);
                        },
                        uint64_t(i));
                return sum / kRecordings;
            });
    }
}

TEST_F(Recorded, ADoorHidesItsOwnSoundFromNobody) {
    Door& door = game.root().add(Door::make({0.5f, 0.36f, 0.24f}, 1.2f, 2.05f, 1));
    wall({6, 3, 0.15f}, {-3.1f, 1.5f, 0}), wall({6, 3, 0.15f}, {4.3f, 1.5f, 0});  // its doorway
    auto bus = [&] { return Hearing::of_current().players().back()->bus; };
    for (const Vec3 place : {Vec3(0.6f, 1.7f, 4), Vec3(3, 1.7f, 1.5f), Vec3(-2, 1.7f, 2), Vec3(0, 1.7f, 3)}) {
        SCOPED_TRACE(place.x);
        ear.set_position(place);
        for (const char* what : {"opens", "shuts"}) {
            door.toggle(place);
            EXPECT_NE(bus(), "Abafado") << what;
            game.run(0.5);
        }
    }
}

TEST_F(Recorded, ASilencerIsHeard) {
    if (card.silent()) GTEST_SKIP() << "no sound library";
    for (float distance : {10.0f, 100.0f})
        EXPECT_LT(shot("ak47", distance, true), shot("ak47", distance) - 5) << distance;
}

}  // namespace
}  // namespace game
