#pragma once
// Assets by their path, loaded once and shared by all games. Missing ones are reported once and remembered.
#include <span>
#include <string>
#include <string_view>

#include "engine/data/image.h"
#include "engine/data/model.h"
#include "engine/data/sound.h"
#include "engine/tree/placed.h"

namespace engine {

TexturePtr load_texture(std::string_view path, bool srgb = true);
ModelPtr load_model(std::string_view path);
Aabb model_bounds(std::string_view path);    // without loading it; empty if there is none
SoundPtr load_sound(std::string_view path);  // without its ending: .wav, .mp3 or .ogg
void forget_resources();                     // tests; and after packs were mounted

// The objects of a model: its nodes in the file's order, with MeshObject, Skeleton and, where it has clips,
// one ClipPlayer. Meshes, materials and clips are shared.
std::unique_ptr<Placed> build_model(const Model& model);
// Copies all that hangs below one object under another: placed objects and meshes without a skin. Meshes and
// materials are shared.
void copy_below(const Object& from, Object& to);

}  // namespace engine
