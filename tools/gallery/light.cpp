// Sun shadows near and far, and a night of many lamps.
#include "tools/gallery/gallery.h"

GALLERY("shadows", "Soft sun shadows with stable edges, near and far") {
    using namespace gallery;
    look_from(root, {0, 1.7f, 9}, {0, 1.2f, -10}, 64);
    SunLight& sun = sunshine(root, {0.7f, 0.6f, 0.3f});
    sun.cascades = 4;
    sun.shadow_distance = 130;
    floor(root, 300);
    MaterialPtr wall = make_material({0.62f, 0.56f, 0.47f, 1}, 0.9f),
                post = make_material({0.25f, 0.3f, 0.34f, 1}, 0.5f);
    for (int i = 0; i < 14; ++i) {
        float z = 6 - float(i * i) * 0.8f;
        MeshObject& it = root.add<MeshObject>(make_mesh(cylinder_surface(0.07f, 0.07f, 3)));
        it.change().material = post;
        it.set_position({-2.2f, 1.5f, z});
        MeshObject& box =
            root.add<MeshObject>(make_mesh(rounded_box_surface({1.2f, 1 + 0.2f * float(i), 1.2f}, 0.04f)));
        box.change().material = wall;
        box.set_position({2.4f + 0.2f * float(i), 0.5f + 0.1f * float(i), z});
        box.set_yaw(0.5f * float(i));
    }
    MeshObject& fence = root.add<MeshObject>(make_mesh(box_surface({0.05f, 1.1f, 0.05f})));
    fence.change().material = post;
    fence.set_position({0, 0.55f, 6});
}

GALLERY("night", "Two hundred lamps, a torch with a shadow") {
    using namespace gallery;
    using Air = Environment;
    Camera& camera = look_from(root, {0, 2.4f, 14}, {0, 0.6f, -6}, 60);
    Air& air = *::engine::Graphics::of_current().environment;
    air.background_color = {0.004f, 0.006f, 0.012f, 1};
    air.ambient = {0.5f, 0.6f, 0.9f, 1};
    air.ambient_energy = 0.03f;
    MeshObject& ground = floor(root, 120, {0.3f, 0.3f, 0.3f, 1});
    ground.change().material->set("roughness", 0.45);
    MaterialPtr crate = make_material({0.5f, 0.42f, 0.3f, 1}, 0.7f);
    for (int i = 0; i < 200; ++i) {
        float x = float(i % 20) * 3 - 28.5f, z = 10 - float(i / 20) * 5;
        PointLight& lamp = root.add<PointLight>();
        lamp.color = hsv(float(i) * 0.137f, 0.55f, 1);
        lamp.energy = 1.6f;
        lamp.range = 4;
        lamp.set_position({x, 1, z});
        MeshObject& bulb = root.add<MeshObject>(make_mesh(sphere_surface(0.06f, 12, 6)));
        bulb.change().material = make_material({0, 0, 0, 1});
        bulb.change().material->set("emission_color", lamp.color.scaled(6).rgb());
        bulb.change().shadow = Shadow::off;
        bulb.set_position({x, 1, z});
        if (i % 3) continue;
        MeshObject& box = root.add<MeshObject>(make_mesh(rounded_box_surface(Vec3(0.9f), 0.03f)));
        box.change().material = crate;
        box.set_position({x + 1.4f, 0.45f, z - 1});
        box.set_yaw(float(i));
    }
    SpotLight& torch = camera.add<SpotLight>();
    torch.energy = 16;
    torch.range = 90;
    torch.angle = 30;
    torch.attenuation = 0.55f;
    torch.angle_attenuation = 1.2f;
    torch.shadows = true;
    torch.shadow_blur = 1.5f;
    torch.set_position({0.3f, -0.2f, 0});
}

GALLERY("beams", "Fog with beams of the sun, a torch and a bank of mist") {
    using namespace gallery;
    Camera& camera = look_from(root, {0, 1.7f, 8}, {0.5f, 1.9f, -4}, 60);
    SunLight& sun = sunshine(root, {0.15f, 0.4f, -0.8f});
    sun.cascades = 4;
    Environment& air = *::engine::Graphics::of_current().environment;
    air.volumetric = true;
    air.volumetric_density = 0.008f;
    air.volumetric_anisotropy = 0.45f;
    air.volumetric_color = {0.8f, 0.84f, 0.9f, 1};
    air.fog_volumes = {{{-7, 0, -4}, {14, 3, 12}, {0.85f, 0.9f, 0.95f, 1}, 0.25f}};
    root.add<MeshObject>(make_mesh(plane_surface({80, 80}))).change().material =
        surface_set("concrete_wall_008", 0.04f);
    MaterialPtr wall = surface_set("red_brick", 0.5f);
    for (int i = 0; i < 9; ++i) {
        MeshObject& post = root.add<MeshObject>(make_mesh(box_surface({0.7f, 4.5f, 0.5f})));
        post.change().material = wall;
        post.set_position({-6 + 1.7f * float(i), 2.25f, -5});
    }
    SpotLight& torch = camera.add<SpotLight>();
    torch.energy = 16, torch.range = 60, torch.angle = 14, torch.attenuation = 0.55f;
    torch.set_position({1.5f, -0.4f, -1});
    torch.set_yaw(-0.12f);
}

GALLERY(
    "thrown_light",
    "A white wall in the shade takes its colour from the red one in the sun, not from the post before it") {
    using namespace gallery;
    look_from(root, {0, 1.6f, 4.2f}, {0, 0.9f, -2}, 60);
    sunshine(root, {0.8f, 0.5f, -0.1f});
    Graphics::of_current().environment->global_illumination = true;
    floor(root, 40);
    auto put = [&](Vec3 at, Vec3 size, Color color) {
        MeshObject& it = root.add<MeshObject>(make_mesh(box_surface(size)));
        it.change().material = make_material(color, 0.9f);
        it.set_position(at);
    };
    put({0, 1.5f, -2.1f}, {4.4f, 3, 0.2f}, {0.8f, 0.8f, 0.8f, 1});
    put({-2.1f, 1.5f, 0}, {0.2f, 3, 4}, {0.75f, 0.08f, 0.06f, 1});
    put({2.1f, 1.5f, 0}, {0.2f, 3, 4}, {0.08f, 0.55f, 0.1f, 1});
    put({-0.7f, 0.5f, -0.9f}, {1, 1, 1}, {0.8f, 0.8f, 0.8f, 1});
    put({0.9f, 0.8f, -1.2f}, {0.7f, 1.6f, 0.7f}, {0.8f, 0.8f, 0.8f, 1});
    put({0.35f, 1.5f, 2.6f}, {0.12f, 3, 0.12f}, {0.9f, 0.1f, 0.8f, 1});
}
