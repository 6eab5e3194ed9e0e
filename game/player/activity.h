#pragma once
// Something that takes the player's whole step until it ends: a ladder, a rope, water, the fall from a plane, a car.
// Each is a class with a header and a source of its own, which hold all its state; player.cpp lists them.
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

class Player;

class Activity {
public:
    // When it is asked in a step. first: before anything else, even while the player is out of play. busy: once
    // wounds and lights are seen to. moving: as the player sets out to move.
    enum class Turn : uint8_t { first, busy, moving };

    Activity(Player& player, Turn turn) : turn(turn), me(player) {}
    virtual ~Activity() = default;
    const Turn turn;

    virtual bool step(float dt, Vec2 input) = 0;  // true: it took the step; `input` only while moving
    virtual void end() = 0;  // ends it for any reason; is also called while it is not under way
    virtual std::string_view name() const = 0;  // as shown on the screen; empty while it is not under way
    // True: it has placed the camera, which otherwise looks out of the player's eyes.
    virtual bool place_camera(float /*dt*/) { return false; }

protected:
    Player& me;
};

}  // namespace game
