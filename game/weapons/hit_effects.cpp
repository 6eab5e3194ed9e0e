#include "game/weapons/hit_effects.h"

#include <cmath>

#include "engine/scene/resources.h"
#include "engine/tree/timing.h"

namespace game {

void HitEffects::spawn_tracer(Object*, Vec3, Vec3, std::string_view) {}
void HitEffects::spawn_impact(Object*, Vec3, Vec3) {}
void HitEffects::spawn_blood(Object*, Vec3, Vec3, float) {}

void HitEffects::damage_popup(Object* parent, float damage, bool headshot, Vec3 point) {
    if (!parent || !parent->inside()) return;
    auto number = make<WorldText>();
    number->text = std::to_string(round_i(damage));
    number->font_size = 64;
    number->pixel_size = 0.004f;
    number->outline = 10;
    number->color = headshot ? Color{1, 0.85f, 0.2f} : Color{};
    number->facing = Facing::camera;
    number->over_everything = true;
    WorldText& it = parent->add(std::move(number));
    it.set_world_position(point + Vec3(0, 0.3f, 0));
    after(it, 0.6f, [&it] { it.free(); });
}

MaterialPtr HitEffects::smoke_material(bool lit) {
    static MaterialPtr made[2];
    MaterialPtr& material = made[lit];
    if (material) return material;
    material = std::make_shared<Material>();
    material->set("albedo_tex", load_texture("assets/fx/fumaca.png"));
    material->set("flip", Vec3(2, 2, 0));
    material->blend = Blend::alpha;
    material->two_sided = true;
    material->receives_shadows = false;
    if (!lit) {
        material->unshaded = true;
        material->soft_depth = 0.8f;
        material->fogged = false;
    }
    return material;
}

SoundPtr HitEffects::shot_sound(std::string_view) { return {}; }
SoundPtr HitEffects::knife_sound(std::string_view) { return {}; }

}  // namespace game
