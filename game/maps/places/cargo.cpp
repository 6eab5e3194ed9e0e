/*
 * Fills a hall with containers, ind_sacos and pallets under crates, on a grid of columns along its
 * width and rows along its depth. Each cell takes its kind from its two indices, and is_free then
 * drops the whole piece if it would stand in the doorway strip, on a stair or over ground loot.
 * The loot spots are read as they are at the call, so loot for this hall has to be there before.
 */
#include "game/maps/places/cargo.h"

#include <algorithm>

#include "game/worldkit/builder/props.h"

namespace game {

void store_cargo(const SiteHouse& hall) {
    constexpr double kEvery = 5.5, kEnd = 4, kDoorway = 2.2, kClear = 0.9;  // [m]
    const Site& s = hall.in;
    const std::vector<GroundLootSpot>& loot = s.b.spots->ground_loot_spots;
    auto is_free = [&](Vec3 at, Vec2 half) {
        const Transform place{from_yaw(float(s.yaw)), s(at)};
        return std::abs(at.x) > half.x + kDoorway && Places::_off_stair(hall, {at.x, at.z}, half) &&
               std::ranges::none_of(loot, [&](const GroundLootSpot& it) {
                   const Vec3 off = glm::transpose(place.basis) * (it.pos - place.origin);
                   return std::abs(off.x) < half.x + kClear && std::abs(off.z) < half.y + kClear;
               });
    };
    constexpr double kDeep = 26;  // [m] larger halls have more rows
    std::vector<double> rows{0.12, -0.32};
    if (hall.depth > kDeep) rows = {0.39, 0.16, -0.09, -0.33};
    int i = 0;
    for (double x = kEnd - hall.width / 2; x < hall.width / 2 - kEnd; x += kEvery, ++i)
        for (size_t k = 0; k < rows.size(); ++k) {
            const double row = rows[k];
            // Even columns get pallets, odd ones a container and ind_sacos that swap rows: column
            // 1 has the kinds 1 and 3, column 3 has 3 and 1.
            const int kind = (i + 2 * int(k)) % 4;
            const bool container = kind == 1;
            const Vec3 at(x, 0, (i % 2 ? row : -row) * hall.depth);
            if (!is_free(at, container ? Vec2(3.1f, 1.3f) : Vec2(1.3f, 0.7f))) continue;
            auto put = [&](std::string_view name, double aside, double up, double turn = 0) {
                s.prop(name, at + Vec3(aside, up, 0), turn);
            };
            if (container) {
                put(CONTAINERS[size_t(i / 2 % 4)], 0, 0, kTurn / 4);
            } else if (kind == 3) {
                put("ind_sacos", 0, 0);
            } else {
                for (double aside : {-0.62, 0.62})
                    for (double up : {0.0, 0.48}) put("pallet", aside, up);
                put("crate", kind ? 0.6 : -0.6, 0.96, 0.2);
            }
        }
}

}  // namespace game
