#pragma once
// A metal ladder. It tells a player in reach that it can be climbed; the climbing is the player's.
#include "engine/physics/physics.h"

namespace game {
using namespace engine;

class Ladder : public Area {
public:
    static std::unique_ptr<Ladder> make(float height = 6, Color color = {0.35f, 0.36f, 0.38f});

    float height = 6;        // [m]
    Vec3 forward{0, 0, -1};  // the way a climber faces
    void face_as_placed();   // to be called after turning a ladder that has been added
    float top_y() const { return world_position().y + height; }

    void enter() override;
};

}  // namespace game
