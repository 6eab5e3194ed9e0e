// Between the fights: wounds close or are dressed, and the magazine is filled.
#include <algorithm>

#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/player_rules.h"
#include "game/shared/mode.h"

namespace game {

using P = PlayerRules;

void Bot::recover(float dt) {
    const Mode& mode = Mode::current();
    get_over_hits(dt);
    if (mode.health_regen) {
        if (since_damage > REGEN_DELAY + mode.regen_extra_delay)
            health = std::min(health + REGEN_RATE * dt, max_health);
    } else {
        heal(dt);
    }
    gun_.nade_cd -= dt;
    mind_.timer -= dt;
    if (countdown(gun_.reload, dt)) ammo = def->mag;
    if (gun_.reload <= 0 && ammo <= 0 && def->mag > 0) reload();
}

void Bot::get_over_hits(float dt) {
    constexpr float kCalms = 25;  // [health/s]
    since_damage += dt;
    wounds_.recent = std::max(wounds_.recent - kCalms * dt, 0.0f);
}

bool Bot::is_under_fire() const { return wounds_.recent > 10 && since_threat() < 1.5f; }

void Bot::heal(float dt) {
    wounds_.cover_cd -= dt;
    if (wounds_.heal_t > 0) {
        if (_target) {
            wounds_.heal_t = 0;
        } else if (countdown(wounds_.heal_t, dt)) {
            if (wounds_.plate)
                --plates, armor = std::min(armor + P::PLATE_ARMOR, P::MAX_ARMOR);
            else
                --bandages, health = std::min(health + P::BANDAGE_HEAL, max_health);
        }
        return;
    }
    if (_target || since_damage <= 2) return;
    if (plates > 0 && armor <= P::MAX_ARMOR - P::PLATE_ARMOR)
        wounds_.plate = true, wounds_.heal_t = P::PLATE_TIME;
    else if (bandages > 0 && health < 80 && !wants_cover_to_heal())
        wounds_.plate = false, wounds_.heal_t = P::BANDAGE_TIME;
}

// No bot bandages itself in sight of the enemy who has just shot at it.
bool Bot::wants_cover_to_heal() {
    if (since_threat() >= 12 || _covered_from(threat_.pos)) return false;
    if (mind_.tactic == Tactic::COVER) return !_arrived();
    if (wounds_.cover_cd > 0) return false;
    wounds_.cover_cd = 3;
    return _take_cover(4);
}

}  // namespace game
