#pragma once
#include "engine/data/gltf_file.h"

namespace engine {

// The names are those that tracks use, by the file's numbers of nodes; without a name a node stays still.
Result<ClipPtr> read_clip(GltfFile& file, const tinygltf::Animation& from,
                          const std::vector<std::string>& names);

}  // namespace engine
