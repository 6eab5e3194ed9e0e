#pragma once
// Lets the player swim to land all along a coast, and says where there is no way out of the water within 30 m.
#include "game/player/player.h"
#include "game/shared/game_map.h"

namespace gallery {
using namespace engine;

class ShoreTrial : public Object {
public:
    ShoreTrial(game::Player& player, const game::GameMap& map);
    void step(float dt) override;

private:
    void next();
    Vec3 inland(Vec3 p) const;  // the way to land
    float start_height(Vec3 p) const;

    game::Player& player_;
    const game::GameMap& map_;
    std::vector<Vec3> starts_;
    size_t now_ = 0;
    float time_ = 0;
    int stuck_ = 0;
};

}  // namespace gallery
