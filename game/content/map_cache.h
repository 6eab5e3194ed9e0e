#pragma once
// Files that spare the next match in the same world its slow steps: the ways of bots and the map from above. They lie in
// the player's folder; the game data may bring some along. Each holds compressed values with a checksum and a stamp: a
// file that is damaged, or was written by another program or for other assets, counts as missing. So an update never
// meets what the code before it has made. Any thread may ask.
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

    static std::string nav_path(std::string_view world);  // "cache/nav_vale_br_v44.bin"
    static std::string stamp();

    static std::optional<ValueReader> open_cache(const std::string& path);
    // Of one value; a value that was read ahead is used first.
    static Value read_cache(const std::string& path);
    static bool write(const std::string& path, const Value& value);
    static void prune_old_caches();  // what no match reads any more

    // --- read on workers while nobody waits, and handed out once -------------------------------------------
    static void read_ahead(const std::string& path);  // an ending of a picture makes it read as one
    static Result<Image> take_image(const std::string& path);
    static int reads_started();
    static int reads_left();
    static void release();  // waits for reads that are running, and forgets everything that was read ahead
};

}  // namespace game
