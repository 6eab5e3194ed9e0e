// What slow steps of a world came to, as files keep it: its ground, and its grass for each setting of it.
#include <fmt/format.h>

#include <cstring>

#include "engine/tree/game.h"
#include "game/content/map_cache.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// All that one call scattered: where its cells lie, how much grows in each, and the tufts in a row.
Record pack(const MapStore::GrassCall& call, std::span<const MapGrass> cells) {
    std::vector<int32_t> places;
    Bytes tufts;
    for (const MapGrass& it : cells) {
        places.insert(places.end(), {it.cell.x, it.cell.y, int32_t(it.tufts.size())});
        const auto bytes = std::as_bytes(std::span(it.tufts));
        tufts.insert(tufts.end(), bytes.begin(), bytes.end());
    }
    Record record;
    record["stamp"] = List{int64_t(call.began), 0};
    record["after"] = int64_t(call.ended);
    record["kind"] = cells.empty() ? 0 : int(cells[0].kind);
    record["cells"] = std::move(places);
    record["tufts"] = std::move(tufts);
    return record;
}

bool unpack(const Record& record, MapStore::GrassCall& call, std::vector<MapGrass>& to) {
    const Value *cells = record.find("cells"), *packed = record.find("tufts");
    const auto* places = cells ? cells->as<std::vector<int32_t>>() : nullptr;
    const auto* tufts = packed ? packed->as<Bytes>() : nullptr;
    const int64_t kind = record.whole("kind", -1);
    if (record.list("stamp") != List{int64_t(call.began), 0} || !places || !tufts || places->size() % 3 ||
        kind < 0 || kind > int(MapGrass::Kind::london))
        return false;
    size_t all = 0;
    for (size_t i = 2; i < places->size(); i += 3) {
        if ((*places)[i] < 0) return false;
        all += size_t((*places)[i]);
    }
    if (all * sizeof(MapTuft) != tufts->size()) return false;
    const std::byte* from = tufts->data();
    for (size_t i = 0; i < places->size(); i += 3) {
        MapGrass& it = to.emplace_back(MapGrass{MapGrass::Kind(kind), {(*places)[i], (*places)[i + 1]}, {}});
        it.tufts.resize(size_t((*places)[i + 2]));
        const size_t bytes = it.tufts.size() * sizeof(MapTuft);
        if (bytes) std::memcpy(it.tufts.data(), from, bytes);
        from += bytes;
    }
    call.ended = uint64_t(record.whole("after"));
    return true;
}

class KeptWorld : public MapStore {
public:
    KeptWorld(const std::string& world, int grass_setting)
        : path_(MapCache::path(world, "terreno")),
          grass_path_(MapCache::path(world, fmt::format("g{}", grass_setting))) {}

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

    bool take_grass(GrassCall& call, std::vector<MapGrass>& to) override {
        if (calls_taken_ == 0) {
            Value kept = MapCache::read_cache(grass_path_);
            if (Record* record = kept.as<Record>())
                if (List* calls = (*record)["grass"].as<List>()) calls_ = std::move(*calls);
        }
        const size_t number = calls_taken_++;
        all_as_before_ =
            all_as_before_ && number < calls_.size() && unpack(calls_[number].record(), call, to);
        if (number < calls_.size()) calls_[number] = {};  // it is much
        return all_as_before_;
    }
    void keep_grass(std::span<const GrassCall> calls, std::span<const MapGrass> cells) override {
        if (all_as_before_) return;
        List all;
        for (const GrassCall& call : calls) {
            all.push_back(pack(call, cells.first(call.cells)));
            cells = cells.subspan(call.cells);
        }
        Record record;
        record["grass"] = std::move(all);
        auto value = std::make_shared<Value>(std::move(record));
        Game::current().start_job([value, path = grass_path_] { MapCache::write(path, *value); });
    }

private:
    static List as_list(const GroundStamp& it) { return {it.half, it.step, it.n, int64_t(it.rng_state)}; }
    std::string path_, grass_path_;
    List calls_;  // of the former build
    size_t calls_taken_ = 0;
    bool all_as_before_ = true;
};

}  // namespace

void BuiltMap::load_cache(std::string name) {
    b.store = std::make_shared<KeptWorld>(name, b.grass_setting);
    b.cache_name = std::move(name);
}

void BuiltMap::save_cache() {
    if (!b.store) return;
    b.store->keep_grass(b.grass_calls, b.grass);
    for (MapGrass& it : b.grass) it.tufts = {};  // they are drawn by now, and many
}

}  // namespace game
