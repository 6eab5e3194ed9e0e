// The ground as tiles that can be culled, with its collision.
#include <cstring>

#include "engine/base/first_job.h"
#include "engine/base/jobs.h"
#include "engine/data/card_only.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/scene/occluder.h"
#include "game/content/real_textures.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

constexpr int kTile = 24;      // cells a side
constexpr double kCoarse = 3;  // [m] wider cells have levels of detail and hide what is behind hills
constexpr float TERRAIN_LOD[] = {200, 500};  // [m]
constexpr float kSkirts[] = {0, 4, 10};  // [m] by which the rims of a level hang down, so that no gap shows
constexpr float kSunk[] = {0, 0, 0.6f};  // [m] by which a level lies lower, or from afar it would cover roads

struct TileSource {
    const MapTerrain& g;
    size_t at(int i, int j) const { return size_t(j) * size_t(g.n + 1) + size_t(i); }
    float height(int i, int j) const { return g.heights[at(std::clamp(i, 0, g.n), std::clamp(j, 0, g.n))]; }
    Vec3 point(int i, int j) const {
        return Vec3(-g.half + i * g.step, g.heights[at(i, j)], -g.half + j * g.step);
    }
    Vec3 normal(int i, int j) const {
        return normalise(
            Vec3(height(i - 1, j) - height(i + 1, j), 2 * g.step, height(i, j - 1) - height(i, j + 1)));
    }
};

std::vector<int> samples(int from, int to, int stride) {  // both ends, whatever the stride
    std::vector<int> all;
    for (int i = from; i < to; i += stride) all.push_back(i);
    all.push_back(to);
    return all;
}

void add_skirt(Surface& it, const std::vector<uint32_t>& rim, float drop) {
    uint32_t before = 0;
    for (size_t i = 0; i < rim.size(); ++i) {
        const uint32_t lowered = it.copy_vertex(rim[i]);
        it.positions[lowered].y -= drop;
        if (i > 0) {  // seen from both sides
            const uint32_t a = rim[i - 1], b = rim[i];
            it.add_triangle(a, b, before), it.add_triangle(b, lowered, before);
            it.add_triangle(a, before, b), it.add_triangle(b, before, lowered);
        }
        before = lowered;
    }
}

Surface tile_surface(const TileSource& from, int i0, int j0, Vec3 center, int level) {
    Surface it;
    const std::vector<int> columns = samples(i0, std::min(i0 + kTile, from.g.n), 1 << level),
                           rows = samples(j0, std::min(j0 + kTile, from.g.n), 1 << level);
    const uint32_t row = uint32_t(columns.size()), last = uint32_t(rows.size()) - 1;
    for (int j : rows)
        for (int i : columns) {
            it.positions.push_back(from.point(i, j) - center - Vec3(0, kSunk[level], 0));
            it.normals.push_back(from.normal(i, j));
            it.colors.push_back(from.g.tints[from.at(i, j)]);
        }
    for (uint32_t a = 0; a < row * last; ++a) {
        if (a % row == row - 1) continue;
        it.add_triangle(a, a + 1, a + row);
        it.add_triangle(a + 1, a + row + 1, a + row);
    }
    if (level == 0) return it;
    std::vector<uint32_t> rims[4];
    for (uint32_t c = 0; c < row; ++c) rims[0].push_back(c), rims[1].push_back(last * row + c);
    for (uint32_t r = 0; r <= last; ++r) rims[2].push_back(r * row), rims[3].push_back(r * row + row - 1);
    for (const std::vector<uint32_t>& rim : rims) add_skirt(it, rim, kSkirts[level]);
    return it;
}

VisibleRange range_of(int level, int levels) {
    VisibleRange it{.magnified = true};
    if (level > 0) it.begin = TERRAIN_LOD[level - 1];
    if (level + 1 < levels) it.end = TERRAIN_LOD[level];
    return it;
}

// A coarse ground that lies below all of the true one around it, so that it never hides what can be seen.
std::vector<std::unique_ptr<Occluder>> hiding_ground(const TileSource& from) {
    constexpr int kCells = 8, kBlock = 8;  // cells of the ground in one of its own; of those in an object
    constexpr float kBelow = 2;            // [m]
    const MapTerrain& g = from.g;
    const int side = g.n / kCells;
    std::vector<float> lowest(size_t(side + 1) * size_t(side + 1), kInfinity);
    for (int j = 0; j <= g.n; ++j)
        for (int i = 0; i <= g.n; ++i) {
            const float height = g.heights[from.at(i, j)];
            for (int v = std::max((j - 1) / kCells, 0); v <= std::min(j / kCells + 1, side); ++v)
                for (int u = std::max((i - 1) / kCells, 0); u <= std::min(i / kCells + 1, side); ++u)
                    if (std::abs(v * kCells - j) <= kCells && std::abs(u * kCells - i) <= kCells)
                        lowest[size_t(v * (side + 1) + u)] =
                            std::min(lowest[size_t(v * (side + 1) + u)], height);
        }
    std::vector<std::unique_ptr<Occluder>> all;
    for (int v0 = 0; v0 < side; v0 += kBlock)
        for (int u0 = 0; u0 < side; u0 += kBlock) {
            const int u1 = std::min(u0 + kBlock, side), v1 = std::min(v0 + kBlock, side);
            const uint32_t row = uint32_t(u1 - u0) + 1;
            auto it = make<Occluder>();
            const Vec3 middle = flat(from.point((u0 + u1) / 2 * kCells, (v0 + v1) / 2 * kCells));
            for (int v = v0; v <= v1; ++v)
                for (int u = u0; u <= u1; ++u) {
                    Vec3 p = from.point(u * kCells, v * kCells);
                    p.y = lowest[size_t(v * (side + 1) + u)] - kBelow;
                    it->points.push_back(p - middle);
                }
            for (uint32_t a = 0; a + row < it->points.size(); ++a)
                if (a % row != row - 1)
                    it->indices.insert(it->indices.end(), {a, a + 1, a + row, a + 1, a + row + 1, a + row});
            it->set_position(middle);
            all.push_back(std::move(it));
        }
    return all;
}

