// From geometry to the polygons of each tile.
#include <recastnavigation/Recast.h>
#include <recastnavigation/RecastAssert.h>

#include <algorithm>
#include <cstring>

#include "engine/base/clock.h"
#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/nav/nav.h"

namespace engine {
namespace {

constexpr float kBorder = 1.8f;  // [m] beside the radius that a tile sees of its neighbours

// Makes a deleter of a library's free function, so that whatever bake() holds is freed on an early
// return and also when GaveUp is thrown.
template <class T, void (*release)(T*)>
struct Release {
    void operator()(T* it) const { release(it); }
};
using HeightField = std::unique_ptr<rcHeightfield, Release<rcHeightfield, rcFreeHeightField>>;
using CompactField =
    std::unique_ptr<rcCompactHeightfield, Release<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using Contours = std::unique_ptr<rcContourSet, Release<rcContourSet, rcFreeContourSet>>;
using PolyMesh = std::unique_ptr<rcPolyMesh, Release<rcPolyMesh, rcFreePolyMesh>>;
using DetailMesh = std::unique_ptr<rcPolyMeshDetail, Release<rcPolyMeshDetail, rcFreePolyMeshDetail>>;

struct Share {  // of the geometry that a tile needs
    std::vector<uint32_t> triangles, solids;
};

struct Grid {
    IVec2 first{0}, size{0};  // in tiles
    // Both end tiles belong to the grid, hence the 1: bounds from tile 2 to tile 5 make a size of
    // 4.
    Grid(const Aabb& bounds)
        : first(nav::tile_of(bounds.min)), size(nav::tile_of(bounds.max) - first + IVec2(1)) {}
    size_t count() const { return size_t(size.x) * size_t(size.y); }

