// Random keys, and between them all that others may do to the player at any moment: what each thing leaves behind, the
// next one meets. SEEDS=400 plays longer.
#include <cstdlib>
#include <functional>

#include "game/player/body/skin_model.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Plays the player with random keys and checks after each step that the state still makes sense.
// The first test also throws in random events such as damage, teleports, vehicles and ropes, and
// looks for contradictions between the player, the weapon, the vehicles and the sounds. The second
// keeps the player in a closed room and checks that neither feet nor camera leave it. Both draw
// from a generator with a fixed seed, so a failure comes back on the next run, and both stop at
// the first step that fails.
constexpr std::string_view kKeys[] = {
    "move_forward", "move_back", "move_left",  "move_right", "jump",     "crouch",   "prone",
    "sprint",       "ads",       "lean_left",  "lean_right", "interact", "weapon_1", "weapon_3",
    "fire",         "reload",    "weapon_2",   "grenade",    "heal",     "plate",    "medkit",
    "inspect",      "fire_mode", "flashlight", "ping",       "uav"};
// An index into kKeys: 13 is weapon_3, the last before fire. The second test draws from 0 to this
// one, so the order of the list matters and new keys that do harm belong behind it.
constexpr int kHarmless = 13;  // the last of those that can kill nobody

struct Rocks : Mode {
    Rocks() { wall_climb = true; }
};

}  // namespace

TEST_F(PlayerTest, WhateverHappensNothingOfItStays) {
    const char* longer = std::getenv("SEEDS");
    // Twelve rounds of 3600 make 43,200 steps. A larger number does not change the seed: it plays
    // the same steps first and then goes on.
    const int seeds = longer ? std::atoi(longer) : 12;
    Rocks mode;
    mode.make_current();
    // Water lies only where x is above 20: the jet-ski at 30 and the teleport to 35 are in it, the
    // car at 10 is on land.
    Water::get() = {2.2f, [](Vec3 p) { return p.x > 20; }};
    block({6, 1.4f, 6}, {-10, 0, 0});
    block({0.3f, 1.1f, 12}, {4, 0, -8});
    block({10, 9, 6}, {0, 0, -22}).climb = true;
    block({20, 0.4f, 6}, {0, 1.2f, 12});  // to crawl under
    auto rungs = Ladder::make(9);
    // The rock is 6 m deep around z = -22, so its face is at -19; the ladder stands 0.3 m before
    // it and is as high as the rock, 9 m.
    rungs->set_position({0, 0, -18.7f});
    world.add(std::move(rungs));
    Zipline& cable = world.add(Zipline::make({0, 12, -20}, {0, 4, 30}));
    Zipline& rope = world.add(Zipline::rope({6, 11.2f, -22}, 0, {4, 9, -22}));
    Vehicle& car = Vehicle::spawn(world, "carro", {10, 0, 20}, 0);
    Vehicle& ski = Vehicle::spawn(world, "jetski", {30, 2, 0}, 0);
    Player& me = place();

    OpenScreen bag{Screen::bag};
    Rng rng(1);
    const std::pair<const char*, std::function<void()>> events[] = {
        {"hit", [&] { me.take_damage(40, feet() + Vec3(0, 1, 0), &car, {}); }},
        {"killed", [&] { me.take_damage(500, feet(), nullptr, {}); }},
        {"back to life",
         [&] {
             // Only the dead are brought back; for a living player this event does nothing.
             me.alive ? void() : me.respawn_at({0, 0.1f, 5});
         }},
        {"put down",
         [&] {
             me.teleport_to({0, 3, 5});
         }},
        {"in the air",
         [&] {
             me.teleport_to({0, 60, 5});
         }},
        {"in the water",
         [&] {
             me.teleport_to({35, 3, 0});
         }},
        {"in the car", [&] { me.enter_vehicle(car); }},
        {"on the jet-ski", [&] { me.enter_vehicle(ski); }},
        {"out of it", [&] { me.exit_vehicle(true); }},
        {"on the cable", [&] { cable.use(me); }},
        {"on the rope", [&] { rope.use(me); }},
        {"to the rocks",
         [&] {
             me.teleport_to({0, 0.1f, -18});
         }},
        {"given a syringe", [&] { me.weapon->inv.add("seringa", 1); }},
        {"given pills", [&] { me.weapon->inv.add("bandage", 2); }},
        {"given a grenade", [&] { me.weapon->add_grenade("frag"); }},
        {"given a gun", [&] { me.weapon->take_weapon({.type = "weapon", .id = "awm", .optic = "8x"}); }},
        {"rid of a gun", [&] { me.weapon->take_gun(rng.whole(0, 1)); }},
        {"bag opened", [&] { bag.open(); }},
        {"bag closed", [&] { bag.close(); }},
    };
    std::string last;
    // Takes what must not be true. The message names the last event, which is often what left the
    // wrong state behind; the keys are not recorded.
    auto never = [&](bool is, const char* what) {
        EXPECT_FALSE(is) << what << ", after " << last << ": " << me.get_state_name() << " at " << feet().x
                         << ' ' << feet().y << ' ' << feet().z;
    };
    for (int step = 0; step < seeds * 3600 && !HasFailure(); ++step) {
        if (rng.whole(0, 1)) {
            const std::string_view key = kKeys[rng.whole(0, int(std::size(kKeys)) - 1)];
            // Two times in three the key is pressed and not let go, so several are usually held at
            // once and their actions overlap.
            rng.whole(0, 2) ? hold(key) : let_go(key);
        }
        // One step in 41 on average brings an event, which leaves the keys some time to act on
        // what it left.
        if (rng.whole(0, 40) == 0) {
            const auto& [name, happens] = events[rng.whole(0, int(std::size(events)) - 1)];
            last = name;
            happens();
        }
        steps(1);
        const bool flies = me.is_skydiving(), busy = me.vehicle || flies || me.swimming || me.downed;
        // Both directions are checked by the inequality: a living player on foot must be solid, a
        // dead or seated one must not be.
        never(me.collides() != (me.alive && !me.vehicle), "solid or not");
        never(me.alive && !flies && !me.body->visible(), "without a body");
        never(me.weapon->visible() == bool(me.vehicle), "a weapon before the wheel");
        // The vehicle and the movement state record the same fact twice and have to change
        // together on getting in, getting out and dying.
        never(bool(me.vehicle) != (me.state == MoveState::VEHICLE), "half in a car");
        // The link has to be cut from the vehicle's side too: whoever was killed or teleported out
        // of it must no longer be its driver.
        never(!me.vehicle && (car.driver == &me || ski.driver == &me), "driving from afar");
        never(!me.alive && (busy || me.is_healing()), "dead and busy");
        never(me.downed && (me.vehicle || flies || me.swimming || me.is_healing()), "wounded and busy");
        never(me.lean != 0 && (me.vehicle || flies || me.downed || !me.alive), "leaning");
        never(Hearing::of_current().main().low_pass > 0 && !me.underwater, "deaf");
        never(!me.camera->is_current(), "blind");
        never(feet().y < -0.1f || feet().y > 100, "out of the world");
        never(me.weapon->is_gun() && !me.weapon->slots[size_t(me.weapon->current)], "holding nothing");
        never(me.weapon->ammo < 0 || me.weapon->ammo > me.weapon->mag_size(), "rounds out of nowhere");
        never(me.weapon->reloading && !me.weapon->is_gun(), "reloading a knife");
        // Looping sounds may go on only while falling or on a cable or rope; any other that still
        // plays was not stopped when its cause ended.
        for (SoundPlayer* sound : me.find_all<SoundPlayer>())
            never(sound->playing() && sound->sound->loop && !flies && me.state != MoveState::ZIPLINE,
                  "a sound that never ends");
    }
}

