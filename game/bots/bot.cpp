// Creation, the order of the step, and how often he takes one.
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
    drive_.check = luck(0, 3);
    drive_.offset = from_yaw_forward(luck(0, 2 * kPi)) * std::sqrt(luck(0, 1));
    drive_.stop = luck(35, 90);
    head_box->set_world_position(head_center());
}

// --- the step ----------------------------------------------------------------------------------------------

void Bot::step(float dt) {
    ProfScope prof("bots_total");
    live(dt);
    show_doing();
}

void Bot::live(float dt) {
    place_head_box();
    if (puppet) return replica_step(dt);
    if (is_skydiving()) return sky_step(dt);
    if (vehicle) return _drive(dt);
    choose_rate();
    if (!takes_turn(dt)) return;
    ProfScope prof("bots");
    body_update(dt);
}

void Bot::place_head_box() {
    constexpr float kMoved = 0.005f;  // [m]
    const bool on = alive && !is_skydiving();
    if (head_box->collides() != on) head_box->set_collides(on);
    if (!on || (_lod_tick + 1) % _lod_div != 0) return;
    const Vec3 head = head_center();
    if (glm::distance(head, head_box->world_position()) > kMoved) head_box->set_world_position(head);
}

// The farther all people are, the fewer steps he takes, each with the time that was summed up.
void Bot::choose_rate() {
    const float d2 = spectated ? 0 : Mode::current().nearest_human_dist2(feet());
    int divisor = 1;
    if (alive) {
        divisor = BotPace::of_current().divisor(d2);
        if (++_scr_tick >= BotPace::SCREEN_CHECK_TICKS) {
            _scr_tick = 0;
            const Graphics& graphics =
                Graphics::of_current();  // without a display nobody says what is out of sight
            _scr_on =
                !Graphics::has_display() || !graphics.camera || graphics.in_view(feet() + Vec3(0, 1, 0));
        }
        if (divisor > 1 && divisor < 16 && !_scr_on && !_target && !spectated) divisor *= 2;
    }
    set_rate(divisor, d2);
}

void Bot::set_rate(int divisor, float d2) {
    body->set_throws_shadow(d2 <
                            (body->throws_shadow() ? 256.0f : 196.0f));  // on within 14 m, off beyond 16 m
    const bool near = d2 < BotPace::SKEL_MOD_DIST * BotPace::SKEL_MOD_DIST;
    const bool by_hand = divisor > 1 || !Graphics::has_display();
    body->set_thinned(by_hand, !by_hand || (_scr_on && near));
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

// Where nobody looks, only hits go by his pose, and a few of them a second do.
void Bot::advance_clips(float dt) {
    constexpr float kMostPending = 1, kUnseen = 1.0f / 15;  // [s]
    _anim_acc = std::min(_anim_acc + dt, kMostPending);
    if (!body->thinned())
        _anim_acc = 0;
    else if (anim_seen_ && (_anim_acc > kUnseen || Graphics::has_display()))
        body->advance(std::exchange(_anim_acc, 0.0f));
}

void Bot::show_doing() {
    if (puppet) return;  // told by his own machine
    is_aiming = _target || is_firing();
    is_working = time < busy_until_;
    reloading = gun_.reload > 0;
}

}  // namespace game
