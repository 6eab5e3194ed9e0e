#pragma once
// While a bullet is being applied, the body that takes it reads the bullet's direction here, to find its zone.
// Damage that such a hit sets off, such as the blast of a car, has no direction: it sets the line to zero meanwhile.
#include "engine/base/math.h"
#include "engine/tree/game.h"

namespace game {
using namespace engine;

class ShotLine {
public:
    explicit ShotLine(Vec3 dir) : before_(current()) { current() = dir; }
    ~ShotLine() { current() = before_; }
    ShotLine(const ShotLine&) = delete;

    static Vec3& current() { return Game::current().state<Held>().dir; }

private:
    struct Held {
        Vec3 dir{0};
    };
    Vec3 before_;
};

}  // namespace game
