#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/tree/placed.h"

namespace game {
using namespace engine;

// A "carro" or "jetski" in one of BattlePass::CAR_PAINTS, for the menu; an unknown paint leaves its own
// colours. `glowing` lights hot paints. An empty object where the model is missing.
std::unique_ptr<Placed> vehicle_model(std::string_view kind, std::string_view paint, bool glowing = false);

std::string vehicle_file(std::string_view kind);  // the file of its model

}  // namespace game
