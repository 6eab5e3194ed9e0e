#include "game/maps/played/island_map.h"

#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/maps/island/sea.h"
#include "game/maps/island/steps.h"
#include "game/maps/played/build_steps.h"
#include "game/maps/played/island_images.h"
#include "game/maps/played/land_pictures.h"
#include "game/shared/water.h"

namespace game {

IslandMap::IslandMap() : island_(read_island_images()) {
    half = view_half = float(island_.half);
    map_name = "VALE";
    bases = island_.bases;
    pois = island_.pois;
}

float IslandMap::terrain_height(Vec3 p) const { return b ? float(b->terrain_height(p)) : 0; }

Sequence IslandMap::build(MapBuilder& builder) {
    b = &builder;
    builder.each = Jobs::each;
    Water::get() = {};
    IslandBuild build(builder, island_);
    BuildSteps told(*this);
    for (const IslandStep& step : island_steps(island_)) {
        told._step(step.share, step.text);
        co_await engine::frames();
        step.build(build);
        if (minimap_texture) continue;  // the ground is there now
        minimap_texture =
            make_texture("minimapa", relief_picture(island_, builder, island_.minimap_half()), true, false);
        Graphics::of_current().set_global(
            "coast_sand", make_texture("areia", sand_picture(island_, builder.ground), false, false));
    }
    say("abrigos de estrada: {}", island_.shelters.size());
    say("onibus: {}, paradas: {}, rodoviarias: {}", build.counted.buses, build.counted.stops,
        build.counted.stations);
    say("cordas verticais: {} (de {} predios altos)", build.counted.ropes, builder.zip_roofs.size());
    found = std::move(build.found);
    Water::get() = {float(Island::WATER_Y), [this](Vec3 p) { return island_.is_water(p); }};
}

// Nobody swims from then on. The map still says where water is, so that no loot comes to lie there.
void IslandMap::freeze_water() {
    Graphics::of_current().set_global("water_ice", 1.0f);
    Water::get().water_test = {};
    MapMesh ice = ice_of(island_, *b);
    if (ice.indices.empty()) return;
    const size_t above = ice.indices.size();
    for (size_t i = 0; i < above; i += 3)  // and for who comes from below
        ice.indices.insert(ice.indices.end(), {ice.indices[i], ice.indices[i + 2], ice.indices[i + 1]});
    auto body = make<StaticBody>();
    body->name = "Gelo";
    body->surface = "neve";
    body->set_layers(MapBuilder::SOLID_LAYER | MapBuilder::BULLET_LAYER, 0);
    body->add_shape(triangle_shape(std::move(ice.positions), std::move(ice.indices)));
    Game::current().scene()->add(std::move(body));
}

}  // namespace game
