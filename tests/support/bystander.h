/*
 * Fills in Fighter's overrides with empty bodies, so that tests can create one; a hit reports a
 * default DamageResult.
 */
#pragma once
#include "game/shared/fighter.h"

namespace game {

struct Bystander : Fighter {  // nothing happens to it
    DamageResult take_damage(float, Vec3, Object*, const Damage&) override { return {}; }
    void respawn_at(Vec3) override {}
    void set_inactive() override {}
    void teleport_to(Vec3) override {}
};

}  // namespace game
