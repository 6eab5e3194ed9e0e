// world_hash [--faults] [WORLD...]: builds these worlds, or all, and prints the random generator's state, the number of
// draws and a hash of all records after each stage. With --faults it tells instead what is wrong with them
// (tools/worlds/faults.h), and ends with 1 if anything is.
#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <string_view>
#include <vector>

#include "engine/base/log.h"
#include "tools/worlds/faults.h"
#include "tools/worlds/world.h"

static size_t print_faults(const TestWorld& world) {
    game::MapBuilder b(world.seed);
    engine::ErrorCatcher told;  // such as names that the catalogue lacks
    world.build(b, {b, {}});
    const std::vector<Fault> faults = map_faults(b);
    for (const std::string& line : told.lines) std::printf("%-12s %s\n", world.name, line.c_str());
    for (const Fault& it : faults)
        std::printf("%-12s %s at %.1f, %.1f, %.1f\n", world.name, it.what.c_str(), it.at.x, it.at.y, it.at.z);
    return faults.size() + told.lines.size();
}

int main(int count, char** arguments) {
    std::vector<std::string_view> wanted(arguments + 1, arguments + count);
    const bool look = std::erase(wanted, "--faults") > 0;
    std::vector<const TestWorld*> worlds;
    for (const TestWorld* it = TestWorld::first(); it; it = it->next)
        if (wanted.empty() || std::ranges::find(wanted, it->name) != wanted.end()) worlds.push_back(it);
    std::ranges::sort(worlds, {}, [](const TestWorld* it) { return std::string_view(it->name); });

    size_t faults = 0;
    for (const TestWorld* world : worlds) {
        if (look) {
            faults += print_faults(*world);
            continue;
        }
        game::MapBuilder b(world->seed);
        world->build(b, {b, [&](std::string_view stage, const engine::Rng& rng, int64_t hash) {
                             std::printf("%-12s %-20.*s state %016" PRIx64 "  draws %-9" PRIu64
                                         "  records %016" PRIx64 "\n",
                                         world->name, int(stage.size()), stage.data(), rng.state(),
                                         rng.draws(), hash);
                         }});
    }
    if (worlds.size() < std::max<size_t>(wanted.size(), 1)) {
        std::puts("usage: world_hash [WORLD...]\nworlds:");
        for (const TestWorld* it = TestWorld::first(); it; it = it->next) std::printf("  %s\n", it->name);
        return 1;
    }
    return faults > 0;
}
