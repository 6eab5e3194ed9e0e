#pragma once
// Trees, bushes and ivy made by code. There are five variants of each kind, made when they are first asked for and
// kept for the run; any thread may ask.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "game/worldkit/builder/map_records.h"

namespace game {

struct LeafCards {  // squares that show one of four sprays; a crown is shaded as one round thing
    MapMesh mesh;
    std::vector<Color> shades;  // by vertex: how far out it hangs, its tone, how high it is (1 at 10 m)
};

struct TreeModel {
    MapMesh bark;
    LeafCards leaves;
    Aabb bounds;
    Vec3 trunk{0, 1, 0};  // the way from its foot to where it is as high as a head
};

struct TreeGen {
    static constexpr int VARIANTS = 5;
    static std::string model_name(std::string_view kind, uint32_t number);  // "_tree_pinheiro_3"
    static bool is_tree(std::string_view model) { return model.starts_with("_tree_"); }
    static std::string_view kind_of(std::string_view model);
    static bool is_burned(std::string_view kind);
    static bool is_bare(std::string_view kind);  // without leaves
    static const TreeModel& info(std::string_view model);
    // Leaves that lie on a wall, one card at each point.
    static LeafCards wall_mesh(std::span<const Vec3> points, Vec3 wall_normal, Vec2 sizes, uint32_t seed);
};

}  // namespace game
