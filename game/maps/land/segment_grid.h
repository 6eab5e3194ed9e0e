#pragma once
// Finds the pieces of winding lines that lie near a point: for distances to roads and rivers, which a build needs
// ten thousand times.
#include <cmath>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

struct OnSegment {
    double share = 0;     // of the way from a to b
    double distance = 0;  // [m] over the ground
};
inline OnSegment nearest_on_segment(Vec3 p, Vec3 a, Vec3 b) {
    const double x = double(b.x) - a.x, z = double(b.z) - a.z, px = double(p.x) - a.x, pz = double(p.z) - a.z;
    const double t = clamp01((px * x + pz * z) / std::max(x * x + z * z, 1e-4));
    const double dx = px - t * x, dz = pz - t * z;
    return {t, std::sqrt(dx * dx + dz * dz)};
}

class SegmentGrid {
public:
    explicit SegmentGrid(double cell) : cell_(cell) {}

    // `reach`: [m] from which pieces are found, at least.
    void add(int segment, Vec3 a, Vec3 b, double reach) {
        const int x0 = index(std::min(a.x, b.x) - reach), x1 = index(std::max(a.x, b.x) + reach),
                  z0 = index(std::min(a.z, b.z) - reach), z1 = index(std::max(a.z, b.z) + reach);
        for (int x = x0; x <= x1; ++x)
            for (int z = z0; z <= z1; ++z) cells_[key(x, z)].push_back(segment);
    }
    const std::vector<int>& near(Vec3 p) const {
        static const std::vector<int> none;
        const auto found = cells_.find(key(index(p.x), index(p.z)));
        return found == cells_.end() ? none : found->second;
    }

private:
    int index(double metres) const { return floor_i(metres / cell_); }
    static uint64_t key(int x, int z) { return uint64_t(uint32_t(x)) << 32 | uint32_t(z); }
    double cell_;
    std::unordered_map<uint64_t, std::vector<int>> cells_;
};

}  // namespace game
