#pragma once
// What the interact key works on: doors, ropes, vehicles. They stand in Group::usable; the match offers the player
// the nearest.
#include <string>

#include "engine/base/math.h"

namespace game {

class Fighter;

class Usable {
public:
    virtual ~Usable() = default;
    virtual float usable_dist(const Fighter& by) const = 0;  // infinite while it cannot be used
    // For what no ray from the eye meets; bodies need no answer.
    virtual bool is_looked_at(const engine::Transform& /*eye*/) const { return false; }
    virtual std::string use_label(const Fighter& by) const = 0;
    virtual void use(Fighter& by) = 0;
};

}  // namespace game
