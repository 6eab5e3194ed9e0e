// World surfaces: one palette colour on many patterns, in the sun, in the rain and in the snow.
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace gallery {

struct Pattern {
    // Start of the file names under the textures folder. An empty string means a pattern without
    // images.
    const char* set;
    int number;
    float scale, tint;
    Vec3 mean;
};

// Makes a new material at each call, so a caller may change the result without touching other
// objects. The colour and the pattern number are set in both cases, the rest if the pattern has
// images.
static MaterialPtr world_surface(const Pattern& pattern, Color color, bool curved = false) {
    auto material = std::make_shared<Material>();
    material->program = "surface";
    material->set("base_color", color);
    material->set("pattern", pattern.number);
    std::string path = std::string("assets/realistic/textures/") + pattern.set;
    // Must come before the textures are loaded: for the hedge, whose set is empty, the paths below
    // would name no image set.
    if (!*pattern.set) return material;
    material->set("has_tex", 1);
    material->set("albedo_tex", load_texture(path + "_diff.jpg"));
    material->set("normal_tex", load_texture(path + "_nor.jpg", false));
    material->set("arm_tex", load_texture(path + "_arm.jpg", false));
    material->set("tex_mean", pattern.mean);
    material->set("tex_scale", pattern.scale);
    material->set("tint_amount", pattern.tint);
    // True for the barrels and the trunk, which are cylinders, and false for the flat boxes and
    // the road.
    material->set("projection", curved);
    return material;
}

// The scene that the six galleries below share. It adds objects and leaves camera, sun, sky and
// lens to the caller, so that the pictures differ just in what each gallery sets.
static void yard(Placed& root) {
    const Pattern concrete{"concrete_wall_008", 1, 3.5f, 0.3f, {0.268f, 0.239f, 0.163f}},
        brick{"red_brick", 9, 2.4f, 0.15f, {0.277f, 0.138f, 0.084f}},
        wood{"weathered_planks", 4, 2, 0.45f, {0.082f, 0.058f, 0.044f}},
        metal{"corrugated_iron", 5, 2, 0.75f, {0.404f, 0.452f, 0.429f}},
        paint{"painted_metal_acg", 10, 1.6f, 0.85f, {0.138f, 0.138f, 0.138f}},
        bark{"bark_willow", 13, 1.5f, 0, {0.056f, 0.037f, 0.024f}}, hedge{"", 12, 1, 0, {}};
    // The position is the middle of the box, so a box stands on the ground at y = 0 when its y is
    // half its height. The object is returned so that the caller can still turn it.
    auto box = [&](Vec3 at, Vec3 size, MaterialPtr material) -> MeshObject& {
        MeshObject& it = root.add<MeshObject>(make_mesh(rounded_box_surface(size, 0.02f, 2)));
        it.change().material = std::move(material);
        it.set_position(at);
        return it;
    };
    // 0.2 m thick with its middle at -0.1, which puts the upper side at y = 0, the level that the
    // heights below count from.
    box({0, -0.1f, 0}, {60, 0.2f, 60}, world_surface(concrete, {0.62f, 0.62f, 0.6f, 1}));
    box({-4, 1.5f, -3}, {5, 3, 0.3f}, world_surface(brick, {0.6f, 0.35f, 0.28f, 1}));
    box({-6.4f, 1.5f, -0.5f}, {0.3f, 3, 5}, world_surface(brick, {0.6f, 0.35f, 0.28f, 1}));
    box({2, 1.3f, -4}, {6, 2.6f, 2.4f}, world_surface(metal, {0.16f, 0.36f, 0.52f, 1}));
    box({-2.2f, 0.45f, -1.2f}, Vec3(0.9f), world_surface(wood, {0.55f, 0.4f, 0.26f, 1})).set_yaw(0.3f);
    box({-1.1f, 0.45f, -1.5f}, Vec3(0.9f), world_surface(wood, {0.55f, 0.4f, 0.26f, 1})).set_yaw(-0.2f);
    // Rests on the two crates before it: their tops are at 0.9, and half its own height of 0.9
    // makes 1.35. The small turns keep the stack from lining up with the walls.
    box({-1.7f, 1.35f, -1.35f}, Vec3(0.9f), world_surface(wood, {0.5f, 0.36f, 0.22f, 1})).set_yaw(0.1f);
    box({-4, 0.5f, -2.2f}, {3, 1, 0.8f}, world_surface(hedge, {0.22f, 0.34f, 0.12f, 1}));
    // One material for both barrels; a change to it would show on the two of them.
    MaterialPtr red = world_surface(paint, {0.62f, 0.12f, 0.08f, 1}, true);
    for (float x : {0.3f, 1.0f}) {
        MeshObject& barrel = root.add<MeshObject>(make_mesh(cylinder_surface(0.29f, 0.29f, 0.88f, 32)));
        barrel.change().material = red;
        // 0.44 is half the barrel's height. The z depends on x, so the second barrel stands a
        // little nearer to the camera: -1.51 for the first and -1.3 for the second.
        barrel.set_position({x, 0.44f, -1.6f + 0.3f * x});
    }
    MeshObject& trunk = root.add<MeshObject>(make_mesh(cylinder_surface(0.16f, 0.24f, 5, 24, 6)));
    trunk.change().material = world_surface(bark, {}, true);
    trunk.set_position({4.6f, 2.5f, -1.2f});

    MaterialPtr road = world_surface(concrete, {0.25f, 0.25f, 0.26f, 1});
    // Replaces the number that came from the concrete pattern, while its images stay. The ground
    // has a material of its own and keeps its pattern.
    road->set("pattern", 11);
    // The same 40 as the length of the strip below; the two have to be changed together.
    road->set("road_length", 40);
    MeshObject& strip = root.add<MeshObject>(make_mesh(plane_surface({5, 40})));
    strip.change().material = road;
    // Raised 1 cm above the ground, since two faces at the same height would flicker through each
    // other. The quarter turn lays the 40 m along x, across the view.
    strip.set_position({1, 0.01f, 3.2f});
    strip.set_yaw(kPi / 2);
}

// Puts a full-screen material in the place of the current lens. Just the values listed are set on
// it, so what a caller leaves out is up to the program.
static void through(const char* program, std::initializer_list<std::pair<const char*, float>> values) {
    auto lens = std::make_shared<Material>();
    lens->program = program;
    for (auto [name, value] : values) lens->set(name, value);
    ::engine::Graphics::of_current().lens.material = lens;
}

}  // namespace gallery