// For material programs: the heights, a texel a grid point.
void show_heights(const MapTerrain& g) {
    Image heights(g.n + 1, g.n + 1, PixelFormat::r32f);
    std::memcpy(heights.pixels.data(), g.heights.data(), g.heights.size() * sizeof(float));
    TexturePtr texture = make_texture("terrain_hmap", std::move(heights), false, false);
    texture->smooth = texture->mipmaps = false;
    Graphics& graphics = Graphics::of_current();
    graphics.set_global("terrain_hmap", texture);
    const float corner = float(-g.half - g.step / 2), side = float((g.n + 1) * g.step);
    graphics.set_global("terrain_hmap_rect", Vec4(corner, corner, side, side));
}

ShapePtr solid_ground(const TileSource& from) {
    std::vector<Vec3> points;
    std::vector<uint32_t> triangles;
    const MapTerrain& g = from.g;
    for (int j = 0; j <= g.n; ++j)
        for (int i = 0; i <= g.n; ++i) points.push_back(from.point(i, j));
    auto solid = [&](int i) { return std::abs(-g.half + (i + 0.5) * g.step) < g.collide_half; };
    for (int j = 0; j < g.n; ++j)
        for (int i = 0; i < g.n; ++i) {
            if (!solid(i) || !solid(j)) continue;
            uint32_t a = uint32_t(from.at(i, j)), c = uint32_t(from.at(i, j + 1));
            triangles.insert(triangles.end(), {a, a + 1, c, a + 1, c + 1, c});
        }
    return triangle_shape(std::move(points), std::move(triangles));
}

}  // namespace

struct BuiltMap::Made::Tiles {
    struct Tile {
        Vec3 center;
        MeshPtr levels[3];
    };
    std::vector<Tile> all;
    int levels = 1;
    ShapePtr solid;

    void make(const MapTerrain& g) {
        const TileSource from{g};
        levels = g.step >= kCoarse ? 3 : 1;
        const int side = (g.n + kTile - 1) / kTile;
        all.resize(size_t(side) * size_t(side));
        Jobs::each(all.size() + 1, [&](size_t number) {
            if (number == 0) {  // the longest
                solid = solid_ground(from);
                prepare_shape(*solid);
                return;
            }
            Tile& tile = all[number - 1];
            const int i = int(number - 1) % side * kTile, j = int(number - 1) / side * kTile;
            tile.center = flat(
                (from.point(i, j) + from.point(std::min(i + kTile, g.n), std::min(j + kTile, g.n))) * 0.5f);
            for (int level = 0; level < levels; ++level)
                tile.levels[level] = make_drawn_mesh(tile_surface(from, i, j, tile.center, level));
        });
    }
};

// Its solid form alone takes longer than many frames.
void BuiltMap::begin_ground() {
    if (!b.ground.n || made_->tiles || made_->ground) return;
    made_->tiles = std::make_shared<Made::Tiles>();
    made_->tiles_made = begin_first([tiles = made_->tiles, &g = b.ground] { tiles->make(g); });
}

void BuiltMap::make_ground() {
    const MapTerrain& g = b.ground;
    if (!g.n || made_->ground) return;
    if (made_->takes_turns()) begin_ground();
    if (made_->takes_turns() && is_going_on(made_->tiles_made)) return made_->come_again();
    if (made_->tiles_made.valid()) made_->tiles_made.wait();
    if (!made_->tiles) {
        made_->tiles = std::make_shared<Made::Tiles>();
        made_->tiles->make(g);
    }
    made_->ground = true;
    const Made::Tiles& tiles = *made_->tiles;
    const MaterialPtr look = RealTextures::terrain_material();
    for (const Made::Tiles::Tile& tile : tiles.all)
        for (int level = 0; level < tiles.levels; ++level) {
            auto it = make<MeshObject>(tile.levels[level]);
            Drawable::Look& wears = it->change();
            wears.material = look;
            wears.range = range_of(level, tiles.levels);
            wears.fixed_bounds = tile.levels[0]->bounds;  // so that one goes where the next one comes
            if (level == 2) wears.shadow = Shadow::off;
            it->set_position(tile.center);
            made_->still->add(std::move(it));
        }
    show_heights(g);
    if (tiles.levels > 1)
        for (auto& block : hiding_ground({g})) made_->still->add(std::move(block));
    auto body = make<StaticBody>();
    body->add_shape(tiles.solid);
    body->terrain = body->climb = true;
    made_->still->add(std::move(body));
    made_->tiles = nullptr;
}

}  // namespace game
