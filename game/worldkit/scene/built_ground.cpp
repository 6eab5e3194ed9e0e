// The ground as tiles that can be culled, with its collision, and the grass on it.
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/content/real_textures.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

constexpr int kTile = 24;  // cells a side

struct TileSource {
    const MapTerrain& g;
    size_t at(int i, int j) const { return size_t(j) * size_t(g.n + 1) + size_t(i); }
    Vec3 point(int i, int j) const {
        return Vec3(-g.half + i * g.step, g.heights[at(i, j)], -g.half + j * g.step);
    }
    Vec3 normal(int i, int j) const {
        auto h = [&](int x, int z) { return g.heights[at(std::clamp(x, 0, g.n), std::clamp(z, 0, g.n))]; };
        return normalise(Vec3(h(i - 1, j) - h(i + 1, j), 2 * g.step, h(i, j - 1) - h(i, j + 1)));
    }
};

Surface tile_surface(const TileSource& from, int i0, int j0, Vec3 center) {
    Surface it;
    const int i1 = std::min(i0 + kTile, from.g.n), j1 = std::min(j0 + kTile, from.g.n);
    const uint32_t row = uint32_t(i1 - i0) + 1;
    for (int j = j0; j <= j1; ++j)
        for (int i = i0; i <= i1; ++i) {
            it.positions.push_back(from.point(i, j) - center);
            it.normals.push_back(from.normal(i, j));
            it.colors.push_back(from.g.tints[from.at(i, j)]);
        }
    for (uint32_t a = 0; a + row < it.positions.size(); ++a) {
        if (a % row == row - 1) continue;
        it.add_triangle(a, a + 1, a + row);
        it.add_triangle(a + 1, a + row + 1, a + row);
    }
    return it;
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

// Blades in the colours of the ground.
MeshPtr tuft_mesh(MapGrass::Kind kind) {
    const float wide = kind == MapGrass::Kind::tall ? 0.7f : 0.4f,
                high = kind == MapGrass::Kind::tall ? 1 : 0.4f;
    Surface it;
    constexpr int blades = 9;
    for (int i = 0; i < blades; ++i) {
        float angle = float(i) * 2.4f, away = wide * 0.5f * float(i) / blades;
        Vec3 foot(std::cos(angle) * away, -0.03f, std::sin(angle) * away),
            side = Vec3(-std::sin(angle), 0, std::cos(angle)) * (0.06f * wide);
        Vec3 tip = foot * 1.6f + Vec3(0, high * (0.7f + 0.3f * float(i % 3) / 2), 0);
        uint32_t a = uint32_t(it.positions.size());
        it.positions.insert(it.positions.end(), {foot - side, foot + side, tip});
        it.normals.insert(it.normals.end(), 3, kUp);
        it.uv.insert(it.uv.end(), {Vec2(0, 1), Vec2(1, 1), Vec2(0.5f, 0)});
        it.add_triangle(a, a + 1, a + 2);
    }
    it.material = make_material(
        kind == MapGrass::Kind::tall ? Color{0.4f, 0.46f, 0.2f} : Color{0.33f, 0.45f, 0.18f}, 0.9f);
    it.material->two_sided = true;
    return make_mesh(std::move(it));
}

}  // namespace

void BuiltMap::make_ground() {
    const MapTerrain& g = b.ground;
    if (!g.n || made_->ground) return;
    made_->ground = true;
    const TileSource from{g};
    const MaterialPtr look = RealTextures::terrain_material();
    for (int j = 0; j < g.n; j += kTile)
        for (int i = 0; i < g.n; i += kTile) {
            Vec3 center = flat(
                (from.point(i, j) + from.point(std::min(i + kTile, g.n), std::min(j + kTile, g.n))) * 0.5f);
            auto tile = make<MeshObject>(make_mesh(tile_surface(from, i, j, center)));
            tile->change().material = look;
            tile->set_position(center);
            made_->still->add(std::move(tile));
        }
    auto body = make<StaticBody>();
    body->add_shape(solid_ground(from));
    body->terrain = body->climb = true;
    made_->still->add(std::move(body));
}

void BuiltMap::make_grass() {
    std::map<MapGrass::Kind, MeshPtr> tufts;
    each_new(made_->grass, b.grass, [&](const MapGrass& from) {
        MeshPtr& mesh = tufts[from.kind];
        if (!mesh) mesh = tuft_mesh(from.kind);
        auto it = make<InstancedMesh>();
        it->mesh = mesh;
        for (const MapTuft& tuft : from.tufts) {
            float size = float(tuft.size) / 1000;
            Mat3 basis = from_yaw(float(tuft.yaw) * 2 * kPi / 65536);
            basis[0] *= size, basis[1] *= size * float(tuft.height) / 1000, basis[2] *= size;
            Vec3 at(float(tuft.x) * MapTuft::kCell / 65535, tuft.y, float(tuft.z) * MapTuft::kCell / 65535);
            it->instances.push_back(InstancedMesh::instance({basis, at}));
        }
        it->changed();
        Drawable::Look& look = it->change();
        look.shadow = Shadow::off;
        look.range = {
            .end = from.kind == MapGrass::Kind::tall ? 140.0f : 60.0f, .end_margin = 12, .fades = true};
        it->set_position(Vec3(from.cell.x, 0, from.cell.y) * MapTuft::kCell);
        made_->still->add(std::move(it));
    });
}

}  // namespace game
