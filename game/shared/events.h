#pragma once
// What happens in a match, announced once, where it happens. Everybody interested listens: the network tells the
// other machines, animals flee, the screen and the statistics take note. No announcer knows its listeners.
//
//     Events::current().thrown({thrower, kind, from, velocity});
//     Events::current().thrown.connect(*this, [this](const Throw& it) { ... });
//
// The network passes on what happens to this machine's own fighters, and not what it repeats here for other
// machines.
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
    std::span<const Vec3> ends;  // where its first bullets end; none for a rocket
};
struct Throw {
    Fighter& thrower;
    std::string_view kind;  // of the grenade; also "rocket"
    Vec3 from, velocity;    // a rocket's velocity is its direction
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
    Vec3 at;         // in the space of what was hit
    float strength;  // 0 to 1
};
struct DoorMove {
    Fighter* by;       // or null
    Vec3 hinge, from;  // it swings away from the second
    bool opens;
};
struct Marker {  // a player points at a place
    Vec3 pos;
    std::string_view kind;  // "inimigo", "item", "destino"
    std::string_view label, by;
};
struct Blast {  // an explosion or a fire: whoever is near is hurt by it
    Vec3 at;
    float reach;      // [m]
    Object* by;       // or null
    float burns = 0;  // [s]
};
struct Noise {  // a sound that animals hear
    Vec3 from;
    float radius = 45;
};

struct Events {
    Signal<const Shot&> shot;
    Signal<const Throw&> thrown;
    Signal<const Hurt&> hurt, armor_broken, downed;  // deaths are the mode's to announce (mode_events.h)
    Signal<const Blast&> blast;
    Signal<const Noise&> noise;
    Signal<const Marker&> marked;
    Signal<const DoorMove&> door_moved;

    Signal<const DriverChange&> driver_changed;
    Signal<const Dent&> dented;
    Signal<VehicleBody&> lights_switched, vehicle_destroyed;

    static Events& current();
};

}  // namespace game
