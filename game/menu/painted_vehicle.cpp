#include "game/menu/painted_vehicle.h"

#include "engine/base/text.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/core/battle_pass.h"

namespace game {
namespace {

bool is_body_paint(const Material* material) {
    if (!material || material->program != "standard") return false;
    const std::string name = to_lower(material->name);
    return name.ends_with("pintura") || name.ends_with("lataria");
}

MaterialPtr painted(const Material& body, const CarPaint& paint, bool glowing) {
    MaterialPtr it = copy_of(body);
    for (std::string_view image : {"albedo_tex", "metallic_tex", "roughness_tex"}) it->unset(image);
    it->set("albedo_color", paint.color);
    it->set("metallic", paint.metal);
    it->set("roughness", paint.rough);
    if (glowing && paint.heat > 0) {
        it->set("emission_color", paint.heat_color);
        it->set("emission_energy", 0.45);
    }
    return it;
}

}  // namespace

std::unique_ptr<Placed> vehicle_model(std::string_view kind, std::string_view paint, bool glowing) {
    const ModelPtr model = load_model("assets/custom/veiculos/" + std::string(kind) + ".glb");
    if (!model) return make<Placed>();
    std::unique_ptr<Placed> it = build_model(*model);
    const CarPaint* colors = BattlePass::CAR_PAINTS.find(paint);
    if (!colors) return it;
    for (MeshObject* part : it->find_all<MeshObject>()) {
        if (!part->mesh()) continue;
        const size_t count = part->mesh()->surfaces.size();
        for (size_t i = 0; i < count; ++i) {
            const MaterialPtr own = part->material_of(i);
            if (!is_body_paint(own.get())) continue;
            part->change().surface_materials.resize(count);
            part->change().surface_materials[i] = painted(*own, *colors, glowing);
        }
    }
    return it;
}

}  // namespace game
