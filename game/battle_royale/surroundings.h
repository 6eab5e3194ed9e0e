#pragma once
// What the player hears and sees of the place on the island where they are: birds, waves near the sea, and the tone of
// its light.
#include <vector>

#include "engine/scene/sound.h"
#include "engine/tree/placed.h"
#include "game/shared/game_map.h"

namespace game {

class Surroundings {
public:
    explicit Surroundings(Placed& match);
    void begin();  // with the match
    void step(float dt, Vec3 place);

private:
    struct Loop {
        SoundPlayer* player = nullptr;
        float goal = 0;  // [dB]
    };
    void look_round(Vec3 place);
    void listen(Vec3 place);
    Placed& match_;
    std::vector<MapPlace> places_;
    Loop birds_, sea_;
    float birds_near_ = 0;  // [dB] as loud as they are on the ground
    float look_in_ = 0;     // [s]
};

}  // namespace game