// The yard in plain sunlight, with no lens set here: the picture to compare the following ones
// with, as they use the same camera.
GALLERY("surfaces", "World surfaces: images laid in metres, tinted by the palette") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    sunshine(root, {0.6f, 0.7f, 0.55f});
    yard(root);
}
GALLERY("lens", "The lens of every day: sharp, graded, with drops on it") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    sunshine(root, {0.6f, 0.7f, 0.55f});
    yard(root);
    // Uses the program "lente_leve", whereas the night and blast galleries use "lente"; a value
    // meant for one need not exist in the other.
    through("lente_leve", {{"sharpen", 0.65f},
                           {"grain", 0.014f},
                           {"vignette", 0.3f},
                           {"aberration", 0.35f},
                           {"grade_amount", 1},
                           {"g_temp", 0.3f},
                           {"g_sat", 1.1f},
                           {"g_con", 1.08f},
                           {"lens_rain", 1}});
}
GALLERY("night_vision", "The same yard at night, seen through the tubes") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    // The sun is dimmed but not removed, so the yard keeps a weak light with a direction. The sky
    // is told separately, by the two values below.
    sunshine(root, {0.6f, 0.7f, 0.55f}).energy = 0.12f;
    ::engine::Graphics::of_current().environment->sky->set("night", 1);
    ::engine::Graphics::of_current().environment->sky->set("stars", 1);
    yard(root);
    through("lente", {{"night_vision", 1}, {"vignette", 0.3f}});
}
GALLERY("suppressed", "A blast close by") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    sunshine(root, {0.6f, 0.7f, 0.55f});
    yard(root);
    // The same program as for night vision, driven by other values; night_vision is not set here.
    through("lente", {{"suppression", 0.9f}, {"burn", 0.4f}});
}
GALLERY("rain", "The same yard, wet, under an overcast sky") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    SunLight& sun = sunshine(root, {0.6f, 0.7f, 0.55f});
    // The direct light is cut to about a third, as under clouds, while the sky values and the
    // exposure below change the rest of the light to match.
    sun.energy = 0.35f;
    auto& graphics = ::engine::Graphics::of_current();
    graphics.environment->sky->set("w_over", 1);
    graphics.environment->sky->set("energy", 0.6);
    graphics.environment->exposure = 1.15f;
    graphics.environment->reflections = true;
    // Wetness and rain are set globally because yard() builds the same materials as for the dry
    // picture and takes no weather.
    graphics.set_global("weather_wet", 1.0f);
    graphics.set_global("weather_rain", 1.0f);
    yard(root);
}
GALLERY("snow", "The same yard under snow") {
    using namespace gallery;
    look_from(root, {0.4f, 1.7f, 6.5f}, {-0.6f, 1.1f, -2}, 64);
    // The sun stands lower than in the other galleries, with 0.5 instead of 0.7 upward, and shines
    // more strongly.
    sunshine(root, {0.6f, 0.5f, 0.55f}).energy = 1.4f;
    ::engine::Graphics::of_current().set_global("weather_snow", 1.0f);
    yard(root);
}
