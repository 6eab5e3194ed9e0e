#pragma once
// Navigation mesh and pathfinding: where soldiers can walk, and the ways between places. The mesh is baked in tiles
// from the still bodies of a finished world; then any thread may ask it.
//
//     NavGeometry geometry = nav_geometry(map);                 // on the main thread
//     NavMesh mesh(bake_tiles(geometry, cell), cell);           // best in a job: it takes all workers
//     if (auto ground = mesh.closest(point)) ...
//     std::vector<Vec3> way = mesh.path(here, there);
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/files/value.h"
#include "engine/tree/object.h"

class dtNavMesh;

namespace engine {

namespace nav {
inline constexpr float TILE = 32, OFFSET = 0.37f;  // [m]: tile 0 begins at the offset
// [m]; whole cells in a tile, so that tiles of both kinds join. With coarse ones a third of all houses had no way
// upstairs, and with any coarser a quarter of the ways over hills broke off.
inline constexpr float FINE_CELL = TILE / 213, COARSE_CELL = TILE / 107;
// [m]; in steps of 0.2 ways led over edges of up to 0.6, which nobody steps up.
inline constexpr float CELL_H = 0.05f;
inline constexpr float RADIUS = 0.45f, HEIGHT = 1.8f, CLIMB = 0.4f, SLOPE = 45;  // [m], the last in degrees
inline constexpr int CORNERS = 6;                                                // of a polygon at most
// Polygons that a search visits, as many as the library counts: with a third of them half of all ways across the great
// island ended on the way.
inline constexpr int SEARCH_MAX = 65000;
IVec2 tile_of(Vec3 point);
}  // namespace nav

struct NavGeometry {
    std::vector<Vec3> corners;     // three a triangle
    std::vector<uint8_t> faces;    // of each triangle: 1 can be walked on
    struct Solid {                 // its inside counts as full, or soldiers would walk in there
        std::vector<Vec4> planes;  // normal and offset
        Aabb bounds;
    };
    std::vector<Solid> solids;
    Aabb bounds;
};
NavGeometry nav_geometry(const Object& root);  // of the still bodies on layer 1 below it

struct NavTile {  // the polygons of a tile, as they are kept in caches
    IVec2 at{0};
    Vec3 min{0}, max{0};
    std::vector<uint16_t> vertices, polygons;  // on the grid of the cells
    std::vector<uint32_t> detail;
    std::vector<float> detail_vertices;
    std::vector<uint8_t> detail_triangles;  // heights between them
    float cell = 0;                         // [m]; 0: the mesh's own
};
// The tiles in `fine` get fine cells, whatever the others have. `split_ms` gets the time that sorting the triangles took.
std::vector<NavTile> bake_tiles(const NavGeometry& geometry, float cell, std::span<const IVec2> fine = {},
                                int64_t* split_ms = nullptr);

// Tiles as a value, to be stored. What is read back is checked, and a damaged tile gives none.
Value pack_tiles(std::span<const NavTile> tiles);
std::vector<NavTile> unpack_tiles(const Value& packed);

class NavMesh {
public:
    NavMesh(std::vector<NavTile> tiles, float cell);
    ~NavMesh();
    NavMesh(const NavMesh&) = delete;

    bool empty() const { return tiles_.empty(); }
    const std::vector<NavTile>& tiles() const { return tiles_; }

    // Short ways through doorways that the mesh may have missed, open both ways. A link only counts if both of its
    // ends are near the mesh. To be added before the first path is asked for.
    struct Link {
        Vec3 from, to;
    };
    int add_links(std::span<const Link> links);  // returns how many of them count
    // Drops patches smaller than `least` [m²] that no way leads to, such as on crates and in bins, so that no bot is
    // sent there. The patch that holds `home` stays, whatever its size. To be called after add_links(), which joins
    // some patches to the rest.
    void leave_out_islands(float least, std::optional<Vec3> home = {});

    // --- from any thread -----------------------------------------------------------------------------------
    std::optional<Vec3> closest(Vec3 point) const;  // none where there is no mesh at all
    // The corners of the way, beginning with the start. It ends short of a place that can't be reached, and is empty
    // without a mesh. `lane` says how much of the free space beside each bend lies between the way and the corner, 0
    // to 1: so those who go together need not walk in one line.
    std::vector<Vec3> path(Vec3 from, Vec3 to, float lane = 0) const;
    bool reaches(Vec3 from, Vec3 to) const;  // to within 2 m

private:
    struct Queries;
    void place(size_t tile, std::span<const Link> links);
    std::vector<Vec3> search(Vec3 from, Vec3 to, int at_most, float lane) const;
    int polygons_between(Vec3 from, Vec3 to) const;  // in the tiles round both

    std::vector<NavTile> tiles_;
    float cell_;
    IVec2 first_{0};
    bool linked_ = false;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh_;
    std::unique_ptr<Queries> queries_;
};

}  // namespace engine
