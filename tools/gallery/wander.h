#pragma once
// Lets the real player loose on a map with random keys. Each new bout begins where an earlier one has been: rather
// where no way back is known yet, and where few have begun. Places that are never left again are traps, and it also
// finds holes and roofs that nobody thought of. Minutes of play take seconds without a display:
//
//     WANDER=600 motion ilha_wander --after 610 >/dev/null
#include <functional>
#include <map>

#include "engine/base/rng.h"
#include "game/player/player.h"

namespace gallery {
using namespace engine;

class Wander : public Object {
public:
    // `homes`: open ground, from which one gets everywhere. `ground` tells its height [m] at a point.
    Wander(game::Player& player, std::vector<Vec3> homes, std::function<double(Vec3)> ground, float seconds);
    void begin_at_too(Vec3 feet) { spot_at(feet); }  // no way back is known from there yet
    double too_high = 7;                             // [m] over the ground from which a player is reported
    void step(float dt) override;

private:
    struct Spot {
        Vec3 at{0};
        int begun = 0;      // bouts from here
        bool home = false;  // a way back from here is known
        std::vector<int> from = {};
    };
    int spot_at(Vec3 feet);
    void mark_home(int spot);
    void begin_bout();
    void press_keys();
    void tell() const;

    game::Player& player_;
    std::function<double(Vec3)> ground_;
    float left_;  // [s]
    std::vector<Spot> spots_;
    std::map<std::array<int, 3>, int> numbers_;
    Rng rng_{20261019};
    int now_ = -1, steps_ = 0;
    std::vector<int> trail_;    // of this bout
    std::vector<Vec3> fallen_;  // out of the world, or under the ground
};

}  // namespace gallery
