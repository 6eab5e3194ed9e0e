#pragma once
// The doors of the map, for those who have no hands to try them: whoever makes the doors answers.
#include "game/shared/seam.h"

namespace engine {
class Body;
}

namespace game {

class Fighter;

class Doors : public Seam<Doors> {
public:
    static constexpr float DOOR_THROUGH = 0.6f;  // share of a bullet's damage that passes a leaf

    virtual ~Doors() = default;
    // Opens the closed ones whose middle lies within reach, away from him.
    virtual void open_near(Vec3 /*where*/, float /*reach*/, Fighter& /*by*/) {}
    // A car stops at a closed door alone: one that swings into the street would wreck it. In each of its steps.
    virtual void give_way(const Body& /*car*/) {}
};

}  // namespace game
