#pragma once
// Whether one gets there on one's own feet, not only by the mesh.
#include "engine/nav/nav.h"
#include "tools/gallery/walker.h"

namespace engine {

// How far from `to` a soldier's capsule ends [m] that follows the mesh's way for a minute and a half.
inline float left_on_foot(Placed& world, const NavMesh& mesh, Vec3 from, Vec3 to) {
    const std::vector<Vec3> way = mesh.path(from, to);
    if (way.empty()) return kInfinity;
    gallery::Walker& walker = world.add<gallery::Walker>();
    walker.set_position(way.front() + Vec3(0, 0.1f, 0));
    size_t next = 0;
    for (int step = 0; step < 60 * 90 && next < way.size(); ++step) {
        const Vec3 ahead = way[next] - walker.world_position();
        if (glm::length(flat(ahead)) < 0.2f) {
            ++next;
            continue;
        }
        walker.direction = normalise(flat(ahead));
        world.game().turn(kStep);
    }
    const float left = glm::distance(walker.world_position(), to);
    walker.free_now();
    return left;
}

}  // namespace engine
