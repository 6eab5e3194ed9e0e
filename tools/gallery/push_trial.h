#pragma once
// Lets the player run into whatever stands on a map, or climb up it, and says where the view trembles: where the eyes
// are jolted one way and back from step to step. Minutes of play take seconds without a display.
#include <functional>
#include <string>

#include "engine/base/rng.h"
#include "game/player/player.h"
#include "game/shared/mode.h"

namespace gallery {
using namespace engine;

class PushTrial : public Object {
public:
    struct Start {
        Vec3 feet{0};
        float yaw = 0;
    };
    // `climbs`: with the jump key held, where battle royale lets hands hold.
    PushTrial(game::Player& player, std::vector<Start> starts, bool climbs);
    void step(float dt) override;

private:
    struct Bout {
        int held = 0;      // steps in which the player hardly got on
        int trembles = 0;  // steps in which the eyes were jolted back
        int changes = 0;   // of climbing and not climbing
        float most = 0;    // [m]
    };
    void begin();
    void end();
    void tell() const;

    struct Rocks : game::Mode {
        Rocks() { wall_climb = true; }
    } mode_;
    game::Player& player_;
    std::vector<Start> starts_;
    bool climbs_;
    size_t now_ = 0;
    int steps_ = 0;
    std::vector<Vec3> eyes_;  // of this bout
    bool was_climbing_ = false;
    Bout bout_;
    std::vector<Bout> bouts_;
};

// `count` points round the given ones, each before something that hands can hold, or anywhere.
std::vector<PushTrial::Start> push_starts(const std::vector<Vec3>& homes,
                                          const std::function<double(Vec3)>& ground, float spread,
                                          bool climbs, int count);

}  // namespace gallery
