#pragma once
// A small world to walk through.
#include "engine/physics/physics.h"
#include "tools/gallery/walker.h"

namespace engine {

struct Course {
    Game game;
    Game::Use use{game};
    PhysicsWorld& world = game.state<PhysicsWorld>();

    StaticBody& box(Vec3 size, Vec3 center, Vec3 turned = Vec3(0)) {
        StaticBody& body = game.root().add<StaticBody>();
        body.add_shape(box_shape(size), {from_euler(turned), center});
        return body;
    }
    StaticBody& floor() { return box({200, 1, 200}, {0, -0.5f, 0}); }  // its top at 0
    // Rises toward -z from the line z at height 0; its upper end is level with the box behind it.
    void ramp(float degrees, float z, float rise = 3) {
        // 1 m of the ramp lies below the ground.
        float angle = radians(degrees), length = rise / std::sin(angle) + 1;
        Vec3 along{0, std::sin(angle), -std::cos(angle)}, out{0, std::cos(angle), std::sin(angle)};
        box({6, 1, length}, Vec3(0, 0, z) + along * (length / 2 - 1) - out * 0.5f, {angle, 0, 0});
        box({6, 1, 10}, {0, rise - 0.5f, z - rise / std::tan(angle) - 5});
    }
};

inline void run(Course& c, float seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) c.game.turn(kStep);
}

using gallery::Walker;

}  // namespace engine
