#pragma once
// Rectangles of a building's floor plan: x across its width, z across its depth, the front door at +z.
#include <algorithm>
#include <cmath>

namespace game {

struct FloorPoint {
    double x = 0, z = 0;  // [m]
};

struct FloorRect {
    double x0 = 0, z0 = 0, x1 = 0, z1 = 0;  // [m]

    static FloorRect around(double x, double z, double width, double depth) {
        return {x - width / 2, z - depth / 2, x + width / 2, z + depth / 2};
    }
    bool empty() const { return x1 <= x0 || z1 <= z0; }
    double width() const { return x1 - x0; }
    double depth() const { return z1 - z0; }
    double x() const { return (x0 + x1) / 2; }  // of its centre
    double z() const { return (z0 + z1) / 2; }
    bool contains(double px, double pz) const { return px >= x0 && px < x1 && pz >= z0 && pz < z1; }
    bool encloses(const FloorRect& r) const { return r.x0 >= x0 && r.x1 <= x1 && r.z0 >= z0 && r.z1 <= z1; }
    // Edges that touch don't count.
    bool overlaps(const FloorRect& r) const { return x0 < r.x1 && r.x0 < x1 && z0 < r.z1 && r.z0 < z1; }
    FloorRect grown(double by) const { return {x0 - by, z0 - by, x1 + by, z1 + by}; }
};

}  // namespace game
