// A bot's step on foot: what it wants after what it has decided, how fast that may be, and the move itself.
#include <algorithm>

#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/bots/bot_brain.h"
#include "game/player/body/player_rules.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"

namespace game {
namespace {

using P = PlayerRules;
constexpr float kAccel = 30;    // [m/s²]
constexpr float kSidestep = 5;  // [m] that a bot goes without turning from an enemy

constexpr float kTurns = 10;  // [1/s]

}  // namespace

void Bot::body_update(float dt) {
    const Mode& mode = Mode::current();
    time += dt;
    sink_or_fall(dt);
    if (night || torch_) set_light(night && alive && has_lantern);
    const bool playing = mode.state == Mode::State::PLAYING;
    if (downed && alive && playing) return _downed_tick(dt);
    if (!alive || !playing || mode.freeze_bots) return stand_by(dt);
    if (feet().y < GameMap::BOTTOM) {
        take_damage(9999, feet(), nullptr, {});
        return;
    }
    recover(dt);
    take_answer();
    if (somewhere(walk_.waiting)) _go(walk_.waiting);
    ask_to_think(dt);

    Intent it = intent(dt);
    limit(it);
    stride(it, dt);
    footsteps(dt);
    if (glm::length(it.face) > 0.1f)
        set_yaw(angle_blend(rotation().y, looks_toward(it.face, dt), ease(kTurns, dt)));
    if (countdown(gun_.flash, dt)) body->hide_flash();
    animate(dt);
}

// While a bot knows of no enemy it looks round without haste: people watch through its eyes.
float Bot::looks_toward(Vec3 face, float dt) const {
    constexpr float kCalm = 4, kWarned = 3;  // [rad/s, s]
    const float there = yaw_forward(face), now = rotation().y;
    if (_target || since_threat() < kWarned) return there;
    const float at_once = kCalm * dt / ease(kTurns, dt);
    return now + std::clamp(std::remainder(there - now, 2 * kPi), -at_once, at_once);
}

void Bot::sink_or_fall(float dt) {
    const Water& water = Water::get();
    const float depth = water.water_y - feet().y;
    swimming =
        alive && water.water_test && depth > (swimming ? 1.15f : P::SWIM_DEPTH) && water.water_test(feet());
    if (swimming) {
        velocity.y = std::clamp((depth - P::SWIM_FEET) * 5, is_on_floor() ? 0.0f : -3.0f, 3.0f);
        stay_over_bed();
    } else if (!is_on_floor())
        velocity.y -= GRAVITY * dt;
}

// A bot that the water has pressed into a steep bank comes out of it again.
void Bot::stay_over_bed() {
    constexpr float kIn = 0.3f;  // [m]
    const Vec3 at = feet(), surface(at.x, Water::get().water_y, at.z);
    const Hit bed = PhysicsWorld::of_current().ray(surface, at, {.mask = collision::world, .self = this});
    if (bed && bed.point.y > at.y + kIn && !dynamic_cast<const CharacterBody*>(bed.body))
        set_position(bed.point + Vec3(0, 0.05f, 0));
}

void Bot::stand_by(float dt) {
    velocity.x = velocity.z = 0;
    if (!alive) return;
    if (Mode::current().freeze_bots) look_about(dt);
    slide(dt);
    animate(dt);
}

// Until the round begins a bot looks where its way will lead, and never at a wall.
void Bot::look_about(float dt) {
    constexpr float kAside = 0.9f, kSlow = 3;  // [rad], [1/s]
    const Vec3 goal = objective_point();
    if (!somewhere(goal)) return;
    if (time >= gaze_.until)
        gaze_ = {open_way(from_yaw(luck(-kAside, kAside)) * _flat_to(goal)), time + luck(2, 5), threat_.time};
    set_yaw(angle_blend(rotation().y, yaw_forward(gaze_.way), ease(kSlow, dt)));
}

void Bot::ask_to_think(float dt) {
    _think_timer -= dt;
    if (_think_timer > 0 || _think_queued) return;
    const float rarer = _lod_div <= 1 ? 1 : _lod_div == 2 ? 1.25f : _lod_div == 4 ? 2 : _lod_div == 8 ? 3 : 5;
    _think_timer = THINK_INTERVAL * rarer + luck(0, 0.1f);
    BotBrain::queue_think(*this);
}

// --- what it wants -----------------------------------------------------------------------------------------

Bot::Intent Bot::intent(float dt) {
    Intent it;
    it.way = _path_dir();
    it.face = look_ahead();
    const Vec3 to_threat = _flat_to(heeded());
    const bool stands = it.way == Vec3(0);
    if (stands || mind_.tactic != Tactic::COVER) mind_.turns_back = false;
    if (!stands) gaze_.until = -100;
    switch (mind_.tactic) {
        case Tactic::COVER:
            if (stands || (!mind_.turns_back && glm::distance(mind_.peek_pos, mind_.cover_pos) < kSidestep))
                it.face = to_threat;
            break;
        case Tactic::PEEK: it.speed = WALK_SPEED; break;
        case Tactic::HUNT:
            it.speed = somewhere(mind_.flank_to) ? RUN_SPEED : COMBAT_SPEED;
            if (glm::distance(feet(), threat_.pos) < 30 &&
                (stands || glm::dot(it.face, to_threat) > (watches(to_threat) ? -0.5f : 0.1f)))
                it.face = to_threat;
            break;
        case Tactic::ADVANCE:
            if (time < eyes_.look_until)
                it.face = _flat_to(eyes_.look_pos);
            else if (stands)
                it.face = _idle_face_dir();
            break;
        default: break;
    }
    if (_target)
        fight_intent(it, dt);
    else if (advances() && Mode::current().bot_sneak(*this))
        it.speed = std::min(it.speed, WALK_SPEED);
    flee_.lets_it = it.way != Vec3(0) && flee_.nade_t <= 0 && leads_into_blast(it.way);
    if (flee_.lets_it) it.way = Vec3(0);
    make_way(it);
    return it;
}

// People of the bot's team get past it everywhere: it steps aside, or goes before them where there is no room.
void Bot::make_way(Intent& it) {
    constexpr float kTouches = 0.85f, kRoom = 0.9f;  // [m]
    constexpr float kOneStep = 0.6f, kRests = 3;     // [s]
    constexpr int kPatient = 4;  // steps: a person who stands in a door does not want to pass
    if (time > aside_.until + kRests) aside_.steps = 0;
    if (aside_.steps > kPatient) return;
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || one == this || one->team != team || !one->alive || one->vehicle) continue;
        const Vec3 between = feet() - one->world_position();
        if (std::abs(between.y) > STAND_HEIGHT || glm::length(flat(between)) > kTouches) continue;
        if (!is_person(*one)) continue;
        const Vec3 away = -_flat_to(one->world_position()), across(-away.z, 0, away.x);
        if (time >= aside_.until) {
            const Vec3 hip = feet() + kUp;
            auto free = [&](int to) {
                return !PhysicsWorld::of_current().ray(hip, hip + across * (kRoom * float(to)),
                                                       {.mask = collision::world, .self = this});
            };
            const int nearer = glm::dot(it.way, across) < 0 ? -1 : 1;
            aside_ = {free(nearer) ? nearer : free(-nearer) ? -nearer : 0, time + kOneStep, aside_.steps + 1};
        }
        it.way = normalise(away * 0.5f + across * float(aside_.to));
        it.speed = WALK_SPEED;
        return;
    }
}

