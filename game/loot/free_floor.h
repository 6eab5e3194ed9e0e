#pragma once
// Finds room for a thing or a chest: on dry, level floor that people can get to. The places are random, from the
// game's fx_rng.
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "game/shared/game_map.h"
#include "game/worldkit/builder/map_records.h"

namespace game {

struct ChestPlace {
    Vec3 pos{0};  // on the floor
    float yaw = 0;
};

class FreeFloor {
public:
    FreeFloor(const GameMap& map, std::span<const BuiltHouse> houses) : map_(map), houses_(houses) {}

    static Vec3 _settle(Vec3 point);  // onto the floor below
    bool _is_dry(Vec3 point) const;
    Vec3 _dry_or(Vec3 point, Vec3 otherwise) const { return _is_dry(point) ? point : otherwise; }

    // --- for things ----------------------------------------------------------------------------------------
    using Houses = std::vector<const BuiltHouse*>;
    Houses _buildings_in(Vec3 center, float r) const;
    std::optional<Vec3> _loot_spot(Vec3 center, float r) const;  // anywhere in the circle
    // In one of the houses there, or before its walls; without houses round the middle.
    std::optional<Vec3> _loot_group_spot(Vec3 center, float r, const Houses& houses) const;
    std::optional<Vec3> _ground_point_near(Vec3 center, float r) const;  // under the open sky

    // --- for chests ----------------------------------------------------------------------------------------
    // The floor under the point; none on slopes, in doorways, against walls, beside another chest, or on top of
    // things.
    std::optional<Vec3> _chest_fits(Vec3 point, float yaw) const;
    std::optional<ChestPlace> _wall_spot(Vec3 center, float r) const;  // with a wall behind it
    void taken(Vec3 floor) { chests_[cell_of(floor)].push_back(floor); }

private:
    using Cell = std::pair<int, int>;
    static Cell cell_of(Vec3 p);
    const GameMap& map_;
    std::span<const BuiltHouse> houses_;
    std::map<Cell, std::vector<Vec3>> chests_;
};

}  // namespace game
