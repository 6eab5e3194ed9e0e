#include "game/match/night_lights.h"

#include "engine/scene/light.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

struct Lamp {
    Color color;
    float energy, range, attenuation;
};
constexpr Lamp kStreet{{1, 0.78f, 0.48f}, 6, 17, 1.4f}, kCandle{{1, 0.5f, 0.2f}, 2.6f, 7, 1},
    kHouse{{1, 0.8f, 0.55f}, 4, 8, 1};
constexpr float kThroughWindows = 0.6f;

}  // namespace

void setup_night_lights(Placed& root, int max_lights) {
    auto glow = std::make_shared<Material>();
    glow->set("albedo_color", Color{1, 0.85f, 0.55f});
    glow->unshaded = true;
    const MeshPtr bulb = make_mesh(sphere_surface(0.16f));
    for (const LightSpot& spot : BuiltMap::last_spots().light_spots) {
        if (max_lights-- <= 0) break;
        const bool lanterns = spot.kind == "lanternas";  // their glass shines by the light between them
        const Lamp& lamp = lanterns || spot.kind == "poste" ? kStreet
                           : spot.kind == "vela"            ? kCandle
                                                            : kHouse;
        PointLight& light = root.add<PointLight>();
        light.color = lamp.color;
        light.energy = lamp.energy;
        light.range = lamp.range;
        light.attenuation = lamp.attenuation;
        light.fade_begin = 110;
        light.fade_length = 30;
        light.set_position(spot.pos);
        BuiltMap::keep_in(spot.house, light, kThroughWindows);
        if (spot.kind != "poste") continue;
        MeshObject& it = root.add<MeshObject>(bulb);
        it.change().material = glow;
        it.change().shadow = Shadow::off;
        it.set_position(spot.pos);
    }
}

}  // namespace game
