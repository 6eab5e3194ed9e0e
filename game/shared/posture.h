#pragma once
// How a fighter holds itself, and what follows from it: where its eyes and its chest are, which body bullets meet, which
// clip shows it. The player's camera, the copies on other machines, the bots' aim and senses, the referee, the replay
// and whoever watches take it from here, and have no heights of their own.
//
// A new one needs a shape here, a place in posture_of() and a way to travel (doing.h), and the keys that bring it about
// (posture_test.cpp). The compiler and that test name what is missing.
#include <cstdint>
#include <string_view>

#include "engine/base/math.h"

namespace game {

enum class Posture : uint8_t {
    stands,
    crouches,  // also while it slides, plants or defuses
    lies,
    wounded,  // on the ground, until it gets up or dies
    climbs,   // a ladder, a rock face, over a ledge
    hangs,    // by both hands: from a cable, a rope or a parachute
    swims,
    dives,
    falls,  // from the sky, before the parachute opens
    sits,   // in a vehicle
};

struct Shape {     // [m] above the feet
    float eyes;    // also the middle of the head
    float chest;   // where others aim
    float hips;    // hits below count for the legs
    float height;  // of the upright body that walks, and that bullets meet
    // Of its own; none: its speed, its way and its gun choose among many.
    std::string_view clip = {};
    float lies = 0;  // bullets meet a body that lies at this height behind its head; 0: the upright one

    constexpr bool upright() const { return lies == 0; }
    static constexpr float LONG = 1.5f;  // from the middle of the head to the feet of a lying body
    // [m] That the head goes to the side and down when a fighter leans as far as it can.
    static constexpr float ASIDE = 0.42f, SINK = 0.05f;
    // Where the eyes are, to the body's right and up.
    constexpr engine::Vec3 leaning(float lean) const {
        return {lean * ASIDE, eyes - SINK * (lean < 0 ? -lean : lean), 0};
    }
};

constexpr bool holds_gun(Posture it) {  // in both hands
    return it == Posture::stands || it == Posture::crouches || it == Posture::lies;
}
constexpr bool never_rests(Posture it) {  // its clip goes on while the fighter stays where it is
    return it == Posture::hangs || it == Posture::swims || it == Posture::dives || it == Posture::falls;
}

constexpr Shape shape_of(Posture posture) {
    switch (posture) {
        case Posture::stands: return {1.62f, 1.15f, 0.9f, 1.8f};
        case Posture::crouches: return {0.9f, 0.65f, 0.5f, 1.0f};
        case Posture::lies: return {0.42f, 0.3f, 0, 0.72f, "Prone_Idle", 0.24f};
        case Posture::wounded: return {0.42f, 0.3f, 0, 0.72f, "Wounded", 0.24f};
        case Posture::climbs: return {1.62f, 1.15f, 0.9f, 1.8f, "Climb"};
        case Posture::hangs: return {1.62f, 1.15f, 0.9f, 1.8f, "Hang"};
        case Posture::swims: return {1.62f, 1.45f, 0, 1.8f, "Swim", 1.35f};
        case Posture::dives: return {1.62f, 1.45f, 0, 1.8f, "Swim", 1.35f};
        case Posture::falls: return {1.62f, 1.45f, 0, 1.8f, "Idle", 1.45f};
        case Posture::sits: return {1.62f, 1.15f, 0.9f, 1.8f, "Idle"};
    }
    return {};  // no posture at all
}

}  // namespace game
