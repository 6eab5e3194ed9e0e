/*
 * Turns what the player can see into pressed and released actions. Each step looks for an enemy
 * when that is due, aims and fires, and then either flees or walks along a path. The path comes
 * from navigation by a callback and is asked for again once it is used up or dropped; a pilot that
 * makes no headway works through a cycle of ways to get free. Fighting and moving share the set of
 * held actions and one beat that times taps and swaying.
 */
#include "tools/together/pilot.h"

#include "engine/input/input.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/mode_views.h"
#include "game/shared/replica.h"
#include "game/shared/shop.h"
#include "game/weapons/grenade.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kSight = 90, kTurns = 6, kSure = 0.04f;  // [m], [rad/s], [rad]
constexpr float kLookEvery = 0.25f;                      // [s]

// The order of the cases decides. A planted bomb draws both teams, its carrier heads for the first
// site of the plan, a bomb on the ground draws only attackers, and the rest pick a random
// waypoint. The plan must have a site and a waypoint.
Vec3 goal_of(const Player& me) {
    const BombView* bomb = Mode::current().bomb_view();
    const BombPlan* plan = GameMap::current().bomb_plan();
    if (!bomb || !plan) return Mode::current().get_objective_spot(me).pos;
    if (bomb->phase == "plantada" && somewhere(bomb->bomb_pos)) return bomb->bomb_pos;
    if (bomb->bomb_carrier == &me) return plan->sites.begin()->second.center;
    if (bomb->bomb_state == "chao" && me.team == bomb->attackers && somewhere(bomb->bomb_pos))
        return bomb->bomb_pos;
    auto any = plan->waypoints.begin();
    std::advance(any, Game::current().fx_rng.whole(0, int(plan->waypoints.size()) - 1));
    return any->second;
}

// With nobody to go for, the answer is the pilot's own place.
Vec3 nearest_person(const Player& me) {
    Vec3 best = me.feet();
    float nearest = kInfinity;
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        const auto* replica = dynamic_cast<const Replica*>(one.get());
        if (!replica || replica->net_code <= 0 || !one->alive) continue;
        const float away = glm::distance(one->world_position(), me.feet());
        if (away < nearest) nearest = away, best = one->world_position();
    }
    return best;
}

}  // namespace

// Where a person would go: bots have orders that only the host knows.
Vec3 Pilot::choose_goal(const Player& me) { return seeks_people ? nearest_person(me) : goal_of(me); }
bool Pilot::takes_what_is_offered() const { return !HudCalls::current().interact_text.empty(); }

// Input hears only of changes, so callers can state the wished state in every step. An action must
// be let go before it can be pressed afresh.
void Pilot::hold(std::string_view action, bool on) {
    if (held_.contains(action) == on) return;
    Input& input = Input::of_current();
    on ? input.press(action) : input.release(action);
    if (on)
        held_.emplace(action);
    else
        held_.erase(held_.find(action));
}

void Pilot::step(float dt) {
    auto* me = dynamic_cast<Player*>(Fighter::local());
    if (!me || !Mode::present() || Mode::current().state != Mode::State::PLAYING || resting || !me->alive) {
        // Goes over a copy, because hold() erases from the set during the loop.
        for (const std::string& action : std::set(held_)) hold(action, false);
        enemy_ = {}, path_.clear();
        trail_.end();
        if (me && !resting) come_back();
        return;
    }
    ShopScreen::current().close();
    beat_ += dt;
    // A tap of 0.1 s in every 0.8 s: the release between taps makes each one a new press.
    const bool now = std::fmod(beat_, 0.8f) < 0.1f;
    if (me->is_skydiving()) return hold("jump", now && me->sky_state == SkyState::PLANE);
    if (me->vehicle) return hold("move_forward", false), hold("interact", now);  // pilots go on foot
    if ((look_in_ -= dt) <= 0) look_round(*me);
    fight(*me, dt);
    // Fleeing sets the movement keys itself, so walking must not follow in the same step and
    // overwrite them.
    if (!has_eyes || !flees(*me)) walk(*me, dt);
}

