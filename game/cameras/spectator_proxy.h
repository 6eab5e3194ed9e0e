#pragma once
// Holds the weapon that a camera shows in place of a watched fighter: it goes where the fighter goes and does what
// the fighter does, as far as a weapon asks. It hurts nobody and nobody can hurt it.
#include "game/shared/weapon_holder.h"

namespace game {

class SpectatorProxy : public Fighter, public WeaponHolder {
public:
    SpectatorProxy();
    void follow(const Doing& doing, int of_team, Vec3 feet, float dt);

    Fighter& fighter() override { return *this; }
    Placed& head() override { return *head_; }
    bool can_act() const override { return alive; }
    bool _pressed(std::string_view) const override { return false; }
    bool is_puppet() const override { return true; }

    DamageResult take_damage(float, Vec3, Object*, const Damage&) override { return {}; }
    void respawn_at(Vec3) override {}
    void set_inactive() override {}
    void teleport_to(Vec3) override {}
    void enter() override;

private:
    Placed* head_ = nullptr;
    bool placed_ = false;
};

}  // namespace game
