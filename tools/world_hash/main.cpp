// world_hash [WORLD...]: builds these worlds, or all, and prints the random generator's state, the number of
// draws and a hash of all records after each stage.
#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <string_view>
#include <vector>

#include "tools/worlds/world.h"

int main(int count, char** arguments) {
    const std::vector<std::string_view> wanted(arguments + 1, arguments + count);
    std::vector<const TestWorld*> worlds;
    for (const TestWorld* it = TestWorld::first(); it; it = it->next)
        if (wanted.empty() || std::ranges::find(wanted, it->name) != wanted.end()) worlds.push_back(it);
    std::ranges::sort(worlds, {}, [](const TestWorld* it) { return std::string_view(it->name); });

    for (const TestWorld* world : worlds) {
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
}
