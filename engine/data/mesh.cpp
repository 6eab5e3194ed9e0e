/*
 * Makes normals and tangents for triangle surfaces, joins surfaces and vertices, and clears out
 * what is unused. A surface is a set of parallel lists, so vertices are copied and renumbered
 * through each_channel, which keeps the lists in step. Normals must be there before tangents,
 * since make_tangents does nothing without them. Copies of vertices go to the end, so indices
 * already in use stay right; drop_unused, which weld ends with, gives new numbers.
 */
#include "engine/data/mesh.h"

#include <bit>
#include <unordered_map>

#include "engine/base/exact.h"

namespace engine {
namespace {

struct PointHash {
    size_t operator()(const IVec3& p) const {
        // The casts to uint32_t keep a negative coordinate from setting the upper half of the 64
        // bits.
        uint64_t h = uint32_t(p.x) * 0x9e3779b97f4a7c15ull;
        h = (h ^ (h >> 29) ^ uint32_t(p.y)) * 0xbf58476d1ce4e5b9ull;
        h = (h ^ (h >> 32) ^ uint32_t(p.z)) * 0x94d049bb133111ebull;
        return size_t(h ^ (h >> 31));
    }
};
using PointMap = std::unordered_map<IVec3, uint32_t, PointHash>;

// For each vertex the first one at exactly the same point.
std::vector<uint32_t> same_points(const std::vector<Vec3>& points) {
    PointMap first;
    first.reserve(points.size());
    std::vector<uint32_t> same(points.size());
    for (uint32_t i = 0; i < points.size(); ++i) {
        Vec3 p = points[i] + 0.0f;  // -0 becomes 0
        IVec3 bits(std::bit_cast<int>(p.x), std::bit_cast<int>(p.y), std::bit_cast<int>(p.z));
        // An earlier entry is kept, so same[i] is never above i, and the first vertex at a point
        // names itself: points P, Q, P give 0, 1, 0.
        same[i] = first.try_emplace(bits, i).first->second;
    }
    return same;
}

struct Face {
    Vec3 normal{0};  // length 1, or 0 for a triangle without an area
    Vec3 angles{0};  // at its corners: a big triangle does not outweigh a small one
};

std::vector<Face> faces_of(const Surface& s) {
    std::vector<Face> faces(s.triangles());
    for (size_t i = 0; i < faces.size(); ++i) {
        Vec3 p[3];
        for (size_t k = 0; k < 3; ++k) p[k] = s.positions[s.indices[i * 3 + k]];
        // The second corner stands last in the product because front faces are clockwise: (0,0,0),
        // (0,1,0), (1,0,0) gives +z, the side from which they are seen clockwise.
        faces[i].normal = normalise(glm::cross(p[2] - p[0], p[1] - p[0]));
        for (int k = 0; k < 3; ++k) {
            Vec3 a = normalise(p[(k + 1) % 3] - p[k]), b = normalise(p[(k + 2) % 3] - p[k]);
            // Rounding can lift the product of two unit vectors just above 1, where acos has no
            // value.
            faces[i].angles[k] = float(exact::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f)));
        }
    }
    return faces;
}

// Some direction at right angles to the normal. The x axis serves unless the normal nearly runs
// along it, when too little would be left after taking out the shared part.
Vec3 any_across(Vec3 normal) {
    Vec3 axis = std::abs(normal.x) < 0.9f ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
    return normalise(axis - normal * glm::dot(axis, normal));
}

template <class T>
void fill_up(std::vector<T>& list, size_t count, T with) {
    if (list.size() < count) list.resize(count, with);
}

