#pragma once
// Something that takes the player's whole step until it ends: a ladder, a rope, water, the fall from a plane,
// a car. Each is a class with a header and a source of its own, which hold all its state; player.cpp lists
// them.
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class Player;

class Activity {
public:
    // When it is asked in a step: before anything else, even while he is out of play; once wounds and lights
    // are seen to; or as he sets out to move.
    enum class Turn : uint8_t { first, busy, moving };

    Activity(Player& player, Turn turn) : turn(turn), me(player) {}
    virtual ~Activity() = default;
    const Turn turn;

    virtual bool step(float dt, Vec2 input) = 0;  // true: it took the step; `input` only while moving
    virtual void end() = 0;                       // whoever ends it, and also while it is not under way
    virtual std::string_view name() const = 0;    // as shown; empty while it is not under way
    // True: this frame's picture is not from his eyes.
    virtual bool place_camera(float /*dt*/) { return false; }

protected:
    Player& me;
};

}  // namespace game
