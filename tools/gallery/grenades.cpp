// What grenades and bullets do, one after another: look at a series of pictures.
#include "engine/physics/physics.h"
#include "game/shared/bodies.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "tests/support/bystander.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace game;

// Sets up camera, light, ground and three walls, and returns the thrower for the caller to throw
// from. It stands at z 12, behind the camera of each scene here and so out of the picture.
Bystander& yard(engine::Placed& root, Vec3 eye, Vec3 at) {
    gallery::look_from(root, eye, at, 60);
    gallery::sunshine(root);
    gallery::floor(root, 60, {0.32f, 0.31f, 0.28f, 1});
    auto wall = [&](Vec3 where, Vec3 size, std::string surface, Color color) {
        StaticBody& body = root.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.surface = std::move(surface);
        body.set_position(where);
        // Only the ground is wider than 50. It gets no mesh, because floor() has already drawn a
        // plane at the same height.
        if (size.x > 50) return;
        body.add<MeshObject>(make_mesh(box_surface(size))).change().material = make_material(color, 0.8f);
    };
    wall({0, -0.5f, 0}, {60, 1, 60}, "concreto", {});
    wall({-3, 1.5f, -6}, {2.8f, 3, 0.4f}, "concreto", {0.55f, 0.55f, 0.52f, 1});
    wall({0, 1.5f, -6}, {2.8f, 3, 0.4f}, "madeira", {0.4f, 0.27f, 0.16f, 1});
    wall({3, 1.5f, -6}, {2.8f, 3, 0.4f}, "metal", {0.35f, 0.4f, 0.45f, 1});
    Bystander& thrower = root.add<Bystander>();
    thrower.set_position({0, 0, 12});
    return thrower;
}

}  // namespace

GALLERY("grenade_frag", "A hand grenade that goes off") {
    Grenade::throw_from(yard(root, {0, 1.7f, 9}, {0, 1.5f, -4}), "frag", {0, 0.2f, -3}, Vec3(0), 2.5f);
}
GALLERY("grenade_fire", "A molotov that breaks and burns") {
    Grenade::throw_from(yard(root, {0, 1.7f, 6}, {0, 1, -4}), "molotov", {0, 1.5f, -2}, {0, -4, 0});
}
GALLERY("grenade_smoke", "A cloud of smoke") {
    Grenade::throw_from(yard(root, {0, 1.7f, 10}, {0, 1.5f, -4}), "smoke", {0, 0.2f, -3}, Vec3(0));
}
GALLERY("bullet_holes", "Bullets on concrete, wood and metal, and blood") {
    yard(root, {0, 1.6f, -1.5f}, {0, 1.5f, -6});
    for (int i = 0; i < 24; ++i) {
        // Two rows of twelve, from x -4 to 3.92. The walls' front faces are at z -5.8, and each
        // group of four falls on the wall of its own material: the second runs from -1.12 to 1.04,
        // within the wood's -1.4 to 1.4.
        Vec3 at(-4 + float(i % 12) * 0.72f, 1.1f + float(i / 12) * 0.7f, -5.8f);
        Combat::_bullet_decal(root, at, {0, 0, 1}, i % 12 < 4 ? "pedra" : i % 12 < 8 ? "madeira" : "metal");
    }
    // The capture refers to the scene's root itself, so it still holds after this function has
    // returned.
    after(root, 0.5f, [&root] {
        // One impact per wall, above both rows of holes.
        for (float x : {-3.0f, 0.0f, 3.0f}) Combat::spawn_impact(&root, {x, 2.4f, -5.8f}, {0, 0, 1});
        Combat::spawn_blood(&root, {0, 1.5f, -5}, {0, 0, -1}, 1.6f);
        Combat::damage_popup(&root, 48, true, {1, 1.5f, -5});
        Combat::spawn_tracer(&root, {-2, 1.3f, -2}, {3, 1.8f, -5.8f});
    });
}
