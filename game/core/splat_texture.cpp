#include "game/core/splat_texture.h"

#include <cmath>
#include <vector>

#include "engine/base/rng.h"

namespace game {
using namespace engine;

namespace {

struct Blob {
    Vec2 at;
    float radius;
};

std::vector<Blob> blobs() {
    Rng rng(9);  // the same splash in every run
    std::vector<Blob> all{{{64, 64}, 26}};
    auto throw_out = [&](int count, double nearest, double farthest, double smallest, double largest) {
        for (int i = 0; i < count; ++i) {
            float angle = float(rng.real(0, 2 * double(kPi)));
            float distance = float(rng.real(nearest, farthest));
            float radius = float(rng.real(smallest, largest));
            all.push_back({Vec2(64) + Vec2(std::cos(angle), std::sin(angle)) * distance, radius});
        }
    };
    throw_out(7, 10, 24, 9, 16);
    throw_out(16, 30, 58, 1.5, 4.5);  // droplets
    return all;
}

}  // namespace

const TexturePtr& splat_texture() {
    static const TexturePtr texture = [] {
        Image image(128, 128);
        const auto all = blobs();
        for (int y = 0; y < 128; ++y)
            for (int x = 0; x < 128; ++x) {
                const Vec2 here = Vec2(float(x), float(y)) + 0.5f;
                float inside = 0;  // 0 at the rim of a drop, 1 in its middle
                for (const Blob& it : all)
                    inside = std::max(inside, 1 - glm::distance(it.at, here) / it.radius);
                image.set(x, y, {1, 1, 1, clamp01(4 * inside)});
            }
        auto made = make_texture("splat", std::move(image), true, false);
        made->mipmaps = false;
        return made;
    }();
    return texture;
}

}  // namespace game
