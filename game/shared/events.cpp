#include "game/shared/events.h"

#include "game/shared/mode_events.h"

game::Events& game::Events::current() { return Game::current().scene_state<Events>(); }
game::ModeEvents& game::ModeEvents::current() { return Game::current().scene_state<ModeEvents>(); }
