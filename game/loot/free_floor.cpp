/*
 * Draws random points and keeps the first that passes the tests for water, slope and obstacles; a
 * search that runs out of tries returns nothing, and the caller has to cope with that. Searches
 * for things mostly go through the navigation mesh, and the search for chests builds on one of
 * them, looks for a wall and lets _chest_fits decide. That test knows of earlier chests only
 * through taken(), which the searches don't call themselves, so it must be called for each chest
 * placed before the next is sought.
 */
#include "game/loot/free_floor.h"

#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/shared/navigation.h"
#include "game/shared/water.h"
#include "game/shared/world_items.h"
#include "game/worldkit/door.h"

namespace game {
namespace {

// A cell must be no smaller than the gap, since only the cells next to a chest's own are searched
// for others.
constexpr float kCell = 8, kChestGap = 2.5f;  // [m]

PhysicsWorld& world() { return PhysicsWorld::of_current(); }
Vec3 direction(float angle) { return {std::cos(angle), 0, std::sin(angle)}; }
Vec3 somewhere_in(Vec3 center, float r) {
    const float angle = luck(0, 2 * kPi);
    // The root spreads the points evenly over the area: a draw of 0.25 gives half the radius, and
    // that inner circle holds a quarter of the area.
    return center + direction(angle) * (std::sqrt(luck(0, 1)) * r);
}
// The count must be above 0, as it is a divisor.
int one_of(int count) { return int(Game::current().fx_rng.u32() % uint32_t(count)); }

}  // namespace

// --- floors ------------------------------------------------------------------------------------------------

Vec3 FreeFloor::_settle(Vec3 point) {
    // Without a floor from 0.8 m above to 2 m below, the point comes back unchanged, so the result
    // is no proof of a floor.
    const Hit floor = world().ray(point + 0.8f * kUp, point - 2.0f * kUp);
    return floor ? floor.point : point;
}

bool FreeFloor::_is_dry(Vec3 p) const {
    const Water& water = Water::get();
    if (p.y > water.water_y + 0.25f) return true;
    // Ground that is low but not under water counts as dry, so the map is asked just below the
    // surface, and then the extra test if one is set.
    const Vec3 below(p.x, water.water_y - 0.3f, p.z);
    return !map_.is_water(below) && !(water.water_test && water.water_test(below));
}

std::optional<Vec3> FreeFloor::_loot_spot(Vec3 center, float r) const {
    for (int i = 0; i < 8; ++i) {
        const Vec3 point = Navigation::current().nav_closest(somewhere_in(center, r));
        // The settled point serves the water test alone; what is returned is the point on the
        // navigation mesh.
        if (_is_dry(_settle(point))) return point;
    }
    return {};  // no chest in the sea
}

FreeFloor::Houses FreeFloor::_buildings_in(Vec3 center, float r) const {
    Houses found;
    for (const BuiltHouse& it : houses_)
        if (flat_distance(it.base, center) <= r) found.push_back(&it);
    return found;
}

static Vec3 at_house(const BuiltHouse& house) {
    constexpr float kBeside = 1.1f, kAbove = 0.4f;  // [m]
    const float w = house.size.x, d = house.size.z;
    Vec3 local;
    // 72 in 100 land inside. The rest go 1.1 m outside a wall: for a house 10 m wide and 8 m deep,
    // side 1 gives z = -5.1 and x within 4.2 of the middle.
    if (luck(0, 1) < 0.72f) {
        const float x = luck(-0.34f, 0.34f);
        local = {x * w, kAbove, luck(-0.34f, 0.34f) * d};
    } else {
        const int side = one_of(4);
        const float along = luck(-0.42f, 0.42f), out = side % 2 ? -1.0f : 1.0f;
        local = side < 2 ? Vec3(along * w, kAbove, out * (d / 2 + kBeside))
                         : Vec3(out * (w / 2 + kBeside), kAbove, along * d);
    }
    return house.base + from_yaw(house.yaw) * local;
}

std::optional<Vec3> FreeFloor::_loot_group_spot(Vec3 center, float r, const Houses& houses) const {
    constexpr float kFarOff = 3.5f;  // [m]
    for (int i = 0; i < 8; ++i) {
        const Vec3 wished = houses.empty() ? somewhere_in(center, 0.55f * r)
                                           : at_house(*houses[size_t(one_of(int(houses.size())))]);
        const Vec3 point = Navigation::current().nav_closest(wished);
        // The nearest walkable point may be far off, say outside a house that can't be entered;
        // beyond 3.5 m another try is made.
        if (_is_dry(point) && flat_distance(point, wished) <= kFarOff) return point;
    }
    return {};
}

std::optional<Vec3> FreeFloor::_ground_point_near(Vec3 center, float r) const {
    constexpr float kLevel = 0.9f, kOnRoof = 1.5f;
    for (int i = 0; i < 14; ++i) {
        Vec3 p = somewhere_in(center, 0.85f * r);
        p.y = map_.terrain_height(p);
        // The ray starts 40 m up and so meets a roof before the ground. With terrain at 10 m, a
        // hit at 13 is refused and one at 10.3 passes.
        const Hit hit = world().ray(p + 40.0f * kUp, p - 3.0f * kUp);
        if (hit && hit.normal.y >= kLevel && hit.point.y <= p.y + kOnRoof && _is_dry(hit.point))
            return hit.point + 0.05f * kUp;
    }
    return {};
}

// --- chests ------------------------------------------------------------------------------------------------

FreeFloor::Cell FreeFloor::cell_of(Vec3 p) {
    // Rounding down keeps cells even across zero: x = -0.5 belongs to cell -1, where a plain cast
    // would give 0.
    return {int(std::floor(p.x / kCell)), int(std::floor(p.z / kCell))};
}

std::optional<Vec3> FreeFloor::_chest_fits(Vec3 point, float yaw) const {
    constexpr float kLevel = 0.85f, kDoorGap = 2, kThingGap = 0.75f;
    static const ShapePtr room = box_shape({1, 0.6f, 0.62f});
    const Hit floor = world().ray(point + 0.9f * kUp, point - 0.8f * kUp);
    if (!floor || floor.normal.y < kLevel) return {};
    const Vec3 f = floor.point;
    if (!_is_dry(f)) return {};
    // The room is tested raised by 0.4 m, so that the floor itself doesn't count as an obstacle.
    if (world().overlaps(*room, {from_yaw(yaw), f + 0.4f * kUp},
                         {.mask = collision::world | collision::doors}) ||
        !WorldItems::current().near(f, kThingGap).empty())
        return {};
    const Cell cell = cell_of(f);
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) {
            const auto others = chests_.find({cell.first + x, cell.second + z});
            if (others != chests_.end() && std::ranges::any_of(others->second, [&](Vec3 other) {
                    return glm::distance(other, f) < kChestGap;
                }))
                return {};
        }
    for (const Door* door : Door::near(f, 3))
        if (glm::distance(door->center(), f + kUp) < kDoorGap) return {};
    return f;
}

