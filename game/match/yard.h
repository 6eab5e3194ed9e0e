#pragma once
// A walled yard with houses, crates and containers: an arena where the map that a mode asks for does not stand.
#include "game/shared/game_map.h"

namespace game {

class Yard : public GameMap {
public:
    static constexpr float BLOCK = 68;  // [m]
    explicit Yard(int blocks = 1);      // a side
    Sequence build(MapBuilder& b) override;

private:
    std::vector<Vec3> middles_;  // of the blocks
};

}  // namespace game
