#include "game/match/match_navigation.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/window.h"
#include "game/content/map_cache.h"

namespace game {
namespace {

// What the tiles depend on. Equal numbers of another kind are another stamp.
Value full_stamp(const Value& world, float cell) {
    return List{world, cell, nav::TILE, nav::OFFSET, MapCache::NAV_CACHE_VERSION};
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

}  // namespace

struct MatchNavigation::Bake {  // outlives the match, whose player may leave meanwhile
    NavGeometry geometry;
    float cell;
    std::string cache;
    Value stamp;
    std::shared_ptr<NavMesh> mesh;
    int64_t milliseconds = 0;
    bool from_file = false;

    void run() {
        const int64_t began = Clock::milliseconds();
        std::vector<NavTile> tiles;
        if (!cache.empty()) tiles = tiles_of(MapCache::read_cache(MapCache::nav_path(cache)).record(), stamp);
        from_file = !tiles.empty();
        if (!from_file) tiles = bake_tiles(geometry, cell);
        if (!from_file && !cache.empty() && !tiles.empty()) save(MapCache::nav_path(cache), stamp, tiles);
        mesh = std::make_shared<NavMesh>(std::move(tiles), cell);
        milliseconds = Clock::milliseconds() - began;
    }
};

Sequence MatchNavigation::bake_navigation(const Object& root, float cell, std::string cache, Value stamp) {
    auto bake = std::make_shared<Bake>();
    bake->geometry = nav_geometry(root);
    bake->cell = cell;
    bake->cache = std::move(cache);
    bake->stamp = full_stamp(stamp, cell);
    Wait baked = job([bake] { bake->run(); });
    co_await baked;
    mesh_ = bake->mesh;
    if (Machine::variable_set("PLAXEN_TEMPOS"))
        fmt::print("  [tempo] caminhos: {} blocos em {} ms{}\n", mesh_->tiles().size(), bake->milliseconds,
                   bake->from_file ? ", do disco" : "");
}

void MatchNavigation::add_nav_links(std::span<const NavLink> links) {
    std::vector<NavMesh::Link> doorways;
    for (const NavLink& link : links) doorways.push_back({link.from, link.to});
    constexpr float kRoom = 10;  // [m²]: the top of a container has less
    if (!mesh_) return;
    mesh_->add_links(doorways);
    mesh_->leave_out_islands(kRoom);
}

Vec3 MatchNavigation::nav_closest(Vec3 point) const {
    return mesh_ ? mesh_->closest(point).value_or(point) : point;
}

bool MatchNavigation::take_path_budget() {
    const int64_t now = Game::current().step_number();
    if (std::exchange(path_tick_, now) != now) paths_left_ = PATHS_PER_TICK;
    return paths_left_ > 0 && paths_left_-- > 0;
}

void MatchNavigation::nav_path_async(const Object& asker, Vec3 from, Vec3 to,
                                     std::function<void(Path)> done) {
    if (!mesh_ || mesh_->empty()) return Navigation::nav_path_async(asker, from, to, std::move(done));
    auto path = std::make_shared<Path>();
    Game::current().start_job(
        asker, [mesh = mesh_, path, from, to] { *path = mesh->path(from, to); },
        [path, done = std::move(done)] { done(std::move(*path)); });
}

}  // namespace game
