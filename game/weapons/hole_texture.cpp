// Pictures of bullet holes, one for each surface.
#include <cmath>

#include "engine/base/cache.h"
#include "engine/base/hash.h"
#include "engine/base/rng.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

struct Crack {
    float angle, length;
};

float crack_at(const std::vector<Crack>& cracks, float r, float a) {
    float strongest = 0;
    for (const Crack& it : cracks) {
        if (it.length <= r) continue;
        float off = std::abs(angle_difference(it.angle + 0.12f * std::sin(9 * r), a));
        strongest =
            std::max(strongest, (1 - smoothstep(0, 0.05f / std::max(r, 0.1f), off)) * (1 - r / it.length));
    }
    return strongest;
}

Color blended(Color a, Color b, float t) { return lerp(a, b, clamp01(t)); }

Image hole_image(std::string_view surface) {
    Rng rng(uint64_t(stable_hash(surface)));
    std::vector<Crack> cracks(surface == "pedra" ? 7 : surface == "madeira" ? 4 : 0);
    for (Crack& it : cracks) {
        it.angle = float(rng.real(0, 2 * double(kPi)));
        it.length = float(rng.real(0.55, 1));
    }
    Image image(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const Vec2 p = (Vec2(float(x), float(y)) - 31.5f) / 32.0f;
            const float r = glm::length(p), a = std::atan2(p.y, p.x);
            const float edge = 0.16f + 0.015f * std::sin(5 * a + 1) + 0.012f * std::sin(11 * a);
            const float core = 1 - smoothstep(0.7f * edge, edge, r);
            const float soot = std::pow(1 - smoothstep(edge, 0.8f, r), 1.5f) * 0.85f;
            const float grain = float(rng.real());
            Color color{0.03f, 0.03f, 0.03f, 1};
            float alpha = std::max({core, soot * (0.6f + 0.4f * grain), 0.85f * crack_at(cracks, r, a)});
            if (surface == "madeira") {
                color = blended({0.1f, 0.06f, 0.03f, 1}, {0.62f, 0.45f, 0.26f, 1},
                                clamp01(5 * (r - edge)) * (1 - core));
            } else if (surface == "metal") {
                float ring =
                    smoothstep(edge, edge + 0.08f, r) * (1 - smoothstep(edge + 0.1f, edge + 0.25f, r));
                color = blended({0.05f, 0.05f, 0.05f, 1}, {0.72f, 0.72f, 0.74f, 1}, ring);
                alpha = std::max(core, 0.9f * (1 - smoothstep(edge + 0.05f, edge + 0.3f, r)));
            } else if (surface == "terra") {
                const float crumbs = float(rng.real());
                color = {0.08f, 0.06f, 0.04f, 1};
                alpha = std::max(0.9f * core, 0.6f * (1 - smoothstep(edge, 1, r)) * (0.5f + 0.5f * crumbs));
            }
            image.set(x, y, color.with_alpha(clamp01(alpha)));
        }
    return image;
}

}  // namespace

const TexturePtr& HitEffects::_hole_texture(std::string_view surface) {
    static Cache<std::string, TexturePtr> made{Lifetime::run};
    const std::string name(surface);
    return made.get(name, [&] { return make_texture("hole_" + name, hole_image(surface), true, false); });
}

}  // namespace game
