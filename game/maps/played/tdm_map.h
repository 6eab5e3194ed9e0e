#pragma once
// The arenas of deathmatch, as the match plays them.
#include <memory>

#include "game/maps/arena.h"
#include "game/shared/game_map.h"

namespace game {

class TdmMap : public GameMap {  // the village
public:
    TdmMap();
    Sequence build(MapBuilder& b) override;

protected:
    std::span<const ArenaStep> steps;
    virtual void _make_spawns();
    virtual void _make_minimap(const Arena& arena);
    void spawn_grid(double x, double z, double step);  // from -x, -z on, in random order
};

class TdmGalpao : public TdmMap {
public:
    TdmGalpao();

protected:
    void _make_spawns() override;
    void _make_minimap(const Arena& arena) override;
};

}  // namespace game
