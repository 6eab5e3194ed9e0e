// The standard material: rows from rough to smooth, plain and metal, and real surfaces.
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace gallery {

// Builds materials from sets of picture files and shows them beside plain coloured ones.
// surface_set finds the files of a set by name: one for colour, one for relief, and one whose
// channels serve occlusion, roughness and metal together. The page lays one such set on the floor,
// stands two rows of balls on it and puts four boxes behind them. Each call makes a new material,
// so a caller may alter what it gets without touching other objects.
MaterialPtr surface_set(const std::string& name, float metres) {
    auto material = std::make_shared<Material>();
    std::string path = "assets/realistic/textures/" + name;
    TexturePtr arm = load_texture(path + "_arm.jpg", false);
    material->set("albedo_tex", load_texture(path + "_diff.jpg"));
    material->set("normal_tex", load_texture(path + "_nor.jpg", false));
    // One picture serves all three parts. Roughness and metal get their channel below, while
    // occlusion relies on the default one.
    for (const char* part : {"ao", "roughness", "metallic"}) material->set(std::string(part) + "_tex", arm);
    material->set("roughness_channel", 1);
    material->set("metallic_channel", 2);
    material->set("metallic", 1);
    // The scale is the inverse of metres: 0.2 gives 5 repeats per unit of uv, and 1 gives one.
    // Zero is not allowed.
    material->set("uv_scale", Vec2(1 / metres));
    return material;
}

}  // namespace gallery

GALLERY("materials", "Rough to smooth, plain and metal; surfaces with relief") {
    using namespace gallery;
    look_from(root, {0, 1.9f, 5.4f}, {0, 0.9f, 0}, 50);
    sunshine(root, {0.5f, 0.8f, 0.7f});
    root.add<MeshObject>(make_mesh(plane_surface({14, 14}))).change().material =
        surface_set("concrete_wall_008", 0.2f);
    // Roughness climbs from 0.05 at the left to 1 at the right. The row number picks the colour
    // and also serves as the metal value, 0 or 1.
    for (int i = 0; i < 6; ++i)
        for (int row = 0; row < 2; ++row) {
            MeshObject& ball = root.add<MeshObject>(make_mesh(sphere_surface(0.3f, 48, 24)));
            ball.change().material =
                make_material(row ? Color{0.9f, 0.62f, 0.25f, 1} : Color{0.55f, 0.08f, 0.06f, 1},
                              0.05f + 0.19f * float(i), float(row));
            ball.set_position({-1.85f + 0.74f * float(i), 0.3f, 1.6f - 0.8f * float(row)});
        }
    const char* sets[] = {"red_brick", "weathered_planks", "corrugated_iron", "painted_metal_acg"};
    for (int i = 0; i < 4; ++i) {
        MeshObject& box = root.add<MeshObject>(make_mesh(rounded_box_surface({1.1f, 1.5f, 0.6f}, 0.03f)));
        box.change().material = surface_set(sets[i], 1);
        box.set_position({-2.1f + 1.4f * float(i), 0.75f, -0.6f});
        box.set_yaw(0.25f - 0.1f * float(i));
    }
}
