#pragma once
// When a game's jobs are done (Game::start_job). Tests and tools in which the same must come out each time ask for it at
// once:
//
//     game.state<JobPace>().at_once = true;
namespace engine {

struct JobPace {
    bool at_once = false;  // on the game's own thread, and answered by the next queue
};

}  // namespace engine
