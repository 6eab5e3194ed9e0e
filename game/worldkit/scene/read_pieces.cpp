/*
 * Flattens a model's nodes into a list with one piece for each node that has a mesh. read_pieces()
 * loads the file and passes the model to pieces_of(), which asks _is_see_through() about each
 * mesh.
 */
#include "game/worldkit/scene/read_pieces.h"

#include <algorithm>

#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"

namespace game {

bool _is_see_through(const Mesh& mesh) {
    // The first surface speaks for the whole mesh; without surfaces or a material it counts as
    // opaque.
    const MaterialPtr look = mesh.surfaces.empty() ? nullptr : mesh.surfaces.front().material;
    return look && look->program == "standard" && look->blend != Blend::opaque;
}

std::vector<ModelPiece> pieces_of(const Model& model) {
    const std::vector<Transform> places = model.placements();
    std::vector<bool> turns(places.size());
    auto driven = [&](const std::string& name) {
        return !model.clips.empty() && std::ranges::any_of(model.clips.front()->tracks,
                                                           [&](const Track& it) { return it.node == name; });
    };
    std::vector<ModelPiece> all;
    for (size_t i = 0; i < places.size(); ++i) {
        const ModelNode& node = model.nodes[i];
        // A node turns if the first clip has a track of its name or if its parent turns. Parents
        // must stand before their children, or their entry would still be false. This comes before
        // the mesh test so that nodes without a mesh pass it on.
        turns[i] = driven(node.name) || (node.parent >= 0 && turns[size_t(node.parent)]);
        if (!node.mesh) continue;
        ModelPiece& it = all.emplace_back();
        it.node = int(i);
        it.name = node.name;
        if (node.parent >= 0) it.above = model.nodes[size_t(node.parent)].name;
        const std::vector<Surface>& surfaces = node.mesh->surfaces;
        if (!surfaces.empty() && surfaces.front().material) it.material = surfaces.front().material->name;
        it.see_through = _is_see_through(*node.mesh);
        it.turns = turns[i];
        it.at = places[i];
        it.box = node.mesh->bounds;
        it.corners = node.mesh->corners();
    }
    return all;
}

std::vector<ModelPiece> read_pieces(std::string_view file) {
    const ModelPtr model = Files::exists(file) ? load_model(file) : nullptr;
    return model ? pieces_of(*model) : std::vector<ModelPiece>();
}

}  // namespace game
