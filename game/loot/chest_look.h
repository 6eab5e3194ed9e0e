#pragma once
// What chests are made of.
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

struct ChestLook {
    Placed* lid = nullptr;  // what moves when it opens; null: nothing does
    float open = 0;         // [rad] about its own x
};
ChestLook build_chest_look(Placed& chest, std::string_view kind, bool premium);
ChestLook build_crate_look(Placed& crate);  // that came by air. Without an angle all of it gives a jolt
Placed& build_crate_chute(Placed& crate);

}  // namespace game
