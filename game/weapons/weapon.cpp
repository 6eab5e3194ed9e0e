// Creation, and the order of a step.
#include "game/weapons/weapon.h"

#include "engine/base/prof.h"
#include "engine/input/input.h"
#include "game/core/sound/sfx.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"

namespace game {
namespace {

SoundPlayer& player_of(Object& parent, float volume_db, int voices, SoundPtr sound = {}) {
    auto made = make<SoundPlayer>();
    made->sound = std::move(sound);
    made->volume_db = volume_db;
    made->most_voices = voices;
    return parent.add(std::move(made));
}

bool held(std::string_view action) { return Input::of_current().pressed(action); }
bool just(std::string_view action) { return Input::of_current().just_pressed(action); }

}  // namespace

void Weapon::enter() {
    if (shot_player_) return;  // it has only changed its place
    hit_confirmed.connect(*this, [this](bool killed, bool) { streak += killed; });
    shot_player_ = &player_of(*this, -9, 6);
    SoundPtr recorded = Sfx::stream("abate/hitmarker");
    hit_player_ = &player_of(*this, recorded ? -9.1f : -13.1f, 4, recorded ? recorded : Combat::tick_sound());
    strike_player_ = &player_of(*this, -6, 1);
    fx_player_ = &player_of(*this, -8, 3);
    zoom_player_ = &player_of(*this, -10, 1, Sfx::stream("armas/luneta_zoom"));
    if (!slots[1]) {
        reset_grenades();
        give_weapon("pistola");
    }
}

void Weapon::step(float dt) {
    ProfScope prof("arma");
    _physics_weapon(dt);
}

void Weapon::frame(float dt) {
    kick.advance(0, 420, 30, dt);
    _update_barrel_smoke(dt);
    _update_breath(dt);
}

void Weapon::_physics_weapon(float dt) {
    run_timers(dt);
    if (puppet) return _puppet_physics(dt);

    const bool active = is_active();
    if (active) hand_keys();
    const bool wants_aim = active && is_gun() && held("ads") && !sprints_or_climbs();
    aim(wants_aim ? 1 : 0, wants_aim, dt);
    if (!held("fire")) fire_hold = false;
    const bool may_attack = active && !player.move_frozen && !fire_hold;
    if (active) start_inspection();
    mind_buttons(may_attack, dt);

    if (is_melee())
        _process_knife(dt, may_attack);
    else if (is_holding_grenade())
        _process_nade(dt, may_attack);
    else if (reloading)
        run_reload(dt);
    else if (active && swap_timer <= 0)
        process_gun(may_attack);

    if (!held("fire") && fire_cooldown < -0.12f) shots_fired = 0;  // the burst is over
    run_inspection(active, dt);
    bloom = toward(bloom, 0, 0.08f * dt);
}

bool Weapon::is_active() const {
    const Fighter& f = holder();
    return player.can_act() && !f.downed && !f.is_skydiving() && !player.is_healing() && !f.swimming &&
           !f.vehicle;
}

bool Weapon::sprints_or_climbs() const {
    return player.is_sprinting || holder().state == MoveState::MANTLING;
}

void Weapon::run_timers(float dt) {
    fire_cooldown -= dt;
    for (std::optional<GunSlot>& gun : slots)
        if (gun) gun->pause -= dt;
    countdown(swap_timer, dt);
    run_throw(dt);
    countdown(_flash_timer, dt);
    if (sprints_or_climbs())
        sprint_block = player.is_tac_sprinting ? TAC_SPRINT_TO_FIRE : SPRINT_TO_FIRE;
    else
        countdown(sprint_block, dt);
}

void Weapon::hand_keys() {
    if (just("weapon_1"))
        switch_to(0);
    else if (just("weapon_2"))
        switch_to(1);
    else if (just("weapon_3"))
        switch_to(KNIFE);
    else if (just("grenade"))
        select_grenades();
    if (just("reload") && is_gun() && !reloading) reload_due_ = true;
}

// --- looking the weapon over -------------------------------------------------------------------------------

void Weapon::start_inspection() {
    if (just("inspect") && !is_holding_grenade() && !reloading && swap_timer <= 0 && inspect_t <= 0 &&
        ads < 0.1f)
        inspect_t = INSPECT_TIME;
}

void Weapon::run_inspection(bool active, float dt) {
    if (inspect_t <= 0) return;
    if (!active || is_holding_grenade() || reloading || swap_timer > 0 || ads > 0.1f || player.is_sprinting ||
        held("fire")) {
        inspect_t = 0;
        return;
    }
    constexpr float kCheck = INSPECT_TIME * (1 - 0.87f);  // left when the magazine is pushed home
    const float before = inspect_t;
    countdown(inspect_t, dt);
    if (model && before > kCheck && inspect_t <= kCheck) model->mark(HandMark::inspect_check);
}

// --- following a watched bot -------------------------------------------------------------------------------

void Weapon::_puppet_physics(float dt) {
    float most = WeaponData::optic_zoom(optic) >= CLOSED_SCOPE_ZOOM ? 0.65f : 1;  // never through the tube
    aim(is_gun() && !player.is_sprinting ? std::min(puppet_ads, most) : 0, false, dt);
    if (reloading) run_reload(dt);
    if (fire_cooldown < -0.3f) shots_fired = 0;
    bloom = toward(bloom, 0, 0.08f * dt);
}

// --- small things ------------------------------------------------------------------------------------------

void Weapon::_play_fx(SoundPtr sound, float volume_db, float pitch) {
    if (!sound || !fx_player_) return;
    fx_player_->sound = std::move(sound);
    fx_player_->volume_db = volume_db;
    fx_player_->pitch = pitch * luck(0.97f, 1.03f);
    fx_player_->play();
}

void Weapon::add_sway(Vec2 motion) {
    if (model) model->add_sway(motion);
}

}  // namespace game
