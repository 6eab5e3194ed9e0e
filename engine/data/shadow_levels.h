#pragma once
// Simpler forms of a mesh that are right only in where their corners are: enough for its shadow, not to be looked
// at. They stand behind the other levels of a surface, with an error so large that drawing never chooses them.
#include "engine/data/mesh.h"

namespace engine {

void add_shadow_levels(Surface& surface);  // after make_levels()
void make_all_levels(Surface& surface);    // both, for a mesh that is looked at and throws a shadow
bool is_for_shadows(const Surface::Level& level);
float shadow_error(const Surface::Level& level);  // metres

}  // namespace engine