// Lays the bones out anew with more places a vertex; to must not be below the present count. From
// 4 to 8, the entries 4 to 7 of vertex 1 move to 8 to 11. New places have weight 0. The number of
// vertices is taken from positions, which append makes use of.
void widen_bones(Surface& s, int to) {
    if (s.bones_per_vertex == to) return;
    std::vector<uint16_t> bones(s.positions.size() * size_t(to));
    std::vector<float> weights(bones.size());
    for (size_t v = 0; v < s.positions.size(); ++v) {
        for (size_t k = 0; k < size_t(s.bones_per_vertex); ++k) {
            bones[v * size_t(to) + k] = s.bones[v * size_t(s.bones_per_vertex) + k];
            weights[v * size_t(to) + k] = s.weights[v * size_t(s.bones_per_vertex) + k];
        }
    }
    s.bones = std::move(bones), s.weights = std::move(weights);
    s.bones_per_vertex = to;
}

}  // namespace

uint32_t Surface::copy_vertex(uint32_t vertex) {
    // Taken before the loop, as positions is the first list to grow. Lists that are not empty must
    // cover each vertex, or the copy would land at different places in them.
    auto copy = static_cast<uint32_t>(positions.size());
    each_channel([&](auto& list, size_t per_vertex) {
        if (list.empty()) return;
        for (size_t k = 0; k < per_vertex; ++k) {
            auto value = list[vertex * per_vertex + k];  // the list may move while it grows
            list.push_back(value);
        }
    });
    return copy;
}

Aabb Surface::bounds() const {
    Aabb box;
    for (Vec3 p : positions) box.add(p);
    return box;
}

void Mesh::update_bounds() {
    bounds = {};
    for (const Surface& s : surfaces) bounds.add(s.bounds());
}

size_t Mesh::triangles() const {
    size_t sum = 0;
    for (const Surface& s : surfaces) sum += s.triangles();
    return sum;
}

std::vector<Vec3> Mesh::corners() const {
    std::vector<Vec3> points;
    points.reserve(triangles() * 3);
    for (const Surface& s : surfaces) {
        for (uint32_t i : s.indices) points.push_back(s.positions[i]);
    }
    return points;
}

MeshPtr make_mesh(Surface surface, std::string name) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = std::move(name);
    mesh->surfaces.push_back(std::move(surface));
    mesh->update_bounds();
    return mesh;
}

