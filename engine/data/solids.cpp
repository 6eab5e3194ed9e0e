// The shapes made in code. Each is sewn from sheets of vertices that are seen from outside with their columns
// to the right and their rows downward, so winding, texture coordinates and tangents come out right by
// themselves.
#include "engine/base/exact.h"
#include "engine/data/mesh.h"

namespace engine {
namespace {

struct Corner {
    Vec3 position, normal, right;  // right is the direction of growing u
    Vec2 uv;
};

// The right direction needn't be square to the normal: what it has along the normal is taken off
// to give the tangent. It must not be parallel to the normal, or nothing would be left to
// normalise.
void add_corner(Surface& s, const Corner& c) {
    s.positions.push_back(c.position);
    s.normals.push_back(normalise(c.normal));
    s.tangents.push_back(
        Vec4(normalise(c.right - s.normals.back() * glm::dot(c.right, s.normals.back())), 1));
    s.uv.push_back(c.uv);
}

// corner(u, v, column, row) gives each vertex; triangles without an extent (at poles and tips) are left out.
template <class F>
void add_sheet(Surface& s, int columns, int rows, F&& corner) {
    // Sheets are appended to what the surface already holds and share no vertices with it, so
    // edges between sheets stay sharp.
    auto first = static_cast<uint32_t>(s.positions.size());
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            Vec2 uv(float(column) / float(columns), float(row) / float(rows));
            Corner c = corner(uv, column, row);
            add_corner(s, c);
        }
    }
    auto stride = static_cast<uint32_t>(columns + 1);
    auto add = [&](uint32_t a, uint32_t b, uint32_t c) {
        Vec3 pa = s.positions[a], pb = s.positions[b], pc = s.positions[c];
        // Compares positions exactly, so the rows at poles and tips have to collapse to the very
        // same point, not just close to it.
        if (pa != pb && pb != pc && pc != pa) s.add_triangle(a, b, c);
    };
    for (uint32_t row = 0; row < static_cast<uint32_t>(rows); ++row) {
        for (uint32_t column = 0; column < static_cast<uint32_t>(columns); ++column) {
            uint32_t left = first + row * stride + column;
            // Top left, top right, bottom left: clockwise as seen from outside. The caps and
            // gables below keep the same turn.
            add(left, left + 1, left + stride);
            add(left + 1, left + stride + 1, left + stride);
        }
    }
}

// A flat face: the half ways to the right and down from its middle.
void add_face(Surface& s, Vec3 middle, Vec3 right, Vec3 down, int columns = 1, int rows = 1) {
    // Down cross right points at the viewer: with right +x and down -y it gives +z. Swapping or
    // negating one of them turns the face inside out.
    Vec3 normal = glm::cross(down, right);
    add_sheet(s, columns, rows, [&](Vec2 uv, int, int) {
        return Corner{middle + right * (2 * uv.x - 1) + down * (2 * uv.y - 1), normal, right, uv};
    });
}

// A full turn, the same at both ends.
struct Around {
    std::vector<Vec2> directions;  // sine and cosine
    explicit Around(int steps) {
        for (int i = 0; i <= steps; ++i) {
            // The remainder makes the last direction equal to the first to the bit, so the seam
            // closes without a crack. The seam's vertices are still doubled, because u is 0 on one
            // side and 1 on the other.
            double angle = 2 * 3.14159265358979323846 * (i % steps) / steps;
            directions.push_back({float(exact::sin(angle)), float(exact::cos(angle))});
        }
    }
    // The picture's seam lies at the back (-z), its middle looks to +z.
    Vec3 out(int i) const { return {-directions[size_t(i)].x, 0, -directions[size_t(i)].y}; }
    // The derivative of out() by the angle: level, of length one and square to it.
    Vec3 right(int i) const { return {-directions[size_t(i)].y, 0, directions[size_t(i)].x}; }
};

