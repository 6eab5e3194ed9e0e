#pragma once
// nav_geometry() in two steps, for worlds of so many bodies that a frame should not wait for their triangles.
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"

namespace engine {

std::vector<PlacedShape> nav_shapes(const Object& root);           // on the main thread
NavGeometry nav_geometry(const std::vector<PlacedShape>& shapes);  // on any

}  // namespace engine
