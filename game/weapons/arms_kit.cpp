#include "game/weapons/arms_kit.h"

#include <array>

#include "engine/base/cache.h"
#include "engine/base/noise.h"

namespace game {
namespace {

enum class Form { box, ball, cylinder, capsule };
using Sizes = std::array<float, 4>;

// Forms of the same size are one mesh.
MeshPtr mesh_of(Form form, Sizes size) {
    static Cache<std::pair<Form, Sizes>, MeshPtr> known{Lifetime::run};
    return known.get({form, size}, [&] {
        const float a = size[0], b = size[1], c = size[2];
        switch (form) {
            case Form::box: return make_mesh(box_surface({a, b, c}));
            case Form::ball: return make_mesh(sphere_surface(a, 14, 8));
            case Form::cylinder: return make_mesh(cylinder_surface(a, b, c, int(size[3])));
            default: return make_mesh(capsule_surface(a, b, 10, 6));
        }
    });
}

MeshObject& put(Placed& parent, MeshPtr mesh, const Transform& at, const MaterialPtr& material) {
    MeshObject& it = parent.add<MeshObject>(std::move(mesh));
    it.set_local(at);
    auto& look = it.change();
    look.material = material;
    look.shadow = Shadow::off;
    return it;
}

template <class Make>
MaterialPtr kept(char kind, Color c, Make make) {
    static Cache<std::array<float, 5>, MaterialPtr> known{Lifetime::run};
    return known.get({float(kind), c.r, c.g, c.b, c.a}, make);
}

Image weave() {  // grey from 0.78 to 1, tiles
    constexpr int kSize = 128, kCells = 12;
    const CellularNoise cells{.seed = 0, .frequency = double(kCells) / kSize};
    Image image(kSize, kSize);
    for (int y = 0; y < kSize; ++y)
        for (int x = 0; x < kSize; ++x) {
            const float grey = lerp(0.78f, 1.0f, clamp01(float(cells.at_seamless(x, y, kCells))));
            image.set(x, y, {grey, grey, grey});
        }
    return image;
}

}  // namespace

MeshObject& ArmsKit::_seg(Placed& parent, Vec3 from, Vec3 to, float radius, const MaterialPtr& material,
                          float end_radius) {
    const Vec3 y = normalise(to - from);
    const float length = glm::distance(from, to);
    const Vec3 x = normalise(glm::cross(y, std::abs(y.y) > 0.95f ? kForward : kUp));
    MeshPtr mesh = end_radius > 0 ? mesh_of(Form::cylinder, {end_radius, radius, length, 14})
                                  : mesh_of(Form::capsule, {radius, length + 2 * radius, 0, 0});
    return put(parent, std::move(mesh), {Mat3(x, y, glm::cross(x, y)), (from + to) * 0.5f}, material);
}

MeshObject& ArmsKit::_part(Placed& parent, Vec3 size, Vec3 at, const MaterialPtr& material, Vec3 rotation) {
    return put(parent, mesh_of(Form::box, {size.x, size.y, size.z, 0}), {from_euler(rotation), at}, material);
}

MeshObject& ArmsKit::_cyl(Placed& parent, float radius, float length, Vec3 at, const MaterialPtr& material) {
    return put(parent, mesh_of(Form::cylinder, {radius, radius, length, 12}),
               {from_euler({kPi / 2, 0, 0}), at}, material);
}

MeshObject& ArmsKit::_cyl_y(Placed& parent, float radius, float length, Vec3 at,
                            const MaterialPtr& material) {
    return put(parent, mesh_of(Form::cylinder, {radius, radius, length, 14}), {Mat3(1), at}, material);
}

MeshObject& ArmsKit::ball(Placed& parent, Vec3 size, Vec3 at, const MaterialPtr& material) {
    Mat3 stretched(1);
    for (int i = 0; i < 3; ++i) stretched[i] *= size[i];
    return put(parent, mesh_of(Form::ball, {0.5f, 0, 0, 0}), {stretched, at}, material);
}

// --- materials ---------------------------------------------------------------------------------------------

MaterialPtr ArmsKit::_cloth(Color color, float roughness) {
    return kept('c', color, [&] {
        MaterialPtr it = make_material(color, roughness);
        it->set("albedo_tex", _fabric_tex(false));
        it->set("normal_tex", _fabric_tex(true));
        it->set("normal_scale", 0.6);
        it->set("uv_scale", Vec2(3));
        return it;
    });
}

MaterialPtr ArmsKit::_metal(Color color) {
    return kept('m', color, [&] {
        MaterialPtr it = make_material(color, 0.55f, 0.15f);
        it->set("specular", 0.25);
        return it;
    });
}

MaterialPtr ArmsKit::_poly(Color color) {
    return kept('p', color, [&] {
        MaterialPtr it = make_material(color, 0.8f);
        it->set("specular", 0.2);
        return it;
    });
}

MaterialPtr ArmsKit::_glass(Color color, float roughness) {
    return kept('g', color, [&] {
        MaterialPtr it = make_material(color, roughness);
        it->blend = Blend::alpha;
        return it;
    });
}

const TexturePtr& ArmsKit::_fabric_tex(bool normal) {
    static const Image cloth = weave();
    static const TexturePtr color = make_texture("cloth", cloth),
                            bumps = make_texture("cloth normals", normal_map(cloth, 4), false);
    return normal ? bumps : color;
}

}  // namespace game