// Out of the fire and away from a grenade that the pilot has seen fall.
bool Pilot::flees(Player& me) {
    constexpr float kNoticed = 0.8f, kWide = 0.8f, kBlast = 6;  // [s, m, m]
    const Vec3 here = me.feet();
    Vec3 away{0};
    for (const Ref<Grenade>& fire : Grenade::live_fires())
        if (fire && glm::distance(fire->world_position(), here) < Grenade::FIRE_RADIUS + kWide)
            away += normalise(flat(here - fire->world_position()));
    for (const Ref<Grenade>& it : Grenade::live_frags())
        if (it && !it->_done && it->_t > kNoticed && glm::distance(it->world_position(), here) < kBlast)
            away += normalise(flat(here - it->world_position()));
    // Each danger adds a push of length one. A sum of zero means that there is none, or that the
    // pushes cancel out.
    if (away == Vec3(0)) return false;
    away = normalise(away);
    const float ahead = glm::dot(away, normalise(flat(me.camera->forward())));
    const float right = glm::dot(away, normalise(flat(me.camera->right())));
    // 0.38 is the cosine of about 68 degrees, so neighbouring keys overlap and give eight
    // directions. A way out 30 degrees to the right of the view has 0.87 ahead and 0.5 right, and
    // presses both keys.
    hold("move_forward", ahead > 0.38f), hold("move_back", ahead < -0.38f);
    hold("move_right", right > 0.38f), hold("move_left", right < -0.38f);
    hold("sprint", ahead > 0.38f);
    return true;
}

void Pilot::come_back() {
    if (Mode::present() && Mode::current().state == Mode::State::PLAYING && Shop::current().can_deploy())
        Shop::current().deploy_player();
}

void Pilot::look_round(const Player& me) {
    constexpr float kRemembers = 1.5f;  // [s]
    look_in_ = kLookEvery;
    // Grows by one interval a look and returns to 0 when somebody is seen. An enemy out of sight
    // is thus kept for six looks, up to 1.5 s, and dropped at the seventh.
    lost_for_ += kLookEvery;
    if (lost_for_ > kRemembers || !sees_enemy()) enemy_ = {};
    const Fighter* before = enemy_.get();
    // A far range of 10 m still gives 30 m, 40 m gives 60 m, and 80 m is cut to 90 m.
    float nearest = std::clamp(1.5f * me.weapon->def.range_far, 30.0f, kSight);  // whom the pilot can hit
    const Vec3 eye = me.camera->world_position();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one == &me || is_ally(me, *one) || !one->visible()) continue;
        const Vec3 chest = one->world_position() + Vec3(0, 1.1f, 0);
        const float away = glm::distance(eye, chest);
        if (away >= nearest) continue;
        constexpr float kBefore = 0.6f, kFelt = 3;  // cosine, [m]
        // Outside about 53 degrees from the middle of the view nobody is noticed, except within 3
        // m or when already the enemy.
        if (has_eyes && away > kFelt && one != before &&
            glm::dot(me.camera->forward(), (chest - eye) / away) < kBefore)
            continue;
        // The line to the chest is free if it meets nothing, meets that person's own body, or ends
        // within 0.8 m of the chest.
        const Hit hit = PhysicsWorld::of_current().ray(eye, chest, {.mask = collision::world, .self = &me});
        if (hit && hit.body != static_cast<Body*>(one.get()) && glm::distance(hit.point, chest) > 0.8f)
            continue;
        // The limit shrinks with each find, so the loop ends with the nearest one.
        nearest = away, enemy_ = one, lost_for_ = 0;
    }
}

// The pilot's eyes follow once a frame: a pilot that turned in each of its steps would look past it.
float Pilot::face(Player& me, Vec3 point, float dt) {
    const Vec3 way = normalise(point - me.camera->world_position()), looks = me.camera->forward();
    // The remainder takes the short way round: from 170 to -170 degrees it is 20 degrees, not
    // -340.
    const float yaw = std::remainder(yaw_forward(way) - yaw_forward(looks), 2 * kPi);
    const float pitch = std::asin(way.y) - std::asin(looks.y);
    // The allowance gathers over the steps and is spent at the first call in a new frame. Three
    // steps of 1/60 s allow 0.3 rad at once.
    can_turn_ += kTurns * dt;
    if (const int64_t frame = game().frame_number(); std::exchange(turned_in_, frame) != frame) {
        const float most = std::exchange(can_turn_, 0.0f);
        me.turn(std::clamp(yaw, -most, most), std::clamp(pitch, -most, most));
    }
    // The angle as it was before this call turned the player.
    return std::hypot(yaw, pitch);
}

