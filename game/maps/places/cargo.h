#pragma once
#include "game/maps/places/site.h"

namespace game {

// Cargo to hide behind every few steps, and aisles between. The way from door to door stays free, and so does what lies
// about.
void store_cargo(const SiteHouse& hall);

}  // namespace game
