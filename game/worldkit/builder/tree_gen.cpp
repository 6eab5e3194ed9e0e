#include "game/worldkit/builder/tree_gen.h"

#include <map>
#include <mutex>

#include "engine/base/exact.h"

namespace game {
namespace {

// A cone with its point up, or a trunk that grows thinner.
void add_cone(MapMesh& mesh, double y, double height, double below, double above, int sides) {
    uint32_t first = static_cast<uint32_t>(mesh.positions.size());
    for (int i = 0; i <= sides; ++i) {
        double angle = 2 * kPi * i / sides, x = exact::cos(angle), z = exact::sin(angle);
        Vec3 normal = normalise(Vec3(x * height, below - above, z * height));
        mesh.positions.insert(mesh.positions.end(),
                              {Vec3(x * below, y, z * below), Vec3(x * above, y + height, z * above)});
        mesh.normals.insert(mesh.normals.end(), 2, normal);
        float u = static_cast<float>(i) / static_cast<float>(sides);
        mesh.uv.insert(mesh.uv.end(), {Vec2(u, 1), Vec2(u, 0)});
        if (i == 0) continue;
        uint32_t a = first + static_cast<uint32_t>(i - 1) * 2;
        mesh.indices.insert(mesh.indices.end(), {a, a + 2, a + 1, a + 2, a + 3, a + 1});
    }
}

TreeModel grow(std::string_view kind, int variant) {
    TreeModel it;
    const double tall = (kind == "arbusto" ? 1.5 : kind == "alta" ? 9 : 7) * (0.9 + 0.05 * variant);
    if (kind != "arbusto") add_cone(it.bark, -0.3, tall * 0.9, 0.22, 0.05, 7);
    if (!TreeGen::is_bare(kind)) {
        const double wide = kind == "arbusto" ? 1 : kind == "alta" ? 0.9 : 2.1;
        const int tiers = kind == "arbusto" ? 2 : 4;
        const double low = kind == "arbusto" ? 0 : tall * 0.2;
        for (int i = 0; i < tiers; ++i) {
            double t = double(i) / tiers;
            add_cone(it.leaves, low + (tall - low) * t * 0.85, (tall - low) * 0.45, wide * (1 - 0.7 * t), 0,
                     9);
        }
    }
    for (const MapMesh* mesh : {&it.bark, &it.leaves})
        for (Vec3 p : mesh->positions) it.bounds.add(p);
    return it;
}

}  // namespace

std::string TreeGen::model_name(std::string_view kind, uint32_t number) {
    return "_tree_" + std::string(kind) + "_" + std::to_string(number % VARIANTS);
}

std::string_view TreeGen::kind_of(std::string_view model) {
    model.remove_prefix(std::string_view("_tree_").size());
    return model.substr(0, model.find('_'));
}

bool TreeGen::is_burned(std::string_view kind) { return kind == "queimada" || kind == "queimado"; }
bool TreeGen::is_bare(std::string_view kind) { return is_burned(kind) || kind == "seco" || kind == "seca"; }

const TreeModel& TreeGen::info(std::string_view model) {
    static std::mutex lock;
    static std::map<std::string, TreeModel, std::less<>> models;
    std::scoped_lock hold(lock);
    auto found = models.find(model);
    if (found == models.end()) found = models.emplace(model, grow(kind_of(model), model.back() - '0')).first;
    return found->second;
}

}  // namespace game
