#pragma once
// Animals on four legs: a body drawn by its rings, legs that reach for the ground, and how they move. Metres, facing
// +z, feet on the ground; the left side is at +x.
#include <array>

#include "standin/kit/assets.h"
#include "standin/kit/dress.h"
#include "standin/kit/field.h"
#include "standin/kit/grain.h"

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
    Field more;              // ears, horns, an udder
    std::vector<Vec4> eyes;  // those of the left side, with their radius: balls that shine
    Vec3 iris{0.010f, 0.006f, 0.004f};
    Solid ivory;     // teeth and claws
    float shag = 0;  // [m] how far its coat stands out in tufts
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
// animals that move along z, and there is their height then. It is shown so high, and its feet go as fast as the ground.
Bytes living(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown);
// The same, and Dormir, in which its head hangs, and Atacar, a blow with the right paw.
Bytes hunting(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown);
// With the same five clips, but on its feet and centred, as things of the catalogue are.
Bytes roaming(const Beast& beast, const Gait& walk, const Gait& run, float reach_down, float shown);
// Drawn as it sits, with the clip "sitting".
Bytes sitting(const Beast& beast);
// Without bones, in exactly this size.
Bytes still(const Beast& beast, Vec3 size);

// --- what their coats are made of --------------------------------------------------------------------------

inline Paint hair(const Spot& s, Vec3 color, float rough = 0.85f) {
    Paint out;
    const float strand = layers(s.position * Vec3(260, 70, 70), 2, 2701),
                patch = layers(s.position * 5.0f, 2, 2702);
    out.color = color * (0.72f + 0.4f * strand) * (0.85f + 0.3f * patch) * (0.5f + 0.5f * s.open);
    out.roughness = rough;
    out.height = 0.0016f * strand;
    return out;
}
// On either side: q lies at +x.
inline bool near(Vec3 p, Vec3 q, float radius) {
    return glm::distance(Vec3(std::abs(p.x), p.y, p.z), q) < radius;
}

}  // namespace standin
