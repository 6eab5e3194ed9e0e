#pragma once
// The rectangles of boxes and beams, for kits that put them into meshes of their own. `quad` takes a corner, both edges
// from there, and the way out.
#include <cmath>

#include "engine/base/math.h"

namespace standin {

// `without` has a bit for each side that is left out: -x, +x, -y, +y, -z, +z.
template <class Quad>
void box_sides(engine::Vec3 low, engine::Vec3 high, int without, Quad quad) {
    using engine::Vec3;
    const Vec3 size = high - low;
    for (int axis = 0; axis < 3; ++axis) {
        Vec3 out(0), u(0), v(0);
        out[axis] = 1, u[(axis + 1) % 3] = size[(axis + 1) % 3], v[(axis + 2) % 3] = size[(axis + 2) % 3];
        if (!(without & 1 << axis * 2)) quad(low, u, v, -out);
        if (!(without & 2 << axis * 2)) quad(low + out * size, u, v, out);
    }
}

template <class Quad>
void beam_sides(engine::Vec3 from, engine::Vec3 to, engine::Vec2 size, Quad quad) {
    using engine::Vec3;
    const Vec3 way = engine::normalise(to - from),
               side =
                   std::abs(way.y) > 0.99f ? Vec3(1, 0, 0) : engine::normalise(glm::cross(way, engine::kUp)),
               up = glm::cross(side, way);
    const Vec3 a = side * (size.x / 2), b = up * (size.y / 2), along = to - from;
    for (float s : {-1.0f, 1.0f}) {
        quad(from + a * s - b, along, b * 2.0f, side * s);
        quad(from + b * s - a, along, a * 2.0f, up * s);
        quad((s > 0 ? to : from) - a - b, a * 2.0f, b * 2.0f, way * s);
    }
}

}  // namespace standin
