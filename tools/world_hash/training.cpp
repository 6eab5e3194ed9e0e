// The training range as it is built in the game.
#include "game/match/training_hall.h"
#include "tools/world_hash/scene.h"

namespace {

const WorldScene training("training", [](WorldStages& stage) {
    game::MapBuilder b;
    game::TrainingHall::build(b, 13);
    stage("hall", b.rng, b.records_hash());
});

}  // namespace
