/*
 * Finds how low and how wide a model is where a plane of constant z cuts it. The walk goes down
 * the tree, multiplying transforms on the way, and gathers the points where triangle edges cross
 * the plane in one shared box. Hidden objects are left out with all below them. The root's own
 * transform isn't applied: the caller's view stands in its place.
 */
#include "game/content/gun_hold.h"

#include "engine/scene/drawable.h"

namespace game {
namespace {

void cut(const Object& object, const Transform& above, float z, float below, Aabb& found) {
    auto* placed = dynamic_cast<const Placed*>(&object);
    if (placed && !placed->visible()) return;
    const Transform at = placed ? above * placed->local() : above;
    if (auto* part = dynamic_cast<const MeshObject*>(&object); part && part->mesh())
        for (const Surface& surface : part->mesh()->surfaces)
            for (size_t i = 0; i + 2 < surface.indices.size(); i += 3)
                for (size_t k = 0; k < 3; ++k) {
                    const Vec3 a = at(surface.positions[surface.indices[i + k]]),
                               b = at(surface.positions[surface.indices[i + (k + 1) % 3]]);
                    // Also keeps the division below from being by zero. For a.z = -0.1, b.z = 0.3
                    // and z = 0, the crossing lies a quarter of the way.
                    if ((a.z < z) == (b.z < z)) continue;
                    const Vec3 there = lerp(a, b, (z - a.z) / (b.z - a.z));
                    if (there.y < below) found.add(there);
                }
    for (const Object* child : object.children()) cut(*child, at, z, below, found);
}

}  // namespace

std::optional<ForeEnd> fore_end_at(const Placed& root, float z, float below, const Transform& seen) {
    Aabb found;
    for (const Object* child : root.children()) cut(*child, seen, z, below, found);
    if (found.empty()) return {};
    return ForeEnd{found.min.y, found.min.x, found.max.x};
}

}  // namespace game
