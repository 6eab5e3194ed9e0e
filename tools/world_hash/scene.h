#pragma once
// Worlds that world_hash can build. A source file of this folder adds one by a static WorldScene.
#include "engine/base/hash.h"
#include "engine/base/rng.h"

// Prints where the build stands after each stage. Two machines that differ are compared line by line: the
// first other line names the stage, and the number of draws tells whether a decision or only a number came
// out otherwise.
class WorldStages {
public:
    void operator()(const char* stage, const engine::Rng& rng, int64_t hash_of_records);
};

struct WorldScene {
    WorldScene(const char* name, void (*build)(WorldStages& stage));
    const char* name;
    void (*build)(WorldStages& stage);
    WorldScene* next;
};
