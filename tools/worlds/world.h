#pragma once
// Worlds, or pieces of them, that tools build by themselves. A file of this folder adds one:
//
//     WORLD("farm", "A barn, two silos and a field", 5151) {
//         building(b, ...);
//         stage("barn");
//     }
//
// `world_hash` prints what it comes to, and the tests compare that between compilers and processors. The
// gallery shows it as the scene "world_farm".
#include <cstdint>
#include <functional>
#include <string_view>

#include "game/worldkit/builder/map_builder.h"

// Reports where a build stands. Two machines that differ are compared line by line: the first other line
// names the stage, and the number of draws tells whether a decision or only a number came out otherwise.
struct WorldStage {
    const game::MapBuilder& b;
    std::function<void(std::string_view stage, const engine::Rng& rng, int64_t hash_of_records)> report;

    void operator()(std::string_view stage) const {
        if (report) report(stage, b.rng, b.records_hash());
    }
};

struct TestWorld {
    TestWorld(const char* name, const char* shows, uint64_t seed,
              void (*build)(game::MapBuilder&, const WorldStage&));
    const char *name, *shows;
    uint64_t seed;
    void (*build)(game::MapBuilder& b, const WorldStage& stage);
    TestWorld* next;
    static TestWorld* first();
};

#define WORLD_JOIN2(a, b) a##b
#define WORLD_JOIN(a, b) WORLD_JOIN2(a, b)
#define WORLD(name, shows, seed)                                                               \
    static void WORLD_JOIN(world_, __LINE__)(::game::MapBuilder & b, const WorldStage& stage); \
    static const TestWorld WORLD_JOIN(registered_, __LINE__)(name, shows, seed,                \
                                                             &WORLD_JOIN(world_, __LINE__));   \
    static void WORLD_JOIN(world_, __LINE__)([[maybe_unused]] ::game::MapBuilder & b,          \
                                             [[maybe_unused]] const WorldStage& stage)
