#pragma once
// A shooting dummy: it stands or sways, falls when it has taken enough, and soon stands again.
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/shared/damage.h"

namespace game {

class Target : public AnimatedBody, public Damageable {
public:
    static constexpr float MAX_HP = 100;
    static constexpr float HEAD_CENTER = 1.63f;  // [m] above its base
    static constexpr float RESPAWN_TIME = 3;     // [s]
    static constexpr Color BASE_COLOR{0.9f, 0.35f, 0.25f};

    float move_range = 0;     // [m] to either side
    float move_speed = 2.5f;  // [m/s] in the middle of its way
    float hp = MAX_HP;
    bool dead = false;

    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    bool is_alive() const override { return !dead; }
    std::optional<Vec3> get_head_point() const override { return world_position() + Vec3(0, HEAD_CENTER, 0); }

    void enter() override;
    void step(float dt) override;

private:
    void build_look();
    void flash();
    void die();
    void revive();

    Vec3 origin_{0};
    float phase_ = 0;  // [rad] of the sway
    Ref<MeshObject> body_;
    Running flashing_;
};

}  // namespace game
