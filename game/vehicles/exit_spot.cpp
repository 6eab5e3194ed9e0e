#include "game/vehicles/exit_spot.h"

#include <optional>

#include "game/player/body/player_rules.h"
#include "game/shared/bodies.h"
#include "game/shared/water.h"

namespace game {

Vec3 exit_spot(const VehicleBody& car, const Fighter& who) {
    // [m] that the ground may lie below; [m] that the driver steps down
    constexpr float kDeep = 40, kStepsDown = 3;
    PhysicsWorld& world = PhysicsWorld::of_current();
    const Body* both[] = {&car, &who};
    const Query others{.mask = collision::world, .without = both};
    const ShapePtr standing = capsule_shape(PlayerRules::RADIUS + 0.05f, PlayerRules::STAND_HEIGHT);
    const auto up = [](float by) { return Vec3(0, by, 0); };

    const Vec3 door = car.fit.exit, other_door{-door.x, door.y, door.z}, behind{0, 0, car.fit.box.z / 2 + 1};
    const Vec3 close{car.fit.box.x / 2 + PlayerRules::RADIUS + 0.1f, door.y, door.z};  // in a garage
    const Vec3 ways[] = {door,        other_door,
                         behind,      -behind,
                         door * 1.6f, {-1.6f * door.x, door.y, door.z},
                         close,       {-close.x, close.y, close.z}};
    const Vec3 seat = car.seat_transform().origin + up(0.3f);
    std::optional<Vec3> falls;
    const float afloat = Water::get().water_y - PlayerRules::SWIM_FEET;
    for (Vec3 way : ways) {
        Vec3 place = car.world()(way);
        if (world.ray(seat, place + up(0.3f), others)) continue;  // through a wall
        // The floor onto which the driver steps, not that of a bridge above.
        const Hit ceiling = world.ray(place + up(0.3f), place + up(2), others);
        const Vec3 top = ceiling ? ceiling.point - up(0.05f) : place + up(2);
        const Hit ground = world.ray(top, place - up(kDeep), others);
        const bool wet =  // and not on the bottom of the lake
            (!ground || ground.point.y < afloat) && Water::in_water({place.x, afloat, place.z});
        if (!wet && !ground) continue;
        const float floor = wet ? afloat : ground.point.y + 0.05f;
        const bool steps_out = place.y < floor + kStepsDown;
        if (steps_out) place.y = floor;
        if (world.overlaps(*standing, {Mat3(1), place + up(0.92f)}, {.mask = collision::world, .self = &who}))
            continue;
        if (steps_out) return place;
        if (!falls) falls = place;
    }
    if (falls) return *falls;  // the car is in the air, and so is the driver
    return car.world_position() + up(car.fit.box.y + car.fit.box_y + 0.6f);
}

}  // namespace game
