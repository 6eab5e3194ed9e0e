#include "game/weapons/hit_effects.h"

#include <cmath>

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

SoundPtr HitEffects::shot_sound(std::string_view) { return {}; }
SoundPtr HitEffects::knife_sound(std::string_view) { return {}; }

}  // namespace game
