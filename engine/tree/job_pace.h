#pragma once
// When a game's jobs are done (Game::start_job). Tests and tools that need the same result each time have them done
// at once:
//
//     game.state<JobPace>().at_once = true;
namespace engine {

struct JobPace {
    bool at_once = false;  // on the game's own thread; the next queue then calls the answers
};

}  // namespace engine
