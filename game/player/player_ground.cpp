// On foot: pace, stance, slide, jump, steps, falls and footsteps.
#include <algorithm>

#include "engine/base/prof.h"
#include "game/core/sound/sfx.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/causes.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/ground_marks.h"

namespace game {

namespace {

constexpr float kFastEnough = 0.85f * PlayerRules::SPRINT_SPEED;  // for a slide or a dive
constexpr float kDivePush = 2.0f, kDiveRise = 3.2f;
constexpr float kSlideSteer = 2.0f;  // share of the way a second
constexpr float kHeadRate = 14;      // how fast the eyes follow the stance

}  // namespace

// --- pace --------------------------------------------------------------------------------------------------

void Player::update_sprint(float dt, Vec2 input, bool wants_to_shoot) {
    if (cs_move) {
        is_sprinting = is_tac_sprinting = false;
        is_walking = _pressed("sprint") && state == MoveState::NORMAL && !is_prone;
        return;
    }
    // Behind a scope the same key holds the breath, and the player stays down.
    const bool runs = !weapon->uses_breath(), held = runs && _pressed("sprint");
    const bool forward = goes_forward(input), normal = state == MoveState::NORMAL;
    if (runs && _just("sprint")) {
        if (time - ground_.last_sprint_tap < DOUBLE_TAP_WINDOW && tac_sprint_cooldown <= 0) {
            is_tac_sprinting = true;
            tac_sprint_timer = TAC_SPRINT_TIME;
        }
        ground_.last_sprint_tap = time;
        if (is_prone && normal) leave_prone(false);
    }
    if (!is_crouching || !_pressed("sprint") || _just("sprint")) ground_.stays_down = false;
    if (!is_healing() || !_pressed("sprint") || _just("sprint")) ground_.walks_to_heal = false;
    if (held && forward && is_crouching && normal && !ground_.stays_down) stand_up();

    is_sprinting = held && forward && !wants_to_shoot && normal && !is_crouching && !is_prone &&
                   !weapon->reloading && !ground_.walks_to_heal;
    if (is_tac_sprinting && (countdown(tac_sprint_timer, dt) || !is_sprinting)) {
        is_tac_sprinting = false;
        tac_sprint_timer = 0;
        tac_sprint_cooldown = TAC_SPRINT_COOLDOWN;
    }
}

void Player::touch_tac_sprint() {
    if (tac_sprint_cooldown > 0 || is_tac_sprinting || state != MoveState::NORMAL || is_prone) return;
    weapon->lower();
    is_tac_sprinting = true;
    tac_sprint_timer = TAC_SPRINT_TIME;
}

float Player::target_speed() const {
    const bool aiming = aim() > 0.5f;
    float speed = is_prone           ? PRONE_SPEED
                  : is_crouching     ? CROUCH_SPEED
                  : cs_move          ? (is_walking ? CS_WALK_SPEED
                                        : aiming   ? ADS_SPEED
                                                   : CS_RUN_SPEED)
                  : aiming           ? ADS_SPEED
                  : is_tac_sprinting ? TAC_SPRINT_SPEED
                  : is_sprinting     ? SPRINT_SPEED
                                     : WALK_SPEED;
    const float weight = weapon->def.speed_mult;
    if (!cs_move)
        speed *= weight;
    else
        speed *= weapon->is_melee() && !is_walking ? KNIFE_RUN_BONUS : std::min(weight, 1.0f);
    if (is_healing()) speed = std::min(speed, CROUCH_SPEED);
    if (weapon->reloading) speed = std::min(speed, RELOAD_SPEED);
    if (Water::in_water(feet())) speed *= WATER_SLOW;
    float since_hit = time - last_hit_time;
    if (since_hit < (cs_move ? HIT_SLOW_TIME_BOMB : HIT_SLOW_TIME))
        speed *= cs_move ? HIT_SLOW_BOMB : HIT_SLOW;
    return speed;
}

// --- the step on the ground and in the air -----------------------------------------------------------------

// In shallow water the player keeps the head above it.
void Player::rise_to_breathe() {
    const float depth = Water::in_water(feet()) ? Water::get().water_y - feet().y : 0;
    if (is_prone && depth > EYE_PRONE) leave_prone(true);
    if (is_crouching && depth > EYE_CROUCH) stand_up();
}

void Player::process_ground_air(float dt, Vec3 wished, bool on_floor) {
    const bool was_prone = is_prone;
    // Both keys in one step: the player jumps, and draws up the legs on the way.
    const bool tucks = on_floor && !is_prone && !is_crouching && _just("jump") && _just("crouch");
    if (!tucks && stance_keys(on_floor)) return;
    rise_to_breathe();
    if (!was_prone && !is_prone && jump_key(on_floor)) return;

    const float speed = target_speed();
    Vec3 flat_now = flat(velocity), flat_next;
    if (on_floor) {
        flat_next = toward(flat_now, wished * speed, (wished == Vec3(0) ? GROUND_DECEL : GROUND_ACCEL) * dt);
    } else {  // steering in the air is possible, but never faster than at the take-off
        float most = std::max(glm::length(flat_now), speed);
        flat_next = flat_now + wished * (AIR_ACCEL * dt);
        if (float now = glm::length(flat_next); now > most) flat_next *= most / now;
    }
    velocity = {flat_next.x, velocity.y, flat_next.z};
    if (tucks) crouch();
}

bool Player::stance_keys(bool on_floor) {
    const bool fast = flat_speed() > kFastEnough && !cs_move;
    if (_just("prone")) {
        if (is_prone) {
            leave_prone(false);
        } else if (on_floor) {
            is_prone = true;
            is_crouching = is_sprinting = is_tac_sprinting = false;
            if (fast) velocity = normalise(flat(velocity)) * pushed(kDivePush) + Vec3(0, kDiveRise, 0);
        }
    } else if (is_prone) {
        if (_just("crouch")) {
            leave_prone(true);
            ground_.stays_down = true;
        } else if (_just("jump")) {
            leave_prone(false);
        }
    } else if (_just("crouch")) {
        if (on_floor && fast) {
            start_slide();
            return true;
        }
        if (is_crouching)
            stand_up();
        else
            crouch();
    }
    return false;
}

void Player::crouch() { is_crouching = ground_.stays_down = true; }

// True when the player pulls up over a ledge instead.
bool Player::jump_key(bool on_floor) {
    const bool pressed = _just("jump");
    if (pressed || (!on_floor && velocity.y < 2 && _pressed("jump")))
        if (try_mantle(false)) return true;
    if (!pressed || !on_floor) return false;
    if (is_crouching)
        stand_up();
    else
        velocity.y = JUMP_VELOCITY;
    return false;
}

// The speed after it. Hopping from one slide into the next is never faster than the best run.
float Player::pushed(float push) const {
    const float now = flat_speed(), most = TAC_SPRINT_SPEED * std::max(weapon->def.speed_mult, 1.0f) + push;
    return std::max(now, std::min(now + push, most));
}

void Player::start_slide() {
    ground_.slide_dir = normalise(flat(velocity));
    ground_.slide_speed = pushed(SLIDE_BOOST);
    ground_.slide_timer = SLIDE_MAX_TIME;
    state = MoveState::SLIDING;
    is_crouching = true;
    is_sprinting = is_tac_sprinting = false;
    Vec3 along = ground_.slide_dir * ground_.slide_speed;
    velocity = {along.x, velocity.y, along.z};
}

void Player::process_slide(float dt, Vec3 wished) {
    GroundState& g = ground_;
    const bool over = countdown(g.slide_timer, dt);
    g.slide_speed -= SLIDE_FRICTION * dt;
    if (wished != Vec3(0)) g.slide_dir = normalise(lerp(g.slide_dir, wished, kSlideSteer * dt));
    Vec3 along = g.slide_dir * g.slide_speed;
    velocity = {along.x, velocity.y, along.z};

    if (_just("jump")) {
        state = MoveState::NORMAL;
        velocity.y = JUMP_VELOCITY;
        stand_up();
    } else if (_just("crouch")) {
        state = MoveState::NORMAL;
        stand_up();
    } else if (over || g.slide_speed < SLIDE_MIN_SPEED || !is_on_floor()) {
        state = MoveState::NORMAL;
    }
}

float Player::step_up(CharacterBody& body, Vec3 from, Vec3 wished_way) {
    return body.step_up(from, wished_way, STEP_MAX);
}

void Player::move_on_foot(float dt, bool was_on_floor) {
    ProfScope prof("jogador_mover");
    const float impact = -velocity.y;
    const Vec3 from = feet(), way = flat(velocity) * dt;
    ground_.air_top = was_on_floor ? from.y : std::max(ground_.air_top, from.y);
    if (state != MoveState::MANTLING) {
        move(dt);
        // On steps the eyes stay where they were, and rise or sink by themselves.
        float rise = was_on_floor ? step_up(*this, from, way) : 0;
        const float drop = from.y - feet().y, slope = glm::length(way) * std::tan(max_slope);
        if (rise == 0 && was_on_floor && is_on_floor() && floor_normal().y > 0.99f && drop > 0.02f &&
            drop <= snap_down + slope)
            rise = -drop;
        if (rise != 0) head_->set_position(head_->position() - Vec3(0, rise, 0));
    }
    // A steep slope that slows the fall hurts for what it takes of it, and the ground for the rest.
    if (!was_on_floor) fall_damage(impact, ground_.air_top - feet().y, is_on_floor() ? 0 : -velocity.y);
}

// `drop`: how deep the fall was, where that is known: a lift that comes up to meet the player makes no deeper fall.
// `left`: the speed at which it goes on.
void Player::fall_damage(float impact, std::optional<float> drop, float left) {
    const auto harm = [drop](float speed) {
        float height = speed > 0 ? speed * speed / (2 * GRAVITY) : 0;
        if (drop) height = std::min(height, *drop);
        const float t = std::max((height - FALL_SAFE) / (FALL_DEADLY - FALL_SAFE), 0.0f);
        return t * t;
    };
    const float damage = (harm(impact) - harm(left)) * max_health;
    if (damage <= 0 || Mode::current().state == Mode::State::ENDED) return;
    health -= damage;
    since_damage = 0;
    shake(0.01f + 0.0004f * damage);
    if (health > 0) return;
    Damage fall;
    fall.name = cause::fall;
    die(nullptr, false, fall);
}

// --- stances -----------------------------------------------------------------------------------------------

// A ray in the middle leaves headroom, the whole body must fit as well: beside a beam only the ray is free.
bool Player::_can_stand() const {
    Vec3 at = feet();
    return !ray(at + Vec3(0, 0.5f, 0), at + Vec3(0, 1.9f, 0)) && fits(at, STAND_HEIGHT);
}

bool Player::_can_crouch() const {
    Vec3 at = feet();
    return !ray(at + Vec3(0, 0.4f, 0), at + Vec3(0, 1.1f, 0)) && fits(at, CROUCH_HEIGHT);
}

bool Player::stand_up() {
    if (_can_stand()) is_crouching = false;
    return !is_crouching;
}

void Player::leave_prone(bool to_crouch) {
    if (!to_crouch && _can_stand()) {
        is_prone = is_crouching = false;
    } else if (_can_crouch()) {
        is_prone = false;
        is_crouching = true;
    }
}

void Player::update_height(float dt) {
    set_height(shape_of(*this).height);
    Vec3 now = head_->position();
    now.y += (shape_of(*this).leaning(lean).y - now.y) * ease(kHeadRate, dt);
    head_->set_position(now);
}

// --- footsteps ---------------------------------------------------------------------------------------------

float Player::bob_rate(float speed, bool sprinting, bool tac_sprinting, bool crouching) {
    float stride = tac_sprinting ? STRIDE_TAC
                   : sprinting   ? STRIDE_SPRINT
                   : crouching   ? STRIDE_CROUCH
                                 : STRIDE_WALK;
    return speed * 2 * kPi / stride;
}

// One falls each time the bob is at its lowest.
void Player::footsteps() {
    int count = floor_i((bob_t + kPi / 2) / (2 * kPi));
    if (count == ground_.step_n) return;
    ground_.step_n = count;
    if (!is_on_floor() || is_prone || flat_speed() < 1 || state != MoveState::NORMAL) return;
    if (cs_move && (is_walking || is_crouching)) return;

    const std::string ground = Sfx::surface_at(*this, feet());
    GroundMarks::foot(*this, ground, flat(velocity), count % 2 ? 1 : -1);
    const SoundPtr step = Sfx::step(ground, is_sprinting);
    const float volume_db = is_crouching ? -18.0f : is_sprinting ? -6.0f : -10.0f;
    play_steps(step ? step : Combat::step_sound(), volume_db + PASSOS_DB, luck(0.95f, 1.05f));
}

void Player::play_steps(const SoundPtr& sound, float volume_db, float pitch) {
    if (!steps_) {
        steps_ = &add<SoundPlayer>();
        steps_->most_voices = 2;
    }
    steps_->sound = sound;
    steps_->volume_db = volume_db;
    steps_->pitch = pitch;
    steps_->play();
}

void Player::_splash(float volume_db) { play_steps(Sfx::splash(), volume_db, luck(0.85f, 1.1f)); }

}  // namespace game
