#pragma once
// Small planes that each bring a crate of rare gear. One at a time is on its way, and the maps show where its crate
// will come down. Each machine flies them by itself; the host drops the crates.
#include <vector>

#include "game/battle_royale/flight.h"
#include "game/battle_royale/storm.h"
#include "game/shared/chest.h"
#include "game/shared/navigation.h"

namespace game {

class SupplyFlights {
public:
    static constexpr float SUPPLY_SPEED = 30, HEIGHT = 0.8f * Flight::HEIGHT;  // [m/s], [m]
    static constexpr float APART = 60;                                         // [m] from crate to crate

    static void warm();  // makes the model ahead, so that the first plane holds up no frame

    // Chooses a target over the next circle, away from where earlier crates came down.
    SupplyFlight plan(const Storm::Circle& next, const Navigation& ways, Rng& rng) const;
    void add(Placed& parent, const SupplyFlight& flight);
    void step(float dt);
    bool flying() const;

    std::vector<Vec3> due() const;  // where a plane has come to its target and still has its crate
    void released(Vec3 target);
    static ChestRecord crate_for(Vec3 target);  // the crate as it leaves the plane

    void show(RoyaleView& view) const;

private:
    struct Trip : SupplyFlight {
        Ref<Placed> plane;
        bool has_crate = true;
        float past() const { return glm::dot(plane->position() - target, dir); }  // [m] beyond the target
    };
    std::vector<Trip> trips_;
};

}  // namespace game