void Bot::fight_intent(Intent& it, float dt) {
    const float distance = flat_distance(_target->world_position(), feet());
    const Vec3 path = it.way;
    it.face = _flat_to(_target->world_position());
    const Vec3 sideways = Vec3(-it.face.z, 0, it.face.x) * float(dance_.strafe_dir);
    if (mind_.tactic == Tactic::FIGHT) {
        it.speed = COMBAT_SPEED;
        dance_.strafe_timer -= dt;
        if (is_on_wall() || dance_.strafe_timer <= 0) {
            const float seconds = luck(0.6f, 1.6f);  // one luck a statement, or compilers choose their order
            sidestep(is_on_wall() ? -dance_.strafe_dir : side(), seconds);
        }
        const bool walks = path != Vec3(0);
        if (mind_.pushing && walks)
            it.speed = 0.85f * RUN_SPEED, it.way = normalise(0.85f * path + 0.25f * sideways);
        else if (_holds_still(distance) && gun_.reload <= 0)
            it.way = Vec3(0);
        else if (distance < 10 || !walks || Mode::current().is_in_zone(feet()))
            it.way = sideways;
        else
            it.way = normalise(0.7f * path + 0.5f * sideways);
    }
    if (mind_.tactic == Tactic::COVER) cover_intent(it, distance);
    if (!mind_.turns_back && !swimming) {
        ProfScope prof("bots_combate");
        _combat(dt, distance);
        if (!_target) return;  // the shot may have been the last that was needed
        _fight_moves(dt, distance);
    }
    if (is_firing()) {
        if (is_sniper() || (is_crouching && dance_.crouch_t <= 0)) {
            it.speed = 0;
        } else {
            it.speed = std::min(it.speed, 0.75f * COMBAT_SPEED);
            if (mind_.tactic != Tactic::FIGHT && mind_.tactic != Tactic::COVER) it.way = sideways;
        }
    } else if (advances()) {
        it.speed = COMBAT_SPEED, it.way = path;
        if (!habits().keeps_aim && path != Vec3(0) && !may_shoot(distance)) it.face = look_ahead();
    }
}

