#pragma once
// The meshes of a model's file for those who build with them.
#include "engine/data/model.h"
#include "game/worldkit/builder/model_pieces.h"

namespace game {

bool _is_see_through(const Mesh& mesh);
std::vector<ModelPiece> pieces_of(const Model& model);
std::vector<ModelPiece> read_pieces(std::string_view file);  // none where there is no file; any thread

}  // namespace game
