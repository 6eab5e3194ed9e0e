// What a bot decides, a few times a second: on to the objective, fight, hide, look out again, or go after an enemy
// that it has lost.
#include <algorithm>
#include <utility>

#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/doors.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/sight.h"

namespace game {
namespace {

constexpr float kFresh = 2.5f;  // [s] for which it is worth going after an enemy out of sight

}  // namespace

void Bot::think_now(const Sense& sensed) {
    _think_queued = false;
    const Mode& mode = Mode::current();
    const bool able = alive && !puppet && !downed && !vehicle && !is_skydiving();
    if (able && mode.state == Mode::State::PLAYING && !mode.freeze_bots) _think(sensed);
}

void Bot::_think(const Sense& sensed) {
    constexpr float kSeldom = 1.5f;  // [s]: bots far from everybody think once a second, drivers not at all
    const float since = std::min(time - std::exchange(mind_.thought_at, time), kSeldom);
    mind_.thought_after = _lod_div > 1 ? since : THINK_INTERVAL;
    _update_target(sensed);
    if (!_target && std::exchange(dance_.crouch_t, 0.0f) > 0) _set_crouch(false);
    mind_.pushing = false;
    Doors::current().open_near(feet(), DOOR_REACH, *this);
    if (time < busy_until_ || _flee_grenade() || _flee_fire()) return;
    if (!_target && gun_.reload <= 0 && ammo < def->mag / 2 && since_threat() > 1.5f) reload();

    if (swimming && !advances()) _back_to_objective();  // in the water a bot neither fights nor hides
    const Tactic now = mind_.tactic;
    if (dance_.crouch_t <= 0 && now != Tactic::ADVANCE && now != Tactic::COVER) _set_crouch(false);
    if (now != Tactic::ADVANCE) mind_.fight_time += mind_.thought_after;
    switch (now) {
        case Tactic::ADVANCE: advance_state(); break;
        case Tactic::FIGHT: fight_state(); break;
        case Tactic::COVER: cover_state(); break;
        case Tactic::PEEK: peek_state(); break;
        case Tactic::HUNT: hunt_state(); break;
    }
    leave_lost_fight();
    check_stuck();
}

// Whatever the bot ducked for is over.
void Bot::_set_tactic(Tactic to, float timer) {
    mind_.tactic = to, mind_.timer = timer;
    dance_.crouch_t = 0;
    _set_crouch(false);
}

// --- the states --------------------------------------------------------------------------------------------

void Bot::advance_state() {
    if (swimming) return _advance_think();
    const float distance = glm::distance(feet(), _target ? _target->world_position() : threat_.pos);
    const float age = since_threat();
    if (_target) {
        if (distance <= engage_range()) return _engage(true);
    } else if (age < 2 && wounds_.recent > 0 && distance <= Sight::HEAR_DISTANCE) {
        if (!_take_cover()) _start_hunt();
        return;
    } else if (age < kFresh && distance <= habits().hunt_within && skill >= habits().hunt_skill &&
               worth_a_hunt()) {
        return _start_hunt();
    }
    _advance_think();
}

void Bot::fight_state() {
    if (!_target) {
        _try_frag(threat_.pos);
        if (!somewhere(mind_.cover_pos) || chance(0.5f)) return _start_hunt();
        _set_tactic(Tactic::COVER, luck(0.8f, 1.8f));
        return _go(mind_.cover_pos);
    }
    if (fights_beast()) return;
    const Vec3 enemy = _target->world_position();
    if (gg_special == "faca") return push_to(enemy, 0.6f);
    if (ammo <= 0 || health < 60 || wounds_.recent > 35) {
        const bool hides = _take_cover();
        if (hides && health < 45) _try_smoke();
        if (!hides && is_sniper() && gun_.reload > 0 && can_crouch())  // a sniper loads crouched at least
            _set_crouch(true), dance_.crouch_t = gun_.reload;
        return;
    }
    if (is_sniper() && time >= mind_.no_cover_until && glm::distance(feet(), enemy) <= 12) {
        mind_.no_cover_until = time + 5;
        _take_cover_now();
        return;
    }
    if (_wants_push()) return push_to(enemy, 1);
    if (mind_.timer > 0) return;
    if (somewhere(mind_.cover_pos) && chance(0.55f)) {
        _set_tactic(Tactic::COVER, luck(0.8f, 2));
        return _go(mind_.cover_pos);
    }
    mind_.timer = luck(1.5f, 3);
}

// The bear is faster than a bot and strikes round any corner: only the gun helps.
bool Bot::fights_beast() const { return _target && _target->team < 0; }

void Bot::cover_state() {
    if (fights_beast()) return _engage(false);
    if (!_arrived()) {
        if (_target && mind_.timer < -2.5f) mind_.no_cover_until = time + 6, _engage(false);
        return;
    }
    _set_crouch(mind_.cover_crouch);
    if (_target && !_covered_from(_target->world_position())) return _engage(false);
    fill_up();
    if (since_threat() < 4) _try_frag(threat_.pos);
    const bool fit = health > 70 || since_damage > 9 || bandages <= 0;
    if (mind_.timer > 0 || gun_.reload > 0 || wounds_.heal_t > 0 || !fit) return;
    _set_tactic(Tactic::PEEK, 2.5f);
    if (!mind_.cover_crouch) _go(mind_.peek_pos);
}

void Bot::peek_state() {
    if (_target) {
        _set_tactic(Tactic::FIGHT, luck(1.2f, 3));
        _clear_path();
    } else if (mind_.timer <= 0 || (_arrived() && mind_.cover_crouch)) {
        _start_hunt();
    }
}

void Bot::hunt_state() {
    if (_target) return _engage(false);
    if (somewhere(mind_.flank_to) && _arrived() && mind_.timer > 0)
        return _go(std::exchange(mind_.flank_to, kNowhere));
    if (!_arrived() && mind_.timer > 0) return;
    mind_.flank_to = kNowhere;
    threat_.time = std::min(threat_.time, time - kFresh);  // the bot has looked: nobody is there
    _back_to_objective();
}

// --- fighting ----------------------------------------------------------------------------------------------

float Bot::engage_range() const {
    if (is_sniper()) return 130;
    if (habits().engage_range > 0) return habits().engage_range;
    if (Mode::current().is_in_zone(feet())) return 70;
    return std::clamp(def->range_far * 1.2f, 25.0f, 55.0f);
}

void Bot::_engage(bool allow_cover) {
    const Vec3 enemy = _target->world_position();
    mind_.peek_pos = feet();
    if (allow_cover) {
        const bool cares = wounds_.recent > 0 || habits().cover_unhurt;
        const bool runs = cares && gg_special != "faca" && glm::distance(feet(), enemy) > 14 &&
                          !_covered_from(enemy) && chance(0.35f + 0.5f * skill);
        if (runs && _take_cover(0.3f)) return;
        mind_.cover_pos = _find_cover(enemy, 9);
    }
    _set_tactic(Tactic::FIGHT, luck(1.5f, 3.5f));
    _clear_path();
    const Vec3 way = _flat_to(enemy);  // the bot runs on to the side to which it ran before
    sidestep(glm::dot(velocity, Vec3(-way.z, 0, way.x)) < 0 ? -1 : 1, luck(0.6f, 1.6f));
}

bool Bot::_take_cover(float timer) { return time >= mind_.no_cover_until && _take_cover_now(timer); }

bool Bot::_take_cover_now(float timer) {
    const Vec3 place = _find_cover(threat_.pos, 13);
    if (!somewhere(place)) return false;
    mind_.cover_pos = place;
    mind_.peek_pos = feet();
    _set_tactic(Tactic::COVER, timer >= 0 ? timer : luck(1.2f, 3));
    _go(place);
    return true;
}

bool Bot::_wants_push() const {
    if (is_sniper() || def->rocket || health < 50 || def->range_far > 40) return false;
    return glm::distance(feet(), _target->world_position()) > 0.7f * def->range_far;
}

void Bot::push_to(Vec3 place, float again_after) {
    mind_.pushing = true;
    if (time < mind_.push_at) return;
    mind_.push_at = time + again_after;
    _go(place);
}

bool Bot::_holds_still(float distance) const { return distance > habits().still_from && wounds_.recent <= 0; }

// Side steps, the quicker the more skilled the bot; now and then it ducks or jumps.
void Bot::_fight_moves(float dt, float distance) {
    dance_.move_cd -= dt, dance_.jump_cd -= dt, dance_.duck_cd -= dt;
    if (countdown(dance_.crouch_t, dt)) _set_crouch(false);
    if (is_sniper() || wounds_.heal_t > 0 || !is_on_floor()) return;
    if (!dance_.dodge && (_holds_still(distance) || dance_.move_cd > 0)) return;
    dance_.move_cd = luck(0.5f, 1.4f) * lerp(1.4f, 0.7f, skill);
    float what = luck(0, 1);
    if (std::exchange(dance_.dodge, false)) {
        sidestep(-dance_.strafe_dir, luck(0.5f, 1.2f));
        what = luck(0.3f, 1);
    }
    if (what < 0.35f) {
        sidestep(-dance_.strafe_dir, luck(0.4f, 1.1f));
    } else if (what < 0.7f && can_crouch()) {
        if (dance_.duck_cd > 0) return;
        _set_crouch(true);
        dance_.crouch_t = luck(0.25f, 0.7f);
        dance_.duck_cd = luck(5, 12);
    } else if (distance < 45 && dance_.jump_cd <= 0 && chance(0.35f + 0.4f * skill)) {
        _set_crouch(false);
        dance_.crouch_t = 0;
        velocity.y = JUMP_VELOCITY;
        dance_.jump_cd = luck(2, 4.5f);
    }
}

// A bot that turned at each hit of a burst would tremble on the spot.
void Bot::sidestep(int dir, float seconds) {
    constexpr float kOneSide = 0.45f;  // [s] at least
    if (dir != dance_.strafe_dir && time - dance_.turned_at < kOneSide) return;
    if (dir != dance_.strafe_dir) dance_.turned_at = time;
    dance_.strafe_dir = dir, dance_.strafe_timer = seconds;
}

// --- after the enemy ---------------------------------------------------------------------------------------

void Bot::_start_hunt() {
    _try_frag(threat_.pos);
    worth_a_hunt() ? hunt(threat_.pos, luck(5, 9)) : _back_to_objective();
}

// Far enemies are followed only where the bot's task is.
bool Bot::worth_a_hunt() const {
    const Vec3 task = objective_point();
    return glm::distance(feet(), threat_.pos) <= 35 ||
           (somewhere(task) && glm::distance(threat_.pos, task) <= habits().hunt_from_task);
}

void Bot::hunt(Vec3 place, float seconds) {
    if (!alive) return;
    threat_.pos = place;
    mind_.flank_to = kNowhere;
    _set_tactic(Tactic::HUNT, seconds);
    if (!try_to_flank()) _go(place);
}

// People are attacked from the side, now and then.
bool Bot::try_to_flank() {
    const bool person = eyes_.lost_target && is_person(*eyes_.lost_target);
    const Vec3 enemy = threat_.pos;
    if (!person || glm::distance(feet(), enemy) <= 10 || !chance(0.5f * skill)) return false;
    const Vec3 way = _flat_to(enemy), across = Vec3(-way.z, 0, way.x) * float(side());
    const Vec3 there = nav_closest(enemy + across * luck(6, 9));
    if (glm::distance(there, enemy) <= 4 || std::abs(there.y - enemy.y) > 3) return false;
    mind_.flank_to = enemy;
    mind_.timer += 5;
    _go(there);
    return true;
}

void Bot::alert(Vec3 danger) {
    if (alive && !_target) threat_ = {danger, time - 1};
}

void Bot::_call_out() {
    if (!habits().calls_out || time < mind_.call_at) return;
    mind_.call_at = time + 3;
    for (const Ref<Fighter>& it : Mode::current().combatants)
        if (auto* friendly = dynamic_cast<Bot*>(it.get()); friendly && friendly != this &&
                                                           friendly->team == team && !friendly->puppet &&
                                                           glm::distance(friendly->feet(), feet()) <= 35)
            friendly->alert(_target->world_position());
}

// --- the objective -----------------------------------------------------------------------------------------

Vec3 Bot::objective_point() const { return Mode::current().zone_pos_for(*this); }

void Bot::_back_to_objective() {
    _set_tactic(Tactic::ADVANCE);
    mind_.fight_time = 0;
    mind_.cover_pos = kNowhere;
    _new_objective();
}

void Bot::_new_objective() {
    _set_crouch(false);
    const ObjectiveSpot spot = Mode::current().get_objective_spot(*this);
    mind_.hold_crouch = spot.crouch;
    mind_.idle_timer = is_sniper() ? luck(4, 9) : luck(2, 5);
    if (somewhere(spot.pos)) _go(spot.pos);
}

void Bot::_advance_think() {
    if (driving._vehicle_think()) return;
    if (const int version = Mode::current().zone_version; version != mind_.zone_version) {
        mind_.zone_version = version;
        return _new_objective();
    }
    if (!_arrived()) return;
    _set_crouch(mind_.hold_crouch);
    mind_.idle_timer -= mind_.thought_after;
    if (mind_.idle_timer <= 0) _new_objective();
}

void Bot::leave_lost_fight() {
    if (advances() || _target) return;
    const Mode& mode = Mode::current();
    const bool outside = !mode.is_in_zone(feet());
    const bool burns = mode.storm() && outside && mind_.tactic != Tactic::COVER;
    // an enemy seen just now would turn the bot back at once
    const bool over = mind_.fight_time > 18 && since_threat() > kFresh;
    if (!(over && outside) && !burns) return;
    mind_.flank_to = kNowhere;
    _back_to_objective();
}

void Bot::check_stuck() {
    constexpr float kMoved = 0.15f, kFree = 1.5f;  // [m]
    const float patience = is_crouching ? 3 : 1;   // [s]
    const float moved = glm::distance(feet(), mind_.last_pos);
    mind_.last_pos = feet();
    note_progress();
    if (_arrived() || _target || moved >= kMoved || flee_.lets_it) {
        mind_.stuck_timer = 0;
        return;
    }
    mind_.stuck_timer += THINK_INTERVAL;
    if (mind_.stuck_timer <= patience) return;
    mind_.stuck_timer = 0;
    if (glm::distance(feet(), mind_.stuck_at) > kFree) mind_.stuck_at = feet(), mind_.tries = 0;
    ++mind_.tries;
    if (mind_.tries % 2 == 1 && climb_over(_path_dir())) return;
    if (mind_.tries > 2 && squeeze_out()) return;
    if (is_on_floor()) velocity.y = JUMP_VELOCITY;
    advances() ? _new_objective() : _back_to_objective();
}

// The bot moves and gets nowhere, in a narrow stairway or behind a chair: for a while it follows its path alone.
void Bot::note_progress() {
    constexpr float kSomeWay = 3, kPatient = 8, kGlides = 3;  // [m, s, s]
    if (_arrived() || _target || flee_.lets_it || glm::distance(feet(), mind_.here) > kSomeWay) {
        mind_.here = feet(), mind_.here_since = time;
    } else if (time - mind_.here_since > kPatient) {
        mind_.here_since = time;
        mind_.glides_until = time + kGlides;
    }
}

// Climbs over what is no higher than a person could: the bot may have jumped into a bin.
bool Bot::climb_over(Vec3 way) {
    if (!is_on_floor() || way == Vec3(0)) return false;
    for (float high : {0.9f, 1.3f, 1.7f, 2.1f}) {
        const Vec3 up(0, high, 0);
        if (test(feet(), up)) return false;
        if (test(feet() + up, way)) continue;
        _set_crouch(false);
        velocity = way * RUN_SPEED + Vec3(0, std::sqrt(2 * GRAVITY * (high + 0.2f)), 0);
        return true;
    }
    return false;
}

// Wedged between things that it can't climb, the bot gets past them somehow, though never through a wall.
bool Bot::squeeze_out() {
    constexpr int kWays = 12;
    constexpr float kFar = 3;  // [m]
    for (float reach : {1.0f, 2.0f})
        for (int i = 0; i < kWays; ++i) {
            const Vec3 there = nav_closest(feet() + reach * from_yaw_forward(2 * kPi * float(i) / kWays));
            const float way = glm::distance(there, feet());
            if (way < 0.5f || way > kFar || !fits(there + Vec3(0, 0.05f, 0), STAND_HEIGHT)) continue;
            const Vec3 high(0, STAND_HEIGHT, 0);
            if (_blocked(feet() + high, there + high) == Cover::hard) continue;
            _set_crouch(false);
            set_position(there + Vec3(0, 0.05f, 0));
            return true;
        }
    return false;
}

void Bot::work(float seconds) {
    busy_until_ = time + seconds;
    if (!is_crouching) _set_crouch(true);
}

}  // namespace game
