/*
 * Computes one round white texture and lays it, tinted black, on the ground as a decal.
 */
#include "game/core/soft_circle.h"

#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

const TexturePtr& soft_circle() {
    static const TexturePtr dot = [] {
        constexpr int kSize = 64;
        Image image(kSize, kSize);
        for (int y = 0; y < kSize; ++y) {
            for (int x = 0; x < kSize; ++x) {
                float r = glm::length(Vec2(x, y) + 0.5f - kSize / 2.0f) / (kSize / 2.0f);
                // r is 0 at the centre and 1 at the rim. Opacity falls from 1 to 0.6 at half the
                // radius, then to 0; min holds the corners, where r reaches about 1.39, at 0.
                float opacity = r < 0.5f ? lerp(1, 0.6f, r * 2) : lerp(0.6f, 0, std::min(r * 2 - 1, 1.0f));
                image.set(x, y, {1, 1, 1, opacity});
            }
        }
        return make_texture("soft_circle", std::move(image), true, false);
    }();
    return dot;
}

void add_ground_spot(Placed& under) {
    constexpr Vec3 kSize{1.0f, 0.5f, 0.8f};
    auto spot = make<Decal>();
    spot->albedo = soft_circle();
    spot->tint = {0, 0, 0, 0.5f};
    spot->size = kSize;
    spot->begin_fade = 25, spot->end_fade = 35;
    under.add(std::move(spot));
}

}  // namespace game
