#include "game/weapons/grenade.h"

#include <cmath>

#include "engine/scene/particles.h"
#include "game/content/assets.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/water.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade_state.h"

namespace game {
namespace {

Mat3 facing(Vec3 direction) {
    return looking_along(direction, std::abs(normalise(direction).y) < 0.98f ? kUp : Vec3(1, 0, 0));
}

}  // namespace

const std::vector<Ref<Grenade>>& Grenade::live_frags() { return GrenadeState::get().frags; }
const std::vector<Ref<Grenade>>& Grenade::live_fires() { return GrenadeState::get().fires; }

Grenade& Grenade::launch(Object& world, std::unique_ptr<Grenade> made, Vec3 start, Vec3 velocity) {
    made->set_position(start);
    Grenade& it = world.add(std::move(made));
    it.set_world_position(start);
    it.snap();
    it.set_velocity(velocity);
    return it;
}

Grenade& Grenade::throw_from(Fighter& thrower, std::string_view kind, Vec3 start, Vec3 velocity, float cook) {
    auto made = make<Grenade>();
    made->kind = kind;
    made->thrower = &thrower;
    made->_t = cook;
    Grenade& it = launch(*thrower.parent(), std::move(made), start, velocity);
    it.set_angular_velocity({luck(-9, 9), luck(-9, 9), luck(-9, 9)});
    thrower.drop_spawn_shield();
    if (&thrower == Fighter::local()) it.add_trail(BattlePass::gear("granada"));
    Events::current().thrown({thrower, kind, start, velocity, cook});
    return it;
}

Grenade& Grenade::rocket(Fighter& shooter, Vec3 start, Vec3 direction) {
    auto made = make<Grenade>();
    made->kind = "rocket";
    made->thrower = &shooter;
    made->set_local({facing(direction), start});
    Events::current().thrown({shooter, "rocket", start, direction});
    return launch(*shooter.parent(), std::move(made), start, normalise(direction) * ROCKET_SPEED);
}

Grenade& Grenade::air_bomb(Object& parent, Vec3 ground) {
    auto made = make<Grenade>();
    made->kind = "air_bomb";
    made->set_frozen(true);
    return launch(parent, std::move(made), ground, Vec3(0));
}

Vec3 Grenade::aim_velocity(Vec3 from, Vec3 to) {
    const float time = std::clamp(flat_distance(from, to) / 13, 0.5f, 1.9f);
    // The air slows it by a share of its speed: over 20 m that would be two metres too short.
    const Vec3 fall(0, -PhysicsWorld::of_current().gravity() / FLIGHT_DAMPING, 0);
    const float slowed = (1 - std::exp(-FLIGHT_DAMPING * time)) / FLIGHT_DAMPING;
    return (to - from - fall * time) / slowed + fall;
}

const GrenadeKind& Grenade::row_of(std::string_view kind) {
    const GrenadeKind* row = WeaponData::GRENADES.find(kind);
    return row ? *row : WeaponData::GRENADES["frag"];
}

float Grenade::danger() const {
    const GrenadeKind& row = row_of(kind);
    return row.work == GrenadeKind::Work::fire ? FIRE_RADIUS : row.radius;
}

std::unique_ptr<Placed> Grenade::make_model(std::string_view kind) {
    const GrenadeKind& row = row_of(kind);
    auto holder = make<Placed>();
    auto model = Assets::instance(row.model);
    const Aabb box = Assets::bounds(*model);
    if (!box.empty()) {
        const float scale = row.height / std::max(box.size().y, 0.001f);
        Transform local = model->local();
        local.basis *= scale;
        local.origin = (local.origin - box.center()) * scale;
        model->set_local(local);
    }
    holder->add(std::move(model));
    return holder;
}

void Grenade::enter() {
    RigidBody::enter();
    set_layers(0, collision::world);
    if (kind == "rocket")
        ready_rocket();
    else if (kind == "air_bomb")
        ready_air_bomb();
    else
        ready_thrown();
}

void Grenade::ready_thrown() {
    if (row_of(kind).work == GrenadeKind::Work::blast) note(GrenadeState::get().frags, *this);
    mass = 0.45f;
    continuous = true;
    linear_damping = FLIGHT_DAMPING;
    angular_damping = 2;
    bounce = 0.3f;
    friction = 0.9f;
    add_shape(sphere_shape(0.07f));
    if (thrower) {
        ignore(*thrower);
        if (const engine::Body* extra = thrower->extra_hit_body()) ignore(*extra);
        if (thrower->vehicle) ignore(*thrower->vehicle);
    }
    reports_contacts = true;
    touched.connect(*this, [this](Body&, Vec3, Vec3) { touch(); });
    add(make_model(kind));
}

// It rolls to rest; a bottle breaks.
void Grenade::touch() {
    if (row_of(kind).set_off == GrenadeKind::SetOff::touch && !_done && !_burning) {
        _burning = true;
        later([this] { go_off(); });
        return;
    }
    linear_damping = 3.5f;
    angular_damping = 5;
    set_velocity(velocity() * 0.5f);
}

void Grenade::ready_rocket() {
    gravity_scale = 0.06f;
    mass = 2;
    continuous = true;
    add_shape(sphere_shape(0.05f));
    if (thrower) ignore(*thrower);
    auto launcher = Assets::instance("r_rpg7");
    Placed* piece = nullptr;
    for (Placed* it : launcher->find_all<Placed>("Pente*")) piece = it;  // the last one is the rocket
    if (piece) {
        Placed& holder = add<Placed>();
        holder.set_rotation({0, radians(-90), 0});
        holder.set_scale(0.85f);
        std::unique_ptr<Object> taken = piece->take_out();
        auto& rocket = static_cast<Placed&>(holder.add(std::move(taken)));
        rocket.set_position({0.5f, 0, 0});
    }
    PointLight& glow = add<PointLight>();
    glow.color = {1, 0.6f, 0.25f, 1};
    glow.energy = 2.5f;
    glow.range = 5;
    glow.set_position({0, 0, 0.3f});
}

void Grenade::ready_air_bomb() {
    auto whistle = make<SoundPlayer3D>();
    whistle->sound = Sfx::stream("eventos/bomba_assobio");
    whistle->reference_distance = 18;
    whistle->largest_distance = 140;
    add(std::move(whistle)).play();
    auto bomb = make<MeshObject>(make_mesh(cylinder_surface(0.16f, 0.1f, 1, 8)));
    bomb->change().material = Assets::material({0.12f, 0.13f, 0.12f, 1}, Pattern::METAL);
    bomb->change().shadow = Shadow::off;
    bomb->set_position({0, 70, 0});
    _bomb_mesh = &add(std::move(bomb));
}

void Grenade::add_trail(std::string_view id) {
    const TrailLook* look = RankRewards::GRANADAS.find(id);
    if (!look) return;
    Emitter& sparks = add(RankRewards::plaxens(look->color, look->amount, 0.6f, 0.14f, 0.6f, 0.5f));
    sparks.set_active(true);
    after(*this, 2, [ref = Ref<Emitter>(&sparks)] {
        if (ref) ref->set_active(false);
    });
}

void Grenade::step(float dt) {
    _t += dt;
    if (_bomb_mesh) {
        _bomb_mesh->set_position({0, 70 * std::max(1 - _t / BOMB_FALL, 0.0f), 0});
        if (!_done && _t >= BOMB_FALL - kCountdownEnd) _explode();
        return;
    }
    if (_fire_left > 0) return _burn(dt);
    if (_done) return;
    kind == "rocket" ? rocket_step(dt) : thrown_step();
}

void Grenade::thrown_step() {
    const GrenadeKind& row = row_of(kind);
    if (row.set_off == GrenadeKind::SetOff::touch) {
        if (Water::in_water(world_position()))
            return row.work == GrenadeKind::Work::fire ? go_out() : go_off();
        if (!_burning && _t >= MOLOTOV_MAX_FLIGHT) go_off();
        return;
    }
    if (_t >= row.fuse - kCountdownEnd && (row.set_off == GrenadeKind::SetOff::fuse || lies())) go_off();
}

void Grenade::go_off() {
    if (!inside() || _done) return;
    switch (row_of(kind).work) {
        case GrenadeKind::Work::blast: return _explode();
        case GrenadeKind::Work::smoke: return _pop_smoke();
        case GrenadeKind::Work::flash: return _pop_flash();
        case GrenadeKind::Work::fire: return _start_fire();
    }
}

// Smoke that opened in the air would hang there. What floats lies too, and what falls out of the map.
bool Grenade::lies() const {
    constexpr float kBelow = 0.2f, kLongest = 10;  // [m, s]
    const Vec3 here = world_position();
    const Hit below = PhysicsWorld::of_current().ray(here, here - Vec3(0, kBelow, 0),
                                                     {.mask = collision::world, .self = this});
    return _t > kLongest || Water::in_water(here) || (below && below.body->kind() != Kind::character);
}

Vec3 Grenade::rocket_strikes(Vec3 from, Vec3 to) const {
    const Body* shooter = thrower.get();
    if (Hit hit = PhysicsWorld::of_current().ray(from, to, {.mask = ~collision::cover, .self = shooter}))
        return hit.point;
    if (_t <= 0.06f) return kNowhere;
    for (Object* it : game().group(Group::damageable)) {  // it goes off beside a body, too
        auto* body = dynamic_cast<Placed*>(it);
        auto* target = dynamic_cast<Damageable*>(it);
        if (!body || !target || thrower.get() == it || !target->is_alive() || spares(*it)) continue;
        const Vec3 middle = body->world_position() + height_of(*it) / 2 * kUp, way = to - from;
        const Vec3 nearest =
            from + way * clamp01(glm::dot(middle - from, way) / std::max(glm::dot(way, way), 1e-6f));
        if (glm::distance(nearest, middle) < 1.1f) return nearest;
    }
    return kNowhere;
}

void Grenade::rocket_step(float dt) {
    const Vec3 speed = velocity(), from = world_position();
    const Vec3 struck = rocket_strikes(from, from + speed * (dt * 1.2f));  // a little beyond this step
    if (somewhere(struck)) {
        set_world_position(struck - normalise(speed) * 0.2f);
        _direct_hit(ROCKET_DIRECT, 1.2f);
        return _explode();
    }
    if (_t > ROCKET_LIFE) return _explode();
    if (glm::length(speed) > 1) set_world({facing(speed), from});
    _trail_t -= dt;
    if (_trail_t > kCountdownEnd) return;
    _trail_t = 0.025f;
    leave_puff();
}

void Grenade::leave_puff() {
    static const MeshPtr quad = make_mesh(quad_surface(Vec2(0.256f)), "trail");
    auto made = make<MeshObject>(quad);
    made->change().material = HitEffects::puff_material({0.78f, 0.76f, 0.72f, 0.55f});
    made->change().shadow = Shadow::off;
    MeshObject& puff = parent()->add(std::move(made));
    puff.set_world_position(world_position() - forward() * 0.35f);
    Tween(puff)
        .run(1.6f, Curve::linear,
             [&puff](float t) {
                 puff.set_scale(1 + 3 * t);
                 puff.change().transparency = t;
             })
        .then([&puff] { puff.free(); });
}

}  // namespace game
