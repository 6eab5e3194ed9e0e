#include "game/worldkit/builder/model_pieces.h"

#include "game/worldkit/builder/map_builder.h"

namespace game {

void add_solid(MapBuilder& b, MapBody& body, const ModelPiece& piece, const Transform& model,
               std::string_view surface) {
    const Transform at = model * piece.at;
    MapMesh solid;
    for (Vec3 corner : piece.corners) {
        solid.indices.push_back(uint32_t(solid.positions.size()));
        solid.positions.push_back(at(corner));
    }
    b.meshes.push_back(std::move(solid));
    body.shapes.push_back({MapForm::mesh(int(b.meshes.size()) - 1), {}, surface});
}

}  // namespace game
