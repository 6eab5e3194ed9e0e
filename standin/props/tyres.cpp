// Four worn tyres, thrown on each other.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds one worn tyre, lays it flat and stacks four copies of it, 20 cm apart in height, each
// turned and shifted a little. Solids are measured in centimetres, while the finish reads its
// spots in metres.
Bytes make_tyres() {
    Thing it("pneu", {0.68f, 0.8f, 0.68f});
    // The tread and the ribs of the flanks are relief.
    Finish rubber = black_rubber(351);
    Finish tread = [=](const Spot& s) {
        Paint out = rubber(s);
        Vec3 p = s.position;
        float r = glm::length(Vec2(p.x, p.z)), a = float(exact::atan2(p.z, p.x)), y = p.y - 0.1f;
        if (r > 0.285f) {
            float groove = std::min(std::abs(std::abs(y) - 0.028f), std::abs(y)) < 0.004f ? 1.0f : 0.0f;
            // 44 slanting blocks go round the tyre. The angle runs from -pi to pi, so at one
            // height the count runs from -22 to 22 and the pattern meets itself at the seam.
            float block = a * 22 / kPi + y * 22;
            if (std::abs(block - std::round(block)) < 0.07f) groove = 1;
            out.height -= groove * 0.005f;
            out.color *= 1 - 0.6f * groove;
        } else {
            float rib = std::abs(r * 62 - std::round(r * 62));
            out.height += (rib < 0.12f ? 0.0012f : 0.0f);
        }
        return out;
    };
    int skin = it.finish(aged(tread, {.dirt = 0.7f, .splash = 0, .streaks = 0}));
    Solid one = tyre(31, 19.4f, 19, 28).turned({0, 0, 1}, 90).moved({0, 10, 0});
    it.copies({Transform{from_yaw(0), {1.5f, 0, 0}}, Transform{from_yaw(1.9f), {-2.5f, 20, 1.8f}},
               Transform{from_yaw(4.1f), {2, 40, -2}},
               Transform{from_yaw(2.7f) * about_axis({1, 0, 0}, 0.035f), {-1, 60, 1.2f}}},
              one, skin);
    return it.file();
}
const Asset tyres(prop("pneu"), make_tyres);

}  // namespace
}  // namespace standin
