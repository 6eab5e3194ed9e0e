#include "game/player/player_sky.h"

#include <algorithm>

#include "engine/tree/timing.h"
#include "game/core/sound/sfx.h"
#include "game/player/body/skin_model.h"
#include "game/player/player.h"
#include "game/shared/game_map.h"
#include "game/shared/loading.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/vehicles/aircraft.h"
#include "game/worldkit/weather_effects.h"

namespace game {
namespace {

using P = PlayerRules;
constexpr Vec3 kBelowPlane{0, -7, 0};  // [m]
constexpr float kHang = P::EYE_STAND - 0.2f;
constexpr float kRay = 400;       // [m] down to the ground
constexpr float kNoChute = 1.5f;  // [m] below which none opens again
constexpr float kSteepest = radians(80);
constexpr float kMargin = 8;  // [m] that the player stays off the edge of the map

// In the air only the edge of the map's square stops the player, where a mode has a bound at all: one lands on ships and piers
// too.
std::optional<Vec3> over_map(Vec3 p, float margin) {
    if (!Mode::current().clamp_to_map(p, margin)) return {};
    const float most = GameMap::current().half - margin;
    return Vec3(std::clamp(p.x, -most, most), p.y, std::clamp(p.z, -most, most));
}

}  // namespace

std::string_view SkyDrop::name() const {
    constexpr std::string_view kNames[] = {"", "No aviao", "Queda livre", "Paraquedas"};
    return kNames[int(me.sky_state)];
}

// --- ways into the sky -------------------------------------------------------------------------------------

void SkyDrop::board(Placed* plane, Vec3 velocity) {
    me.respawn_at(plane ? plane->world_position() + kBelowPlane : me.feet());
    if (flat(velocity) != Vec3(0)) me.set_yaw(yaw_forward(velocity));  // toward the island, not out to sea
    plane_ = plane;
    plane_velocity_ = velocity;
    me.sky_state = SkyState::PLANE;
    me._reset_lean();
    me.set_collides(false);
    me.body->set_visible(false);
}

void SkyDrop::jump() {
    if (me.sky_state != SkyState::PLANE) return;
    left_plane_at_ = me.time;
    drop(0.35f * plane_velocity_);
}

void SkyDrop::drop(Vec3 velocity) {
    me.end_activity();
    me.sky_state = SkyState::FREEFALL;
    me.velocity = velocity;
    me.leave_floor();
    me.set_collides(true);
    howl();
}

bool SkyDrop::open_low() {
    if (!me.can_low_chute() || !(me._just("jump") || me._just("crouch"))) return false;
    open();
    me.off_roof = true;
    return true;
}

// --- the canopy --------------------------------------------------------------------------------------------

void SkyDrop::open() {
    me.sky_state = SkyState::CHUTE;
    me._chute_cut = false;
    const Vec3 before = me.velocity;
    me.velocity.y = std::max(me.velocity.y, -P::CHUTE_JOLT);
    me.slip.jolt(before, me.velocity);  // the eyes fall on for a moment as the harness stops the body
    me.cancel_heal();
    me._reset_lean();
    me.is_sprinting = me.is_tac_sprinting = me.is_crouching = me.is_prone = false;
    me.set_height(P::STAND_HEIGHT);  // a player who dived off a roof hangs there upright, to be hit
    me.body->set_visible(false);
    if (!chute_) {
        chute_ = &me.add(Player::build_chute());
        chute_->set_position(chute_->position() + Vec3(0, kHang, 0));
        if (auto* cords = chute_->find<Placed>("Cordas"))
            cords->set_visible(false);  // the cords in the hands are seen instead
    }
    chute_->set_visible(true);
    chute_->set_rotation(Vec3(0));
    Aircraft::inflate(*chute_);

    const SoundPtr recorded = Sfx::stream("eventos/paraquedas_abre");
    player_of(pop_, recorded ? recorded : Sfx::chute_open(), -6).play();
    player_of(flutter_, Sfx::chute_flutter(), -20).play();
}

void SkyDrop::cut() {
    if (me.sky_state != SkyState::CHUTE) return;
    me.sky_state = SkyState::FREEFALL;
    me._chute_cut = true;
    if (chute_) Player::fling_chute(*chute_);
    chute_ = nullptr;
    if (flutter_) flutter_->stop();
    howl();
}

std::unique_ptr<Placed> Player::build_chute() {
    auto it = Aircraft::parachute();
    it->set_position({0, -0.25f, 0});
    return it;
}

void Player::fling_chute(Placed& chute) {
    constexpr float kFlies = 3, kRise = 9;  // [s, m]
    auto* fighter = dynamic_cast<Placed*>(chute.parent());
    if (!fighter || !fighter->parent()) return chute.free();
    chute.move_keeping_place(*fighter->parent());
    const Vec3 from = chute.position(), turned = chute.rotation(), size = chute.scale();
    const Vec3 to = from + Vec3(luck(-3, 3), kRise, luck(-3, 3));
    const float roll = luck(-1.2f, 1.2f);
    Tween(chute)
        .run(kFlies, Curve::linear,
             [=, &chute](float t) {
                 chute.set_position(lerp(from, to, t));
                 chute.set_rotation(turned + Vec3(0, 0, roll * t));
                 chute.set_scale(size * lerp(1, 0.6f, t));
             })
        .then([&chute] { chute.free(); });
}

// --- the step ----------------------------------------------------------------------------------------------

bool SkyDrop::step(float dt, Vec2) {
    if (me.sky_state == SkyState::NONE) {
        if (dead_) sink(dt);
        return false;
    }
    if (me.sky_state == SkyState::PLANE) {
        if (plane_) me.set_position(plane_->world_position() + kBelowPlane);
        if (me._just("jump") && !Loading::present()) jump();  // nobody jumps before seeing the plane
        return true;
    }
    keep_on_map();
    const Vec2 input = me.can_act() ? me.move_input() : Vec2(0);
    Vec3 wished = me.wished_way(input);
    stop_at_edge(wished);
    me.sky_state == SkyState::FREEFALL ? fall(dt, wished) : glide(dt, wished, input.x);
    if (wind_ && wind_->playing()) {
        const float speed = glm::length(me.velocity);
        wind_->volume_db = to_db(std::clamp(speed / 60, 0.02f, 1.0f) * 0.6f);
        wind_->pitch = 0.6f + speed / 120;
    }
    return true;
}

void SkyDrop::keep_on_map() {
    constexpr float kBottom = -20, kBackAt = 150, kFar = 5;  // [m]
    const Vec3 at = me.feet();
    const bool below = at.y < kBottom;
    const std::optional<Vec3> inside =
        below ? Mode::current().clamp_to_map(at, kMargin) : over_map(at, kMargin);
    if (!inside || (glm::distance(*inside, at) <= 0.5f && !below)) return;
    me.set_position({inside->x, below ? kBackAt : at.y, inside->z});
    me.velocity = {0, below ? 0 : me.velocity.y, 0};
    if (below || glm::distance(*inside, at) > kFar) me._snap_view();  // else it shows as the edge of the map
}

// Slows down before the edge, where being put back would jerk the picture.
void SkyDrop::stop_at_edge(Vec3& wished) {
    constexpr float kSoon = 0.3f;  // [s]
    const Vec3 next = me.feet() + flat(me.velocity) * kSoon + wished;
    const std::optional<Vec3> inside = over_map(next, kMargin);
    if (!inside || glm::distance(*inside, next) <= 0.5f) return;
    const Vec3 in = normalise(flat(*inside - next));
    for (Vec3* way : {&me.velocity, &wished}) *way -= in * std::min(glm::dot(in, *way), 0.0f);
}

void SkyDrop::fall(float dt, Vec3 wished) {
    const float dive = clamp01(-me.head().rotation().x / kSteepest);
    const Vec3 level = toward(flat(me.velocity), wished * (P::FREEFALL_MOVE * (1 - 0.5f * dive)), 12 * dt);
    const float speed = lerp(P::FREEFALL_SPEED, P::FREEFALL_DIVE_SPEED, dive);
    me.velocity = {level.x, toward(me.velocity.y, -speed, 30 * dt), level.z};

    const float height = me.height_above_ground();
    const bool jump = me._just("jump");
    if (me._chute_cut ? (jump || me._just("crouch")) && height > kNoChute
                      : height < P::CHUTE_AUTO_HEIGHT || (jump && me.time - left_plane_at_ > 0.3f))
        open();
    const float impact = -me.velocity.y;
    me.move(dt);
    if (!touches_down()) return;
    const bool hard = me._chute_cut && me.is_on_floor();
    land();
    if (hard) me.fall_damage(impact, {});
}

void SkyDrop::glide(float dt, Vec3 wished, float sideways) {
    const Vec3 level = toward(flat(me.velocity), wished * P::CHUTE_MOVE, 8 * dt);
    me.velocity = {level.x, toward(me.velocity.y, -P::CHUTE_FALL, 40 * dt), level.z};
    me.move(dt);
    if (me._just("crouch")) return cut();
    if (chute_) {
        const float roll = chute_->rotation().z;
        chute_->set_rotation({0, 0, roll + (-0.25f * sideways - roll) * 4 * dt});
    }
    if (touches_down()) land();
}

// Deep water ends the fall as the ground does; somebody who falls past does not.
bool SkyDrop::touches_down() const {
    const auto* person = dynamic_cast<const CharacterBody*>(me.floor());
    const bool on_ground = me.is_on_floor() && (!person || person->is_on_floor());
    return on_ground || Water::in_water(me.feet() + Vec3(0, P::SWIM_DEPTH, 0));
}

void SkyDrop::land() {
    const bool wet = !me.is_on_floor();
    const Vec3 speed = me.velocity;
    me.end_activity();
    me.velocity = wet ? speed : Vec3(0);
    me.spawn_point = me.feet();
}

// --- and out of it -----------------------------------------------------------------------------------------

void SkyDrop::end() {
    // Something else has put the player down: the body collides again.
    if (me.sky_state != SkyState::NONE && me.alive) {
        me.set_collides(true);
        me.body->set_visible(true);
    }
    me._chute_cut = me.off_roof = dead_ = false;
    plane_ = nullptr;
    if (chute_) chute_->set_visible(false);
    for (SoundPlayer* it : {wind_, flutter_})
        if (it) it->stop();
}

// The canopy flies off, and the player falls to the ground.
void SkyDrop::fall_dead(Vec3 velocity, bool chute) {
    dead_ = true;
    dead_speed_ = velocity;
    if (!chute || !chute_) return;
    chute_->set_visible(true);
    Player::fling_chute(*chute_);
    chute_ = nullptr;
}

void SkyDrop::sink(float dt) {
    constexpr float kFastest = 50, kDeepest = -30;  // [m/s, m]
    dead_speed_ = {dead_speed_.x * (1 - 0.4f * dt), std::max(dead_speed_.y - P::GRAVITY * dt, -kFastest),
                   dead_speed_.z * (1 - 0.4f * dt)};
    const Vec3 from = me.feet() + Vec3(0, 0.5f, 0), to = me.feet() + dead_speed_ * dt;
    const Hit ground = me.ray(from, to);
    me.set_position(ground ? ground.point : to);
    dead_ = !ground && to.y > kDeepest;
}

// --- heard and seen ----------------------------------------------------------------------------------------

SoundPlayer& SkyDrop::player_of(SoundPlayer*& player, const SoundPtr& sound, float volume_db) {
    if (!player) player = &me.add<SoundPlayer>();
    player->sound = sound;
    player->volume_db = volume_db;
    return *player;
}

void SkyDrop::howl() {
    if (!wind_ || !wind_->playing()) player_of(wind_, WeatherEffects::rain_noise(), -80).play();
}

bool SkyDrop::place_camera(float dt) {
    if (me.sky_state != SkyState::PLANE || !plane_) return false;
    Camera& camera = *me.camera;
    camera.fov += (Player::base_fov() + 4 - camera.fov) * ease(4, dt);
    const Vec3 pivot = plane_->drawn_position() + Vec3(0, 3, 0);
    const float pitch = std::clamp(P::PLANE_CAM_PITCH + 0.6f * me.head().rotation().x, -1.1f, 0.15f);
    const Mat3 turned = from_yaw(me.rotation().y) * from_euler({pitch, 0, 0});
    camera.set_world({turned, pivot + turned * Vec3(0, 0, P::PLANE_CAM_DIST)});
    return true;
}

// --- as others ask it of the player ------------------------------------------------------------------------

void Player::board_plane(Placed* plane, Vec3 velocity) { activity<SkyDrop>().board(plane, velocity); }
void Player::jump_from_plane() { activity<SkyDrop>().jump(); }
void Player::drop_from_sky() { activity<SkyDrop>().drop(Vec3(0)); }
void Player::cut_chute() { activity<SkyDrop>().cut(); }
void Player::_land() { activity<SkyDrop>().land(); }

float Player::height_above_ground() const {
    constexpr float kNothing = 999;
    const Hit ground = ray(feet() + Vec3(0, 1, 0), feet() - Vec3(0, kRay, 0));
    return ground ? feet().y - ground.point.y : kNothing;
}

bool Player::can_low_chute() const {
    return alive && !is_skydiving() && state == MoveState::NORMAL && !is_on_floor() && velocity.y < -3 &&
           !busy() && height_above_ground() > LOW_CHUTE_MIN;
}

}  // namespace game
