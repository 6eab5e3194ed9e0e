// The training range as it is built in the game.
#include "game/maps/training_hall.h"
#include "tools/worlds/world.h"

WORLD("training", "The training range without its weapons and dummies", 1337) {
    game::TrainingHall::build(b, 13);
    stage("hall");
}
