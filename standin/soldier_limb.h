#pragma once
// Bodies of revolution that are none: elliptical rings along a curve, for limbs, fingers, sleeves, torsos.
// Quicker than the kit's general form, since only the pieces near a point are looked at.
#include "standin/kit/field.h"

namespace standin {

// `side` is the direction of radii.x.
Field limb(const std::vector<Ring>& rings, Vec3 side = {1, 0, 0});
Field half_space(Vec3 at, Vec3 out, const Aabb& box);  // what lies behind the plane, within a box

// What lies between two heights.
Field slab(float from, float to, float round = 0.004f);
Field tipped(const Field& field, Vec3 about, Vec3 axis, float degrees);

// A strap round a body that stands along y: it lies on the surface with clean edges.
Solid strap_round(const Field& body, float from, float to, float thickness, int sides = 44);

}  // namespace standin
