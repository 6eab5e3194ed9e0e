// The game for machines without a display: it serves, and nobody plays on it.
#include "engine/scene/window.h"
#include "game/start/start.h"

using namespace engine;

int main(int count, char** words) {
    Game game;
    game::begin(game, {words + 1, words + count});
    if (!Machine::has_argument("servidor")) Machine::arguments.emplace_back("--servidor");
    return game::serve(game);
}
