#include "game/worldkit/builder/house_light.h"

#include <algorithm>

#include "game/worldkit/builder/props.h"

namespace game {
namespace {

constexpr double kCeiling = 0.25;  // [m] thick

FloorRect entry_room(const BuildingContext& c) {
    return c.zones.empty() ? FloorRect{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()} : c.zones[0];
}

// What lies between its walls, and a little of them, from the floor to the ceiling.
BuiltHouse box_of(const BuildingContext& c, const FloorRect& room, int storey) {
    // [m] so that the ceiling belongs to the room, and what lies on the roof doesn't.
    constexpr double kBelow = 0.1;
    return {c.world(room.x(), storey * c.storey_height - kBelow, room.z()),
            Vec3(room.width(), c.storey_height, room.depth()), float(c.yaw)};
}

// The middle of the room, or as near to it as walls, stairs and holes in the ceiling allow.
std::optional<FloorPoint> under_lamp(const BuildingContext& c, const FloorRect& room, int storey) {
    constexpr double kRoom = 0.5;  // [m]
    auto in_the_way = [&](const std::vector<Furniture>& all, int on, double x, double z) {
        return std::ranges::any_of(
            all, [&](const Furniture& it) { return it.storey == on && it.rect.grown(kRoom).contains(x, z); });
    };
    for (double aside : {0.0, 0.15, -0.15, 0.3, -0.3})
        for (double along : {0.0, 0.15, -0.15, 0.3, -0.3}) {
            const double x = room.x() + aside * room.width(), z = room.z() + along * room.depth();
            if (!(c.stairs.exists && c.stairs.rect.grown(kRoom).contains(x, z)) &&
                !in_the_way(c.inner_walls, storey, x, z) && !in_the_way(c.gaps, storey + 1, x, z))
                return FloorPoint{x, z};
        }
    return {};
}

}  // namespace

void light_house(BuildingContext& c, int furnished) {
    constexpr int kLitStoreys = 2;
    constexpr double kWall = 0.25;  // [m] from a room's edge into its walls
    const Aabb lamp = c.b.prop_box("luminaria");
    const FloorRect room = entry_room(c),
                    floor = FloorRect{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()};
    // Not as far as the doors in the outer walls, whose edges would shine by night. Stairs that rise from the room are in
    // its light to their top: it would end there as if cut with a knife.
    constexpr double kOuter = 0.08;  // [m]
    const FloorRect most = floor.grown(kOuter), &up = c.stairs.rect;
    FloorRect lit = room.grown(kWall);
    if (c.stairs.exists && lit.overlaps(up))
        lit = {std::min(lit.x0, up.x0), std::min(lit.z0, up.z0), std::max(lit.x1, up.x1),
               std::max(lit.z1, up.z1)};
    lit = {std::max(lit.x0, most.x0), std::max(lit.z0, most.z0), std::min(lit.x1, most.x1),
           std::min(lit.z1, most.z1)};
    const bool somebody_home = c.damage < 0.5 && c.pattern != Pattern::CASTLE &&
                               std::abs(trunc_i(c.base.x * 13.0) * 31 + trunc_i(c.base.z * 7.0)) % 10 < 7;
    for (int f = 0; f < c.storeys; ++f) {
        bool burns = somebody_home && f < kLitStoreys;
        if (burns || f < furnished) {
            const std::optional<FloorPoint> at = under_lamp(c, room, f);
            burns = burns && at;
            const double height =
                (f + 1) * c.storey_height - kCeiling - (lamp.empty() ? 0.35 : lamp.size().y);
            if (at && !lamp.empty()) prop(c.b, "luminaria", c.world(at->x, height, at->z), c.yaw, 1, false);
            if (burns)
                c.b.spots->light_spots.push_back({c.world(at->x, height, at->z), "casa", box_of(c, lit, f)});
        }
        if (c.damage >= 0.6) continue;
        const float range = float(std::clamp(0.8 * c.long_side(), 4.0, 12.0));
        c.b.spots->fill_spots.push_back(
            {c.world(0, (f + 0.62) * c.storey_height, 0), range, box_of(c, most, f)});
    }
}

}  // namespace game
