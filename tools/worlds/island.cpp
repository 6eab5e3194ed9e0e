// The island of battle royale without its named places, which are worlds of their own: on pictures made here, and on
// the coast that stands in for missing ones. The ground is coarser than in a match, or comparing would take minutes.
#include "engine/base/exact.h"
#include "game/maps/island/steps.h"
#include "tools/worlds/world.h"

namespace {

using namespace game;

constexpr int kSide = 96;  // pixels

// A wavy round coast, London's island before it, a lagoon in the south and woods in bands.
IslandImages pictures() {
    IslandImages images;
    images.coast_side = images.feature_side = kSide;
    for (int j = 0; j < kSide; ++j)
        for (int i = 0; i < kSide; ++i) {
            const double x = ((i + 0.5) / kSide - 0.5) * IslandImages::MASK_WORLD,
                         z = ((j + 0.5) / kSide - 0.5) * IslandImages::MASK_WORLD;
            const double mainland = exact::hypot(x, z) - 800 - 30 * exact::sin(5 * exact::atan2(z, x)) +
                                    std::max(0.0, 520 - exact::hypot(x - 700, z + 680));  // the bay
            const double coast = std::min(mainland, exact::hypot(x - 700, z + 680) - 240);
            const int distance = trunc_i((std::clamp(coast, -511.0, 511.0) + 512) * 64);
            const double marsh = clamp01(2 - exact::hypot(x + 60, z - 600) / 60),
                         sand = clamp01(0.5 + x / 800);
            images.coast.insert(images.coast.end(), {uint8_t(distance >> 8), uint8_t(distance & 255),
                                                     uint8_t(255 * marsh), uint8_t(255 * sand)});
            images.features.insert(images.features.end(),
                                   {uint8_t(i % 16 < 2 ? 90 : 0), uint8_t(4 * (i % 32)),
                                    uint8_t((i + j) % 12 < 6 ? 255 : 0), uint8_t(3 * (j % 40))});
        }
    return images;
}

void build(MapBuilder& b, const WorldStage& stage, IslandImages images) {
    Island island(std::move(images));
    IslandBuild build(b, island);
    build.ground_step = 14;
    b.grass_setting = 0;
    for (const IslandStep& step : island_steps(island)) {
        if (step.text.starts_with("Construindo: ")) continue;
        step.build(build);
        stage(step.text);
    }
}

}  // namespace

WORLD("ilha", "The island on small pictures of its coast, without its places", 20261019) {
    build(b, stage, pictures());
}
WORLD("ilha_plana", "The island without pictures, and without its places", 20261019) { build(b, stage, {}); }