// On its way to cover a bot walks, also backward, and shoots at the enemy that it sees. It turns its back and runs only
// from one that it cannot shoot at.
void Bot::cover_intent(Intent& it, float distance) {
    if (it.way == Vec3(0)) return;
    mind_.turns_back = gun_.reload > 0 || ammo <= 0 || !in_reach(distance);
    if (mind_.turns_back)
        it.face = look_ahead();
    else
        it.speed = COMBAT_SPEED;
}

bool Bot::watches(Vec3 way) const { return glm::dot(forward(), way) > 0.8f; }

// A bot may hear one enemy and the next by turns; only a hit turns its eyes from the first at once.
Vec3 Bot::heeded() {
    constexpr float kSame = 4, kStays = 0.8f, kStruck = 0.3f;  // [m, s, s]
    if (time >= heed_.until || since_damage < kStruck || glm::distance(heed_.at, threat_.pos) < kSame)
        heed_ = {threat_.pos, time + kStays};
    return heed_.at;
}

// While it waits at its objective a bot watches where the last enemy was or is expected, otherwise outward; snipers
// watch the objective. No bot stares at a wall.
Vec3 Bot::_idle_face_dir() {
    // [s] for which a bot watches the place of an enemy that it has just heard, even through a wall
    constexpr float kSteps = 3;
    if (since_threat() < kSteps) return _flat_to(threat_.pos);
    const bool warned = since_threat() < 15;
    if (time < gaze_.until && gaze_.threat == threat_.time) return gaze_.way;
    const Vec3 objective = objective_point();
    Vec3 wished{0};
    if (warned)
        wished = _flat_to(threat_.pos);
    else if (somewhere(objective))
        wished = is_sniper() ? _flat_to(objective) : -_flat_to(objective);
    gaze_ = {open_way(wished), time + luck(2, 5), threat_.time};
    return gaze_.way;
}

