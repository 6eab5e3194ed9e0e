// The shapes made in code, each with the same picture: a raised F on tiles. It reads upright from outside,
// its left and upper rims catch a light from there, and nothing can be looked through.
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

// 1 within the letter, in a field of 8 by 8.
bool in_letter(int x, int y) {
    bool stem = x >= 2 && x < 3 && y >= 1 && y < 7;
    return stem || (y >= 1 && y < 2 && x >= 2 && x < 6) || (y >= 3 && y < 4 && x >= 2 && x < 5);
}

MaterialPtr lettered() {
    constexpr int kSide = 256, kField = kSide / 8;
    Image colors(kSide, kSide), heights(kSide, kSide, PixelFormat::r32f);
    for (int y = 0; y < kSide; ++y) {
        for (int x = 0; x < kSide; ++x) {
            bool letter = in_letter(x / kField, y / kField), dark = (x / kField + y / kField) % 2;
            colors.set(x, y,
                       letter ? Color{0.8f, 0.45f, 0.1f}
                       : dark ? Color{0.5f, 0.55f, 0.6f}
                              : Color{0.6f, 0.65f, 0.7f});
            heights.set(x, y, {letter ? 1.0f : 0.0f, 0, 0});
        }
    }
    Image soft = heights.resized(kSide / 8, kSide / 8).resized(kSide, kSide);  // slopes instead of cliffs
    MaterialPtr material = make_material({1, 1, 1}, 0.55f);
    material->set("albedo_tex", Param(make_texture("letter", std::move(colors))));
    material->set("normal_tex", Param(make_texture("raised letter", normal_map(soft, 14), false)));
    return material;
}

}  // namespace

GALLERY("solids", "Every shape made in code, with a raised letter that must read upright") {
    look_from(root, {0, 2.6f, 6.4f}, {0, 0.95f, 0}, 42);
    sunshine(root, {-0.7f, 0.8f, 0.6f});
    floor(root);
    MaterialPtr material = lettered();
    const Surface shapes[] = {
        box_surface({0.8f, 0.8f, 0.8f}),    rounded_box_surface({0.8f, 0.8f, 0.8f}, 0.12f),
        cylinder_surface(0.4f, 0.4f, 0.8f), cylinder_surface(0.12f, 0.45f, 0.8f),
        prism_surface({0.8f, 0.8f, 0.8f}),  sphere_surface(0.45f),
        sphere_surface(0.45f, 32, 8, true), capsule_surface(0.3f, 1),
        torus_surface(0.22f, 0.5f),         quad_surface({0.8f, 0.8f}),
    };
    for (int i = 0; i < 10; ++i) {
        MeshObject& shape = root.add<MeshObject>(make_mesh(shapes[i]));
        shape.change().material = material;
        bool back = i >= 5;
        shape.set_position({-2.4f + 1.2f * float(i % 5), back ? 1.55f : 0.5f, back ? -1.2f : 0.4f});
        shape.set_yaw(0.35f);
    }
}
