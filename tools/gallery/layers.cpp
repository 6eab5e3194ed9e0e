// The weapon in hand has a layer, a light and a depth of its own; blended things are drawn from far to near.
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

GALLERY("weapon_layer", "A gun in hand, close to a wall that does not cut it") {
    using namespace gallery;
    Camera& camera = look_from(root, {0, 1.6f, 0.62f}, {-0.4f, 1.45f, 0}, 64);
    camera.near = 0.03f;
    sunshine(root, {0.5f, 0.7f, 0.6f});
    root.add<MeshObject>(make_mesh(plane_surface({30, 30}))).change().material =
        surface_set("concrete_wall_008", 0.1f);
    MeshObject& wall = root.add<MeshObject>(make_mesh(box_surface({8, 3, 0.3f})));
    wall.change().material = surface_set("red_brick", 0.35f);
    wall.set_position({0, 1.5f, -0.15f});
    SunLight& own = root.add<SunLight>();
    own.reaches = draw_layers::weapon;
    own.energy = 0.8f;
    own.look_at({-0.3f, -0.6f, -1});
    ModelPtr model = load_model("assets/guns/r_m4a1.glb");
    if (!model) return;
    std::unique_ptr<Placed> gun = build_model(*model);
    for (MeshObject* part : gun->find_all<MeshObject>())
        part->change().layers = draw_layers::weapon, part->change().shadow = Shadow::off;
    Mat3 turn = from_yaw(-kPi / 2);
    gun->set_local({turn, Vec3(0.12f, -0.17f, -0.36f)});
    camera.add(std::move(gun));
}

GALLERY("transparency", "Panes behind panes, smoke between them, cut-out leaves, a fading box") {
    using namespace gallery;
    look_from(root, {0.8f, 1.5f, 5}, {0, 1, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.6f});
    floor(root, 40);
    const Color tints[] = {{0.9f, 0.2f, 0.15f, 0.4f}, {0.2f, 0.8f, 0.3f, 0.4f}, {0.2f, 0.4f, 0.95f, 0.4f}};
    for (int i = 0; i < 3; ++i) {
        MeshObject& pane = root.add<MeshObject>(make_mesh(box_surface({1.4f, 1.6f, 0.03f})));
        MaterialPtr glass = make_material(tints[i], 0.05f);
        glass->blend = Blend::alpha;
        pane.change().material = glass;
        pane.set_position({-0.9f + 0.5f * float(i), 0.9f, 1 - 0.9f * float(i)});
    }
    for (int i = 0; i < 5; ++i) {
        MeshObject& box = root.add<MeshObject>(make_mesh(rounded_box_surface(Vec3(0.6f), 0.04f)));
        box.change().material = make_material({0.7f, 0.5f, 0.3f, 1}, 0.6f);
        box.change().transparency = 0.24f * float(i);
        box.set_position({1.5f, 0.35f, 1.4f - 0.9f * float(i)});
    }
    Image leaf(128, 128);
    for (int y = 0; y < 128; ++y)
        for (int x = 0; x < 128; ++x) {
            Vec2 p = Vec2(float(x % 32) - 16, float(y % 32) - 16) / 16.0f;
            leaf.set(x, y,
                     {0.25f, 0.5f + 0.1f * p.x, 0.12f, std::abs(p.x) < 0.6f * (1 - p.y * p.y) ? 1.0f : 0.0f});
        }
    auto leaves = std::make_shared<Material>();
    leaves->set("albedo_tex", make_texture("leaf", std::move(leaf)));
    leaves->blend = Blend::cut_out;
    leaves->cut_at = 0.5f;
    leaves->two_sided = true;
    for (int i = 0; i < 2; ++i) {
        MeshObject& card = root.add<MeshObject>(make_mesh(quad_surface({1.6f, 1.6f})));
        card.change().material = leaves;
        card.set_position({-2.4f, 0.9f, 0.5f});
        card.set_yaw(0.5f + kPi / 2 * float(i));
    }
}
