#pragma once
// The whole game as a person starts it at home, with a pilot at the controls.
#include "game/net/net.h"
#include "game/start/start.h"
#include "tools/together/pilot.h"

namespace game {

inline Pilot& start_piloted(Game& game, std::string name, std::unique_ptr<Pilot> by = make<Pilot>()) {
    Game::Use use(game);
    register_scenes(game);
    start_services(game);
    Net::node().my_name = std::move(name);
    Pilot& pilot = game.root().add(std::move(by));
    pilot.set_runs_when_paused(true);
    return pilot;
}

}  // namespace game
