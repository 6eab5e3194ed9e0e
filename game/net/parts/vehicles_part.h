#pragma once
// Vehicles on several machines.
#include "game/net/parts/net_part.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/shared/events.h"

namespace game {

class VehiclesPart : public NetPart {
public:
    using NetPart::NetPart;
    void enter() override;
    void match_loads() override;
    void write(WorldData& world, int whom) override;
    void apply(const WorldData& world) override;
    void send_states(int64_t number) override;
    void take_over(int my_old) override;
    void renumber(int before, int now) override;
    void is_away(int peer, bool for_good) override;
    void hit(const VehicleBody& car, float amount, Vec3 at, Object* attacker, const Damage& damage);

private:
    void number_all();  // on the host, once
    void give_back();   // to players who have returned
    void tell_driver(const DriverChange& change);
    void take_driver(const VehDriver& it, int from);
    void seat(VehicleBody& car, const VehDriver& it);
    void grant(const WantVehicle& it, int from);
    void take_hit(const VehHit& it, int from);
    void tell_health();

    std::vector<int> told_at_rest_;   // by vehicle: states sent since it came to rest
    std::vector<float> told_health_;  // by vehicle
    std::map<int, int> drove_;        // on the host: the vehicle of each player who was away or still is
};

}  // namespace game
