#pragma once
// A walker who keeps to the player's rules on foot. It remembers its way, for pictures and tests.
#include <vector>

#include "engine/physics/physics.h"
#include "game/player/body/player_rules.h"

namespace gallery {

using namespace engine;

class Walker : public CharacterBody {
public:
    using Rules = game::PlayerRules;
    Walker() { set_layers(1, 9); }
    Vec3 direction{0, 0, -1};
    float speed = Rules::WALK_SPEED;
    bool jumps = false;  // once, from the floor
    int step_ups = 0;

    struct Moment {
        Vec3 at, velocity;
        bool on_floor;
        float lifted;  // by a step-up, which the view smooths
    };
    std::vector<Moment> track;

    void step(float dt) override {
        bool was_on_floor = is_on_floor();
        if (!was_on_floor) velocity.y -= Rules::GRAVITY * dt;
        if (was_on_floor) {
            Vec3 now = toward(flat(velocity), direction * speed, Rules::GROUND_ACCEL * dt);
            velocity.x = now.x, velocity.z = now.z;
        }
        if (jumps && was_on_floor) velocity.y = Rules::JUMP_VELOCITY, jumps = false;
        Vec3 from = world_position(), way = flat(velocity) * dt;
        move(dt);
        float lifted = was_on_floor ? step_up(from, way, Rules::STEP_MAX) : 0;
        if (lifted > 0) ++step_ups;
        track.push_back({world_position(), velocity, is_on_floor(), lifted});
    }
};

}  // namespace gallery
