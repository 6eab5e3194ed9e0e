#include "game/vehicles/vehicle_fire.h"

#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/blast_effects.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

constexpr Vec3 kEngine{0, 1, -1.6f};
constexpr float kSmoulders = 8;  // [s] of a wreck

void set_active(Emitter& emitter, bool on) {
    if (emitter.active() != on) emitter.set_active(on);
}

}  // namespace

void VehicleFire::enter() {
    set_position(kEngine);
    smoke_ = &add<Emitter>();
    smoke_->change().shadow = Shadow::off;
    smoke_->set_active(false);
    Emission& e = smoke_->emission;
    e.amount = 76;
    e.life = 2.4f;
    e.source = Emission::Source::box;
    e.source_size = {0.5f, 0.05f, 0.3f};
    e.spread = 20;
    e.speed = {1.2f, 2.6f};
    e.acceleration = {0, 0.8f, 0};
    e.angle = {0, 360};
    e.spin = {-25, 25};
    e.size = {1.1f, 1.9f};
    e.size_over_life = {{0, 0.55f}, {0.3f, 1}, {1, 1.7f}};
    e.color_over_life = {{0, {0.06f, 0.06f, 0.06f, 0}},
                         {0.04f, {0.06f, 0.06f, 0.06f, 0.6f}},  // seen in time by the driver of a fast car
                         {1, {0.16f, 0.16f, 0.16f, 0}}};
    e.flip_offset = {0, 1};
    e.material = HitEffects::smoke_material();
    e.bounds = {Vec3(-8), Vec3(8, 12, 8)};

    flames_ = &add<Emitter>();
    flames_->change().shadow = Shadow::off;
    flames_->set_active(false);
    Emission& f = flames_->emission;
    f.amount = 26;
    f.life = 0.55f;
    f.local = true;  // at speed too
    f.source = Emission::Source::box;
    f.source_size = {0.55f, 0.05f, 0.35f};
    f.spread = 10;
    f.speed = {0.7f, 1.8f};
    f.acceleration = {0, 0, 1.5f};  // toward the windscreen
    f.size = {0.5f, 0.95f};
    f.size_over_life = {{0, 0.4f}, {0.3f, 1}, {1, 0.2f}};
    f.color_over_life = {
        {0, {1, 0.9f, 0.75f, 0.8f}}, {0.5f, {1, 0.8f, 0.6f, 0.65f}}, {1, {0.9f, 0.5f, 0.3f, 0}}};
    f.flip_offset = {0, 1};
    f.flip_speed = {1, 1.4f};
    f.mesh = flame_mesh();
    f.material = flame_material();

    light_ = &add<PointLight>();
    light_->color = {1, 0.55f, 0.2f, 1};
    light_->range = 8;
    light_->set_position({0, 0.7f, 0});
    light_->set_visible(false);
}

void VehicleFire::frame(float dt) {
    const float health = vehicle_.alive ? vehicle_.health / vehicle_.max_health : 0;
    if (!vehicle_.alive) wreck_t_ += dt;
    const bool over = wreck_t_ > kSmoulders || Water::in_water(world_position()),
               burns = health < Vehicle::BURNS && !over;
    set_active(*smoke_, burns);
    set_active(*flames_, burns);
    light_->set_visible(burns);
    if (!burns) return;
    time_ += dt;
    light_->energy = 1.6f + 0.3f * std::sin(23 * time_) + 0.25f * std::sin(37 * time_);
}

}  // namespace game
