/*
 * Hands the game makers for the scenes it can open by name and for two diagnostic hooks, and puts
 * settings and input sounds straight under its root.
 */
#include "tools/scenes.h"

#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/distribution/fps_overlay.h"
#include "game/distribution/perf_guard.h"
#include "game/match/training.h"
#include "game/shared/diagnostics.h"
#include "tools/gallery/gallery.h"

namespace tools {

void register_scenes(engine::Game& game) {
    gallery::register_all(game);
    game.register_scene("training", [] { return engine::make<game::Training>(); });
}
void start_services(engine::Game& game) {
    // Makers again, not objects: nothing is built here, unlike the two nodes below.
    game::Diagnostics::fps_overlay = [] { return engine::make<game::FpsOverlay>(); };
    game::Diagnostics::perf_guard = [] { return engine::make<game::PerfGuard>(); };
    game.root().add<game::GameSettings>();
    game.root().add<game::GameInputSounds>();
}

}  // namespace tools
