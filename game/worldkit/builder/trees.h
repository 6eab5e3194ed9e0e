#pragma once
// Trees, palms, bushes and whole forests, with their solid parts and those that hide or stop bullets.
#include "game/worldkit/builder/map_builder.h"

namespace game {

using GroundTest = std::function<bool(Vec3)>;  // false where nothing may stand; an empty function: anywhere

// Kinds: "pinheiro", "alta", "cha", "seco", "seca", "queimada", "queimado"; without one it is chosen at random.
void tree(MapBuilder& b, Vec3 position, double size, std::string_view kind = {});
void palm(MapBuilder& b, Vec3 position, double size, std::string_view model = {});
void bush(MapBuilder& b, Vec3 position, double size);
// Left out where the slope is so steep that an end would stand in the air.
void fallen_log(MapBuilder& b, std::string_view model, Vec3 position, double yaw, double size);

struct ForestOptions {
    double spacing = 3.4;                             // [m]
    double area_per_tree = 16;                        // m2
    std::function<std::string_view(Vec3)> kind = {};  // none or empty: any
};
void forest(MapBuilder& b, Vec3 center, double radius, const GroundTest& accept = {},
            const ForestOptions& options = {});

}  // namespace game
