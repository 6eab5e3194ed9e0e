/*
 * Keeps the panes of the current scene, draws them block by block and breaks those that a body
 * walks through. The builder of a map records panes with add and hands over the vertices of each
 * block with set_block; both write to one registry per scene. check finds the panes around a body
 * through a grid, marks them broken, redraws their blocks without them and throws shards. between
 * only reads the list. Broken panes stay in it, because the grid refers to panes by their position
 * there.
 */
#include "game/worldkit/glass_panes.h"

#include <set>
#include <unordered_map>

#include "engine/scene/drawable.h"
#include "engine/scene/particles.h"
#include "engine/tree/timing.h"
#include "game/core/sound/sfx.h"
#include "game/shared/luck.h"

namespace game {
namespace {

constexpr size_t kCorners = 6;  // two triangles

// Both halves pass through 32 bits unsigned first. Otherwise a negative y would spread its sign
// over the upper half, and cells (0, -1) and (5, -1) would get the same key.
uint64_t key(IVec2 cell) { return uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y); }
// Rounds down and not toward zero: x = -1 m lies in cell -1, while x = 1 m lies in cell 0. The
// second coordinate of a cell is z.
IVec2 cell_of(Vec3 p) { return {floor_i(p.x / GlassPanes::CELL), floor_i(p.z / GlassPanes::CELL)}; }

struct Block {
    Ref<MeshObject> drawn;
    std::vector<Vec3> vertices;
    // Each is the first vertex of a pane and is compared with the steps of draw, so an offset has
    // to be a multiple of six to take effect.
    std::set<size_t> broken;  // offsets

    void draw() const {
        // Fixes the order in which a pane's vertices must come: the first and fourth are the same
        // corner, and so are the third and fifth.
        static constexpr Vec2 kPicture[kCorners] = {{0, 1}, {1, 1}, {1, 0}, {0, 1}, {1, 0}, {0, 0}};
        Surface glass;
        for (size_t first = 0; first + kCorners <= vertices.size(); first += kCorners) {
            if (broken.contains(first)) continue;
            for (size_t a = first; a < first + kCorners; a += 3) {
                const Vec3 normal =
                    normalise(glm::cross(vertices[a + 1] - vertices[a], vertices[a + 2] - vertices[a]));
                const uint32_t at = uint32_t(glass.positions.size());
                for (size_t i = a; i < a + 3; ++i) {
                    glass.positions.push_back(vertices[i]);
                    glass.normals.push_back(normal);
                    glass.uv.push_back(kPicture[i - first]);
                }
                // The normal follows the vertices in the order given, while the triangle is put in
                // the opposite order; change one and the other has to follow.
                glass.add_triangle(at, at + 2, at + 1);
            }
        }
        // Once the last pane of a block is broken there is nothing to build, and the object is
        // left without a mesh.
        drawn->set_mesh(glass.positions.empty() ? MeshPtr() : make_mesh(std::move(glass), "Vidros"));
    }
};

struct Registry {  // of the map that is played
    std::vector<GlassPanes::Pane> panes;
    std::unordered_map<uint64_t, std::vector<size_t>> grid;
    std::unordered_map<uint64_t, Block> blocks;
    static Registry& of_current() { return Game::current().scene_state<Registry>(); }
};

// Tests where the body is, not the way it came, so it must be called often enough that no step
// jumps the 0.84 m deep zone around the glass. With feet at 0 and a pane centred at 1.5 m,
// half-height 0.5 m, the hips are 0.8 m below the centre; that is less than 0.9 m and counts.
bool goes_through(const GlassPanes::Pane& pane, Vec3 feet) {
    constexpr float kNear = 0.42f, kBeside = 0.15f, kAbove = 0.4f;  // [m]
    const Vec3 along = normalise(glm::cross(pane.normal, kUp));
    for (float height : {0.7f, 1.3f}) {  // hips and chest
        const Vec3 from_center = feet + Vec3(0, height, 0) - pane.center;
        if (std::abs(glm::dot(from_center, pane.normal)) <= kNear &&
            std::abs(glm::dot(from_center, along)) < pane.half_width + kBeside &&
            std::abs(from_center.y) < pane.half_height + kAbove)
            return true;
    }
    return false;
}

MaterialPtr shard_look() {
    static const MaterialPtr look = [] {
        auto it = make_material({0.75f, 0.85f, 0.9f, 0.5f}, 0.05f, 0.4f);
        it->blend = Blend::alpha;
        it->two_sided = true;
        return it;
    }();
    return look;
}

void shatter(const GlassPanes::Pane& pane, Object& parent) {
    static const MeshPtr shard = make_mesh(quad_surface({0.07f, 0.05f}));
    auto burst = make<Emitter>();
    Emission& e = burst->emission;
    e.amount = 46;
    e.life = 1.4f;
    e.one_shot = true;
    e.at_once = 0.92f;
    e.source = Emission::Source::box;
    e.source_size = {pane.half_width, pane.half_height, 0.02f};
    e.direction = normalise(Vec3(0, 0.3f, 1));
    e.spread = 70;
    e.speed = {1, 3.2f};
    e.spin = {-400, 400};
    e.size = {0.4f, 1.3f};
    e.mesh = shard;
    e.material = shard_look();
    burst->change().shadow = Shadow::off;
    Emitter& it = parent.add(std::move(burst));
    it.set_world({from_yaw(yaw_front(pane.normal)), pane.center});
    // Two seconds outlast the 1.4 s that a shard lives, so the emitter does not vanish with shards
    // still in the air.
    after(it, 2, [&it] { it.free(); });

    const float pitch = luck(0.95f, 1.05f);
    Sfx::play_at(&parent, pane.center, Sfx::pick("eventos/vidro", 3), 8, pitch, 90);
}

}  // namespace