// A fan around a middle vertex. The rim gets vertices of its own, as its normals differ from those
// of the side; the picture lies flat on the disc, so the rim needs no doubled seam.
void add_cap(Surface& s, const Around& around, float radius, float y, bool top) {
    int sides = static_cast<int>(around.directions.size()) - 1;
    auto middle = static_cast<uint32_t>(s.positions.size());
    Vec3 normal(0, top ? 1 : -1, 0);
    add_corner(s, {Vec3(0, y, 0), normal, Vec3(1, 0, 0), Vec2(0.5f)});
    for (int i = 0; i < sides; ++i) {
        Vec3 out = around.out(i);
        // Seen from above +z points down the picture, seen from below it points up: the front of
        // the rim gets v = 1 on the top cap and 0 on the bottom one.
        Vec2 uv(0.5f + out.x * 0.5f, 0.5f + (top ? out.z : -out.z) * 0.5f);
        add_corner(s, {out * radius + Vec3(0, y, 0), normal, Vec3(1, 0, 0), uv});
    }
    for (int i = 0; i < sides; ++i) {
        uint32_t a = middle + 1 + uint32_t(i), b = middle + 1 + uint32_t((i + 1) % sides);
        // The rim runs anticlockwise seen from above, so the top cap takes its corners in reverse.
        top ? s.add_triangle(middle, b, a) : s.add_triangle(middle, a, b);
    }
}

// A ball with a straight part between its halves.
Surface ball(float radius, float straight, int segments, int rings, bool half) {
    struct Row {
        float y, out, up, along;  // height, outward and upward part of the normal, way from the top
    };
    std::vector<Row> rows;
    // Steps from the pole to the equator. An odd number of rings is rounded up for a whole ball: 5
    // gives 3 steps in each half.
    int upper = half ? rings : (rings + 1) / 2;
    double quarter = 3.14159265358979323846 / 2;
    for (int i = 0; i <= upper; ++i) {
        double angle = quarter * i / upper;
        // Sine and cosine may miss zero by a little; exact zeros put the pole's vertices at one
        // point, where add_sheet drops the empty triangles, and keep the equator's normals level.
        float up = i == upper ? 0 : float(exact::cos(angle));
        float out = i == 0 ? 0 : float(exact::sin(angle));
        rows.push_back({straight / 2 + radius * up, out, up, radius * float(angle)});
    }
    if (!half) {
        // Texture rows follow the way along the surface, so the straight part isn't stretched:
        // with radius 1 and a straight part of 2 the length is 5.14, and that part runs from v =
        // 0.31 to 0.69. It is worked out before the loop because rows.back() changes there.
        float length = 2 * rows.back().along + straight;
        // Mirrors the upper rows from the equator down. With a straight part the equator comes
        // twice, once at each end of it; without one it is skipped here, as it is already in the
        // list.
        for (int i = straight > 0 ? upper : upper - 1; i >= 0; --i) {
            Row r = rows[size_t(i)];
            rows.push_back({-r.y, r.out, -r.up, length - r.along});
        }
    }
    Surface s;
    Around around(segments);
    add_sheet(s, segments, static_cast<int>(rows.size()) - 1, [&](Vec2 uv, int column, int row) {
        const Row& r = rows[size_t(row)];
        Vec3 normal = around.out(column) * r.out + Vec3(0, r.up, 0);
        Vec3 position = around.out(column) * (r.out * radius) + Vec3(0, r.y, 0);
        return Corner{position, normal, around.right(column), Vec2(uv.x, r.along / rows.back().along)};
    });
    return s;
}

}  // namespace

Surface box_surface(Vec3 size) {
    Vec3 h = size * 0.5f, x(h.x, 0, 0), y(0, h.y, 0), z(0, 0, h.z);
    Surface s;
    constexpr size_t kCorners = 24, kIndices = 36;
    s.positions.reserve(kCorners), s.normals.reserve(kCorners), s.tangents.reserve(kCorners);
    s.uv.reserve(kCorners), s.indices.reserve(kIndices);
    add_face(s, z, x, -y);
    add_face(s, -z, -x, -y);
    add_face(s, x, -z, -y);
    add_face(s, -x, z, -y);
    add_face(s, y, x, z);
    add_face(s, -y, x, -z);
    return s;
}

