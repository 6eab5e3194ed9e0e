#pragma once
// What collision shapes look like: for the gallery, and for whoever wonders what a bullet has hit.
#include "engine/data/mesh.h"
#include "engine/data/shape.h"

namespace engine {

Surface surface_of(const Shape& shape);

}  // namespace engine
