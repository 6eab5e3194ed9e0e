// Lamps, paint, the engine's sound, smoke, spray, and the marks of its tyres.
#include <algorithm>

#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "game/content/assets.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/water.h"
#include "game/vehicles/body_paint.h"
#include "game/vehicles/vehicle.h"
#include "game/vehicles/vehicle_dust.h"
#include "game/vehicles/vehicle_fire.h"
#include "game/worldkit/ground_marks.h"

namespace game {
namespace {

// Forty turns of the crank, so that the loop closes; a second noise below them never repeats its seam.
SoundPtr motor_sound() {
    return made_sound("motor", [] {
        constexpr double kTurn = 400;  // samples: 55 Hz
        WhiteNoise noise(7);
        Smooth rough;
        size_t i = 0;
        auto value = [&](double) {
            const double p = 2 * M_PI * double(i++) / kTurn;
            const double beat = std::pow(std::max(std::sin(2 * p), 0.0), 8);
            return 0.45 * (0.5 * std::sin(p) + 0.3 * std::sin(2 * p) + 0.18 * std::sin(3 * p + 0.4) +
                           0.25 * std::sin(p / 2) + 0.6 * beat + 0.25 * rough(noise(), 0.2));
        };
        return closed_loop(samples_of(40 * kTurn / kSoundRate, 30000, value, kSoundRate, kSeam));
    });
}

}  // namespace

MaterialPtr Vehicle::puff_material(Color color) {
    const MaterialPtr it = make_material(color, 1);  // lit, or it would glow at night
    it->blend = Blend::alpha;
    it->facing = Facing::camera;
    it->soft_depth = 0.4f;
    it->set("albedo_tex", soft_circle());
    return it;
}

void Vehicle::add_effects() {
    auto player = make<SoundPlayer3D>();
    player->sound = motor_sound();
    player->reference_distance = 8;
    player->largest_distance = 170;
    player->volume_db = -3;
    engine_ = &add(std::move(player));

    if (!is_water_only()) {
        add<VehicleDust>(*this);
        add<VehicleFire>(*this);
        return;
    }
    constexpr float kQuad = 0.6f;  // [m]
    wake_ = &add<Emitter>();
    wake_->change().shadow = Shadow::off;
    wake_->set_active(false);
    wake_->set_position({0, 0.35f, 1.6f});  // just over the water
    Emission& e = wake_->emission;
    e.amount = 60;
    e.life = 0.9f;
    e.direction = {0, 0.6f, 1};
    e.spread = 30;
    e.speed = {2, 5};
    e.acceleration = {0, -9, 0};
    e.size = Vec2(0.3f, 0.9f) * kQuad;
    e.color_over_life = {{0, {1, 1, 1, 0.9f}}, {1, {1, 1, 1, 0}}};
    e.material = puff_material({0.95f, 0.97f, 1, 0.7f});
}

void Vehicle::sound_engine(float forward) {
    if (!engine_->playing()) return;
    const float k = clamp01(std::abs(forward) / def->max_speed), load = std::abs(throttle);
    engine_->pitch = lerp(0.55f, 1.6f, k) * def->pitch + 0.12f * load;
    engine_->volume_db = lerp(-8, 1, std::max(k, 0.6f * load));
}

// In soft ground, and wherever it slides; also where another machine drives it.
void Vehicle::frame(float) {
    constexpr float kWide = 0.28f, kJump = 5, kSeen = 120, kSlides = 3.5f;  // [m], m/s
    if (!alive || wheels_.empty()) return;
    const Vec3 here = world_position(), way = somewhere(marked_) ? here - marked_ : Vec3(0);
    const float length = glm::length(way);
    if (somewhere(marked_) && length < MARK_STEP) return;
    marked_ = here;
    const Placed* camera = Graphics::of_current().camera.get();
    if (length == 0 || length > kJump || !camera || glm::distance(camera->world_position(), here) > kSeen)
        return;
    const bool slides = std::abs(glm::dot(velocity(), right())) >= kSlides;
    if (!slides && !GroundMarks::takes(GroundMarks::SOFT_TYRE, Sfx::surface_at(*this, here))) return;
    for (const Wheel& wheel : wheels_)
        if (!wheel.front() && wheel.comp > 0)  // it presses
            GroundMarks::tyre(*this, world()({wheel.pos.x, 0, wheel.pos.z}), way / length, kWide,
                              1.05f * length);
}

// --- lamps -------------------------------------------------------------------------------------------------

void Vehicle::set_lights(bool on) {
    if (on && !lamps_) add_lamps();
    if (lamps_) lamps_->set_visible(on && alive);
    VehicleBody::set_lights(on);
}

void Vehicle::add_lamps() {
    const Aabb body = Assets::bounds_in(*model, *this);
    const Color warm{1, 0.95f, 0.82f};
    const float y = body.min.y + body.size().y * (is_water_only() ? 0.6f : 0.42f), z = body.min.z - 0.02f;
    static const MeshPtr lens = make_mesh(sphere_surface(0.09f, 16, 8));
    const MaterialPtr glass = make_material(warm);
    glass->unshaded = true;
    glass->set("emission_color", Color{1, 0.95f, 0.8f});
    glass->set("emission_energy", 3);

    lamps_ = &add<Placed>();
    lamps_->name = "Farol";
    const float side = 0.33f * body.size().x;
    for (float x : is_water_only() ? std::vector<float>{0} : std::vector<float>{-side, side}) {
        MeshObject& bulb = lamps_->add<MeshObject>(lens);
        bulb.set_position({x, y, z});
        bulb.change().material = glass;
        bulb.change().shadow = Shadow::off;
        SpotLight& light = lamps_->add<SpotLight>();
        light.set_position({x, y, z - 0.05f});
        light.set_rotation({-0.07f, 0, 0});
        light.color = warm;
        light.energy = 9;
        light.range = 55;
        light.angle = 34;
        light.attenuation = 0.8f;
    }
}

// --- paint -------------------------------------------------------------------------------------------------

void Vehicle::paint(Color color, float metal, float rough, bool solid) {
    paint_color = color;
    paint_mats = paint_body(*model, {color, metal, rough, solid});
}

void Vehicle::paint_skin(std::string_view id) {
    const CarPaint* it = BattlePass::CAR_PAINTS.find(id);
    if (!it) return;
    paint(it->color, it->metal, it->rough, true);
    if (skin_fx_) skin_fx_->free();
    skin_fx_ = nullptr;
    if (wake_ && it->wake.a > 0) {
        wake_->emission.material = puff_material(it->wake);
        wake_->emission_changed();
    }
    if (it->heat > 0 || it->fire.a > 0) skin_fx_ = &add<VehicleSkinFx>(*this, *it);
}

}  // namespace game
