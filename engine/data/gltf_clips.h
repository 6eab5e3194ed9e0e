/*
 * Declares the step from a glTF animation to a clip.
 */
#pragma once
#include "engine/data/gltf_tree.h"

namespace engine {

Result<ClipPtr> read_clip(GltfFile& file, const tinygltf::Animation& from, const GltfTree& tree);

}  // namespace engine
