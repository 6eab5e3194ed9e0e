#include "game/vehicles/dented_mesh.h"

#include <map>
#include <tuple>

namespace game {
namespace {

using Spot = std::tuple<float, float, float>;
Spot spot(Vec3 p) { return {p.x, p.y, p.z}; }

// What lights it turns with the sheet: by as much as the triangles round each point have turned.
void turn_normals(Surface& surface, const std::vector<Vec3>& before, const std::vector<bool>& moved) {
    struct Around {
        Vec3 before{0}, after{0};
    };
    std::map<Spot, Around> points;  // one for all vertices of a place
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3) {
        const uint32_t* t = &surface.indices[i];
        if (!moved[t[0]] && !moved[t[1]] && !moved[t[2]]) continue;
        auto face = [&](const std::vector<Vec3>& p) {
            return glm::cross(p[t[2]] - p[t[0]], p[t[1]] - p[t[0]]);
        };
        const Vec3 was = face(before), is = face(surface.positions);
        for (int k = 0; k < 3; ++k) {
            Around& it = points[spot(before[t[k]])];
            it.before += was, it.after += is;
        }
    }
    for (size_t i = 0; i < surface.normals.size(); ++i)
        if (const auto it = points.find(spot(before[i])); it != points.end()) {
            const Vec3 turned =
                surface.normals[i] + normalise(it->second.after) - normalise(it->second.before);
            if (glm::length(turned) > 0.1f) surface.normals[i] = normalise(turned);
        }
}

}  // namespace

MeshPtr dented(const Mesh& mesh, const Blow& blow) {
    if (!mesh.bounds.grown(blow.radius).contains(blow.at)) return nullptr;
    auto made = std::make_shared<Mesh>(mesh);
    bool any = false;
    for (Surface& surface : made->surfaces) {
        const std::vector<Vec3> before = surface.positions;
        std::vector<bool> moved(before.size());
        bool here = false;
        for (size_t i = 0; i < before.size(); ++i) {
            const Vec3 p = before[i];
            const float distance = glm::distance(p, blow.at);
            if (distance >= blow.radius) continue;
            const float near = 1 - distance / blow.radius;
            const float crumpled = 0.8f + 0.4f * std::sin(37 * p.x + 53 * p.z);
            surface.positions[i] += normalise(blow.inward - p) * (blow.depth * near * near * crumpled);
            moved[i] = here = true;
        }
        if (here) turn_normals(surface, before, moved);
        any = any || here;
    }
    if (!any) return nullptr;
    made->update_bounds();
    return made;
}

}  // namespace game
