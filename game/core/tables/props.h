#pragma once
// The catalogue of props: things that stand about in the world, how large they are, and how they stop people and
// bullets. Maps are planned with these sizes, and models are scaled to their height.
#include <span>
#include <string>
#include <string_view>

#include "engine/base/math.h"

namespace game {
using namespace engine;

enum class PropSolid : uint8_t {
    none,
    box,    // its bounding box
    hull,   // one round its outermost points
    hulls,  // one for each of its meshes
    exact,  // its triangles: houses that can be entered, and towers
    open,   // the same of things that one sees and shoots through
};

// The fountain of the central village, whose water runs: it is no prop, but has code of its own.
inline constexpr std::string_view kFountainFile = "assets/realistic/props/pacote2/chafariz_animado.glb";

struct Prop {
    std::string_view id;
    std::string_view file;  // below assets/realistic/props/; empty: a model of another folder, by its id
    Vec3 size{0};           // [m] stands on y 0, centred
    PropSolid solid = PropSolid::hull;
    float soft = 1;  // share of a bullet's damage that goes through; 1: not soft

    static const std::span<const Prop> all;
    static const Prop* find(std::string_view id);  // null for an unknown id
    std::string path() const;  // of its model, below the game data; empty for one of another folder
    bool is_building() const { return solid == PropSolid::exact && !file.empty(); }
};

}  // namespace game
