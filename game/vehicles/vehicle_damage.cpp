// Hits, and what is left at the end.
#include <algorithm>

#include "game/shared/bodies.h"
#include "game/shared/causes.h"
#include "game/shared/events.h"
#include "game/shared/luck.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/grenade.h"
#include "game/weapons/shot_line.h"

namespace game {
namespace {

Damage explosion() {
    Damage it;
    it.name = cause::explosion;
    it.ignore_armor = true;
    return it;
}

}  // namespace

DamageResult Vehicle::take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) {
    constexpr float kWakes = 60;  // points
    if (!alive || damage.storm) return {};
    DamageResult result{.hurt = true, .vehicle = true, .zone = Zone::peito};
    if (Network::current().is_client()) {
        Replication::current().forward_damage(*this, amount, at, Zone::none, attacker, damage);
        return result;
    }
    const float loss = damage.blast ? 1.6f * amount : amount;
    health -= loss;
    if (attacker) last_attacker = attacker;
    if (loss > kWakes && frozen() && !is_remote()) wake_up();

    if (const Ref<Fighter> inside = driver; inside && inside->alive && inside.get() != attacker) {
        if (const Zone zone = driver_zone(at); zone != Zone::none) {
            Damage passed = damage;
            passed.force_zone = zone;
            const DamageResult inner = inside->take_damage(amount, at, attacker, passed);
            result.headshot = inner.headshot;
            result.killed = inner.killed;
            result.zone = zone;
        }
    }
    if (health <= 0 && alive) _destroy();
    return result;
}

// Glass and open air let a hit through, sheet metal doesn't.
Zone Vehicle::driver_zone(Vec3 hit) const {
    const Vec3 p = world().inverse()(hit), s = fit.seat;
    const float height = p.y - s.y;
    if (is_water_only()) {
        if (height < -0.05f || height > 0.95f || flat_distance(p, s) > 0.42f) return Zone::none;
        return height > 0.62f ? Zone::cabeca : Zone::peito;
    }
    if (height < 0.36f || height > 0.92f) return Zone::none;
    const float beside = std::abs(p.x - s.x);
    const bool screen = beside < 0.38f;
    const bool side =
        (p.x * s.x > 0 || beside < 0.35f) && std::abs(p.z - s.z) < 0.42f && std::abs(p.x) > std::abs(s.x);
    if (!screen && !side) return Zone::none;
    return height > 0.6f ? Zone::cabeca : Zone::peito;
}

// --- the end -----------------------------------------------------------------------------------------------

void Vehicle::_destroy() {
    if (!alive) return;
    const ShotLine none(Vec3(0));  // a bullet may have brought it about
    alive = false;
    leave_group(Group::usable);
    leave_group(Group::damageable);
    Events::current().vehicle_destroyed(*this);

    const Ref<Fighter> inside = driver;
    Object* by = last_attacker.get();
    if (inside) {
        inside->exit_vehicle(true);
        if (driver) set_driver(nullptr);  // a driver of another machine gets out when the host tells it to
        if (inside && inside->alive && Network::current().owns(*inside))
            inside->take_damage(140, inside->world_position() + Vec3(0, 1, 0), by, explosion());
    }
    become_wreck();
    const Vec3 from = world()({0, 0.8f, 0});
    blast(from, by);
    Grenade::_explosion_effects(*parent(), from, "rocket");
    Events::current().noise({from, 70});
}

// Other vehicles may go off in turn while it looks round: the list is its own, and each is asked when it comes.
void Vehicle::blast(Vec3 from, Object* by) {
    Events::current().blast({from, BLAST_RADIUS, by});
    const Damage fire = explosion();
    for (Object* it : game().group(Group::damageable)) {
        auto* body = dynamic_cast<Placed*>(it);
        auto* target = dynamic_cast<Damageable*>(it);
        if (!body || !target || it->freed() || !target->is_alive() || !Network::current().owns(*it)) continue;
        const Vec3 feet = body->world_position(), aim = target->get_aim_point().value_or(feet);
        const float distance = glm::distance(from, aim);
        if (distance > BLAST_RADIUS) continue;
        const auto* solid = dynamic_cast<Body*>(it);
        if (solid && PhysicsWorld::of_current().ray(from, aim, {.mask = collision::world, .self = solid}))
            continue;
        target->take_damage(lerp(BLAST_DAMAGE, BLAST_EDGE, distance / BLAST_RADIUS), feet + Vec3(0, 0.5f, 0),
                            by, fire);
    }
}

void Vehicle::become_wreck() {
    constexpr float kGone = 0.15f;  // [s]
    static const MaterialPtr burnt = make_material({0.06f, 0.055f, 0.05f, 1}, 0.95f);
    for (MeshObject* part : model->find_all<MeshObject>()) part->change().material = burnt;
    engine_->stop();
    set_lights(lights_on);  // they go out
    if (wake_) wake_->set_active(false);

    // It lies on its rims. For a moment it is in nobody's way: not in the blast's, nor in its driver's.
    for (const Wheel& wheel : wheels_) add_shape(sphere_shape(0.8f * fit.radius), {Mat3(1), wheel.pos});
    set_layers({}, collision::world | collision::doors);
    only_static = true;
    after(*this, kGone, [this] {
        set_layers(collision::world, collision::world | collision::doors);
        only_static = false;
    });
    if (is_remote()) return;
    wake_up();
    set_velocity(velocity() + Vec3(0, 4, 0));
    const float roll = luck(-1, 1);
    const float pitch = luck(-1, 1);
    turn(Vec3(pitch, 0, roll) * (1.5f * mass / kStep));  // all of it in one step
}

}  // namespace game
