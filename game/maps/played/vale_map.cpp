#include "game/maps/played/vale_map.h"

#include "engine/base/log.h"
#include "game/maps/played/build_steps.h"
#include "game/maps/played/land_pictures.h"
#include "game/maps/vale/vale_build.h"
#include "game/shared/water.h"

namespace game {
ValeMap::ValeMap() {
    half = view_half = float(Vale::HALF);
    map_name = "VALE";
    bases = vale_.bases;
    pois = vale_.pois;
}

float ValeMap::terrain_height(Vec3 p) const { return b ? float(b->terrain_height(p)) : 0; }

Sequence ValeMap::build(MapBuilder& builder) {
    b = &builder;
    Water::get() = {};
    ValeBuild build(builder, vale_);
    BuildSteps steps(*this);
    for (const ValeStep& step : VALE_STEPS) {
        steps._step(step.share, step.text);
        co_await engine::frames();
        step.build(build);
    }
    minimap_texture = make_texture("minimapa", relief_picture(vale_, builder, half), true, false);
    if (!vale_.river.exists()) {
        complain("Mapa: nenhum caminho livre para o rio (folga mínima {:.1f} m).",
                 vale_.river.river_bank / 2);
        co_return;
    }
    Water::get() = {float(River::WATER_Y), [this](Vec3 p) { return vale_.is_water(p); }};
}

}  // namespace game
