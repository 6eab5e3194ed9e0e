#pragma once
// Whole places that were modelled elsewhere, as a build sees them: what of them is solid, and what is paved.
//
//     for (const ModelPiece& it : b.pieces_of(file))
//         if (!it.see_through) add_solid(b, b.group_body(), it, place);
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class MapBuilder;
struct MapBody;

struct ModelPiece {  // a mesh of the model, in the order of its file
    int node = 0;
    std::string name = {}, above = {};  // of its node, and of the one that this hangs on
    std::string material = {};          // of its first surface; empty for none
    bool see_through = false;           // glass, fences, leaves
    bool turns = false;                 // the model's first clip moves it
    Transform at = {};                  // in the model, at rest
    Aabb box = {};                      // before that
    std::vector<Vec3> corners = {};     // the same; three a triangle
    Aabb in_model() const { return box.moved_by(at); }
};

// Its triangles as one more shape of a body at the origin.
void add_solid(MapBuilder& b, MapBody& body, const ModelPiece& piece, const Transform& model,
               std::string_view surface = {});

}  // namespace game
