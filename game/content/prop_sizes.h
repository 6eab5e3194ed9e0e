#pragma once
#include <map>
#include <string>

#include "game/core/tables/props.h"

namespace game {

// How a prop's model comes into the world: in the height of the catalogue, on the ground. Its origin stands at the prop's
// place, as the foot of a tree does. But wide things whose origin lies far from their middle were made without a place in
// mind: worlds are planned round the middles of things, and so that stands there.
Transform prop_fit(const Prop& prop, const Aabb& own);

// The boxes of props whose models are not what the catalogue expects, by their ids: worlds are built round the models
// that are really there. All machines of a match have the same ones, and in whole centimetres, so that their worlds are
// the same.
const std::map<std::string, Aabb, std::less<>>& measured_props();
int64_t measured_fingerprint();  // 0 where every model is what the catalogue expects

}  // namespace game
