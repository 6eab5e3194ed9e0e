// The ground is darker at the feet of houses and trees: a picture from above that its material reads.
#include "engine/scene/graphics.h"
#include "game/worldkit/builder/tree_gen.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

constexpr float AO_WALL_REACH = 3.5f, AO_WALL_DARK = 0.5f;  // [m]; the light that is left there
constexpr float AO_TREE_REACH = 3, AO_TREE_DARK = 0.62f, kTrunk = 0.3f;

struct Shade {
    static constexpr int kSide = 1024;  // pixels
    float corner, scale;                // [m]; pixels a metre
    Image image{kSide, kSide, PixelFormat::r8};

    Shade(const MapTerrain& g)
        : corner(float(-g.half - g.step / 2)), scale(float(kSide / ((g.n + 1) * g.step))) {
        std::ranges::fill(image.pixels, std::byte{255});
    }
    // `light` of a place, 0 to 1; the darkest counts.
    template <class Light>
    void paint(Vec3 center, float reach, Light light) {
        auto pixel = [&](float at) { return std::clamp(trunc_i((at - corner) * scale), 0, kSide - 1); };
        const int x1 = std::min(pixel(center.x + reach) + 1, kSide - 1),
                  y1 = std::min(pixel(center.z + reach) + 1, kSide - 1);
        for (int y = pixel(center.z - reach); y <= y1; ++y)
            for (int x = pixel(center.x - reach); x <= x1; ++x) {
                const Vec2 at = Vec2(float(x) + 0.5f, float(y) + 0.5f) / scale + corner;
                uint8_t& held = *image.at(x, y);
                held = std::min(held, uint8_t(light(at - Vec2(center.x, center.z)) * 255));
            }
    }
};

}  // namespace

void BuiltMap::shade_ground() {
    if (!b.ground.n || made_->shaded == b.built.size() + b.instances.size()) return;
    made_->shaded = b.built.size() + b.instances.size();
    Shade shade(b.ground);
    for (const BuiltHouse& house : b.built) {
        const float c = std::cos(house.yaw), s = std::sin(house.yaw);
        const Vec2 half = Vec2(house.size.x, house.size.z) * 0.5f;
        shade.paint(house.base, glm::length(half) + AO_WALL_REACH + 1, [&](Vec2 d) {
            const Vec2 in_house(std::abs(d.x * c - d.y * s), std::abs(d.x * s + d.y * c));
            const float away = glm::length(glm::max(in_house - half, Vec2(0)));
            return lerp(AO_WALL_DARK, 1, smoothstep(0, AO_WALL_REACH, away));
        });
    }
    for (const MapInstance& plant : b.instances) {
        const std::string& model = b.models[size_t(plant.model)];
        if (!TreeGen::is_tree(model) || model.starts_with("_tree_arbusto")) continue;
        shade.paint(plant.at.origin, AO_TREE_REACH, [](Vec2 d) {
            return lerp(AO_TREE_DARK, 1, smoothstep(kTrunk, AO_TREE_REACH, glm::length(d)));
        });
    }
    Graphics::of_current().set_global("ground_ao",
                                      make_texture("ground_ao", std::move(shade.image), false, false));
}

}  // namespace game
