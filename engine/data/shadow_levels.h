#pragma once
// Forms of a mesh that are right only in where their corners are: enough for its shadow, and far simpler than what can be
// looked at. They stand behind the other levels of a surface, with an error that nobody allows who draws it.
#include "engine/data/mesh.h"

namespace engine {

void add_shadow_levels(Surface& surface);  // after make_levels()
void make_all_levels(Surface& surface);    // both, for what is looked at and throws a shadow
bool is_for_shadows(const Surface::Level& level);
float shadow_error(const Surface::Level& level);  // metres

}  // namespace engine
