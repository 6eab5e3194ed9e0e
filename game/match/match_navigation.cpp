#include "game/match/match_navigation.h"

#include <fmt/format.h>

#include <set>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/nav/nav_shapes.h"
#include "engine/scene/window.h"
#include "game/content/map_cache.h"
#include "game/core/tables/props.h"
#include "game/shared/water.h"

namespace game {
namespace {

// What the tiles depend on. Equal numbers of another kind are another stamp.
Value full_stamp(const Value& world, float cell) {
    return List{world, cell, nav::TILE, nav::OFFSET, nav::CELL_H, MapCache::NAV_CACHE_VERSION};
}

std::vector<NavTile> tiles_of(const Record& cache, const Value& stamp) {
    const Value *made_for = cache.find("stamp"), *tiles = cache.find("tiles");
    return made_for && tiles && *made_for == stamp ? unpack_tiles(*tiles) : std::vector<NavTile>();
}

void save(const std::string& path, const Value& stamp, std::span<const NavTile> tiles) {
    Record content;
    content["stamp"] = stamp;
    content["tiles"] = pack_tiles(tiles);
    MapCache::write(path, content);
}

// Tiles where the ground, like that all round them, lies deeper than anybody wades: a third of an island's map.
void leave_out_deep_sea(NavGeometry& geometry, float water_y) {
    constexpr float kDeep = 2.5f;  // [m]
    struct Less {
        bool operator()(IVec2 a, IVec2 b) const { return std::pair(a.x, a.y) < std::pair(b.x, b.y); }
    };
    std::set<IVec2, Less> shallow;
    const auto tile_of = [&](size_t triangle) { return nav::tile_of(geometry.corners[3 * triangle]); };
    for (size_t i = 0; i < geometry.faces.size(); ++i) {
        const Vec3* corner = &geometry.corners[3 * i];
        if (std::max({corner[0].y, corner[1].y, corner[2].y}) > water_y - kDeep) shallow.insert(tile_of(i));
    }
    size_t kept = 0;
    for (size_t i = 0; i < geometry.faces.size(); ++i) {
        const IVec2 at = tile_of(i);
        bool near = false;
        for (int k = 0; k < 9 && !near; ++k) near = shallow.contains(at + IVec2(k % 3 - 1, k / 3 - 1));
        if (!near) continue;
        std::copy_n(&geometry.corners[3 * i], 3, &geometry.corners[3 * kept]);
        geometry.faces[kept++] = geometry.faces[i];
    }
    geometry.faces.resize(kept);
    geometry.corners.resize(3 * kept);
}

}  // namespace

struct MatchNavigation::Bake {  // outlives the match, which the player may leave meanwhile
    std::vector<PlacedShape> shapes;
    float cell;
    std::string cache;
    Value stamp;
    std::vector<IVec2> fine;
    float water_y;
    std::shared_ptr<NavMesh> mesh;
    int64_t milliseconds = 0, split_ms = 0;
    bool from_file = false;

