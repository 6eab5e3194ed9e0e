#pragma once
#include <functional>

#include "game/worldkit/builder/map_builder.h"

namespace game {

// A row of kerbstones along the edge of a pavement. It stops nobody, and has gaps wherever `gap` says so.
void kerb(MapBuilder& b, Vec3 from, Vec3 to, const std::function<bool(Vec3)>& gap);

}  // namespace game
