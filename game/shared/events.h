#pragma once
// What happens in a match, announced once, where it happens. Whoever cares listens: the network tells the
// other machines, animals flee, the screen and the statistics take note. Nobody who announces knows who
// listens.
//
//     Events::current().thrown({thrower, kind, from, velocity});
//     Events::current().thrown.connect(*this, [this](const Throw& it) { ... });
//
// The network passes on what this machine owns, and not what it repeats here for others.
#include <span>
#include <string_view>

#include "engine/tree/game.h"
#include "engine/tree/timing.h"

namespace game {
using namespace engine;

class Fighter;
class VehicleBody;

struct Shot {  // one pull of the trigger
    Fighter& shooter;
    std::span<const Vec3> ends;  // of its first bullets; none for a rocket
};
struct Throw {
    Fighter& thrower;
    std::string_view kind;  // of grenade; "rocket" too
    Vec3 from, velocity;    // of a rocket its direction
    float cook = 0;         // [s] that the fuse has burnt already
};
struct Hurt {
    Fighter& victim;
    Object* by;  // or null
    float amount = 0;
};
struct DriverChange {
    VehicleBody& vehicle;
    Fighter *now, *before;  // or null
};
struct Dent {
    VehicleBody& vehicle;
    Vec3 at;         // in its own space
    float strength;  // 0 to 1
};
struct Marker {  // somebody points at a place
    Vec3 pos;
    std::string_view kind;  // "inimigo", "item", "destino"
    std::string_view label, by;
};
struct Noise {  // that animals hear
    Vec3 from;
    float radius = 45;
};

struct Events {
    Signal<const Shot&> shot;
    Signal<const Throw&> thrown;
    Signal<const Hurt&> hurt, armor_broken, downed;  // deaths are the mode's to announce (mode_events.h)
    Signal<const Noise&> noise;
    Signal<const Marker&> marked;

    Signal<const DriverChange&> driver_changed;
    Signal<const Dent&> dented;
    Signal<VehicleBody&> lights_switched, vehicle_destroyed;

    static Events& current();
};

}  // namespace game
