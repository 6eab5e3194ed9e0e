#pragma once
// Which ground of London is paved, so that no grass grows there.
#include <unordered_set>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

// Calls each(point) at every metre or less of a triangle.
template <class F>
void over_triangle(Vec3 a, Vec3 c, Vec3 d, F each) {
    constexpr int kMost = 200;
    const int n = std::clamp(trunc_i(std::max(glm::distance(a, c), glm::distance(a, d))) + 1, 1, kMost);
    for (int u = 0; u <= n; ++u)
        for (int v = 0; v <= n - u; ++v)
            each(a + (c - a) * (float(u) / float(n)) + (d - a) * (float(v) / float(n)));
}

class LondonPaving {
public:
    static constexpr double LONDON_CELL = 2;  // [m]
    std::vector<Vec3> london_paved_src;       // corners of triangles that wait to be baked

    void _london_paved_bake();                                              // before anybody asks
    bool holds(Vec3 p) const { return london_paved.contains(cell_of(p)); }  // any thread

private:
    static uint64_t cell_of(Vec3 p) {
        return uint64_t(uint32_t(floor_i(p.x / LONDON_CELL))) << 32 | uint32_t(floor_i(p.z / LONDON_CELL));
    }
    std::unordered_set<uint64_t> london_paved;
};

}  // namespace game
