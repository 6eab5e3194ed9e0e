#include "game/worldkit/scene/bevelled_box.h"

namespace game {
using namespace engine;

namespace {

constexpr Vec3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};

struct Box {
    Surface it;
    uint32_t inner[3][2]
                  [8];  // the vertex of a face (by axis and side) at a corner (a bit for each positive axis)

    void face(Vec3 half, float bevel, Vec3 right, Vec3 down, std::vector<uint32_t>& plain) {
        const Vec3 out = glm::cross(down, right);
        const int axis = out.x != 0 ? 0 : out.y != 0 ? 1 : 2;
        auto corners = [&](Vec3 reach) {
            const uint32_t first = uint32_t(it.positions.size());
            for (Vec2 at : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
                const Vec3 corner = out + right * at.x + down * at.y;
                it.positions.push_back(corner * (reach + glm::abs(out) * (half - reach)));
                it.normals.push_back(out);
                it.tangents.emplace_back(right, 1);
                it.uv.push_back(at * 0.5f + 0.5f);
            }
            return first;
        };
        const uint32_t first = corners(half - bevel);
        for (uint32_t i = 0; i < 4; ++i) {
            const Vec3 p = it.positions[first + i];
            inner[axis][out[axis] > 0][(p.x > 0) | (p.y > 0) << 1 | (p.z > 0) << 2] = first + i;
        }
        it.add_triangle(first, first + 1, first + 2);
        it.add_triangle(first, first + 2, first + 3);
        const uint32_t outer = corners(half);
        plain.insert(plain.end(), {outer, outer + 1, outer + 2, outer, outer + 2, outer + 3});
    }

    void outward(uint32_t a, uint32_t b, uint32_t c) {  // whichever way round they are given
        const Vec3 pa = it.positions[a], across = glm::cross(it.positions[b] - pa, it.positions[c] - pa);
        glm::dot(across, pa) > 0 ? it.add_triangle(a, c, b) : it.add_triangle(a, b, c);
    }
};

}  // namespace

Surface bevelled_box(Vec3 size, float bevel) {
    Box box;
    std::vector<uint32_t> plain;
    constexpr size_t kCorners = 48, kIndices = 132;
    box.it.positions.reserve(kCorners), box.it.normals.reserve(kCorners), box.it.tangents.reserve(kCorners);
    box.it.uv.reserve(kCorners), box.it.indices.reserve(kIndices), plain.reserve(36);
    const Vec3 half = size * 0.5f;
    for (auto [right, down] : {std::pair{X, -Y}, std::pair{-X, -Y}, std::pair{-Z, -Y}, std::pair{Z, -Y},
                               std::pair{X, Z}, std::pair{X, -Z}})
        box.face(half, bevel, right, down, plain);
    // Between the faces of two axes along the third, then where all three meet.
    for (int a = 0; a < 3; ++a) {
        const int b = (a + 1) % 3, along = (a + 2) % 3;
        for (int corner = 0; corner < 8; ++corner) {
            if (corner >> along & 1) continue;
            const int other = corner | 1 << along;
            const auto& of_a = box.inner[a][corner >> a & 1];
            const auto& of_b = box.inner[b][corner >> b & 1];
            box.outward(of_a[corner], of_a[other], of_b[other]);
            box.outward(of_a[corner], of_b[other], of_b[corner]);
        }
    }
    for (int corner = 0; corner < 8; ++corner)
        box.outward(box.inner[0][corner & 1][corner], box.inner[1][corner >> 1 & 1][corner],
                    box.inner[2][corner >> 2 & 1][corner]);
    constexpr float kSticksOut = 0.7f;  // of the bevel: the plain edge over the cut one
    box.it.levels.push_back({bevel * kSticksOut, std::move(plain)});
    return std::move(box.it);
}

}  // namespace game
