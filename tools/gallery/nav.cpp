// The navigation mesh laid over a world: where soldiers can walk, tile by tile.
#include "engine/nav/nav.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"
#include "tools/worlds/world.h"

namespace {

using namespace engine;

// Builds a world, bakes a navigation mesh from it, lays that over the scene in tinted tiles and
// prints times and counts. mesh_of turns the triangles of a tile into a surface, show adds one
// such surface for each tile, and draw_way puts a line of boxes along a path. The page works in a
// fixed order: build the world, read its geometry, bake, add the links, then ask for ways. The
// tiles and lines are added only after the geometry is read, so they do not become part of what is
// baked.
MeshPtr mesh_of(const NavTile& tile) {
    Surface surface;
    // The vertices are read as Vec3 packed one after another, so the layout of the array has to
    // match that.
    const auto* at = reinterpret_cast<const Vec3*>(tile.detail_vertices.data());
    // Each part of a tile takes four numbers, of which three are used: the first vertex, the first
    // triangle and the count of triangles. A part {10, 5, 6, 2} covers triangles 6 and 7, with
    // corners counted from vertex 10. An incomplete part at the end is passed over.
    for (size_t i = 0; i + 3 < tile.detail.size(); i += 4)
        for (uint32_t t = tile.detail[i + 2]; t < tile.detail[i + 2] + tile.detail[i + 3]; ++t) {
            for (size_t k = 0; k < 3; ++k) {
                // A triangle takes four entries, the first three being its corners, so triangle 6
                // starts at entry 24. The small lift keeps the tile from lying in the same plane
                // as the ground.
                surface.positions.push_back(at[tile.detail[i] + tile.detail_triangles[4 * t + k]] +
                                            Vec3(0, 0.06f, 0));
                surface.normals.push_back(kUp);
                surface.uv.emplace_back(0);
            }
            // Corners are not shared between triangles, so the three just added are the last
            // three: 0, 1 and 2 for the first triangle.
            const auto last = uint32_t(surface.positions.size());
            surface.add_triangle(last - 3, last - 2, last - 1);
        }
    return make_mesh(std::move(surface));
}

void show(Placed& root, const NavMesh& mesh) {
    for (const NavTile& tile : mesh.tiles()) {
        auto look = std::make_shared<Material>();
        look->blend = Blend::alpha;
        look->unshaded = look->two_sided = true;
        // Neighbouring tiles differ in the parity of x + y, which gives a chequered pattern. An
        // odd negative sum leaves -1, which counts as true as well.
        look->set("albedo_color",
                  (tile.at.x + tile.at.y) % 2 ? Color{0.1f, 0.6f, 1, 0.45f} : Color{0.1f, 0.9f, 0.5f, 0.45f});
        MeshObject& it = root.add<MeshObject>(mesh_of(tile));
        it.change().material = look;
        it.change().shadow = Shadow::off;
    }
}

// A thick line over the corners of a way.
void draw_way(Placed& root, const std::vector<Vec3>& way, Color color) {
    const MaterialPtr look = make_material(color);
    look->unshaded = true;
    // Starts at the second corner, so a way with no corner or a single one draws nothing.
    for (size_t i = 1; i < way.size(); ++i) {
        const Vec3 along = way[i] - way[i - 1];
        // The box is as long in z as the step and is then turned along it and centred between both
        // corners. A step from z = 0 to 4 gives a box 4 long at z = 2.
        MeshObject& piece = root.add<MeshObject>(make_mesh(box_surface({0.15f, 0.15f, glm::length(along)})));
        piece.change().material = look;
        piece.set_local({looking_along(normalise(along)), 0.5f * (way[i] + way[i - 1]) + Vec3(0, 0.4f, 0)});
    }
}

}  // namespace

GALLERY("nav", "Where soldiers can walk in the street of forty houses, and some ways") {
    using namespace game;
    const TestWorld* world = TestWorld::first();
    while (world && std::string_view(world->name) != "street") world = world->next;
    // The search ends in null when no world has that name, and the page then stays empty.
    if (!world) return;
    MapBuilder b(world->seed);
    BuiltMap map(root, b);
    map.setup_environment();
    world->build(b, {b, {}});
    map.flush();
    const int64_t began = Clock::microseconds();
    const NavGeometry geometry = nav_geometry(root);
    const int64_t read = Clock::microseconds();
    NavMesh mesh(bake_tiles(geometry, nav::FINE_CELL), nav::FINE_CELL);
    std::vector<NavMesh::Link> links;
    for (const NavLink& it : b.nav_links) links.push_back({it.from, it.to});
    mesh.add_links(links);
    const int64_t baked = Clock::microseconds();
    show(root, mesh);
    constexpr int kWays = 300;
    for (int i = 0; i < kWays; ++i) {
        // The two ends run through 40 and 37 places. These share no factor, so no pair comes twice
        // within 300 ways. For i = 40 the start is back at -20 while the end is at 17.
        const auto way = mesh.path({-150, 0, float(i % 40) - 20}, {150, 0, 20 - float(i % 37)});
        if (i < 3) draw_way(root, way, {1, 0.3f, 0.1f, 1});
    }
    const int64_t asked = Clock::microseconds();
    // Into every storey of the first houses.
    int reached = 0, rooms = 0;
    for (const RoomSpot& room : b.room_spots) {
        ++rooms;
        // The answer is added as 0 or 1, so the sum counts the rooms that can be reached.
        reached += mesh.reaches({-150, 0, 0}, room.floor);
    }
    fmt::print(
        "{} triangles, {} tiles: read in {} ms, baked in {} ms, a way of 300 m takes {} us, {} of {} rooms "
        "are reached\n",
        geometry.faces.size(), mesh.tiles().size(), (read - began) / 1000, (baked - read) / 1000,
        (asked - baked) / kWays, reached, rooms);
    gallery::look_from(root, {-60, 30, 34}, {-35, 0, 0});
}
