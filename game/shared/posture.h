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

// A thick line through a limb or the trunk, as seen from the feet of a fighter who faces -z.
struct Limb {
    static constexpr float THICK = 0.24f;  // [m] all round
    engine::Vec3 from{0}, to{0};
};

struct Shape {     // [m] above the feet
    float eyes;    // also the middle of the head
    float chest;   // where others aim
    float hips;    // of the upright body: hits below count for the legs
    float height;  // of the upright body that walks
    // Of its own; none: its speed, its way and its gun choose among many.
    std::string_view clip = {};
    Limb trunk = {}, legs = {};  // what bullets meet; none: the upright body

    constexpr bool upright() const { return trunk.from == trunk.to; }
    // Where others aim. Whoever bends forward has the chest behind the eyes.
    constexpr engine::Vec3 aim() const {
        const engine::Vec3 down = trunk.to - trunk.from;
        return {0, chest, down.y < 0 ? trunk.from.z + down.z * (chest - trunk.from.y) / down.y : 0};
    }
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

// Stretched out behind the head, at that height.
constexpr Shape stretched(float eyes, float chest, float height, std::string_view clip, float at) {
    return {eyes, chest, 0, height, clip, {{0, at, 0.04f}, {0, at, 0.8f}}, {{0, at, 0.8f}, {0, at, 1.26f}}};
}

constexpr Shape shape_of(Posture posture) {
    switch (posture) {
        case Posture::stands: return {1.62f, 1.15f, 0.9f, 1.8f};
        case Posture::crouches:  // the trunk leans far forward; the legs go from knee to knee
            return {0.9f,
                    0.65f,
                    0.5f,
                    1.0f,
                    {},
                    {{0, 0.82f, 0.06f}, {0, 0.42f, 0.42f}},
                    {{-0.2f, 0.36f, 0.1f}, {0.17f, 0.18f, 0.42f}}};
        case Posture::lies: return stretched(0.42f, 0.3f, 0.72f, "Prone_Idle", 0.24f);
        case Posture::wounded: return stretched(0.42f, 0.3f, 0.72f, "Wounded", 0.24f);
        case Posture::climbs: return {1.62f, 1.15f, 0.9f, 1.8f, "Climb"};
        case Posture::hangs: return {1.62f, 1.15f, 0.9f, 1.8f, "Hang"};
        case Posture::swims:
        case Posture::dives:  // the legs hang lower than the head
            return {1.62f,
                    1.45f,
                    0,
                    1.8f,
                    "Swim",
                    {{0, 1.52f, 0.06f}, {0, 1.22f, 0.6f}},
                    {{0, 1.1f, 0.6f}, {0, 1, 0.95f}}};
        case Posture::falls: return stretched(1.62f, 1.45f, 1.8f, "Idle", 1.45f);
        case Posture::sits: return {1.62f, 1.15f, 0.9f, 1.8f, "Idle"};
    }
    return {};  // no posture at all
}

}  // namespace game
