/*
 * For worlds 92 to 1950 m wide, with and without the light setting, checks that the chosen tiles
 * span the full width within the limits on pixels and count.
 */
#include "game/worldkit/map_render.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(MapRender, WideWorldsTakeFewLargeTilesThatCoverThem) {
    for (float half : {46.0f, 120.0f, 480.0f, 900.0f, 975.0f})
        for (bool light : {false, true}) {
            const MapRender::Tiles it = MapRender::tiles_of(half, light);
            EXPECT_LE(it.count * it.pixels, MapRender::MOST_PIXELS) << half;
            EXPECT_GE(float(it.count) * it.metres, 2 * half - 0.01f) << half;
            EXPECT_LE(it.count, 8) << half;
        }
}

}  // namespace
}  // namespace game
