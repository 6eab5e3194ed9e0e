#include "game/wildlife/bear.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/scene/graphics.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/causes.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/shared/vehicle.h"
#include "game/shared/water.h"
#include "game/wildlife/bear_look.h"

namespace game {
namespace {

struct Bears {
    std::vector<Bear*> all;
};
std::vector<Bear*>& bears() { return Game::current().scene_state<Bears>().all; }

bool is_told() { return Network::current().is_client(); }

}  // namespace

Bear& Bear::spawn(Object& mode, Vec3 point) {
    constexpr float kOver = 2.5f, kUnder = 1;  // [m] that a lair's floor may lie beside the point
    const Hit floor = PhysicsWorld::of_current().ray(point + kOver * kUp, point - kUnder * kUp);
    auto made = make<Bear>();
    made->lair = floor ? floor.point : point;
    made->set_position(made->lair + 0.1f * kUp);
    return mode.add(std::move(made));
}

const std::vector<Bear*>& Bear::all() { return bears(); }

bool Bear::wakes_at(Vec3 place, float more) {
    return std::ranges::any_of(
        bears(), [&](const Bear* it) { return it->alive && flat_distance(it->lair, place) < AGGRO + more; });
}

void Bear::warm() {
    _roar_sound();
    if (Graphics::has_display()) make<BearLook>();
}

Bear::Bear() {
    name = display_name = cause::bear;
    team = -2;
    health = max_health = MAX_HEALTH;
    set_layers(0, 0);
}

void Bear::enter() {
    Fighter::enter();
    bears().push_back(this);
    join(Group::damageable);
    set_blended(true);

    feet_ = &add<CharacterBody>(0.6f, 1.6f);
    feet_->set_layers(0, collision::world);
    feet_->set_independent(true);
    feet_->set_world_position(world_position());

    static const ShapePtr box = box_shape({1.2f, 1.5f, 2.4f});
    auto hit_box = make<StaticBody>();
    hit_box->set_layers(collision::doors, 0);
    hit_box->add_shape(box, {Mat3(1), {0, 0.95f, 0}});
    hit_box->owner_body = this;
    hit_box_ = &add(std::move(hit_box));

    look_ = &add<BearLook>();
    roar_ = &add<SoundPlayer3D>();
    roar_->sound = _roar_sound();
    roar_->reference_distance = 10;
}

void Bear::leave() {
    std::erase(bears(), this);
    Fighter::leave();
}

std::optional<Vec3> Bear::get_aim_point() const { return world_position() + Vec3(0, 1.1f, 0); }
std::optional<Vec3> Bear::get_head_point() const { return look_->head().world_position(); }

void Bear::teleport_to(Vec3 place) {
    set_world_position(place);
    feet_->set_world_position(place);
    feet_->leave_floor();
    velocity = Vec3(0);
    snap();
}

// --- what it does ------------------------------------------------------------------------------------------

// Nothing but a wall holds the bear back, so it would push a vehicle before it like a toy. A parked one is a wall.
void Bear::leave_vehicles() {
    constexpr float kNear = 10;  // [m]
    for (const VehicleBody* it : VehicleBody::all()) {
        if (flat_distance(it->world_position(), world_position()) > kNear) continue;
        for (Body* part : std::initializer_list<Body*>{feet_, hit_box_})
            if (part->ignores(*it) == it->frozen()) part->ignore(*it, !it->frozen());
    }
}

void Bear::step(float dt) {
    if (!alive) return;
    leave_vehicles();
    if (is_told()) return;
    time += dt;
    swipe_in_ = std::max(swipe_in_ - dt, 0.0f);
    choose_target();
    walk(dt);
}

void Bear::choose_target() {
    constexpr float kFar = LEASH + 8;
    if (target_ && target_->alive && glm::distance(target_->world_position(), lair) <= kFar) return;
    target_ = nullptr;
    float nearest = AGGRO;
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one->is_skydiving()) continue;
        const float far = glm::distance(one->world_position(), world_position());
        if (far < nearest) nearest = far, target_ = one;
    }
    if (target_) _wake();
}

void Bear::walk(float dt) {
    constexpr float kHomeward = 1.4f, kAtHome = 1.5f, kSleeps = 2;  // [m/s, m, m]
    const Vec3 way = flat((target_ ? target_->world_position() : lair) - world_position());
    const float far = glm::length(way), near_enough = target_ ? 0.8f * SWIPE_RANGE : kAtHome;
    const bool goes = far > near_enough && !is_deep(way / far);
    const Vec3 pace = goes ? way / far * (target_ ? SPEED : kHomeward) : Vec3(0);
    if (far > 0.2f) set_yaw(angle_blend(rotation().y, yaw_forward(way), ease(8, dt)));
    velocity = {pace.x, velocity.y, pace.z};
    if (pace != Vec3(0) || !feet_->is_on_floor()) move_feet(dt);
    if (target_ && far < SWIPE_RANGE && swipe_in_ <= 0) swipe();
    if (!target_ && far < kSleeps) awake = false;
}

void Bear::move_feet(float dt) {
    constexpr float kGravity = 20, kLost = 40;  // [m/s², m]
    velocity.y = feet_->is_on_floor() ? 0 : velocity.y - kGravity * dt;
    feet_->velocity = velocity;
    feet_->move(dt);
    velocity = feet_->velocity;
    set_world_position(feet_->world_position());
    if (world_position().y < lair.y - kLost) teleport_to(lair + 0.1f * kUp);  // over a cliff
}

