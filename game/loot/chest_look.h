#pragma once
// What chests are made of.
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

struct ChestLook {
    Placed* lid = nullptr;  // the part that moves when it opens; null: there is none
    float open = 0;         // [rad] about its own x
};
ChestLook build_chest_look(Placed& chest, std::string_view kind, bool premium);
// For a crate that came by air; with an angle of 0 the whole crate gives a jolt as it opens.
ChestLook build_crate_look(Placed& crate);
Placed& build_crate_chute(Placed& crate);

}  // namespace game
