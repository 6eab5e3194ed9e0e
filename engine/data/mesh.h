#pragma once
// Triangle meshes, readable and rewritable on the CPU, and the shapes that are made in code.
// Front faces are clockwise: the visible side of (A, B, C) is the one that (B-A) x (C-A) points away from.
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
    std::vector<Vec4> tangents;  // w is the handedness
    std::vector<Color> colors;
    std::vector<Vec2> uv, uv2;
    int bones_per_vertex = 0;    // 0, 4 or 8; the two lists below hold so many entries a vertex
    std::vector<uint16_t> bones; // places in the skin's binding
    std::vector<float> weights;
    std::vector<uint32_t> indices;
    MaterialPtr material;

    struct Level {  // a simplified form, from the same vertices
        float error;  // metres
        std::vector<uint32_t> indices;
    };
    std::vector<Level> levels;

    size_t triangles() const { return indices.size() / 3; }
    void add_triangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
    Aabb bounds() const;
};

class Mesh {
public:
    std::string name;
    std::vector<Surface> surfaces;
    Aabb bounds;
    int64_t revision = 0;  // raise it after changing a surface

    void update_bounds();
    size_t triangles() const;
};
using MeshPtr = std::shared_ptr<Mesh>;

MeshPtr make_mesh(Surface surface, std::string name = {});

// --- making and mending ------------------------------------------------------------------------------------
void make_normals(Surface& surface, float crease_angle = kPi);  // smooth over merged points below the angle
void make_tangents(Surface& surface);                            // needs normals and uv
void append(Surface& to, const Surface& from, const Transform& at = {});
void weld(Surface& surface, float distance);
void make_levels(Surface& surface);        // fills levels, each about half of the one before
void simplify(Surface& surface, size_t triangles, float max_error = 1e9f);
void optimise_order(Surface& surface);

// --- shapes in code, with normals, tangents and texture coordinates, centred on the origin -----------------
Surface box_surface(Vec3 size);
Surface rounded_box_surface(Vec3 size, float radius, int segments = 3);
// A cylinder or cone along y.
Surface cylinder_surface(float top_radius, float bottom_radius, float height, int sides = 24, int rings = 1,
                         bool top_cap = true, bool bottom_cap = true);
Surface plane_surface(Vec2 size, int steps_x = 1, int steps_z = 1);  // lies flat, faces up
Surface quad_surface(Vec2 size);                                     // stands, faces +z
Surface sphere_surface(float radius, int segments = 32, int rings = 16, bool half = false);
Surface capsule_surface(float radius, float height, int segments = 24, int rings = 8);  // height with both ends
Surface torus_surface(float inner_radius, float outer_radius, int rings = 32, int sides = 16);
Surface prism_surface(Vec3 size, float left_to_right = 0.5f);  // a gable: the ridge runs along z

}  // namespace engine
