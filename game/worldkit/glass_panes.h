#pragma once
// The window panes of a map. They are drawn together, one block of the map at a time. A fighter that goes through a
// pane breaks it; bullets leave it whole.
//
// where a fighter moves
#include <optional>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace engine {
class MeshObject;
class Object;
}  // namespace engine

namespace game {
using namespace engine;

class GlassPanes {
public:
    static constexpr float CELL = 4;  // [m]

    struct Pane {
        Vec3 center, normal;
        float half_width, half_height;  // [m]
        IVec2 block;
        size_t offset;  // of its six vertices among those of its block
        bool intact = true;
    };

    static void clear();  // before a new map is built
    static void add(Vec3 center, Vec3 normal, float half_width, float half_height, IVec2 block,
                    size_t offset);
    // From now on that object draws the block: triangles, six vertices for each pane.
    static void set_block(IVec2 block, MeshObject& drawn, std::vector<Vec3> vertices);
    static void check(Vec3 feet, Object* parent);  // breaks the panes that a body standing there goes through
    static std::optional<Vec3> between(Vec3 from, Vec3 to);  // where the nearest pane crosses that line
    static std::span<const Pane> panes();
};

}  // namespace game
