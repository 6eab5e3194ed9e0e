#pragma once
// Files that spare the next match in the same world its slow steps. They lie in the player's folder; the game data may
// bring some along. Each holds compressed values with a checksum and a stamp: what is damaged, or was written by another
// version or for other assets, counts as missing. Any thread may ask.
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/image.h"
#include "engine/files/value_stream.h"

namespace game {
using namespace engine;

class MapCache {
public:
    static constexpr std::string_view CACHE_DIR = "cache/", SHIPPED_CACHE_DIR = "cache_mapa/",
                                      SHIPPED_LIGHT_DIR = "cache_mapa_leve/";
    static constexpr int CACHE_VERSION = 74, NAV_CACHE_VERSION = 44;

    static std::string path(std::string_view world,
                            std::string_view content);    // "cache/vale_br_v74_terreno.bin"
    static std::string nav_path(std::string_view world);  // "cache/nav_vale_br_v44.bin"
    static std::string stamp();
    static void depend_on(int64_t fingerprint);  // of tables that worlds are built from, before anybody asks

    static std::optional<ValueReader> open_cache(const std::string& path);
    static Value read_cache(const std::string& path);  // of one value; what was read ahead goes first
    static bool write(const std::string& path, const Value& value);
    static void prune_old_caches();  // of other versions

    // --- read on workers while nobody waits, and handed out once -------------------------------------------
    static void read_ahead(const std::string& path);  // a picture by its ending
    static Result<Image> take_image(const std::string& path);
    static int reads_started();
    static int reads_left();
    static void release();  // waits for those that run, and forgets all
};

}  // namespace game
