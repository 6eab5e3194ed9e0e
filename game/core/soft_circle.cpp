#include "game/core/soft_circle.h"

namespace game {
using namespace engine;

const TexturePtr& soft_circle() {
    static const TexturePtr dot = [] {
        constexpr int kSize = 64;
        Image image(kSize, kSize);
        for (int y = 0; y < kSize; ++y) {
            for (int x = 0; x < kSize; ++x) {
                float r = glm::length(Vec2(x, y) + 0.5f - kSize / 2.0f) / (kSize / 2.0f);
                float opacity = r < 0.5f ? lerp(1, 0.6f, r * 2) : lerp(0.6f, 0, std::min(r * 2 - 1, 1.0f));
                image.set(x, y, {1, 1, 1, opacity});
            }
        }
        return make_texture("soft_circle", std::move(image), true, false);
    }();
    return dot;
}

}  // namespace game
