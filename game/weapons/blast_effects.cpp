#include "game/weapons/blast_effects.h"

#include <cmath>

#include "engine/base/cache.h"
#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"
#include "engine/scene/resources.h"
#include "game/core/settings.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "game/weapons/grenade_state.h"

namespace game {
namespace {

MaterialPtr fireball_material() {
    static const MaterialPtr material = [] {
        auto made = std::make_shared<Material>();
        made->program = "flipbook";
        made->blend = Blend::alpha;
        made->unshaded = true;
        made->soft_depth = 1.2f;  // the ground would cut it off in a line
        made->set("flip_tex", GameSettings::tex("assets/realistic/textures/fx_explosao.png"));
        return made;
    }();
    return material;
}

void add_fireball(Placed& holder, float width) {
    MeshObject& ball = holder.add(fireball(width));
    auto show = [&ball](float t) { ball.change().params["progress"] = t; };
    show(0);
    Tween(ball).run(1.5f, Curve::linear, show).then([&ball] { ball.set_visible(false); });
}

SoundPtr blast_sound(std::string_view kind, bool far) {
    struct Recorded {
        std::string_view near;
        int near_count, far_count;
        std::string_view far{};  // "": as the near one, with "_longe" behind it
    };
    const Recorded it = kind == "air_bomb" ? Recorded{"eventos/bomba_impacto", 4, 4, "eventos/bomba_longe"}
                        : kind == "rocket" ? Recorded{"eventos/foguete", 3, 3}
                                           : Recorded{Grenade::row_of(kind).sound, 4, 3};
    const std::string from_afar = it.far.empty() ? std::string(it.near) + "_longe" : std::string(it.far);
    SoundPtr sound = far ? Sfx::pick(from_afar, it.far_count) : Sfx::pick(it.near, it.near_count);
    if (!sound) sound = Sfx::stream(far ? "explosao_longe" : "explosao");
    return sound ? sound : CombatSounds::boom_sound();
}

}  // namespace

std::unique_ptr<MeshObject> fireball(float width) {
    auto made = make<MeshObject>(make_mesh(quad_surface(Vec2(width))));
    made->change().material = fireball_material();
    made->change().shadow = Shadow::off;
    made->set_position({0, 0.2f * width, 0});
    return made;
}

std::unique_ptr<Emitter> debris() {
    auto made = make<Emitter>();
    Emission& e = made->emission;
    e.amount = 26;
    e.life = 1.4f;
    e.one_shot = true;
    e.at_once = 1;
    e.spread = 60;
    e.speed = {5, 11};
    e.acceleration = {0, -12, 0};
    e.size = {0.5f, 2};
    e.mesh = make_mesh(box_surface(Vec3(0.06f)));
    e.material = make_material({0.3f, 0.24f, 0.18f, 1}, 0.9f);
    e.bounds = {Vec3(-14), Vec3(14)};
    made->change().shadow = Shadow::off;
    return made;
}

// Four different puffs stand in one picture, each lit from above.
MaterialPtr cloud_material(Color color) {
    static const TexturePtr four = load_texture("assets/fx/fumaca.png");
    const MaterialPtr plain = HitEffects::puff_material(color, false, 0.8f);
    if (!four) return plain;
    static Cache<const Material*, MaterialPtr> made{Lifetime::run};
    return made.get(
        plain.get(),
        [&] {
            auto material = std::make_shared<Material>(*plain);
            material->set("albedo_tex", four);
            return material;
        },
        plain);
}

MeshPtr flame_mesh() {
    static const MeshPtr mesh = make_mesh(quad_surface({0.95f, 1.6f}), "flame");
    return mesh;
}

MaterialPtr flame_material() {
    static const MaterialPtr material = [] {
        auto it = std::make_shared<Material>();
        it->blend = Blend::alpha;
        it->unshaded = true;
        it->facing = Facing::camera;
        it->soft_depth = 0.25f;
        it->set("albedo_tex", GameSettings::tex("assets/realistic/textures/fx_chama.png"));
        it->set("flip", Vec3(6, 6, 1));
        it->set("vertex_color", 1);
        return it;
    }();
    return material;
}

void add_puffs(Placed& parent, const Puffs& puffs) {
    static const MeshPtr quad = make_mesh(quad_surface(Vec2(1)), "puff");
    constexpr float kWider = 1.7f;  // a puff fills little more than half of its part of the picture
    const MaterialPtr material = cloud_material(puffs.color);
    for (int i = 0; i < puffs.count; ++i) {
        const float size = luck(puffs.sizes.x, puffs.sizes.y) * kWider;
        const Vec3 way = normalise(Vec3(luck(-1, 1), luck(-0.2f, 0.8f), luck(-1, 1)));
        const Vec3 from(0, 0.3f, 0),
            goal = way * (puffs.radius * std::sqrt(luck(0.15f, 1))) + Vec3(0, 0.4f * puffs.sizes.x, 0);
        const Vec3 drift(luck(-0.6f, 0.6f), puffs.rise * luck(0.6f, 1.2f), luck(-0.6f, 0.6f));
        const Vec2 part((luck(0, 1) < 0.5f) ? 0 : 0.5f, (luck(0, 1) < 0.5f) ? 0 : 0.5f);
        const bool mirrored = (luck(0, 1) < 0.5f);
        // Its underside is darker, or many of them would be one flat spot.
        const float light = lerp(0.72f, 1, clamp01(0.5f + goal.y / (2 * puffs.radius))) * luck(0.92f, 1);
        const float wait = puffs.delay + luck(0, 0.4f * puffs.grow);
        if (!Graphics::has_display()) continue;  // after the draws: bots go on with the same luck
        auto made = make<MeshObject>(quad);
        made->change().material = material;
        made->change().shadow = Shadow::off;
        made->change().layers = draw_layers::effects;
        made->change().transparency = 1;
        made->change().params["uv_scale"] = Vec2(mirrored ? -0.5f : 0.5f, 0.5f);
        made->change().params["uv_offset"] = part + Vec2(mirrored ? 0.5f : 0, 0);
        made->set_position(from);
        const Color shade{puffs.color.r * light, puffs.color.g * light, puffs.color.b * light, puffs.color.a};
        made->change().params["albedo_color"] = shade.rgba();
        MeshObject& puff = parent.add(std::move(made));
        const float after_growth = puffs.hold + puffs.fade, fades_from = puffs.hold / after_growth;
        Tween(puff)
            .wait(wait)
            .run(puffs.grow, Curve::linear,
                 [&puff, from, goal, size](float t) {
                     const float out = curve(Curve::cubic_out, t);
                     puff.set_position(lerp(from, goal, out));
                     puff.set_scale(size * lerp(0.25f, 1, out));
                     puff.change().transparency = 1 - clamp01(2 * t);
                 })
            .run(after_growth, Curve::linear,
                 [&puff, goal, drift, fades_from](float t) {
                     puff.set_position(goal + drift * t);
                     puff.change().transparency = clamp01((t - fades_from) / (1 - fades_from));
                 })
            .then([&puff] { puff.free(); });
    }
}

void add_scorch(Object& parent, Vec3 point, float above, float below, float width, float alpha, float wait) {
    Hit hit = PhysicsWorld::of_current().ray(point + Vec3(0, above, 0), point - Vec3(0, below, 0),
                                             {.mask = collision::world});
    if (!hit) return;
    Decal& spot = add_decal(parent, hit.point, kUp, 0, {width, 5, width});
    spot.albedo = soft_circle();
    spot.tint = {0.08f, 0.07f, 0.06f, alpha};
    fade_and_free(spot, wait, 4);
}

void Grenade::_explosion_effects(Object& parent, Vec3 point, std::string_view kind) {
    Placed& holder = parent.add<Placed>();
    holder.set_world_position(point);
    after(holder, 3, [&holder] { holder.free(); });

    PointLight& light = holder.add<PointLight>();
    light.color = {1, 0.65f, 0.3f, 1};
    light.range = 12;
    light.energy = 12;
    light.set_position({0, 1, 0});  // on the ground it would light none of it
    Tween(light).run(0.4f, Curve::linear, [&light](float t) { light.energy = 12 * (1 - t); });

    add_fireball(holder, kind == "air_bomb" ? 15.0f : kind == "rocket" ? 10.0f : 8.0f);
    add_puffs(holder, {.count = 10,
                       .color = {0.42f, 0.4f, 0.38f, 0.5f},
                       .radius = 2.2f,
                       .sizes = {2, 3.4f},
                       .grow = 0.5f,
                       .hold = 0.5f,
                       .fade = 1.6f,
                       .rise = 2.5f,
                       .delay = 0.08f});
    holder.add(debris());

    auto boom = make<SoundPlayer3D>();
    boom->sound = blast_sound(kind, Sfx::listener_dist(parent, point) > 70);
    boom->reference_distance = 22;
    boom->largest_distance = 260;
    boom->volume_db = 2;
    SoundPlayer3D& it = holder.add(std::move(boom));
    Sfx::spatial(it, point);
    it.play();
    add_scorch(parent, point, 0.5f, 2, 3.8f, 0.55f, 20);
}

}  // namespace game
