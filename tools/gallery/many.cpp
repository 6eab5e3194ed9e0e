// One mesh many times over, and things that dissolve where others take their place.
#include "engine/base/rng.h"
#include "tools/gallery/gallery.h"

namespace gallery {

// A ring of entries, some of which are written anew every frame.
struct Flock : InstancedMesh {
    // The whole pose comes from the clock and the index and nothing is kept from the frame before,
    // so a skipped frame does no harm. The vector has to be sized by whoever adds the flock; while
    // it is empty the loop does nothing.
    void frame(float) override {
        float t = float(game().frame_time());
        for (size_t i = 0; i < instances.size(); ++i) {
            // A lap takes 2 pi / 0.6, about 10.5 s. With 24 entries 0.37 rad apart, the last is
            // 8.51 rad ahead of the first, so the ring closes and overlaps itself by about a
            // third.
            float round = t * 0.6f + float(i) * 0.37f;
            Vec3 at{5 * std::cos(round), 3.2f + 0.5f * std::sin(float(i)), -6 + 5 * std::sin(round)};
            instances[i] = instance(
                {from_yaw(-round - kPi / 2 * 0) * about_axis({0, 0, 1}, 0.4f * std::sin(t * 9 + float(i))),
                 at});
        }
        // The loop writes straight into the vector, so the change is announced once, after the
        // last write.
        changed();
    }
};

}  // namespace gallery

GALLERY("many", "Six thousand posts in one go, a flock, and boxes that dissolve into simpler ones") {
    using namespace gallery;
    look_from(root, {0, 2.2f, 9}, {0, 1, -6}, 60);
    sunshine(root, {0.5f, 0.7f, 0.4f}).cascades = 4;
    floor(root, 300, {0.35f, 0.4f, 0.25f, 1});
    // The fixed seed gives the same field on each run, as long as the draws below keep their
    // order: x, z, lean, then the turn.
    Rng luck(3);
    InstancedMesh& field = root.add<InstancedMesh>();
    field.mesh = make_mesh(cylinder_surface(0.006f, 0.03f, 0.7f, 6));
    for (int i = 0; i < 6000; ++i) {
        float x = float(luck.real(-30, 30)), z = float(luck.real(-50, 4)), lean = float(luck.real(-0.3, 0.3));
        field.instances.push_back(
            InstancedMesh::instance({from_euler({lean, float(luck.real(0, 6.28)), lean}), {x, 0.33f, z}}));
    }
    field.changed();
    field.change().material = make_material({0.62f, 0.6f, 0.25f, 1}, 0.8f);

    Flock& birds = root.add<Flock>();
    birds.mesh = make_mesh(prism_surface({0.9f, 0.08f, 0.25f}));
    birds.instances.resize(24);
    birds.change().material = make_material({0.1f, 0.1f, 0.12f, 1}, 0.6f);
    // The ring stays within 5 of (0, -6) and between 2.7 and 3.7 high, so this box holds it with
    // room to spare. A wider ring needs a wider box.
    birds.change().fixed_bounds = {Vec3(-12, 0, -14), Vec3(12, 6, 4)};

    for (int i = 0; i < 8; ++i) {  // red near, blue far; both dissolve between 18 and 26 m
        Vec3 at{-7 + 2 * float(i), 0.6f, 4.0f - 4 * float(i)};
        for (bool near : {true, false}) {
            MeshObject& it = root.add<MeshObject>(
                make_mesh(near ? rounded_box_surface(Vec3(1.2f), 0.1f) : box_surface(Vec3(1.2f))));
            it.change().material =
                make_material(near ? Color{0.8f, 0.15f, 0.1f, 1} : Color{0.1f, 0.3f, 0.8f, 1}, 0.6f);
            // Both boxes stand at the same spot, so the two ranges must mirror each other: one
            // ends at 26 with a margin of 8, the other begins there with the same margin.
            it.change().range = near ? VisibleRange{0, 26, 0, 8, true} : VisibleRange{26, 0, 8, 0, true};
            it.set_position(at);
        }
    }
}
