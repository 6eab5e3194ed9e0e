#pragma once
#include "engine/data/model.h"

namespace engine {

using ReadFile = std::function<Result<std::vector<std::byte>>()>;

// As read_gltf(), but pictures stay in the file until somebody asks for their pixels (card_only.h). `again` reads it once
// more.
Result<Model> read_gltf_packed(std::span<const std::byte> file, std::string name, const GltfOptions& options,
                               ReadFile again);

}  // namespace engine
