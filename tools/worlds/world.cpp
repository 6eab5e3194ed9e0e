/*
 * Links every TestWorld into one list, newest first, as its constructor runs; the head is a
 * constant null, set before any constructor of a static world in another file can run.
 */
#include "tools/worlds/world.h"

#include <utility>

namespace {

TestWorld* worlds = nullptr;

}  // namespace

TestWorld::TestWorld(const char* name, const char* shows, uint64_t seed,
                     void (*build)(game::MapBuilder&, const WorldStage&))
    : name(name), shows(shows), seed(seed), build(build), next(std::exchange(worlds, this)) {}

TestWorld* TestWorld::first() { return worlds; }
