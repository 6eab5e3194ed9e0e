#include "game/vehicles/vehicle_dust.h"

#include "game/content/assets.h"
#include "game/core/career/rank_rewards.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"

namespace game {
namespace {

void emit(Emitter& emitter, bool on) {
    if (emitter.active() != on) emitter.set_active(on);
}

}  // namespace

void VehicleDust::enter() {
    constexpr float kQuad = 0.9f;  // [m]
    const Aabb body = Assets::bounds_in(*vehicle_.model, vehicle_);
    emitter_ = &add<Emitter>();
    emitter_->set_position({0, body.min.y + 0.15f, 0.9f * body.max.z});
    Emission& e = emitter_->emission;
    e.amount = 26;
    e.life = 1.5f;
    e.source = Emission::Source::box;
    e.source_size = {0.4f * body.size().x, 0.05f, 0.15f};
    e.direction = {0, 0.5f, 1};
    e.spread = 35;
    e.speed = {0.6f, 1.8f};
    e.acceleration = {0, 0.25f, 0};
    e.size = Vec2(0.7f, 2.1f) * kQuad;
    e.color_over_life = {{0, {0.55f, 0.48f, 0.38f, 0.24f}}, {1, {0.55f, 0.5f, 0.42f, 0}}};
    e.material = Vehicle::puff_material({1, 1, 1, 1});
    emitter_->change().shadow = Shadow::off;
    emitter_->set_active(false);
}

void VehicleDust::frame(float dt) {
    const bool raises =
        vehicle_.alive && speed_.of(vehicle_, dt) > MIN_SPEED && !Water::in_water(vehicle_.world_position());
    emit(*emitter_, raises);
}

void VehicleSkinFx::enter() {
    mats_ = vehicle_.paint_mats;
    if (paint_.heat > 0)
        for (const MaterialPtr& it : mats_)
            it->set("emission_color", paint_.heat_color), it->set("emission_energy", 0);
    if (paint_.fire.a <= 0 || vehicle_.is_water_only()) return;
    const Aabb body = Assets::bounds_in(*vehicle_.model, vehicle_);
    for (float side : {-0.38f, 0.38f}) {
        Emitter& flame = add(RankRewards::plaxens(paint_.fire, 40, 0.55f, 0.32f, 3, 2));
        flame.set_position({side * body.size().x, body.min.y + 0.15f, 0.82f * body.max.z});
        flames_.push_back(&flame);
    }
}

void VehicleSkinFx::frame(float dt) {
    const float speed = speed_.of(vehicle_, dt);
    if (paint_.heat > 0) {
        const float target = vehicle_.alive ? clamp01(speed / HOT_SPEED) : 0;
        const float heat = toward(heat_, target, (target > heat_ ? 0.7f : 0.2f) * dt);
        if (heat != heat_)
            for (const MaterialPtr& it : mats_) it->set("emission_energy", 0.45f * heat * heat);
        heat_ = heat;
    }
    for (Emitter* it : flames_) emit(*it, vehicle_.alive && speed > FIRE_SPEED);
}

}  // namespace game
