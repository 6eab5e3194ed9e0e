// The sky as the weather asks for it.
#include "tools/gallery/gallery.h"

namespace gallery {

// Builds the same houses and ground for each weather and returns the sky material of the current
// environment. It is a reference, so what a caller sets on it changes the sky in use.
static Material& under_sky(Placed& root, Vec3 toward_sun, Color sun_color, float sun_energy) {
    look_from(root, {0, 1.7f, 8}, {0, 4.2f, 0}, 64);
    SunLight& sun = sunshine(root, toward_sun);
    sun.color = sun_color;
    sun.energy = sun_energy;
    floor(root, 2000, {0.32f, 0.38f, 0.22f, 1});
    MaterialPtr wall = make_material({0.7f, 0.66f, 0.58f, 1}, 0.9f);
    for (int i = 0; i < 9; ++i) {
        MeshObject& house = root.add<MeshObject>(make_mesh(box_surface({7, 4.0f + float(i % 3) * 2, 6})));
        house.change().material = wall;
        // Every house is centred at y 2 whatever its height, so the taller ones reach below the
        // ground: heights 4, 6 and 8 show 4, 5 and 6 m of wall.
        house.set_position({-44 + 11 * float(i), 2, -30 - 9 * float(i % 4)});
        house.set_yaw(float(i));
    }
    return *::engine::Graphics::of_current().environment->sky;
}

}  // namespace gallery

GALLERY("sky_clear", "A sunny day") {
    gallery::under_sky(root, {0.468f, 0.61f, -0.639f}, {1, 0.95f, 0.87f, 1}, 3.4f);
}
// The sun stands about 13 degrees above the horizon, against about 38 on the clear day.
GALLERY("sky_evening", "Late afternoon") {
    auto& sky = gallery::under_sky(root, {0.575f, 0.225f, -0.786f}, {1, 0.7f, 0.45f, 1}, 2.3f);
    sky.set("energy", 0.9);
    sky.set("w_over", 0.15);
}
// Mist is set in two places: on the sky's material, and as fog in the environment, which is a
// separate setting.
GALLERY("sky_mist", "A misty morning") {
    auto& sky = gallery::under_sky(root, {0.468f, 0.61f, -0.639f}, {1, 0.93f, 0.82f, 1}, 1);
    sky.set("w_mist", 1);
    sky.set("sun_strength", 0.2);
    ::engine::Graphics::of_current().environment->fog_density = 0.0135f;
    ::engine::Graphics::of_current().environment->fog_color = {0.8f, 0.8f, 0.8f, 1};
}
// The one directional light serves as moonlight here: bluish, and at 0.85 instead of the clear
// day's 3.4.
GALLERY("sky_night", "A clear night with stars and the moon") {
    auto& sky = gallery::under_sky(root, {0.53f, 0.438f, -0.725f}, {0.74f, 0.74f, 1, 1}, 0.85f);
    sky.set("night", 0.75);
    sky.set("stars", 0.65);
    sky.set("energy", 0.95);
    auto& air = *::engine::Graphics::of_current().environment;
    air.ambient_energy = 0.34f;
    air.exposure = 1.05f;
    air.fog_density = 0.0025f;
    air.fog_color = {0.2f, 0.2f, 0.3f, 1};
}
