#pragma once
// Animals on four legs: a body drawn by its rings, legs that reach for the ground, and how they move. Metres, facing
// +z, feet on the ground; the left side is at +x.
#include <array>

#include "standin/kit/assets.h"
#include "standin/kit/dress.h"
#include "standin/kit/field.h"

namespace standin {

struct Limb {
    Vec3 top, joint, foot;  // of the left one at rest
    Vec3 radii;             // there
    float hoof = 0;         // its height; 0 a paw
};

struct Beast {
    std::string name;
    std::vector<Ring> body;  // from the rump to the chest
    std::vector<Ring> neck;  // from within the chest up to the head
    std::vector<Ring> head;  // to the muzzle
    Limb front, hind;
    std::vector<Vec3> tail;
    float tail_radius = 0.02f, tuft = 0;
    Field more;  // ears, horns, an udder
    Finish skin;
    float cell = 0.014f;
    size_t triangles = 3600;
    int image = 512;
};

struct Gait {
    float speed, seconds;  // [m/s], of one cycle
    float stance;          // share of it that a foot stands
    float lift;            // [m]
    std::array<float, 4>
        strikes;  // phase at which it strikes: left hind, left front, right hind, right front
    float bob = 0.01f, pitch = 1;  // [m, degrees] of the body
};

// With the clips Pastar, Parado, ParadoOlha, Andar and Correr. At rest it stands upright on its tail: the game measures
// animals that move along z, and there is their height then.
Bytes living(const Beast& beast, const Gait& walk, const Gait& run, float reach_down);
// Without bones, in exactly this size.
Bytes still(const Beast& beast, Vec3 size);

}  // namespace standin
