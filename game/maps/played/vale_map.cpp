#include "game/maps/played/vale_map.h"

#include "engine/base/log.h"
#include "game/maps/played/build_steps.h"
#include "game/maps/vale/vale_build.h"
#include "game/shared/water.h"

namespace game {
namespace {

constexpr int kPicture = 256;  // pixels a side

}  // namespace

ValeMap::ValeMap() {
    half = view_half = float(Vale::HALF);
    map_name = "VALE";
    bases = vale_.bases;
    pois = vale_.pois;
}

float ValeMap::terrain_height(Vec3 p) const { return b ? float(b->terrain_height(p)) : 0; }

Sequence ValeMap::build(MapBuilder& builder) {
    b = &builder;
    Water::get() = {};
    ValeBuild build(builder, vale_);
    BuildSteps steps(*this);
    for (const ValeStep& step : VALE_STEPS) {
        steps._step(step.share, step.text);
        co_await engine::frames();
        step.build(build);
    }
    _make_minimap();
    if (!vale_.river.exists()) {
        complain("Mapa: nenhum caminho livre para o rio (folga mínima {:.1f} m).", River::river_bank / 2);
        co_return;
    }
    Water::get() = {float(River::WATER_Y), [this](Vec3 p) { return vale_.is_water(p); }};
}

// Hills lit from the north-west, with roads, burnt ground and water.
void ValeMap::_make_minimap() {
    constexpr Color kMeadow{0.2f, 0.3f, 0.16f}, kHigh{0.42f, 0.42f, 0.26f}, kLow{0.12f, 0.22f, 0.12f},
        kBurnt{0.1f, 0.09f, 0.08f}, kRoad{0.36f, 0.35f, 0.33f}, kWater{0.13f, 0.33f, 0.5f};
    const float cell = 2 * half / kPicture;
    Image image(kPicture, kPicture);
    for (int j = 0; j < kPicture; ++j)
        for (int i = 0; i < kPicture; ++i) {
            const Vec3 p(-half + (float(i) + 0.5f) * cell, 0, -half + (float(j) + 0.5f) * cell);
            const float h = terrain_height(p);
            if (h < River::WATER_Y - 0.05 && vale_.is_water(Vec3(p.x, River::WATER_Y - 0.3, p.z))) {
                image.set(i, j, kWater.scaled(std::clamp(1 + 0.03f * h, 0.75f, 1.0f)).with_alpha(1));
                continue;
            }
            const float east = terrain_height(p + Vec3(cell, 0, 0)),
                        south = terrain_height(p + Vec3(0, 0, cell));
            const float shade = std::clamp(1 + (2 * h - east - south) * 0.35f, 0.55f, 1.35f);
            Color color = lerp(kMeadow, kHigh, clamp01(h / 18));
            color = lerp(color, kLow, clamp01(-h / 5));
            color = lerp(color, kBurnt, 0.85f * float(vale_.burn_at(p)));
            // A narrow road is drawn all the same.
            for (const RoadLine& line : road_lines())
                for (size_t k = 1; k < line.pts.size(); ++k)
                    if (nearest_on_segment(p, line.pts[k - 1], line.pts[k]).distance <
                        std::max(line.w / 2, 0.6f * cell))
                        color = kRoad;
            image.set(i, j, color.scaled(shade).with_alpha(1));
        }
    minimap_texture = make_texture("minimapa", std::move(image), true, false);
}

}  // namespace game
