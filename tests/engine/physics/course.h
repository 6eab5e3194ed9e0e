#pragma once
// A small world to walk through, and a walker who keeps to the player's rules: 55 m/s2 toward the wished
// speed, gravity off the floor, up steps of 0.38 m.
#include <vector>

#include "engine/physics/physics.h"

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
        float angle = radians(degrees),
              length = rise / std::sin(angle) + 1;  // 1 m of it lies below the ground
        Vec3 along{0, std::sin(angle), -std::cos(angle)}, out{0, std::cos(angle), std::sin(angle)};
        box({6, 1, length}, Vec3(0, 0, z) + along * (length / 2 - 1) - out * 0.5f, {angle, 0, 0});
        box({6, 1, 10}, {0, rise - 0.5f, z - rise / std::tan(angle) - 5});
    }
};

class Walker : public CharacterBody {
public:
    Walker() { set_layers(1, 9); }
    Vec3 direction{0, 0, -1};
    float speed = 4;
    bool jumps = false;
    int step_ups = 0;

    struct Moment {
        Vec3 at, velocity;
        bool on_floor;
        float lifted;  // by a step-up, which the view smooths
    };
    std::vector<Moment> track;

    void step(float dt) override {
        bool was_on_floor = is_on_floor();
        if (!was_on_floor) velocity.y -= 15 * dt;
        Vec3 wished = direction * speed;
        if (was_on_floor) {
            Vec3 now = toward(flat(velocity), wished, 55 * dt);
            velocity.x = now.x, velocity.z = now.z;
        }
        if (jumps && was_on_floor) velocity.y = 5, jumps = false;
        Vec3 from = world_position(), way = flat(velocity) * dt;
        move(dt);
        float lifted = was_on_floor ? step_up(from, way, 0.38f) : 0;
        if (lifted > 0) ++step_ups;
        track.push_back({world_position(), velocity, is_on_floor(), lifted});
    }
};

}  // namespace engine
