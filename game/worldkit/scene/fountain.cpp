#include "game/worldkit/scene/fountain.h"

#include "engine/scene/drawable.h"
#include "game/content/assets.h"

namespace game {
namespace {

constexpr float kAcross = 7, kSeen = 150, kRuns = 170;  // [m]

MaterialPtr water_look() {
    MaterialPtr it = make_material({0.4f, 0.5f, 0.54f, 0.42f}, 0.06f);  // bluer, it shines under a grey sky
    it->blend = Blend::alpha;
    it->two_sided = true;
    return it;
}

// Names from the model's root down to this part.
std::string path_of(const Object& part, const Object& root) {
    std::string path;
    for (const Object* it = &part; it && it != &root; it = it->parent()) path = it->name + "/" + path;
    return path;
}

}  // namespace

void dress_fountain(Placed& fountain, const Model& model, Vec3 foot) {
    const MaterialPtr stone = Assets::material(MapBuilder::CONCRETE.lightened(0.15f), Pattern::CONCRETE),
                      water = water_look();
    Aabb seen;
    for (MeshObject* part : fountain.find_all<MeshObject>()) {
        const std::string path = path_of(*part, fountain);
        const bool is_stone = path.find("h_1") != std::string::npos;
        if (!is_stone && path.find("hShape") != std::string::npos) {
            part->set_visible(false);
            continue;
        }
        Drawable::Look& look = part->change();
        look.material = is_stone ? stone : water;
        look.shadow = is_stone ? Shadow::on : Shadow::off;
        look.range.end = kSeen;
        Transform at;
        for (const Object* it = part; it && it != &fountain; it = it->parent())
            if (auto* placed = dynamic_cast<const Placed*>(it)) at = placed->local() * at;
        seen.add(part->mesh()->bounds.moved_by(at));
    }
    const Vec3 size = seen.size(), middle = seen.center();
    const float scale = kAcross / std::max({size.x, size.z, 0.01f});
    fountain.set_local({Mat3(scale), foot - Vec3(middle.x, seen.min.y, middle.z) * scale});
    BuiltMap::run_first_clip(fountain, model, kRuns);
}

}  // namespace game
