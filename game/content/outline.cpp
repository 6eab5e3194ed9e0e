#include "game/content/outline.h"

#include "engine/base/cache.h"
#include "engine/scene/drawable.h"

namespace game {
namespace {

constexpr float kSeen = 15;        // [m]
constexpr float kSeams = 0.0005f;  // [m] between corners that are one

const MaterialPtr& line() {
    static const MaterialPtr made = [] {
        auto it = std::make_shared<Material>();
        it->program = "outline";
        return it;
    }();
    return made;
}

// Closed, smooth and inside out: its far side looks out all round the mesh.
MeshPtr hull_of(const MeshPtr& mesh) {
    static Cache<const Mesh*, MeshPtr> hulls{Lifetime::run};
    return hulls.get(
        mesh.get(),
        [&] {
            Surface hull;
            for (const Surface& part : mesh->surfaces) {
                const auto first = uint32_t(hull.positions.size());
                hull.positions.insert(hull.positions.end(), part.positions.begin(), part.positions.end());
                for (uint32_t index : part.indices) hull.indices.push_back(first + index);
            }
            weld(hull, kSeams);
            make_normals(hull);
            for (size_t i = 0; i + 2 < hull.indices.size(); i += 3)
                std::swap(hull.indices[i], hull.indices[i + 1]);
            return make_mesh(std::move(hull), mesh->name + " outline");
        },
        mesh);
}

}  // namespace

void add_outline(Placed& thing) {
    for (MeshObject* part : thing.find_all<MeshObject>()) {
        if (!part->mesh() || part->skin()) continue;
        MeshObject& rim = part->add<MeshObject>(hull_of(part->mesh()));
        rim.change().material = line();
        rim.change().shadow = Shadow::off;
        rim.change().range.end = kSeen;
    }
}

}  // namespace game
