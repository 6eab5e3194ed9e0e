// Emitters: smoke that moves with its source, sparks, a fountain, falling leaves; and the flipbook of an
// explosion.
#include "engine/scene/particles.h"

#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace gallery {

// The unshaded flag decides whether the scene's light reaches the picture; the smoke passes false,
// so it is lit like the things around it.
static MaterialPtr sprite(const char* path, Blend blend, bool unshaded) {
    auto material = std::make_shared<Material>();
    material->set("albedo_tex", load_texture(path));
    material->blend = blend;
    material->unshaded = unshaded;
    material->soft_depth = 0.8f;
    return material;
}

// A ball of light in code, for sparks.
static TexturePtr spark_picture() {
    // The centre is 15.5 because pixels run from 0 to 31. A middle pixel such as (15, 15) gets a =
    // 0.95, while (31, 15) lies just past the radius and is clamped to 0, so no square edge shows.
    Image image(32, 32);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            float far = glm::length(Vec2(float(x) - 15.5f, float(y) - 15.5f)) / 15.5f, a = clamp01(1 - far);
            // Only the alpha varies. Squaring makes the rim fade softly: halfway out a is 0.5 and
            // the alpha 0.25.
            image.set(x, y, {1, 1, 1, a * a});
        }
    return make_texture("spark", std::move(image), true, false);
}

// Takes its place from the clock and not from the time step, so it can't drift off the circle of
// radius 0.9 round x = -2.4. The emitter hung on it gets a moving source.
struct Circler : Placed {
    void frame(float) override {
        float t = float(game().frame_time()) * 1.1f;
        set_position({-2.4f + 0.9f * std::cos(t), 0.5f, 0.9f * std::sin(t)});
    }
};

}  // namespace gallery

GALLERY("particles", "Smoke, sparks, a fountain, an explosion") {
    using namespace gallery;
    look_from(root, {0, 1.7f, 6.5f}, {0, 1.3f, 0}, 55);
    sunshine(root, {0.6f, 0.7f, 0.4f});
    root.add<MeshObject>(make_mesh(plane_surface({40, 40}))).change().material =
        surface_set("concrete_wall_008", 0.08f);

    // Here and below the emission is filled in through a reference to the emitter's own settings,
    // and emission_changed() follows once they are complete.
    Emitter& smoke = root.add<Circler>().add<Emitter>();
    Emission& s = smoke.emission;
    s.amount = 70, s.life = 2.6f, s.randomness = 0.3f, s.spread = 25, s.speed = {0.4f, 0.9f},
    s.acceleration = {0.2f, 0.25f, 0}, s.turbulence = 0.4f;
    s.size = {0.5f, 0.8f}, s.size_over_life = {{0, 0.35f}, {1, 2.2f}}, s.angle = {0, 360}, s.spin = {-40, 40};
    // The alpha starts at 0, peaks at a tenth of the life (0.26 of 2.6) and ends at 0, so that
    // puffs neither pop in nor vanish at once.
    s.color_over_life = {
        {0, {0.9f, 0.9f, 0.9f, 0}}, {0.1f, {0.8f, 0.8f, 0.8f, 0.6f}}, {1, {0.7f, 0.7f, 0.7f, 0}}};
    s.material = sprite("assets/fx/fumaca.png", Blend::alpha, false);
    // At top speed a puff covers 0.9 * 2.6 = 2.3 and the acceleration adds about 1.1, which stays
    // within 5 of the source.
    s.bounds = {Vec3(-5), Vec3(5)};
    smoke.emission_changed();

    Emitter& sparks = root.add<Emitter>();
    Emission& k = sparks.emission;
    k.amount = 260, k.life = 1.3f, k.randomness = 0.5f, k.spread = 38, k.speed = {2, 5.2f},
    k.acceleration = {0, -7, 0}, k.size = {0.025f, 0.05f};
    // Values above 1 are brighter than white; the spark cools from yellow to red while its alpha
    // runs out.
    k.color_over_life = {{0, {6, 5, 3, 1}}, {0.5f, {5, 2, 0.4f, 1}}, {1, {2, 0.3f, 0.1f, 0}}};
    k.material = std::make_shared<Material>();
    k.material->set("albedo_tex", spark_picture());
    k.material->blend = Blend::additive;
    k.material->unshaded = true;
    sparks.emission_changed();
    sparks.set_position({0, 0.1f, 0.5f});

    Emitter& bits = root.add<Emitter>();
    Emission& b = bits.emission;
    // Thrown straight up at 6, a piece is back at its starting height after 12 / 9.8 = 1.2, well
    // before its life of 1.8 ends.
    b.amount = 160, b.life = 1.8f, b.spread = 16, b.speed = {4, 6}, b.acceleration = {0, -9.8f, 0},
    b.size = {0.05f, 0.11f}, b.spin = {-500, 500};
    b.mesh = make_mesh(box_surface({1, 0.3f, 0.7f}));
    b.material = make_material({0.75f, 0.55f, 0.3f, 1}, 0.7f);
    bits.emission_changed();
    bits.set_position({2.2f, 0, 0});

    for (int i = 0; i < 3; ++i) {
        MeshObject& blast = root.add<MeshObject>(make_mesh(quad_surface({1, 1})));
        auto burning = std::make_shared<Material>();
        burning->program = "flipbook";
        burning->set("flip_tex", load_texture("assets/realistic/textures/fx_explosao.png"));
        blast.change().material = burning;
        blast.change().shadow = Shadow::off;
        // Three stills of the flipbook, at 0.12, 0.38 and 0.64; nothing here moves them on. The
        // value belongs to the object and not to its material.
        blast.change().params["progress"] = 0.12f + 0.26f * float(i);
        blast.set_scale(3.2f);
        blast.set_position({-4 + 4 * float(i), 1.9f, -5});
    }
}

