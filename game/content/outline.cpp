#include "game/content/outline.h"

#include <array>
#include <map>

#include "engine/base/cache.h"

namespace game {
namespace {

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

// Joins corners that are one, and adds up the normals that they had there.
class Hull {
public:
    void add(const Surface& part) {
        std::vector<uint32_t> at;
        at.reserve(part.positions.size());
        for (size_t i = 0; i < part.positions.size(); ++i) {
            at.push_back(corner(part.positions[i]));
            if (i < part.normals.size()) made_.normals[at[i]] += part.normals[i];
        }
        for (size_t i = 0; i + 2 < part.indices.size(); i += 3) {
            const uint32_t a = at[part.indices[i]], b = at[part.indices[i + 1]], c = at[part.indices[i + 2]];
            if (a != b && b != c && c != a) made_.add_triangle(b, a, c);  // inside out
        }
    }
    Surface take() {
        for (Vec3& it : made_.normals) it = normalise(it);
        return std::move(made_);
    }

private:
    uint32_t corner(Vec3 p) {
        constexpr float kSeams = 0.0005f;  // [m] between corners that are one
        const glm::i64vec3 cell(glm::round(p / kSeams));
        const auto [it, is_new] =
            corners_.try_emplace({cell.x, cell.y, cell.z}, uint32_t(made_.positions.size()));
        if (is_new) made_.positions.push_back(p), made_.normals.emplace_back(0);
        return it->second;
    }
    Surface made_;
    std::map<std::array<int64_t, 3>, uint32_t> corners_;
};

// Closed, smooth and inside out: its far side looks out all round the mesh.
MeshPtr hull_of(const MeshPtr& mesh) {
    static Cache<const Mesh*, MeshPtr> hulls{Lifetime::run};
    return hulls.get(
        mesh.get(),
        [&] {
            Hull hull;
            for (const Surface& part : mesh->surfaces) hull.add(part);
            Surface whole = hull.take();
            make_levels(whole);
            // The line is hardly wider than a pixel: it must not change by as much as the thing itself may.
            constexpr float kStricter = 8;
            for (Surface::Level& level : whole.levels) level.error *= kStricter;
            return make_mesh(std::move(whole), mesh->name + " outline");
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
