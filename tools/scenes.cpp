#include "tools/scenes.h"

#include "tools/gallery/gallery.h"

namespace tools {

void register_scenes(engine::Game& game) { gallery::register_all(game); }
void start_services(engine::Game&) {}

}  // namespace tools
