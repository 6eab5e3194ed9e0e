#pragma once
// The flash before a barrel: a star and two tongues ahead of it, along -z.
#include <string_view>

#include "engine/data/mesh.h"

namespace game {
using namespace engine;

const MeshPtr& muzzle_flash_mesh();
MaterialPtr muzzle_flash_material(std::string_view tracer_look);  // null for an id without a look

}  // namespace game
