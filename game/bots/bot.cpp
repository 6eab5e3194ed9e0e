// Creation, the order of a bot's step, and how often it takes one.
#include "game/bots/bot.h"

#include <algorithm>

#include "engine/base/prof.h"
#include "engine/scene/graphics.h"
#include "game/bots/bot_pace.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"

namespace game {

Bot::Bot() {
    display_name = "Bot";
    weapon_id = "ak47", optic = "?";
    def = &WeaponData::get_def(weapon_id);
    set_layers(collision::world, collision::world | collision::doors);
    snap_down = 0.3f;
}

const BotHabits& Bot::habits() const { return Mode::current().bot_habits; }

void Bot::set_level(int to) {
    Rng& rng = Game::current().fx_rng;
    level = std::clamp(to, 0, 2);
    skill = clamp01(LEVEL_SKILL[level] + float(rng.real(-0.12, 0.12)));
    damage_factor = base_damage_mult = LEVEL_DAMAGE[level];
}

void Bot::random_level() { set_level(Game::current().fx_rng.whole(0, 2)); }

void Bot::enter() {
    BotSoldier::enter();
    join(Group::damageable);
    base_damage_mult = damage_factor;

    head_box = &add<AnimatedBody>();
    head_box->set_independent(true);
    head_box->set_layers(collision::bullets, 0);
    head_box->add_shape(sphere_shape(Combat::HEAD_RADIUS + 0.02f));
    head_box->owner_body = this;

    _audio = &add<SoundPlayer3D>();
    _audio->set_position({0, 1.3f, 0});
    _audio->reference_distance = 12, _audio->largest_distance = 320;
    _audio->most_voices = 2;

    if (Mode::current().state == Mode::State::LOADING) warm_guns();
    dress();
    set_weapon(weapon_id, optic, gun_skin);
    _think_timer = luck(0, THINK_INTERVAL);
    lane_ = luck(0, 1);
    _lod_tick = BotPace::of_current().next_phase();
    _scr_tick = _lod_tick % BotPace::SCREEN_CHECK_TICKS;
    mind_.last_pos = feet();
    driving.choose_habits();
    head_box->set_world_position(head_center());
}

// --- the step ----------------------------------------------------------------------------------------------

void Bot::step(float dt) {
    ProfScope prof("bots_total");
    live(dt);
    show_doing();
    set_height(shape_of(*this).height);
    lay_body();
}

void Bot::live(float dt) {
    place_head_box();
    if (puppet) return replica.step(dt);
    if (is_skydiving()) return sky_drop.step(dt);
    if (vehicle) return driving._drive(dt);
    choose_rate();
    if (!takes_turn(dt)) return;
    ProfScope prof("bots");
    body_update(dt);
}

void Bot::place_head_box() {
    constexpr float kMoved = 0.005f;  // [m]
    const bool on = alive && !is_skydiving() && (collides() || vehicle);
    if (head_box->collides() != on) head_box->set_collides(on);
    if (!on || (_lod_tick + 1) % _lod_div != 0) return;
    const Vec3 head = head_center();
    if (glm::distance(head, head_box->world_position()) > kMoved) head_box->set_world_position(head);
}

// The farther all people are, the fewer steps a bot takes, each with the time that was summed up.
void Bot::choose_rate() {
    const float d2 = spectated ? 0 : Mode::current().nearest_human_dist2(feet());
    int divisor = 1;
    if (alive) {
        divisor = BotPace::of_current().divisor(d2);
        if (++_scr_tick >= BotPace::SCREEN_CHECK_TICKS) {
            _scr_tick = 0;
            // Without a display nothing is ever out of sight.
            const Graphics& graphics = Graphics::of_current();
            _scr_on =
                !Graphics::has_display() || !graphics.camera || graphics.in_view(feet() + Vec3(0, 1, 0));
        }
        if (divisor > 1 && divisor < 16 && !_scr_on && !_target && !spectated) divisor *= 2;
    }
    set_rate(divisor, d2);
}

void Bot::set_rate(int divisor, float d2) {
    ProfScope prof("bots_lod");
    body->set_throws_shadow(d2 <
                            (body->throws_shadow() ? 256.0f : 196.0f));  // on within 14 m, off beyond 16 m
    const bool near = d2 < BotPace::SKEL_MOD_DIST * BotPace::SKEL_MOD_DIST;
    const bool by_hand = divisor > 1 || !Graphics::has_display();
    body->set_thinned(by_hand, !by_hand || (_scr_on && near && body->visible()));
    _lod_div = divisor;
    anim_seen_ = _scr_on && d2 < BotPace::SKEL_ANIM_DIST * BotPace::SKEL_ANIM_DIST;
}

bool Bot::takes_turn(float& dt) {
    _lod_acc += dt;
    if (++_lod_tick % _lod_div != 0) {
        if (alive && _scr_on && _lod_div <= 4) body->glide(in_own_space(velocity) * _lod_acc);
        return false;
    }
    body->glide(Vec3(0));
    dt = std::exchange(_lod_acc, 0.0f);
    advance_clips(dt);
    return true;
}

// Where nobody looks, the pose only matters for hits, and a few updates a second are enough.
void Bot::advance_clips(float dt) {
    constexpr float kMostPending = 1, kUnseen = 1.0f / 15;  // [s]
    _anim_acc = std::min(_anim_acc + dt, kMostPending);
    if (!body->thinned())
        _anim_acc = 0;
    else if (anim_seen_ && (_anim_acc > kUnseen || Graphics::has_display()))
        body->advance(std::exchange(_anim_acc, 0.0f));
}

void Bot::show_doing() {
    if (puppet) return;  // the machine that plays it has told these
    is_aiming = aims() || is_firing();
    is_working = time < busy_until_;
    reloading = gun_.reload > 0;
    silenced = def->silenced;
}

// --- on foot, at the wheel, on another machine -------------------------------------------------------------

void Bot::set_out() {
    mind_.last_pos = feet();
    if (alive) _back_to_objective();
}

bool Bot::enter_vehicle(VehicleBody& car) {
    if (car.reserved_by == this) car.reserved_by = nullptr;
    if (!car.may_board(*this)) return false;
    _clear_path();
    _target = nullptr;
    set_rate(1, 0);  // at the wheel it takes every step
    driving.board(car);
    return true;
}

void Bot::exit_vehicle(bool forced) { puppet ? puppet_exit_vehicle() : driving.end(forced); }

void Bot::puppet_exit_vehicle() {
    if (vehicle) driving.leave_seat();
}

// The machine that played the bot is gone, and this one is the host now.
void Bot::net_take_over() {
    if (!puppet) return;
    puppet = false;
    replica.forget_states();
    drop_everything();
    is_aiming = is_climbing = is_prone = underwater = false;
    lean = 0;
    if (!alive) return;
    if (std::exchange(downed, false)) _set_crouch(false);  // nobody here knows when it would get up
    ammo = def->mag;
    health = std::max(health, 100.0f);
    if (sky_state == SkyState::PLANE) return;  // the mode gives it a seat there
    set_visible(true);
    set_collides(!vehicle);
    if (!is_skydiving()) {
        find_footing();
        return cut();
    }
    const bool under_chute = sky_state == SkyState::CHUTE;
    drop_from_sky(Mode::current().clamp_to_map(feet(), PlayerRules::INLAND).value_or(feet()));
    if (under_chute) sky_state = SkyState::CHUTE;
}

void Bot::find_footing() {
    if (!alive || vehicle || is_skydiving()) return;
    const Vec3 ground = nav_closest(feet());
    if (const float above = feet().y - ground.y; above > 3 || above < -1)
        teleport_to(ground + Vec3(0, 0.1f, 0));
}

}  // namespace game
