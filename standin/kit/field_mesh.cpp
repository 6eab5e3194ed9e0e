// Polygons from a signed distance: one point in each cell that the surface crosses, placed where the planes
// of the crossings meet, so that edges stay sharp.
#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/base/jobs.h"
#include "standin/kit/field.h"

namespace standin {
namespace {

constexpr int kBlock = 8;  // cells a side that are worked on at once

struct Grid {
    const Field& field;
    Vec3 from;
    float cell;
    IVec3 cells;
    Vec3 at(IVec3 corner) const { return from + Vec3(corner) * cell; }
    // Unique for cells inside the grid only; a coordinate of -1 would give the key of a cell in
    // another row.
    int64_t key(IVec3 c) const { return (int64_t(c.z) * (cells.y + 1) + c.y) * (cells.x + 1) + c.x; }
};

// Keys rather than places in a list, because a quad on a block's border names cells whose points
// another job is making.
struct Quad {
    std::array<int64_t, 4> cells;
};
struct Block {
    std::vector<std::pair<int64_t, Vec3>> points;
    std::vector<Quad> quads;
};

// Blocks that the surface may pass through.
void find_blocks(const Grid& grid, IVec3 low, int size, std::vector<IVec3>& out) {
    if (glm::any(glm::greaterThanEqual(low, grid.cells))) return;
    float half = static_cast<float>(size) * grid.cell / 2;
    // The centre's distance is held against half the diagonal, with slack for fields that aren't
    // exact distances. For 8 cells of 0.01 half is 0.04 and the limit about 0.1; beyond it the
    // whole cube is dropped.
    if (std::abs(grid.field(grid.at(low) + half)) > half * 1.7321f * 1.3f + grid.cell) return;
    if (size == kBlock) {
        out.push_back(low);
        return;
    }
    int step = size / 2;
    for (int i = 0; i < 8; ++i) find_blocks(grid, low + IVec3(i & 1, i >> 1 & 1, i >> 2) * step, step, out);
}

Block work(const Grid& grid, IVec3 low) {
    // One corner more than cells, so neighbouring blocks sample their shared face at the same grid
    // corners and find the same crossings.
    constexpr int n = kBlock + 1;
    std::array<float, n * n * n> value;
    auto index = [](IVec3 c) { return size_t((c.z * n + c.y) * n + c.x); };
    for (int z = 0; z < n; ++z)
        for (int y = 0; y < n; ++y)
            for (int x = 0; x < n; ++x) value[index({x, y, z})] = grid.field(grid.at(low + IVec3(x, y, z)));

    struct Crossing {
        Vec3 point, normal;
        bool there = false;
    };
    std::vector<Crossing> crossings(3 * value.size());
    Block block;
    for (int z = 0; z < n; ++z)
        for (int y = 0; y < n; ++y)
            for (int x = 0; x < n; ++x)
                for (int axis = 0; axis < 3; ++axis) {
                    IVec3 a{x, y, z}, b = a;
                    if (++b[axis] >= n) continue;
                    float va = value[index(a)], vb = value[index(b)];
                    if ((va < 0) == (vb < 0)) continue;
                    Vec3 pa = grid.at(low + a), pb = grid.at(low + b);
                    // A first guess on a straight line between the two values: -0.002 and 0.006
                    // give 0.25. Each round then replaces the end with the same sign, so the
                    // surface stays between ta and tb.
                    float ta = 0, tb = 1, t = va / (va - vb);
                    for (int i = 0; i < 3; ++i) {
                        float v = grid.field(pa + (pb - pa) * t);
                        if ((v < 0) == (va < 0))
                            ta = t, va = v;
                        else
                            tb = t, vb = v;
                        t = ta + (tb - ta) * clamp01(va / (va - vb));
                    }
                    Crossing& c = crossings[index(a) * 3 + size_t(axis)];
                    c.point = pa + (pb - pa) * t;
                    c.normal = slope(grid.field, c.point, grid.cell * 0.01f);
                    c.there = true;
                    // The edge belongs to the block that holds its start.
                    if (x == kBlock || y == kBlock || z == kBlock) continue;
                    IVec3 u{0}, v{0}, at = low + a;
                    u[(axis + 1) % 3] = 1, v[(axis + 2) % 3] = 1;
                    // At the low border of the grid the edge lacks cells on one side, so no quad
                    // can be made.
                    if (at[(axis + 1) % 3] == 0 || at[(axis + 2) % 3] == 0) continue;
                    Quad q{{grid.key(at - u - v), grid.key(at - v), grid.key(at), grid.key(at - u)}};
                    // The order above faces along the positive axis, which is outward when the
                    // edge starts inside. Starting outside, the quad is turned over so that faces
                    // keep pointing out.
                    if (value[index(a)] >= 0) std::swap(q.cells[1], q.cells[3]);
                    block.quads.push_back(q);
                }
    for (int z = 0; z < kBlock; ++z)
        for (int y = 0; y < kBlock; ++y)
            for (int x = 0; x < kBlock; ++x) {
                Vec3 middle{0};
                int count = 0;
                std::array<const Crossing*, 12> found;
                for (int axis = 0; axis < 3; ++axis)
                    for (int k = 0; k < 4; ++k) {
                        IVec3 c{x, y, z};
                        c[(axis + 1) % 3] += k & 1, c[(axis + 2) % 3] += k >> 1;
                        const Crossing& e = crossings[index(c) * 3 + size_t(axis)];
                        if (e.there) found[size_t(count++)] = &e, middle += e.point;
                    }
                if (count == 0) continue;
                middle /= static_cast<float>(count);
                // On a flat stretch the normals are parallel, and their products alone would give
                // a matrix without an inverse. Four normals along z make the diagonal 0.08, 0.08,
                // 4.08, which can be solved.
                Mat3 a(0.02f *
                       static_cast<float>(count));  // pulls toward the middle where the planes leave it open
                Vec3 b{0};
                for (int i = 0; i < count; ++i) {
                    Vec3 nrm = found[size_t(i)]->normal;
                    a += glm::outerProduct(nrm, nrm);
                    b += nrm * glm::dot(nrm, found[size_t(i)]->point - middle);
                }
                Vec3 corner = grid.at(low + IVec3(x, y, z));
                // Nearly parallel planes can meet far away; the clamp keeps the point in its own
                // cell.
                Vec3 p = glm::clamp(middle + glm::inverse(a) * b, corner, corner + grid.cell);
                block.points.push_back({grid.key(low + IVec3(x, y, z)), p});
            }
    return block;
}

}  // namespace

Vec3 slope(const Field& f, Vec3 p, float e) {
    // Four samples at the corners of a tetrahedron.
    constexpr std::array<std::array<float, 3>, 4> k{{{1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {1, 1, 1}}};
    Vec3 sum{0};
    // The four directions sum to zero, so the field's value at p cancels out and a multiple of the
    // gradient remains, which normalise() brings to length 1.
    for (const auto& d : k) sum += Vec3(d[0], d[1], d[2]) * f(p + Vec3(d[0], d[1], d[2]) * e);
    return normalise(sum);
}

Solid mesh(const Field& field, float cell, size_t triangles) {
    // The margin keeps the surface off the border, where quads are left out. A ball of radius 0.1
    // with cell 0.03 spans 0.29, hence 11 cells, and size doubles from 8 to 16.
    Aabb box = field.box().grown(cell * 1.5f);
    Grid grid{field, box.min, cell, IVec3(glm::ceil(box.size() / cell)) + 1};
    int size = kBlock;
    while (size < std::max({grid.cells.x, grid.cells.y, grid.cells.z})) size *= 2;
    std::vector<IVec3> places;
    find_blocks(grid, IVec3(0), size, places);
    std::vector<Block> blocks(places.size());
    // Each job writes its own entry, so no lock is needed, and the order of points doesn't depend
    // on timing. The field itself is called from several threads at once.
    Jobs::each(places.size(), [&](size_t i) { blocks[i] = work(grid, places[i]); });

    Solid s;
    std::unordered_map<int64_t, uint32_t> point_of;
    for (const Block& b : blocks)
        for (const auto& [key, p] : b.points) {
            point_of.emplace(key, static_cast<uint32_t>(s.points.size()));
            s.points.push_back(p);
        }
    // Needs the points of all blocks in place, since quads reach into neighbouring ones. A quad
    // with a cell that has no point is dropped.
    for (const Block& b : blocks)
        for (const Quad& q : b.quads) {
            std::array<uint32_t, 4> p;
            bool whole = true;
            for (size_t i = 0; i < 4; ++i) {
                auto there = point_of.find(q.cells[i]);
                whole &= there != point_of.end();
                if (whole) p[i] = there->second;
            }
            if (!whole) continue;
            // The diagonal along which the surface bends less.
            auto normal = [&](size_t a, size_t b2, size_t c) {
                return normalise(
                    glm::cross(s.points[p[b2]] - s.points[p[a]], s.points[p[c]] - s.points[p[a]]));
            };
            // Compares the normals of both triangles for either diagonal; the larger dot product
            // is the flatter pair.
            if (glm::dot(normal(0, 1, 2), normal(0, 2, 3)) >= glm::dot(normal(0, 1, 3), normal(1, 2, 3))) {
                s.faces.push_back({p[0], p[1], p[2]});
                s.faces.push_back({p[0], p[2], p[3]});
            } else {
                s.faces.push_back({p[0], p[1], p[3]});
                s.faces.push_back({p[1], p[2], p[3]});
            }
        }
    // Rounds up to whole batches: 2500 faces make 3, the last one partly filled.
    Jobs::each((s.faces.size() + 1023) / 1024, [&](size_t batch) {
        for (size_t i = batch * 1024; i < std::min(s.faces.size(), batch * 1024 + 1024); ++i) {
            Solid::Face& f = s.faces[i];
            // Asked at the middle of the face, so a border between finishes follows the polygons.
            // Numbers must fit into 0 to 255.
            f.finish =
                static_cast<uint8_t>(field.finish((s.points[f.a] + s.points[f.b] + s.points[f.c]) / 3.0f));
        }
    });
    std::erase_if(s.faces, [](const Solid::Face& f) { return f.a == f.b || f.b == f.c || f.a == f.c; });
    return triangles > 0 ? simplified(s, triangles) : s;
}

}  // namespace standin
