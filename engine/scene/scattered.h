#pragma once
// The same mesh at very many places, sixteen bytes each: blades of grass, far trees. The program gives the four
// numbers of a copy their meaning: its vertex() places the copy (`custom`). Culled as one drawable.
#include <vector>

#include "engine/scene/drawable.h"

namespace engine {

class ScatteredMesh : public Drawable {
public:
    MeshPtr mesh;
    std::vector<Vec4> places;  // must not change once it has been drawn
    Aabb bounds;               // of all copies, relative to its own place
    Aabb local_bounds() const override { return bounds; }
};

}  // namespace engine