// Each face is a grid that reaches halfway round its rounded edges, where the next face takes
// over. A radius beyond half the smallest extent is cut to that, and one of zero or less gives the
// plain box with its 24 vertices.
Surface rounded_box_surface(Vec3 size, float radius, int segments) {
    Vec3 half = size * 0.5f;
    segments = std::max(segments, 1);
    radius = std::clamp(radius, 0.0f, std::min({half.x, half.y, half.z}));
    if (radius <= 0) return box_surface(size);

    // The lines of a face's grid: how far the normal leans, and which corner of the inner box it belongs to.
    struct Line {
        float lean, side;
    };
    std::vector<Line> lines;
    for (int i = 0; i <= segments; ++i) {
        double angle = 3.14159265358979323846 / 4 * (segments - i) / segments;
        // With two segments the leans are -1, -0.41, 0 and then, mirrored, 0, 0.41, 1. The ends
        // are set to exactly 1 because neighbouring faces compute their common edge separately and
        // have to get the same normal there.
        lines.push_back({i == segments ? 0 : i == 0 ? -1 : -float(exact::tan(angle)), -1});
    }
    for (int i = segments; i >= 0; --i) lines.push_back({-lines[size_t(i)].lean, 1});

    Surface s;
    // The flat part lies between the two middle lines, which have no lean but belong to opposite
    // corners of this inner box. Where the radius takes up a whole half extent that part has no
    // width, and add_sheet leaves out its triangles.
    Vec3 inner = half - radius;
    int steps = static_cast<int>(lines.size()) - 1;
    auto face = [&](Vec3 right, Vec3 down) {
        Vec3 out = glm::cross(down, right);
        Vec3 extent_right = glm::abs(right) * half, extent_down = glm::abs(down) * half;
        // Right and down are unit axes, so just one component of each extent isn't zero and the
        // sum picks it out.
        float width = 2 * (extent_right.x + extent_right.y + extent_right.z);
        float height = 2 * (extent_down.x + extent_down.y + extent_down.z);
        add_sheet(s, steps, steps, [&](Vec2, int column, int row) {
            Line across = lines[size_t(column)], along = lines[size_t(row)];
            Vec3 normal = normalise(out + right * across.lean + down * along.lean);
            // A corner of the inner box plus the radius along the normal. For a cube of size 2
            // with radius 0.25 the inner half is 0.75: the flat part lies at 1, the middle of a
            // rounded edge at 0.75 + 0.25 * 0.707 = 0.927.
            Vec3 p = (out + right * across.side + down * along.side) * inner + normal * radius;
            // The picture is laid flat over the full width of the box, so in the same example it
            // ends at u = 0.5 + 0.927 / 2 = 0.96 on a face's edge, not at 1.
            return Corner{p, normal, right,
                          Vec2(0.5f + glm::dot(p, right) / width, 0.5f + glm::dot(p, down) / height)};
        });
    };
    Vec3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    face(x, -y), face(-x, -y), face(-z, -y), face(z, -y), face(x, z), face(x, -z);
    return s;
}

Surface cylinder_surface(float top_radius, float bottom_radius, float height, int sides, int rings,
                         bool top_cap, bool bottom_cap) {
    sides = std::max(sides, 3);
    Surface s;
    Around around(sides);
    add_sheet(s, sides, std::max(rings, 1), [&](Vec2 uv, int column, int) {
        Vec3 position =
            around.out(column) * lerp(top_radius, bottom_radius, uv.y) + Vec3(0, height * (0.5f - uv.y), 0);
        // Square to the slope: a cone with top radius 0, bottom radius 1 and height 2 leans its
        // normals up by 1 for 2 outward. At a tip the columns keep separate normals although their
        // positions agree.
        Vec3 normal = around.out(column) * height + Vec3(0, bottom_radius - top_radius, 0);
        return Corner{position, normal, around.right(column), uv};
    });
    if (top_cap && top_radius > 0) add_cap(s, around, top_radius, height / 2, true);
    if (bottom_cap && bottom_radius > 0) add_cap(s, around, bottom_radius, -height / 2, false);
    return s;
}

