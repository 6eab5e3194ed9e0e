// world_hash SCENE: builds a scene's world and prints the random generator's state, the number of draws and a
// hash of all records after each stage.
#include <cinttypes>
#include <cstdio>
#include <cstring>

#include "tools/world_hash/scene.h"

namespace {

WorldScene* scenes = nullptr;

}  // namespace

WorldScene::WorldScene(const char* name, void (*build)(WorldStages&))
    : name(name), build(build), next(std::exchange(scenes, this)) {}

void WorldStages::operator()(const char* stage, const engine::Rng& rng, int64_t hash_of_records) {
    std::printf("%-24s state %016" PRIx64 "  draws %-9" PRIu64 "  records %016" PRIx64 "\n", stage,
                rng.state(), rng.draws(), hash_of_records);
}

int main(int count, char** arguments) {
    for (WorldScene* scene = scenes; scene && count == 2; scene = scene->next) {
        if (std::strcmp(scene->name, arguments[1]) != 0) continue;
        WorldStages stages;
        scene->build(stages);
        return 0;
    }
    std::puts("usage: world_hash SCENE\nscenes:");
    for (WorldScene* scene = scenes; scene; scene = scene->next) std::printf("  %s\n", scene->name);
    return 1;
}