void make_normals(Surface& s, float crease_angle) {
    std::vector<Face> faces = faces_of(s);
    s.normals.clear();
    // Here no face is shut out by its angle, so one sum for each point will do. No vertex is
    // doubled, and indices and levels stay valid.
    if (crease_angle >= kPi) {
        std::vector<uint32_t> same = same_points(s.positions);
        s.normals.assign(s.positions.size(), Vec3(0));
        for (size_t i = 0; i < s.indices.size(); ++i) {
            s.normals[same[s.indices[i]]] += faces[i / 3].normal * faces[i / 3].angles[int(i % 3)];
        }
        // The sum stands at the first vertex of a point. As same[v] is never above v, that one is
        // already normalised when the later ones copy it.
        for (size_t v = 0; v < same.size(); ++v) s.normals[v] = normalise(s.normals[same[v]]);
        for (Vec3& n : s.normals) n = n == Vec3(0) ? kUp : n;
        return;
    }

    // The corners that meet at each point, in one list.
    std::vector<Vec3> corner_normals(s.indices.size());
    if (crease_angle > 0) {
        std::vector<uint32_t> same = same_points(s.positions);
        // The corners at point p are meeting[begin[p]] up to, but not including, meeting[begin[p +
        // 1]]. Three corners at the points 0, 2, 0 give begin 0, 2, 2, 3 and meeting 0, 2, 1.
        std::vector<uint32_t> begin(s.positions.size() + 1), meeting(s.indices.size());
        for (uint32_t i : s.indices) ++begin[same[i] + 1];
        for (size_t v = 1; v < begin.size(); ++v) begin[v] += begin[v - 1];
        std::vector<uint32_t> next(begin.begin(), begin.end() - 1);
        for (uint32_t i = 0; i < s.indices.size(); ++i) meeting[next[same[s.indices[i]]]++] = i;
        // Cosines are compared instead of angles, so a smaller angle is a greater number: a crease
        // of 60 degrees gives 0.5.
        float least = float(exact::cos(crease_angle));
        for (size_t i = 0; i < s.indices.size(); ++i) {
            Vec3 own = faces[i / 3].normal, sum(0);
            uint32_t point = same[s.indices[i]];
            for (uint32_t m = begin[point]; m < begin[point + 1]; ++m) {
                const Face& other = faces[meeting[m] / 3];
                // A face always counts at its own corner, even if its product with itself is
                // rounded below the limit.
                if (meeting[m] / 3 == i / 3 || glm::dot(other.normal, own) > least) {
                    sum += other.normal * other.angles[int(meeting[m] % 3)];
                }
            }
            corner_normals[i] = normalise(sum);
        }
    } else {
        for (size_t i = 0; i < s.indices.size(); ++i) corner_normals[i] = faces[i / 3].normal;
    }

    // A vertex takes the normal of its first corner; corners that differ get copies, chained one to the next.
    constexpr uint32_t kNone = ~0u;
    s.normals.assign(s.positions.size(), Vec3(0));
    std::vector<uint32_t> next_copy(s.positions.size(), kNone);
    for (size_t i = 0; i < s.indices.size(); ++i) {
        // From here on a zero normal marks a vertex that no corner has taken yet, so a corner must
        // not bring one.
        Vec3 normal = corner_normals[i] == Vec3(0) ? kUp : corner_normals[i];
        uint32_t v = s.indices[i];
        // Normals within about a quarter of a degree share a vertex. At the corner of a cube with
        // flat faces, the first face keeps the vertex and the other two get copies behind it; the
        // 8 vertices become 24.
        while (s.normals[v] != Vec3(0) && glm::dot(s.normals[v], normal) < 0.99999f) {
            if (next_copy[v] == kNone) {
                uint32_t copy = s.copy_vertex(v);
                // The copy brought its source's normal along; zero makes it free, so that the loop
                // stops at it.
                s.normals[copy] = Vec3(0);
                next_copy[v] = copy;
                next_copy.push_back(kNone);
            }
            v = next_copy[v];
        }
        if (s.normals[v] == Vec3(0)) s.normals[v] = normal;
        s.indices[i] = v;
    }
    for (Vec3& n : s.normals) n = n == Vec3(0) ? kUp : n;  // vertices without a triangle
    // The levels still point at vertices as they were before the corners were shared out.
    s.levels.clear();
}

