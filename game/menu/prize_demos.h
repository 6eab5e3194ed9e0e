#pragma once
// Little scenes in which rewards are seen at work: shots, throws, knives with their sparks, paint on fire.
#include <string_view>

#include "game/menu/turntable.h"

namespace game {

struct KnifeLook;
struct TracerLook;
struct TrailLook;

void put_car(Placed& pivot, std::string_view paint, float size);  // hot paint glows and burns
void put_knife(Placed& pivot, std::string_view model, const KnifeLook* look);
// These run by the frames of the tree that they stand in.
void put_shots(Placed& pivot, const TracerLook* look);  // bursts of five, to the left
void put_throws(Placed& pivot, const TrailLook* look);  // a grenade with its trail, again and again

}  // namespace game
