#pragma once
// In deep water the player swims, dives as long as crouch is held, and has air for ten seconds.
#include "engine/tree/object.h"
#include "game/player/activity.h"

namespace game {

class Swim : public Activity {
public:
    explicit Swim(Player& player) : Activity(player, Turn::moving) {}
    bool step(float dt, Vec2 input) override;
    void end() override;
    std::string_view name() const override;
    // Stops whoever falls in from the side, under a parachute or from a rope, as soon as the feet are in the water.
    void brake(float dt);
    // Also for a wounded player who lies in the water. False: the player has drowned, which counts for the `hunter`.
    bool breathe(float dt, Object* hunter);

private:
    bool in_deep_water() const;
    void go_in();
    float wished_rise();  // [m/s]
    void _set_underwater(bool on);
    void splash_along(float dt);

    float drowning_ = 0, stroke_ = 0;  // [s]; how far it is to the next splash, 0 to 1
};

}  // namespace game
