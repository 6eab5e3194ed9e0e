#include "game/content/outline.h"

#include "engine/base/cache.h"

namespace game {
namespace {

constexpr float kSeams = 0.0005f;  // [m] between corners that are one

MaterialPtr line(const Rim& rim) {
    using Key = std::array<float, 4>;
    static Cache<Key, MaterialPtr> lines{Lifetime::run};
    return lines.get({rim.color.r, rim.color.g, rim.color.b, rim.width}, [&] {
        auto it = std::make_shared<Material>();
        it->program = "outline";
        it->set("line_color", rim.color);
        it->set("width", rim.width);
        return it;
    });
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

MeshObject& add_outline(MeshObject& part, const Rim& rim) {
    auto made = make<MeshObject>(hull_of(part.mesh()));
    made->name = OUTLINE_NAME;
    Drawable::Look& look = made->change();
    look.material = line(rim);
    look.shadow = Shadow::off;
    look.range.end = rim.seen;
    return part.add(std::move(made));
}

void add_outline(Placed& thing) {
    for (MeshObject* part : thing.find_all<MeshObject>())
        if (part->mesh() && !part->skin()) add_outline(*part);
}

void make_outline_ahead(const MeshPtr& mesh) { hull_of(mesh); }

}  // namespace game
