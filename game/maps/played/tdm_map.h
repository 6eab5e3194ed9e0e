#pragma once
// The arenas of deathmatch, as the match plays them.
#include <memory>

#include "game/maps/arena.h"
#include "game/shared/game_map.h"

namespace game {

class TdmMap : public GameMap {  // the village
public:
    static std::vector<std::string_view> arenas();  // all that this machine can build
    // Needs no files, so that every machine can build it.
    static constexpr std::string_view BUILT_IN[] = {"vila", "galpao"};

    TdmMap();
    Sequence build(MapBuilder& b) override;
    std::string_view ground_surface(Vec3 p) const override;

protected:
    std::span<const ArenaStep> steps;
    virtual void _make_spawns();
    virtual void _make_minimap(const Arena& arena);
    void spawn_grid(double x, double z, double step);  // from -x, -z on, in random order
    void start_build(MapBuilder& b);
};

class TdmGalpao : public TdmMap {
public:
    TdmGalpao();

protected:
    void _make_spawns() override;
    void _make_minimap(const Arena& arena) override;
};

}  // namespace game
