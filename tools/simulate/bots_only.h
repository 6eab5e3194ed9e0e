#pragma once
// A game that bots have to themselves: nobody plays on this machine, and all of them think at the full rate.
#include "game/bots/bot_pace.h"
#include "game/shared/network.h"
#include "game/start/start.h"

namespace game {

class BotsOnly {
public:
    Game game;
    explicit BotsOnly(uint64_t seed, bool with_person = false) {
        register_scenes(game);
        start_services(game);
        if (!with_person) server_.make_current();
        game.fx_rng.set_state(seed);
        game.state<BotPace>().steady = true;
    }

private:
    struct Server : Network {
        bool dedicated() const override { return true; }
    };
    Game::Use use_{game};
    Server server_;
};

}  // namespace game
