/*
 * Turns a weapon's table entry into the Damage that its hits carry, field by field.
 */
#include "game/shared/damage.h"

#include "game/core/tables/weapon_data.h"

namespace game {

Damage damage_of(const WeaponDef& weapon) {
    Damage it;
    it.name = weapon.name;
    // Without a positive peito value dmg stays empty, which tells readers to use the flat damage
    // instead.
    if (weapon.dmg.peito > 0) it.dmg = weapon.dmg;
    it.damage = weapon.damage;
    it.head_mult = weapon.head_mult;
    it.model = weapon.model;
    it.head_kill = weapon.head_kill;
    it.melee = weapon.melee;
    it.penetrate = weapon.penetrate;
    it.silenced = weapon.silenced;
    it.range = weapon.range;
    it.range_near = weapon.range_near;
    it.range_far = weapon.range_far;
    it.min_mult = weapon.min_mult;
    return it;
}

}  // namespace game
