#pragma once
// What is seen and heard of a hit. `Combat` inherits it. `parent` is the world in which an effect hangs; it goes by
// itself. Nothing is made where no camera can see it.
#include <string_view>

#include "engine/data/sound.h"
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class HitEffects {
public:
    static constexpr size_t MAX_HOLES = 80, MAX_DECALS = 40;  // most at a time: bullet holes, splats of blood
    static constexpr float HOLE_LIFE = 25;                    // [s]

    static void spawn_tracer(Object* parent, Vec3 from, Vec3 to, std::string_view look = {});
    static void spawn_impact(Object* parent, Vec3 point, Vec3 normal);
    // `whose` was hit: close before their own eyes, drops would be as large as fists.
    static void spawn_blood(Object* parent, Vec3 point, Vec3 direction, float amount = 1,
                            const Object* whose = nullptr);
    static void damage_popup(Object* parent, float damage, bool headshot, Vec3 point);
    static void warm_effects();  // makes the pictures before the first hit needs them

    static void _bullet_decal(Object& parent, Vec3 point, Vec3 normal, std::string_view surface);
    static const TexturePtr& _hole_texture(std::string_view surface);
    static void _dust_puff(Object& parent, Vec3 point, Color color);
    static void _blood_decal(Object& parent, Vec3 point, Vec3 normal, float size);
    static bool _far(const Object* parent, Vec3 point, float distance);  // too far from the camera to be seen

    static MaterialPtr smoke_material(bool lit = true);  // of particles
    // Soft discs that face the camera; they fade over `soft_depth` metres before what lies behind.
    static MaterialPtr puff_material(Color color, bool follows_color = false, float soft_depth = 0);

    // How bright smoke looks in the light of this place, where no lamp reaches it: a hall or the night must not make it
    // glow.
    static float light_of_air();

    static const MeshPtr& flash_mesh();                          // before a barrel, along -z
    static MaterialPtr flash_mat(std::string_view tracer_look);  // null for an id without a look

    static SoundPtr shot_sound(std::string_view weapon);  // made in code, for guns without a recording
    static SoundPtr step_sound();
    static SoundPtr knife_sound(std::string_view kind);  // "swing", "flesh", "wall"
};

// A decal whose -y lies along the surface's normal, turned by `turn` about it.
Decal& add_decal(Object& parent, Vec3 point, Vec3 normal, float turn, Vec3 size);
void fade_and_free(Decal& decal, float wait, float fade);  // [s]

}  // namespace game
