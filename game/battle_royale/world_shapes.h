#pragma once
// Writes everything solid in a world as text: two machines that should have built the same world compare their
// files.
#include <string>

namespace game {

class BuiltMap;

// The stamp of the world, then a line for each shape: what it belongs to, and where it stands.
bool write_world_shapes(const BuiltMap& built, const std::string& path);

}  // namespace game
