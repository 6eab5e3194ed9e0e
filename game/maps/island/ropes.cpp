// Ropes from tall flat roofs down to the ground.
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/wall_face.h"

namespace game {

// In the middle of a wall, or beside its door, so that nobody takes hold of a rope who wants to go in.
static double beside_door(const MapBuilder& b, const Transform& face, double width) {
    constexpr double kClear = 2.2;  // [m] from the door's middle
    const auto door = WallFace(b, face, width).door();
    if (!door || std::abs(door->x) >= kClear) return 0;
    return door->x > 0 ? door->x - kClear : door->x + kClear;
}

int _zip_towers(MapBuilder& b) {
    // [m] of the pulley above and before its post, as ropes have it.
    constexpr float ARM_H = 2.2f, ARM_L = 1.4f;
    constexpr double kLeast = 7, kApart = 16;  // [m] of a rope; between two
    std::vector<Vec3> tips;
    for (const ZipRoof& roof : b.zip_roofs) {
        const struct {
            Vec3 out;
            float half, width;
        } faces[] = {{{0, 0, -1}, roof.d / 2, roof.w},
                     {{1, 0, 0}, roof.w / 2, roof.d},
                     {{-1, 0, 0}, roof.w / 2, roof.d},
                     {{0, 0, 1}, roof.d / 2, roof.w}};
        for (const auto& face : faces) {
            const Vec3 out = from_yaw(roof.yaw) * face.out, along = glm::cross(kUp, out),
                       middle = roof.pos + out * face.half;
            const double aside = beside_door(b, {Mat3(along, kUp, out), middle}, face.width);
            const Vec3 edge = middle + along * float(aside), tip = edge + out * 0.9f;
            const double ground = b.terrain_height(tip);
            if (ground <= River::WATER_Y + 0.6 || roof.roof_y - ground <= kLeast || b.in_footprint(tip) ||
                b.in_footprint(tip + out * 1.5f))
                continue;
            if (std::ranges::any_of(tips, [&](Vec3 it) { return flat_distance(it, tip) < kApart; })) break;
            tips.push_back(tip);
            const Vec3 top = edge - out * (ARM_L + 1.2f);
            b.ropes.push_back({Vec3(tip.x, roof.roof_y + ARM_H, tip.z), float(ground),
                               Vec3(top.x, roof.roof_y + 0.1f, top.z)});
            break;
        }
    }
    return int(tips.size());
}

}  // namespace game