void GlassPanes::clear() { Registry::of_current() = {}; }

void GlassPanes::add(Vec3 center, Vec3 normal, float half_width, float half_height, IVec2 block,
                     size_t offset) {
    Registry& all = Registry::of_current();
    // The size before the push is the number the new pane is about to get, so this line has to
    // come first. A pane is filed under the cell of its centre alone.
    all.grid[key(cell_of(center))].push_back(all.panes.size());
    all.panes.push_back({center, normal, half_width, half_height, block, offset});
}

// The vertices are kept, since each break builds the mesh anew from them. A second call for the
// same block replaces them and empties its set of broken offsets.
void GlassPanes::set_block(IVec2 block, MeshObject& drawn, std::vector<Vec3> vertices) {
    Block& it = Registry::of_current().blocks[key(block)];
    it = {&drawn, std::move(vertices), {}};
    it.draw();
}

void GlassPanes::check(Vec3 feet, Object* parent) {
    Registry& all = Registry::of_current();
    if (all.panes.empty()) return;
    const IVec2 here = cell_of(feet);
    // A pane may be filed in the next cell though the body touches it: feet at x = 3.9 m are in
    // cell 0, a centre at 4.1 m is in cell 1. Looking one cell around finds every centre less than
    // 4 m away along x and z.
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) {
            const auto cell = all.grid.find(key(here + IVec2(x, z)));
            if (cell == all.grid.end()) continue;
            for (size_t number : cell->second) {
                Pane& pane = all.panes[number];
                if (!pane.intact || !goes_through(pane, feet)) continue;
                // Set first, so a pane bursts once however long the body stands in it. It counts
                // as broken even if its block was never set or its object has gone.
                pane.intact = false;
                if (auto block = all.blocks.find(key(pane.block));
                    block != all.blocks.end() && block->second.drawn) {
                    block->second.broken.insert(pane.offset);
                    block->second.draw();
                }
                if (parent && parent->inside()) shatter(pane, *parent);
            }
        }
}

std::optional<Vec3> GlassPanes::between(Vec3 from, Vec3 to) {
    std::optional<Vec3> nearest;
    float least = 1;
    for (const Pane& pane : panes()) {
        const float before = glm::dot(from - pane.center, pane.normal);
        const float behind = glm::dot(to - pane.center, pane.normal);
        // Skips panes with both ends on one side or an end exactly in their plane, which also
        // keeps the division below from having a zero divisor. With 3 m before and 1 m behind, the
        // share is 3 / 4 of the way.
        if (!pane.intact || before * behind >= 0) continue;
        const float share = before / (before - behind);
        const Vec3 at = lerp(from, to, share), off = at - pane.center;
        const Vec3 along = normalise(glm::cross(pane.normal, kUp));
        if (share < least && std::abs(glm::dot(off, along)) < pane.half_width &&
            std::abs(off.y) < pane.half_height)
            least = share, nearest = at;
    }
    return nearest;
}

std::span<const GlassPanes::Pane> GlassPanes::panes() { return Registry::of_current().panes; }

}  // namespace game