void make_tangents(Surface& s) {
    if (s.normals.size() != s.positions.size() || s.uv.size() != s.positions.size()) return;
    std::vector<Face> faces = faces_of(s);
    size_t before = s.positions.size();
    constexpr uint32_t kNone = ~0u;
    std::vector<uint32_t> mirrored(s.positions.size(), kNone);  // copies for triangles of the other hand
    s.tangents.assign(s.positions.size(), Vec4(0));
    for (size_t t = 0; t < s.triangles(); ++t) {
        // The pointer survives copy_vertex, which adds to the vertex lists but not to indices.
        uint32_t* corner = &s.indices[t * 3];
        Vec3 a = s.positions[corner[1]] - s.positions[corner[0]];
        Vec3 b = s.positions[corner[2]] - s.positions[corner[0]];
        Vec2 ua = s.uv[corner[1]] - s.uv[corner[0]], ub = s.uv[corner[2]] - s.uv[corner[0]];
        // Twice the signed area in the picture. At 0 the triangle has no direction of u to offer.
        float turn = ua.x * ub.y - ub.x * ua.y;
        if (turn == 0) continue;
        // A triangle is clockwise from the front, and so it is in an upright picture, whose v runs down.
        float hand = turn > 0 ? 1.0f : -1.0f;
        // Solving for u would divide by turn; as the length is dropped anyway, its sign is enough.
        Vec3 along_u = normalise((a * ub.y - b * ua.y) * hand);
        if (along_u == Vec3(0)) continue;
        for (int k = 0; k < 3; ++k) {
            uint32_t v = corner[k];
            // w is 0 until a triangle takes the vertex, so this holds only where one of the other
            // hand came first. Later triangles of this hand find the same copy.
            if (s.tangents[v].w == -hand) {
                if (mirrored[v] == kNone) {
                    uint32_t copy = s.copy_vertex(v);
                    s.tangents[copy] = Vec4(0);
                    mirrored[v] = copy;
                    mirrored.push_back(kNone);
                }
                v = corner[k] = mirrored[v];
            }
            // Taking out the part along the normal lays the tangent into the surface.
            Vec3 flat = along_u - s.normals[v] * glm::dot(along_u, s.normals[v]);
            s.tangents[v] += Vec4(normalise(flat) * faces[t].angles[k], 0);
            s.tangents[v].w = hand;
        }
    }
    for (size_t v = 0; v < s.tangents.size(); ++v) {
        Vec3 t = normalise(Vec3(s.tangents[v]));
        // Vertices without a usable triangle, or whose tangents cancel out, still get a tangent
        // across their normal.
        s.tangents[v] =
            Vec4(t == Vec3(0) ? any_across(s.normals[v]) : t, s.tangents[v].w == 0 ? 1 : s.tangents[v].w);
    }
    if (s.positions.size() != before) s.levels.clear();
}

// from must be another surface than to, whose lists grow while from is read.
void append(Surface& to, const Surface& from, const Transform& at) {
    size_t before = to.positions.size(), added = from.positions.size();
    bool mirrors = glm::determinant(at.basis) < 0;
    if (before == 0 && !to.material) to.material = from.material;

    for (Vec3 p : from.positions) to.positions.push_back(at(p));

    // A list that one of both has is filled up for the other.
    auto join = [&](auto& list, const auto& other, auto missing) {
        // If neither has the list it stays empty. Otherwise the first filling makes up for the old
        // vertices and the second for the new: 3 vertices without uv and 2 with it give three
        // zeros, then the two.
        if (list.empty() && other.empty()) return;
        fill_up(list, before, missing);
        list.insert(list.end(), other.begin(), other.end());
        fill_up(list, before + added, missing);
    };
    join(to.normals, from.normals, kUp);
    join(to.tangents, from.tangents, Vec4(1, 0, 0, 1));
    join(to.colors, from.colors, Color{});
    join(to.uv, from.uv, Vec2(0));
    join(to.uv2, from.uv2, Vec2(0));

    if (!from.normals.empty()) {
        // The inverse transpose keeps normals upright on their faces when the scale is uneven.
        // Filled-in normals are not turned.
        Mat3 turn = glm::transpose(glm::inverse(at.basis));
        for (size_t i = before; i < to.normals.size(); ++i) to.normals[i] = normalise(turn * to.normals[i]);
    }
    if (!from.tangents.empty()) {
        for (size_t i = before; i < to.tangents.size(); ++i) {
            Vec4& t = to.tangents[i];
            // Tangents lie in the surface and so go with the basis itself; mirroring changes the
            // hand, and with it the sign of w.
            t = Vec4(normalise(at.basis * Vec3(t)), mirrors ? -t.w : t.w);
        }
    }
    if (int bones = std::max(to.bones_per_vertex, from.bones_per_vertex)) {
        Surface wide;  // only its bones are used
        wide.positions.resize(added);
        wide.bones = from.bones, wide.weights = from.weights, wide.bones_per_vertex = from.bones_per_vertex;
        widen_bones(wide, bones);
        // positions already holds the added vertices, but the bones of to do not, so it is cut
        // back to the old count while widen_bones reads it.
        std::vector<Vec3> all = std::move(to.positions);
        to.positions.resize(before);
        widen_bones(to, bones);
        to.positions = std::move(all);
        to.bones.insert(to.bones.end(), wide.bones.begin(), wide.bones.end());
        to.weights.insert(to.weights.end(), wide.weights.begin(), wide.weights.end());
    }

    auto base = static_cast<uint32_t>(before);
    for (size_t i = 0; i + 2 < from.indices.size(); i += 3) {
        uint32_t a = from.indices[i] + base, b = from.indices[i + 1] + base, c = from.indices[i + 2] + base;
        // Mirroring turns the order of the corners round; swapping two restores it.
        mirrors ? to.add_triangle(a, c, b) : to.add_triangle(a, b, c);
    }
    to.levels.clear();
}

