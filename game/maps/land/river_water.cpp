// The surface of the river.
#include "game/maps/land/land_build.h"

namespace game {

void LandBuild::_water() {
    const std::vector<Vec3>& river = m.river.river();
    if (!m.river.exists()) return;
    constexpr double kHalf = River::river_bed + 0.85 * (River::river_bank - River::river_bed), kPicture = 10;
    MapMesh mesh;
    double along = 0;
    for (size_t i = 0; i < river.size(); ++i) {
        const Vec3 before = river[i ? i - 1 : 0], after = river[std::min(i + 1, river.size() - 1)];
        const Vec3 side = glm::cross(normalise(after - before), kUp) * float(kHalf),
                   middle = river[i] + Vec3(0, River::WATER_Y - 0.02, 0);
        if (i) along += double(glm::distance(river[i - 1], river[i]));
        for (float to : {1.0f, -1.0f}) {
            mesh.positions.push_back(middle + side * to);
            mesh.normals.push_back(kUp);
            mesh.uv.push_back(Vec2(along / kPicture, to * kHalf / kPicture));
        }
    }
    for (uint32_t a = 0; a + 3 < mesh.positions.size(); a += 2)
        mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    b.meshes.push_back(std::move(mesh));
    MapMaterial water{.program = "water"};
    water.transparent = true;
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(water)).shadow = false;
}

}  // namespace game