    // Calls visit(number) for all tiles that the box touches once they are widened.
    template <class Visit>
    void each(const Aabb& box, float margin, Visit&& visit) const {
        // Clamping keeps the numbers within the grid, but it also means that a box wholly outside
        // is still handed to the tiles at the rim. Tiles are numbered row by row, and bake_tiles()
        // turns the number back into a place, so both must change together.
        const IVec2 low = glm::clamp(nav::tile_of(box.min - margin) - first, IVec2(0), size - 1),
                    high = glm::clamp(nav::tile_of(box.max + margin) - first, IVec2(0), size - 1);
        for (int j = low.y; j <= high.y; ++j)
            for (int i = low.x; i <= high.x; ++i) visit(size_t(j) * size_t(size.x) + size_t(i));
    }
};

// Each worker sorts a part of the triangles; then the parts are joined in their order, tile by tile.
std::vector<Share> split(const NavGeometry& geometry, const Grid& grid, float margin) {
    // The bounds count * part / kParts leave no gap and no overlap: of 100 triangles the first
    // part takes 0 to 2, the last 96 to 99. Each part fills lists of its own, so no lock is
    // needed.
    constexpr size_t kParts = 32;
    const size_t count = geometry.faces.size();
    std::vector<std::vector<std::vector<uint32_t>>> parts(kParts);
    Jobs::each(kParts, [&](size_t part) {
        parts[part].resize(grid.count());
        for (size_t i = count * part / kParts; i < count * (part + 1) / kParts; ++i) {
            Aabb box;
            for (size_t k = 0; k < 3; ++k) box.add(geometry.corners[3 * i + k]);
            grid.each(box, margin, [&](size_t tile) { parts[part][tile].push_back(uint32_t(i)); });
        }
    });
    std::vector<Share> shares(grid.count());
    for (size_t i = 0; i < geometry.solids.size(); ++i)
        grid.each(geometry.solids[i].bounds, margin,
                  [&](size_t tile) { shares[tile].solids.push_back(uint32_t(i)); });
    // Joining by part, not by who finished first, keeps the triangles of a tile in ascending
    // order, so the result does not depend on the timing of the workers. Each job writes to the
    // share of its own tile alone.
    Jobs::each(grid.count(), [&](size_t tile) {
        for (const auto& part : parts)
            shares[tile].triangles.insert(shares[tile].triangles.end(), part[tile].begin(), part[tile].end());
    });
    return shares;
}

// Where a vertical line runs inside the solid.
bool inside(const NavGeometry::Solid& solid, float x, float z, float& low, float& high) {
    // Begins with the full height of the bounds; each plane that isn't upright then trims one end.
    low = solid.bounds.min.y, high = solid.bounds.max.y;
    for (const Vec4& plane : solid.planes) {
        // A point is inside where normal · point <= w, so this is what remains for plane.y * y. A
        // top with normal (0, 1, 0) and w = 3 leaves 3 and sets high to 3; a bottom with (0, -1,
        // 0) and w = -1 leaves -1 and sets low to 1.
        const float left = plane.w - plane.x * x - plane.z * z;
        // An upright plane says nothing about the height, and dividing by its y would blow up: the
        // whole line is either behind it or outside.
        if (std::abs(plane.y) < 1e-4f) {
            if (left < 0) return false;
        } else if (plane.y > 0) {
            high = std::min(high, left / plane.y);
        } else {
            low = std::max(low, left / plane.y);
        }
    }
    return low < high;
}

// Puts a solid into the field as a full, unwalkable span in each column whose centre line runs
// through it.
void fill(rcContext& context, rcHeightfield& field, const NavGeometry::Solid& solid, int climb) {
    auto cell = [&](float at, float from, int count) {
        return std::clamp(int((at - from) / field.cs), 0, count - 1);
    };
    // Spans hold heights up to 8191. Stopping at 8190 leaves room for the one cell that a span is
    // thick at least.
    auto height = [&](float y) { return std::clamp(int((y - field.bmin[1]) / field.ch), 0, 8190); };
    const int x1 = cell(solid.bounds.max.x, field.bmin[0], field.width),
              z1 = cell(solid.bounds.max.z, field.bmin[2], field.height);
    for (int z = cell(solid.bounds.min.z, field.bmin[2], field.height); z <= z1; ++z)
        for (int x = cell(solid.bounds.min.x, field.bmin[0], field.width); x <= x1; ++x) {
            float low, high;
            if (!inside(solid, field.bmin[0] + (float(x) + 0.5f) * field.cs,
                        field.bmin[2] + (float(z) + 0.5f) * field.cs, low, high))
                continue;
            // A thin slab may begin and end in the same cell: heights of 1.01 and 1.03 m above the
            // field's bottom both give 20, so the span goes from 20 to 21 rather than being empty.
            const int from = height(low), to = std::max(height(high), from + 1);
            rcAddSpan(&context, field, x, z, static_cast<unsigned short>(from),
                      static_cast<unsigned short>(to), RC_NULL_AREA, climb);
        }
}

// The rim of whatever drops deeper than one steps. Slopes are no ledges, however coarse the cells: each triangle has been
// asked how steep it is.
void leave_out_ledges(rcHeightfield& field, int height, int climb) {
    // Higher than a span can reach, so it stands for open sky, and its negative for a column
    // without ground.
    constexpr int kSky = 1 << 16;
    auto ceiling = [](const rcSpan* it) { return it ? int(it->smin) : kSky; };
    auto drops = [&](const rcSpan& here, int x, int z) {
        // Beyond the field nothing is known, so it counts as a drop. That costs no ground of the
        // tile, as it concerns the border, which gets no polygons.
        if (x < 0 || z < 0 || x >= field.width || z >= field.height) return true;
        const int floor = int(here.smax), top = ceiling(here.next);
        // The gap that both columns share must have headroom, or nobody could fall through it.
        // With the floor at 100 and the neighbour's next span beginning at 120, the 20 cells
        // between are a wall, not a drop.
        auto open = [&](int from, int to) { return std::min(top, to) - std::max(floor, from) > height; };
        const rcSpan* beside = field.spans[x + z * field.width];
        // Open space below the neighbour's lowest span, or a column with none, has no floor to
        // land on.
        if (open(-kSky, ceiling(beside))) return true;
        // With a climb of 8 and the floor at 100, a neighbour whose top is at 92 is a step, one at
        // 91 a drop, if there is headroom above it.
        for (; beside; beside = beside->next)
            if (int(beside->smax) < floor - climb && open(int(beside->smax), ceiling(beside->next)))
                return true;
        return false;
    };
    // Marks can be cleared while the scan runs, since drops() looks at heights and never at areas.
    for (int z = 0; z < field.height; ++z)
        for (int x = 0; x < field.width; ++x)
            for (rcSpan* it = field.spans[x + z * field.width]; it; it = it->next)
                if (it->area != RC_NULL_AREA && (drops(*it, x - 1, z) || drops(*it, x + 1, z) ||
                                                 drops(*it, x, z - 1) || drops(*it, x, z + 1)))
                    it->area = RC_NULL_AREA;
}

struct GaveUp {  // a tile, and why
    const char* reason;
};

// Twice the area of an outline [cells²]: negative, if it goes round as all should.
template <class Corner>
int64_t doubled_area(int corners, Corner&& corner) {
    // The shoelace sum: the square (0,0), (0,2), (2,2), (2,0) gives -8, twice its 4 cells. Whole
    // numbers keep it exact, so that covers_all_once() can compare with zero.
    int64_t sum = 0;
    for (int i = 0; i < corners; ++i) {
        const IVec2 a = corner(i), b = corner((i + 1) % corners);
        sum += int64_t(a.x) * b.y - int64_t(b.x) * a.y;
    }
    return sum;
}

// To get triangles out of a region that lies round trees, the library cuts it open toward each of them. Where two cuts
// meet in a corner it may leave a triangle out, or lay one upside down over the others.
bool covers_all_once(const rcContourSet& regions, const rcPolyMesh& mesh) {
    // Starts with the area of all outlines and takes away that of each polygon. A region of -8 cut
    // into two triangles of -4 ends at 0; with one of them missing, -4 is left.
    int64_t left = 0;
    for (int i = 0; i < regions.nconts; ++i) {
        const rcContour& it = regions.conts[i];
        left += doubled_area(it.nverts, [&](int k) { return IVec2(it.verts[4 * k], it.verts[4 * k + 2]); });
    }
    for (int i = 0; i < mesh.npolys; ++i) {
        const unsigned short* polygon = mesh.polys + 2 * i * mesh.nvp;
        // Polygons with fewer than nvp corners are padded with RC_MESH_NULL_IDX. The second half
        // of each record holds the neighbours, so the search must not run into it.
        const auto end = std::find(polygon, polygon + mesh.nvp, RC_MESH_NULL_IDX);
        const int64_t area = doubled_area(int(end - polygon), [&](int k) {
            return IVec2(mesh.verts[3 * polygon[k]], mesh.verts[3 * polygon[k] + 2]);
        });
        if (area > 0) return false;
        left -= area;
    }
    return left == 0;
}

// Large regions make the fewest polygons. Where that fails, narrow strips that lie round nothing take their place.
PolyMesh cut_into_polygons(rcContext& context, rcCompactHeightfield& field, int border) {
    constexpr float kEdgeError = 1;  // cells
    // Contours and mesh are made anew for each try, so that nothing of a failed one gets into the
    // next.
    for (const bool strips : {false, true}) {
        Contours regions(rcAllocContourSet());
        PolyMesh mesh(rcAllocPolyMesh());
        if ((strips ? rcBuildRegionsMonotone(&context, field, border, 0, 0)
                    : rcBuildLayerRegions(&context, field, border, 1)) &&
            rcBuildContours(&context, field, kEdgeError, 0, *regions) &&
            rcBuildPolyMesh(&context, *regions, nav::CORNERS, *mesh) && covers_all_once(*regions, *mesh))
            return mesh;
    }
    throw GaveUp{"its regions make no polygons"};
}

// The tile must own its data, as the library's arrays are freed when bake() returns.
template <class T>
std::vector<T> copied(const T* from, int count) {
    return {from, from + count};
}

// Draws the geometry into a field of height spans, strikes out where nobody can stand, and cuts
// the rest into polygons with heights. Wherever it returns early the tile has no polygons, which
// is how bake_tiles() knows to drop it.
NavTile bake(const NavGeometry& geometry, const Share& share, IVec2 at, float cell) {
    NavTile tile;
    tile.at = at;
    tile.cell = cell;
    rcContext context(false);
    // Height and radius are rounded up so that nobody gets stuck, the climb down; the 0.01 keeps a
    // quotient just under 8 from becoming 7. With fine cells this makes 36 and 8 cells of height
    // and climb, a radius of 3, a border of 15 and 213 + 30 cells a side.
    const int height = int(std::ceil(nav::HEIGHT / nav::CELL_H)),
              climb = int(nav::CLIMB / nav::CELL_H + 0.01f), radius = int(std::ceil(nav::RADIUS / cell)),
              border = int(std::ceil((nav::RADIUS + kBorder) / cell)),
              cells = int(std::round(nav::TILE / cell)) + 2 * border;
    const float edge = float(border) * cell;
    const float low[] = {nav::TILE * float(at.x) + nav::OFFSET - edge, geometry.bounds.min.y - 1,
                         nav::TILE * float(at.y) + nav::OFFSET - edge};
    const float high[] = {low[0] + float(cells) * cell, geometry.bounds.max.y + 3,
                          low[2] + float(cells) * cell};

    HeightField field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *field, cells, cells, low, high, cell, nav::CELL_H)) return tile;
    for (uint32_t i : share.triangles) {
        const Vec3* corner = &geometry.corners[3 * i];
        rcRasterizeTriangle(&context, &corner[0].x, &corner[1].x, &corner[2].x,
                            geometry.faces[i] ? RC_WALKABLE_AREA : RC_NULL_AREA, *field, climb);
    }
    // Must follow the triangles: a floor buried deeper than the climb loses its mark to the solid
    // laid over it. The other way round, the floor would make the top of the solid walkable.
    for (uint32_t i : share.solids) fill(context, *field, geometry.solids[i], climb);
    // This one gives marks back, to low obstacles such as kerbs, so it runs before the two that
    // take them away.
    rcFilterLowHangingWalkableObstacles(&context, climb, *field);
    const int too_low = height - 1;  // these two want more than what they are given
    leave_out_ledges(*field, too_low, climb);
    rcFilterWalkableLowHeightSpans(&context, too_low, *field);

