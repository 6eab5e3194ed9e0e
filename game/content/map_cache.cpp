/*
 * Finds, checks, writes and prunes cached files, and reads them ahead on workers. A file is looked
 * for in the player's folder first and then among the game's own data, and it counts only if its
 * stamp equals stamp(). read_ahead() fills two stores, one for values and one for images;
 * read_cache() and take_image() empty them entry by entry and read on the spot what is not held.
 * The counters of started and finished reads tell how far the workers are.
 */
#include "game/content/map_cache.h"

#include <fmt/format.h>

#include <atomic>

#include "engine/base/cache.h"
#include "engine/base/hash.h"
#include "engine/files/file_tree.h"
#include "engine/files/folder.h"
#include "engine/scene/window.h"
#include "game/content/asset_names.h"
#include "game/content/prop_sizes.h"

namespace game {
namespace {

struct Ahead {
    Cache<std::string, Value> values{Lifetime::run};
    Cache<std::string, Result<Image>> images{Lifetime::run};
    std::atomic<int> started = 0, done = 0;
};
Ahead& ahead() {
    static auto* it = new Ahead;  // never destroyed: workers may still read while the program ends
    return *it;
}

Value read_value_of(const std::string& path) {
    std::optional<ValueReader> file = MapCache::open_cache(path);
    if (!file) return {};
    Result<Value> value = file->next();
    return value ? std::move(*value) : Value();
}

Result<Image> read_image_of(const std::string& path) {
    const Result<Bytes> file = UserFiles::read(path);
    if (!file) return Error{file.why()};
    return read_image(*file);
}

// "cache/nav_x.bin" gives "nav_x.bin". Without a slash, find() gives npos, which wraps to 0 when 1
// is added, so the whole path is kept.
std::string_view name_of(std::string_view path) { return path.substr(path.find('/') + 1); }

bool anywhere(const std::string& path) {
    return UserFiles::exists(path) ||
           Files::exists(std::string(MapCache::SHIPPED_CACHE_DIR) + std::string(name_of(path)));
}

}  // namespace

std::string MapCache::nav_path(std::string_view world) {
    return fmt::format("{}nav_{}_v{}.bin", CACHE_DIR, world, NAV_CACHE_VERSION);
}

// Of the program's own file, which changes with any of its code.
static int64_t program_fingerprint() {
    const Result<Bytes> file = Folder(Machine::program_folder()).read(Machine::program_name());
    return file ? StableHash().add_bytes(*file).value() : 0;
}

// Covers the program, shaders, assets, map contents and measured sizes: a change in one of them
// makes the older caches count as missing. It is held because hashing the whole program file for
// each cache would be slow.
std::string MapCache::stamp() {
    static Cache<int, std::string> made{Lifetime::run};  // made anew when packs are mounted
    return made.get(0, [] {
        return fmt::format("{} {} {} {} {}", program_fingerprint(), files_fingerprint("shaders"),
                           files_fingerprint("assets"), contents_fingerprint("assets/mapa"),
                           measured_fingerprint());
    });
}

std::optional<ValueReader> MapCache::open_cache(const std::string& path) {
    auto open = [](Result<Bytes> file) -> std::optional<ValueReader> {
        if (!file) return {};
        Result<ValueReader> reader = ValueReader::open(std::move(*file), stamp());
        if (!reader) return {};
        return std::move(*reader);
    };
    if (auto own = open(UserFiles::read(path))) return own;
    // Shipped folders stand in for "cache/" alone; other paths end with the player's folder.
    if (!path.starts_with(CACHE_DIR)) return {};
    for (std::string_view folder : {SHIPPED_CACHE_DIR, SHIPPED_LIGHT_DIR})
        if (auto shipped = open(Files::read(std::string(folder) + std::string(name_of(path)))))
            return shipped;
    return {};
}

Value MapCache::read_cache(const std::string& path) {
    // An empty value that was read ahead is not trusted: the file may have been written since, so
    // it is read again.
    if (std::optional<Value> held = ahead().values.take(path); held && !held->empty())
        return std::move(*held);
    return read_value_of(path);
}

bool MapCache::write(const std::string& path, const Value& value) {
    ValueWriter file(stamp());
    file.add(value);
    return UserFiles::write(path, file.finish());
}

void MapCache::prune_old_caches() {
    const std::string nav_end = fmt::format("_v{}.bin", NAV_CACHE_VERSION),
                      version = fmt::format("_v{}_", CACHE_VERSION);
    for (const std::string& name : UserFiles::list(CACHE_DIR)) {
        const bool nav = name.starts_with("nav_");
        const bool ground = name.ends_with("_terreno.bin");  // older releases kept it
        // With the present versions "nav_vale_br_v44.bin" stays and "nav_vale_br_v43.bin" goes.
        // Other files need "_v74_" in their name. Raising a version constant is thus enough to
        // have the old files removed.
        const bool keep = nav ? name.ends_with(nav_end) : !ground && name.find(version) != std::string::npos;
        if (!keep && !name.ends_with('/')) UserFiles::remove(std::string(CACHE_DIR) + name);
    }
}

void MapCache::read_ahead(const std::string& path) {
    const bool image = path.ends_with(".png");
    if (!anywhere(path)) return;
    auto read = [&]<class Held>(Cache<std::string, Held>& to, Held (*reader)(const std::string&)) {
        const size_t before = to.size();
        // The path is captured by value, since a worker may run this after the caller's string is
        // gone.
        to.make_ahead(path, [path, reader] {
            Held it = reader(path);
            ++ahead().done;
            return it;
        });
        // The store grows only for a new path, so asking twice for one file counts as one read.
        ahead().started += to.size() > before;
    };
    image ? read(ahead().images, &read_image_of) : read(ahead().values, &read_value_of);
}

Result<Image> MapCache::take_image(const std::string& path) {
    std::optional<Result<Image>> held = ahead().images.take(path);
    return held ? std::move(*held) : read_image_of(path);
}

int MapCache::reads_started() { return ahead().started; }
int MapCache::reads_left() { return ahead().started - ahead().done; }

// The counters are set after the stores are cleared: a read still running would otherwise raise
// `done` past `started` and make reads_left() negative.
void MapCache::release() {
    ahead().values.clear();
    ahead().images.clear();
    ahead().done = ahead().started.load();  // what had not begun never will
}

}  // namespace game
