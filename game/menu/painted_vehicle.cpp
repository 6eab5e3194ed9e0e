#include "game/menu/painted_vehicle.h"

#include "engine/scene/resources.h"
#include "game/core/career/battle_pass.h"
#include "game/vehicles/body_paint.h"

namespace game {

std::string vehicle_file(std::string_view kind) {
    return "assets/custom/veiculos/" + std::string(kind) + ".glb";
}

std::unique_ptr<Placed> vehicle_model(std::string_view kind, std::string_view paint, bool glowing) {
    const ModelPtr model = load_model(vehicle_file(kind));
    if (!model) return make<Placed>();
    std::unique_ptr<Placed> it = build_model(*model);
    const CarPaint* colors = BattlePass::CAR_PAINTS.find(paint);
    if (!colors) return it;
    for (const MaterialPtr& part : paint_body(*it, {colors->color, colors->metal, colors->rough, true})) {
        if (!glowing || colors->heat <= 0) continue;
        part->set("emission_color", colors->heat_color);
        part->set("emission_energy", 0.45);
    }
    return it;
}

}  // namespace game
