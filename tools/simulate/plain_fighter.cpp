/*
 * Drives a simple fighter, step by step: its clocks run on, now and then it looks for the nearest
 * visible enemy, it shoots at the one it has, and then it moves. With an enemy it stands still;
 * without one it follows a path to the mode's objective. Paths are asked for from the navigation
 * and arrive through a callback, so the fighter may wait a while without one.
 */
#include "tools/simulate/plain_fighter.h"

#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/mode.h"
#include "game/shared/navigation.h"

using namespace game;

namespace {
constexpr float kSpeed = 4.5f, kGravity = 15, kSight = 45;  // [m/s], [m/s²], [m]
constexpr float kThinkEvery = 0.25f, kShotEvery = 0.3f;     // [s]
constexpr float kBelowAll = -60;                            // [m]
constexpr double kHits = 0.3;                               // share of the shots
}  // namespace

void PlainFighter::enter() {
    BotSoldier::enter();
    join(Group::damageable);
    set_layers(collision::world, collision::world | collision::doors);
}

void PlainFighter::respawn_at(Vec3 place) {
    BotSoldier::respawn_at(place);
    // Floor, path and enemy belong to the old place. The empty path makes walk() ask for a new
    // one.
    leave_floor();
    path_.clear();
    enemy_ = {};
}

void PlainFighter::step(float dt) {
    if (!alive || puppet || Mode::current().state != Mode::State::PLAYING || Mode::current().freeze_bots)
        return;
    if (world_position().y < kBelowAll) return void(fall_out_of_the_world());
    time += dt;
    think_in_ -= dt;
    shot_in_ -= dt;
    if (think_in_ <= 0) look_round();
    // Looks are 0.25 s apart, so the enemy may have died since the last one.
    if (enemy_ && enemy_->alive) shoot();
    walk(dt);
}

void PlainFighter::fall_out_of_the_world() {
    Damage damage;
    damage.name = "Queda", damage.damage = 1000;
    // Passes by armour, and names nobody as the killer.
    damage.ignore_armor = damage.storm = true;
    take_damage(damage.damage, world_position(), nullptr, damage);
}

void PlainFighter::look_round() {
    think_in_ = kThinkEvery;
    enemy_ = {};
    // Begins as the range of sight and shrinks to the best find, so the ray is spared for those
    // farther away.
    float nearest = kSight;
    const Vec3 eye = eye_point();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one == this || is_ally(*this, *one)) continue;
        const Vec3 chest = one->world_position() + Vec3(0, 1.3f, 0);
        const float away = glm::distance(eye, chest);
        if (away >= nearest) continue;
        const Hit hit = PhysicsWorld::of_current().ray(eye, chest, {.mask = collision::world, .self = this});
        // A ray that meets the enemy's own body still counts as a clear view.
        if (hit && hit.body != static_cast<Body*>(one.get())) continue;
        nearest = away, enemy_ = one;
    }
}

void PlainFighter::shoot() {
    set_yaw(yaw_forward(enemy_->world_position() - world_position()));
    if (shot_in_ > 0) return;
    shot_in_ = kShotEvery;
    last_shot_time = time;
    // A miss costs the same wait and counts as a shot, since both times are set above.
    if (game().fx_rng.real() > kHits) return;
    const Damage damage = damage_of(WeaponData::get_def(weapon_id.empty() ? "pistola" : weapon_id));
    enemy_->take_damage(25, enemy_->world_position() + Vec3(0, 1.2f, 0), this, damage);
}

void PlainFighter::walk(float dt) {
    Mode& mode = Mode::current();
    const Vec3 here = world_position();
    while (!path_.empty() && flat_distance(path_.front(), here) < 0.5f) path_.erase(path_.begin());
    // asked_ is tested before the budget, so that a fighter who waits for an answer takes no share
    // of it.
    if ((path_.empty() || zone_version_ != mode.zone_version) && !asked_ &&
        Navigation::current().take_path_budget()) {
        zone_version_ = mode.zone_version;
        // Set before the call, so that even an answer given at once would clear it. If the zone
        // changes during the wait, the version noted above differs and another path is asked for
        // afterwards.
        asked_ = true;
        Navigation::current().nav_path_async(
            *this, here, mode.get_objective_spot(*this).pos,
            [this](Navigation::Path path) { asked_ = false, path_ = std::move(path); });
    }
    Vec3 wished(0);
    if (!path_.empty() && !enemy_) {
        wished = kSpeed * normalise(flat(path_.front() - here));
        set_yaw(yaw_forward(wished));
    }
    // Falling goes on even when the fighter stands still for an enemy; on the floor the downward
    // speed is dropped, or it would keep growing.
    velocity = {wished.x, is_on_floor() ? 0 : velocity.y - kGravity * dt, wished.z};
    move(dt);
    if (is_on_wall() && wished != Vec3(0)) step_up(here, wished * dt, 0.38f);
}