std::optional<ChestPlace> FreeFloor::_wall_spot(Vec3 center, float r) const {
    constexpr float kReach = 3, kOff = 0.46f;  // [m] to the wall, and from it to the chest's middle
    for (int i = 0; i < 30; ++i) {
        const std::optional<Vec3> spot = _loot_spot(center, r);
        // Eight draws have already failed here, so the circle is taken to be all water and the
        // search ends.
        if (!spot) return {};
        const Vec3 from = _settle(*spot) + 0.5f * kUp;
        for (int k = 0; k < 8; ++k) {
            const float angle = float(k) * kPi / 4 + luck(0, 0.3f);
            const Hit wall = world().ray(from, from + kReach * Vec3(std::sin(angle), 0, std::cos(angle)));
            // Slopes and ceilings are no walls to stand against.
            if (!wall || std::abs(wall.normal.y) > 0.3f) continue;
            const Vec3 out = normalise(flat(wall.normal));
            // Turns the chest's front away from the wall: a wall facing +x gives a yaw of 90
            // degrees.
            const float yaw = std::atan2(out.x, out.z);
            if (const auto floor = _chest_fits(wall.point + kOff * out - 0.5f * kUp, yaw))
                return ChestPlace{*floor, yaw};
        }
    }
    return {};
}

}  // namespace game
