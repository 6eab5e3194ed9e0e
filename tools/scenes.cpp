#include "tools/scenes.h"

#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/match/training.h"
#include "tools/gallery/gallery.h"

namespace tools {

void register_scenes(engine::Game& game) {
    gallery::register_all(game);
    game.register_scene("training", [] { return engine::make<game::Training>(); });
}
void start_services(engine::Game& game) {
    game.root().add<game::GameSettings>();
    game.root().add<game::GameInputSounds>();
}

}  // namespace tools