    CompactField compact(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&context, height, climb, *field, *compact)) return tile;
    field.reset();
    // Draws the ground in by a soldier's radius, so that a way can be planned for a mere point.
    // The border lets walls of the neighbouring tiles count too; without it the ground would not
    // meet at the seams.
    if (!rcErodeWalkableArea(&context, radius, *compact)) return tile;
    const PolyMesh mesh = cut_into_polygons(context, *compact, border);
    DetailMesh detail(rcAllocPolyMeshDetail());
    constexpr float kHeightError = 0.2f;  // [m]
    if (mesh->npolys == 0 ||
        !rcBuildPolyMeshDetail(&context, *mesh, *compact, 6 * cell, kHeightError, *detail))
        return tile;

    // The library has already taken the border off these bounds, so they are those of the tile
    // itself.
    tile.min = {mesh->bmin[0], mesh->bmin[1], mesh->bmin[2]};
    tile.max = {mesh->bmax[0], mesh->bmax[1], mesh->bmax[2]};
    tile.vertices = copied(mesh->verts, 3 * mesh->nverts);
    // The stride holds because cut_into_polygons() builds with the same CORNERS: that many
    // corners, then as many neighbours.
    tile.polygons = copied(mesh->polys, 2 * nav::CORNERS * mesh->npolys);
    tile.detail = copied(detail->meshes, 4 * detail->nmeshes);
    tile.detail_vertices = copied(detail->verts, 3 * detail->nverts);
    tile.detail_triangles = copied(detail->tris, 4 * detail->ntris);
    return tile;
}

