#pragma once
// Triangle meshes with their levels of detail, readable and rewritable on the CPU, and the shapes that are
// made in code. Front faces are clockwise: the visible side of (A, B, C) is the one that (B-A) x (C-A)
// points away from.
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/material.h"

namespace engine {

struct Surface {
    std::vector<Vec3> positions;
    std::vector<Vec3> normals;
    std::vector<Vec4> tangents;  // along u; cross(normal, tangent) * w points up in the picture, against v
    std::vector<Color> colors;
    std::vector<Vec2> uv, uv2;
    int bones_per_vertex = 0;     // 0, 4 or 8; the two lists below hold so many entries a vertex
    std::vector<uint16_t> bones;  // places in the skin's binding
    std::vector<float> weights;
    std::vector<uint32_t> indices;
    MaterialPtr material;

    // A simplified form, from the same vertices.
    struct Level {
        float error;  // metres
        std::vector<uint32_t> indices;
    };
    std::vector<Level> levels;

    size_t triangles() const { return indices.size() / 3; }
    void add_triangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
    uint32_t copy_vertex(uint32_t vertex);  // with all that it holds; returns the new one
    Aabb bounds() const;

    // Calls f(list, entries a vertex) for each list that holds something for every vertex; empty ones too.
    template <class F>
    void each_channel(F&& f) {
        f(positions, size_t(1)), f(normals, size_t(1)), f(tangents, size_t(1)), f(colors, size_t(1));
        f(uv, size_t(1)), f(uv2, size_t(1));
        f(bones, size_t(bones_per_vertex)), f(weights, size_t(bones_per_vertex));
    }
};

class Mesh {
public:
    std::string name;
    std::vector<Surface> surfaces;
    Aabb bounds;
    int64_t revision = 0;  // raise it after changing a surface

    void update_bounds();
    size_t triangles() const;
    std::vector<Vec3> corners() const;  // three points a triangle, all surfaces
};
using MeshPtr = std::shared_ptr<Mesh>;

MeshPtr make_mesh(Surface surface, std::string name = {});

// --- making and mending ------------------------------------------------------------------------------------
// Normals from the triangles, smooth over all vertices at one point where the faces meet at less than the
// crease angle (0 gives flat faces). Vertices on a crease are doubled.
void make_normals(Surface& surface, float crease_angle = kPi);
void make_tangents(Surface& surface);  // needs normals and uv; doubles vertices where the picture is mirrored
// Adds a surface. A mirroring placement keeps the visible sides. A list that only one of the two surfaces has is
// filled for the other.
void append(Surface& to, const Surface& from, const Transform& at = {});
// Joins points that lie closer, whatever their normals and texture coordinates, and drops empty triangles.
void weld(Surface& surface, float distance);
void drop_unused(Surface& surface);  // keeps the vertices of the triangles, in the order of their first use
void make_levels(Surface& surface);  // fills levels, each about half of the one before
void simplify(Surface& surface, size_t triangles, float max_error = 1e9f);  // metres
void optimise_order(Surface& surface);  // of triangles and vertices, for the graphics card

// --- shapes in code ----------------------------------------------------------------------------------------
// Centred on the origin, with normals, tangents and texture coordinates. Seen from outside with y up, the
// picture stands upright: u runs to the right, v downward.
Surface box_surface(Vec3 size);  // the whole picture on each face
Surface rounded_box_surface(Vec3 size, float radius, int segments = 3);
// A cylinder or cone along y. The picture goes once round the side, and lies on each cap.
Surface cylinder_surface(float top_radius, float bottom_radius, float height, int sides = 24, int rings = 1,
                         bool top_cap = true, bool bottom_cap = true);
Surface plane_surface(Vec2 size, int steps_x = 1, int steps_z = 1);  // lies flat, faces up
Surface quad_surface(Vec2 size);                                     // stands, faces +z
// A half one is an open dome that stands on y = 0.
Surface sphere_surface(float radius, int segments = 32, int rings = 16, bool half = false);
// The height is measured over both ends.
Surface capsule_surface(float radius, float height, int segments = 24, int rings = 8);
// Lies flat; rings go round the middle, sides round the tube.
Surface torus_surface(float inner_radius, float outer_radius, int rings = 32, int sides = 16);
Surface prism_surface(Vec3 size, float left_to_right = 0.5f);  // a gable: the ridge runs along z

}  // namespace engine
