// The tiles as one mesh, and the questions that it answers.
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "engine/base/log.h"
#include "engine/nav/nav.h"

namespace engine {
namespace {

// The number of tiles decides how the bits are shared out. In a 32-bit dtPolyRef 10 bits remain
// for the salt that tells a replaced tile from its successor, and Detour's init() refuses fewer.
constexpr int kReferenceBits = 22;                      // for a tile's number and a polygon's in it
constexpr float kLinkRadius = 1.6f, kLinkReach = 2.2f;  // [m]: of a link's ends; from them to the mesh

// The shoelace formula over x and z; y is skipped. The sign depends on the winding, hence the
// abs() at the end. A square of 2 by 2 sums to 8 and gives 4.
float area(const dtMeshTile& tile, const dtPoly& polygon) {  // [m²] from above
    float twice = 0;
    for (size_t i = 0; i < polygon.vertCount; ++i) {
        const float* a = &tile.verts[3 * size_t(polygon.verts[i])];
        const float* b = &tile.verts[3 * size_t(polygon.verts[(i + 1) % polygon.vertCount])];
        twice += a[0] * b[2] - b[0] * a[2];
    }
    return std::abs(twice) / 2;
}

}  // namespace

// Every thread searches with an object of its own; they are kept for the next one.
struct NavMesh::Queries {
    explicit Queries(const dtNavMesh& mesh) : mesh(mesh) {}
    // Frees only what has been given back, so every Lent must be gone before this object is.
    ~Queries() {
        for (dtNavMeshQuery* it : free) dtFreeNavMeshQuery(it);
    }
    // Borrows a query for the length of a scope and hands it back on every way out, early returns
    // included.
    struct Lent {
        Queries& from;
        dtNavMeshQuery* it;
        explicit Lent(Queries& from) : from(from), it(from.take()) {}
        ~Lent() {
            std::lock_guard lock(from.mutex);
            from.free.push_back(it);
        }
        dtNavMeshQuery* operator->() const { return it; }
        dtNavMeshQuery& operator*() const { return *it; }
    };
    dtNavMeshQuery* take() {
        {
            std::lock_guard lock(mutex);
            if (!free.empty()) {
                dtNavMeshQuery* it = free.back();
                free.pop_back();
                return it;
            }
        }
        // Outside the lock: setting up a query with room for SEARCH_MAX nodes is slow, and other
        // threads need not wait for it.
        dtNavMeshQuery* it = dtAllocNavMeshQuery();
        it->init(&mesh, nav::SEARCH_MAX);
        return it;
    }
    // The nearest polygon of all: the box grows until it holds one, and then as far as that lies away, since nothing
    // outside can be nearer. Far out at sea a larger one would hold half the map.
    struct Place {
        dtPolyRef polygon = 0;
        Vec3 point{0};
    };
    Place nearest(Lent& query, Vec3 point) const {
        constexpr float kFirst = 2, kLast = 8192;  // [m]
        Place best;
        const auto look = [&](float reach) {
            query->findNearestPoly(&point.x, &Vec3(reach)[0], &filter, &best.polygon, &best.point.x);
            return best.polygon != 0;
        };
        // The reach doubles from 2 to 8192; if even the last box is empty, the polygon stays 0 and
        // callers take that for "no mesh".
        float reach = kFirst;
        while (!look(reach) && reach < kLast) reach *= 2;
        // A box reaches farther at its corners than at its sides. With a reach of 2, a hit in the
        // corner may lie 3.2 away while a polygon straight ahead at 2.5 was left out; the second
        // look, at 3.3, finds it.
        if (const float away = glm::distance(best.point, point); best.polygon && away > reach)
            look(away + 0.1f);
        return best;
    }

