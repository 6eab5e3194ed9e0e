#pragma once
// Two machines build the same world only from the same models and layouts. Each machine sends fingerprints of what
// it has, and the host says in plain words what differs.
#include <cstdint>
#include <string>
#include <vector>

namespace game {

// One number for each kind of asset, made of its files' names and the props' sizes.
std::vector<int64_t> asset_fingerprints();
// For instance "armas, ilha".
std::string assets_that_differ(const std::vector<int64_t>& mine, const std::vector<int64_t>& theirs);

}  // namespace game
