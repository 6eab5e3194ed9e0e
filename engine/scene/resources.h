#pragma once
// Assets by their path, loaded once and shared by all games for the whole run. Any thread may ask. Missing
// ones are reported once and remembered.
//
//     for (auto& path : all) request(path);      // workers read them
//     TexturePtr wall = load_texture(all[0]);    // at once if it is ready, and read here if nobody has begun
#include <string>
#include <string_view>

#include "engine/data/image.h"
#include "engine/data/model.h"
#include "engine/data/sound.h"
#include "engine/tree/placed.h"

namespace engine {

// Its pixels stay in the file until they are drawn (engine/data/card_only.h). Light pictures lose half of their sides
// from 512 pixels on, for machines with little memory.
TexturePtr load_texture(std::string_view path, bool srgb = true, bool light = false);
void spare_pictures();  // from now on each is one pixel: this program shows none
ModelPtr load_model(std::string_view path);
Aabb model_bounds(std::string_view path);    // without loading it; empty if there is none
SoundPtr load_sound(std::string_view path);  // without its ending: .wav, .mp3 or .ogg

// Ahead, by the whole name of the file: what kind it is shows in its ending. False if there is none.
bool request(std::string_view path);
bool ready(std::string_view path);  // loading it would not wait

void forget_resources();  // and all else that lasts for the run: for tests, and after packs were mounted

// The objects of a model: its nodes in the file's order, with MeshObject, Skeleton and, where it has clips,
// one ClipPlayer. Meshes, materials and clips are shared.
std::unique_ptr<Placed> build_model(const Model& model);
// Copies all that hangs below one object under another: placed objects and meshes without a skin. Meshes and
// materials are shared.
void copy_below(const Object& from, Object& to);

}  // namespace engine