// A closed room with things to climb, to crawl under and to look over.
TEST_F(PlayerTest, NoKeysTakeThePlayerOrTheEyesThroughAWall) {
    constexpr float kHalf = 6, kHigh = 2.8f, kThin = 0.2f;  // [m]
    const char* longer = std::getenv("SEEDS");
    const int minutes = longer ? std::atoi(longer) : 20;
    Rocks mode;
    mode.make_current();
    for (float side : {-1.0f, 1.0f}) {
        // The walls are centred half their thickness outside kHalf, so their inner faces lie at
        // exactly 6 m, the bound checked below. Only the wall at positive z can be climbed.
        block({2 * kHalf + kThin, kHigh, kThin}, {0, 0, side * (kHalf + kThin / 2)}).climb = side > 0;
        block({kThin, kHigh, 2 * kHalf + 2 * kThin}, {side * (kHalf + kThin / 2), 0, 0});
    }
    block({2 * kHalf + 2 * kThin, kThin, 2 * kHalf + 2 * kThin}, {0, kHigh, 0});
    block({3, 0.8f, 3}, {4.5f, 0, 4.5f});
    block({3, 1.5f, 3}, {-4.5f, 0, 4.5f});  // there one only crouches
    block({2, 1, 2}, {-4, 0, -4});
    block({0.15f, 1.1f, 5}, {1, 0, 0});
    // Floats with its underside at 0.75 m, so there is room to crawl beneath it.
    block({2, 0.3f, 2}, {4, 0.75f, -4});
    Player& me = place({0, 0.01f, 3});

    Rng rng(1);
    for (int step = 0; step < minutes * 3600 && !HasFailure(); ++step) {
        if (rng.whole(0, 5) == 0) {
            const std::string_view key = kKeys[rng.whole(0, kHarmless)];
            rng.whole(0, 2) ? hold(key) : let_go(key);
        }
        if (rng.whole(0, 20) == 0) {
            // The view jumps at once to any direction, and up or down to 1.4 radians, just short
            // of upright, so the eyes are also swung round close to walls.
            me.set_yaw(float(rng.real(-kPi, kPi)));
            me.head().set_pitch(float(rng.real(-1.4, 1.4)));
        }
        steps(1);
        // The camera is checked apart from the feet, as leaning, climbing or lying down can carry
        // the eyes away from above them.
        const Vec3 eye = me.camera->world_position();
        EXPECT_LT(std::max(std::abs(feet().x), std::abs(feet().z)), kHalf) << me.get_state_name();
        EXPECT_LT(std::max(std::abs(eye.x), std::abs(eye.z)), kHalf) << me.get_state_name();
        EXPECT_LT(eye.y, kHigh) << me.get_state_name() << " at " << feet().x << ' ' << feet().z;
    }
}

}  // namespace game
