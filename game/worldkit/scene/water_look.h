#pragma once
#include "engine/data/material.h"

namespace game {

// How the surface of water looks: a flat mesh at the water's level. The sea has longer waves and more foam. Its
// program fades it out at the shore, since `soft_depth` would draw every second row of far shallows without water.
inline engine::MaterialPtr water_material(bool sea) {
    auto it = std::make_shared<engine::Material>();
    it->name = "agua";
    it->program = "water";
    it->priority = -1;  // spray and smoke over the water are drawn after it, however far its middle is
    it->set("sea", sea);
    return it;
}

}  // namespace game
