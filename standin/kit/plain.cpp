/*
 * Turns a solid into a drawable surface by giving each face three scaled points of its own, so
 * that normals can differ between faces at a crease, and makes simple materials of one color to go
 * with it.
 */
#include "standin/kit/dress.h"

namespace standin {

Surface plain_surface(const Solid& solid, MaterialPtr material, float scale, float crease) {
    Surface s;
    s.material = std::move(material);
    for (const Solid::Face& f : solid.faces) {
        uint32_t first = static_cast<uint32_t>(s.positions.size());
        for (uint32_t i : {f.a, f.c, f.b}) s.positions.push_back(solid.points[i] * scale);  // clockwise
        s.add_triangle(first, first + 1, first + 2);
    }
    make_normals(s, radians(crease));
    return s;
}

MaterialPtr plain_material(std::string name, Vec3 color, float roughness, float metallic, float alpha) {
    MaterialPtr material = make_material({color.x, color.y, color.z, alpha}, roughness, metallic);
    material->name = std::move(name);
    if (alpha < 1) material->blend = Blend::alpha;
    return material;
}

}  // namespace standin
