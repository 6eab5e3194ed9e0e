#include "game/weapons/hit_effects.h"

#include <cmath>

#include "engine/base/cache.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"
#include "engine/scene/resources.h"
#include "engine/tree/timing.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/settings.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/sfx.h"
#include "game/core/splat_texture.h"
#include "game/shared/bodies.h"
#include "game/shared/cameras.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"
#include "game/shared/network.h"

namespace game {
namespace {

// By the game's own clock, or chance would fall otherwise on a slow machine.
int64_t game_ms() { return int64_t(Game::current().time() * 1000); }

struct LiveEffects {                        // of the running game
    std::vector<Ref<Decal>> holes, splats;  // the oldest first
    int64_t impact_ms = -1000, blood_ms = -1000;
    Vec3 blood_at = kNowhere;
    struct {  // the last number of damage
        Ref<WorldText> text;
        float damage = 0;
        Vec3 at{0};
        int64_t step = 0;
    } number;
};
LiveEffects& live() { return Game::current().state<LiveEffects>(); }

void keep(std::vector<Ref<Decal>>& list, Decal& fresh, size_t most) {
    list.emplace_back(&fresh);
    while (list.size() > most) {
        if (list.front()) list.front()->free();
        list.erase(list.begin());
    }
}

// Its middle ring goes where the streak passes the eye (shaders/tracer.glsl).
const MeshPtr& streak_mesh() {
    static const MeshPtr mesh = [] {
        Surface rod;
        append(rod, cylinder_surface(0.7f, 0.7f, 1, 4, 2), {about_axis({1, 0, 0}, kPi / 2), {}});
        return make_mesh(rod, "tracer");
    }();
    return mesh;
}

MaterialPtr tracer_material(const TracerLook* look) {
    static Cache<const TracerLook*, MaterialPtr> made{Lifetime::run};
    return made.get(look, [&] {
        auto streak = make_material(look ? look->color : Color{1, 0.9f, 0.5f, 1});
        streak->program = "tracer";
        return streak;
    });
}

// Stone unless the surface says otherwise.
std::string_view impact_surface(Vec3 point, Vec3 normal) {
    Hit hit = PhysicsWorld::of_current().ray(point + normal * 0.1f, point - normal * 0.2f,
                                             {.mask = collision::world | collision::doors});
    if (!hit) return "pedra";
    if (hit.body->layer() & collision::doors) return "madeira";
    if (hit.body->terrain) return "terra";
    const std::string& surface = hit.body->surface_of(hit.shape);
    for (std::string_view known : {"madeira", "metal", "arame"})
        if (surface == known) return known;
    return "pedra";
}

const MeshPtr& blood_drop() {
    static const MeshPtr mesh = make_mesh(sphere_surface(0.014f, 4, 2), "blood");
    return mesh;
}

Emitter& burst(Object& parent, Vec3 at, const Emission& emission, float life) {
    auto made = make<Emitter>();
    made->emission = emission;
    made->emission.one_shot = true;
    made->change().layers = draw_layers::effects;
    made->change().shadow = Shadow::off;
    made->set_position(at);
    Emitter& it = parent.add(std::move(made));
    it.set_world_position(at);
    after(it, life, [&it] { it.free(); });
    return it;
}

}  // namespace

bool HitEffects::_far(const Object* parent, Vec3 point, float distance) {
    if (!parent || !parent->inside() || Network::current().dedicated())
        return true;  // nobody sees them there
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (!camera) return true;
    // A scope brings them nearer, or nobody would see where a shot went that missed.
    const float zoom = std::tan(radians(GameSettings::cam_fov()) / 2) / std::tan(radians(camera->fov) / 2);
    return glm::distance(camera->world_position(), point) > distance * std::max(zoom, 1.0f);
}

void HitEffects::spawn_tracer(Object* parent, Vec3 from, Vec3 to, std::string_view look_id) {
    constexpr float kSight = 200;
    const float length = glm::distance(from, to);
    if (length < 0.5f || (_far(parent, from, kSight) && _far(parent, to, kSight))) return;
    const TracerLook* look = RankRewards::TIROS.find(look_id);
    const float thick = 0.012f * (look ? look->thick : 1);

    auto made = make<MeshObject>(streak_mesh());
    made->change().material = tracer_material(look);
    made->change().shadow = Shadow::off;
    MeshObject& line = parent->add(std::move(made));
    Mat3 along = looking_along(to - from);
    line.set_world({{along[0] * thick, along[1] * thick, along[2] * length}, (from + to) * 0.5f});
    after(line, 0.035f, [&line] { line.free(); });

    if (!look || !look->burst) return;
    auto sparks = RankRewards::plaxens(look->color, 10, 0.35f, 0.05f, 3.5f, -6);
    sparks->emission.one_shot = true;
    sparks->emission.at_once = 1;
    Emitter& it = parent->add(std::move(sparks));
    it.set_world_position(to);
    it.set_active(true);
    after(it, 0.5f, [&it] { it.free(); });
}

// A wire has no room for a hole. Sparks tell from afar, too, that the fence stops the bullets.
static void ring_and_spark(Object& parent, Vec3 point, Vec3 normal) {
    constexpr Color kHot{6, 4, 1.6f}, kRed{2, 0.6f, 0.1f};
    const float away = glm::distance(Graphics::of_current().camera->world_position(), point);
    const float size = 0.018f + 0.0013f * away;  // [m] still to be seen from a hundred metres
    Emission sparks;
    sparks.amount = 20;
    sparks.life = 0.3f;
    sparks.at_once = 1;
    sparks.randomness = 0.6f;
    sparks.direction = normal;
    sparks.spread = 75;
    sparks.speed = {2, 9};
    sparks.size = {size, 2 * size};
    sparks.color_over_life = {{0, kHot}, {0.6f, kRed}, {1, kRed.with_alpha(0)}};
    sparks.material = HitEffects::puff_material({}, true);
    burst(parent, point + 0.03f * normal, sparks, 0.6f);
    Sfx::play_at(&parent, point, Sfx::impact("metal"), -6, luck(1.25f, 1.5f), 60);
}

void HitEffects::spawn_impact(Object* parent, Vec3 point, Vec3 normal) {
    constexpr float kSparksSeen = 200;  // [m]
    if (_far(parent, point, kSparksSeen)) return;
    const std::string_view surface = impact_surface(point, normal);
    if (surface == "arame") return ring_and_spark(*parent, point, normal);
    if (_far(parent, point, 60)) return;
    _bullet_decal(*parent, point, normal, surface);

    LiveEffects& state = live();
    if (const int64_t now = game_ms(); now - state.impact_ms >= 45) {
        state.impact_ms = now;
        Sfx::play_at(parent, point, Sfx::impact(surface), surface == "pedra" ? -14.0f : -8.0f,
                     luck(0.9f, 1.15f), 40);
    }
    if (surface == "metal") return;
    const Color dust = surface == "terra"     ? Color{0.42f, 0.34f, 0.25f, 0.55f}
                       : surface == "madeira" ? Color{0.4f, 0.3f, 0.2f, 0.45f}
                                              : Color{0.62f, 0.6f, 0.57f, 0.5f};
    _dust_puff(*parent, point + normal * 0.08f, dust);
}

Decal& add_decal(Object& parent, Vec3 point, Vec3 normal, float turn, Vec3 size) {
    Vec3 side = normalise(glm::cross(normal, std::abs(normal.z) < 0.9f ? kForward : Vec3(1, 0, 0)));
    Mat3 basis = about_axis(normal, turn) * Mat3(side, normal, glm::cross(side, normal));
    auto made = make<Decal>();
    made->size = size;
    Decal& it = parent.add(std::move(made));
    it.set_world({basis, point});
    return it;
}

void fade_and_free(Decal& decal, float wait, float fade) {
    const float alpha = decal.tint.a;
    Tween(decal)
        .wait(wait)
        .run(fade, Curve::linear, [&decal, alpha](float t) { decal.tint.a = alpha * (1 - t); })
        .then([&decal] { decal.free(); });
}

void HitEffects::_bullet_decal(Object& parent, Vec3 point, Vec3 normal, std::string_view surface) {
    const float side = surface == "terra"     ? 0.3f
                       : surface == "madeira" ? 0.2f
                       : surface == "metal"   ? 0.14f
                                              : 0.26f;
    Decal& hole = add_decal(parent, point, normal, luck(0, 2 * kPi), {side, 0.14f, side});
    hole.albedo = _hole_texture(surface);
    hole.begin_fade = 40;
    hole.end_fade = 55;
    hole.reaches = draw_layers::all & ~draw_layers::weapon;
    after(hole, HOLE_LIFE, [&hole] { hole.free(); });
    keep(live().holes, hole, MAX_HOLES);
}

void HitEffects::_dust_puff(Object& parent, Vec3 point, Color color) {
    static const MeshPtr quad = make_mesh(quad_surface(Vec2(0.256f)), "dust");
    for (int i = 0; i < 3; ++i) {
        auto made = make<MeshObject>(quad);
        made->change().material = puff_material(color);
        made->change().shadow = Shadow::off;
        made->change().layers = draw_layers::effects;
        MeshObject& puff = parent.add(std::move(made));
        Vec3 from = point + Vec3(luck(-0.05f, 0.05f), luck(0, 0.08f), luck(-0.05f, 0.05f));
        float largest = luck(2.2f, 3.4f), rise = luck(0.15f, 0.35f);
        auto place = [&puff, from, largest, rise](float t) {
            puff.set_scale(lerp(0.5f, largest, t));
            puff.set_world_position(from + Vec3(0, rise * t, 0));
            puff.change().transparency = t;
        };
        place(0);
        Tween(puff).run(0.55f, Curve::linear, place).then([&puff] { puff.free(); });
    }
}

// Whether the camera looks through the eyes of whoever was hit.
static bool is_own_body(const Object* whose, Vec3 point) {
    constexpr float kFromHead = 2.5f;  // [m]; farther away one sees one's own body from outside
    const Fighter* watched = Cameras::current().watched();
    return whose && whose == (watched ? watched : Fighter::local()) &&
           glm::distance(Graphics::of_current().camera->world_position(), point) < kFromHead;
}

static void spray_blood(Object& parent, Vec3 point, Vec3 direction, float amount) {
    static const MaterialPtr wet = make_material({0.45f, 0.02f, 0.03f, 1}, 0.3f);
    Emission drops;
    drops.amount = trunc_i(16 * double(amount));
    drops.life = 0.8f;
    drops.at_once = 0.95f;
    drops.direction = normalise(direction + Vec3(0, 0.35f, 0));
    drops.spread = 32;
    drops.speed = {1.5f, 4.5f * amount};
    drops.size = {0.6f, 1.8f};
    drops.mesh = blood_drop();
    drops.material = wet;
    burst(parent, point, drops, 1.3f);

    Emission mist;
    mist.amount = trunc_i(7 * double(amount));
    mist.life = 0.4f;
    mist.at_once = 0.9f;
    mist.direction = direction;
    mist.spread = 70;
    mist.speed = {0.4f, 1.6f};
    mist.acceleration = {0, -1, 0};
    mist.size = Vec2(0.7f, 1.6f * amount) * 0.28f;
    mist.size_over_life = {{0, 0.5f}, {1, 1.6f}};
    const float air = 0.6f * HitEffects::light_of_air();  // it is wet and thick, and never glows
    mist.color_over_life = {{0, {0.55f * air, 0.03f * air, 0.04f * air, 0.75f}},
                            {1, {0.4f * air, 0.02f * air, 0.03f * air, 0}}};
    mist.material = HitEffects::puff_material({}, true);
    burst(parent, point, mist, 0.8f);
}

void HitEffects::spawn_blood(Object* parent, Vec3 point, Vec3 direction, float amount, const Object* whose) {
    if (!GameSettings::v("blood").flag() || _far(parent, point, 70)) return;
    LiveEffects& state = live();
    const int64_t now = game_ms();
    if (now - state.blood_ms < 40 && somewhere(state.blood_at) && glm::distance(state.blood_at, point) < 1)
        return;
    state.blood_ms = now;
    state.blood_at = point;

    if (!is_own_body(whose, point)) spray_blood(*parent, point, direction, amount);
    for (Vec3 way : {normalise(direction) * 3.0f, Vec3(0, -2.6f, 0)}) {
        Hit hit = PhysicsWorld::of_current().ray(
            point, point + way, {.mask = collision::world, .self = dynamic_cast<const Body*>(whose)});
        if (hit && !dynamic_cast<CharacterBody*>(hit.body))
            _blood_decal(*parent, hit.point, hit.normal, luck(0.5f, 0.9f) * amount);
    }
}

void HitEffects::_blood_decal(Object& parent, Vec3 point, Vec3 normal, float size) {
    Decal& splat = add_decal(parent, point, normal, luck(0, 2 * kPi), {size, 0.4f, size});
    splat.albedo = splat_texture();
    splat.tint = {0.42f, 0.02f, 0.03f, 0.78f};
    splat.begin_fade = 35;
    splat.end_fade = 45;
    fade_and_free(splat, 25, 4);
    keep(live().splats, splat, MAX_DECALS);
}

void HitEffects::damage_popup(Object* parent, float damage, bool headshot, Vec3 point) {
    if (!parent || !parent->inside()) return;
    constexpr Color kHead{1, 0.85f, 0.2f, 1};
    auto& last = live().number;
    const int64_t step = Game::current().step_number();
    if (last.text && last.step == step &&
        glm::distance(last.at, point) < 1) {  // pellets of one shot: their sum
        last.text->text = std::to_string(round_i(last.damage += damage));
        if (headshot) last.text->color = kHead;
        return;
    }
    auto made = make<WorldText>();
    made->text = std::to_string(round_i(damage));
    made->font_size = 64;
    made->pixel_size = 0.004f;
    made->outline = 10;
    made->color = headshot ? kHead : Color{};
    made->facing = Facing::camera;
    made->over_everything = true;
    WorldText& number = parent->add(std::move(made));
    last = {&number, damage, point, step};
    const Vec3 from = point + Vec3(luck(-0.2f, 0.2f), 0.3f, luck(-0.2f, 0.2f));
    auto place = [&number, from](float t) {
        number.set_world_position(from + Vec3(0, 0.8f * t, 0));
        number.change().transparency = t;
    };
    place(0);
    Tween(number).run(0.6f, Curve::linear, place).then([&number] { number.free(); });
}

void HitEffects::warm_effects() {
    splat_texture();
    for (std::string_view surface : {"pedra", "terra", "madeira", "metal"}) _hole_texture(surface);
}

float HitEffects::light_of_air() {
    constexpr float kLeast = 0.12f, kShare = 0.8f;
    return std::min(kLeast + kShare * Graphics::of_current().environment->ambient_energy, 1.0f);
}

MaterialPtr HitEffects::puff_material(Color color, bool follows_color, float soft_depth) {
    static Cache<std::array<float, 6>, MaterialPtr> made{Lifetime::run};
    return made.get({color.r, color.g, color.b, color.a, float(follows_color), soft_depth}, [&] {
        MaterialPtr material = make_material(color);
        if (!follows_color) material->program = "smoke";
        material->unshaded = true;
        material->set("albedo_tex", soft_circle());
        material->blend = Blend::alpha;
        material->facing = Facing::camera;
        material->receives_shadows = false;
        material->soft_depth = soft_depth;
        return material;
    });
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

}  // namespace game
