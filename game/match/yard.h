#pragma once
// A walled yard with houses, crates and containers: an arena where the map that a mode asks for does not stand.
#include "game/shared/game_map.h"

namespace game {

class Yard : public GameMap {
public:
    static constexpr float HALF = 34;  // [m]
    Yard();
    Sequence build(MapBuilder& b) override;
};

}  // namespace game
