// What a vehicle runs into, and whom it runs over.
#include <algorithm>

#include "engine/base/text.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/causes.h"
#include "game/shared/events.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/vehicles/dented_mesh.h"
#include "game/vehicles/vehicle.h"

namespace game {

// --- into walls --------------------------------------------------------------------------------------------

// A fast car gets far into a wall within a step. Physics would push it out by the shortest way, and that may lead up
// and over the wall. So the car goes back to where the two met.
void Vehicle::meet_walls() {
    constexpr float kFar = 0.05f, kTouches = 0.01f;  // [m]
    constexpr float kWall = 0.75f, kHeadOn = 0.3f;   // height of the normal; cosine
    if (!impact_.before || is_water_only()) return;
    const Vec3 from = impact_.before->place, way = world_position() - from;
    const float length = glm::length(way);
    if (length < kFar) return;
    const PlacedShape& hull = shapes().front();
    const Mat3 basis = world().basis;
    const Hit hit = PhysicsWorld::of_current().sweep(*hull.shape, {basis, from + basis * hull.at.origin}, way,
                                                     {.mask = mask(), .self = this});
    if (!hit || hit.distance <= 0 || hit.body->kind() != Kind::still || ignores(*hit.body) ||
        hit.normal.y > kWall || glm::dot(hit.normal, way) > -kHeadOn * length)
        return;
    set_world_position(from + way * std::min((hit.distance + kTouches) / length, 1.0f));
}

// Another machine's car cannot be stopped here: it comes on for as long as the news of the crash takes.
const Vehicle* Vehicle::remote_that_stops(Vec3 lost) const {
    constexpr float kRoom = 1, kAhead = 0.5f;  // [m]; cosine
    for (const VehicleBody* it : VehicleBody::all()) {
        const auto* other = dynamic_cast<const Vehicle*>(it);
        if (!other || other == this || !other->is_remote()) continue;
        const Vec3 way = other->world_position() - world_position();
        if (glm::length(way) < (fit.box.z + other->fit.box.z) / 2 + kRoom &&
            glm::dot(normalise(way), normalise(lost)) > kAhead)
            return other;
    }
    return nullptr;
}

void Vehicle::notice_crash(float dt) {
    constexpr float kPause = 0.4f, kUntilTold = 1.5f;  // [s]
    impact_.wait = std::max(impact_.wait - dt, 0.0f);
    const auto before = std::exchange(impact_.before, Impact::Moment{velocity(), world_position()});
    if (!before || impact_.wait > 0 || is_water_only()) return;
    const Vec3 lost = flat(before->velocity - velocity());
    float loss = glm::length(lost);
    if (loss < CRASH_MIN) return;
    const Vehicle* other = remote_that_stops(lost);
    if (other)  // two of one weight share what they lose
        loss = std::min(loss, glm::length(flat(before->velocity - other->told_velocity())) / 2);
    if (loss < CRASH_MIN) return;
    impact_.wait = other ? kUntilTold : kPause;
    crash(loss, before->velocity);
}

void Vehicle::crash(float loss, Vec3 before) {
    // Where the way that it had leaves its footprint.
    const Vec3 way = normalise(flat(glm::transpose(world().basis) * before));
    const Vec3 half = fit.box / 2.0f;
    const float reach =
        std::min(half.x / std::max(std::abs(way.x), 0.01f), half.z / std::max(std::abs(way.z), 0.01f));
    const Vec3 at = way * reach + Vec3(0, 0.9f * half.y, 0), there = world()(at);

    const float strength = std::clamp((loss - CRASH_MIN) / 14, 0.25f, 1.0f);
    Sfx::play_at(parent(), there, Sfx::impact("metal"), lerp(2, 10, strength), luck(0.7f, 0.9f), 70);
    dent(at, strength);
    Events::current().dented({*this, at, strength});
    Damage knock;
    knock.name = cause::crash;
    take_damage((loss - CRASH_MIN + 2) * CRASH_DAMAGE * max_health / 650, there, driver.get(), knock);
}

// A car has many points: no frame waits until all are moved.
static void dent_part(MeshObject& part, const Blow& blow) {
    const MeshPtr before = part.mesh();
    const auto after = std::make_shared<MeshPtr>();
    Game::current().start_job(
        part, [=] { *after = dented(*before, blow); },
        [&part, before, after, blow] {
            if (part.mesh() != before) return dent_part(part, blow);  // another blow came between
            if (*after) part.set_mesh(*after);
        });
}

void Vehicle::dent(Vec3 at, float strength) {
    const Vec3 half = fit.box / 2.0f + 1.0f;
    if (impact_.dents >= MAX_DENTS || !(glm::length(at) < glm::length(half)) || !(strength > 0)) return;
    ++impact_.dents;
    if (Network::current().dedicated()) return;  // nobody sees it there
    const float k = std::min(strength, 1.0f);
    for (MeshObject* part : model->find_all<MeshObject>()) {
        const std::string name = to_lower(part->name);
        const bool wheel =
            std::ranges::any_of(std::initializer_list<std::string_view>{"roda", "wheel", "pneu"},
                                [&](auto word) { return name.find(word) != name.npos; });
        if (wheel || !part->mesh()) continue;
        const Transform in = part->world().inverse() * world();
        const float scale = std::max(part->world().scale().x, 0.001f);
        dent_part(*part, {.at = in(at),
                          .inward = in({0, 0.4f * fit.box.y, 0}),
                          .radius = (0.75f + 0.45f * k) / scale,
                          .depth = 0.24f * k / scale});
    }
}

// --- over animals ------------------------------------------------------------------------------------------

// An animal is no wall. Each machine has its own, so this also goes for cars that another machine moves.
void Vehicle::meet_animals(Vec3 moves) {
    constexpr float kAhead = 0.05f, kSlow = 0.5f;           // [s, m/s]
    constexpr float kShies = 4, kAside = 4, kKept = 0.97f;  // [m]; [m/s]; of the speed
    const float fast = glm::length(moves);
    if (fast < kSlow) return;
    const Transform& car = world();
    const Vec3 room(fit.box.x, fit.box.y + fit.box_y, fit.box.z);
    const Vec3 middle = car({0, room.y / 2, 0}) + moves * kAhead;
    for (Body* it : PhysicsWorld::of_current().overlapping(
             *box_shape(room), {car.basis, middle},
             {.mask = collision::doors | collision::bullets, .self = this})) {
        if (auto* bear = dynamic_cast<Fighter*>(it->owner_body.get())) {
            if (it->kind() == Kind::still && fast >= RUN_OVER_SPEED && !is_remote()) ram(*bear);
            continue;
        }
        auto* animal = dynamic_cast<Damageable*>(it);
        if (!animal || it->kind() != Kind::still || !animal->is_alive()) continue;
        const Vec3 at = it->world_position();
        if (fast < RUN_OVER_SPEED) {
            Events::current().noise({car.origin, kShies});
            return;
        }
        ignore(*it);  // at once, since a step may pass before it stops colliding
        Damage blow;
        blow.fling = moves + kAside * normalise(flat(at - car.origin));
        animal->take_damage(RUN_OVER_DAMAGE, at, driver.get(), blow);
        Sfx::play_at(parent(), at, Sfx::impact("carne"), 0, luck(0.7f, 0.9f), 50);
        if (!is_remote()) set_velocity(velocity() * kKept);
    }
}

// A bear survives it, and all machines share one: the owner of the vehicle tells how hard it was hit.
void Vehicle::ram(Fighter& bear) {
    constexpr float kAgainAfter = 1, kKept = 0.7f;  // [s]; of the speed
    if (!bear.alive || std::ranges::any_of(victims_, [&](const Victim& it) { return it.who == &bear; }))
        return;
    victims_.push_back({&bear, kAgainAfter});
    Damage blow;
    blow.name = display_name();
    const Vec3 at = bear.world_position() + kUp;
    bear.take_damage(CRASH_DAMAGE * speed(), at, driver.get(), blow);
    Sfx::play_at(parent(), at, Sfx::impact("carne"), 0, luck(0.7f, 0.9f), 50);
    set_velocity(velocity() * kKept);
    if (impact_.before) impact_.before->velocity *= kKept;  // that was no wall
}

// --- over people -------------------------------------------------------------------------------------------

// Whoever stands on the bonnet rides along.
bool Vehicle::carries(const Fighter& who) const {
    const Vec3 feet = world().inverse()(who.world_position()), half = fit.box / 2.0f;
    return feet.y > fit.box_y && std::abs(feet.x) < half.x + who.radius() &&
           std::abs(feet.z) < half.z + who.radius();
}

void Vehicle::run_over(float dt) {
    constexpr float kAgainAfter = 1;  // [s]
    last_driver_t_ = std::max(last_driver_t_ - dt, 0.0f);
    std::erase_if(victims_, [&](Victim& it) {
        it.left -= dt;
        if (it.who && it.left > 0) return false;
        if (it.who) ignore(*it.who, false);
        return true;
    });
    if (speed() < RUN_OVER_SPEED) return;

    const Vec3 half = fit.box / 2.0f;
    const auto all = Mode::current().combatants;  // a copy: a fighter who dies may come back, or leave
    for (const Ref<Fighter>& it : all) {
        if (!it || !it->alive || it == driver || it->vehicle) continue;
        if (it == last_driver_ && last_driver_t_ > 0) continue;
        if (std::ranges::any_of(victims_, [&](const Victim& v) { return v.who == it; })) continue;
        if (carries(*it)) continue;
        const Vec3 feet = it->world_position(), moves = velocity();
        const Vec3 middle = world().inverse()(feet + Vec3(0, 0.9f, 0));
        if (std::abs(middle.x) >= half.x + 0.5f || std::abs(middle.z) >= half.z + 0.9f || middle.y <= -0.5f ||
            middle.y >= 2.5f || glm::dot(feet - world_position(), moves) <= 0)
            continue;

        Vec3 fling = moves * 0.9f + Vec3(0, std::min(4 + 0.3f * speed(), 11.0f), 0);
        if (const float fast = glm::length(fling); fast > 22) fling *= 22 / fast;
        victims_.push_back({it, kAgainAfter});
        ignore(*it);  // or the body would stop the car like a post
        Fighter* by = driver ? driver.get() : last_driver_.get();
        Damage blow;
        blow.name = display_name();
        blow.ignore_armor = true;
        blow.force_zone = Zone::peito;
        blow.fling = fling;
        it->take_damage(RUN_OVER_DAMAGE, feet + Vec3(0, 1, 0), by, blow);
        set_velocity(moves * 0.93f);
        if (impact_.before) impact_.before->velocity *= 0.93f;  // that was no wall
    }
}

}  // namespace game