// The pilot's hand wanders round the middle of its target.
Vec3 Pilot::aimed_at(const Player& me) const {
    const Vec3 chest = enemy_->world_position() + Vec3(0, 1.1f, 0);
    // The miss grows with distance: an astray of 0.5 gives 0.5 m at 20 m and 1 m at 40 m.
    const float off = astray * glm::distance(chest, me.feet()) / 20;
    return chest + off * Vec3(std::sin(2.3f * beat_), 0.5f * std::sin(3.1f * beat_), std::cos(1.7f * beat_));
}

void Pilot::fight(Player& me, float dt) {
    const bool sees = sees_enemy();
    sees_for_ = sees ? sees_for_ + dt : 0;
    // The delay is tested last, so that the pilot already turns to its enemy while it waits to
    // shoot.
    const bool aims = sees && face(me, aimed_at(me), dt) < kSure && sees_for_ >= late;
    // Even a pilot that seeks people may fire in the first 0.15 s of every 1.6 s.
    const bool spares = seeks_people && std::fmod(beat_, 1.6f) > 0.15f;
    Weapon& weapon = *me.weapon;
    hold("ads", sees && !seeks_people);
    // lost_for_ is 0 only if the latest look found the enemy. A weapon that is not automatic is
    // let go every other step, since each shot needs a new press.
    hold("fire", aims && lost_for_ <= 0 && !spares && (weapon.def.automatic || !held_.contains("fire")));
    const bool empty = weapon.is_gun() && weapon.ammo == 0, spent = empty && weapon.reserve() == 0;
    hold("reload", empty && !held_.contains("reload"));
    hold("weapon_2", spent && !held_.contains("weapon_2"));
}

// --- its way -----------------------------------------------------------------------------------------------

void Pilot::ask_way(const Player& me) {
    // Stays set until the answer comes, so that walk() does not ask again in each step.
    asked_ = true;
    const Vec3 goal = choose_goal(me);
    Navigation::current().nav_path_async(*this, me.feet(), goal, [this, goal](Navigation::Path way) {
        asked_ = false;
        take_way(std::move(way), goal);
    });
}

void Pilot::take_way(Navigation::Path way, Vec3 goal) {
    constexpr float kThere = 4, kStorey = 1.2f, kBack = 8, kStrides = 8;  // [m]
    constexpr int kSure = 2;
    const auto* me = dynamic_cast<Player*>(Fighter::local());
    if (!me) return;
    const Vec3 here = me->feet();
    const bool above = !way.empty() && !me->swimming && std::abs(way.front().y - here.y) > kStorey;
    const bool leads_on = !way.empty() && flat_distance(way.back(), here) > kThere / 2;
    if (leads_on && !above) {
        path_ = std::move(way), corner_ = here, dead_ends_ = 0;
        // Cuts the way after the corner at which the leg is used up. With a leg of 80 and corners
        // 50 m apart, 30 is left after the first stretch and -20 after the second, so three points
        // stay. The resize also ends the loop.
        float left = leg;
        for (size_t i = 1; i < path_.size(); ++i)
            if ((left -= glm::distance(path_[i - 1], path_[i])) < 0) path_.resize(i + 1);
    } else if (above) {  // what is known there is another floor
        path_ = trail_.back(kBack);
    } else if (flat_distance(goal, here) > kThere && ++dead_ends_ > kSure) {  // over the edge of a roof
        // The third dead end in a row leads 8 m straight toward the goal, the fourth turns 0.5 rad
        // to one side, the fifth 1 rad to the other. A way that leads on starts the count again.
        const float astray = 0.5f * float(dead_ends_ - kSure - 1) * (dead_ends_ % 2 ? 1.0f : -1.0f);
        path_ = {here + from_yaw(astray) * normalise(flat(goal - here)) * kStrides};
    }
}

// Toward the next corner, as high as the eyes when that is near.
Vec3 Pilot::ahead(const Player& me) const {
    const Vec3 eye = me.camera->world_position(), way = path_.front() - me.feet();
    // Limits the view to about 27 degrees up or down: a corner 4 m ahead and 3 m up is looked at
    // as if 2 m up.
    const float steep = glm::length(flat(way)) / 2;
    return eye + Vec3(way.x, std::clamp(way.y, -steep, steep), way.z);
}

