#pragma once
// Assets by their path, loaded once and shared by all games for the whole run. Any thread may ask. A missing asset
// is reported once and remembered.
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

// The pixels stay in the file until they are drawn (engine/data/card_only.h). With the light form, for machines with
// little memory, pictures from 512 pixels on lose half of their sides.
TexturePtr load_texture(std::string_view path, bool srgb = true, bool light = false);
void spare_pictures();  // from now on each picture is one pixel: for programs that show none
ModelPtr load_model(std::string_view path);
Aabb model_bounds(std::string_view path);    // without loading it; empty if there is none
SoundPtr load_sound(std::string_view path);  // without its ending: .wav, .mp3 or .ogg

// Loads ahead, by the whole name of the file, whose ending shows its kind. False if there is none.
bool request(std::string_view path);
bool ready(std::string_view path);  // loading it now would not wait

// And everything else that lasts for the run: for tests, and after packs were mounted.
void forget_resources();

// The objects of a model: its nodes in the file's order, with MeshObject, Skeleton and, where it has clips,
// one ClipPlayer. Meshes, materials and clips are shared.
std::unique_ptr<Placed> build_model(const Model& model);
std::unique_ptr<Placed> build_model(const Model& model, std::vector<Placed*>& made);  // one for each node
// Copies everything below one object to below another: placed objects and meshes without a skin. Meshes and
// materials are shared.
void copy_below(const Object& from, Object& to);

}  // namespace engine
