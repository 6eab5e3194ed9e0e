#pragma once
// Things of the catalogue (game/core/tables/props.h), and things that streets are dressed with.
//
//     prop(b, "crate", {3, 0, 3}, 0.4).see_through = true;
#include "game/worldkit/builder/map_builder.h"

namespace game {

inline constexpr Vec3 CONTAINER_SIZE{2.44f, 2.59f, 6.06f};
extern const std::span<const std::string_view> CONTAINERS, CARS;

// Moved out of the way of doors, with the marks that belong to its name.
MapProp& prop(MapBuilder& b, std::string_view name, Vec3 position, double yaw = 0, double scale = 1,
              bool collide = true, std::vector<MapParameter> recolour = {});
// The middle of its model comes to lie there, not its origin.
MapProp& prop_centered(MapBuilder& b, std::string_view name, Vec3 center, double yaw = 0, double scale = 1,
                       bool collide = true);
// Always the same one at the same place, whatever random numbers were taken before.
std::string_view _pick_by_place(std::span<const std::string_view> names, Vec3 position);

void rock(MapBuilder& b, Vec3 position, double size);
void car(MapBuilder& b, Vec3 position, double yaw, Color color = {});
// `stacked`: number of others below it.
void container(MapBuilder& b, Vec3 position, double yaw, Color color = {}, int stacked = 0);
void sandbags(MapBuilder& b, Vec3 position, double yaw, double length = 3);
void clutter(MapBuilder& b, Vec3 position);

// Ivy up a wall and along its top. `u` and `away` are metres along the wall and out of the building's middle.
void _climber(MapBuilder& b, const Transform& building, double side_yaw, double u, double away, double height,
              double spread);

struct WallsToDecorate {
    Transform place;
    double width, depth;
    int storeys;
    double storey_height, damage;
    bool favela;
    int64_t hash;
};
void _decorate_walls(MapBuilder& b, const WallsToDecorate& walls);  // stains, cracks, moss, writing

}  // namespace game
