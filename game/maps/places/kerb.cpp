#include "game/maps/places/kerb.h"

namespace game {

void kerb(MapBuilder& b, Vec3 from, Vec3 to, const std::function<bool(Vec3)>& gap) {
    constexpr double kStone = 4;                               // [m]
    constexpr double kWide = 0.24, kHigh = 0.3, kOver = 0.14;  // [m]; so much of it over the pavement
    const double length = glm::distance(from, to);
    const int stones = std::max(round_i(length / kStone), 1);
    const Vec3 turn{0, yaw_front(to - from), 0};
    for (int i = 0; i < stones; ++i) {
        const Vec3 middle = lerp(from, to, float((i + 0.5) / stones));
        if (!gap(middle))
            b.visual_box(middle + Vec3(0, kOver - kHigh / 2, 0), Vec3(kWide, kHigh, length / stones),
                         MapBuilder::CONCRETE.lightened(0.08f), turn, Pattern::CONCRETE);
    }
}

}  // namespace game
