#pragma once
// The same mesh at very many places, sixteen bytes each: blades of grass, far trees. What the four numbers of a copy mean
// is its program's business, whose vertex() places it (`custom`). One drawable for culling.
#include <vector>

#include "engine/scene/drawable.h"

namespace engine {

class ScatteredMesh : public Drawable {
public:
    MeshPtr mesh;
    std::vector<Vec4> places;  // stay as they are once it is drawn
    Aabb bounds;               // of all copies, from its own place
    Aabb local_bounds() const override { return bounds; }
};

}  // namespace engine
