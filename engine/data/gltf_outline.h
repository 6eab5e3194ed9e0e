#pragma once
// The size of a model from the text at the beginning of its file, so that a hundred models are measured in the time that
// one takes to load.
#include <optional>
#include <span>

#include "engine/base/math.h"

namespace engine {

inline constexpr size_t kGltfHead = 20;  // bytes of a binary file before its text
// How far the text reaches, by a file's first bytes; 0 for a file that is all text.
size_t gltf_text_end(std::span<const std::byte> head);
// Nothing for a damaged file, and where only the triangles can tell: in skins, and below nodes that stand askew.
std::optional<Aabb> gltf_outline(std::span<const std::byte> beginning);

}  // namespace engine