void weld(Surface& s, float distance) {
    std::vector<uint32_t> into(s.positions.size());
    if (distance <= 0) {
        into = same_points(s.positions);
    } else {
        // Cells as wide as the distance: whatever lies closer is in the same cell or beside it.
        PointMap newest;  // of each cell, the others chained behind it
        std::vector<uint32_t> older(s.positions.size(), ~0u);
        for (uint32_t i = 0; i < s.positions.size(); ++i) {
            Vec3 p = s.positions[i];
            // The clamp keeps the cell and its neighbours within int. Far points may then share a
            // cell, but the distance still decides.
            IVec3 cell(glm::floor(glm::clamp(p / distance, -1e9f, 1e9f)));
            into[i] = i;
            // n counts through the offsets from (-1, -1, -1) to (1, 1, 1); 13 is the cell itself.
            for (int n = 0; n < 27; ++n) {
                auto found = newest.find(cell + IVec3(n % 3 - 1, n / 3 % 3 - 1, n / 9 - 1));
                for (uint32_t j = found == newest.end() ? ~0u : found->second; j != ~0u; j = older[j]) {
                    if (j < into[i] && glm::length(s.positions[j] - p) <= distance) into[i] = j;
                }
            }
            // Only vertices that stay are entered, so into leads to its goal in one step. With
            // points at 0, 0.8 and 1.6 and a distance of 1, the second joins the first, and the
            // third stays, being too far from the first.
            if (into[i] == i) {
                auto [place, fresh] = newest.try_emplace(cell, i);
                if (!fresh) older[i] = place->second, place->second = i;
            }
        }
    }
    std::vector<uint32_t> kept;
    kept.reserve(s.indices.size());
    for (size_t i = 0; i + 2 < s.indices.size(); i += 3) {
        uint32_t a = into[s.indices[i]], b = into[s.indices[i + 1]], c = into[s.indices[i + 2]];
        // A triangle with two corners joined has no area left.
        if (a != b && b != c && c != a) kept.insert(kept.end(), {a, b, c});
    }
    s.indices = std::move(kept);
    drop_unused(s);
}

void drop_unused(Surface& s) {
    constexpr uint32_t kNone = ~0u;
    std::vector<uint32_t> place(s.positions.size(), kNone), order;
    auto renumber = [&](std::vector<uint32_t>& indices) {
        for (uint32_t& i : indices) {
            // Numbers are given at first use: the indices 5, 2, 5 become 0, 1, 0, and order holds
            // 5, 2.
            if (place[i] == kNone) place[i] = static_cast<uint32_t>(order.size()), order.push_back(i);
            i = place[i];
        }
    };
    renumber(s.indices);
    // Done after the full triangles, whose vertices thus come first; one that only a level uses is
    // kept as well.
    for (Surface::Level& level : s.levels) renumber(level.indices);
    s.each_channel([&](auto& list, size_t per_vertex) {
        if (list.empty()) return;
        auto old = std::move(list);
        list.clear();
        list.reserve(order.size() * per_vertex);
        for (uint32_t v : order) {
            for (size_t k = 0; k < per_vertex; ++k) list.push_back(old[v * per_vertex + k]);
        }
    });
}

}  // namespace engine
