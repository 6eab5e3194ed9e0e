#pragma once
// Fields over a gun, 0 to 1, that the game cuts into areas of colour for its paint jobs. Their values are spread evenly,
// so that a cut at 0.6 leaves four tenths above it.
#include "standin/kit/dress.h"

namespace standin {

float crosses(const Spot& spot);        // above 0.5 within long crosses on stock, receiver and handguard
float flowing_blots(const Spot& spot);  // drawn out along the gun
float blotches(const Spot& spot);       // soft and round
float camouflage(const Spot& spot);
float bands(const Spot& spot);     // broad ones, across the gun at a slant
float blossoms(const Spot& spot);  // with leaves between them

}  // namespace standin
