#pragma once
#include "engine/data/mesh.h"

namespace game {

// A box whose edges catch light; from afar it is a plain one.
engine::Surface bevelled_box(engine::Vec3 size, float bevel);

}  // namespace game
