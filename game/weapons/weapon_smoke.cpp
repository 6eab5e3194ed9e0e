// Smoke from a hot barrel.
#include <algorithm>

#include "engine/input/input.h"
#include "engine/scene/particles.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

// Down the sights the eye looks right through the smoke, which is thinner then. Many puffs lie over each other: thin
// ones are a veil, and no lump that hides the target.
std::vector<std::pair<float, Color>> shades(float ads) {
    const float left = 0.5f * (1 - 0.92f * ads), light = 0.75f * Combat::light_of_air();
    auto shade = [light](float grey, float blue, float alpha) {
        return Color{grey * light, grey * light, blue * light, alpha};
    };
    return {{0, shade(0.9f, 0.9f, 0)},
            {0.08f, shade(0.92f, 0.92f, 0.3f * left)},
            {0.45f, shade(0.88f, 0.9f, 0.16f * left)},
            {1, shade(0.8f, 0.82f, 0)}};
}

std::unique_ptr<Emitter> make_barrel_smoke() {
    auto smoke = make<Emitter>();
    smoke->set_blended(false);
    smoke->change().layers = draw_layers::world | draw_layers::weapon;
    smoke->change().shadow = Shadow::off;
    Emission& e = smoke->emission;
    e.amount = 40;
    e.life = 1.9f;
    e.randomness = 0.5f;
    e.spread = 30;
    e.speed = {0.06f, 0.22f};
    e.acceleration = {0.03f, 0.22f, 0};
    e.damping = {0.3f, 0.6f};
    e.angle = {-180, 180};
    e.spin = {-60, 60};
    e.flip_offset = {0, 1};
    e.size = {0.03f, 0.05f};
    e.size_over_life = {{0, 0.5f}, {1, 4}};
    e.material = Combat::smoke_material();
    smoke->set_active(false);
    return smoke;
}

}  // namespace

// It rises once the trigger is let go of a hot gun, and for a moment after every shot.
void Weapon::_update_barrel_smoke(float dt) {
    constexpr float kHot = 5;
    const bool firing = fire_cooldown > -0.15f && (puppet || Input::of_current().pressed("fire"));
    _heat = std::max(_heat - (firing ? 2.0f : 3.5f) * dt, 0.0f);

    const std::optional<Vec3> muzzle = model ? model->muzzle() : std::nullopt;
    if (!muzzle || !world()) return;
    if (!_barrel_smoke) {
        if (_heat == 0) return;
        _barrel_smoke = &world()->add(make_barrel_smoke());
    }
    Emitter& smoke = *_barrel_smoke;
    smoke.set_world_position(*muzzle);
    const bool just_shot = fire_cooldown > -0.25f && fire_cooldown <= 0 && shots_fired > 0;
    const Fighter& f = holder();
    const bool in_view = f.alive && !f.downed && !f.vehicle && !f.is_skydiving() && !is_scoped();
    const bool smokes = ((!firing && _heat >= kHot) || just_shot) && is_gun() && in_view && !def.silenced;
    if (smokes && !smoke.active()) smoke.emission.size.y = 0.05f + 0.03f * clamp01(_heat / 25);
    if (smokes || !smoke.finished()) {
        smoke.emission.color_over_life = shades(ads);
        smoke.emission_changed();
    }
    smoke.set_active(smokes);
}

void Weapon::leave() {
    if (_barrel_smoke) _barrel_smoke->free();
}

}  // namespace game
