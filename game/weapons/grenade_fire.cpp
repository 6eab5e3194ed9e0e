// A molotov's fire: it burns where the bottle broke.
#include <cmath>

#include "engine/scene/draw_ahead.h"
#include "engine/scene/particles.h"
#include "game/core/settings.h"
#include "game/core/sound/fire_sound.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/network.h"
#include "game/shared/water.h"
#include "game/weapons/blast_effects.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade_state.h"

namespace game {
namespace {

// The area of the flames scales with FIRE_RADIUS, the same value that burn_all() uses for its
// reach, so what is seen and what hurts change together.
std::unique_ptr<Emitter> flames() {
    auto made = make<Emitter>();
    Emission& e = made->emission;
    e.amount = 140;
    e.life = 0.75f;
    e.source = Emission::Source::box;
    e.source_size = Vec3(0.72f, 0, 0.72f) * Grenade::FIRE_RADIUS + Vec3(0, 0.05f, 0);
    e.spread = 12;
    e.speed = {0.9f, 2.4f};
    e.acceleration = Vec3(0);
    e.size = {0.55f, 1.25f};
    e.size_over_life = {{0, 0.4f}, {0.3f, 1}, {1, 0.15f}};
    e.color_over_life = {
        {0, {1, 0.9f, 0.75f, 0.75f}}, {0.45f, {1, 0.8f, 0.6f, 0.6f}}, {1, {0.9f, 0.5f, 0.3f, 0}}};
    e.flip_offset = {0, 1};
    e.flip_speed = {1, 1.4f};
    e.mesh = flame_mesh();
    e.material = flame_material();
    made->change().shadow = Shadow::off;
    made->set_position({0, 0.15f, 0});
    return made;
}

// Puffs start invisible, are densest at a quarter of their life, about 0.65 s, and have faded out
// by 2.6 s.
std::unique_ptr<Emitter> fire_smoke() {
    auto made = make<Emitter>();
    Emission& e = made->emission;
    e.amount = 26;
    e.life = 2.6f;
    e.source = Emission::Source::box;
    e.source_size = Vec3(0.55f, 0, 0.55f) * Grenade::FIRE_RADIUS + Vec3(0, 0.2f, 0);
    e.spread = 15;
    e.speed = {1, 2};
    e.acceleration = Vec3(0);
    e.size = Vec2(1.6f);
    e.color_over_life = {
        {0, {0.42f, 0.4f, 0.38f, 0}}, {0.25f, {0.43f, 0.41f, 0.39f, 0.16f}}, {1, {0.46f, 0.44f, 0.42f, 0}}};
    e.material = HitEffects::puff_material({}, true);
    e.bounds = {Vec3(-5), Vec3(5, 9, 5)};
    made->change().shadow = Shadow::off;
    made->set_position({0, 1.2f, 0});
    return made;
}

}  // namespace

// Builds one of each effect and hands them to draw_ahead(), then asks for the fire's sound. It
// uses the same functions as the real effects; an effect that is missing here is first prepared
// when it is needed.
void Grenade::warm_effects() {
    auto all = make<Placed>();
    all->add(flames());
    all->add(fire_smoke());
    all->add(fireball(1));
    all->add(debris());
    all->add<MeshObject>(make_mesh(quad_surface(Vec2(1)))).change().material = cloud_material({});
    draw_ahead(std::move(all));
    fire_sound();
}

// Turns the flying bottle into a fire on the ground below it, or puts it out over water. _done
// lets this happen once, however often it is called.
void Grenade::_start_fire() {
    if (!inside() || _done) return;
    _done = true;
    set_frozen(true);
    // Comes before the move to the ground, so it counts from where the bottle broke, and it also
    // hurts when the fire then goes out in water.
    _direct_hit(MOLOTOV_DIRECT, MOLOTOV_DIRECT_R);
    set_collides(false);
    // Hides what hangs on the bottle so far. _fire_effects() adds the flames later, or they would
    // be hidden too.
    for (Object* child : children())
        if (auto* it = dynamic_cast<Placed*>(child)) it->set_visible(false);

    const Vec3 here = world_position();
    const auto hits = [](Vec3 from, Vec3 to, const Body* but) {
        return PhysicsWorld::of_current().ray(from, to, {.mask = collision::world, .self = but});
    };
    Vec3 above = here + Vec3(0, 0.4f, 0);       // it may have sunk into the ground
    if (hits(here, above, this)) above = here;  // it broke on a ceiling
    const Vec3 below = here - Vec3(0, 8, 0);
    Hit ground = hits(above, below, this);
    // A fighter under the bottle is not ground: a second ray passes him by, so that the fire does
    // not settle on his head.
    if (ground && ground.body->kind() == Kind::character) ground = hits(above, below, ground.body);
    // With nothing solid in the 8 m below, the fire stays in the air where the bottle broke.
    const Vec3 place = ground ? ground.point + Vec3(0, 0.05f, 0) : here;
    const Vec3 surface(here.x, Water::get().water_y - 0.3f, here.z);  // of deep water, far below a bridge
    // Ground decides if there is some, so a fire on a bridge burns on although there is water
    // beneath. Leaving here keeps a drowned fire out of the list and sends no blast event.
    if (Water::in_water(ground ? place : surface)) return go_out();
    // Drops the rotation from the flight, so that flames, smoke and light sit above the fire and
    // not to its side.
    set_world({Mat3(1), place});
    snap();
    _fire_left = FIRE_TIME;
    Events::current().blast({place, FIRE_RADIUS, thrower.get(), FIRE_TIME});
    note(GrenadeState::get().fires, *this);
    _fire_effects();
}

void Grenade::go_out() {
    Sfx::play_at(parent(), world_position(), Sfx::splash(), -4, luck(0.9f, 1.1f), 40);
    free();
}

// Must run before _burn(), which uses fire_light_ unchecked. Flames, light and crackle are
// children of the grenade and end with it; the scorch mark belongs to the parent and is given 15 s
// more than the fire.
void Grenade::_fire_effects() {
    add(flames());
    add(fire_smoke());
    fire_light_ = &add<PointLight>();
    fire_light_->color = {1, 0.55f, 0.2f, 1};
    fire_light_->energy = 3;
    fire_light_->range = 9;
    fire_light_->set_position({0, 0.8f, 0});

    const Vec3 here = world_position();
    Sfx::play_at(parent(), here, Sfx::stream("eventos/molotov"), 4, luck(0.95f, 1.05f), 70);
    auto crackle = make<SoundPlayer3D>();
    crackle->sound = fire_sound();
    crackle->reference_distance = 7;
    crackle->largest_distance = 50;
    crackle->volume_db = 2;
    SoundPlayer3D& it = add(std::move(crackle));
    Sfx::spatial(it, here);
    it.play();
    add_scorch(*parent(), here, 0.4f, 1, 1.9f * FIRE_RADIUS, 0.42f, FIRE_TIME + 15);
}

void Grenade::_burn(float dt) {
    _fire_left -= dt;
    // Flickers between 1.7 and 3.5 at most; the clamp fades it out over the last second.
    fire_light_->energy = (2.6f + 0.5f * std::sin(23 * _t) + 0.4f * std::sin(37 * _t)) * clamp01(_fire_left);
    if (_fire_left <= kCountdownEnd) return free();
    // Starts at 0, so the first step already burns; after that it does so about every 0.25 s.
    _fire_tick -= dt;
    if (_fire_tick > kCountdownEnd) return;
    _fire_tick = FIRE_TICK;
    burn_all();
}

// Burns the thrower as well, but not his allies or vehicles.
void Grenade::burn_all() {
    Damage fire;
    fire.name = row_of(kind).name;
    fire.ignore_armor = true;
    fire.force_zone = Zone::peito;
    const Vec3 here = world_position();
    for (Object* it : game().group(Group::damageable)) {
        auto* body = dynamic_cast<Body*>(it);
        auto* target = dynamic_cast<Damageable*>(it);
        if (!body || !target || it->freed() || !target->is_alive() || dynamic_cast<VehicleBody*>(it) ||
            !Network::current().owns(*it) || spares(*it))
            continue;
        const Vec3 feet = body->world_position();
        // The limit in height keeps the fire from reaching fighters on another floor.
        if (flat_distance(feet, here) > FIRE_RADIUS || std::abs(feet.y - here.y) > 2.4f) continue;
        if (auto* fighter = dynamic_cast<Fighter*>(it); fighter && fighter->is_skydiving()) continue;
        const Vec3 half_up(0, 0.5f, 0);
        // Runs half a metre above both points, clear of low bumps. Unlike is_open(), it lets a
        // see-through body stop the fire.
        if (PhysicsWorld::of_current().ray(here + half_up, feet + half_up,
                                           {.mask = collision::world, .self = body}))
            continue;
        // 40 per second in ticks of 0.25 s makes 10 for each tick.
        target->take_damage(FIRE_DPS * FIRE_TICK, target->get_aim_point().value_or(feet + Vec3(0, 0.9f, 0)),
                            thrower.get(), fire);
    }
}

}  // namespace game