// The way nearest to the wished one on which no wall stands close before the bot's eyes.
Vec3 Bot::open_way(Vec3 wished) const {
    constexpr int kWays = 16;
    constexpr float kOpen = 9;  // [m]
    PhysicsWorld& world = PhysicsWorld::of_current();
    auto free = [&](Vec3 way) {
        const Hit wall =
            world.ray(eye_point(), eye_point() + way * kOpen, {.mask = collision::world, .self = this});
        return wall ? glm::distance(wall.point, eye_point()) / kOpen : 1;
    };
    if (wished != Vec3(0) && free(wished) == 1) return wished;
    Vec3 best = wished;
    float most = -kInfinity;
    for (int i = 0; i < kWays; ++i) {
        const Vec3 way = from_yaw_forward(2 * kPi * float(i) / kWays);
        const float score = 2 * free(way) + glm::dot(way, wished);
        if (score > most) most = score, best = way;
    }
    return best;
}

void Bot::limit(Intent& it) {
    if (is_crouching) it.speed = std::min(it.speed, CROUCH_SPEED);
    if (swimming) {
        it.speed = std::min(it.speed, 0.85f * P::SWIM_SPEED);
        _set_crouch(false);
    } else if (Water::in_water(feet())) {
        it.speed *= 0.7f;
    }
    if (wounds_.heal_t > 0) it.speed = std::min(it.speed, CROUCH_SPEED);
    if (since_damage < habits().hit_slow_time) it.speed *= habits().hit_slow;
    if (time < busy_until_) it.speed = 0;
}

// --- the move ----------------------------------------------------------------------------------------------

void Bot::stride(const Intent& it, float dt) {
    ProfScope prof("bots_mover");
    const Vec3 level = toward(flat(velocity), it.way * it.speed, kAccel * dt);
    velocity.x = level.x, velocity.z = level.z;
    moves_cheaply() ? move_along_path(dt) : slide(dt);
}

bool Bot::moves_cheaply() const {
    if (time > mind_.glides_until && _lod_div < 4 && (_lod_div < 2 || _scr_on)) return false;
    if (swimming || (_target && _lod_div < 8) || !is_on_floor()) return false;
    return walk_.next > 0 && walk_.next < walk_.path.size();
}

static bool on_ground(Vec3 corner) {
    constexpr float kNear = 0.7f;  // [m]
    return std::abs(corner.y - GameMap::current().terrain_height(corner)) < kNear;
}

// A hill may rise above the path between its corners, and inside it a bot would fall out of the world. In a cellar there is
// room, and a floor.
static bool in_cellar(Vec3 at, float ground, const Body& bot) {
    constexpr float kRoom = 1.8f, kNear = 0.5f;  // [m]
    return at.y < ground - kRoom && PhysicsWorld::of_current().ray(at + kNear * kUp, at - kNear * kUp,
                                                                   {.mask = collision::world, .self = &bot});
}

// Far from everybody a bot glides along its path without a test against the world, and never farther off it than the
// path is wide.
void Bot::move_along_path(float dt) {
    constexpr float kWide = 0.3f;  // [m]
    const Vec3 a = walk_.path[walk_.next - 1], b = walk_.path[walk_.next], way = flat(b - a);
    const Vec3 wished = feet() + flat(velocity) * dt;
    const float t = clamp01(glm::dot(flat(wished - a), way) / std::max(glm::dot(way, way), 0.0001f));
    const Vec3 on_path = lerp(a, b, t);
    Vec3 off = flat(wished - on_path);
    if (const float far = glm::length(off); far > kWide) off *= std::max(kWide, far - RUN_SPEED * dt) / far;
    Vec3 to = on_path + off;
    const float ground = GameMap::current().terrain_height(to);
    if ((on_ground(a) && on_ground(b)) || !in_cellar(to, ground, *this)) to.y = std::max(to.y, ground);
    set_position(to);
}

// A step that sums up several moves the bot as far as they would have.
void Bot::slide(float dt) {
    const bool stood = is_on_floor();
    if (stood && velocity == Vec3(0) && floor() && floor()->kind() == Body::Kind::still &&
        floor()->collides())
        return;
    const Vec3 from = feet(), wished = flat(velocity) * dt;
    move(dt);
    if (stood && is_on_wall()) step_up(from, wished, P::STEP_MAX);
}

void Bot::_set_crouch(bool on) { is_crouching = on && can_crouch(); }

}  // namespace game
