// Ropes from tall flat roofs down to the ground.
#include "game/maps/island/outback.h"

namespace game {

int _zip_towers(MapBuilder& b) {
    constexpr float ARM_H = 2.2f,
                    ARM_L = 1.4f;  // [m] of the pulley above and before its post, as ropes have it
    constexpr double kLeast = 7, kApart = 16;  // [m] of a rope; between two
    std::vector<Vec3> tips;
    for (const ZipRoof& roof : b.zip_roofs) {
        const struct {
            Vec3 out;
            float half;
        } faces[] = {{{0, 0, -1}, roof.d / 2},
                     {{1, 0, 0}, roof.w / 2},
                     {{-1, 0, 0}, roof.w / 2},
                     {{0, 0, 1}, roof.d / 2}};
        for (const auto& face : faces) {
            const Vec3 out = from_yaw(roof.yaw) * face.out, edge = roof.pos + out * face.half,
                       tip = edge + out * 0.9f;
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
