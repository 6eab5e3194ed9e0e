#pragma once
// Sends a car along lines over a map, such as its roads, or a player on foot, and says where they get no further. If
// one stands still for some seconds, it is put down a little farther on.
#include "game/shared/game_map.h"
#include "game/vehicles/vehicle.h"

namespace gallery {
using namespace engine;

class RoadTrial : public Placed {
public:
    RoadTrial(const game::GameMap& map, std::vector<game::RoadLine> lines, bool on_foot);
    void enter() override;
    void step(float dt) override;

private:
    struct Trip {
        int road = 0;
        float begins = 0;  // [s] one after the other, so that they don't meet where roads do
        double along = 0;  // [m]
        float still = 0;   // [s]
        Vec3 before{0};
        Ref<Placed> who = {};
        bool over = false;
    };
    void set_out(Trip& trip);
    void go_on(Trip& trip, float dt);

    const game::GameMap& map_;
    std::vector<game::RoadLine> lines_;
    bool on_foot_;
    float time_ = 0;
    std::vector<Trip> trips_;
    int stuck_ = 0, left_ = 0;
};

}  // namespace gallery