    const dtNavMesh& mesh;
    dtQueryFilter filter;
    std::mutex mutex;
    std::vector<dtNavMeshQuery*> free;
};

NavMesh::NavMesh(std::vector<NavTile> tiles, float cell)
    : tiles_(std::move(tiles)), cell_(cell), mesh_(dtAllocNavMesh(), dtFreeNavMesh) {
    // Keeps a reference to the mesh, which is not initialised yet; that is enough, as queries are
    // only made when the first question comes. Without tiles, or if init() fails, tiles_ is empty
    // and the questions answer with nothing.
    queries_ = std::make_unique<Queries>(*mesh_);
    if (tiles_.empty()) return;
    Aabb bounds;
    first_ = tiles_.front().at;
    for (const NavTile& tile : tiles_) {
        // The lowest tile number on each axis becomes Detour's tile 0: with tiles from -3 to 4, -3
        // turns into 0 and 4 into 7. The origin below and the tileX and tileY in place() must both
        // start from it.
        first_ = glm::min(first_, tile.at);
        bounds.add({tile.min, tile.max});
    }
    dtNavMeshParams params{};
    params.orig[0] = nav::TILE * float(first_.x) + nav::OFFSET;
    params.orig[1] = bounds.min.y;
    params.orig[2] = nav::TILE * float(first_.y) + nav::OFFSET;
    params.tileWidth = params.tileHeight = nav::TILE;
    // The smallest power of two that holds all tiles, and at least two: 100 tiles take 7 bits, so
    // there is room for 128 tiles of up to 32768 polygons each.
    int bits = 1;
    while ((size_t(1) << bits) < tiles_.size()) ++bits;
    params.maxTiles = 1 << bits;
    params.maxPolys = 1 << (kReferenceBits - bits);
    if (dtStatusFailed(mesh_->init(&params))) {
        tiles_.clear();
        return;
    }
    for (size_t i = 0; i < tiles_.size(); ++i) place(i, {});
}

NavMesh::~NavMesh() = default;

// A tile's links are part of it, so that it is made anew with them.
void NavMesh::place(size_t number, std::span<const Link> links) {
    // Changes the mesh, while the mutex of the queries guards only their list: no other thread may
    // search meanwhile. The new tile has all its flags at 1 again, so whatever leave_out_islands()
    // closed in it is open once more.
    const NavTile& tile = tiles_[number];
    // A polygon takes 2 * CORNERS numbers: first its vertices, then the neighbour beyond each
    // edge.
    const size_t polygons = tile.polygons.size() / (2 * nav::CORNERS);
    // The default filter lets a polygon pass if any of its flags is set, so 1 means open and 0
    // closed.
    std::vector<uint16_t> flags(polygons, 1);
    std::vector<uint8_t> areas(polygons, 0);
    std::vector<float> radii(links.size(), kLinkRadius);
    std::vector<uint16_t> link_flags(links.size(), 1);
    std::vector<uint8_t> link_areas(links.size(), 0), directions(links.size(), DT_OFFMESH_CON_BIDIR);
    std::vector<unsigned> ids(links.size(), 0);

    dtNavMeshCreateParams params{};
    params.verts = tile.vertices.data();
    params.vertCount = int(tile.vertices.size() / 3);
    params.polys = tile.polygons.data();
    params.polyFlags = flags.data();
    params.polyAreas = areas.data();
    params.polyCount = int(polygons);
    params.nvp = nav::CORNERS;
    params.detailMeshes = tile.detail.data();
    params.detailVerts = tile.detail_vertices.data();
    params.detailVertsCount = int(tile.detail_vertices.size() / 3);
    params.detailTris = tile.detail_triangles.data();
    params.detailTriCount = int(tile.detail_triangles.size() / 4);
    // Detour reads six floats for each link, from and then to, straight out of the span;
    // add_links() asserts that a Link is just that. front() of an empty span is not allowed, hence
    // the nullptr.
    params.offMeshConVerts = links.empty() ? nullptr : &links.front().from.x;
    params.offMeshConRad = radii.data();
    params.offMeshConFlags = link_flags.data();
    params.offMeshConAreas = link_areas.data();
    params.offMeshConDir = directions.data();
    params.offMeshConUserID = ids.data();
    params.offMeshConCount = int(links.size());
    params.tileX = tile.at.x - first_.x;
    params.tileY = tile.at.y - first_.y;
    for (int i = 0; i < 3; ++i) params.bmin[i] = tile.min[i], params.bmax[i] = tile.max[i];
    params.walkableHeight = nav::HEIGHT;
    params.walkableRadius = nav::RADIUS;
    params.walkableClimb = nav::CLIMB;
    // A tile without a cell size of its own, marked by 0, takes that of the mesh.
    params.cs = tile.cell > 0 ? tile.cell : cell_;
    params.ch = nav::CELL_H;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    // Returns before the old tile is touched, so that one stays if no data can be made.
    if (!dtCreateNavMeshData(&params, &data, &size)) return;
    // The old tile has to go first, because addTile() refuses a place that is taken.
    if (const dtTileRef old = mesh_->getTileRefAt(params.tileX, params.tileY, 0))
        mesh_->removeTile(old, nullptr, nullptr);
    // With DT_TILE_FREE_DATA the mesh owns the data, but only once addTile() has succeeded; after
    // a failure it is still ours to free.
    if (dtStatusFailed(mesh_->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
        dtFree(data);
        complain("No ways on the ground round {:.0f}, {:.0f}: {} polygons are too many", tile.min.x,
                 tile.min.z, polygons);
    }
}

int NavMesh::add_links(std::span<const Link> links) {
    static_assert(sizeof(Link) == 6 * sizeof(float));
    // Links are gathered by tile first, since place() replaces all links of a tile: placing them
    // one by one would leave only the last. For the same reason a second call drops the earlier
    // links of each tile that it touches.
    std::vector<std::vector<Link>> of_tile(tiles_.size());
    int count = 0;
    for (const Link& link : links) {
        const auto from = closest(link.from), to = closest(link.to);
        if (!from || !to || glm::distance(*from, link.from) > kLinkReach ||
            glm::distance(*to, link.to) > kLinkReach)
            continue;
        // Detour keeps a link in the tile where it starts, so the start alone decides. The ends
        // stored are those on the mesh, not those asked for.
        const auto tile = std::ranges::find(tiles_, nav::tile_of(*from), &NavTile::at);
        if (tile == tiles_.end()) continue;
        of_tile[size_t(tile - tiles_.begin())].push_back({*from, *to});
        ++count;
    }
    for (size_t i = 0; i < tiles_.size(); ++i)
        if (!of_tile[i].empty()) place(i, of_tile[i]);
    // Tells path() that a way may run through a link far from the straight line, which makes a
    // second search worthwhile.
    linked_ = count > 0;
    return count;
}

// Floods the mesh from each polygon not yet seen and closes the islands smaller than least, in m²,
// except the one at home. Links join islands and place() opens a tile again, so this belongs after
// add_links().
void NavMesh::leave_out_islands(float least, std::optional<Vec3> home) {
    if (tiles_.empty()) return;
    const dtNavMesh& mesh = *mesh_;
    dtPolyRef at_home = 0;
    if (home) {
        Queries::Lent query(*queries_);
        at_home = queries_->nearest(query, *home).polygon;
    }
    // By tile and by polygon in it. Slots without a tile have no header; their lists stay empty
    // and the loops below pass them by.
    std::vector<std::vector<bool>> seen(size_t(mesh.getMaxTiles()));
    for (size_t i = 0; i < seen.size(); ++i)
        if (const dtMeshTile* tile = mesh.getTile(int(i)); tile->header)
            seen[i].resize(size_t(tile->header->polyCount));
    std::vector<dtPolyRef> island;
    auto reach = [&](dtPolyRef polygon) {
        const size_t tile = mesh.decodePolyIdTile(polygon), number = mesh.decodePolyIdPoly(polygon);
        if (!seen[tile][number]) seen[tile][number] = true, island.push_back(polygon);
    };
    for (size_t i = 0; i < seen.size(); ++i)
        for (size_t first = 0; first < seen[i].size(); ++first) {
            // A polygon seen earlier adds nothing, so its island stays empty and the steps below
            // do nothing.
            island.clear();
            reach(mesh.getPolyRefBase(mesh.getTile(int(i))) | dtPolyRef(first));
            float size = 0;
            // The island is also the queue: reach() appends to it during the loop, so it is walked
            // by index, as growth would invalidate iterators.
            for (size_t k = 0; k < island.size(); ++k) {
                const dtMeshTile* tile = nullptr;
                const dtPoly* polygon = nullptr;
                mesh.getTileAndPolyByRefUnsafe(island[k], &tile, &polygon);
                // Links are polygons too, but of two corners and without area. They are followed
                // but not counted.
                if (polygon->getType() == DT_POLYTYPE_GROUND) size += area(*tile, *polygon);
                for (unsigned link = polygon->firstLink; link != DT_NULL_LINK; link = tile->links[link].next)
                    if (tile->links[link].ref) reach(tile->links[link].ref);
            }
            // at_home is 0 without a home, and no polygon has that reference, so then size alone
            // decides.
            if (size < least && std::ranges::find(island, at_home) == island.end())
                for (dtPolyRef polygon : island) mesh_->setPolyFlags(polygon, 0);
        }
}

// --- questions ---------------------------------------------------------------------------------------------

std::optional<Vec3> NavMesh::closest(Vec3 point) const {
    if (tiles_.empty() || !somewhere(point)) return {};
    Queries::Lent query(*queries_);
    const Queries::Place place = queries_->nearest(query, point);
    if (!place.polygon) return {};
    return place.point;
}

// How many steps a search may take: the polygons in the tiles round both points. From tile (3, 5)
// to (6, 4) these are the tiles (1, 2) to (8, 7). A goal that cannot be reached then costs a look
// at the neighbourhood, not at the whole map.
int NavMesh::polygons_between(Vec3 from, Vec3 to) const {
    constexpr int kRound = 2;  // tiles on each side
    const IVec2 a = nav::tile_of(from), b = nav::tile_of(to);
    const IVec2 low = glm::min(a, b) - kRound, high = glm::max(a, b) + kRound;
    size_t count = 0;
    for (const NavTile& tile : tiles_)
        if (glm::all(glm::greaterThanEqual(tile.at, low)) && glm::all(glm::lessThanEqual(tile.at, high)))
            count += tile.polygons.size() / (2 * nav::CORNERS);
    return int(std::min(count, size_t(nav::SEARCH_MAX)));
}

std::vector<Vec3> NavMesh::path(Vec3 from, Vec3 to, float lane) const {
    if (tiles_.empty() || !somewhere(from) || !somewhere(to)) return {};
    // If the steps run out or the goal is cut off, this way ends early, as near as the search
    // came; callers must look at its last corner.
    std::vector<Vec3> way = search(from, to, polygons_between(from, to), lane);
    constexpr float kMissed = 3, kOtherFloor = 1.5f;  // [m]
    if (linked_ && (way.empty() || flat_distance(way.back(), to) > kMissed ||
                    std::abs(way.back().y - to.y) > kOtherFloor))
        way = search(from, to, nav::SEARCH_MAX, lane);  // the way may lead round through a far door
    return way;
}

namespace {

struct Spot {
    dtPolyRef polygon = 0;
    Vec3 point{0};
};

// Straight on over the mesh, as far as it goes that way.
Spot straight_on(const dtNavMeshQuery& query, const dtQueryFilter& filter, const Spot& from, Vec3 to) {
    // Polygons that one ray may cross; the last one is needed, as it holds the end.
    constexpr int kMost = 256;
    dtPolyRef polygons[kMost];
    float share = 0;
    Vec3 normal;
    int count = 0;
    query.raycast(from.polygon, &from.point.x, &to.x, &filter, &share, &normal.x, polygons, &count, kMost);
    if (count == 0) return from;
    // Detour gives a huge share when nothing stopped the ray, hence the min(). A wall after a
    // quarter of 8 m gives 0.25 and an end 2 m away.
    Spot end{polygons[count - 1], lerp(from.point, to, std::min(share, 1.0f))};
    // The ray runs in the plan only, so the height between the two points is a guess until the
    // polygon gives the real one.
    query.getPolyHeight(end.polygon, &end.point.x, &end.point.y);
    return end;
}

bool leads_to(const dtNavMeshQuery& query, const dtQueryFilter& filter, const Spot& from, Vec3 to) {
    constexpr float kThere = 0.1f, kSameFloor = 1;  // [m]
    const Vec3 end = straight_on(query, filter, from, to).point;
    // The ray ignores height and may end right above or below the goal, on another floor; so
    // height is compared as well.
    return flat_distance(end, to) < kThere && std::abs(end.y - to.y) < kSameFloor;
}

// Each corner touches what the way leads round; now it keeps off it.
void widen(const dtNavMeshQuery& query, const dtQueryFilter& filter, std::vector<Vec3>& corners,
           const std::vector<dtPolyRef>& polygons, float lane) {
    constexpr float kWide = 4, kShare = 0.85f;  // [m] that count; nobody walks along the other wall
    Spot before{polygons.front(), corners.front()};
    Vec3 last = corners.front();  // where it was
    // The first and last corners stay, as they are where the walker starts and wants to go. Detour
    // also gives the last one no polygon, so it could not start a ray.
    for (size_t i = 1; i + 1 < corners.size(); ++i) {
        const Spot here{polygons[i], corners[i]};
        const Vec3 next = corners[i + 1];
        // The way in minus the way out points away from the inside of the bend: going +x and then
        // +z gives (1, 0, -1). It is taken from the corners before they moved, so one shift does
        // not turn the next.
        const Vec3 outward =
            normalise(normalise(flat(here.point - last)) - normalise(flat(next - here.point)));
        const Vec3 edge = straight_on(query, filter, here, here.point + outward * kWide).point;
        // With lane at 0.5 and 2 m of room the corner moves 0.85 * 0.5 * 2 = 0.85 m out.
        const Spot wide = straight_on(query, filter, here, lerp(here.point, edge, kShare * lane));
        // It moves only if it can still be reached from the corner before, which may have moved,
        // and the next can be reached from it. If the next one then stays put, this leg has
        // already been tested, so the way never cuts through a wall.
        const bool open = leads_to(query, filter, before, wide.point) && leads_to(query, filter, wide, next);
        last = here.point;
        before = open ? wide : here;
        corners[i] = before.point;
    }
}

}  // namespace

std::vector<Vec3> NavMesh::search(Vec3 from, Vec3 to, int at_most, float lane) const {
    constexpr int kLongest = 8192, kMostCorners = 2048;
    Queries::Lent query(*queries_);
    const Queries::Place start = queries_->nearest(query, from);
    Queries::Place end = queries_->nearest(query, to);
    if (!start.polygon || !end.polygon) return {};
    std::vector<dtPolyRef> polygons(kLongest);
    int count = 0;
    // The sliced search is used for its limit on steps; it still runs to its end within this call.
    if (dtStatusFailed(query->initSlicedFindPath(start.polygon, end.polygon, &start.point.x, &end.point.x,
                                                 &queries_->filter)))
        return {};
    query->updateSlicedFindPath(at_most, nullptr);
    // If the goal was not reached, this gives the polygons up to the one that came nearest to it.
    query->finalizeSlicedFindPath(polygons.data(), &count, kLongest);
    if (count == 0) return {};
    // A way that falls short must end on its own last polygon. Its last corner then shows how far
    // it got, which path() and reaches() measure.
    if (polygons[size_t(count) - 1] != end.polygon) {
        const Vec3 wished = end.point;
        query->closestPointOnPoly(polygons[size_t(count) - 1], &wished.x, &end.point.x, nullptr);
    }
    std::vector<Vec3> corners(kMostCorners);
    std::vector<dtPolyRef> entered(kMostCorners);  // at each corner
    // count goes in as the number of polygons and comes out as the number of corners.
    query->findStraightPath(&start.point.x, &end.point.x, polygons.data(), count, &corners.front().x, nullptr,
                            entered.data(), &count, kMostCorners);
    corners.resize(size_t(count));
    if (lane > 0) widen(*query, queries_->filter, corners, entered, lane);
    return corners;
}

// A non-empty way is not enough, because a search that fails still returns the part it found.
bool NavMesh::reaches(Vec3 from, Vec3 to) const {
    constexpr float kNear = 2;  // [m]
    const std::vector<Vec3> way = path(from, to);
    return !way.empty() && glm::distance(way.back(), to) < kNear;
}

// --- tiles in caches ---------------------------------------------------------------------------------------

namespace {

template <class T>
Value packed(const std::vector<T>& from) {
    // The elements go in as they lie in memory, with the byte order of this machine.
    const auto* bytes = reinterpret_cast<const std::byte*>(from.data());
    return Bytes(bytes, bytes + from.size() * sizeof(T));
}

template <class T>
std::vector<T> unpacked(const Value& from) {
    const Bytes* bytes = from.as<Bytes>();
    // The wrong type or a broken length gives an empty list, which sound() refuses for each of the
    // lists in a tile.
    if (!bytes || bytes->size() % sizeof(T)) return {};
    std::vector<T> it(bytes->size() / sizeof(T));
    if (!it.empty()) std::memcpy(it.data(), bytes->data(), bytes->size());
    return it;
}

// Nothing in it may lead outside its own lists.
float cell_of(const Value& value) {
    const double* cell = value.as<double>();
    // -1 stands for a missing number and makes sound() refuse the tile, while 0 is valid and means
    // the cell size of the mesh.
    return cell ? float(*cell) : -1;
}

// Checks each number that Detour would use as an index, since it does not check them itself.
bool sound(const NavTile& tile) {
    constexpr uint16_t kNone = 0xffff, kOutside = 0x8000;
    const size_t vertices = tile.vertices.size() / 3, polygons = tile.polygons.size() / (2 * nav::CORNERS),
                 heights = tile.detail_vertices.size() / 3, triangles = tile.detail_triangles.size() / 4;
    // !(cell >= 0) rather than cell < 0, so that NaN is refused too.
    if (vertices < 3 || tile.vertices.size() % 3 || polygons == 0 ||
        tile.polygons.size() % (2 * nav::CORNERS) || tile.detail.size() != 4 * polygons ||
        tile.detail_vertices.size() % 3 || tile.detail_triangles.size() % 4 || !(tile.cell >= 0) ||
        tile.cell > 1 || !somewhere(tile.min) || !somewhere(tile.max))
        return false;
    for (size_t i = 0; i < polygons; ++i) {
        const uint16_t* polygon = &tile.polygons[2 * nav::CORNERS * i];
        size_t corners = 0;
        while (corners < nav::CORNERS && polygon[corners] != kNone) ++corners;
        if (corners < 3) return false;
        for (size_t k = 0; k < corners; ++k) {
            const uint16_t beyond = polygon[nav::CORNERS + k];
            // Numbers from 0x8000 up mark an edge without a neighbour in this tile and are no
            // index. With 10 polygons 9 passes, 10 is refused and 0x8002 passes.
            if (polygon[k] >= vertices || (beyond < kOutside && beyond >= polygons)) return false;
        }
        const uint32_t* detail = &tile.detail[4 * i];
        // The four numbers are first vertex, vertex count, first triangle and triangle count. The
        // polygon's own corners come first among its vertices, so there cannot be fewer. The sums
        // are made in size_t, since two 32-bit numbers could wrap round.
        if (detail[1] < corners || detail[3] == 0 || size_t(detail[0]) + detail[1] > heights ||
            size_t(detail[2]) + detail[3] > triangles)
            return false;
        for (size_t t = detail[2]; t < size_t(detail[2]) + detail[3]; ++t)
            for (size_t k = 0; k < 3; ++k)
                if (tile.detail_triangles[4 * t + k] >= detail[1]) return false;
    }
    return std::ranges::all_of(tile.detail_vertices, [](float v) { return std::isfinite(v); });
}

}  // namespace

Value pack_tiles(std::span<const NavTile> tiles) {
    List list;
    // unpack_tiles() reads these nine entries by position, so both must change together.
    for (const NavTile& tile : tiles)
        list.emplace_back(List{tile.at, tile.min, tile.max, packed(tile.vertices), packed(tile.polygons),
                               packed(tile.detail), packed(tile.detail_vertices),
                               packed(tile.detail_triangles), double(tile.cell)});
    return list;
}

std::vector<NavTile> unpack_tiles(const Value& from) {
    std::vector<NavTile> tiles;
    for (const Value& entry : from.list()) {
        const List& it = entry.list();
        if (it.size() != 9 || !it[0].as<IVec2>() || !it[1].as<Vec3>() || !it[2].as<Vec3>()) return {};
        tiles.push_back({*it[0].as<IVec2>(), *it[1].as<Vec3>(), *it[2].as<Vec3>(), unpacked<uint16_t>(it[3]),
                         unpacked<uint16_t>(it[4]), unpacked<uint32_t>(it[5]), unpacked<float>(it[6]),
                         unpacked<uint8_t>(it[7]), cell_of(it[8])});
        // One bad tile discards them all: the caller gets either every tile or none.
        if (!sound(tiles.back())) return {};
    }
    return tiles;
}

}  // namespace engine
