#pragma once
// Shapes that clothes and gear are cut with.
#include "standin/kit/field.h"

namespace standin {

Field half_space(Vec3 at, Vec3 out, const Aabb& box);  // what lies behind the plane, within a box

// What lies between two heights.
Field slab(float from, float to, float round = 0.004f);
Field tipped(const Field& field, Vec3 about, Vec3 axis, float degrees);

// A strap round a body that stands along y: it lies on the surface with clean edges.
Solid strap_round(const Field& body, float from, float to, float thickness, int sides = 44);

}  // namespace standin
