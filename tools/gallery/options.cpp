// The same thin things under each way to smooth edges, and at a smaller render scale.
#include "tools/gallery/gallery.h"

namespace gallery {

static void thin_things(Placed& root, Antialiasing antialiasing, float scale = 1) {
    look_from(root, {0, 1.6f, 6}, {0, 1.4f, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.6f});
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
GALLERY("scaled", "Drawn at 60 % and enlarged") {
    gallery::thin_things(root, engine::Antialiasing::msaa4, 0.6f);
}
