#pragma once
// Sends the player up and down each rope of a map, and says where he does not arrive.
#include "game/player/player.h"
#include "game/worldkit/zipline.h"

namespace gallery {
using namespace engine;

class RopeTrial : public Object {
public:
    RopeTrial(game::Player& player, const Placed& root);
    void step(float dt) override;

private:
    game::Player& player_;
    std::vector<game::Zipline*> ropes_;
    size_t now_ = 0;
    float time_ = 0;
    int failed_ = 0;
};

}  // namespace gallery
