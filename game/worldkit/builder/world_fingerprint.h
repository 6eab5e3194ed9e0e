#pragma once
// One number for everything on a map that players can touch or hide behind. It is the same on every machine and for
// all settings, so machines that play together compare it.
#include <cstdint>

namespace game {

class MapBuilder;

int64_t world_fingerprint(const MapBuilder& b);

}  // namespace game
