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
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kSight = 60, kTurns = 6, kSure = 0.04f;  // [m], [rad/s], [rad]
constexpr float kLookEvery = 0.25f;                      // [s]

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
        for (const std::string& action : std::set(held_)) hold(action, false);
        enemy_ = {}, path_.clear();
        if (me && !resting) come_back();
        return;
    }
    if (ShopScreen::current().is_open()) ShopScreen::current().close();
    beat_ += dt;
    const bool now = std::fmod(beat_, 0.8f) < 0.1f;
    if (me->is_skydiving()) return hold("jump", now && me->sky_state == SkyState::PLANE);
    if (me->vehicle) return hold("move_forward", false), hold("interact", now);  // he goes on foot
    if ((look_in_ -= dt) <= 0) look_round(*me);
    fight(*me, dt);
    walk(*me, dt);
}

void Pilot::come_back() {
    if (Mode::present() && Mode::current().state == Mode::State::PLAYING && Shop::current().can_deploy())
        Shop::current().deploy_player();
}

void Pilot::look_round(const Player& me) {
    look_in_ = kLookEvery;
    enemy_ = {};
    float nearest = kSight;
    const Vec3 eye = me.camera->world_position();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one == &me || is_ally(me, *one) || !one->visible()) continue;
        const Vec3 chest = one->world_position() + Vec3(0, 1.1f, 0);
        const float away = glm::distance(eye, chest);
        if (away >= nearest) continue;
        const Hit hit = PhysicsWorld::of_current().ray(eye, chest, {.mask = collision::world, .self = &me});
        if (hit && hit.body != static_cast<Body*>(one.get()) && glm::distance(hit.point, chest) > 0.8f)
            continue;
        nearest = away, enemy_ = one;
    }
}

float Pilot::face(Player& me, Vec3 point, float dt) {
    const Vec3 way = normalise(point - me.camera->world_position()), looks = me.camera->forward();
    const float yaw = std::remainder(yaw_forward(way) - yaw_forward(looks), 2 * kPi);
    const float pitch = std::asin(way.y) - std::asin(looks.y), most = kTurns * dt;
    me.turn(std::clamp(yaw, -most, most), std::clamp(pitch, -most, most));
    return std::hypot(yaw, pitch);
}

void Pilot::fight(Player& me, float dt) {
    const bool sees = sees_enemy();
    const bool aims = sees && face(me, enemy_->world_position() + Vec3(0, 1.1f, 0), dt) < kSure;
    const bool spares = seeks_people && std::fmod(beat_, 1.6f) > 0.15f;
    Weapon& weapon = *me.weapon;
    hold("ads", sees && !seeks_people);
    hold("fire", aims && !spares && (weapon.def.automatic || !held_.contains("fire")));
    hold("reload", weapon.is_gun() && weapon.ammo == 0 && !held_.contains("reload"));
}

void Pilot::walk(Player& me, float dt) {
    const Vec3 here = me.feet();
    while (!path_.empty() && flat_distance(path_.front(), here) < 0.6f) path_.erase(path_.begin());
    if (path_.empty() && !asked_) {
        asked_ = true;
        const Vec3 goal = choose_goal(me);
        Navigation::current().nav_path_async(
            *this, here, goal, [this](Navigation::Path path) { asked_ = false, path_ = std::move(path); });
    }
    constexpr float kFullView = 7;  // [m]
    const bool stands =
        enemy_ && !(seeks_people && glm::distance(enemy_->world_position(), here) > kFullView);
    const bool goes = !path_.empty() && !stands;
    if (goes && !enemy_) face(me, path_.front() + Vec3(0, me.camera->world_position().y - here.y, 0), 3 * dt);
    hold("move_forward", goes);
    const bool to_the_left = std::fmod(beat_, 2.4f) < 1.2f;
    hold("move_left", runs_about && stands && to_the_left);
    hold("move_right", runs_about && stands && !to_the_left);
    stuck_ = goes && glm::length(flat(me.velocity)) < 0.5f ? stuck_ + dt : 0;
    hold("jump", stuck_ > 0.5f && stuck_ < 0.7f);
    if (stuck_ > 2) {  // below something low, or beside a way that begins behind a corner
        path_.clear(), stuck_ = 0;
        ducks_ = ducks_ > 0 ? 0 : 4;
        aside_ = 1, to_left_ = !to_left_;
    }
    hold("crouch", (ducks_ -= dt) > 0);
    const bool aside = (aside_ -= dt) > 0 && !enemy_;
    hold("move_back", aside);
    hold("move_left", aside && to_left_);
    hold("move_right", aside && !to_left_);
    if (aside) return hold("move_forward", false);

    // At a site he plants, at the charge he defuses.
    const BombView* bomb = Mode::current().bomb_view();
    const bool works = bomb && !bomb->action_hint.empty();
    const bool takes = std::fmod(beat_, 0.8f) < 0.1f && takes_what_is_offered();
    hold("interact", !enemy_ && (works || takes));
}

}  // namespace game