// It hunts nobody into the sea, where it would find no way out.
bool Bear::is_deep(Vec3 way) const {
    constexpr float kAhead = 1.2f, kDown = 4, kWades = 1;  // [m]
    if (Water::in_water(world_position() + kWades * kUp)) return false;
    const Vec3 ahead = world_position() + kAhead * way + kUp, below = ahead - kDown * kUp;
    const Hit floor = PhysicsWorld::of_current().ray(ahead, below, {.self = this});
    return Water::in_water((floor ? floor.point : below) + kWades * kUp);
}

bool Bear::behind_wall(const Fighter& one) const {
    const Body* both[] = {&one};
    const Hit hit = PhysicsWorld::of_current().ray(*get_aim_point(), one.world_position() + kUp,
                                                   {.self = this, .without = both});
    return hit && hit.body->kind() == Kind::still;
}

// A fighter who stands above the bear on a rock, or behind a wall, is out of its reach.
void Bear::swipe() {
    const Vec3 feet = target_->world_position();
    if (std::abs(feet.y - world_position().y) > SWIPE_RANGE || behind_wall(*target_)) return;
    swipe_in_ = SWIPE_CD;
    ++swipes_;
    show_swipe();
    Damage blow;
    blow.name = cause::bear;
    target_->take_damage(SWIPE_DMG, feet + kUp, this, blow);
}

void Bear::show_swipe() {
    look_->lunge();
    if (luck(0, 1) < 0.3f) roar();
}

void Bear::roar() {
    Sfx::spatial(*roar_, world_position());
    roar_->play();
}

void Bear::_wake() {
    if (awake) return;
    awake = true;
    roar_->pitch = luck(0.85f, 1);
    roar();
}

void Bear::frame(float dt) {
    if (!alive) return;
    if (told_ && is_told()) {
        constexpr float kFollows = 14, kJump = 5;  // [1/s, m]
        const Vec3 before = position();
        const bool jumps = glm::distance(before, told_->pos) > kJump;
        const float share = jumps ? 1 : ease(kFollows, dt);
        set_position(lerp(before, told_->pos, share));
        feet_->set_world_position(world_position());  // it may have to think for itself at any time
        set_yaw(angle_blend(rotation().y, told_->yaw, share));
        velocity = jumps || dt <= 0 ? Vec3(0) : (position() - before) / dt;
    }
    look_->pose(glm::length(flat(velocity)), awake, dt);
}

// --- harm --------------------------------------------------------------------------------------------------

DamageResult Bear::take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) {
    if (!alive) return {};
    DamageResult result{.hurt = true, .zone = Zone::peito};
    if (Fighter* me = Fighter::local(); me && attacker == me) me->dealt[this] += amount;
    if (is_told()) {
        Replication::current().forward_damage(*this, amount, at, Zone::peito, attacker, damage);
        return result;
    }
    health -= amount;
    if (auto* by = dynamic_cast<Fighter*>(attacker); by && by != this && by->alive) {
        target_ = by;
        _wake();
    }
    result.killed = health <= 0;
    if (result.killed) _die(attacker);
    return result;
}

void Bear::_die(Object* attacker) {
    killer_ = attacker;
    fall_dead();
    const auto* by = dynamic_cast<const Fighter*>(attacker);
    Mode::current()._feed_message(
        printf_text("%s abateu o URSO da caverna!", by ? std::string_view(by->display_name) : "Alguem"),
        {1, 0.75f, 0.35f});
    died(*this);
}

void Bear::fall_dead() {
    alive = awake = false;
    health = 0;
    velocity = Vec3(0);
    leave_group(Group::damageable);
    hit_box_->free();
    hit_box_ = nullptr;
    look_->fall_over();
}

// --- on several machines -----------------------------------------------------------------------------------

BearState Bear::state() const {
    return {world_position(), std::remainder(rotation().y, 2 * kPi), health, awake,
            swipes_,          dynamic_cast<Fighter*>(killer_.get())};
}

void Bear::follow(const BearState& told) {
    if (!alive) return;
    const bool first = !told_;
    told_ = told;
    if (first) {
        set_position(told.pos);
        set_yaw(told.yaw);
        swipes_ = told.swipes;
    }
    health = told.health;
    if (told.awake) _wake();
    awake = told.awake;
    if (std::exchange(swipes_, told.swipes) != told.swipes) show_swipe();
    if (health > 0) return;
    first ? fall_dead() : _die(told.killer);  // a machine that comes late has missed the death
}

// --- its voice ---------------------------------------------------------------------------------------------

SoundPtr Bear::_roar_sound() {
    return made_sound("bear roar", [] {
        constexpr double kSeconds = 1.6;
        WhiteNoise noise;
        Smooth low;
        return make_wav(samples_of(kSeconds, 26000, [&](double t) {
            const double loud = smoothstep(0.0, 0.15, t) * (1 - smoothstep(0.9, 1.6, t));
            const double pitch = 85 + 25 * std::sin(7 * t);
            return (0.5 * wave(pitch, t) + 0.25 * wave(2.03 * pitch, t) + 0.9 * low(noise(), 0.15)) * loud;
        }));
    });
}

}  // namespace game
