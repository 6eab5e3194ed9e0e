// A star and two tongues of fire.

#include "engine/base/cache.h"
#include "game/core/career/rank_rewards.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

TexturePtr star() {
    constexpr int kSize = 64;
    Image image(kSize, kSize);
    for (int y = 0; y < kSize; ++y)
        for (int x = 0; x < kSize; ++x) {
            const Vec2 p = (Vec2(x, y) - 31.5f) / 32.0f;
            const float r = glm::length(p), a = std::atan2(p.y, p.x);
            const float spikes = std::pow(std::abs(std::cos(3 * a)), 18.0f) * std::max(1 - r, 0.0f);
            const float core = std::exp(-9 * r * r);
            image.set(x, y, {1, 0.55f + 0.4f * core, 0.2f + 0.5f * core, clamp01(core + 0.9f * spikes)});
        }
    return make_texture("muzzle flash", std::move(image), true, false);
}

void add_quad(Surface& to, Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    const uint32_t first = uint32_t(to.positions.size());
    const Vec3 normal = normalise(glm::cross(c - a, b - a));
    const Vec2 uv[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    const Vec3 corners[] = {a, b, c, d};
    for (int i = 0; i < 4; ++i) {
        to.positions.push_back(corners[i]);
        to.normals.push_back(normal);
        to.uv.push_back(uv[i]);
    }
    to.add_triangle(first, first + 1, first + 2);
    to.add_triangle(first, first + 2, first + 3);
}

}  // namespace

const MeshPtr& HitEffects::flash_mesh() {
    static const MeshPtr mesh = [] {
        constexpr float kStar = 0.1f, kWide = 0.07f, kBack = 0.02f, kAhead = -0.22f;  // [m]
        Surface surface;
        add_quad(surface, {-kStar, -kStar, 0}, {kStar, -kStar, 0}, {kStar, kStar, 0}, {-kStar, kStar, 0});
        add_quad(surface, {0, -kWide, kBack}, {0, -kWide, kAhead}, {0, kWide, kAhead}, {0, kWide, kBack});
        add_quad(surface, {-kWide, 0, kBack}, {-kWide, 0, kAhead}, {kWide, 0, kAhead}, {kWide, 0, kBack});
        MaterialPtr glow = make_material({1, 0.9f, 0.7f});
        glow->set("albedo_tex", star());
        glow->unshaded = true;
        glow->blend = Blend::additive;
        glow->two_sided = true;
        surface.material = glow;
        return make_mesh(std::move(surface), "muzzle flash");
    }();
    return mesh;
}

MaterialPtr HitEffects::flash_mat(std::string_view tracer_look) {
    const TracerLook* look = RankRewards::TIROS.find(tracer_look);
    if (!look) return nullptr;
    static Cache<const TracerLook*, MaterialPtr> made{Lifetime::run};
    return made.get(look, [&] {
        MaterialPtr it = copy_of(*flash_mesh()->surfaces[0].material);
        it->set("albedo_color", look->flash);
        return it;
    });
}

}  // namespace game
