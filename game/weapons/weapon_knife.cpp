// The knife: light strokes with the trigger, heavy ones with the aim.
#include "engine/input/input.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"

namespace game {

void Weapon::_process_knife(float dt, bool may_attack) {
    if (_melee_t > 0) {
        const float hit_at = _melee_total * (1 - (_melee_heavy ? HEAVY_HIT : LIGHT_HIT));  // left then
        const float before = _melee_t;
        const bool over = countdown(_melee_t, dt);
        if (before > hit_at + kCountdownEnd && _melee_t <= hit_at + kCountdownEnd) _knife_hit();
        if (!over) return;
    }
    if (!may_attack || swap_timer > 0 || !is_melee()) return;
    const Input& input = Input::of_current();
    const std::string_view clicked = std::exchange(pull_.due, false) ? pull_.button : "";
    if (input.pressed("fire") || clicked == "fire")
        _start_melee(false);
    else if (input.pressed("ads") || clicked == "ads")
        _start_melee(true);
}

void Weapon::_start_melee(bool heavy) {
    _melee_heavy = heavy;
    _melee_t = _melee_total = heavy ? HEAVY_TIME : LIGHT_TIME;
    _slash_dir = -_slash_dir;
    holder().drop_spawn_shield();
    shot_player_->pitch = luck(0.9f, 1.1f) * (heavy ? 0.8f : 1);
    shot_player_->play();
}

void Weapon::_knife_hit() {
    constexpr float kDeadly = 9999;
    const float damage = _melee_heavy ? def.heavy_damage : def.damage;
    const float from_behind = _melee_heavy ? kDeadly : 2 * def.damage;
    const Damage knife = damage_;  // a kill may put another weapon into the hand
    const MeleeResult stroke = Combat::melee(holder(), camera.world_position(), camera.forward(), def.reach,
                                             damage, from_behind, knife);
    if (!stroke.hit) return;
    const bool flesh = stroke.target && !stroke.result.vehicle;
    strike_player_->sound = Combat::knife_sound(flesh ? "flesh" : "wall");
    strike_player_->pitch = luck(0.9f, stroke.target ? 1.1f : 1.15f);
    strike_player_->play();
    if (stroke.target) {
        hit_player_->play();
        hit_confirmed(stroke.result.killed, stroke.backstab);
        kick.value = 0.05f;
    } else {
        Combat::spawn_impact(world(), stroke.pos, stroke.normal);
        player.shake(0.006f);
    }
}

}  // namespace game
