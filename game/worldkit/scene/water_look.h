#pragma once
#include "engine/data/material.h"

namespace game {

// How the surface of water looks: a flat mesh at the water's level. The sea has longer waves and more foam.
inline engine::MaterialPtr water_material(bool sea) {
    auto it = std::make_shared<engine::Material>();
    it->name = "agua";
    it->program = "water";
    it->priority = -1;       // spray and smoke over it are drawn later, however far its middle is
    it->soft_depth = 0.03f;  // it asks how deep the ground lies, too
    it->set("sea", sea);
    return it;
}

}  // namespace game
