// Stains, grime and writing on walls: the pictures of one atlas, one mesh for each square of the map.
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "game/core/settings.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

constexpr std::string_view WALL_ATLAS = "assets/realistic/textures/fx_parede.png";  // 4 x 2 pictures
constexpr float WALL_DECAL_CHUNK = 64, kSeen = 140;                                 // [m]

void add_decal(Surface& to, const MapDecal& it) {
    const Vec2 picture(float(it.picture % 4) / 4, float(it.picture / 4) / 2);
    const uint32_t first = uint32_t(to.positions.size());
    const Vec3 top = it.center + it.half_height, foot = it.center - it.half_height;
    to.positions.insert(to.positions.end(), {top - it.half_width, top + it.half_width, foot + it.half_width,
                                             foot - it.half_width});
    to.uv.insert(to.uv.end(),
                 {picture, picture + Vec2(0.25f, 0), picture + Vec2(0.25f, 0.5f), picture + Vec2(0, 0.5f)});
    to.normals.insert(to.normals.end(), 4, it.normal);
    to.add_triangle(first, first + 1, first + 2);
    to.add_triangle(first, first + 2, first + 3);
}

}  // namespace

void BuiltMap::make_decals() {
    std::map<std::pair<int, int>, Surface> cells;
    each_new(made_->decals, b.decals, [&](const MapDecal& from) {
        add_decal(
            cells[{floor_i(from.center.x / WALL_DECAL_CHUNK), floor_i(from.center.z / WALL_DECAL_CHUNK)}],
            from);
    });
    if (cells.empty() || !Files::exists(WALL_ATLAS)) return;
    auto look = std::make_shared<Material>();
    look->set("albedo_tex", GameSettings::tex(std::string(WALL_ATLAS)));
    look->set("roughness", 0.9f);
    look->set("specular", 0.2f);
    look->blend = Blend::alpha;
    for (auto& [cell, surface] : cells) {
        make_tangents(surface);
        auto it = make<MeshObject>(make_mesh(std::move(surface), "Manchas"));
        it->change().material = look;
        it->change().shadow = Shadow::off;
        it->change().range.end = kSeen;
        made_->still->add(std::move(it));
    }
}

}  // namespace game
