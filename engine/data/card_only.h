#pragma once
// What need not stay in memory once the graphics card has it: pictures that can be read again from their file, and
// meshes whose triangles only the card needs.
#include <functional>

#include "engine/data/mesh.h"

namespace engine {

using ReadPicture = std::function<Result<Image>()>;
// A texture whose pixels may stay in the file. Its other fields are still to be filled.
TexturePtr texture_of_file(ReadPicture read);
// Reads pixels that are not in memory, on any thread; empty where they are in memory. Grey where the file is
// damaged.
std::function<Image()> unread_pixels(const TexturePtr& texture);
const Image& pixels_of(const TexturePtr& texture);  // reads them now if they are not in memory
void drop_pixels(const TexturePtr& texture);        // of a texture_of_file(); its size stays

MeshPtr make_drawn_mesh(Surface surface, std::string name = {});
void drop_triangles(const MeshPtr& mesh);  // of a make_drawn_mesh(); bounds and the errors of its levels stay

}  // namespace engine
