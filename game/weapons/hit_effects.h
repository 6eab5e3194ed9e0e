#pragma once
// What is seen and heard of a hit. `Combat` inherits it. `parent` is the world that an effect hangs in; it
// goes by itself.
#include <string_view>

#include "engine/data/sound.h"
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class HitEffects {
public:
    static void spawn_tracer(Object* parent, Vec3 from, Vec3 to, std::string_view look = {});
    static void spawn_impact(Object* parent, Vec3 point, Vec3 normal);
    static void spawn_blood(Object* parent, Vec3 point, Vec3 direction, float amount = 1);
    static void damage_popup(Object* parent, float damage, bool headshot, Vec3 point);

    static MaterialPtr smoke_material(bool lit = true);  // of particles

    static SoundPtr shot_sound(std::string_view weapon);  // of guns without a recording
    static SoundPtr knife_sound(std::string_view kind);   // "swing", "flesh", "wall"
};

}  // namespace game
