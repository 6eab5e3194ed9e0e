#pragma once
#include "engine/data/mesh.h"

namespace game {
using namespace engine;

// A blow, in a mesh's own space and size.
struct Blow {
    Vec3 at, inward;  // points
    float radius, depth;
};
// The mesh after the blow; null where that moved nothing. The old mesh does not change.
MeshPtr dented(const Mesh& mesh, const Blow& blow);

}  // namespace game
