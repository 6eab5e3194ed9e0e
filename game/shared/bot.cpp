/*
 * Carries a plain bot from hit to return: damage drains its health, at zero the body goes inactive
 * and the mode hears of the kill, and a respawn restores both.
 */
#include "game/shared/bot.h"

#include <algorithm>

#include "game/core/tables/weapon_data.h"
#include "game/shared/mode.h"

namespace game {

bool BotSoldier::has_primary() const {
    return !weapon_id.empty() && WeaponData::get_def(weapon_id).slot == 0;
}

DamageResult BotSoldier::take_damage(float amount, Vec3, Object* attacker, const Damage& damage) {
    if (!alive) return {};
    // With 5 health left, a non-lethal hit of 20 leaves 1; any other leaves 0, which counts as
    // killed.
    health = std::max(health - amount, damage.non_lethal ? 1.0f : 0.0f);
    since_damage = 0;
    DamageResult result{.hurt = true,
                        .killed = health <= 0,
                        .headshot = damage.force_zone == Zone::cabeca,
                        .zone = damage.force_zone == Zone::none ? Zone::peito : damage.force_zone};
    if (!result.killed) return result;
    // Comes before on_kill, so that a respawn from within it is not undone here.
    set_inactive();
    Mode::current().on_kill(attacker, *this, result.headshot, damage.name);
    return result;
}

void BotSoldier::respawn_at(Vec3 place) {
    teleport_to(place);
    alive = true;
    downed = false;
    health = max_health;
    set_collides(true);
}

void BotSoldier::set_inactive() {
    alive = downed = false;
    set_collides(false);
}

}  // namespace game
