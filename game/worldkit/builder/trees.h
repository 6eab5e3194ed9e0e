#pragma once
// Trees, palms, bushes and whole forests, with what is solid, hides and stops bullets of them.
#include "game/worldkit/builder/map_builder.h"

namespace game {

using GroundTest = std::function<bool(Vec3)>;  // may anything stand there? None: yes

// Kinds: "pinheiro", "alta", "cha", "seco", "seca", "queimada", "queimado"; none draws one.
void tree(MapBuilder& b, Vec3 position, double size, std::string_view kind = {});
void palm(MapBuilder& b, Vec3 position, double size, std::string_view model = {});
void bush(MapBuilder& b, Vec3 position, double size);

struct ForestOptions {
    double spacing = 3.4;                             // [m]
    double area_per_tree = 16;                        // m2
    std::function<std::string_view(Vec3)> kind = {};  // none or empty: any
};
void forest(MapBuilder& b, Vec3 center, double radius, const GroundTest& accept = {},
            const ForestOptions& options = {});

}  // namespace game
