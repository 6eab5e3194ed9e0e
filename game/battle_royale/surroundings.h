#pragma once
// What the player hears and sees of the place on the island where they are: waves near the sea, and the tone of its
// light.
#include <vector>

#include "engine/scene/sound.h"
#include "engine/tree/placed.h"
#include "game/shared/game_map.h"

namespace game {

class Surroundings {
public:
    explicit Surroundings(Placed& match);
    void step(float dt, Vec3 place);

private:
    void look_round(Vec3 place);
    Placed& match_;
    std::vector<MapPlace> places_;
    SoundPlayer* sea_ = nullptr;
    float sea_goal_;     // [dB]
    float look_in_ = 0;  // [s]
};

}  // namespace game
