// The player's soldier on a small course: play it by hand or with a file of input.
#include "engine/physics/shape_view.h"
#include "game/player/player.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

void block(Placed& root, Vec3 size, Vec3 floor_center, Color color = {0.5f, 0.49f, 0.46f}, float pitch = 0) {
    StaticBody& body = root.add<StaticBody>();
    body.add_shape(box_shape(size));
    body.set_position(floor_center + Vec3(0, size.y / 2, 0));
    body.set_rotation({pitch, 0, 0});
    MeshObject& look = body.add<MeshObject>(make_mesh(box_surface(size)));
    look.change().material = make_material(color, 0.8f);
}

}  // namespace

GALLERY("soldier",
        "The player on a course: steps, bars to slide under, ledges of 0.8 to 2 m, a bench, a tower") {
    sunshine(root);
    floor(root, 80);
    root.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});

    constexpr Color kOrange{0.75f, 0.35f, 0.1f}, kBlue{0.2f, 0.35f, 0.5f};
    for (float z : {-10.0f, -11.5f}) {  // bars, 1.1 m above the floor
        for (float x : {-1.2f, 1.2f}) block(root, {0.12f, 1.3f, 0.12f}, {x, 0, z}, kOrange);
        block(root, {2.4f, 0.2f, 0.12f}, {0, 1.1f, z}, kOrange);
    }
    for (int i = 0; i < 4; ++i)  // ledges of 0.8 to 2 m
        block(root, {1.8f, 0.8f + 0.4f * float(i), 2}, {4 + 2 * float(i), 0, -8}, kBlue);
    for (int i = 0; i < 6; ++i) block(root, {1.6f, 0.3f * float(i + 1), 0.5f}, {-4, 0, -4 - 0.5f * float(i)});
    block(root, {1.6f, 1.8f, 4}, {-4, 0, -8.75f});
    block(root, {2.2f, 0.5f, 0.5f}, {-7, 0, -5}, kOrange);   // a bench
    block(root, {1.8f, 0.9f, 0.2f}, {-9.5f, 0, -5}, kBlue);  // a wall to vault over

    root.add<game::Player>();
}
