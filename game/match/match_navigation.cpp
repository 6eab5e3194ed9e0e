#include "game/match/match_navigation.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/files/value_stream.h"
#include "engine/scene/window.h"

namespace game {
namespace {

std::string cache_path(std::string_view name) {
    return fmt::format("cache/nav_{}_v{}.bin", name, MatchNavigation::NAV_CACHE_VERSION);
}

// What the tiles depend on. Equal numbers of another kind are another stamp.
Value full_stamp(const Value& world, float cell) {
    return List{world, cell, nav::TILE, nav::OFFSET, MatchNavigation::NAV_CACHE_VERSION};
}

Record read_cache(const std::string& path) {
    auto file = UserFiles::read(path);
    if (!file) file = Files::read("cache_mapa/" + path.substr(path.find('/') + 1));
    if (!file) return {};
    auto reader = ValueReader::open(std::move(*file), "nav");
    if (!reader) return {};
    const auto content = reader->next();
    return content ? content->record() : Record();
}

std::vector<NavTile> tiles_of(const Record& cache, const Value& stamp) {
    const Value *made_for = cache.find("stamp"), *tiles = cache.find("tiles");
    return made_for && tiles && *made_for == stamp ? unpack_tiles(*tiles) : std::vector<NavTile>();
}

void save(const std::string& path, const Value& stamp, std::span<const NavTile> tiles) {
    Record content;
    content["stamp"] = stamp;
    content["tiles"] = pack_tiles(tiles);
    ValueWriter writer("nav");
    writer.add(content);
    UserFiles::write(path, writer.finish());
}

}  // namespace

struct MatchNavigation::Bake {  // outlives the match, whose player may leave meanwhile
    NavGeometry geometry;
    float cell;
    std::string cache;
    Value stamp;
    std::shared_ptr<Record> read_ahead;
    std::shared_ptr<NavMesh> mesh;
    int64_t milliseconds = 0;
    bool from_file = false;

    void run() {
        const int64_t began = Clock::milliseconds();
        std::vector<NavTile> tiles;
        if (!cache.empty()) tiles = tiles_of(read_ahead ? *read_ahead : read_cache(cache_path(cache)), stamp);
        from_file = !tiles.empty();
        if (!from_file) tiles = bake_tiles(geometry, cell);
        if (!from_file && !cache.empty() && !tiles.empty()) save(cache_path(cache), stamp, tiles);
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
    if (reading_) co_await until([this] { return !*reading_; });
    bake->read_ahead = std::exchange(read_ahead_, {});
    Wait baked = job([bake] { bake->run(); });
    co_await baked;
    mesh_ = bake->mesh;
    if (Machine::variable_set("PLAXEN_TEMPOS"))
        fmt::print("  [tempo] caminhos: {} blocos em {} ms{}\n", mesh_->tiles().size(), bake->milliseconds,
                   bake->from_file ? ", do disco" : "");
}

void MatchNavigation::preload_nav(const std::string& cache) {
    read_ahead_ = std::make_shared<Record>();
    reading_ = std::make_shared<bool>(true);
    Game::current().start_job([to = read_ahead_, path = cache_path(cache)] { *to = read_cache(path); },
                              [reading = reading_] { *reading = false; });
}

void MatchNavigation::add_nav_links(std::span<const NavLink> links) {
    std::vector<NavMesh::Link> doorways;
    for (const NavLink& link : links) doorways.push_back({link.from, link.to});
    if (mesh_) mesh_->add_links(doorways);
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
