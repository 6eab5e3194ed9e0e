// What a slow step of a world came to, as a file keeps it: its ground.
#include "game/content/map_cache.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

class KeptWorld : public MapStore {
public:
    explicit KeptWorld(const std::string& world) : path_(MapCache::path(world, "terreno")) {}

    bool take_ground(const GroundStamp& stamp, MapTerrain& to) override {
        Value kept = MapCache::read_cache(path_);
        Record* record = kept.as<Record>();
        if (!record || record->list("stamp") != as_list(stamp)) return false;
        auto* heights = (*record)["h"].as<std::vector<float>>();
        auto* tints = (*record)["c"].as<std::vector<Color>>();
        const size_t points = size_t(stamp.n + 1) * size_t(stamp.n + 1);
        if (!heights || !tints || heights->size() != points || tints->size() != points) return false;
        to.heights = std::move(*heights);
        to.tints = std::move(*tints);
        return true;
    }
    void keep_ground(const GroundStamp& stamp, const MapTerrain& from) override {
        Record record;
        record["stamp"] = as_list(stamp);
        record["h"] = from.heights;
        record["c"] = from.tints;
        MapCache::write(path_, record);
    }

private:
    static List as_list(const GroundStamp& it) { return {it.half, it.step, it.n, int64_t(it.rng_state)}; }
    std::string path_;
};

}  // namespace

void BuiltMap::load_cache(const std::string& name) { b.store = std::make_shared<KeptWorld>(name); }

}  // namespace game
