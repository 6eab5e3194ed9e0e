#pragma once
// What hands, sleeves and the small things that they hold are built from. Nothing of it throws a shadow;
// materials are made once for each colour.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class ArmsKit {
public:
    // From point to point: a capsule, or with a second radius a tapered cylinder.
    static MeshObject& _seg(Placed& parent, Vec3 from, Vec3 to, float radius, const MaterialPtr& material,
                            float end_radius = 0);
    static MeshObject& _part(Placed& parent, Vec3 size, Vec3 at, const MaterialPtr& material,
                             Vec3 rotation = Vec3(0));
    static MeshObject& _cyl(Placed& parent, float radius, float length, Vec3 at, const MaterialPtr& material);
    static MeshObject& _cyl_y(Placed& parent, float radius, float length, Vec3 at,
                              const MaterialPtr& material);
    static MeshObject& ball(Placed& parent, Vec3 size, Vec3 at, const MaterialPtr& material);

    static MaterialPtr _cloth(Color color, float roughness = 0.92f);  // the first roughness of a colour stays
    static MaterialPtr _metal(Color color);
    static MaterialPtr _poly(Color color);
    static MaterialPtr _glass(Color color, float roughness);
    static const TexturePtr& _fabric_tex(bool normal);
};

}  // namespace game