// Whoever turns too early at the foot of a stairway runs against its side.
bool Pilot::has_passed(const Player& me) const {
    constexpr float kThere = 0.12f, kNear = 0.6f, kStorey = 1.2f;  // [m], the last over the feet
    const Vec3 left = path_.front() - me.feet();
    const float away = glm::length(flat(left));
    if (!me.swimming && std::abs(left.y) > kStorey) return false;
    // Near a corner it is enough to have crossed the line through it at right angles to the
    // stretch before. Whoever comes by 0.4 m to the side would otherwise turn back for it.
    return away < kThere || (away < kNear && glm::dot(flat(left), flat(path_.front() - corner_)) <= 0);
}

void Pilot::walk(Player& me, float dt) {
    constexpr float kFullView = 7;  // [m]
    const Vec3 here = me.feet();
    while (!path_.empty() && has_passed(me)) corner_ = path_.front(), path_.erase(path_.begin());
    if (path_.empty() && !asked_) ask_way(me);
    const bool stands =
        enemy_ && !(seeks_people && glm::distance(enemy_->world_position(), here) > kFullView);
    const bool goes = !path_.empty() && !stands;
    const bool hit = me.time - me.last_hit_time < 1 && somewhere(me.last_hit_from);
    if (hit && !enemy_)
        face(me, me.last_hit_from + kUp, dt);
    else if (goes && !enemy_)
        face(me, ahead(me), 3 * dt);
    const bool to_the_left = std::fmod(beat_, 2.4f) < 1.2f;

    const bool stays = stands || hit || me.is_healing();
    trail_.step(here, stays ? std::nullopt : std::optional(path_.empty() ? here : path_.front()), dt);
    // Counts only unbroken time in which the pilot wants to go but hardly moves.
    stuck_ = goes && glm::length(flat(me.velocity)) < 0.5f ? stuck_ + dt : 0;
    climbs_ -= dt, ducks_ -= dt, aside_ -= dt, tries_in_ -= dt;
    const bool tries = climbs_ > 0 || ducks_ > 0 || aside_ > 0;
    if (!stands && tries_in_ <= 0 && (stuck_ > 0.6f || trail_.waits() > Trail::PATIENCE)) free_himself(me);

    const bool aside = aside_ > 0 && !enemy_;
    hold("move_forward", goes && !aside);
    hold("move_back", aside);
    hold("move_left", aside ? to_left_ : runs_about && stands && to_the_left);
    hold("move_right", aside ? !to_left_ : runs_about && stands && !to_the_left);
    hold("jump", climbs_ > 0 && !aside);
    hold("sprint", sprints && goes && !tries);
    // Crouching is a toggle: it is pressed only while the player's stance differs from the wish,
    // and let go in the next step.
    hold("crouch", me.is_crouching != (ducks_ > 0) && !me.swimming && !held_.contains("crouch"));
    if (aside) return;
    work();
}

// One thing after another, as a person would: over it, below it, past it, and at last back to where it came from.
void Pilot::free_himself(Player& me) {
    constexpr float kFree = 6, kBack = 7;  // [m]
    // More than 6 m from the last trouble is a new place, and the cycle starts from its first try.
    if (glm::distance(me.feet(), stuck_at_) > kFree) stuck_at_ = me.feet(), tries_ = 0;
    stuck_ = 0, tries_in_ = 2.5f;
    switch (tries_++ % 5) {
        // The shorter wait lets ducking follow as soon as the jump is over.
        case 0: climbs_ = tries_in_ = 0.9f; break;
        case 1: ducks_ = 2; break;
        case 2: climbs_ = 2.4f; break;
        case 3:
            aside_ = 1, to_left_ = !to_left_;
            path_.clear();
            break;
        // The fifth try goes back 7 m, the tenth 14 m.
        default: path_ = trail_.back(kBack * float(tries_) / 5);
    }
}

// At a site the pilot plants, at the charge it defuses.
void Pilot::work() {
    const BombView* bomb = Mode::current().bomb_view();
    // A hint of the bomb keeps the key down without a break, while an offered thing gets only
    // taps.
    const bool works = bomb && !bomb->action_hint.empty();
    const bool takes = std::fmod(beat_, 0.8f) < 0.1f && takes_what_is_offered();
    hold("interact", !enemy_ && (works || takes));
}

}  // namespace game
