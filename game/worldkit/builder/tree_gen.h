#pragma once
// Trees, bushes and ivy made by code. Five variants of each kind, made when they are first asked for and kept
// for the run; any thread may ask.
#include <cstdint>
#include <string>
#include <string_view>

#include "game/worldkit/builder/map_records.h"

namespace game {

struct TreeModel {
    MapMesh bark, leaves;
    Aabb bounds;
};

struct TreeGen {
    static constexpr int VARIANTS = 5;
    static std::string model_name(std::string_view kind, uint32_t number);  // "_tree_pinheiro_3"
    static bool is_tree(std::string_view model) { return model.starts_with("_tree_"); }
    static std::string_view kind_of(std::string_view model);
    static bool is_burned(std::string_view kind);
    static bool is_bare(std::string_view kind);  // without leaves
    static const TreeModel& info(std::string_view model);
};

}  // namespace game