GALLERY("rainfall", "Rain that stops at roofs and stays behind when the camera moves") {
    using namespace gallery;
    Camera& camera = look_from(root, {0, 1.7f, 7}, {0, 1.7f, 0}, 60);
    SunLight& sun = sunshine(root, {0.5f, 0.7f, 0.5f});
    sun.energy = 0.3f;
    auto& graphics = ::engine::Graphics::of_current();
    graphics.environment->sky->set("w_over", 1);
    graphics.environment->sky->set("energy", 0.6);
    root.add<MeshObject>(make_mesh(plane_surface({60, 60}))).change().material =
        surface_set("concrete_wall_008", 0.05f);
    MaterialPtr wood = surface_set("weathered_planks", 1);
    MeshObject& roof = root.add<MeshObject>(make_mesh(box_surface({6, 0.15f, 5})));
    roof.change().material = wood;
    roof.set_position({-1.5f, 2.7f, 0.5f});
    // i % 2 picks the side and i / 2 the end, so each post stands 0.2 inside the roof's edges. Its
    // top at 2.7 ends in the middle of the roof's thickness and leaves no gap.
    for (int i = 0; i < 4; ++i) {
        MeshObject& post = root.add<MeshObject>(make_mesh(box_surface({0.12f, 2.7f, 0.12f})));
        post.change().material = wood;
        post.set_position({i % 2 ? 1.3f : -4.3f, 1.35f, i / 2 ? 2.8f : -1.8f});
    }
    // A child of the camera, so that the source stays over the viewer wherever the camera goes.
    Emitter& rain = camera.add<Emitter>();
    rain.set_independent(true);
    rain.set_position({0, 12, 4});
    Emission& e = rain.emission;
    // With no acceleration a drop falls 14 to 17 in its life of 1. From 12 above the camera that
    // carries it 2 to 5 below eye level.
    e.amount = 7000, e.life = 1, e.source = Emission::Source::box, e.source_size = {16, 3, 16},
    e.direction = {0.08f, -1, 0}, e.spread = 1, e.speed = {14, 17};
    e.acceleration = Vec3(0), e.roof_depth = 1, e.pre_run = 2;
    e.mesh = make_mesh(quad_surface({0.012f, 0.5f}));
    e.material = make_material({0.75f, 0.8f, 0.88f, 0.35f});
    e.material->blend = Blend::alpha;
    e.material->unshaded = true;
    e.material->facing = Facing::camera_upright;
    e.bounds = {Vec3(-20, -20, -20), Vec3(20, 5, 20)};
    rain.emission_changed();
}
