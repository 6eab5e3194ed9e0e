// The same thin things under each way to smooth edges, and at a smaller render scale.
#include <cmath>
#include <cstdlib>

#include "tools/gallery/gallery.h"

namespace gallery {

// Draws one scene of thin wires and a brick wall under different ways to smooth edges. thin_things
// sets the camera, the light, the graphics options and the objects, so the pages for single
// methods differ in nothing but the mode they pass. The last page reads its settings from
// environment variables and adds balls and poles that a Goes carries to and fro. If asked, it also
// puts a camera on such a carriage, which takes over from the one that thin_things set.
static void thin_things(Placed& root, Antialiasing antialiasing, float scale = 1) {
    look_from(root, {0, 1.6f, 6}, {0, 1.4f, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.6f});
    // A reference to the options of the current graphics, so what is set here holds beyond this
    // root.
    auto& options = ::engine::Graphics::of_current().options;
    options.antialiasing = antialiasing;
    options.render_scale = scale;
    root.add<MeshObject>(make_mesh(plane_surface({60, 60}))).change().material =
        surface_set("concrete_wall_008", 0.05f);
    MaterialPtr wire = make_material({0.12f, 0.12f, 0.13f, 1}, 0.5f);
    for (int i = 0; i < 24; ++i) {
        MeshObject& it = root.add<MeshObject>(make_mesh(cylinder_surface(0.012f, 0.012f, 5, 8)));
        it.change().material = wire;
        it.set_position({0, 0.4f + 0.09f * float(i), -0.1f * float(i)});
        // A quarter turn lays the cylinder flat. The rest tilts the wires from -0.36 to 0.33 rad,
        // with the one at i = 12 level, so that edges of many slight slopes can be compared.
        it.set_rotation({0, 0.02f * float(i), kPi / 2 + 0.03f * float(i - 12)});
    }
    MeshObject& wall = root.add<MeshObject>(make_mesh(box_surface({1.4f, 2, 0.3f})));
    wall.change().material = surface_set("red_brick", 0.6f);
    wall.set_position({-2.4f, 1, 1});
    wall.set_yaw(0.3f);
}

}  // namespace gallery

GALLERY("edges_none", "Jagged edges") { gallery::thin_things(root, engine::Antialiasing::none); }
GALLERY("edges_fxaa", "Edges smoothed in the finished picture") {
    gallery::thin_things(root, engine::Antialiasing::fxaa);
}
GALLERY("edges_msaa", "Four samples a pixel") { gallery::thin_things(root, engine::Antialiasing::msaa4); }
GALLERY("edges_temporal", "Edges smoothed over time") {
    gallery::thin_things(root, engine::Antialiasing::temporal);
}

namespace {

// Goes to and fro, so that whatever it leaves behind can be seen.
struct Goes : engine::Placed {
    float reach, speed, time = 0;  // [m], [m/s]
    Goes(float reach, float speed) : reach(reach), speed(speed) {}
    void frame(float dt) override {
        time += dt;
        // There and back is 4 * reach. With a reach of 1 the way runs from 0 to 4: 0 gives x = -1,
        // 2 gives 1, 3 gives 0, and 4 starts again at -1 without a jump.
        const float way = std::fmod(time * speed, 4 * reach);
        // Only x is driven; y and z stay as the owner has set them.
        set_position({way < 2 * reach ? way - reach : 3 * reach - way, position().y, position().z});
    }
};

}  // namespace

GALLERY("scaled",
        "Drawn at SCALE and enlarged from several pictures, or with ALONE=1 from one; MOVES=1.5 moves the "
        "camera too") {
    using namespace gallery;
    // A variable that is not set comes back as null. ALONE is tested only for being there, so
    // ALONE=0 counts as set too.
    const char *scale = std::getenv("SCALE"), *moves = std::getenv("MOVES"), *alone = std::getenv("ALONE");
    thin_things(root, alone ? engine::Antialiasing::msaa4 : engine::Antialiasing::temporal,
                scale ? std::strtof(scale, nullptr) : 0.6f);
    // Higher things go faster: 2.2, 3.7 and 5.3 m/s.
    for (float height : {0.35f, 1.1f, 1.9f}) {
        Goes& it = root.add<Goes>(2.6f, 1.5f + 2 * height);
        // The x given here lasts until the first frame, when Goes puts its own in place.
        it.set_position({0, height, 1.8f});
        MeshObject& ball = it.add<MeshObject>(make_mesh(sphere_surface(0.25f, 32, 16)));
        ball.change().material = surface_set("red_brick", 1);
        MeshObject& pole = it.add<MeshObject>(make_mesh(cylinder_surface(0.015f, 0.015f, 0.7f, 8)));
        pole.change().material = make_material({0.8f, 0.8f, 0.75f, 1}, 0.5f);
    }
    if (!moves) return;
    Goes& carriage = root.add<Goes>(1.0f, std::strtof(moves, nullptr));
    Camera& eye = carriage.add<Camera>();
    // The same place and angle as the camera of thin_things, now carried 1 m to either side.
    eye.set_position({0, 1.6f, 6});
    eye.fov = 55;
    eye.make_current();
}