// The second number of the size goes along z; with down as +z the face looks up.
Surface plane_surface(Vec2 size, int steps_x, int steps_z) {
    Surface s;
    add_face(s, Vec3(0), Vec3(size.x / 2, 0, 0), Vec3(0, 0, size.y / 2), std::max(steps_x, 1),
             std::max(steps_z, 1));
    return s;
}

Surface quad_surface(Vec2 size) {
    Surface s;
    add_face(s, Vec3(0), Vec3(size.x / 2, 0, 0), Vec3(0, -size.y / 2, 0));
    return s;
}

Surface sphere_surface(float radius, int segments, int rings, bool half) {
    return ball(radius, 0, std::max(segments, 3), std::max(rings, half ? 1 : 2), half);
}

Surface capsule_surface(float radius, float height, int segments, int rings) {
    // The height includes both ends: height 2 and radius 0.5 leave a straight part of 1, and a
    // height below the diameter gives a ball. Rings are counted per half, hence the doubling.
    return ball(radius, std::max(height - 2 * radius, 0.0f), std::max(segments, 3), std::max(rings, 1) * 2,
                false);
}

Surface torus_surface(float inner_radius, float outer_radius, int rings, int sides) {
    rings = std::max(rings, 3), sides = std::max(sides, 3);
    // Both radii are measured from the axis: 1 and 3 give a tube of radius 1 around a circle of
    // radius 2.
    float middle = (inner_radius + outer_radius) / 2, tube = (outer_radius - inner_radius) / 2;
    Surface s;
    Around around(rings), section(sides);
    add_sheet(s, rings, sides, [&](Vec2 uv, int column, int row) {
        // The section begins on the inner side, goes over the top and down the outer one.
        Vec2 d = section.directions[size_t(row)];
        Vec3 normal = around.out(column) * -d.y + Vec3(0, d.x, 0);
        return Corner{around.out(column) * middle + normal * tube, normal, around.right(column), uv};
    });
    return s;
}

Surface prism_surface(Vec3 size, float left_to_right) {
    Vec3 h = size * 0.5f;
    // 0 puts the ridge over the left edge, 0.5 over the middle and 1 over the right edge.
    float ridge = lerp(-h.x, h.x, left_to_right);
    Surface s;
    for (float side : {1.0f, -1.0f}) {  // the gables
        auto first = static_cast<uint32_t>(s.positions.size());
        Vec3 normal(0, 0, side), right(side, 0, 0);
        auto corner = [&](float x, float y) {
            add_corner(s, {Vec3(x, y, h.z * side), normal, right,
                           Vec2(0.5f + x * side / size.x, 0.5f - y / size.y)});
        };
        // Multiplying by side swaps the feet on the back gable, where right is -x, so both gables
        // turn clockwise from outside.
        corner(ridge, h.y), corner(h.x * side, -h.y), corner(-h.x * side, -h.y);
        s.add_triangle(first, first + 1, first + 2);
    }
    for (float side : {1.0f, -1.0f}) {  // the slopes
        Vec3 top(ridge, h.y, 0), foot(h.x * side, -h.y, 0);
        // The direction along the ridge changes sign with the side; otherwise one slope would face
        // inward. Down goes from the ridge to the foot, so the picture stands upright on both.
        add_face(s, (top + foot) * 0.5f, Vec3(0, 0, -h.z * side), (foot - top) * 0.5f);
    }
    add_face(s, Vec3(0, -h.y, 0), Vec3(h.x, 0, 0), Vec3(0, 0, -h.z));
    return s;
}

}  // namespace engine
