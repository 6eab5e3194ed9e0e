// What hides the rest: large walls, a block of the map at a time.
#include "engine/scene/occluder.h"
#include "game/worldkit/scene/made.h"

namespace game {

void BuiltMap::make_occluders() {
    constexpr float OCC_CELL = 64;  // [m]
    std::map<std::pair<int, int>, std::unique_ptr<Occluder>> blocks;
    each_new(made_->occluders, b.occluders, [&](const MapOccluder& from) {
        const Vec3 middle = (from.a + from.b + from.c + from.d) * 0.25f;
        const int x = floor_i(middle.x / OCC_CELL), z = floor_i(middle.z / OCC_CELL);
        auto& block = blocks[{x, z}];
        const Vec3 center((float(x) + 0.5f) * OCC_CELL, 0, (float(z) + 0.5f) * OCC_CELL);
        if (!block) {
            block = make<Occluder>();
            block->set_position(center);
        }
        const uint32_t k = uint32_t(block->points.size());
        for (Vec3 corner : {from.a, from.b, from.c, from.d}) block->points.push_back(corner - center);
        block->indices.insert(block->indices.end(), {k, k + 1, k + 2, k, k + 2, k + 3});
    });
    for (auto& [cell, block] : blocks) made_->still->add(std::move(block));
}

}  // namespace game