// The library ends the program where a check of its own fails. Bots do without a tile rather than all without the match.
void give_up_tiles_alone() {
#ifndef _WIN32  // where it is built without such checks
    // The handler is one for the whole process, so it is set before the jobs start. What it throws
    // passes through the library up to bake_or_leave_out().
    rcAssertFailSetCustom([](const char* check, const char*, int) { throw GaveUp{check}; });
#endif
}

NavTile bake_or_leave_out(const NavGeometry& geometry, const Share& share, IVec2 at, float cell) {
    try {
        return bake(geometry, share, at, cell);
    } catch (const GaveUp& it) {
        complain("No ways in tile {}, {}: {}", at.x, at.y, it.reason);
        return {};
    }
}

}  // namespace

// Rounds down, not toward zero, or the tiles on both sides of the offset would fall together: x =
// 0 lies in tile -1, x = 40 in tile 1. The y of the result is the world's z.
IVec2 nav::tile_of(Vec3 point) {
    return {floor_i((point.x - OFFSET) / TILE), floor_i((point.z - OFFSET) / TILE)};
}

std::vector<NavTile> bake_tiles(const NavGeometry& geometry, float cell, std::span<const IVec2> fine,
                                int64_t* split_ms) {
    if (geometry.faces.empty()) return {};
    const int64_t began = Clock::milliseconds();
    const Grid grid(geometry.bounds);
    // The margin must cover the border of a tile, which is rounded up to whole cells; three cells
    // more than the bare distance are enough for that.
    const std::vector<Share> shares = split(geometry, grid, nav::RADIUS + kBorder + 3 * cell);
    if (split_ms) *split_ms = Clock::milliseconds() - began;
    std::vector<NavTile> tiles(grid.count());
    give_up_tiles_alone();
    Jobs::each(tiles.size(), [&](size_t i) {
        // Undoes the numbering of Grid::each(): in a grid 3 wide, number 7 is column 1 of row 2.
        const IVec2 at = grid.first + IVec2(int(i) % grid.size.x, int(i) / grid.size.x);
        if (shares[i].triangles.empty()) return;
        const bool is_fine = std::ranges::find(fine, at) != fine.end();
        tiles[i] = bake_or_leave_out(geometry, shares[i], at, is_fine ? nav::FINE_CELL : cell);
    });
    // Waits until all jobs are done, as they write to their tiles by index. Tiles without ground
    // and those given up go here.
    std::erase_if(tiles, [](const NavTile& tile) { return tile.polygons.empty(); });
    return tiles;
}

}  // namespace engine
