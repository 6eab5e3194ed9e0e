/*
 * Gathers upright bars into one mesh, while the boxes that stop fighters go straight into a
 * physics body that can be seen through. The bars reach the map only when they are placed, so they
 * have to be added before that.
 */
#include "game/maps/places/iron_fence.h"

#include "engine/base/exact.h"

namespace game {

MapBody& IronFence::body_of(MapBuilder& builder) {
    MapBody& body = builder.group_body();
    body.surface = "metal";
    body.soft = 0.95f;
    body.see_through = true;
    return body;
}

void IronFence::bar(Vec3 foot, double radius, double height, int sides) {
    const uint32_t first = uint32_t(bars_.positions.size()), count = uint32_t(sides);
    for (int i = 0; i < sides; ++i) {
        // The half step turns flat sides toward the axes: with 4 sides the corners stand at 45,
        // 135, 225 and 315 degrees.
        const double angle = kTurn * (i + 0.5) / sides;
        const Vec3 out(exact::cos(angle), 0, exact::sin(angle));
        for (double y : {0.0, height}) {
            bars_.positions.push_back(foot + out * float(radius) + Vec3(0, y, 0));
            bars_.normals.push_back(out);
            bars_.uv.push_back({float(i) / float(sides), float(y)});
        }
    }
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t a = first + 2 * i, z = first + 2 * ((i + 1) % count);
        bars_.indices.insert(bars_.indices.end(), {a, z, a + 1, z, z + 1, a + 1});
    }
}

void IronFence::solid(Vec3 middle, Vec3 size, double yaw) {
    b.box_shape(body, middle, size, MapBuilder::GRAY, Vec3(0, yaw, 0), Pattern::METAL, false);
}

void IronFence::place(Color color) {
    constexpr float kUntil = 160;  // [m] where they are thinner than a pixel
    if (bars_.positions.empty()) return;
    b.meshes.push_back(std::move(bars_));
    // Emptied, so that the next bar counts its indices from 0 and a second call adds nothing.
    bars_ = {};
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(color, Pattern::METAL)).until =
        kUntil;
}

}  // namespace game
