#pragma once
// Where a player on foot has been, to find the way back, and for how long they have got nowhere.
#include <optional>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class Trail {
public:
    static constexpr float PATIENCE = 5;  // [s] that a player may spend at one place

    // `toward`: nothing when the player has a reason to stay.
    void step(Vec3 here, std::optional<Vec3> toward, float dt);
    void end();                             // to be called when the player has died, or drives
    float waits() const { return waits_; }  // [s] since the pilot got anywhere, though it wanted to
    std::vector<Vec3> back(float way) const;

    struct Halt {
        float time = 0;  // [s]
        Vec3 at{0}, toward{0};
    };
    std::vector<Halt> halts;  // all that took longer than anybody's patience

private:
    std::vector<Vec3> crumbs_;
    Vec3 around_{0}, toward_{0};
    float waits_ = 0;
};

}  // namespace game