    void run() {
        const int64_t began = Clock::milliseconds();
        std::vector<NavTile> tiles;
        if (!cache.empty()) tiles = tiles_of(MapCache::read_cache(MapCache::nav_path(cache)).record(), stamp);
        from_file = !tiles.empty();
        if (!from_file) {
            NavGeometry geometry = nav_geometry(shapes);
            if (water_y > -kInfinity) leave_out_deep_sea(geometry, water_y);
            tiles = bake_tiles(geometry, cell, fine, &split_ms);
        }
        if (!from_file && !cache.empty() && !tiles.empty()) save(MapCache::nav_path(cache), stamp, tiles);
        mesh = std::make_shared<NavMesh>(std::move(tiles), cell);
        milliseconds = Clock::milliseconds() - began;
    }
};

Sequence MatchNavigation::bake_navigation(const Object& root, float cell, std::string cache, Value stamp,
                                          std::vector<IVec2> fine) {
    auto bake = std::make_shared<Bake>();
    bake->shapes = nav_shapes(root);
    bake->cell = cell;
    bake->cache = std::move(cache);
    bake->stamp = full_stamp(stamp, cell);
    bake->fine = std::move(fine);
    bake->water_y = Water::get().water_y;
    Wait baked = job([bake] { bake->run(); });
    co_await baked;
    mesh_ = bake->mesh;
    if (!Machine::variable_set("PLAXEN_TEMPOS")) co_return;
    if (!bake->from_file)
        fmt::print("  [tempo] caminhos: separar triangulos por bloco {} ms\n", bake->split_ms);
    fmt::print("  [tempo] caminhos: {} blocos em {} ms{}\n", mesh_->tiles().size(), bake->milliseconds,
               bake->from_file ? ", do disco" : "");
}

std::vector<IVec2> MatchNavigation::tiles_with_houses(const MapBuilder& world) {
    constexpr float kRound = 1.5f;  // [m]
    std::vector<IVec2> tiles;
    auto add = [&](Vec3 at, float reach) {
        const IVec2 low = nav::tile_of(at - Vec3(reach)), high = nav::tile_of(at + Vec3(reach));
        for (int x = low.x; x <= high.x; ++x)
            for (int z = low.y; z <= high.y; ++z)
                if (std::ranges::find(tiles, IVec2(x, z)) == tiles.end()) tiles.push_back({x, z});
    };
    for (const BuiltHouse& it : world.built)
        add(it.base, glm::length(Vec2(it.size.x, it.size.z)) / 2 + kRound);
    for (const NavLink& it : world.nav_links) add(it.from, 0), add(it.to, 0);
    for (const MapLadder& it : world.ladders) add(it.foot, 2 * kRound);  // towers, ships, walls
    for (const MapRope& it : world.ropes) add(it.roof, 2 * kRound);
    for (const MapProp& it : world.props) {
        constexpr float kHouse = 5;  // [m] a model that one enters is at least as long and as wide
        const Prop* row = Prop::find(it.id);
        if (!row || !it.collide || !row->is_building()) continue;
        const Aabb box = world.prop_box(it.id);
        const Vec3 size = box.size();
        if (std::min(size.x, size.z) >= kHouse)
            add(it.at(flat(box.center()) * it.scale),
                it.scale * glm::length(Vec2(size.x, size.z)) / 2 + kRound);
    }
    return tiles;
}

void MatchNavigation::add_nav_links(std::span<const NavLink> links) {
    std::vector<NavMesh::Link> doorways;
    for (const NavLink& link : links) doorways.push_back({link.from, link.to});
    constexpr float kRoom = 10;  // [m²]: the top of a container has less
    if (!mesh_) return;
    mesh_->add_links(doorways);
    mesh_->leave_out_islands(kRoom);
}

void MatchNavigation::keep_to(Vec3 home) {
    if (mesh_) mesh_->leave_out_islands(kInfinity, home);
}

Vec3 MatchNavigation::nav_closest(Vec3 point) const {
    return mesh_ ? mesh_->closest(point).value_or(point) : point;
}

bool MatchNavigation::take_path_budget() {
    const int64_t now = Game::current().step_number();
    if (std::exchange(path_tick_, now) != now) paths_left_ = PATHS_PER_TICK;
    return paths_left_ > 0 && paths_left_-- > 0;
}

void MatchNavigation::nav_path_async(const Object& asker, Vec3 from, Vec3 to, std::function<void(Path)> done,
                                     float lane) {
    if (!mesh_ || mesh_->empty()) return Navigation::nav_path_async(asker, from, to, std::move(done));
    auto path = std::make_shared<Path>();
    Game::current().start_job(
        asker, [mesh = mesh_, path, from, to, lane] { *path = mesh->path(from, to, lane); },
        [path, done = std::move(done)] { done(std::move(*path)); });
}

}  // namespace game
