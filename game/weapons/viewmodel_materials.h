#pragma once
// Everything in first person has its own form of each material: no shadow of the world falls on it, and patterns
// stay on the thing while it moves.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class ViewmodelMaterials {
public:
    static constexpr DrawLayers LAYER = draw_layers::weapon;
    static constexpr std::string_view VM_SHADER = "surface_vm", SKIN_VM_SHADER = "skin_arma_vm",
                                      GUN_VM_SHADER = "arma_vm";

    static void put_on(Placed& root);  // for all drawables below, which go to the weapon's layer
    // The same one each time, while the source is there.
    static MaterialPtr _vm_material(const MaterialPtr& material);
    static size_t kept();  // how many are kept
};

}  // namespace game
