#pragma once
// Makes collision shapes visible: for the gallery, and to find out what a bullet has hit.
#include "engine/data/mesh.h"
#include "engine/data/shape.h"

namespace engine {

Surface surface_of(const Shape& shape);

}  // namespace engine
