#pragma once
#include "engine/scene/drawable.h"
#include "engine/scene/particles.h"

namespace game {
using namespace engine;

// A cloud of soft discs that swells, hangs and fades; they go by themselves.
struct Puffs {
    int count;
    Color color;
    float radius;            // [m] of the cloud
    Vec2 sizes;              // [m] of a puff
    float grow, hold, fade;  // [s]
    float rise;              // [m]
    float delay = 0;         // [s]
};
void add_puffs(Placed& parent, const Puffs& puffs);
MaterialPtr cloud_material(Color color);  // of such a disc

// Of the particles of a fire.
MeshPtr flame_mesh();
MaterialPtr flame_material();

// The parts of a blast: a ball of fire, whose "progress" runs from 0 to 1, and what flies about.
std::unique_ptr<MeshObject> fireball(float width);
std::unique_ptr<Emitter> debris();

// A dark spot on the ground below a point, if there is ground.
void add_scorch(Object& parent, Vec3 point, float above, float below, float width, float alpha, float wait);

}  // namespace game
