// What hides the rest: large walls and floors, a block of the map at a time.
#include "engine/scene/occluder.h"
#include "game/worldkit/scene/made.h"

namespace game {
// Collects flat rectangles that hide what is behind them into one Occluder for each square of 64
// m. middle_plane() makes such a rectangle from a box by dropping its thinnest axis, and gives
// nothing for other forms or for small and narrow ones. make_occluders() then sorts the new
// records by their middle and hangs the blocks under made_->still.
std::optional<MapOccluder> middle_plane(const MapPart& part) {
    constexpr float kSmallest = 2.5f, kNarrowest = 0.6f;  // [m²], [m] of what hides enough to be worth a look
    if (part.form.kind != MapForm::Kind::box) return {};
    int thin = 0;
    for (int axis : {1, 2})
        if (part.form.size[axis] < part.form.size[thin]) thin = axis;
    Vec3 across(0), along(0);
    // The two axes beside the thin one, at half their size. A box of 4 x 3 x 0.3 m is thin along
    // axis 2, so across takes axis 0 with 2 m and along takes axis 1 with 1.5 m.
    across[(thin + 1) % 3] = part.form.size[(thin + 1) % 3] / 2;
    along[(thin + 2) % 3] = part.form.size[(thin + 2) % 3] / 2;
    across = part.at.basis * across, along = part.at.basis * along;
    const float wide = 2 * glm::length(across), high = 2 * glm::length(along);
    if (wide * high < kSmallest || std::min(wide, high) < kNarrowest) return {};
    const Vec3 middle = part.at.origin;
    return MapOccluder{middle - across - along, middle + across - along, middle + across + along,
                       middle - across + along};
}

void BuiltMap::make_occluders() {
    constexpr float OCC_CELL = 64;  // [m]
    std::map<std::pair<int, int>, std::unique_ptr<Occluder>> blocks;
    each_new(made_->occluders, b.occluders, [&](const MapOccluder& from) {
        const Vec3 middle = (from.a + from.b + from.c + from.d) * 0.25f;
        const int x = floor_i(middle.x / OCC_CELL), z = floor_i(middle.z / OCC_CELL);
        auto& block = blocks[{x, z}];
        // Corners are stored relative to this point. A middle at x = -10 falls into cell -1, whose
        // centre is at -32.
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
