/*
 * Keeps the scene's list of vehicles, which a body joins on entering and leaves on leaving, and
 * reports changes of driver, lights and wreckage through Events.
 */
#include "game/shared/vehicle.h"

#include "game/shared/events.h"
#include "game/shared/fighter.h"

namespace game {
namespace {

struct AllVehicles {
    std::vector<VehicleBody*> vehicles;
};
std::vector<VehicleBody*>& registry() { return Game::current().scene_state<AllVehicles>().vehicles; }

}  // namespace

const std::vector<VehicleBody*>& VehicleBody::all() { return registry(); }

void VehicleBody::enter() {
    RigidBody::enter();
    registry().push_back(this);
}

void VehicleBody::leave() {
    std::erase(registry(), this);
    RigidBody::leave();
}

bool VehicleBody::may_board(const Fighter& who) const {
    return alive && !driver && !drowned() && who.alive && !who.downed && !who.vehicle && !who.is_skydiving();
}

// The old driver stays in a Ref, as `driver` is overwritten before the event names both. The
// controls return to rest, so nobody inherits a pressed throttle.
void VehicleBody::set_driver(Fighter* who) {
    const Ref<Fighter> before = driver;
    if (before) ignore(*before, false);
    if (who) ignore(*who);  // at once, since a step may pass before the driver's body stops colliding
    driver = who;
    throttle = steer = 0;
    handbrake = false;
    Events::current().driver_changed({*this, who, before.get()});
}

void VehicleBody::set_lights(bool on) {
    if (std::exchange(lights_on, on) != on) Events::current().lights_switched(*this);
}

// `alive` falls first, so may_board() already refuses while the driver gets out.
void VehicleBody::_destroy() {
    alive = false;
    if (driver) driver->exit_vehicle(true);
    Events::current().vehicle_destroyed(*this);
}

}  // namespace game
