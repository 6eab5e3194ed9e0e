#pragma once
#include "engine/data/model.h"

namespace engine {

using ReadFile = std::function<Result<std::vector<std::byte>>()>;

// Like read_gltf(), but pictures stay in the file until their pixels are asked for (card_only.h). `again` reads the
// file once more.
Result<Model> read_gltf_packed(std::span<const std::byte> file, std::string name, const GltfOptions& options,
                               ReadFile again);

}  // namespace engine
