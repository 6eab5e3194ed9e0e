// Which way is which: +x red, +y green, +z blue. Forward is -z, so the arrow of a figure that faces forward
// points away from a camera that stands at +z. Front faces are clockwise: wrong ones would be holes here.
#include "tools/gallery/gallery.h"

GALLERY("axes", "Axes, front faces and forward") {
    using namespace gallery;
    look_from(root, {3, 2.6f, 4.5f}, {0, 0.5f, 0});
    sunshine(root);
    floor(root, 8);
    struct Axis {
        Vec3 direction;
        Color color;
    };
    for (const Axis& axis : {Axis{{1, 0, 0}, {0.8f, 0.08f, 0.06f, 1}},
                             {{0, 1, 0}, {0.1f, 0.6f, 0.1f, 1}},
                             {{0, 0, 1}, {0.08f, 0.15f, 0.8f, 1}}}) {
        MeshObject& bar = root.add<MeshObject>(make_mesh(box_surface(Vec3(0.06f) + axis.direction * 1.4f)));
        bar.change().material = make_material(axis.color, 0.5f);
        bar.set_position(axis.direction * 0.75f + Vec3(0, 0.05f, 0));
    }
    // An arrow that faces forward.
    MeshObject& head = root.add<MeshObject>(make_mesh(cylinder_surface(0, 0.25f, 0.6f)));
    head.change().material = make_material({0.9f, 0.7f, 0.1f, 1}, 0.4f);
    head.set_position({-1, 0.5f, -0.6f});
    head.set_rotation({radians(-90), 0, 0});
    MeshObject& shaft = root.add<MeshObject>(make_mesh(cylinder_surface(0.08f, 0.08f, 1)));
    shaft.change().material = make_material({0.9f, 0.7f, 0.1f, 1}, 0.4f);
    shaft.set_position({-1, 0.5f, 0.2f});
    shaft.set_rotation({radians(-90), 0, 0});
}
