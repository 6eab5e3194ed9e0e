// Bullet holes and scorches lie on whatever stands in their boxes, round corners too.
#include "tools/gallery/gallery.h"

namespace gallery {

// Calls paint once per pixel with the distance from the centre and the angle around it. It is a
// plain function pointer, so the lambdas handed in can't capture anything. Pass srgb as false for
// pictures that hold directions instead of colours, as the relief does.
static TexturePtr drawn(const char* name, int side, bool srgb, Color (*paint)(float far, float around)) {
    Image image(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            // Pixel centres map to -1 to 1: with 64 pixels a side the first lies at -0.984.
            // Corners are therefore about 1.4 from the centre.
            Vec2 p = (Vec2(float(x), float(y)) + 0.5f) / float(side) * 2.0f - 1.0f;
            image.set(x, y, paint(glm::length(p), std::atan2(p.y, p.x)));
        }
    return make_texture(name, std::move(image), srgb, false);
}

}  // namespace gallery

GALLERY("decals", "Bullet holes, a scorch and paint on walls, floor and corners") {
    using namespace gallery;
    look_from(root, {0.6f, 1.5f, 3.4f}, {0, 0.9f, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.8f});
    root.add<MeshObject>(make_mesh(plane_surface({12, 12}))).change().material =
        surface_set("concrete_wall_008", 0.25f);
    MeshObject& wall = root.add<MeshObject>(make_mesh(box_surface({3, 2.2f, 0.3f})));
    wall.change().material = surface_set("red_brick", 0.9f);
    wall.set_position({0, 1.1f, 0});
    MeshObject& post = root.add<MeshObject>(make_mesh(cylinder_surface(0.2f, 0.2f, 2, 40)));
    post.change().material = make_material({0.3f, 0.4f, 0.45f, 1}, 0.6f);
    post.set_position({-1, 1, 0.9f});

    TexturePtr hole = drawn("hole", 64, true, [](float far, float around) {
        // Whole multiples of the angle let the ragged edge close where atan2 jumps from pi to -pi.
        // The rim stays between 0.35 and 0.75, so the hole has faded out before the picture's
        // edge.
        float rim = 0.55f + 0.12f * std::sin(around * 5) + 0.08f * std::sin(around * 11 + 1);
        // The edges are given from high to low, which turns the curve round: 1 within 0.18 of the
        // centre, 0 beyond 0.3.
        float dark = smoothstep(0.3f, 0.18f, far);
        return Color{lerp(0.62f, 0.04f, dark), lerp(0.6f, 0.04f, dark), lerp(0.57f, 0.04f, dark),
                     smoothstep(rim + 0.1f, rim - 0.1f, far)};
    });
    TexturePtr relief = drawn("hole relief", 64, false, [](float far, float around) {
        float lean = 0.45f * half_sine(clamp01(far / 0.6f));
        return Color{0.5f + lean * std::cos(around), 0.5f - lean * std::sin(around), 1, 1};
    });
    TexturePtr scorch = drawn("scorch", 128, true, [](float far, float around) {
        float rays = 0.75f + 0.14f * std::sin(around * 9) * std::sin(around * 4 + 2);
        return Color{0.03f, 0.028f, 0.025f, 0.9f * smoothstep(rays, 0.1f, far)};
    });
    auto lay = [&](const TexturePtr& picture, Vec3 at, Vec3 normal, Vec3 size) -> Decal& {
        Decal& it = root.add<Decal>();
        it.albedo = picture;
        it.size = size;
        // The box's y axis is the normal, so size.y is its depth through the surface. A nearly
        // vertical normal would give a cross product with kUp close to zero, hence the z axis
        // there: for kUp itself the side becomes +x.
        Vec3 side = normalise(glm::cross(normal, std::abs(normal.y) < 0.9f ? kUp : Vec3(0, 0, 1)));
        it.set_local({Mat3(side, normal, glm::cross(side, normal)), at});
        return it;
    };
    for (int i = 0; i < 14; ++i)
        lay(hole, {-0.2f + 0.1f * float(i), 1.55f + 0.2f * std::sin(float(i) * 2.1f), 0.15f}, {0, 0, 1},
            {0.07f, 0.2f, 0.07f})
            .normal = relief;
    // The post has radius 0.2 around x -1, z 0.9. These points are 0.07 and 0.19 away from that,
    // which puts them on its round face.
    for (int i = 0; i < 4; ++i)
        lay(hole, {-0.93f, 0.8f + 0.2f * float(i), 1.09f}, normalise(Vec3(0.3f, 0, 1)), {0.08f, 0.3f, 0.08f})
            .normal = relief;
    lay(scorch, {1, 0, 0.6f}, kUp, {2.2f, 0.8f, 2.2f});
    lay(scorch, {0.9f, 0.3f, 0.15f}, {0, 0, 1}, {1.6f, 0.5f, 1.6f});
    Decal& paint = lay(scorch, {-0.4f, 0.02f, 1.6f}, kUp, {0.9f, 0.4f, 0.9f});
    // The scorch picture is almost black, so only a tint far above 1 makes a visible red of it.
    paint.tint = {20, 3, 2, 1};
}
