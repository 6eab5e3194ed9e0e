#pragma once
// The doors of the map, for fighters that press no key: a bot, a car. Whoever makes the doors answers.
#include <vector>

#include "game/shared/events.h"
#include "game/shared/seam.h"

namespace engine {
class Body;
}

namespace game {

class Doors : public Seam<Doors> {
public:
    static constexpr float DOOR_THROUGH = 0.6f;  // share of a bullet's damage that passes a leaf

    virtual ~Doors() = default;
    // Opens the closed doors whose middle lies within reach. They swing away from that fighter.
    virtual void open_near(Vec3 /*where*/, float /*reach*/, Fighter& /*by*/) {}
    // To be called in each step of a car, which only a closed door stops: one that swung into the street would wreck
    // it.
    virtual void give_way(const Body& /*car*/) {}
    virtual void move(const DoorMove&) {}  // as another machine tells
    virtual std::vector<DoorMove> open_ones() const { return {}; }
    virtual void open_these(const std::vector<DoorMove>&) {}  // and shuts all others
};

}  // namespace game
